import { sameId, type Id } from '../../../rules/ids'
import { to } from '../../../links/roads'
import { customerservice } from '../../../services/customerservice'
import { alert } from '../../../shell/dialogs'
import { setEmployee } from '../../../shell/employee'
import { failureText } from '../../../shell/failures'
import { preferences } from '../../../shell/preferences'
import { user } from '../../../shell/session'
import { logTap, type OpenCompany } from '../page'
import { backFromPayment, type Opening } from './opening'

type PointOfSale = 'scanandpayposlist' | 'scanandpayposlistpremium' | 'scanandpayloginpremium'

const opening = (state: PointOfSale, id: Id, commCustId: Id): Opening => ({
  ...to(state, { commcustid: commCustId, publicchannelid: id }),
  marks: backFromPayment,
})
const event = ' - Scan and Pay'

/** The company's point of sale, for a member of its staff. */
export const scanandpaypos = (_page: OpenCompany, id: Id, commCustId: Id): Opening => ({
  ...opening('scanandpayposlist', id, commCustId),
  event,
})

/** Whether an employee of the company works on this phone. */
async function staffed(commCustId: Id) {
  const signedInHere = () => customerservice.loginuserdetailspremium(user()!.mobileNum!, commCustId)
  const [found] = await signedInHere()
  if (found) setEmployee(found)
  const { EMPIDVALUE: empId, EMPID: employer } = preferences
  if (!employer) {
    // the server has an employee signed in on this phone whom the app does not know: signs them out, for a new sign-in
    const [unknown] = await signedInHere().catch(() => [])
    if (!unknown) return false
    await customerservice.premiumposlogout(commCustId, unknown.empId)
    setEmployee()
    return false
  }
  if (!empId || !sameId(employer, commCustId)) return false
  const employee = await customerservice.getpremiumempidget(empId, commCustId).catch(() => undefined)
  return employee?.onlineStatus === true && employee.status === 'active'
}

/** The company's premium point of sale; without an employee who works on this phone, its sign-in. */
export async function scanandpayposprem(page: OpenCompany, id: Id, commCustId: Id): Promise<Opening | void> {
  logTap(page, event)
  try {
    const ready = await page.here(page.busy.during(staffed(commCustId)))
    return opening(ready ? 'scanandpayposlistpremium' : 'scanandpayloginpremium', id, commCustId)
  } catch (error) {
    await alert(failureText(error))
  }
}
