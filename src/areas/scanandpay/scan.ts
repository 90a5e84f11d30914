/*
 * Serves two states with one screen. In `scanandpay` a code is scanned, deciphered, checked to
 * name a merchant and validated, before the merchant is looked up; in `scanandpaypage` the company
 * is known and the look-up starts at once. Both paths end in `openPayment` of the merchant search,
 * whose busy, retry and closed states are handed to the screen.
 */
import { reactive } from 'vue'
import { tellRefused } from '../../platform/permission'
import { cameraRefused } from '../../platform/scanner'
import type { ScanPayCode } from '../../services/customer/payments'
import { customerservice } from '../../services/customerservice'
import { RequestFailed } from '../../services/http'
import { alert } from '../../shell/dialogs'
import { failureText, refusalText } from '../../shell/failures'
import { current, go, paramsOf, setTitle } from '../../shell/go'
import { goHome } from '../../shell/home'
import { codeScanner } from '../../shell/scanner'
import { whileOpen } from '../../shell/screen'
import { serverText } from '../../shell/texts'
import { write } from '../../shell/write'
import { merchantSearch, noMerchant } from './merchant'
import { paymentCode } from './paymentcodes'

declare module '../../shell/preferences' {
  interface Preferences {
    /** "entered" while a list of the point of sale was opened from its filter */
    EnteredfromFilter: string
  }
}

const anyMerchant = 'Scan and Pay'

/** Leads to the payment form: at once for a company that is known, else by the code that the user scans. */
export function scan() {
  const { name, commcustid, TypeofPOS } = paramsOf('scanandpaypage')
  const scans = current.name === 'scanandpay'
  const title = scans || !name ? anyMerchant : name
  const here = whileOpen()
  // A known company's screen gives way to the form, so a step back from there does not start the
  // look-up again. The scanner stays behind the form, and leads home if the merchant cannot be
  // paid.
  const search = merchantSearch({ title, replace: !scans, leaves: scans })
  const invalid = serverText('invalidqrmessage', 'This is not a payment code.')
  const read = codeScanner({ orientation: 'landscape', shownFor: 500 })
  const typedCode = { ID: 'merchancode', name: title }

  async function scan() {
    let text: string | undefined
    try {
      text = await read()
    } catch (error) {
      await here(error === cameraRefused ? tellRefused('camera') : alert('The camera cannot be used.'))
      // a step back to the scanner would only fail again
      return go('scanandpaypayment', typedCode, { replace: true })
    }
    if (!text) return goHome()
    let code: ScanPayCode
    try {
      const { data } = await here(search.busy.during(customerservice.scanandpaydecypition(text)))
      code = paymentCode(data)
    } catch (error) {
      const words = await invalid
      // Only a failed request can carry the server's own reason. Broken JSON or a code without a
      // merchant gets the general words.
      await here(alert(error instanceof RequestFailed ? refusalText(error, words) : words, { title: noMerchant }))
      // Not replaced here, unlike after a camera failure: the camera works, so a step back may
      // scan another code.
      return go('scanandpaypayment', typedCode)
    }
    try {
      // Only a rejection matters here; the id to pay comes from the deciphered code.
      await here(search.busy.during(customerservice.merchantcodevalidation(code.merchentCode)))
    } catch (error) {
      await here(alert(failureText(error), { title: noMerchant }))
      return goHome()
    }
    return search.openPayment(code.commCustId, code.type === 'premium')
  }

  setTitle(title)
  write({ preferences: { EnteredfromFilter: '' } })
  void (scans ? scan() : search.openPayment(commcustid ?? '', TypeofPOS === 'premium'))

  return reactive(search)
}
