import { backTo, unlessLinked, type BackRule } from '../shell/back'
import { context } from '../shell/context'
import { raise } from '../shell/events'
import { goBackTo } from '../shell/go'
import { goHome } from '../shell/home'
import { preferences } from '../shell/preferences'

declare module '../shell/context' {
  interface AppContext {
    /** What is searched for in a shop */
    searchterm: string | undefined
  }
}
declare module '../shell/preferences' {
  interface Preferences {
    /** "entered" while a shop shows a category's own categories */
    GoingtoSubcat: string
    /** The shop screen that opened the cart */
    CurrentState: string
    /** "entered": the shop's search, its home, a banner there, or the list of all carts lies on the way */
    EnteringfromSearch: string
    mCommDashboard: string
    DashboardcategoryAllBanner: string
    enterningfrommyshoppingcart: string
    EcommerceIndivudualCommcustId: string
    EcommerceIndivudualCommcustname: string
    EcommCartId: string
    EcommCartName: string
    EcommProductId: string
    /** "Entered" on what was opened from the list of companies that offer one type of channel */
    FromShopNowDashboard: string
    FromDashboardEventsAppPagechannelslist: string
    gotoapppage: string
    enteringfromApppagechannellistnewChannelType: string
  }
}
declare module '../shell/events' {
  interface AppEvents {
    enteringtosubcat: string
    Othersenteringtosubcat: string
  }
}

const company = { commcustid: 'EcommerceIndivudualCommcustId' } as const
const companyName = { CommCutname: 'EcommerceIndivudualCommcustname' } as const

const allCarts = { enterningfrommyshoppingcart: 'entered' }
const elsewhere = {
  ...allCarts,
  EnteringfromSearch: 'entered',
  mCommDashboard: 'entered',
  DashboardcategoryAllBanner: 'entered',
}
const toAllCarts = backTo('myshoppingcart')

/** The subcategories that were open behind the cart are closed. */
const leaveSubcategories = () => {
  if (preferences.GoingtoSubcat === 'entered') raise('Othersenteringtosubcat', 'css')
}

/** Where the cart was opened, by the first that holds. */
const fromCart: Omit<BackRule, 'on'>[] = [
  { when: { CurrentState: 'ecomcatlist' }, unless: elsewhere, act: backTo('ecomcatlist', company, companyName) },
  {
    when: { CurrentState: 'products' },
    unless: elsewhere,
    act: backTo(
      'products',
      { ID: 'EcommCartId', companyid: 'EcommerceIndivudualCommcustId' },
      { name: 'EcommCartName' },
    ),
  },
  {
    when: { CurrentState: 'productdetails' },
    unless: elsewhere,
    act: backTo('productdetails', { productID: 'EcommProductId', companyid: 'EcommerceIndivudualCommcustId' }),
  },
  {
    when: { EnteringfromSearch: 'entered' },
    unless: allCarts,
    test: () => context.searchterm,
    act: () =>
      goBackTo('mcommsearchlist', {
        companyid: preferences.EcommerceIndivudualCommcustId ?? '',
        searchname: context.searchterm ?? '',
      }),
  },
  { when: allCarts, act: toAllCarts },
  { act: backTo('mcommercedashboard', company, companyName) },
]

export const shopBack = unlessLinked([
  ...fromCart.map(({ act, ...rule }): BackRule => ({
    ...rule,
    on: ['cartitemslistpage'],
    act() {
      leaveSubcategories()
      return act()
    },
  })),
  {
    on: ['newcartitemslistpage'],
    act() {
      leaveSubcategories()
      return toAllCarts()
    },
  },
  { on: ['myshoppingcart', 'orderslistpage'], act: goHome },
  { on: ['orderdetailspage'], act: backTo('orderbycomapnypage', { companyid: 'EcommerceCommcuatId' }) },
  { on: ['orderbycomapnypage'], act: backTo('orderslistpage') },
  { on: ['ecomcatlist'], when: { GoingtoSubcat: 'entered' }, act: () => raise('enteringtosubcat', 'css') },
])

/** These hold on any screen, and so come after the rules of all areas. */
export const fromShop = unlessLinked([
  {
    when: {
      FromShopNowDashboard: 'Entered',
      gotoapppage: 'entered',
      FromDashboardEventsAppPagechannelslist: 'Entered',
    },
    act: backTo('appapgechannelslistpage', { type: 'enteringfromApppagechannellistnewChannelType' }),
  },
  { when: allCarts, act: toAllCarts },
])
