import { reactive } from 'vue'
import { sameId, type Id } from '../../rules/ids'
import type { DeliveryAddress, LineAttribute, OrderUser, ShopCoupon } from '../../services/shop/records'
import { user } from '../../shell/session'

/**
 * The choices between a shop's cart and the order. They are kept outside the history, since a step back would restore
 * earlier ones.
 */
export interface Checkout {
  /** Where the checkout began; sent with the order */
  from: 'cart' | 'buynow'
  /** What "Buy Now" has put into the cart: the line, and the variant that was chosen */
  bought?: { productId: Id; cartId: Id; attributes: LineAttribute[] }
  /** How the order reaches the user; the choices for the other way stay */
  way?: 'pickup' | 'delivery'
  /** The store where it is picked up */
  store?: Id
  /** The type of the delivery setting that was tapped; without one the shop's first counts */
  setting?: string
  /** The receiver of the delivery, with the address */
  address?: OrderUser
  coupon?: ShopCoupon
}

const checkouts = new Map<string, Checkout>()
/** The choices with which each checkout began, to tell the latest one from those before */
const begins = new WeakMap<Checkout, Checkout>()
/** The keys hold the user's id: another user of this phone must not find this one's address. */
const keyOf = (company: Id | undefined) => `${user()?.id} ${company}`

/** The user's choices in a shop; always the same record, whatever begins and ends. */
export function checkoutOf(company: Id | undefined) {
  const key = keyOf(company)
  const found = checkouts.get(key) ?? reactive<Checkout>({ from: 'cart' })
  checkouts.set(key, found)
  return found
}

function restart(company: Id, begun: Checkout) {
  const checkout = checkoutOf(company)
  for (const key of Object.keys(checkout) as (keyof Checkout)[]) delete checkout[key]
  Object.assign(checkout, begun)
  begins.set(checkout, begun)
}
/** Begins a new checkout, from the cart or by "Buy Now"; a chosen coupon stays. */
export const beginCheckout = (company: Id, begun: Checkout) =>
  restart(company, { coupon: checkoutOf(company).coupon, ...begun })
/**
 * Call it when an order is sent, and the returned function once it is placed, to end the checkout. If the next checkout
 * has begun by then, that loses only the spent coupon.
 */
export function checkoutEnd(company: Id) {
  const checkout = checkoutOf(company)
  const { coupon } = checkout
  const begun = begins.get(checkout)
  return () => {
    if (begins.get(checkout) === begun) restart(company, { from: 'cart' })
    else if (checkout.coupon === coupon) delete checkout.coupon
  }
}

/** Takes the coupon off in one shop, or in all. */
export function dropCoupons(company?: Id) {
  for (const [key, checkout] of checkouts) if (company === undefined || key === keyOf(company)) delete checkout.coupon
}

/** An address as orders name it */
const recipientAt = (saved: DeliveryAddress): OrderUser => {
  const { id, endUserId, userName, endUserEmail, phone, street1, street2, city, state, country, location, status } =
    saved
  return {
    addressId: id,
    userId: endUserId,
    userName,
    email: endUserEmail,
    phone,
    fax: 'NA',
    address: `${street1},${street2}`,
    city,
    state,
    country,
    location,
    status,
  }
}

/** Chooses delivery to this address, with the data that the server has saved. */
export function shipTo(company: Id, address: DeliveryAddress) {
  Object.assign(checkoutOf(company), { way: 'delivery', address: recipientAt(address) } satisfies Partial<Checkout>)
}

/** Updates the chosen address after a change of it. */
export function followAddress(company: Id, address: DeliveryAddress) {
  const checkout = checkoutOf(company)
  if (sameId(checkout.address?.addressId, address.id)) checkout.address = recipientAt(address)
}

/** Drops the chosen address after it was deleted. */
export function forgetAddress(company: Id, id: Id) {
  const checkout = checkoutOf(company)
  if (sameId(checkout.address?.addressId, id)) delete checkout.address
}
