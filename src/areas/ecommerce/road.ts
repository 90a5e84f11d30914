import type { Id } from '../../rules/ids'
import { companyPageOf, type CompanyPage } from '../../shell/companypages'
import { context } from '../../shell/context'
import { emptied, preferences } from '../../shell/preferences'
import type { HandOver } from '../../shell/states'

declare module '../../shell/preferences' {
  interface Preferences {
    /** The shop that was entered: back leads through it, also from the product of another one */
    EcommEnteredId: string
    /** "Entered" in a shop that was opened from the list of companies with one type of channel */
    FromShopNowDashboard: string
    /** "entered" in a shop whose cart was opened from the list of all carts */
    enterningfrommyshoppingcart: string
    /**
     * "entered" on screens that the shop's home has opened: the first for a featured product or a graphic, the second
     * for all others and for searches
     */
    mCommDashboard: string
    DashboardcategoryAllBanner: string
    /** "entered" on screens that a banner of the category tree, or a search, has opened */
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

type Marks = NonNullable<HandOver['preferences']>

/** The marks of the way into a shop, and through it. */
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

/** The marks for entering a shop. They replace those of earlier visits; `road` adds the marks of this way. */
export const intoShop = (ID: Id, name: string | undefined, road: Marks = {}) => ({
  ...emptied(shopRoad),
  EcommEnteredId: ID,
  EcommerceIndivudualCommcustId: ID,
  EcommerceIndivudualCommcustname: name,
  ...road,
})

/** The marks that a screen of a shop hands on to the next one; `road` holds the changed ones. */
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
