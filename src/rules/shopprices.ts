/** What a shop takes off a price between two times, in epoch seconds. */
export interface Discount {
  validFrom: number
  validUntil: number
  /** "PERCENTAGE" of the price, or an amount of "CURRENCY"; any other unit is no discount */
  discountUnit: string
  discountValue: number | string
}

/** Figures carry four decimals, from which the cents are rounded. */
const exact = (value: number) => Number(value.toFixed(4))

/** What one piece costs, what it saves, and the discount that does that; no discount is larger than the price. */
export function priceOf(salePrice: number, discount?: Discount | null, now = Math.floor(Date.now() / 1000)) {
  const full = { price: Number(salePrice), saved: 0, discount: undefined }
  if (!discount || now < discount.validFrom || now > discount.validUntil) return full
  const value = Number(discount.discountValue)
  const off = { PERCENTAGE: (full.price * value) / 100, CURRENCY: value }[discount.discountUnit]
  if (off === undefined) return full
  const saved = exact(Math.min(off, full.price))
  return { price: exact(full.price - saved), saved, discount }
}

/** "25% Off" or "$5 Off" */
export const discountText = ({ discountUnit, discountValue }: Discount) =>
  discountUnit === 'PERCENTAGE' ? `${discountValue}% Off` : `$${discountValue} Off`
