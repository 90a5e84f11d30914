/*
 * Declares the states of shops, carts and orders. The rules in `back.ts` lead to several of them
 * by name and fill their parameters from preferences, so names must agree in both places.
 */
import { planned } from '../shell/states'

/**
 * `products` and `productdetails` take the same company id as `companyid`.
 */
interface Shop {
  commcustid: string
  CommCutname: string
}

export const ecommerceStates = {
  mcommercedashboard: planned<Shop>(),
  ecomcatlist: planned<Shop>(),
  products: planned<{ ID: string; companyid: string; name: string }>(),
  productdetails: planned<{ productID: string; companyid: string }>(),
  mcommsearchlist: planned<{ companyid: string; searchname: string }>(),
  mcommenquireyform: planned<{ companyid: string; productid: string; Prodctname: string }>(),
  myshoppingcart: planned({ title: 'My Carts' }),
  cartitemslistpage: planned(),
  newcartitemslistpage: planned(),
  orderslistpage: planned({ title: 'My Orders' }),
  orderbycomapnypage: planned<{ companyid: string }>({ title: 'My Orders' }),
  orderdetailspage: planned(),
}
