import { state } from '../../shell/states'
import type { Merchant } from './merchant'
import type { PaymentOutcome } from './sending'

const paying = () => import('./formandresult')

export const scanandpayStates = {
  scanandpay: state<{ name: string }>(() => import('./scan.vue'), {
    title: 'Scan and Pay',
    user: true,
    wallet: 'ScanandPayglobal',
  }),
  /** `TypeofPOS` is "premium" for the premium point of sale of the company, else empty */
  scanandpaypage: state<{ name: string; commcustid: string; TypeofPOS: string }>(() => import('./scan.vue'), {
    title: 'Scan and Pay',
    user: true,
    wallet: 'ScanandPay',
  }),
  /** `ID` is the merchant's, or "merchancode" to have the merchant's code typed */
  scanandpaypayment: state<{ ID: string; name: string; TypeofPOS?: string; merchant?: Merchant }>(
    async () => (await paying()).form,
    {
      title: 'Scan and Pay',
      user: true,
      wallet: 'ScanandPay',
      bare: true,
    },
  ),
  scanandpaysuccfailpage: state<{ status: string; Type?: string; outcome: PaymentOutcome }>(
    async () => (await paying()).result,
    { title: 'Transaction Details', user: true },
  ),
}
