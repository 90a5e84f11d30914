/*
 * Registers the screens of scanning and paying under the names by which they are opened: pay
 * passes the key scanandpaysuccfailpage to go as a text, so a key renamed here has to change there
 * too.
 */
import { planned } from '../shell/states'

export const scanandpayStates = {
  scanandpay: planned<{ name: string }>({ title: 'Scan and Pay', user: true, wallet: 'ScanandPayglobal' }),
  scanandpaypage: planned<{ name: string; commcustid: string }>({
    title: 'Scan and Pay',
    user: true,
    wallet: 'ScanandPay',
  }),
  scanandpaysuccfailpage: planned({ title: 'Scan and Pay', user: true }),
  scanandpayposlist: planned<{ commcustid: string; publicchannelid: string }>({ title: 'Point of Sale', user: true }),
  scanandpayposlistpremium: planned<{ commcustid: string; publicchannelid: string }>({ title: 'Point of Sale' }),
  scanandpayloginpremium: planned<{ commcustid: string; publicchannelid: string }>({ title: 'Premium POS Channel' }),
}
