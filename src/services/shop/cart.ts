/*
 * Reads and changes a user's cart through the shop's server. Nothing is kept here: the caller
 * passes the ids of user, shop and line, and most of them become part of the address, while costs
 * and chosen attributes travel in the body. Changing or deleting needs a line's `cartId`, which
 * comes from the reply to adding or from the line lists.
 */
import type { Id } from '../../rules/ids'
import { del, get, getList, post, put, shop, unread } from '../http'
import { logged } from '../logged'
import type { Envelope } from '../records'
import type { CartLine, LineAttribute, ProductItem, ShopCartEntry, Single } from './records'

export const cart = {
  getcartitemslist: (endUserId: Id, companyId: Id) =>
    get<Envelope<CartLine>>(shop`mobileAppEcommerce/addToCart/cartProductDetails/${endUserId}/${companyId}`),
  // The reply is an envelope of lines even for one product, so the caller has to pick the line it
  // means.
  getprodetailsbycartid: (endUserId: Id, companyId: Id, productId: Id) =>
    get<Envelope<CartLine>>(
      shop`mobileAppEcommerce/addToCart/cartProductDetails/${endUserId}/${companyId}/${productId}`,
    ),
  /** Adds to the line `cartId`, or makes a new one for 0; the reply names the line. */
  postproddetailstocart: (
    endUserId: Id,
    companyId: Id,
    product_ids: ProductItem[],
    userCartProductAttributes: LineAttribute[],
    cartId: Id,
  ) =>
    logged(
      post<Single<Id>>(shop`mobileAppEcommerce/addToCart/createCart/${endUserId}`, {
        companyId,
        cartId,
        product_ids,
        userCartProductAttributes,
      }),
    ),
  // The cost is the caller's to work out, since nothing here derives it from `quantity`.
  putforcartlist: (
    endUserId: Id,
    cartId: Id,
    quantity: number,
    userCartProductAttributes: LineAttribute[],
    companyId: Id,
    purchaseCost: number,
  ) =>
    put<void>(
      shop`mobileAppEcommerce/addToCart/updateQuantity/${endUserId}/${cartId}/${quantity}`,
      { companyId, purchaseCost, userCartProductAttributes },
      unread,
    ),
  deleteformcartlist: (endUserId: Id, cartId: Id) =>
    del<void>(shop`mobileAppEcommerce/addToCart/deleteProduct/${endUserId}/${cartId}`, unread),
  getdatashoppingcart: (endUserId: Id) =>
    getList<ShopCartEntry>(shop`mobileAppEcommerce/myshippingcart/endUserId/${endUserId}`),
}
