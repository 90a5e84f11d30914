/*
 * Checks the price rules as plain calculations, without a town or a screen. `priceOf` gives the
 * price of one piece at a given moment; for carts, `linePrice` feeds `lineSums`, whose result goes
 * with the shop's fees into `cartTotal`. The time is passed in, so the results don't depend on the
 * clock.
 */
import { expect, test } from 'vitest'
import { money } from '../src/rules/money'
import {
  cartTotal,
  discountText,
  linePrice,
  lineSums,
  priceOf,
  type Discount,
  type PricedLine,
  type ShopFees,
} from '../src/rules/shopprices'

const off = (discountValue: number | string, discountUnit = 'PERCENTAGE'): Discount => ({
  validFrom: 100,
  validUntil: 200,
  discountUnit,
  discountValue,
})

// The last second of a discount, 200, still counts. Savings stay unrounded, as 7.475 beside the
// shown $22.43, and never exceed the price: 5 off 4 saves 4.
test.each([
  ['a quarter off, to the cent', 29.9, off(25), 150, '$22.43', 7.475],
  ['a tenth off, written as text', 19.99, off('10'), 150, '$17.99', 1.999],
  ['an amount off', 12, off(5, 'CURRENCY'), 150, '$7.00', 5],
  ['on its last second', 20, off(50), 200, '$10.00', 10],
  ['a second later', 20, off(50), 201, '$20.00', 0],
  ['before it begins', 20, off(50), 99, '$20.00', 0],
  ['more off than the price', 4, off(5, 'CURRENCY'), 150, '$0.00', 4],
  ['an unknown unit', 20, off(5, 'PIECES'), 150, '$20.00', 0],
  ['no discount', 20, null, 150, '$20.00', 0],
])('a product with %s', (_, salePrice, discount, now, shown, saved) => {
  const price = priceOf(salePrice, discount, now)
  expect([money(price.price), price.saved, !!price.discount]).toEqual([shown, saved, saved > 0])
})

test('a discount says what it takes off', () =>
  expect([off(25), off(5, 'CURRENCY')].map(discountText)).toEqual(['25% Off', '$5 Off']))

const now = 150
const line = (more: Partial<PricedLine>): PricedLine => ({
  quantity: 1,
  productQuantity: 9,
  salePrice: 20,
  productActualPrice: 20,
  ...more,
})
/**
 * Three pieces cost 89.70, less 22.425. VAT is taken from what remains: 10% of 67.275 is 6.7275,
 * shown as $6.73.
 */
const tote = line({ salePrice: 29.9, productActualPrice: 29.9, quantity: 3, vatTax: 10, product_Discount: off(25) })
const fan = line({ salePrice: 12, productActualPrice: 12 })

// In the first cart the fee is 1.5% of 86.0025 plus 0.30, about 1.59. Pieces beyond the stock
// don't count: 7 wanted of 4 make $80.00, and a line without stock adds nothing. A lower
// `productActualPrice` replaces the sale price without counting as a saving.
test.each<[string, PricedLine[], ShopFees, string]>([
  // original, discount, VAT, fee, total, saved, pieces
  [
    'a discounted one with VAT, and one without either',
    [tote, fan],
    { conveniencePercentage: 1.5, convenienceFixedFee: 0.3 },
    '$101.70 $22.43 $6.73 $1.59 $87.59 $22.43 4',
  ],
  [
    'a fee that is rounded only with the total',
    [line({ quantity: 3, vatTax: 5, product_Discount: off(10) })],
    { conveniencePercentage: 1, convenienceFixedFee: 0.5 },
    '$60.00 $6.00 $2.70 $1.07 $57.77 $6.00 3',
  ],
  [
    'more than there is',
    [line({ quantity: 7, productQuantity: 4, product_Discount: off(5, 'CURRENCY') })],
    {},
    '$80.00 $20.00 $0.00 - $60.00 $20.00 4',
  ],
  [
    'nothing left',
    [line({ quantity: 2, productQuantity: 0, vatTax: 10 }), fan],
    {},
    '$12.00 $0.00 $0.00 - $12.00 $0.00 1',
  ],
  [
    'a discount that is over, and a lower price of today',
    [line({ productActualPrice: 18, product_Discount: { ...off(50), validUntil: 149 } })],
    { convenienceFixedFee: 0.5 },
    '$18.00 $0.00 $0.00 $0.50 $18.50 $0.00 1',
  ],
  [
    'half a cent',
    [line({ salePrice: 1.15, productActualPrice: 1.15, vatTax: 10 })],
    {},
    '$1.15 $0.00 $0.12 - $1.27 $0.00 1',
  ],
])('a cart with %s', (_, lines, fees, expected) => {
  const sums = lineSums(lines.map((one) => linePrice(one, now)))
  const { fee, total } = cartTotal(sums, fees)
  // A cart without fees has an empty text for the fee; the dash keeps its place among the figures.
  const figures = [
    money(sums.original),
    money(sums.off),
    money(sums.vat),
    money(fee) || '-',
    money(total),
    money(sums.saved),
  ]
  expect([...figures, sums.pieces].join(' ')).toBe(expected)
})
