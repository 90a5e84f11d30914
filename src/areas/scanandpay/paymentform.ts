import { computed, reactive, ref, watch } from 'vue'
import { scanAndPayCharges } from '../../rules/charges'
import { sameId } from '../../rules/ids'
import { figure, readAmount, readCharge, rounded, typedAmount, type TypedAmount } from '../../rules/money'
import type { ContributionItem } from '../../services/customer/payments'
import { customerservice } from '../../services/customerservice'
import type { AmountChoice } from '../../services/records'
import { walletservice } from '../../services/walletservice'
import { askForDocuments } from '../../shell/askfordocuments'
import { walletBalance } from '../../shell/balance'
import { alert } from '../../shell/dialogs'
import { go, kept } from '../../shell/go'
import { log } from '../../shell/log'
import { loaded, pause, whileOpen } from '../../shell/screen'
import { user } from '../../shell/session'
import { payOnce } from '../../shell/settle'
import { serverTexts } from '../../shell/texts'
import { write } from '../../shell/write'
import { fieldErrors } from '../../ui/fielderrors'
import { userWords } from '../wallet/userwords'
import type { Merchant } from './merchant'
import { askAndPay, type ScannedPayment } from './sending'

/** One of the amounts on offer; "Other" lets the user type one. */
export interface ChosenAmount {
  chosen: number | string | undefined
  typed: string
}
export const LEAST_CASH_BACK = 1
export const LEAST_CONTRIBUTION = 0.01

/** The amount that is chosen at first: if the server marks several, the last of them. */
const preset = (amounts: AmountChoice[] = []): ChosenAmount => ({
  chosen: amounts.findLast(({ defaultAmt }) => defaultAmt)?.amount,
  typed: '',
})
const amountOf = ({ chosen, typed }: ChosenAmount, least: number): TypedAmount =>
  chosen === 'Other' ? typedAmount(typed, { least }) : { value: readCharge(chosen) }

/** What can be given to a cause, with the amount that is chosen */
export type Gift = ContributionItem & ChosenAmount
const gift = (item: ContributionItem): Gift => ({ ...item, ...preset(item.cashBackAmts) })

/** Milliseconds after which a look-up without a reply counts as failed */
const SILENCE = 10_000

