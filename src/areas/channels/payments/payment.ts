import { computed, reactive, watch } from 'vue'
import { isCharged, paymentCharges } from '../../../rules/charges'
import { sameId, type Id } from '../../../rules/ids'
import { readCharge, typedAmount, type AmountLimits, type Figure, type TypedAmount } from '../../../rules/money'
import { isPaid, payeeName, type PaymentReply, type ScanPayMerchant } from '../../../services/customer/payments'
import { customerservice } from '../../../services/customerservice'
import { eventPage, flurryService } from '../../../services/flurryservice'
import type { PublicChannel } from '../../../services/records'
import { walletBalance } from '../../../shell/balance'
import { backToPaid } from '../../../shell/companypages'
import { openMessage } from '../../../shell/dialogs'
import { kept, setTitle } from '../../../shell/go'
import { log } from '../../../shell/log'
import { loaded, whileOpen } from '../../../shell/screen'
import { refreshUser, user } from '../../../shell/session'
import { payOnce, settle } from '../../../shell/settle'
import { serverTexts } from '../../../shell/texts'
import { write } from '../../../shell/write'
import { confirmPayment } from '../../../ui/confirmpayment'
import { fieldErrors } from '../../../ui/fielderrors'
import { refusedWays, stay, tellResult } from '../../../ui/paymentresult'
import { activeUser } from '../activeuser'

/** The limits of an amount, and the messages for amounts beyond them. */
export type Limits = AmountLimits & { words?: Partial<Record<NonNullable<TypedAmount['problem']>, string>> }

/** Amounts from the least one that the channel names, or any above zero. */
export const from = (least: Figure, words: string | undefined): Limits =>
  readCharge(least) > 0
    ? { least: readCharge(least), words: words ? { least: words } : {} }
    : { least: 0.01, words: { least: 'Please enter valid amount' } }

/** The error of a required field whose text must match a pattern. */
export const problemOf = (text: string, pattern = /./, words = '') =>
  text ? (pattern.test(text) ? '' : words) : 'Please fill in this field'

/** The error of a number that is typed a second time. */
export const problemOfAgain = (again: string, number: string) =>
  problemOf(again) || (again === number ? '' : 'This is not the same number')

/** The values of a form at the moment when it is sent. */
export interface ChannelPayment {
  userId: Id
  commCustId: Id
  publicChannelId: Id
  labelName: string
  sandDollarIdentifier?: string
  amount: number
  fee: number
  total: number
  text?: string
}

/** The company that a form pays, and the channel: the parameters of its state. */
export interface Payee {
  company: Id
  channel: Id
  name: string
}

/** The differences between the kinds of payments. */
export interface PaymentKind {
  record: (company: Id) => Promise<ScanPayMerchant>
  /** Loads further data that the form needs */
  also?: () => Promise<unknown>
  /** The limits of an amount; undefined if the channel takes no payments */
  limits: (channel: PublicChannel) => Limits | undefined
  /** The amount that is filled in at first */
  amount?: string
  /** Errors of the fields that only this kind has, by their names */
  errors: () => Record<string, string>
  /** The description must be filled in */
  describes?: true
  send: (payment: ChannelPayment) => Promise<PaymentReply>
  /** The unit of the amount, if that is not credits */
  unit?: () => string | undefined
  /** Asks before it sends */
  asks?: true
  /** True if the screen before has checked the user and counted the visit */
  checked?: true
  /** Heading of the result after a success */
  heading?: string
  /** Closing the message about a refusal leaves the form */
  endsRefused?: true
}

/** The form with which a company's bill, an outside biller's or a donation is paid from the wallet. */
export function payment({ company, channel: channelId, name }: Payee, kind: PaymentKind) {
  const here = whileOpen()
  const leave = () => backToPaid(company)
  const me = user()!
  const allowed = kind.checked ? Promise.resolve() : activeUser(leave)
  const texts = serverTexts({ billPaymentMessage: '' })
  // the form keeps its values while the user buys credits in between
  const form = reactive(kept('payment', () => ({ amount: kind.amount ?? '', text: '' })))

  setTitle(name)
  refreshUser().catch(() => log.error('the user record could not be refreshed'))
  write({ preferences: { IndivudualCommcustId: company } })

  const { data, loading, failed, load } = loaded(async () => {
    await allowed
    const [record, channels] = await Promise.all([
      kind.record(company),
      customerservice.getAllCustomerPublicChannelData(company),
      kind.also?.(),
    ])
    const channel = channels.find(({ id }) => sameId(id, channelId))
    return {
      id: company,
      name: payeeName(record),
      record,
      channel,
      limits: channel && kind.limits(channel),
      hasFee: isCharged(channel?.conveniencePercentage, channel?.convenienceFixedFee),
    }
  })
  // one visit, however often the charges are loaded
  if (!kind.checked)
    watch(data, (payee) => flurryService.logEvent(`${payee!.name}-${name}Channel`, eventPage()), { once: true })

  const amount = computed(() => typedAmount(form.amount, data.value?.limits))
  const charges = computed(() => {
    const { value } = amount.value
    return value === undefined ? { fee: 0, total: 0 } : paymentCharges(data.value?.channel ?? {}, value)
  })
  const { errors, check, clear } = fieldErrors<Record<string, string>>(() => ({
    ...kind.errors(),
    amount: problemOf(form.amount),
    text: kind.describes ? problemOf(form.text) : '',
  }))

  function pay(payment: ChannelPayment) {
    const sent = { amount: payment.total, unit: kind.unit?.(), whom: `to ${data.value!.name}` }
    return settle(
      () => kind.send(payment),
      (result, stayed) => {
        // emptied, so that a second tap cannot send the same payment again
        if (result.is === 'done') {
          Object.assign(form, { amount: '', text: '' })
          clear()
        }
        // the charges may have changed, and nothing can be paid before the new ones are on show
        if (result.is === 'refused') void load()
        return tellResult(result, stayed, {
          ...sent,
          headings: { done: kind.heading },
          done: { Ok: leave },
          refused: (type) => refusedWays(type, kind.endsRefused ? leave : stay),
        })
      },
      { sent, isDone: isPaid },
    )
  }

  const submit = payOnce(async () => {
    const { value } = amount.value
    if (!check() || loading.on || failed.value || !data.value?.limits) return
    if (value === undefined || Number.isNaN(charges.value.total)) return
    const sent: ChannelPayment = {
      userId: me.id,
      commCustId: company,
      publicChannelId: channelId,
      labelName: name,
      sandDollarIdentifier: data.value.record.sandDollarIdentifier || undefined,
      amount: value,
      ...charges.value,
      text: form.text || undefined,
    }
    if (!kind.asks) return pay(sent)
    await confirmPayment({
      title: 'Do you want to Proceed',
      unit: kind.unit?.(),
      lines: [
        ['Total Amount:', sent.total],
        ['Bill Amount:', sent.amount],
        ['Convenience Fee:', sent.fee],
      ],
      to: data.value.name,
      buttons: ['PROCEED', 'CANCEL'],
      pay: () => pay(sent),
    })
  })

  const cancel = payOnce(async () => {
    await here(openMessage({ html: 'Your transaction is cancelled' }, { firm: true }))
    leave()
  })

  return reactive({
    form,
    texts,
    unit: computed(() => kind.unit?.()),
    Wallet: walletBalance(),
    payee: data,
    loading,
    failed,
    load,
    charges,
    errors,
    asks: kind.asks,
    submit,
    cancel,
  })
}
export type PaymentScreen = ReturnType<typeof payment>
