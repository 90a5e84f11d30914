/*
 * Checks the arithmetic of the app by calling its rules directly, without a town or a screen. It
 * begins with showing, rounding and reading single amounts and goes on to the fees and totals that
 * build on them. The last part separates two kinds of gap: a missing fee or tax counts as none,
 * while a missing price must not turn into a number.
 */
import { expect, test } from 'vitest'
import { feeOf, paymentCharges, scanAndPayCharges, ticketCharges } from '../src/rules/charges'
import { amountDue, figure, money, rounded, typedAmount, type Figure } from '../src/rules/money'
import { linePrice, orderTotal } from '../src/rules/shopprices'

// 1.005 is stored slightly below its half cent and still goes up, while 1.4349999999999998 is
// truly less and stays at 1.43. A negative half goes away from zero, and a missing value shows as
// nothing, not as $0.00.
test.each([
  [10.275, '$10.28'],
  [1.005, '$1.01'],
  [1.4349999999999998, '$1.43'],
  [1234.5, '$1,234.50'],
  [0, '$0.00'],
  [1.5e-7, '$0.00'],
  [-0.125, '-$0.13'],
  [0.1 + 0.2, '$0.30'],
  [NaN, ''],
  [undefined, ''],
  [null, ''],
  ['', ''],
])('%s credits are shown as "%s"', (value, shown) => expect(money(value as number)).toBe(shown))

test('half a cent goes up and whole cents stay, whatever the amount', () => {
  const amounts = Array.from({ length: 30_000 }, (_, place) => place * 7)
  // Appends the 5 as text, so the number is the closest one to the written decimal and carries no
  // error of a sum: 7 cents give 0.075, which has to become 0.08.
  const halfWay = (cents: number) => Number(`${(cents / 100).toFixed(2)}5`)
  // Collects the amounts that fail instead of stopping at the first, so a broken rounding shows
  // its pattern.
  const wrong = amounts.filter(
    (cents) => rounded(halfWay(cents)) !== (cents + 1) / 100 || rounded(cents / 100) !== cents / 100,
  )
  expect(wrong).toEqual([])
})

// A comma is a decimal sign, so '12,50' is 12.5 and '1,234' has one digit too many. An empty text
// is neither a value nor a problem, and ten digits are already refused for their length.
test.each([
  ['', {}],
  ['0', { value: 0 }],
  ['12.34', { value: 12.34 }],
  ['12.', { value: 12 }],
  ['12,50', { value: 12.5 }],
  ['1,234', { problem: 'digits' }],
  ['12.345', { problem: 'digits' }],
  ['-5', { problem: 'digits' }],
  ['1234567890', { problem: 'length' }],
  ['12345678901', { problem: 'length' }],
])('"%s" in an amount field', (text, read) => expect(typedAmount(text, { longest: 10 })).toEqual(read))

/**
 * With these rates 100 cost 2.5 + 0.50 = 3 more. Cash back of 20 costs 0.30 + 0.25 = 0.55, and its
 * 7.5 % VAT is taken on that fee alone: 0.04.
 */
const rates = {
  conveniencePercentage: 2.5,
  convenienceFixedFee: 0.5,
  cashBackCC: 1.5,
  cashBackCFF: 0.25,
  cashBackVat: 7.5,
}
/**
 * A gift of 1 bears a fee of 0.05 and 0.005 of VAT on it, so 1.055 is booked as 1.06.
 */
const cause = { convCC: 5, convFF: 0, vat: 10 }

// In the row that differs by a cent, 2.5 % of 1.40 is 0.035 and shows as 0.04, but the total is
// rounded from the exact sum, which is stored just below 1.435 and gives 1.43.
test.each<[string, Parameters<typeof scanAndPayCharges>, object]>([
  [
    'an amount with cash back',
    [rates, { amount: 100, cashBack: 20 }],
    { fee: 3, amountWithFee: 103, cashBack: { amount: 20, fee: 0.55, vat: 0.04, total: 20.59 }, total: 123.59 },
  ],
  [
    'a fee and a sum that differ by a cent',
    [{ conveniencePercentage: 2.5, convenienceFixedFee: 0 }, { amount: 1.4 }],
    { fee: 0.04, total: 1.43 },
  ],
  ['no fee without an amount', [rates, { cashBack: 20 }], { fee: 0, amountWithFee: 0, total: 20.59 }],
  [
    'no cash back, no fees for it',
    [rates, { amount: 100, cashBack: 0 }],
    { cashBack: { fee: 0, total: 0 }, total: 103 },
  ],
  [
    'cash back that is taxed but free of a fee',
    [{ cashBackCC: 0, cashBackCFF: 0, cashBackVat: 7.5 }, { cashBack: 20 }],
    { cashBack: { vat: 0 }, total: 20 },
  ],
  [
    'a contribution beside the payment, whose parts add up',
    [rates, { amount: 100, given: [{ amount: 1, ...cause }] }],
    { amountWithFee: 103, contributions: [{ booked: 1.06 }], total: 104.06 },
  ],
  [
    'several contributions, one of them empty',
    [
      {},
      {
        given: [
          { amount: 1, ...cause },
          { amount: 0, ...cause },
          { amount: 1, ...cause },
        ],
      },
    ],
    { contributed: 2.1, total: 2.1 },
  ],
])('%s', (_, [channel, choices], charges) => expect(scanAndPayCharges(channel, choices)).toMatchObject(charges))

/** What a server may send in place of a figure */
const nothing: Figure[] = [undefined, null, '', ' ']

// Each entry prices 100 with the charge left out in one of the four ways; anything but 100 means
// that a gap became NaN or a cost.
test.each<[string, (charge: Figure) => number]>([
  ['bill', (none) => paymentCharges({ conveniencePercentage: none, convenienceFixedFee: none }, 100).total],
  ['ticket', (none) => ticketCharges({ servicetax: none, vat: none }, [100]).total],
  ['payment', (none) => scanAndPayCharges({ conveniencePercentage: none }, { amount: 100 }).total],
  ['cash back', (none) => scanAndPayCharges({ cashBackCC: none, cashBackVat: none }, { cashBack: 100 }).total],
  ['contribution', (none) => scanAndPayCharges({}, { given: [{ amount: 100, convFF: none, vat: none }] }).total],
  [
    'order',
    (none) => orderTotal({ base: 100 } as Parameters<typeof orderTotal>[0], { convenienceFixedFee: none }).total,
  ],
  [
    'product',
    (none) =>
      linePrice({ quantity: 1, productQuantity: 1, salePrice: 100, productActualPrice: 100, vatTax: none }, 0).due,
  ],
  ['purchase of credits', (none) => 100 + feeOf(100, none, none)],
])('a %s without fees and taxes costs what it says', (_, total) =>
  expect(nothing.map(total)).toEqual(nothing.map(() => 100)),
)

test('a price may come as a text, and one that is missing is unknown', () => {
  expect([money('6.25'), amountDue('6.25', 'KVT'), figure('6.25')]).toEqual(['$6.25', 'KVT $6.25', 6.25])
  // 'n/a' joins the gaps here because a price that cannot be read is as unknown as one that is
  // absent. Counting it as 0 would give the thing away for free.
  for (const none of [...nothing, 'n/a']) {
    expect(amountDue(none)).toBe('could not be loaded')
    expect(() => figure(none)).toThrow('missing')
  }
})
