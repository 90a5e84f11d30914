import { reactive } from 'vue'
import { go, paramsOf, setTitle } from '../../shell/go'

/** The payment form of one merchant, or the field for the code of a merchant that could not be scanned. */
export function formorcode() {
  const { ID, name = 'Scan and Pay', TypeofPOS, merchant } = paramsOf('scanandpaypayment')
  const typesCode = ID === 'merchancode'
  setTitle(name)
  // after the page was loaded again the merchant is missing, and has to be looked up once more
  if (!merchant && !typesCode) void go('scanandpaypage', { name, commcustid: ID, TypeofPOS }, { replace: true })
  return reactive({ name, merchant, typesCode })
}
