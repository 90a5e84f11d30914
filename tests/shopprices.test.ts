import { expect, test } from 'vitest'
import { money } from '../src/rules/money'
import { discountText, priceOf, type Discount } from '../src/rules/shopprices'

const off = (discountValue: number | string, discountUnit = 'PERCENTAGE'): Discount => ({
  validFrom: 100,
  validUntil: 200,
  discountUnit,
  discountValue,
})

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
