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
