import { sameId, type Id } from '../../rules/ids'
import { readAmount } from '../../rules/money'
import { linePrice, piecesOf, priceOf, shopNow } from '../../rules/shopprices'
import { ecommerceService } from '../../services/ecommerceservice'
import type { Envelope } from '../../services/records'
import type {
  CartLine,
  DiscountUnit,
  LineAttribute,
  ProductAttributeValue,
  ProductDiscount,
  ProductItem,
  WishlistLine,
} from '../../services/shop/records'
import { openPicker } from '../../shell/dialogs'
import { raise } from '../../shell/events'
import { changeText, failureText } from '../../shell/failures'
import { registerPrompt } from '../../shell/registerprompt'
import { busyWhile, inTurn, pause, whileOpen } from '../../shell/screen'
import { user } from '../../shell/session'
import AddedToCart from './AddedToCart.vue'
import { keepBought, lastBought } from './bought'
import { checkoutOf } from './checkout'
import { backToShop, countBadge, goOn, openCart, shop } from './shop'

declare module '../../shell/events' {
  interface AppEvents {
    /** A line of a cart has become a wish, perhaps while that cart is on show */
    leftCart: undefined
  }
}

/** Milliseconds for which a chosen variant may still be changed before it is taken */
export const VARIANT_REST = 800

// --- variants --------------------------------------------------------------------------------------------------

export type Line = CartLine | WishlistLine
export const attributesOf = (line: Line) =>
  ('userCartProductAttributes' in line ? line.userCartProductAttributes : line.wishListProductAttributes) ?? []

/** A key that is equal for equal values in any order; a number never equals a text. */
const variantKey = (attributes: ProductAttributeValue[]) =>
  attributes
    .map(({ attributeDetailsId }) => JSON.stringify(attributeDetailsId))
    .sort()
    .join()

/** The line that one more piece of a variant is added to; undefined if it needs a new line. */
export function lineToJoin<L extends Line>(lines: L[], chosen: ProductAttributeValue[]): L | undefined {
  const key = variantKey(chosen)
  const same = key && lines.find((line) => variantKey(attributesOf(line)) === key)
  return same || (lines.some((line) => attributesOf(line).length) ? undefined : lines[0])
}

/** Sorts variants as the server expects them for a product that the cart or folder has already. */
const ascending = (rows: LineAttribute[]) =>
  rows.toSorted((a, b) => (a.attributeDetailsId > b.attributeDetailsId ? 1 : -1))

// --- what is added ---------------------------------------------------------------------------------------------

interface Wanted {
  productId: Id
  quantity: number
  salePrice: number
  discount?: ProductDiscount | null
  instructionBox?: string
}

/** A product in the form that carts and wishlists take: the full price, with the discount beside it. */
export function productItem(
  { productId, quantity, salePrice, discount, instructionBox }: Wanted,
  now = shopNow(),
): ProductItem {
  const valid = priceOf(salePrice, discount, now).discount
  return {
    productId,
    quantity,
    purchaseCost: Number((salePrice * quantity).toFixed(8)),
    productDiscount: valid?.discountValue ?? 0,
    productDiscountUnit: (valid?.discountUnit as DiscountUnit) ?? null,
    instructionBox,
  }
}

/** Counts the lines in the cart again, if its shop is on show. */
const countCart = (company: Id) => void (sameId(shop.ID, company) && countBadge('cart'))

const carts = new Map<string, ReturnType<typeof inTurn>>()

/** Changes of a shop's cart and wishlists that are under way. */
export function cartOf(company: Id) {
  const cart = carts.get(String(company)) ?? inTurn()
  carts.set(String(company), cart)
  return cart
}

/** Nothing was changed, for a reason that the user can read. */
class NotTried extends Error {}

/** Reads what a change builds on. */
async function beforeChange<L>(lines: Promise<Envelope<L>>) {
  try {
    return (await lines).data ?? []
  } catch (reason) {
    throw new NotTried(failureText(reason))
  }
}

