/*
 * Follows orders from the lists through the details to cancelling, with the town as server and
 * `u8` as buyer. Tests change the town's own records and then either open a screen, which loads
 * them, or raise `settled`, upon which open screens load again. Cancelling runs in a fixed order:
 * start it without awaiting, answer the dialog, press a button on the result, and only then await
 * the call. The table of `progressOf` needs no screen, though the hook opens a town for it too.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import type { Sandbox } from '../sandbox/server'
import { allcarts } from '../src/areas/ecommerce/allcarts'
import { orderdetails } from '../src/areas/ecommerce/orderdetails'
import { orders } from '../src/areas/ecommerce/orders'
import { progressOf } from '../src/areas/ecommerce/orderstatus'
import { shoporders } from '../src/areas/ecommerce/shoporders'
import { pressBack } from '../src/shell/back'
import { openDialogs } from '../src/shell/dialogs'
import { raise } from '../src/shell/events'
import { current, go } from '../src/shell/go'
import { pause } from '../src/shell/screen'
import { openScreen, openTown, show, paymentResult } from './town'

let town: Sandbox
const buyer = () => town.town.people.find(({ user }) => user.id === 'u8')!
const orderOf = (id: string) => town.town.orders.find((order) => order.id === id)!
/** The latest order, which still waits, and the one before the demo's first cancelled one */
const waiting = 'Ou8k28n45'

/**
 * Two states show the same details screen, and cancelling can be started from either. Progress,
 * lines and sums come from the loaded detail, so nothing is read before it is there.
 */
async function open(ID = waiting, state: 'mcommorderdetails' | 'orderdetailspage' = 'mcommorderdetails') {
  await go(state, { ID, companyid: 'k28' })
  const screen = show(orderdetails)
  await expect.poll(() => screen.detail.data).toBeTruthy()
  return screen
}
/**
 * The dialog opens some time after the action has started, hence the poll. An action that asks
 * must not be awaited before this call, as it would wait for an answer that never comes.
 */
async function answer(button: string) {
  await expect.poll(() => openDialogs[0]?.message?.buttons).toContain(button)
  openDialogs[0]!.close(button)
}

beforeEach(async () => {
  town = await openTown({ as: 'u8' })
})

const delivery = ['Pending', 'Confirmed', 'Shipped', 'Delivered']
/**
 * `with` returns a copy, so `delivery` keeps `Shipped` as its third step.
 */
const pickup = delivery.with(2, 'Ready for In-store pickup')
// Status 2 belongs to delivery and 5 to pickup; the wrong pairing gives an empty caption and no
// steps, just as the unknown 9 does. A cancelled order has a caption but no steps.
test.each([
  [0, false, 'Pending', 1, delivery],
  [2, false, 'Shipped', 3, delivery],
  [3, true, 'Delivered', 4, pickup],
  [5, true, 'Ready for In-store pickup', 3, pickup],
  [4, false, 'Cancelled', 0, []],
  [2, true, '', 0, []],
  [5, false, '', 0, []],
  [9, false, '', 0, []],
])('status %i, picked up: %s, reads "%s" and fills %i steps', (status, isPickup, caption, reached, steps) =>
  expect(progressOf(status, isPickup)).toEqual({ caption, reached, steps }),
)

