import { sameId, type Id } from '../rules/ids'
import { priceOf, shopNow } from '../rules/shopprices'
import { ecommerceService } from '../services/ecommerceservice'
import type {
  CartLine,
  DiscountUnit,
  LineAttribute,
  ProductAttributeValue,
  ProductDiscount,
  ProductItem,
  WishlistLine,
} from '../services/shop/records'
import { openModal } from '../shell/dialogs'
import { registerPrompt } from '../shell/registerprompt'
import { busyWhile, inTurn, pause, whileOpen } from '../shell/screen'
import { user } from '../shell/session'
import AddedToCart from './AddedToCart.vue'
import { backToShop, countBadge, goOn, openCart, shop } from './shop'

/** Milliseconds for which a chosen variant may still be changed before it is taken */
export const VARIANT_REST = 800

// --- variants --------------------------------------------------------------------------------------------------

type Line = CartLine | WishlistLine
const attributesOf = (line: Line) =>
  ('userCartProductAttributes' in line ? line.userCartProductAttributes : line.wishListProductAttributes) ?? []

/** The same for the same values in any order; a number is never a text. */
const variantKey = (attributes: ProductAttributeValue[]) =>
  attributes
    .map(({ attributeDetailsId }) => JSON.stringify(attributeDetailsId))
    .sort()
    .join()

/** The line of a product that one more piece of a variant joins; without any it takes a new one. */
export function lineToJoin<L extends Line>(lines: L[], chosen: ProductAttributeValue[]): L | undefined {
  const key = variantKey(chosen)
  const same = key && lines.find((line) => variantKey(attributesOf(line)) === key)
  return same || (lines.some((line) => attributesOf(line).length) ? undefined : lines[0])
}

// --- what is added ---------------------------------------------------------------------------------------------

interface Wanted {
  productId: Id
  quantity: number
  salePrice: number
  discount?: ProductDiscount | null
  instructionBox?: string
}

/** A product as carts and wishlists take it: its price without the discount, which stands beside it. */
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

/** What is on its way to a cart; whoever reads the cart waits for it. */
export const changes = busyWhile()
const turn = inTurn()
/** One after the other, so that each finds what the one before has left */
export const changeCart = <T>(action: () => Promise<T>) => changes.during(turn(action))
/** Resolves once everything that was sent to a cart until now has its answer. */
export const cartSettled = () => turn(async () => {})

/**
 * Puts a product into the user's cart, into the line of the same variant if there is one, and resolves with the id of
 * the line.
 */
export const addToCart = (company: Id, item: ProductItem, attributes: LineAttribute[]): Promise<Id> =>
  changeCart(async () => {
    const { id } = user()!
    const { data } = await ecommerceService.getprodetailsbycartid(id, company, item.productId)
    const cartId = lineToJoin(data ?? [], attributes)?.cartId ?? 0
    const rows = data?.length ? attributes : attributes.map((row) => ({ ...row, cartId: 0 }))
    try {
      return (await ecommerceService.postproddetailstocart(id, company, [item], rows, cartId)).data
    } finally {
      // without an answer it may be there all the same
      if (sameId(shop.ID, company)) void countBadge('cart')
    }
  })

/** Says what was put into the cart of the shop on show, and leads on from there. */
export async function tellAdded(added: { picture: string; pieces: number; sum: number }) {
  const next = await openModal<'cart' | 'shop'>(AddedToCart, added)
  if (next === 'cart') await openCart()
  if (next === 'shop') backToShop()
}

// --- the way to a wishlist -------------------------------------------------------------------------------------

/** A product on its way to a folder of the user's wishlists. */
export interface Wish {
  /** Where it comes from, and the way back leads */
  origin: 'ProductDetails' | 'Cart' | 'Orderscreen'
  item: ProductItem
  /** The chosen variant */
  attributes: LineAttribute[]
  /** The line of the cart that it leaves */
  cartId?: Id
}

/** The way to the screen on which the user picks a folder. Call it at the top of a controller. */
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
  item: productItem({ ...line, discount: line.product_Discount }, now),
  attributes: line.userCartProductAttributes ?? [],
  cartId: line.cartId,
})
