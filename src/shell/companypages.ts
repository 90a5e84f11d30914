import { context } from './context'
import { go } from './go'
import { preferences } from './preferences'

declare module './context' {
  interface AppContext {
    /** The company name that is searched for */
    vcommCustName: string | undefined
  }
}
declare module './preferences' {
  interface Preferences {
    /** The variant of the company page that the user came from, and its company */
    IndivudualAllCoupon: string
    IndivudualCommcustId: string
    /** The company-page state that a payment returns to */
    Pagefrom: string
    /** The same for a link that was followed on a company page */
    Globallinks: string
    AppPageGlobalCommcustID: string
  }
}

export type CompanyPage =
  | 'customerdetails'
  | 'favouritecustomersdetails'
  | 'advancecustomerdetails'
  | 'advancecustomerdetailsDashboard'
  | 'aroundnewcommcustdetails'
  | 'restrictadvancecustomerdetails'

/** Advanced search has a page of its own while a name is searched for. */
const advanced = (): CompanyPage =>
  context.vcommCustName ? 'advancecustomerdetailsDashboard' : 'advancecustomerdetails'

/** The variant that an origin marker stands for, one table per marker. */
const byMarker: Record<'IndivudualAllCoupon' | 'Globallinks', Record<string, () => CompanyPage>> = {
  IndivudualAllCoupon: {
    commcust: () => 'customerdetails',
    favcommcust: () => 'favouritecustomersdetails',
    aroundcommcust: () => 'aroundnewcommcustdetails',
    restrictcommcust: () => 'restrictadvancecustomerdetails',
    advancecommcust: advanced,
  },
  Globallinks: {
    CommlistCat: () => 'customerdetails',
    Fav: () => 'favouritecustomersdetails',
    Around: () => 'aroundnewcommcustdetails',
    Restrict: () => 'restrictadvancecustomerdetails',
    Advance: advanced,
  },
}

export const companyPageOf = (marker: keyof typeof byMarker) => byMarker[marker][preferences[marker] ?? '']?.()

/** Back to the company page that the user came from; false when no marker names one. */
export function goToCompanyPage(page = companyPageOf('IndivudualAllCoupon'), ID = preferences.IndivudualCommcustId) {
  if (!page) return false
  void go(page, { ID: ID ?? '' })
  return true
}
