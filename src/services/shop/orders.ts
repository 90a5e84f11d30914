/*
 * Lists a user's placed orders, reads one in detail and cancels it. Cancelling puts the new status
 * into the path, the 4 of `ShopOrderStatus.cancelled`, so a change to that table changes the
 * request too. The position goes into the query, with 0 for a coordinate that is unknown, and the
 * request has no body.
 */
import type { Id } from '../../rules/ids'
import { context } from '../../shell/context'
import { get, put, shop, unread } from '../http'
import type { Envelope } from '../records'
import {
  ShopOrderStatus,
  type OrderedProduct,
  type ShopOrderDetails,
  type ShopOrderEntry,
  type Single,
} from './records'

/** Orders that were placed. */
export const orders = {
  /** Newest first; the pages begin with 0. */
  getorderslistwithlimit: (companyId: Id, endUserId: Id, page: number, limit: number) =>
    get<Envelope<ShopOrderEntry>>(
      shop`mobileAppEcommerce/companyId/${companyId}/userId/${endUserId}/ordersWithLimit?page=${page}&limit=${limit}&order=desc&orderBy=createdAt`,
    ),
  // Covers the orders of all shops, so each entry names its company; `getorderslist` asks for the
  // same kind of entry from one shop.
  getallproductslistbyenduserid: (endUserId: Id) =>
    get<Envelope<OrderedProduct>>(shop`mobileAppEcommerce/orderDetails/${endUserId}/orderedProducts`),
  // Returns no value, so cancelled orders cannot be listed from this call.
  getallcommpanycancelledorderdata: (endUserId: Id) =>
    get<void>(shop`mobileAppEcommerce/cancelorderdetails/endUserId/${endUserId}`, unread),
  // Takes the company before the order, both of type `Id`, so the compiler does not notice a swap.
  getorderdetails: (companyId: Id, orderId: Id) =>
    get<Single<ShopOrderDetails>>(shop`mobileAppEcommerce/orderDetails/${companyId}/${orderId}`),
  getcancelorderstatus: (companyId: Id) =>
    get<Single<{ cancelReq: boolean }>>(shop`mobileAppEcommerce/customerSettings/customerId/${companyId}`),
  /** `createdAt` is the shop time of the cancelling. */
  putcancelorder: (orderId: Id, createdAt: string) =>
    put<void>(
      shop`mobileAppEcommerce/orders/${orderId}/${ShopOrderStatus.cancelled}/${createdAt}/cancelOrder?lat=${context.CurrentLatitude ?? 0}&long=${context.CurrentLongitude ?? 0}`,
      undefined,
      unread,
    ),
  // Asks the server to generate the invoice; the document itself is not handed to the caller.
  getinvoive: (companyId: Id, orderId: Id) =>
    get<void>(shop`mobileAppEcommerce/${companyId}/${orderId}/generateInvoice`, unread),
  getorderslist: (companyId: Id, endUserId: Id) =>
    get<Envelope<OrderedProduct>>(shop`mobileAppEcommerce/orderDetails/${companyId}/${endUserId}/orderedProducts`),
}