/** The lines that a product has in the user's cart */
const linesOf = (company: Id, productId: Id) =>
  beforeChange(ecommerceService.getprodetailsbycartid(user()!.id, company, productId))

/** Where in the cart a product has come to lie */
export interface Added {
  cartId: Id
  /** That line held all that are left already */
  full?: boolean
}

async function intoCart(company: Id, item: ProductItem, attributes: LineAttribute[], lines: CartLine[]) {
  const line = lineToJoin(lines, attributes)
  const rows = lines.length ? ascending(attributes) : attributes.map((row) => ({ ...row, cartId: 0 }))
  try {
    const { id } = user()!
    const { data } = await ecommerceService.postproddetailstocart(id, company, [item], rows, line?.cartId ?? 0)
    return { cartId: data, full: !!line && piecesOf(line) === readAmount(line.productQuantity) }
  } finally {
    // counted even without an answer, since the product may be in the cart
    countCart(company)
  }
}

/** Puts a product into the user's cart, into the line of the same variant if there is one. */
export const addToCart = (company: Id, item: ProductItem, attributes: LineAttribute[]): Promise<Added> =>
  cartOf(company).change(async () => intoCart(company, item, attributes, await linesOf(company, item.productId)))

/** Takes pieces out of a line, and resolves with what is left of it. */
async function takeOut(company: Id, line: CartLine, pieces: number): Promise<CartLine[]> {
  const { id } = user()!
  const { cartId, userCartProductAttributes } = line
  const rest = { ...line, quantity: line.quantity - pieces }
  if (rest.quantity > 0) {
    const { cost } = linePrice(rest, shopNow())
    await ecommerceService.putforcartlist(id, cartId, rest.quantity, userCartProductAttributes ?? [], company, cost)
    return [rest]
  }
  await ecommerceService.deleteformcartlist(id, cartId)
  return []
}

/**
 * Puts a product into the cart for "Buy Now". A second tap before the order replaces the pieces of the first one;
 * pieces that were in the cart before stay.
 */
export const buyAtOnce = (company: Id, item: ProductItem, attributes: LineAttribute[]) =>
  cartOf(company).change(async (): Promise<Added> => {
    const { productId, quantity, instructionBox } = item
    const last = lastBought(company, productId)
    let lines = await linesOf(company, productId)
    const line =
      last && (last.cartId ? lines.find((one) => sameId(one.cartId, last.cartId)) : lineToJoin(lines, last.attributes))
    const pieces = line ? Math.min(last.pieces, line.quantity - last.before) : 0
    if (line && pieces > 0) {
      const isSame = pieces === quantity && lineToJoin(lines, attributes) === line
      if (isSame && (!instructionBox || instructionBox === line.instructionBox)) {
        keepBought(company, productId, { ...last!, cartId: line.cartId })
        return line
      }
      const rest = await takeOut(company, line, pieces)
      lines = lines.flatMap((one) => (one === line ? rest : one))
    }
    // noted before the request, since the product may be in the cart even if no answer comes
    const bought = { attributes, pieces: quantity, before: lineToJoin(lines, attributes)?.quantity ?? 0 }
    keepBought(company, productId, bought)
    const added = await intoCart(company, item, attributes, lines)
    keepBought(company, productId, { ...bought, cartId: added.cartId })
    return added
  })

/** Says what was put into the cart of the shop on show, and leads on from there. */
export async function tellAdded(added: { picture: string; pieces: number; sum: number; full?: boolean }) {
  const next = await openPicker<'cart' | 'shop'>(AddedToCart, added, { light: true })
  if (next === 'cart') await openCart()
  if (next === 'shop') backToShop()
}

// --- the way to a wishlist -------------------------------------------------------------------------------------

/** A product on its way to a folder of the user's wishlists. */
export interface Wish {
  /** The screen that it comes from, to which back leads */
  origin: 'ProductDetails' | 'Cart' | 'Orderscreen'
  item: ProductItem
  /** The chosen variant */
  attributes: LineAttribute[]
  /** The line of the cart that it leaves */
  cartId?: Id
}