/** The form in which a merchant is paid from the wallet, with cash back at the counter and contributions. */
export function paymentform(merchant: Merchant) {
  const { channel } = merchant
  const endUserId = user()!.id
  const here = whileOpen()

  const fresh = (items: ContributionItem[] = []) => ({
    userAmount: channel.cashBackRequired ? '0' : '',
    userText: '',
    cashBack: preset(channel.cashBackAmts),
    /** Whether the user contributes, and the amount for each cause */
    Selectedvalues: false,
    CashbackMetadata: items.map(gift),
  })
  const form = reactive(kept('payment', fresh))
  const texts = serverTexts({
    emptyscanpaymessage: 'Please enter an amount to pay.',
    cashbackkycstatus: 'Cash back needs approved identity documents.',
    cashbackrestrictmessage: 'A restricted wallet gives no cash back.',
    contributionlabelname: 'Charity Contribution',
    billPaymentMessage: '',
  })

  // --- what the user may do

  const restricted = ref(false)
  /** The limit on cash back. If it could not be loaded there is none here, since the server checks it too. */
  let limit = Infinity
  const lookUps = [
    walletservice.getrestrictedwalletstatus(endUserId).then(({ data }) => void (restricted.value = data[0] === true)),
    customerservice
      .totalcashbacklimit()
      .then(([first]) => void (limit = first!.daysLimit > 0 ? figure(first!.maxAmt) : limit)),
  ].map((lookUp) => lookUp.catch(() => log.error('what the user may take as cash back is not fully known')))
  /** The cash back that the user has taken so far, which counts against the limit */
  const taken = loaded(async () =>
    Math.max(0, figure(await customerservice.toatlcashackrestrictionamt(endUserId, 'all'))),
  )
  const words = userWords()
  const cashBackRules = () => Promise.all([...lookUps, taken.ready(), words.ready()])

  const causes = loaded(async () => {
    const items = channel.contributionModule ? await customerservice.getcashbackmetadata(merchant.id) : []
    form.CashbackMetadata = items.map((item) => {
      const before = form.CashbackMetadata.find(({ id }) => sameId(id, item.id))
      const isOffered = item.cashBackAmts?.some(({ amount }) => String(amount) === String(before?.chosen))
      return before && isOffered ? { ...item, chosen: before.chosen, typed: before.typed } : gift(item)
    })
  })
  const causesKnown = () => !causes.loading.on && !causes.failed.value
  const unticked = () => new Promise((resolve) => watch(() => form.Selectedvalues, resolve, { once: true }))

  // --- what the payment comes to

  const amount = computed(() => typedAmount(form.userAmount, { longest: 10 }))
  const cashBack = computed(() =>
    channel.cashBackRequired && !restricted.value ? amountOf(form.cashBack, LEAST_CASH_BACK) : {},
  )
  const given = computed(() =>
    form.Selectedvalues && causesKnown()
      ? form.CashbackMetadata.map((item) => ({ item, ...amountOf(item, LEAST_CONTRIBUTION) }))
      : [],
  )
  const charges = computed(() =>
    scanAndPayCharges(channel, {
      amount: amount.value.value,
      cashBack: cashBack.value.value,
      given: given.value.map(({ item, value = 0 }) => ({ ...item, amount: value })),
    }),
  )

  const least = channel.minDonateAmountStatus === 'yes' ? readCharge(channel.minDonateAmount) : 0
  const tooLittle = () => !!amount.value.value && amount.value.value < least
  /** True once an amount was too small. Emptying the field does not take the message away. */
  const minmessage = ref(false)
  watch(amount, ({ value }) => value && (minmessage.value = tooLittle()))

  // --- paying

  const payment = (): ScannedPayment => ({
    merchant,
    endUserId,
    charges: charges.value,
    contributes: given.value.flatMap(({ item, value = 0 }, place) =>
      item.chosen === 'Other' || value > 0
        ? {
            sent: { metaDataId: item.id, metaDataName: item.lableName, amount: value, notes: '' },
            label: item.showTitle === 'yes' ? item.lableName : '',
            total: charges.value.contributions[place]!.booked,
          }
        : [],
    ),
    description: form.userText || undefined,
  })

  const { errors, check } = fieldErrors(() => ({ amount: charges.value.total ? '' : 'Please enter an amount' }))
  /** CANCEL was tapped, maybe while PAY NOW still waits */
  let leaving = false
  const paymentsubmit = payOnce(async () => {
    const silence = pause(SILENCE)
    if (cashBack.value.value) await here(Promise.race([cashBackRules(), silence]))
    // asks once more if the request that is under way fails
    if (form.Selectedvalues) await here(Promise.race([causes.ready().then(causes.ready), unticked(), silence]))
    if (leaving) return
    // no waiting between here and the question: what is confirmed is what the form shows now
    if (form.Selectedvalues && !causesKnown())
      return alert(
        `What you can give to could not be loaded. Please try again, or untick "${texts.contributionlabelname}" to pay without it.`,
      )
    if (!check()) return alert(texts.emptyscanpaymessage)
    if (amount.value.problem || tooLittle()) return alert('Please enter valid amount')
    // the fields already show what is wrong with them
    if (cashBack.value.problem || given.value.some(({ problem }) => problem)) return
    if (!amount.value.value) form.userAmount = '0'
    const { amount: back, fee, vat } = charges.value.cashBack
    const all = rounded(readAmount(taken.data.value) + back + fee + vat)
    if (back && limit < Infinity && !(all <= limit) && user()?.kycStatus !== 'approved')
      return words.known && all > limit
        ? askForDocuments(texts.cashbackkycstatus)
        : alert('How much cash back you may still take could not be loaded. Please try again.')
    await askAndPay(payment(), () => Object.assign(form, fresh(form.CashbackMetadata)))
  })

  const cancelled = payOnce(async () => {
    leaving = true
    await here(alert('Cancelled'))
    leaving = await go('categories')
  })

  write({ preferences: { EnteredfromFilter: '' } })

  return reactive({
    form,
    causes,
    texts,
    Wallet: walletBalance(),
    restricted,
    amount,
    charges,
    errors,
    minmessage,
    paymentsubmit,
    cancelled,
  })
}
