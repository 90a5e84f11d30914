import type { Id } from '../rules/ids'
import { context } from './context'
import { goBackTo } from './go'
import { emptied, preferences } from './preferences'
import type { HandOver } from './states'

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
    /** The same for a link that was followed on a company page */
    Globallinks: string
    AppPageGlobalCommcustID: string
    /** The shop that was entered: back leads through it, also from the product of another one */
    EcommEnteredId: string
    /** "Entered" in a shop that was opened from the list of companies with one type of channel */
    FromShopNowDashboard: string
    /** "entered" in a shop whose cart was opened from the list of all carts */
    enterningfrommyshoppingcart: string
    /** "entered" on what the shop's home has led to: a featured product or a graphic, and all else or a search */
    mCommDashboard: string
    DashboardcategoryAllBanner: string
    /** "entered" on what a banner of the category tree, or a search, has led to */
    categoryAllBanner: string
    EnteringfromSearch: string
    /** The shop screen that opened the cart */
    CurrentState: string
    /** The category and the product that were opened last */
    EcommCartId: string
    EcommCartName: string
    EcommProductId: string
    /** The shop on show */
    EcommerceIndivudualCommcustId: string
    EcommerceIndivudualCommcustname: string
  }
}

/** What the variants of the company page leave for the way back to them, by the key that holds it. */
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
  /** For the full views of coupons and advertisements; searches leave there what led to them */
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

/** Back to the page of a company: the one that the user came from, in the variant that the marks name, or another. */
export function goToCompanyPage(
  ID: Id | undefined = preferences.IndivudualCommcustId,
  page = companyPageOf('IndivudualAllCoupon') ?? 'customerdetails',
) {
  goBackTo(page, { ID: ID ?? '' })
}

/** Back to the page of a company that is paid, in the variant that the payment was opened from. */
export const backToPaid = (ID: Id) => goToCompanyPage(ID, companyPageOf('Pagefrom') ?? 'advancecustomerdetails')

// --- shops -----------------------------------------------------------------------------------------------------

type Marks = NonNullable<HandOver['preferences']>

/** How one came into a shop, and through it. */
const shopRoad = [
  'IndivudualAllCoupon',
  'EcommEnteredId',
  'FromShopNowDashboard',
  'enterningfrommyshoppingcart',
  'mCommDashboard',
  'DashboardcategoryAllBanner',
  'categoryAllBanner',
  'EnteringfromSearch',
  'CurrentState',
  'EcommCartId',
  'EcommCartName',
  'EcommProductId',
] as const

/** What every way into a shop hands over, so that no mark of an earlier visit remains; `road` is what it has of its own. */
export const intoShop = (ID: Id, name: string | undefined, road: Marks = {}) => ({
  ...emptied(shopRoad),
  EcommEnteredId: ID,
  EcommerceIndivudualCommcustId: ID,
  EcommerceIndivudualCommcustname: name,
  ...road,
})

/** What a screen of a shop hands over to the next one there; `road` is what changes. */
export const throughShop = (road: Marks = {}): Marks => ({
  ...Object.fromEntries(shopRoad.map((key) => [key, preferences[key] ?? ''])),
  ...road,
})

/** The company page that a shop leads back to: the one that opened it, or the page of searches. */
export function pageBehindShop(): CompanyPage {
  const listed = preferences.FromShopNowDashboard === 'Entered' || preferences.enterningfrommyshoppingcart === 'entered'
  const page = listed ? undefined : companyPageOf('IndivudualAllCoupon')
  if (page && page !== 'restrictadvancecustomerdetails') return page
  return context.vcommCustName && !listed ? 'advancecustomerdetailsDashboard' : 'advancecustomerdetails'
}