/** Returns a function that opens the screen on which the user picks a folder. Call it at the top of a controller. */
export function folderPicker() {
  const here = whileOpen()
  const busy = busyWhile()
  return Object.assign(
    async (wish: Wish) => {
      if (busy.on) return
      if (!user()) return registerPrompt('Please register to Add to wishlist')
      if (wish.attributes.length) await here(busy.during(pause(VARIANT_REST)))
      await goOn('wishlistaddingfloder', { companyid: shop.ID, productid: wish.item.productId, wish })
    },
    { busy },
  )
}

/** A line of the cart as a wish. */
export const wishOf = (line: CartLine, origin: Wish['origin'], now: number): Wish => ({
  origin,
  // a sold-out line has no pieces, so one is wished for
  item: productItem({ ...line, quantity: Math.max(1, line.quantity), discount: line.product_Discount }, now),
  attributes: line.userCartProductAttributes ?? [],
  cartId: line.cartId,
})

// --- between wishlist and cart ---------------------------------------------------------------------------------

/** The message after a failed change, which may have been made all the same. */
export function moveFailed(reason: unknown, where: 'in your cart' | 'on your wishlist') {
  if (reason instanceof NotTried) return reason.message
  const perhaps = `This may be ${where} all the same: please look there before you try again.`
  return changeText(reason, perhaps, `This could not be put ${where}.`)
}

/**
 * Puts a wish into a folder, into the line of the same variant if there is one. One that has left the cart by now was
 * moved by another phone, and is not added again.
 */
export const addToFolder = (company: Id, folder: Id, { item, attributes, cartId }: Wish) =>
  cartOf(company).change(async () => {
    const { id } = user()!
    if (cartId !== undefined && !(await linesOf(company, item.productId)).some((line) => sameId(line.cartId, cartId)))
      throw new NotTried('This is no longer in your cart. It may be on your wishlist already.')
    const lines = await beforeChange(
      ecommerceService.getprodetailsbywishlistididbyfolderid(folder, id, company, item.productId),
    )
    const wish = lineToJoin(lines, attributes)?.wishListId ?? 0
    const rows = lines.length ? ascending(attributes) : attributes
    await ecommerceService.postproddetailstwishlist(folder, id, company, [item], rows, wish)
  })

/**
 * Takes a line that became a wish out of the cart. If it was the line of "Buy Now", the checkout goes on with the cart.
 */
export async function takeFromCart(company: Id, cartId: Id) {
  try {
    await cartOf(company).change(() => ecommerceService.deleteformcartlist(user()!.id, cartId))
  } finally {
    // done even without an answer, since the line may be gone
    raise('leftCart')
    countCart(company)
  }
  const checkout = checkoutOf(company)
  if (sameId(checkout.bought?.cartId, cartId)) Object.assign(checkout, { from: 'cart', bought: undefined })
}

/**
 * Puts a wish into the cart, up to the stock, unless another phone has done so; resolves also with whether it has `left`
 * its folder.
 */
export const moveToCart = (company: Id, wish: WishlistLine, now: number) =>
  cartOf(company).change(async () => {
    const { id } = user()!
    const folders = await beforeChange(ecommerceService.getwishlistfolders(id, company))
    const wishes = folders.flatMap(({ productsInFolder }) => productsInFolder ?? [])
    if (!wishes.some(({ wishListId }) => sameId(wishListId, wish.wishListId))) {
      countCart(company)
      throw new NotTried('This is no longer on your wishlist. It may be in your cart already.')
    }
    const item = productItem({ ...wish, quantity: piecesOf(wish), discount: wish.product_Discount }, now)
    const added = await intoCart(company, item, attributesOf(wish), await linesOf(company, item.productId))
    return ecommerceService.deleteformwishlistlist(id, wish.wishListId).then(
      () => ({ ...added, left: true }),
      () => ({ ...added, left: false }),
    )
  })
