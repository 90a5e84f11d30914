import { sameId, type Id } from '../rules/ids'
import type { PremiumEmployee } from '../services/customer/pointofsale'
import { preferences } from './preferences'
import { write } from './write'

declare module './preferences' {
  interface Preferences {
    /** The employee of a premium point of sale who works on this phone, the company and the name; all survive a restart */
    EMPIDVALUE: string
    EMPID: string
    EmpNameValue: string
  }
}

/** Stores which employee works on this phone; called without one, it removes the last. */
export function setEmployee({ empId, commCustId, empName }: Partial<PremiumEmployee> = {}) {
  write({ preferences: { EMPIDVALUE: empId ?? '', EMPID: commCustId ?? '', EmpNameValue: empName ?? '' } })
}

/** Whether an employee of this company works on this phone. */
export const worksFor = (company: Id | undefined) => !!preferences.EMPIDVALUE && sameId(preferences.EMPID, company)