test('the list of all shops leads to the orders of one, page by page, and back', async () => {
  await go('orderslistpage')
  const shops = show(orders)
  await expect.poll(() => shops.shops?.map(({ id }) => id)).toEqual(['k28', 'k30'])
  await shops.open(shops.shops![0]!)
  expect(current).toMatchObject({ name: 'orderbycomapnypage', params: { companyid: 'k28' } })
  const { list, ...one } = show(shoporders)
  await expect.poll(() => [list.shown.length, current.title]).toEqual([20, 'Straw Market Online'])
  // Pages hold 20 orders, so 45 of them take two more pages: 20, 40, 45.
  await list.next()
  await list.next()
  expect([list.shown.length, list.ended, list.shown[0]!.id]).toEqual([45, true, waiting])
  // a payment ends elsewhere while somebody reads on the last page
  orderOf(waiting).status = 5
  // The reload must bring the new status and still show all 45 rows; falling back to the first
  // page would leave 20 and lose the reader's place.
  void raise('settled')
  await expect.poll(() => [list.shown.length, list.shown[0]!.status]).toEqual([45, 5])
  await one.open(list.shown[0]!)
  expect(current.name).toBe('orderdetailspage')
  for (const state of ['orderbycomapnypage', 'orderslistpage', 'categories']) {
    await pressBack()
    await expect.poll(() => current.name).toBe(state)
  }
})

test('an order that is booked while "My Orders" or "My Carts" is open shows there', async () => {
  // Takes all orders out of the town but keeps them for later, so that "My Orders" starts empty.
  const booked = town.town.orders.splice(0)
  const line = { cartId: 'l1', endUserId: 'u8', companyId: 'k28', productId: 'k28p3', quantity: 1, attributes: [] }
  town.town.carts = [line]
  const { screen: ordered } = openScreen(orders)
  const { screen: filled } = openScreen(allcarts)
  // Counts shops on one side and cart lines on the other. The final 2 means that the booked orders
  // belong to two shops, not that there are two orders.
  const shown = () => [ordered.shops?.length, filled.carts.data?.length]
  await expect.poll(shown).toEqual([0, 1])
  town.town.orders.push(...booked)
  town.town.carts = []
  void raise('settled')
  await expect.poll(shown).toEqual([2, 0])
})

test('an order adds up to what was paid, and tells two variants of a product apart', async () => {
  const { order } = orderOf(waiting)
  const [line] = order.productList
  const colour = { attributeId: 'a', name: 'Colour', productId: line!.productId }
  // Both lines are the same product and attribute, so only `cartId` can tell their colours apart;
  // the green row has none and must appear on neither. The originals are 2 × 29.90 + 10 = 69.80,
  // which is also the `baseGrandTotal`.
  Object.assign(order, {
    productList: [
      { ...line, cartId: 'l1', quantity: 2, salePrice: 29.9, productDiscountUnit: 'PERCENTAGE', productDiscount: 25 },
      { ...line, cartId: 'l2', quantity: 1, salePrice: 10, productDiscountUnit: 'CURRENCY', productDiscount: 2 },
    ],
    userOrderProductAttrs: [
      { ...colour, attributeDetailsId: 1, valueString: 'Blue', cartId: 'l1' },
      { ...colour, attributeDetailsId: 2, valueString: 'Red', cartId: 'l2' },
      // as "Buy Now" sends it
      { ...colour, attributeDetailsId: 3, valueString: 'Green' },
    ],
    baseGrandTotal: '69.80',
    productNetAmount: 200,
    couponCode: 'REGATTA',
    coupon_discountUnit: 'PERCENTAGE',
    coupon_discountValue: 12.5,
    vatTaxCharged: null,
    shippingCharge: '',
  })
  // A quarter of 29.90 is 7.475, leaving 22.425 a piece; `off` is for the whole line, so two
  // pieces save 14.95. Nothing is rounded here.
  const { lines, sums } = await open()
  expect(
    lines!.map(({ price, attributes }) => [price.unit, price.off, attributes.map((row) => row.valueString)]),
  ).toEqual([
    [22.425, 14.95, ['Blue']],
    [8, 2, ['Red']],
  ])
  // The lines save 14.95 + 2 = 16.95, and the `null` VAT counts as 0.
  expect(sums).toMatchObject({ sums: { original: 69.8, off: 16.95, vat: 0 } })
  // The coupon takes 12.5% of `productNetAmount`, 200, and is listed as a negative amount.
  expect(sums!.more).toEqual([{ label: 'Coupon REGATTA', amount: -25 }])
})

