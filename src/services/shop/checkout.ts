/*
 * Collects what an order needs and then places it. The caller builds a `ShopOrder` from the
 * replies about delivery, addresses, coupons and cards, and `purchaceproduct` copies it with a few
 * changes: the card is set to null when credits pay, and a total shown as "$1,234.50" is sent as
 * "1234.50". These changes follow the spread of the order, so they win over fields of the same
 * name. Placing an order returns no value, so its id has to be read from the order lists.
 */
import type { Id } from '../../rules/ids'
import { context } from '../../shell/context'
import { ask, del, get, getList, post, put, shop, unread } from '../http'
import { logged } from '../logged'
import type { Envelope } from '../records'
import type { DeliveryAddress, DeliverySetting, PickupStore, ShopCoupon, ShopOrder, Single } from './records'

/** The device's offset as its date texts write it, such as "GMT-0500". */
const timeZone = () => /[A-Z]+[+-]\d+/.exec(String(new Date()))?.[0]

/** Delivery, addresses, coupons, cards, and the order itself. */
export const checkout = {
  // delivery
  getshippingtypebyCommcustId: (companyId: Id) =>
    get<Single<{ shipmentMode: string; subSettings: DeliverySetting[] } | null | undefined>>(
      shop`mobileAppEcommerce/shipmentmode/commCustId/${companyId}`,
    ),
  // The two flags are independent. Pickup continues with `getstorepicupaddress`, and its order has
  // a null `shippingType`; delivery continues with the shipping modes, and its order has a
  // `pickUpStoreId` of 0.
  getdeliverytypedata: (companyId: Id) =>
    get<Single<{ inStorePickup: boolean; shipToAddress: boolean }>>(
      shop`mobileAppEcommerce/deliveryType/companyId/${companyId}`,
    ),
  /** The server takes the position crosswise: the longitude as `lattitude`. */
  getstorepicupaddress: (companyId: Id, longitude: number, latitude: number) =>
    getList<PickupStore>(
      shop`mobileAppEcommerce/customerpickupaddr/commCustId/${companyId}?lattitude=${longitude}&longitude=${latitude}`,
    ),

  // addresses
  getuseraddressformecommerce: (companyId: Id, endUserId: Id) =>
    get<Envelope<DeliveryAddress>>(
      shop`mobileAppEcommerce/deliveryAddress/commCustId/${companyId}/endUserId/${endUserId}`,
    ),
  // The address goes in without an id and comes back with one, which editing and deleting then
  // need.
  UseraddressValidation: (address: Omit<DeliveryAddress, 'id'>) =>
    logged(post<Single<DeliveryAddress>>(shop`mobileAppEcommerce/deliveryAddress`, address)),
  // The server learns which record to change from the `id` inside `address`, as the path carries
  // none.
  puteditaddress: (_addressId: Id, address: DeliveryAddress) =>
    put<void>(shop`mobileAppEcommerce/deliveryAddress`, address, unread),
  deleteaddress: (addressId: Id) => del<void>(shop`mobileAppEcommerce/disableDeliveryAddress/${addressId}`, unread),

  // coupons
  getcouponscodelistbyid: (companyId: Id, endUserId: Id) =>
    get<Envelope<ShopCoupon>>(shop`mobileAppEcommerce/companyCoupons/${companyId}/${endUserId}/unUsedCoupons`),
  // Turns a typed code into coupon records. The validation below needs the coupon's id besides its
  // code, so this lookup comes first.
  getcouponcodestatus: (companyId: Id, endUserId: Id, couponCode: string) =>
    get<Envelope<ShopCoupon>>(
      shop`mobileAppEcommerce/companyId/${companyId}/userId/${endUserId}/couponCode/${couponCode}`,
    ),
  /** Only the reply "valid" lets the coupon count. */
  postforcopunvalidaity: (companyId: Id, couponId: Id, couponCode: string, userId: Id) =>
    ask<Single<string>>(shop`mobileAppEcommerce/companyCoupons/${couponId}/${companyId}/couponCodeValidation`, {
      couponCode,
      userId,
    }),

  // cards
  GetAllCardsEcommerce: (endUserId: Id) =>
    get<Envelope<{ stripeCardId: string; last4?: string }>>(
      shop`mobileAppEcommerce/orderDetails/${endUserId}/stripeCardsDetails`,
    ),
  // Takes a `stripeCardId` as listed by `GetAllCardsEcommerce`. No value comes back for the caller
  // to inspect.
  stripecardvalidationEcommerce: (endUserId: Id, stripeCardId: string) =>
    post<void>(
      shop`mobileAppEcommerce/orders/validateStripeCard/userId/${endUserId}`,
      { stripeToken: '', stripeCardId, currency: 'usd' },
      unread,
    ),

  /** Places the order. The device's position and time zone are added here. */
  purchaceproduct: (companyId: Id, order: ShopOrder) =>
    logged(
      post<void>(
        shop`mobileAppEcommerce/orders/${companyId}/create`,
        {
          ...order,
          stripeDTO: order.paymentType === 'endusercredits' ? null : order.stripeDTO,
          baseGrandTotal: order.baseGrandTotal.replace(/[$,]/g, ''),
          lattitude: context.CurrentLatitude,
          longitude: context.CurrentLongitude,
          timeZone: timeZone(),
        },
        unread,
      ),
    ),
}
