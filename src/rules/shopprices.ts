import { feeOf } from './charges.ts'
import { readAmount, readCharge, rounded, type Figure } from './money.ts'

export interface Reduction {
  /** "PERCENTAGE" of an amount, or an amount of "CURRENCY"; any other unit takes nothing off */
  discountUnit?: string | null
  discountValue?: number | string
}
/** What a shop takes off a price between two times, in epoch seconds. */
export interface Discount extends Reduction {
  validFrom: number
  validUntil: number
}

/** The time at which discounts are checked. A screen takes it once for all its prices, so that these fit together. */
export const shopNow = () => Math.round(Date.now() / 1000)

/** Drops what binary arithmetic adds to an amount, so that half a cent is rounded up. */
const exact = (value: number) => Number(value.toFixed(8))

/**
 * What a discount takes off an amount, at most all of it; undefined if its unit is unknown. If the amount, or the unit
 * or value of the discount is missing, the result is NaN, and so is every sum with it.
 */
function reduction(whole: Figure, { discountUnit, discountValue }: Reduction) {
  if (!discountUnit) return NaN
  const amount = readAmount(whole)
  const value = readAmount(discountValue)
  const off = { PERCENTAGE: (amount * value) / 100, CURRENCY: value }[discountUnit]
  return off === undefined ? undefined : exact(Math.min(off, amount))
}

/** What a coupon takes off the total of an order, unrounded. */
export const couponOff = (coupon: Reduction, total: Figure) => reduction(total, coupon) ?? 0

/** A product whose price is 0 or less has none: a quote is asked for. */
export const isOnRequest = (price: Figure) => readAmount(price) <= 0

/** What one piece costs, what it saves, and the discount that does that; no discount is larger than the price. */
export function priceOf<D extends Discount>(salePrice: Figure, discount?: D | null, now = shopNow()) {
  const full = { price: readAmount(salePrice), saved: 0, discount: undefined }
  if (!discount || !(discount.validFrom <= now && now <= discount.validUntil)) return full
  const saved = reduction(full.price, discount)
  return saved === undefined ? full : { price: exact(full.price - saved), saved, discount }
}

/** A product of an order, with the discount of that day. */
export interface Ordered {
  userPurchasedProductCost: number | string
  userPurchasedProductQuantity: number | string
  discountUnit?: string | null
  discountValue?: number | string
}

/** What one piece of an ordered product cost, and what the discount took off all of them. */
export function orderedPrice({ discountUnit, discountValue, ...product }: Ordered) {
  const before = readAmount(product.userPurchasedProductCost)
  const pieces = Math.trunc(readAmount(product.userPurchasedProductQuantity))
  const saved = discountUnit ? (reduction(before, { discountUnit, discountValue }) ?? 0) : 0
  return {
    before,
    unit: exact(before - saved),
    pieces,
    off: exact(saved * pieces),
    discount: saved === 0 ? undefined : { discountUnit, discountValue },
  }
}

/** "25% Off" or "$5 Off"; nothing where that is not known */
export function discountText({ discountUnit, discountValue }: Reduction) {
  if (!discountUnit || Number.isNaN(readAmount(discountValue))) return ''
  return discountUnit === 'PERCENTAGE' ? `${discountValue}% Off` : `$${discountValue} Off`
}

/** What a line of a cart or a wishlist is priced by. */
export interface PricedLine<D extends Discount = Discount> {
  quantity: number
  /** The stock */
  productQuantity: number
  /** The price that discounts are taken from */
  salePrice: number
  /** The price without discount */
  productActualPrice: number
  /** Per cent */
  vatTax?: Figure
  product_Discount?: D | null
}

/** How much of a line can be had. */
export const piecesOf = ({ quantity, productQuantity }: PricedLine) =>
  Math.min(Math.trunc(readAmount(quantity)), readAmount(productQuantity))

/**
 * What a line costs, unrounded. A product that is out of stock costs nothing, but still shows its price and discount.
 * If a figure is missing, those computed from it are NaN.
 */
export function linePrice<D extends Discount>(line: PricedLine<D>, now: number) {
  const { price, saved, discount } = priceOf(line.salePrice, line.product_Discount, now)
  const listed = readAmount(line.productActualPrice)
  const pieces = piecesOf(line)
  const forAll = (one: number) => (pieces === 0 ? 0 : one * pieces)
  const today = discount ? price : listed
  /** One piece; an order is made of both prices, so neither may be missing */
  const unit = Number.isNaN(price + listed) ? NaN : today
  /** Without VAT */
  const cost = exact(forAll(unit))
  const vat = pieces === 0 ? 0 : exact(feeOf(cost, Math.max(0, readCharge(line.vatTax))))
  return { unit, discount, pieces, original: forAll(listed), off: forAll(saved), cost, vat, due: cost + vat }
}
export type LinePrice = ReturnType<typeof linePrice>

/** What the lines of a cart come to. All is rounded but `base`, their sum with VAT. */
export function lineSums(prices: LinePrice[]) {
  const sum = (figure: 'original' | 'off' | 'cost' | 'vat' | 'due' | 'pieces') =>
    exact(prices.reduce((all, price) => all + price[figure], 0))
  return {
    original: rounded(sum('original')),
    off: rounded(sum('off')),
    vat: rounded(sum('vat')),
    saved: rounded(exact(sum('original') - sum('cost'))),
    base: sum('due'),
    pieces: sum('pieces'),
    /** Something that can be had is discounted */
    discounted: prices.some(({ pieces, discount }) => pieces > 0 && discount),
  }
}
export type LineSums = ReturnType<typeof lineSums>

export interface ShopFees {
  convenienceFixedFee?: Figure
  conveniencePercentage?: Figure
}

/** What a shop charges on an amount, unrounded; undefined where it charges nothing. */
export const shopFee = (amount: number, { convenienceFixedFee, conveniencePercentage }: ShopFees) =>
  !(readCharge(convenienceFixedFee) <= 0 && readCharge(conveniencePercentage) <= 0)
    ? exact(feeOf(amount, conveniencePercentage, convenienceFixedFee))
    : undefined

/** What a cart costs before anything is chosen for its delivery. */
export function cartTotal({ base }: LineSums, fees: ShopFees) {
  const fee = shopFee(base, fees)
  return { fee, total: rounded(exact(base + (fee ?? 0))) }
}

/**
 * What an order comes to. The fee is taken on what is left after the coupon, with the delivery. Only the lines are
 * rounded: the server gets all else as it is.
 */
export function orderTotal({ base }: LineSums, fees: ShopFees, delivery = 0, coupon?: Reduction) {
  const net = rounded(base)
  const off = coupon ? couponOff(coupon, net) : 0
  const subtotal = exact(net - off + delivery)
  const fee = shopFee(subtotal, fees)
  return { net, off, subtotal, fee, total: exact(subtotal + (fee ?? 0)) }
}
