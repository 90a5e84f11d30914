import { reactive } from 'vue'
import type { Id } from '../rules/ids'
import type { LineAttribute } from '../services/shop/records'

/**
 * What is chosen between a shop's cart and the order. It is kept apart from the history, since a step back would
 * bring back what was chosen before.
 */
export interface Checkout {
  /** How it began: the order says so too */
  from: 'cart' | 'buynow'
  /** What "Buy Now" has put into the cart: the line, and the variant that was chosen */
  bought?: { productId: Id; cartId: Id; attributes: LineAttribute[] }
}

const checkouts = reactive(new Map<string, Checkout>())

/** The checkout under way in a shop. */
export const checkoutOf = (company: Id) => checkouts.get(String(company))

/** The cart and "Buy Now" begin it anew. */
export const beginCheckout = (company: Id, begun: Checkout) => void checkouts.set(String(company), begun)
