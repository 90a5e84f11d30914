import { sameId, type Id } from '../../rules/ids'
import { customerservice } from '../../services/customerservice'
import { setEmployee, worksFor } from '../../shell/employee'
import { preferences } from '../../shell/preferences'
import { user } from '../../shell/session'

/**
 * Signs an employee out on this phone. A failure counts only if the server still has them signed in here: a lost
 * request or another phone may have signed them out.
 */
export async function signOut(company: Id, empId: Id) {
  try {
    await customerservice.premiumposlogout(company, empId)
  } catch (error) {
    const left = await customerservice.loginuserdetailspremium(user()!.mobileNum!, company).catch(() => undefined)
    if (!left || left.some((employee) => sameId(employee.empId, empId))) throw error
  }
  // an employee who has signed in for another company meanwhile stays signed in
  if (worksFor(company) && sameId(preferences.EMPIDVALUE, empId)) setEmployee()
}
