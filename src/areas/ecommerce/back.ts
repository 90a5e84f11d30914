/*
 * Decides where "back" leads from each shop screen. `shopBack` is one ordered list in which a rule
 * names its screens, may ask for marks in the preferences or for a test, and acts by going to an
 * earlier page. Because the first rule that holds wins, the special cases of a screen must stand
 * above its general one. The marks are set by the screens on the way in, so a new way in needs
 * both a mark and a rule here.
 */
import { followedLink } from '../../links/wayback'
import { backTo, oneStep, unlessLinked, type BackRule } from '../../shell/back'
import { companyPages } from '../../shell/companypages'
import { context } from '../../shell/context'
import { current, goBackTo } from '../../shell/go'
import { goHome } from '../../shell/home'
import { preferences } from '../../shell/preferences'
import type { StateName } from '../../shell/states'
import { checkoutOf } from './checkout'
import type { Wish } from './lines'

declare module '../../shell/context' {
  interface AppContext {
    /** What is searched for in a shop */
    searchterm: string | undefined
  }
}
/** The shop that was entered. After a reload of the app it is unknown, and the shop on show is taken instead. */
const entered = () => preferences.EcommEnteredId || preferences.EcommerceIndivudualCommcustId || ''
/**
 * The shop is read when the user goes back, not when this module loads, since another one may have
 * been entered by then.
 */
const toHome = () => goBackTo('mcommercedashboard', { commcustid: entered() })
const toTree = () => goBackTo('ecomcatlist', { commcustid: entered() })
const toList = backTo('products', { ID: 'EcommCartId' }, { companyid: 'companyid', name: 'EcommCartName' })
const toProduct = backTo('productdetails', { productID: 'EcommProductId', companyid: 'companyid' })
const toCart = backTo('cartitemslistpage', { companyid: 'companyid' })
const toReview = backTo('placingorderpage', { Companyid: 'companyid' })
const toWished = backTo('productdetails', { productID: 'productid', companyid: 'companyid' })
const toAllCarts = backTo('myshoppingcart')
/**
 * Fits only screens whose parameter is spelled `companyid`. The order screen spells it
 * `Companyid`, which is why `toDelivery` reads it by itself.
 */
const companyHere = () => current.params.companyid as string
const toSearch = () => goBackTo('mcommsearchlist', { companyid: companyHere(), searchname: context.searchterm })
/** From the order to its "Delivery", but not to that of an earlier "Buy Now", which leads back to another product. */
function toDelivery() {
  const companyid = current.params.Companyid as string
  // After a "Buy Now" of product 7 this passes `bought: 7`, and the next step back leads to that
  // product. A checkout from the cart has no `bought`, so the next step leads to the cart.
  goBackTo('deliverysection', { companyid, bought: checkoutOf(companyid).bought?.productId })
}

/** Tests where the wish comes from for which a folder is chosen */
const wishFrom = (origin: Wish['origin']) => () => (current.params.wish as Wish | undefined)?.origin === origin

const allCarts = { enterningfrommyshoppingcart: 'entered' }
/**
 * The mark alone is not enough, because `toSearch` repeats the search with this term. If the term
 * is undefined or empty, a later rule decides.
 */
const searched = { when: { EnteringfromSearch: 'entered' }, test: () => context.searchterm }
/** The way back from screens that the shop's home has opened: to the home, past all that was opened since. */
const fromHome = (...on: StateName[]): BackRule[] => [
  { on, when: { mCommDashboard: 'entered' }, act: toHome },
  { on, when: { DashboardcategoryAllBanner: 'entered' }, act: toHome },
]
/**
 * Marks of other ways into the cart. The cart rules that go by `CurrentState` make an exception
 * for them, so that the later cart rules get their turn: the first two marks have rules of their
 * own there, the others end at the last one, the shop's home.
 */
const elsewhere = {
  ...allCarts,
  EnteringfromSearch: 'entered',
  mCommDashboard: 'entered',
  DashboardcategoryAllBanner: 'entered',
}
/**
 * Without the type the array would widen to `string[]`, which `on` does not take.
 */
