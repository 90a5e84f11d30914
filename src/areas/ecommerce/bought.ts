import { sameId, type Id } from '../../rules/ids'
import type { LineAttribute, ShopOrder } from '../../services/shop/records'
import { preferences, storedRecord } from '../../shell/preferences'
import { user } from '../../shell/session'

declare module '../../shell/preferences' {
  interface Preferences {
    /** What "Buy Now" has put into carts and nobody has ordered yet, as JSON */
    BoughtAtOnce: string
  }
}

/** What the last "Buy Now" of a product has put into the cart of a shop. */
interface Bought {
  attributes: LineAttribute[]
  pieces: number
  /** How many pieces lay in the same line before */
  before: number
  /** The line, once the server has named it */
  cartId?: Id
}

const stored = () => storedRecord<Record<string, Bought>>('BoughtAtOnce') ?? {}
/** The keys hold the user's id, since the phone may have another user later. */
const keyOf = (company: Id, productId: Id) => `${user()?.id} ${company} ${productId}`

export const lastBought = (company: Id, productId: Id): Bought | undefined => stored()[keyOf(company, productId)]

/** Keeps it on the device, since the app may be closed before the order. */
export function keepBought(company: Id, productId: Id, bought: Bought | undefined) {
  preferences.BoughtAtOnce = JSON.stringify({ ...stored(), [keyOf(company, productId)]: bought })
}

/** Forgets the purchases that were ordered: they are no longer in the cart. */
export function forgetOrdered(company: Id, { productList }: ShopOrder) {
  for (const { productId, cartId } of productList)
    if (sameId(lastBought(company, productId)?.cartId ?? cartId, cartId)) keepBought(company, productId, undefined)
}
