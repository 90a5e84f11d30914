import { computed, reactive, shallowRef } from 'vue'
import { billerTime, dayDigits, timeDigits } from '../../../rules/dates'
import { readAmount, typedAmount } from '../../../rules/money'
import type { BillPaymentRequest } from '../../../services/customer/payments'
import { customerservice } from '../../../services/customerservice'
import { context } from '../../../shell/context'
import { listen } from '../../../shell/events'
import { go, kept, paramsOf } from '../../../shell/go'
import { latest } from '../../../shell/screen'
import { refreshUser, user } from '../../../shell/session'
import { payment, problemOf, type Limits } from './payment'

declare module '../../../shell/context' {
  interface AppContext {
    /** The biller was asked just before the form opens; a step back to the form finds it false. */
    BillerAsked: boolean
  }
}

export const islandslist = [
  'Abaco',
  'Acklins',
  'Andros',
  'Berry Islands',
  'Bimini',
  'Cat Island',
  'Crooked Island',
  'Eleuthera',
  'Exuma',
  'Grand Bahama Island',
  'Harbour Island',
  'Long Island',
  'Mayaguana',
  'Nassau / New Providence',
  'Paradise Island',
  'Ragged Island',
  'Rum Cay',
  'San Salvador Island',
  'Inagua',
]

/** The form for an account at an outside biller, which has been checked there. */
export function billerpayment() {
  const {
    ID = '',
    Accountnumber = '',
    name = '',
    publicchannelid = '',
    account: checked,
  } = paramsOf('BillPaymentthirdpartyPayment')
  // after the page was loaded again the account is missing, and has to be checked once more
  if (!checked) {
    void go('BillPaymentthirdpartyAccountverify', { name, commcustid: ID, publicchannelid }, { replace: true })
    return undefined
  }
  /** What the biller said last */
  const account = shallowRef(checked)
  const balance = computed(() => String(account.value.balance ?? '').replace(/[$,]/g, ''))
  const limits = (): Limits => ({
    least: 0.01,
    // a balance that is no amount cannot be paid
    most: typedAmount(balance.value).value ?? 0,
    words: {
      digits: 'Invalid Amount',
      least: 'Please enter valid amount',
      most: 'Amount should not be more than the Balance Amount',
    },
  })
  const options = reactive(
    kept('options', () => ({ island: '', trantype: 'kvCredits' as BillPaymentRequest['paymentType'] })),
  )

  /** Money may have moved since the biller was asked. */
  let old = !context.BillerAsked
  context.BillerAsked = false
  /** The user's record since then, which holds the Sand Dollars; empty if it could not be loaded */
  const record = shallowRef<Partial<ReturnType<typeof user>>>()
  const newest = latest()
  const newestUser = latest()
  async function askBiller(): Promise<void> {
    if (!old) return
    newestUser(refreshUser()).then(
      (refreshed) => (record.value = refreshed),
      () => (record.value = {}),
    )
    const { details } = await newest(customerservice.epaycablebahamasverify(ID, Accountnumber))
    if (!details) throw new Error('the biller does not know the account any more')
    const wasFixed = account.value.disconnected
    account.value = details
    // what was typed stays
    if (details.disconnected) screen.form.amount = balance.value
    else if (wasFixed) screen.form.amount = ''
  }

  const screen = payment(
    { company: ID, channel: publicchannelid, name },
    {
      record: (company) => customerservice.commcustdetailsbyidforscanndpaypremium(company, 'BillPayment'),
      also: askBiller,
      checked: true,
      asks: true,
      heading: 'BillPayment Processed',
      // a disconnected account is paid in full
      amount: account.value.disconnected ? balance.value : '',
      // without a balance nobody knows what is due
      limits: () => (Number.isNaN(readAmount(balance.value)) ? undefined : limits()),
      unit: () => (options.trantype === 'sandDollarPayment' ? 'SD' : undefined),
      errors: () => ({ island: problemOf(options.island) }),
      send({ amount, fee, total, text, sandDollarIdentifier, userId, commCustId, publicChannelId, labelName }) {
        const now = new Date()
        return customerservice.billpaymentsthirdparty({
          paymentType: options.trantype,
          receiverDeviceNo: sandDollarIdentifier,
          paymentDate: dayDigits(now, '-'),
          paymentTime: timeDigits(now, ':'),
          userId,
          commCustId,
          publicChannelId,
          paymentAmount: total,
          paymentDescription: text,
          labelName,
          actualBillpayment: amount,
          kwFees: fee,
          epayActNum: account.value.accountNumber,
          epayPayActName: account.value.name,
          epayLocation: options.island,
          epayDtTime: billerTime(now),
        })
      },
    },
  )

  listen('settled', () => {
    old = true
    return screen.load()
  })

  return reactive({
    payment: screen,
    account,
    balance: computed(() => readAmount(balance.value)),
    options,
    sandDollars: computed(() => (record.value ?? user())?.sandDollarsAmt),
  })
}