describe('cancelling', () => {
  test('gives credits and stock back once, however often one taps, and leads to its own list', async () => {
    const { order } = orderOf(waiting)
    const product = town.town.products.find(({ productId }) => productId === order.productList[0]!.productId)!
    // Copied as numbers before cancelling, because the town changes these same records.
    const [balance, stock] = [buyer().balance, product.quantity]
    const screen = await open()
    town.faults.push({ match: 'cancelOrder', delay: 200 })
    // Only one dialog gets an answer. If the second tap asked as well, `Promise.all` would never
    // settle. The delay above keeps the request under way long enough for `busy` to be seen.
    const cancelling = Promise.all([screen.cancelorder(), screen.cancelorder()])
    await answer('Cancel order')
    await expect.poll(() => screen.cancelorder.busy).toBe(true)
    const { press, amount } = await paymentResult()
    expect(amount).toBe(order.grandTotal)
    press('My Orders')
    await cancelling
    await expect.poll(() => current.name).toBe('mcommorderlist')
    // A second cancellation would show here as twice the credits or two pieces of stock.
    expect([buyer().balance, product.quantity]).toEqual([balance + order.grandTotal, stock + 1])
    const { list } = show(shoporders)
    await expect.poll(() => list.shown[0]?.status).toBe(4)
    expect((await open()).cancellable).toBe(false)
  })

  test('without an answer says so, and the order shows what the server has', async () => {
    const screen = await open(waiting, 'orderdetailspage')
    town.faults.push({ match: 'cancelOrder', fail: 'offline' })
    const cancelling = screen.cancelorder()
    await answer('Cancel order')
    // Stands for a request that took effect although its answer was lost. The screen can learn of
    // it only by loading the order again.
    orderOf(waiting).status = 4
    const { press, html } = await paymentResult()
    press('Ok')
    await cancelling
    expect(html).toContain('may have been cancelled')
    await expect.poll(() => [screen.progress?.caption, screen.cancellable]).toEqual(['Cancelled', false])
    expect(current.name).toBe('orderdetailspage')
  })

  test('is refused in the words of the server, and "Keep order" sends nothing', async () => {
    const screen = await open('Ou8k28n43')
    // Cancelling is offered even for a shipped order; the refusal comes from the server alone.
    expect([screen.progress?.caption, screen.cancellable]).toEqual(['Shipped', true])
    const keeping = screen.cancelorder()
    await answer('Keep order')
    await keeping
    // The cancellation is sent as a PUT, so there must be none in the calls so far.
    expect(town.calls.some((call) => call.startsWith('PUT'))).toBe(false)
    const cancelling = screen.cancelorder()
    await answer('Cancel order')
    const { press, html } = await paymentResult()
    press('Ok')
    await cancelling
    expect([html, current.name]).toEqual(['This order has left the shop already.', 'mcommorderdetails'])
  })

  // Only a plain `true` offers it. Without data the settings call fails with 500, and then
  // cancelling is offered all the same.
  test.each([
    [{ cancelReq: true }, true],
    [{ cancelReq: false }, false],
    [{ cancelReq: null }, false],
    [{}, false],
    [undefined, true],
  ])('is offered where the shop says so, or cannot be asked: %o', async (data, offered) => {
    // Kept before the stub replaces it; otherwise the stub would call itself for every other
    // address.
    const { fetch } = globalThis
    const settings = () => Response.json({ data }, { status: data ? 200 : 500 })
    vi.stubGlobal('fetch', async (url: string, init?: RequestInit) =>
      url.includes('customerSettings') ? settings() : fetch(url, init),
    )
    const screen = await open()
    // Gives the settings time to arrive. Without the wait, the poll could be content with a value
    // from before the answer.
    await pause(50)
    await expect.poll(() => screen.cancellable).toBe(offered)
  })
})
