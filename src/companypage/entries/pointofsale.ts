import { sameId, type Id } from '../../rules/ids'
import { to } from '../../router/roads'
import { customerservice } from '../../services/customerservice'
import type { PremiumEmployee } from '../../services/customer/pointofsale'
import { context } from '../../shell/context'
import { alert } from '../../shell/dialogs'
import { failureText } from '../../shell/failures'
import { preferences } from '../../shell/preferences'
import { user } from '../../shell/session'
import { write } from '../../shell/write'
import { logTap, type OpenCompany } from '../page'
import { backFromPayment, type Opening } from './opening'

declare module '../../shell/context' {
  interface AppContext {
    /** Paths of the company's pictures: the code that customers scan to pay, and its own */
    QRImage: string
    ListViewImage: string
    /** The employee of a premium point of sale who works on this phone */
    EmpId: string
    EmpName: string
    preposmemberrole: string
  }
}
declare module '../../shell/preferences' {
  interface Preferences {
    /** The same employee, the employee's company and name; they survive a restart */
    EMPIDVALUE: string
    EMPID: string
    EmpNameValue: string
  }
}

type PointOfSale = 'scanandpayposlist' | 'scanandpayposlistpremium' | 'scanandpayloginpremium'

const opening = (state: PointOfSale, { Customer }: OpenCompany, id: Id, commCustId: Id): Opening => ({
  ...to(
    state,
    { commcustid: commCustId, publicchannelid: id },
    {
      context: { QRImage: Customer.customerQRCode ?? '', ListViewImage: Customer.commCustImage?.filePath ?? '' },
      preferences: { ffFinalcommcustID: commCustId, ffFinalID: id },
    },
  ),
  marks: [...backFromPayment, 'IndivudualCoupon'],
})
const event = ' - Scan and Pay'

/** The company's point of sale, for a member of its staff. */
export const scanandpaypos = (page: OpenCompany, id: Id, commCustId: Id): Opening => ({
  ...opening('scanandpayposlist', page, id, commCustId),
  event,
})

function remember(employee?: PremiumEmployee) {
  const { empId = '', commCustId = '', empName = '' } = employee ?? {}
  write({ preferences: { EMPIDVALUE: empId, EMPID: commCustId, EmpNameValue: empName } })
  context.EmpName = empName
}

/** Whether an employee of the company works on this phone. */
async function staffed(commCustId: Id) {
  const signedInHere = () => customerservice.loginuserdetailspremium(user()!.mobileNum!, commCustId)
  const [found] = await signedInHere()
  if (found) remember(found)
  const { EMPIDVALUE: empId, EMPID: employer } = preferences
  if (!employer) {
    // nobody is known here, so whoever has signed in meanwhile signs in again
    const [unknown] = await signedInHere().catch(() => [])
    if (!unknown) return false
    await customerservice.premiumposlogout(commCustId, unknown.empId)
    remember()
    context.EmpId = ''
    return false
  }
  if (!empId || !sameId(employer, commCustId)) return false
  const employee = await customerservice.getpremiumempidget(empId, commCustId).catch(() => undefined)
  if (employee) context.preposmemberrole = employee.role
  return employee?.onlineStatus === true && employee.status === 'active'
}

/** The company's premium point of sale; without an employee who works on this phone, its sign-in. */
export async function scanandpayposprem(page: OpenCompany, id: Id, commCustId: Id): Promise<Opening | void> {
  logTap(page, event)
  try {
    const ready = await page.here(page.busy.during(staffed(commCustId)))
    return opening(ready ? 'scanandpayposlistpremium' : 'scanandpayloginpremium', page, id, commCustId)
  } catch (error) {
    await alert(failureText(error))
  }
}