const cart: StateName[] = ['cartitemslistpage']
const lists: StateName[] = ['products', 'mcommsearchlist']

/** The ways back of all shop screens: on each, the first rule that holds. */
export const shopBack = unlessLinked([
  { on: ['mcommercedashboard', ...companyPages], when: allCarts, act: toAllCarts },

  // a category's own categories, then all
  {
    on: ['ecomcatlist'],
    // An empty `parent` means that all categories are on show, so this rule passes and the next
    // one leads home.
    test: () => current.params.parent,
    // Clearing `parent` makes the steps end: from the categories of parent 12 the first step back
    // shows all, and the second finds '' and goes home.
    act: () => goBackTo('ecomcatlist', { commcustid: current.params.commcustid as string, parent: '' }),
  },
  { on: ['ecomcatlist'], act: toHome },

  { on: [...lists, 'productdetails'], when: { categoryAllBanner: 'entered' }, act: toTree },
  { on: lists, when: { DashboardcategoryAllBanner: 'entered' }, act: toHome },
  { on: lists, act: toTree },

  ...fromHome('productdetails'),
  { on: ['productdetails'], ...searched, act: toSearch },
  { on: ['productdetails'], test: () => preferences.EcommCartId, act: toList },
  { on: ['fromcartproductdetails'], act: toCart },
  { on: ['placeorderproductdetails'], act: toReview },

  {
    on: ['deliverysection', 'addresspage'],
    // Has to stand above the plain rules for these two screens, which would otherwise hold first
    // and lead to the cart or to "Delivery" instead of the product.
    test: () => current.params.bought,
    act: backTo('productdetails', { productID: 'bought', companyid: 'companyid' }),
  },
  { on: ['deliverysection'], act: toCart },
  { on: ['addresspage'], act: backTo('deliverysection', { companyid: 'companyid' }) },
  { on: ['editaddresspage'], act: backTo('addresspage', { companyid: 'companyid' }) },
  { on: ['placingorderpage'], act: toDelivery },
  { on: ['promotionpage'], act: backTo('placingorderpage', { Companyid: 'CompanyId' }) },
  { on: ['ecommpaymentpage'], act: backTo('addresspage', { companyid: 'companyId' }) },

  { on: ['newcartitemslistpage'], act: toAllCarts },
  { on: cart, when: { CurrentState: 'ecomcatlist' }, unless: elsewhere, act: toTree },
  { on: cart, when: { CurrentState: 'products' }, unless: elsewhere, act: toList },
  { on: cart, when: { CurrentState: 'productdetails' }, unless: elsewhere, act: toProduct },
  { on: cart, when: allCarts, act: toAllCarts },
  { on: cart, ...searched, act: toSearch },
  { on: cart, act: toHome },

  // wishlists
  { on: ['wishlistaddingfloder'], test: wishFrom('ProductDetails'), act: toWished },
  { on: ['wishlistaddingfloder'], test: wishFrom('Orderscreen'), act: toReview },
  { on: ['wishlistfolder', 'wishlistaddingfloder'], act: backTo('ecomcatlist', { commcustid: 'companyid' }) },
  { on: ['wishlist'], act: backTo('wishlistfolder', { companyid: 'companyid' }) },

  // account and orders
  { on: ['mcommprofile'], act: backTo('mcommercedashboard', { commcustid: 'companyid' }) },
  {
    on: ['mcommaddresslist', 'mcommpromotionalcouponslist'],
    act: backTo('mcommprofile', { companyid: 'companyid' }),
  },
  { on: ['mcommaddressedit'], act: backTo('mcommaddresslist', { companyid: 'companyid' }) },
  { on: ['mcommorderdetails'], act: backTo('mcommorderlist', { companyid: 'companyid' }) },
  { on: ['orderdetailspage'], act: backTo('orderbycomapnypage', { companyid: 'companyid' }) },
  { on: ['orderbycomapnypage'], act: backTo('orderslistpage') },

  oneStep('mcommorderlist', 'mcommenquireyform', 'mcommproreviewrating', 'productfullview'),
  { on: ['myshoppingcart', 'orderslistpage'], unless: followedLink, act: goHome },
])
