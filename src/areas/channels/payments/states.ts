import type { BillerAccountDetails } from '../../../services/customer/payments'
import { state } from '../../../shell/states'

/** The company that is paid, and the channel that the payment goes through. */
interface ChannelPayment {
  name: string
  commcustid: string
  publicchannelid: string
}

export const paymentStates = {
  Donate: state<ChannelPayment>(() => import('./donate.vue'), {
    title: 'Donation',
    user: true,
    wallet: 'Donate',
    bare: true,
  }),
  BillPayment: state<ChannelPayment>(() => import('./billpayment.vue'), {
    title: 'Bill Payment',
    user: true,
    wallet: 'BillPayment',
    bare: true,
  }),
  BillPaymentthirdpartyAccountverify: state<ChannelPayment>(() => import('./billeraccount.vue'), {
    title: 'Bill Payment',
    user: true,
    wallet: 'BillPayment',
  }),
  /** `ID` is the company's; `account` is what the biller said of it */
  BillPaymentthirdpartyPayment: state<{
    ID: string
    Accountnumber: string
    name: string
    publicchannelid: string
    account?: NonNullable<BillerAccountDetails['details']>
  }>(() => import('./billerpayment.vue'), { title: 'Bill Payment', user: true, wallet: 'BillPayment', bare: true }),
  mobiletopup: state<{ ID?: string; Name?: string }>(() => import('./mobiletopup.vue'), {
    title: 'Top-up',
    user: true,
  }),
}
