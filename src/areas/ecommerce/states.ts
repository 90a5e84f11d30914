/*
 * Ties each state name of the shop area to the screen that it shows, the parameters that it takes
 * and its options. The type argument of `state` carries the parameters, so calls such as goOn can
 * be checked against them. Each screen is a function around `import()`, so its module loads when
 * that function is called, not together with this table. Some screens that serve several names are
 * declared once above the table.
 */
import type { DeliveryAddress, ProductDetail } from '../../services/shop/records'
import { state } from '../../shell/states'
import type { Wish } from './lines'

/** One screen with several names, so that a way back to any of them finds it. */
const product = state<{ productID: string; companyid: string }>(() => import('./product.vue'), {
  title: 'Product',
  bare: true,
})
/**
 * Only the import is shared, not a whole state as with `product`: adding to a wishlist takes a
 * product and a wish as well, and has its own `user` text.
 */
const folders = () => import('./folders.vue')
/**
 * The code behind this screen reads `companyid` through the name `mcommorderlist`, whichever of
 * its two states is on show, so both must keep that parameter. It also reads the user without a
 * check and relies on `user: true` in both.
 */
const shopOrders = () => import('./shoporders.vue')
/**
 * The order list sends `ID` and `companyid` to whichever details state its road names, so both
 * states must accept the same two.
 */
const orderDetails = () => import('./orderdetails.vue')
/**
 * Both cart names use this one object, so a change here reaches both.
 */
const cart = state<{ companyid: string }>(() => import('./cart.vue'), { title: 'Shopping Cart', bare: true })

/**
 * The keys are used as plain names by goOn, the back rules and the checkout road in shop.ts, so a
 * renamed key has to change there too. A new checkout screen belongs in that road as well, or it
 * could open again after the order. Parameter spellings differ between states, as in `companyid`,
 * `CompanyId` and `companyId`; a sender must use the one of its target.
 */
export const ecommerceStates = {
  // catalogue
  mcommercedashboard: state<{ commcustid: string; CommCutname?: string }>(() => import('./home.vue'), {
    title: 'Shop',
  }),
  /** `parent` is the main category whose own categories are shown */
  ecomcatlist: state<{ commcustid: string; parent?: string }>(() => import('./categories.vue'), { title: 'Shop' }),
  products: state<{ ID: string; companyid: string; name?: string }>(() => import('./products.vue'), { title: 'Shop' }),
  mcommsearchlist: state<{ companyid: string; searchname?: string }>(() => import('./products.vue'), {
    title: 'Shop',
  }),
  productdetails: product,
  fromcartproductdetails: product,
  placeorderproductdetails: product,
  productfullview: state<{ Productsarray: ProductDetail['product_sub_Images'] }>(() => import('./pictures.vue'), {
    title: 'Pictures',
  }),
  mcommenquireyform: state<{ companyid: string; productid: string; Prodctname: string }>(
    () => import('./quoteform.vue'),
    { title: 'Request a Quote', user: 'Please register to Submit  Request' },
  ),
  mcommproreviewrating: state<{ companyid: string; productid: string }>(() => import('./review.vue'), {
    title: 'Write a Review',
    user: true,
  }),

  // carts
  myshoppingcart: state(() => import('./allcarts.vue'), { title: 'My Carts', user: true }),
  cartitemslistpage: cart,
  newcartitemslistpage: cart,

  // checkout
  /** `bought` is the product whose "Buy Now" has led there */
  deliverysection: state<{ companyid: string; bought?: string }>(() => import('./delivery.vue'), {
    title: 'Delivery',
    user: true,
    bare: true,
  }),
  /** `ProId` is the part that shows first: "1" the addresses, "2" the form for a new one; `bought` as above */
  addresspage: state<{ companyid: string; ProId?: string; bought?: string }>(() => import('./addresses.vue'), {
    title: 'Select Shipping Address',
    user: true,
    bare: true,
  }),
  editaddresspage: state<{ companyid: string; addressID: string; address: DeliveryAddress }>(
    () => import('./editaddress.vue'),
    { title: 'Edit Shipping Address', user: true, bare: true },
  ),
  promotionpage: state<{ CompanyId: string }>(() => import('./coupons.vue'), { title: 'Coupons', user: true }),
  placingorderpage: state<{ Companyid: string; paymenttype?: string }>(() => import('./placeorder.vue'), {
    title: 'Your Order',
    user: true,
    bare: true,
  }),
  ecommpaymentpage: state<{ companyId: string }>(() => import('./payment.vue'), {
    title: 'Payment',
    user: true,
    bare: true,
  }),

  // wishlists
  wishlistfolder: state<{ companyid: string }>(folders, { title: 'Wishlists' }),
  wishlistaddingfloder: state<{ companyid: string; productid: string; wish: Wish }>(folders, {
    title: 'Add to Wishlist',
    user: 'Please register to Add to wishlist',
  }),
  wishlist: state<{ companyid: string; folder: string }>(() => import('./folder.vue'), { title: 'Wishlist' }),

  // account
  mcommprofile: state<{ companyid: string }>(() => import('./account.vue'), { title: 'Shop Account', user: true }),
  mcommpromotionalcouponslist: state<{ companyid: string }>(() => import('./coupons.vue'), {
    title: 'Coupons',
    user: true,
  }),
  mcommaddresslist: state<{ companyid: string }>(() => import('./addresses.vue'), {
    title: 'My Addresses',
    user: true,
    bare: true,
  }),
  mcommaddressedit: state<{ companyid: string; addressID: string; address: DeliveryAddress }>(
    () => import('./editaddress.vue'),
    { title: 'Edit Address', user: true, bare: true },
  ),
  mcommorderlist: state<{ companyid: string }>(shopOrders, { title: 'My Orders', user: true }),
  mcommorderdetails: state<{ ID: string; companyid: string }>(orderDetails, { title: 'My Order', user: true }),

  // orders of all shops
  orderslistpage: state(() => import('./orders.vue'), { title: 'My Orders', user: true }),
  orderbycomapnypage: state<{ companyid: string }>(shopOrders, { title: 'My Orders', user: true }),
  orderdetailspage: state<{ ID: string; companyid: string }>(orderDetails, { title: 'My Order', user: true }),
}
