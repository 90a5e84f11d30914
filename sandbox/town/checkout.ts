/*
 * Keeps what the town's shops need at checkout and reckons what an order costs. The tables for
 * delivery, pickup and coupons are keyed by company id, and a missing key has a meaning of its
 * own, such as free delivery or no pickup. `dueFor` joins the cart's lines, the shop's status, the
 * delivery and a coupon into one total, using the shared price rules.
 */
import { linePrice, lineSums, orderTotal, shopNow } from '../../src/rules/shopprices.ts'
import type {
  CartLine,
  DeliveryAddress,
  DeliverySetting,
  PickupStore,
  ShopCoupon,
} from '../../src/services/shop/records.ts'
import { shopStatus } from './shops.ts'

/** How shops deliver; the others do it for nothing. Their settings come in any order. */
export const deliverySettings: Record<string, DeliverySetting[]> = {
  k28: [
    { type: 'family-islands', labelName: 'Mail boat to the Family Islands', value: '12.00', priority: '11' },
    { type: 'express', labelName: 'Express, on the same day', value: '6.50', priority: '10' },
    { type: 'standard', labelName: 'Standard, within three days', value: '3.75', priority: '9' },
  ],
  k29: [{ type: 'standard', labelName: 'Our own van', value: 5, priority: 1 }],
}

/**
 * `shopWays` asks only whether the key is here, so even an empty list would switch pickup on. A
 * store may lack a location, as the counter of `k19` does.
 */
export const pickupStores: Record<string, PickupStore[]> = {
  k6: [
    { id: 'k6a', storeName: 'The bakery', address: 'Wulff Road, Nassau', location: [25.0605, -77.3342] },
    { id: 'k6b', storeName: 'Arawak Cay', address: 'West Bay Street, Nassau', location: [25.0779, -77.3583] },
  ],
  k19: [{ id: 'k19a', storeName: 'The counter', address: 'Nassau' }],
  k28: [
    { id: 'k28a', storeName: 'Bay Street stall', address: 'Straw Market, Bay Street', location: [25.0785, -77.3438] },
    { id: 'k28b', storeName: 'Cable Beach', address: 'West Bay Street, Cable Beach', location: [25.0716, -77.4006] },
  ],
}
/** A shop without stores delivers, one with stores and no more does not. */
export const shopWays = (companyId: string) => ({
  inStorePickup: companyId in pickupStores,
  shipToAddress: companyId !== 'k6',
})

/** Everybody can use each once. */
export const shopCoupons: Record<string, ShopCoupon[]> = {
  k28: [
    { id: 'k28c1', couponCode: 'JUNKANOO', discountUnit: 'PERCENTAGE', discountValue: 8, minimumOrderValue: 25 },
    { id: 'k28c2', couponCode: 'REGATTA', discountUnit: 'PERCENTAGE', discountValue: 12.5, minimumOrderValue: 50 },
    { id: 'k28c3', couponCode: 'CROPOVER', discountUnit: 'CURRENCY', discountValue: 30, minimumOrderValue: 150 },
  ],
  k6: [{ id: 'k6c1', couponCode: 'SWEET', discountUnit: 'CURRENCY', discountValue: 20, minimumOrderValue: 0 }],
}

/**
 * Addresses kept by the town must have an id, whatever `DeliveryAddress` itself demands.
 */
export type TownAddress = DeliveryAddress & { id: string }

const home = { endUserId: 'u8', commCustId: 'k28', userName: 'Hilda Sawyer', phone: 12425550108, state: '' }
/**
 * Each call makes new records, so changes to one list don't reach the next. The coordinates are
 * strings here, unlike those of the pickup stores, and the creation time is not in ISO form, so
 * code can't count on `Date` to parse it.
 */
export const addresses = (): TownAddress[] => [
  {
    ...home,
    id: 'A1',
    street1: 'The blue house beside the Anglican church',
    street2: 'Gregory Town Road,Gregory Town,Eleuthera,Eleuthera',
    city: 'Eleuthera',
    zip: 25081,
    country: 'BS',
    endUserEmail: 'hilda@example.com',
    location: ['25.3927', '-76.5586'],
    status: 'active',
    createdDtTime: '9-March-2026 24:05:7',
  },
]

/** What an order must come to, by the prices of now. */
export const dueFor = (companyId: string, lines: CartLine[], delivery: number, coupon?: ShopCoupon) => {
  // The time is read once for the whole order, so that no two lines are priced at different
  // moments.
  const now = shopNow()
  const sums = lineSums(lines.map((line) => linePrice(line, now)))
  // `delivery` is an amount that the caller has already settled, and without a coupon undefined is
  // passed on.
  return orderTotal(sums, shopStatus(companyId), delivery, coupon)
}
