import { computed, reactive } from 'vue'
import { billerTime, dayDigits, timeDigits } from '../../../rules/dates'
import { readAmount, typedAmount } from '../../../rules/money'
import type { BillPaymentRequest } from '../../../services/customer/payments'
import { customerservice } from '../../../services/customerservice'
import { go, kept, paramsOf } from '../../../shell/go'
import { user } from '../../../shell/session'
import { payment, problemOf, type Limits } from './payment'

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
  const { ID = '', name = '', publicchannelid = '', account } = paramsOf('BillPaymentthirdpartyPayment')
  // after the page was loaded again the account is missing, and has to be checked once more
  if (!account) {
    void go('BillPaymentthirdpartyAccountverify', { name, commcustid: ID, publicchannelid }, { replace: true })
    return undefined
  }
  const balance = String(account.balance ?? '').replace(/[$,]/g, '')
  const limits: Limits = {
    least: 0.01,
    // a balance that is no amount cannot be paid
    most: typedAmount(balance).value ?? 0,
    words: {
      digits: 'Invalid Amount',
      least: 'Please enter valid amount',
      most: 'Amount should not be more than the Balance Amount',
    },
  }
  const options = reactive(
    kept('options', () => ({ island: '', trantype: 'kvCredits' as BillPaymentRequest['paymentType'] })),
  )

  const screen = payment(
    { company: ID, channel: publicchannelid, name },
    {
      record: (company) => customerservice.commcustdetailsbyidforscanndpaypremium(company, 'BillPayment'),
      checked: true,
      asks: true,
      heading: 'BillPayment Processed',
      // a disconnected account is paid in full
      amount: account.disconnected ? balance : '',
      // without a balance nobody knows what is due
      limits: () => (Number.isNaN(readAmount(balance)) ? undefined : limits),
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
          epayActNum: account.accountNumber,
          epayPayActName: account.name,
          epayLocation: options.island,
          epayDtTime: billerTime(now),
        })
      },
    },
  )
  return reactive({
    payment: screen,
    account,
    balance: readAmount(balance),
    options,
    sandDollars: computed(() => user()?.sandDollarsAmt),
  })
}
