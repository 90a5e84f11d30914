import type { Id } from '../rules/ids'
import { context } from './context'
import { goBackTo } from './go'
import { preferences } from './preferences'

declare module './context' {
  interface AppContext {
    /** The company name that is searched for */
    vcommCustName: string | undefined
    /** How that name was searched for, as usage events say it */
    Searchdatafrom: string
  }
}
declare module './preferences' {
  interface Preferences {
    /** The variant of the company page that the user came from, and its company */
    IndivudualAllCoupon: string
    IndivudualCommcustId: string
    /** The company-page state that a payment returns to */
    Pagefrom: string
    /** The variant of the company page on which a link was followed, and its company */
    Globallinks: string
    AppPageGlobalCommcustID: string
  }
}

/** The marks that each variant of the company page writes, by key, so that ways back find that variant again. */
export const companyMarks = {
  customerdetails: {
    IndivudualAllCoupon: 'commcust',
    Pagefrom: 'customerdetails',
    Globallinks: 'CommlistCat',
    CouponsCustPageCommcustDetails: 'Commcustdetails',
    AdvertisementCustPageCommcustDetails: 'Commcustdetails',
  },
  favouritecustomersdetails: {
    IndivudualAllCoupon: 'favcommcust',
    Pagefrom: 'Favdetails',
    Globallinks: 'Fav',
    CouponsCustPageCommcustDetails: 'Favdetails',
    AdvertisementCustPageCommcustDetails: 'Favdetails',
  },
  advancecustomerdetails: {
    IndivudualAllCoupon: 'advancecommcust',
    Pagefrom: 'advancedetails',
    Globallinks: 'Advance',
  },
  aroundnewcommcustdetails: {
    IndivudualAllCoupon: 'aroundcommcust',
    Pagefrom: 'aroundnewcommcustdetails',
    Globallinks: 'Around',
    CouponsCustPageCommcustDetails: 'aroundmedetails',
    AdvertisementCustPageCommcustDetails: 'aroundmedetails',
  },
  restrictadvancecustomerdetails: {
    IndivudualAllCoupon: 'restrictcommcust',
    Pagefrom: 'restrictdetails',
    Globallinks: 'Restrict',
  },
} satisfies Record<string, CompanyMarks>

export interface CompanyMarks {
  IndivudualAllCoupon: string
  Pagefrom: string
  Globallinks: string
  /** For the way back from the full views of coupons and advertisements; searches write here how they were begun */
  CouponsCustPageCommcustDetails?: string
  AdvertisementCustPageCommcustDetails?: string
}

/** The variants by the state that opens them; a search has a second state while a name is searched for. */
export type CompanyVariant = keyof typeof companyMarks
export type CompanyPage = CompanyVariant | 'advancecustomerdetailsDashboard'
export const companyPages: CompanyPage[] = [
  ...(Object.keys(companyMarks) as CompanyVariant[]),
  'advancecustomerdetailsDashboard',
]

/** The company page that one of the marks names; undefined when it names none. */
export function companyPageOf(key: keyof CompanyMarks): CompanyPage | undefined {
  const mark = preferences[key]
  if (key.endsWith('CommcustDetails') && mark === 'EnteredFromvoice') return 'advancecustomerdetailsDashboard'
  const variants = Object.keys(companyMarks) as CompanyVariant[]
  const variant = mark ? variants.find((name) => (companyMarks[name] as CompanyMarks)[key] === mark) : undefined
  return variant === 'advancecustomerdetails' && context.vcommCustName ? 'advancecustomerdetailsDashboard' : variant
}

/** Leads back to a company's page: without arguments the one that the user came from, in the variant that was open. */
export function goToCompanyPage(
  ID: Id | undefined = preferences.IndivudualCommcustId,
  page = companyPageOf('IndivudualAllCoupon') ?? 'customerdetails',
) {
  goBackTo(page, { ID: ID ?? '' })
}

/** Leads back to the page of a company that is paid, in the variant that the payment was opened from. */
export const backToPaid = (ID: Id) => goToCompanyPage(ID, companyPageOf('Pagefrom') ?? 'advancecustomerdetails')
