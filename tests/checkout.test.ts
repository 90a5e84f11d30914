/*
 * Follows the checkout of the shops from delivery, address and coupon to the placed order, with
 * the real screens running against a sandbox town. What is chosen is kept per shop in checkoutOf,
 * outside the screens, so tests set it directly and then look at how a screen uses it. Many tests
 * delay an order or lose its answer and do something meanwhile, since the late result must end its
 * own checkout and nothing else. They also step back afterwards, because the pages of a finished
 * checkout may not come up again.
 */
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import type { Sandbox } from '../sandbox/server'
import { addresses } from '../src/areas/ecommerce/addresses'
import { beginCheckout, checkoutEnd, checkoutOf, shipTo } from '../src/areas/ecommerce/checkout'
import { coupons } from '../src/areas/ecommerce/coupons'
import { delivery } from '../src/areas/ecommerce/delivery'
import { editaddress } from '../src/areas/ecommerce/editaddress'
import { home } from '../src/areas/ecommerce/home'
import { shopOrder } from '../src/areas/ecommerce/order'
import { payment } from '../src/areas/ecommerce/payment'
import { placeorder } from '../src/areas/ecommerce/placeorder'
import { product } from '../src/areas/ecommerce/product'
import { shop } from '../src/areas/ecommerce/shop'
import type { Place } from '../src/platform/directions'
import { position } from '../src/platform/position'
import { readAddress } from '../src/rules/addresses'
import { money } from '../src/rules/money'
import type { CartLine, DeliveryAddress, OrderUser, ShopCoupon } from '../src/services/shop/records'
import { pressBack } from '../src/shell/back'
import { openDialogs } from '../src/shell/dialogs'
import { raise } from '../src/shell/events'
import { current, go } from '../src/shell/go'
import { openMenu } from '../src/shell/menus'
import { pause } from '../src/shell/screen'
import { underWay } from '../src/shell/settle'
import { write } from '../src/shell/write'
import { answerDialogs, nassau, openTown, show, paymentResult } from './town'

let town: Sandbox
let told: string[]
/**
 * Looked up at each call, because every test gets a town of its own.
 */
const alma = () => town.town.people[0]!
/**
 * Counts the recorded calls that contain this piece. Zero for '/create' shows that no order was
 * sent at all, which is more than that none was booked.
 */
const requests = (piece: string) => town.calls.filter((call) => call.includes(piece)).length

/**
 * Numbers the lines by the current length of the cart, so the first line of an empty one is 'l0'.
 * The id is returned because a "Buy Now" has to name its line.
 */
function fill(productId: string, quantity: number, companyId = 'k28') {
  const cartId = `l${town.town.carts.length}`
  town.town.carts.push({ cartId, endUserId: 'u1', companyId, productId, quantity, attributes: [] })
  return cartId
}
/**
 * Zip and phone are numbers here as the server stores them, while the form holds texts. Tests
 * spread this record and change the id or the company rather than the record itself.
 */
const unit4: DeliveryAddress = {
  id: 'unit4',
  street1: 'Unit 4',
  street2: '12 Bay Street,Downtown,Nassau,New Providence',
  city: 'Nassau',
  state: '',
  zip: 8174,
  country: 'BS',
  phone: 12425550101,
  endUserEmail: 'alma@example.com',
  userName: 'Alma Rolle',
  endUserId: 'u1',
  commCustId: 'k28',
  location: [25.0782, -77.3431],
  status: 'active',
  createdDtTime: '9-March-2026 24:05:7',
}
/**
 * 8 % off: two pieces of k28p3 at 12 each cost 24 and save 1.92, three cost 36 and save 2.88.
 */
const junkanoo: ShopCoupon = {
  id: 'k28c1',
  couponCode: 'JUNKANOO',
  discountUnit: 'PERCENTAGE',
  discountValue: 8,
  minimumOrderValue: 25,
}
/**
 * Stops waiting at a failure too, so tests with faults get their screen as well. Where a figure is
 * missing neither state comes, so those tests open the screen themselves.
 */
async function review(companyid = 'k28') {
  await go('placingorderpage', { Companyid: companyid })
  const screen = show(placeorder)
  await expect.poll(() => screen.basis.ready || screen.basis.failed).toBe(true)
  return screen
}

beforeEach(async () => {
  town = await openTown({ as: 'u1' })
  town.town.orders = []
  town.town.addresses.push({ ...unit4, id: 'unit4' })
  told = answerDialogs()
  // Places the device in Nassau, so the form for a new address starts with a pin and an address
  // there.
  write({ context: { CurrentLatitude: nassau.latitude, CurrentLongitude: nassau.longitude } })
  // The checkouts live in the app and not in the town, so a new town leaves them filled.
  // checkoutEnd returns the function that ends one, hence the second pair of brackets.
  for (const ID of ['k28', 'k29', 'k6']) checkoutEnd(ID)()
})

describe('the body of an order', () => {
  // Only the fields that matter to an order are given, hence the cast. By default a line costs
  // 100, without tax or discount, so each test names just what it changes.
  const line = (values: Partial<CartLine>) =>
    ({
      cartId: 'l1',
      productId: 'p1',
      quantity: 1,
      productQuantity: 9,
      salePrice: 100,
      productActualPrice: 100,
      vatTax: 0,
      userCartProductAttributes: [],
      ...values,
    }) as unknown as CartLine
  const red = { attributeDetailsId: 'red', attributeId: 'colour', name: 'Colour', valueString: 'Red' }
  // Valid from 0 to 1000: the usual `now` of 500 lies inside, the 1001 of the last row just
  // outside.
  const discount = { validFrom: 0, validUntil: 1000, discountUnit: 'PERCENTAGE', discountValue: 25 } as const
  const totes = line({
    quantity: 3,
    salePrice: 29.9,
    productActualPrice: 29.9,
    vatTax: 10,
    product_Discount: discount,
    userCartProductAttributes: [red],
  })
  const fan = line({ cartId: 'l2', salePrice: 12, productActualPrice: 12 })
  const express = { type: 'express', labelName: 'Express', value: '6.50', priority: '10' }
  const fees = { conveniencePercentage: 1.5, convenienceFixedFee: 0.3 }
  const user: OrderUser = { userId: 'u1', userName: 'Alma Rolle', email: '', phone: '', fax: 'NA' }
  const none = { couponCode: null, coupon_discountUnit: null, coupon_discountValue: 0 }

  // In the first row 29.90 less 25 % is 22.425, three times 67.275, and with 10 % tax and the 12
  // of the fan 86.00. Less 8 % that is 79.12, with delivery 85.62, and 1.5 % + 0.30 make the fee
  // of 1.5843. The quantity of 2 counts lines, not pieces. A coupon of 50 on 12 stops at zero and
  // does not touch the delivery.
  test.each([
    [
      'delivery with a coupon and fees',
      { lines: [totes, fan], fees, delivery: express, coupon: junkanoo },
      {
        items_quantity: 2,
        baseGrandTotal: '$101.70',
        productNetAmount: 86,
        vatTaxCharged: 6.73,
        couponCode: 'JUNKANOO',
        coupon_discountValue: 8,
        subtotal: 85.62,
        kwFees: 1.5843,
        grandTotal: 87.2043,
        shippingType: 'express',
        shippingCharge: 6.5,
        pickUpStoreId: 0,
        checkOutFrom: 'cart',
        userOrderProductAttrs: [red],
      },
    ],
    [
      'pickup where nothing is charged',
      { lines: [fan], store: 'k28a' },
      { ...none, subtotal: 12, grandTotal: 12, shippingType: null, shippingCharge: 0, pickUpStoreId: 'k28a' },
    ],
    [
      'a coupon above the total, which leaves the delivery to pay',
      {
        lines: [fan],
        delivery: express,
        coupon: { ...junkanoo, discountUnit: 'CURRENCY' as const, discountValue: 50 },
      },
      { subtotal: 6.5, grandTotal: 6.5, productNetAmount: 12 },
    ],
    [
      'what was bought at once, with the whole cart',
      { lines: [totes, fan], bought: { productId: 'p1', cartId: 'l2', attributes: [] } },
      { checkOutFrom: 'buynow', items_quantity: 2, userOrderProductAttrs: [] },
    ],
    [
      'what was bought at once and has left the cart since',
      { lines: [totes], bought: { productId: 'p1', cartId: 'l2', attributes: [] } },
      { checkOutFrom: 'cart', userOrderProductAttrs: [red] },
    ],
    [
      'lines that are out of stock or whose discount is over',
      { lines: [line({ cartId: 'gone', productQuantity: 0, quantity: 0 }), totes], now: 1001 },
      {
        items_quantity: 1,
        productNetAmount: 98.67,
        productList: [expect.objectContaining({ cartId: 'l1', productDiscount: 0, productDiscountUnit: null })],
      },
    ],
  ])('%s', (_, given, body) => {
    // `given` is spread last and so replaces the defaults, among them the empty fees.
    const order = shopOrder({ now: 500, fees: {}, user, companyName: 'Straw Market Online', ...given })
    expect(order).toMatchObject(body)
    // Without fees the key is absent from the body, not 0.
    expect('kwFees' in order).toBe('fees' in given)
  })
})

// The parts are counted from the end: the country goes, then come the island, the city and the
// area. An unknown country such as Atlantis is taken off as well but gives no code. The longest
// text, with more parts than the lines hold, is kept whole as the street.
test.each([
  ['a, b, c, d, e, f, The Bahamas', 'd', 'e', ['b,c,d', 'e,f'], 'a, b, c, d, e, f, The Bahamas', 'BS'],
  ['c, d, e, f, Bahamas', 'd', 'e', ['c,d', 'e,f'], 'c,d,e,f', 'BS'],
  ['d, e, f, Atlantis', 'd', 'e', ['d', 'e,f'], 'd,e,f', undefined],
  ['e, f, Bahamas', '', 'e', ['', 'e,f'], 'e,f', 'BS'],
])('reads the address "%s"', (formatted_address, area, city, lines, street2, country) =>
  expect(readAddress({ formatted_address })).toEqual({ area, city, lines, street2, country, zip: undefined }),
)

describe('an order', () => {
  // Taps twice on one screen and once more on a second one, so the guard has to hold across
  // screens and not just within one.
  test('is placed and paid once, however often one taps, and ends the checkout', async () => {
    fill('k28p3', 2)
    shipTo('k28', unit4)
    checkoutOf('k28').coupon = junkanoo
    const screen = await review()
    town.faults.push({ match: '/create', delay: 500 })
    const first = Promise.all([screen.sendOrder(), screen.sendOrder()])
    // The order under way is known to the whole app, which is how the screen opened next can
    // refuse to send.
    await expect.poll(() => underWay.value).toBe(true)
    // the same screen is opened again meanwhile
    const again = show(placeorder)
    await expect.poll(() => again.basis.ready).toBe(true)
    const second = again.sendOrder()
    // There is one dialog although three taps were made, and it tells the user to wait.
    expect(openDialogs).toMatchObject([{ message: { title: 'Please wait' } }])
    await second
    const { press, ...result } = await paymentResult()
    expect(result).toMatchObject({ whom: 'to Straw Market Online', html: 'Thank you! Your order has been placed.' })
    // Has to come before the await: the first sending ends only after its result was answered.
    press('Continue Shopping')
    await first
    // 24 - 8 % + 3.75, and 1.5 % + 0.30 of that
    expect([town.town.orders.length, alma().balance, result.amount]).toEqual([1, 223.48, expect.closeTo(26.52)])
    // Only the origin is left of the checkout, so neither the address nor the coupon is carried
    // into the next order.
    expect([town.town.carts, checkoutOf('k28')]).toEqual([[], { from: 'cart' }])
  })

  test('that is answered late spends its coupon, and leaves alone what is chosen for the next one', async () => {
    fill('k28p3', 2)
    shipTo('k28', unit4)
    checkoutOf('k28').coupon = junkanoo
    const screen = await review()
    town.faults.push({ match: '/create', delay: 100 })
    void screen.sendOrder()
    const next = { from: 'buynow' as const, bought: { productId: 'k28p3', cartId: 'next', attributes: [] } }
    // Starts another checkout in the same shop while the order is still out. A coupon outlives
    // beginCheckout, so it has to be the answer that removes it.
    beginCheckout('k28', next)
    Object.assign(checkoutOf('k28'), { way: 'pickup', store: 'k28a' })
    await paymentResult()
    // toEqual passes over undefined properties, so this proves that the coupon is gone and that
    // the new way and store are untouched.
    expect(checkoutOf('k28')).toEqual({ ...next, way: 'pickup', store: 'k28a' })
  })

  test.each([
    ['My Orders', 'mcommorderlist'],
    ['Continue Shopping', 'mcommercedashboard'],
  ])('ends with the way to its shop, in place of the whole checkout: "%s"', async (button, state) => {
    fill('k28p3', 1)
    shipTo('k28', unit4)
    // Builds the history of a whole checkout: product, cart, delivery, order. After the order one
    // step back has to reach the product, past all the pages between.
    await go('productdetails', { productID: 'k28p3', companyid: 'k28' })
    await go('cartitemslistpage', { companyid: 'k28' })
    await go('deliverysection', { companyid: 'k28' })
    const screen = await review()
    void screen.sendOrder()
    const { press } = await paymentResult()
    expect(screen.placed).toBe(true)
    press(button)
    await expect.poll(() => current.name).toBe(state)
    await pressBack()
    await expect.poll(() => current.name).toBe('productdetails')
  })

  // Without `done` the order never reaches the books. With `done: true` the server books it and
  // only its answer is lost, which the app can find out from the cart alone.
  const lost = { fail: 'offline' } as const
  test.each([
    ['placed', {}, '', 'mcommercedashboard'],
    ['placed, and leaves a line that is sold out', {}, 'k28p7', 'mcommercedashboard'],
    ['placed, while the cart was filled again', {}, 'k28p3', 'placingorderpage'],
    ['placed, but its answer lost', { ...lost, done: true }, '', 'mcommercedashboard'],
    ['lost on its way', lost, '', 'placingorderpage'],
    ['refused', { fail: 409 }, '', 'placingorderpage'],
  ] as const)('that is %s after its screen was left: where a step back leads', async (_, fault, more, state) => {
    // The order page stays behind in the history, so it is shown again on a step back and has to
    // decide from the cart whether there is still something to order.
    fill('k28p3', 1)
    shipTo('k28', unit4)
    await go('productdetails', { productID: 'k28p3', companyid: 'k28' })
    await go('cartitemslistpage', { companyid: 'k28' })
    const screen = await review()
    town.faults.push({ match: '/create', delay: 100, times: 1, ...fault })
    void screen.sendOrder()
    await go('mcommorderlist', { companyid: 'k28' })
    const { press } = await paymentResult()
    press('Ok')
    // Filled after the answer. The sold-out k28p7 cannot be ordered, so the page is left all the
    // same, while k28p3 makes it a checkout again.
    if (more) fill(more, 1)
    await pressBack()
    await expect.poll(() => current.name).toBe('placingorderpage')
    const again = show(placeorder)
    await expect.poll(() => again.basis.cart.known).toBe(true)
    // Leaves time for a redirect, since the rows that expect to stay would otherwise pass before
    // one could happen.
    await pause(50)
    expect(current.name).toBe(state)
  })

  // Leaves the order and returns to it while its answer is still out, so the result meets another
  // screen than the one that sent it.
  async function leaveAndComeBack() {
    await go('mcommorderlist', { companyid: 'k28' })
    await pressBack()
    await pause(50)
    show(placeorder)
  }
  // Steps back to the delivery and goes forward again, which makes a new page of the same order
  // instead of the old one.
  async function goOnOnceMore() {
    await pressBack()
    await expect.poll(() => current.name).toBe('deliverysection')
    await go('placingorderpage', { Companyid: 'k28' })
    show(placeorder)
  }
  test.each([
    ['stayed', () => {}],
    ['came back before', leaveAndComeBack],
    ['went on to the order once more', goOnOnceMore],
  ])('that was booked without an answer is no checkout any more for who %s', async (_, meanwhile) => {
    fill('k28p3', 1)
    shipTo('k28', unit4)
    await go('productdetails', { productID: 'k28p3', companyid: 'k28' })
    await go('deliverysection', { companyid: 'k28' })
    const screen = await review()
    // Booked, but without an answer. The 200 ms give `meanwhile` time to move about before the
    // result comes.
    town.faults.push({ match: '/create', delay: 200, times: 1, ...lost, done: true })
    void screen.sendOrder()
    await meanwhile()
    const { press } = await paymentResult()
    press('Ok')
    await expect.poll(() => current.name).toBe('mcommercedashboard')
    // One step has to lead to the product: neither the order nor the delivery may still lie in
    // between, whichever way the user took.
    await pressBack()
    await expect.poll(() => current.name).toBe('productdetails')
  })

  test('that was booked while a product lies over it is no checkout any more either', async () => {
    fill('k28p3', 1)
    shipTo('k28', unit4)
    const screen = await review()
    town.faults.push({ match: '/create', delay: 200 })
    void screen.sendOrder()
    await goOnOnceMore()
    // Opens the product over the order, so the answer finds the user on a page that is not part of
    // the checkout.
    await go('placeorderproductdetails', { productID: 'k28p3', companyid: 'k28' })
    show(product)
    ;(await paymentResult()).press('Ok')
    // The order page is still behind the product; only when it is shown again does it lead on to
    // the shop.
    await pressBack()
    await expect.poll(() => current.name).toBe('placingorderpage')
    show(placeorder)
    await expect.poll(() => current.name).toBe('mcommercedashboard')
  })

  test.each([
    ['', true],
    [' whose cart could not be loaded', false],
  ])('that has ended leaves alone that of another shop%s', async (_, known) => {
    fill('k28p3', 1)
    fill('k6p1', 1, 'k6')
    shipTo('k28', unit4)
    const screen = await review()
    town.faults.push({ match: '/create', delay: 200 })
    void screen.sendOrder()
    // Pushed after the order was sent, so it hits the cart of k6. That cart is unknown then, and
    // must not be taken for one that was emptied by the order.
    if (!known) town.faults.push({ match: 'cartProductDetails', fail: 500 })
    const other = await review('k6')
    ;(await paymentResult()).press('Ok')
    await pause(100)
    // Both shops use the same page name, so the state of k6's own basis is compared too.
    expect([current.name, other.basis.ready]).toEqual(['placingorderpage', known])
  })

  test('that was booked without an answer leaves alone the menu that was opened while the cart is looked at', async () => {
    fill('k28p3', 1)
    shipTo('k28', unit4)
    const screen = await review()
    // The slow cart leaves a gap between closing the notice and learning that the order was
    // booked; the menu is opened in this gap.
    town.faults.push({ match: '/create', times: 1, ...lost, done: true }, { match: 'cartProductDetails', delay: 100 })
    void screen.sendOrder()
    ;(await paymentResult()).press('Ok')
    openMenu.value = ref(true)
    // openMenu is shared by the whole app, so a menu left in it would hold back the navigation of
    // later tests.
    onTestFinished(() => void (openMenu.value = undefined))
    // The empty cart tells that the order was booked, which would normally lead to the shop. With
    // a menu open the page has to stay.
    await expect.poll(() => screen.basis.cart.lines).toEqual([])
    await pause(50)
    expect(current.name).toBe('placingorderpage')
  })

  test('that was booked without an answer is no longer counted on the cart', async () => {
    fill('k28p3', 1)
    shipTo('k28', unit4)
    const screen = await review()
    town.faults.push({ match: '/create', delay: 100, times: 1, ...lost, done: true })
    void screen.sendOrder()
    // The user is on another product by now, so the count of the cart has to be corrected without
    // the order page being there.
    await go('productdetails', { productID: 'k28p2', companyid: 'k28' })
    show(product)
    await expect.poll(() => shop.cart).toBe(1)
    ;(await paymentResult()).press('Ok')
    await expect.poll(() => shop.cart).toBe(0)
  })

  test('by "Buy Now" is no checkout any more for who came back before its answer', async () => {
    const cartId = fill('k28p3', 1)
    // Keeps the line itself, since the sandbox removes it from the cart when the order is booked.
    const [line] = town.town.carts
    beginCheckout('k28', { from: 'buynow', bought: { productId: 'k28p3', cartId, attributes: [] } })
    shipTo('k28', unit4)
    const screen = await review()
    // this server leaves the line to the app
    const { fetch } = globalThis
    // Waits for the reply first, so the line is put back after the booking. The app then has to
    // delete it with a request of its own.
    vi.stubGlobal('fetch', async (url: string, init?: RequestInit) => {
      const reply = await fetch(url, init)
      if (url.endsWith('/create')) town.town.carts.push(line!)
      return reply
    })
    // The slow deletion leaves the bought line in the cart for a while after the order was
    // answered; it must not pass for something still to be ordered.
    town.faults.push({ match: '/create', delay: 200 }, { match: 'deleteProduct', delay: 200 })
    void screen.sendOrder()
    await leaveAndComeBack()
    ;(await paymentResult()).press('Ok')
    await expect.poll(() => current.name).toBe('mcommercedashboard')
  })

  // A 504 is treated like no connection: in both cases the app cannot know whether the order was
  // booked.
  test.each([
    ['offline' as const, 'may have gone through'],
    [504, 'may have gone through'],
  ])('without an answer (%s) says so, and loads the cart again', async (fail, words) => {
    fill('k28p3', 1)
    shipTo('k28', unit4)
    const screen = await review()
    const loads = requests('cartProductDetails')
    town.faults.push({ match: '/create', fail, times: 1 })
    void screen.sendOrder()
    const { press, html } = await paymentResult()
    expect(html).toContain(words)
    press('Ok')
    expect([current.name, requests('cartProductDetails') > loads]).toEqual(['placingorderpage', true])
    await expect.poll(() => screen.basis.ready).toBe(true)
    // Sending again is allowed once the cart has been loaded and still holds the line. As the lost
    // request booked nothing, one order results.
    await screen.sendOrder()
    expect(town.town.orders).toHaveLength(1)
  })

  // Each try is stopped by the first thing that is missing, and the next one gets a step further.
  // Changing from delivery to pickup drops the need for an address and asks for a store instead.
  test('waits for a way, an address and a store', async () => {
    fill('k28p3', 1)
    const screen = await review()
    await screen.sendOrder()
    screen.basis.checkout.way = 'delivery'
    await screen.sendOrder()
    screen.basis.checkout.way = 'pickup'
    await screen.sendOrder()
    expect(told).toEqual(['please select any one type', 'Please choose an address', 'please select store pickup'])
    screen.basis.checkout.store = 'k28b'
    await screen.sendOrder()
    expect(town.town.orders[0]?.order).toMatchObject({ pickUpStoreId: 'k28b', shippingType: null })
  })

  test('goes where its address is now, and nowhere once that was deleted on another phone', async () => {
    fill('k28p3', 1)
    shipTo('k28', unit4)
    const saved = town.town.addresses.find(({ id }) => id === 'unit4')!
    // Changes the stored address after the checkout took its copy, so the order page has to look
    // it up again to show 'Unit 5'.
    saved.street1 = 'Unit 5'
    const { basis } = await review()
    expect(basis.checkout.address?.address).toMatch(/^Unit 5,12 Bay/)
    // An address that is no longer active counts as none, so the user is asked for one and nothing
    // is sent.
    saved.status = 'disabled'
    await (await review()).sendOrder()
    expect([told, requests('/create')]).toEqual([['Please choose an address'], 0])
  })

  test('of a shop that only has stores is picked up there, though an address was chosen in its account', async () => {
    fill('k6p1', 1, 'k6')
    shipTo('k6', unit4)
    const screen = await review('k6')
    await screen.sendOrder()
    // The way comes from what the shop offers, so a chosen address does not turn it into a
    // delivery.
    expect([screen.basis.way, told]).toEqual(['pickup', ['please select store pickup']])
    screen.basis.checkout.store = 'k6a'
    await screen.sendOrder()
    expect(town.town.orders[0]?.order).toMatchObject({ pickUpStoreId: 'k6a', shippingType: null })
  })

  // The order needs all four of these answers. Each row fails one of them once: sending has no
  // effect then, and `load` on the same basis makes it ready.
  test.each(['cartProductDetails', 'shipmentmode', 'storeStatus', 'deliveryAddress'])(
    'waits while "%s" fails',
    async (match) => {
      fill('k28p3', 1)
      shipTo('k28', unit4)
      town.faults.push({ match, fail: 500, times: 1 })
      const screen = await review()
      await screen.sendOrder()
      expect([screen.basis.failed, requests('/create')]).toEqual([true, 0])
      await screen.basis.load()
      await expect.poll(() => screen.basis.ready).toBe(true)
    },
  )

  /** Replies to a route have `value` in place of each of these figures. */
  function replaced(route: string, figures: string, value: '' | null) {
    const { fetch } = globalThis
    vi.stubGlobal('fetch', async (url: string, init?: RequestInit) => {
      const reply = await fetch(url, init)
      const text = await reply.text()
      // Matches the key and its value as raw JSON, be it a text or a number, so `"value":"6.50"`
      // becomes `"value":""`. `figures` may join several names with a bar.
      const figure = new RegExp(`"(${figures})":("[^"]*"|[\\d.]+)`, 'g')
      // The body has been read by now, so other routes need a new response as well. Handing over
      // `reply` as the settings keeps its status and headers.
      return new Response(url.includes(route) ? text.replace(figure, `"$1":${JSON.stringify(value)}`) : text, reply)
    })
  }

  // A price, discount or quantity that is missing has to spoil the total. Reading it as 0 would
  // let the order through for too little.
  test.each([
    ['salePrice', 'cartProductDetails', null],
    ['productActualPrice', 'cartProductDetails', ''],
    ['discountValue', 'cartProductDetails', null],
    ['productQuantity', 'cartProductDetails', ''],
    ['quantity', 'cartProductDetails', null],
    ['value', 'shipmentmode', ''],
  ] as const)('that lacks its "%s" has no total, and cannot be placed', async (figure, route, value) => {
    fill('k28p1', 1)
    shipTo('k28', unit4)
    replaced(route, figure, value)
    await go('placingorderpage', { Companyid: 'k28' })
    const { basis, sendOrder } = show(placeorder)
    await expect.poll(() => basis.total?.total).toBeNaN()
    // Makes sure that the cart has finished loading, so `ready` is false because of the missing
    // figure and not because of the wait.
    await expect.poll(() => basis.cart.settled).toBe(true)
    await sendOrder()
    expect([basis.ready, requests('/create')]).toEqual([false, 0])
  })

  // The counterpart of the test before: fees and taxes may be absent and count as none, so this
  // order is paid.
  test.each([null, ''] as const)('of a shop that names no fees and taxes (%o) is paid without them', async (none) => {
    fill('k30p1', 1, 'k30')
    town.town.addresses.push({ ...unit4, id: 'books', commCustId: 'k30' })
    shipTo('k30', { ...unit4, id: 'books' })
    replaced('k30', 'vatTax|convenience\\w+', none)
    const screen = await review('k30')
    void screen.sendOrder()
    expect((await paymentResult()).is).toBe('done')
  })

  test('of credits for certain merchants leads to these, and "Close" leaves everything as it is', async () => {
    alma().restricted = true
    fill('k29p1', 1, 'k29')
    town.town.addresses.push({ ...unit4, id: 'cloth', commCustId: 'k29' })
    shipTo('k29', { ...unit4, id: 'cloth' })
    const screen = await review('k29')
    // Sends the order once for each answer. After 'Close' the same screen has to ask again, and
    // only the second answer leads away.
    for (const answer of ['Close', 'Available Merchants']) {
      const ordering = screen.sendOrder()
      await expect.poll(() => openDialogs.length).toBe(1)
      openDialogs[0]!.close(answer)
      await ordering
    }
    await expect.poll(() => current.name).toBe('restrictedompanieslist')
    expect([alma().balance, checkoutOf('k29').address?.addressId]).toEqual([250, 'cloth'])
  })

  test('after "Buy Now" takes its line out of the cart of that shop alone', async () => {
    const bought = fill('k28p3', 1)
    fill('k29p1', 1, 'k29')
    // The "Buy Now" belongs to k28 while the order is placed at k29, so k28 keeps its line and no
    // deletion is requested.
    beginCheckout('k28', { from: 'buynow', bought: { productId: 'k28p3', cartId: bought, attributes: [] } })
    town.town.addresses.push({ ...unit4, id: 'cloth', commCustId: 'k29' })
    shipTo('k29', { ...unit4, id: 'cloth' })
    await (await review('k29')).sendOrder()
    expect([town.town.carts.map(({ cartId }) => cartId), requests('deleteProduct')]).toEqual([[bought], 0])
  })
})

describe('a coupon', () => {
  test('counts only while it is chosen and confirmed, also when the answer is late or fails', async () => {
    fill('k28p3', 2)
    shipTo('k28', unit4)
    checkoutOf('k28').coupon = junkanoo
    // Lets the first confirmation fail. The coupon stays chosen in the checkout but takes nothing
    // off until the check is loaded again and succeeds.
    town.faults.push({ match: 'couponCodeValidation', fail: 500, times: 1 })
    const screen = await review()
    const off = () => screen.basis.total?.off
    const says = expect.stringMatching(/^Your coupon does not count yet\. The server/) as string
    expect([off(), screen.basis.coupon, told]).toEqual([0, undefined, [says]])
    await screen.basis.check.load()
    expect(off()).toBe(1.92)

    // confirmed again after a change of the cart, and removed meanwhile
    town.faults.push({ match: 'couponCodeValidation', delay: 50, times: 1 })
    await screen.basis.cart.setQuantity(screen.basis.cart.lines[0]!, 3)
    // The saving already follows the new sum, 8 % of 36, but the order has to wait until the
    // coupon is confirmed for it.
    expect([screen.basis.ready, off()]).toEqual([false, 2.88])
    screen.basis.dropCoupon()
    // Without the coupon there is nothing left to confirm, so the order is ready although the
    // check is still running.
    expect(screen.basis.ready).toBe(true)
    // Waits for that late confirmation, which must not bring the removed coupon back.
    await expect.poll(() => screen.basis.check.loading.on).toBe(false)
    expect([off(), checkoutOf('k28').coupon]).toEqual([0, undefined])
  })

  test('that lacks its discount leaves no total that could be paid', async () => {
    fill('k28p3', 2)
    shipTo('k28', unit4)
    // A coupon without its value makes the total NaN instead of counting as no discount. Dropping
    // it is the way out.
    checkoutOf('k28').coupon = { ...junkanoo, discountValue: undefined as unknown as number }
    await go('placingorderpage', { Companyid: 'k28' })
    const { basis } = show(placeorder)
    await expect.poll(() => basis.total?.total).toBeNaN()
    expect(basis.ready).toBe(false)
    basis.dropCoupon()
    await expect.poll(() => basis.ready).toBe(true)
  })

  test('goes when its shop is entered again, but not with a new checkout', async () => {
    for (const ID of ['k28', 'k29']) checkoutOf(ID).coupon = junkanoo
    // A new checkout keeps the coupon; entering the shop through its dashboard drops it, and that
    // of k29 is left alone.
    beginCheckout('k28', { from: 'cart' })
    expect(checkoutOf('k28').coupon).toEqual(junkanoo)
    await go('mcommercedashboard', { commcustid: 'k28' })
    show(home)
    expect([checkoutOf('k28').coupon, checkoutOf('k29').coupon]).toEqual([undefined, junkanoo])
  })

  test('is picked from the list or typed, unless the order is too small for it', async () => {
    // Three pieces make 36, which is enough for the least order of 25 but not for those of 50 and
    // 150.
    fill('k28p3', 3)
    shipTo('k28', unit4)
    const order = await review()
    await order.promotioncouponpage()
    const screen = show(coupons)
    await expect
      .poll(() => screen.list.data?.map(screen.noticeOf))
      .toEqual(['', 'Applicable on orders above   $50', 'Applicable on orders above   $150'])
    screen.code = 'regatta'
    await screen.Applyingcoupon()
    // The code is turned into capitals. One from the list that needs a larger order is marked at
    // the field, while an unknown code is answered by a dialog.
    expect([screen.code, screen.problem]).toEqual(['REGATTA', 'Applicable on orders above   $50'])
    screen.code = 'nothing'
    await screen.Applyingcoupon()
    expect(told).toEqual(['"This code is not valid, or you have used it before."'])
    screen.code = 'junkanoo'
    await screen.Applyingcoupon()
    await expect.poll(() => current.name).toBe('placingorderpage')
    expect(checkoutOf('k28').coupon).toMatchObject({ id: 'k28c1' })
  })
})

describe('the delivery', () => {
  async function open(companyid: string) {
    await go('deliverysection', { companyid })
    const screen = show(delivery)
    // The way and the first choice follow from the settings and the stores, so both have to be
    // there before a test reads them.
    await expect.poll(() => !screen.loading.on && screen.settings.data && screen.stores.data).toBeTruthy()
    return screen
  }

  test('begins with the first by priority, and keeps what was chosen, in each shop', async () => {
    const first = await open('k28')
    expect([first.way, first.chosen?.type]).toEqual(['delivery', 'standard'])
    first.selecting({ type: 'express' })
    // 'express' was chosen in k28 only, so k29 still begins with its own first type.
    expect((await open('k29')).chosen?.type).toBe('standard')
    expect((await open('k30')).chosen).toMatchObject({ type: 'standard', value: 0 })
    const again = await open('k28')
    expect(again.chosen?.type).toBe('express')
    // Choosing a store also switches the way to pickup, which is still so when the shop is opened
    // again.
    again.checkedradio('k28b')
    expect([(await open('k28')).way, checkoutOf('k28').store]).toEqual(['pickup', 'k28b'])
  })

  test('of a shop that only has stores asks for one', async () => {
    const screen = await open('k6')
    await screen.proceed()
    expect([screen.way, told]).toEqual(['pickup', ['please select any one store pick up address to proceed']])
    expect(screen.errors?.store).toBe('Please choose a store')
    screen.checkedradio('k6a')
    await screen.proceed()
    expect([current.name, checkoutOf('k6').way]).toEqual(['placingorderpage', 'pickup'])
  })
})

describe('an address', () => {
  const miami: Place = [25.7742, -80.1709]
  // The tests of the form pass '2' and those of the saved list '1'. Both wait until the list is
  // there and the pin has been looked up.
  async function open(ProId?: string) {
    await go('addresspage', { companyid: 'k28', ProId })
    const screen = show(addresses)
    await expect.poll(() => screen.list.data && !screen.form.looking.on).toBe(true)
    return screen
  }

  test('is that of the latest pin, for which saving waits', async () => {
    const { form } = await open('2')
    expect([form.form.country, form.address?.area, form.form.zip]).toEqual(['BS', 'Downtown', ''])
    form.form.street1 = 'Unit 4'
    form.movePin([25.0489, -77.2862])
    // Starts to save between two moves of the pin. Saving has to wait for the address of the
    // latest pin, or it would store Fox Hill with the place of Miami.
    const saved = form.save()
    form.movePin(miami)
    await saved
    expect(town.town.addresses.at(-1)).toMatchObject({
      street2: 'Pier 5, 401 Port Boulevard, Port of Miami, Miami, Florida, United States',
      city: 'Miami',
      zip: 33132,
      country: 'US',
      location: miami,
    })
    expect([current.name, checkoutOf('k28')]).toMatchObject([
      'placingorderpage',
      { way: 'delivery', address: { address: expect.stringMatching(/^Unit 4,Pier 5/), location: miami } },
    ])
  })

  /** A device that is not located until `arrives`. */
  function unlocated() {
    // Zero for both coordinates stands for a device that has no place yet.
    write({ context: { CurrentLatitude: 0, CurrentLongitude: 0 } })
    position.watch = () => () => {}
    const current = vi.spyOn(position, 'current').mockRejectedValue(new Error('no position'))
    return {
      current,
      async arrives() {
        write({ context: { CurrentLatitude: miami[0], CurrentLongitude: miami[1] } })
        // Lets the watchers of the context run, so the form has heard of the new place before the
        // test goes on.
        await nextTick()
      },
    }
  }

  test('lies where the device is also if that is located only now, and what was typed stays', async () => {
    const { arrives } = unlocated()
    const { form } = await open('2')
    // Typed before the device is located. The pin then brings the zip and the rest, but not the
    // city, which the user has already given.
    form.form.city = 'Key West'
    await arrives()
    await expect.poll(() => form.form.zip).toBe('33132')
    expect([form.pin, form.form.longitude, form.form.city]).toEqual([miami, '-80.1709', 'Key West'])
  })

  test('stays at its place when the device is located, if one is being typed or it was saved', async () => {
    const { arrives } = unlocated()
    const { form } = await open('2')
    // A latitude that is being typed means that the user is choosing a place, so the device may no
    // longer move the pin.
    form.form.latitude = '25'
    await arrives()
    expect(form.pin).toEqual([0, 0])

    unlocated()
    // A saved address at 0, 0 looks like one without a place, but it was stored so: neither the
    // device nor `locate` may change it.
    await go('editaddresspage', { companyid: 'k28', addressID: 'unit4', address: { ...unit4, location: [0, 0] } })
    const saved = show(editaddress)!
    await arrives()
    expect([...saved.pin, ...(await saved.locate())!]).toEqual([0, 0, 0, 0])
  })

  test('goes back to where the device is now, once that is known and unless a place is chosen meanwhile', async () => {
    const { current } = unlocated()
    const { form } = await open('2')
    expect(await form.locate()).toBeUndefined()
    expect(told).toEqual(['Your phone has not been located yet. Please try again later.'])
    const failing = form.locate()
    // Choosing a place makes the pending request pointless, so its failure is not reported and
    // `told` still has its one entry.
    form.movePin(miami)
    expect([await failing, told.length]).toEqual([undefined, 1])
    current.mockResolvedValue(nassau)
    const late = form.locate()
    form.form.latitude = '25.5'
    expect(await late).toBeUndefined()
    // a place that is known needs no further wait for the device
    current.mockReturnValue(new Promise(() => {}))
    expect(await form.locate()).toEqual([nassau.latitude, nassau.longitude])
  })

  test('stays where the pin has none, and is saved with a street and a city alone', async () => {
    // A place in the sea, for which no address is found, so the street and the city have to come
    // from the user.
    const sea: Place = [22, -70]
    write({ context: { CurrentLatitude: sea[0], CurrentLongitude: sea[1] } })
    const { form } = await open('2')
    Object.assign(form.form, { street1: 'Unit 4', zip: '8174', country: 'BS' })
    await form.save()
    // Zero requests show that the form was stopped by its own check and was not refused by the
    // server.
    expect([form.errors?.street2, form.errors?.city, requests('POST /kelvora-ecommerce')]).toEqual([
      'Please enter the street',
      'Please enter the city',
      0,
    ])
    // a typed place moves the pin, whose address comes
    Object.assign(form.form, { latitude: '25.0782', longitude: '-77.3431' })
    form.placeTyped()
    await expect.poll(() => form.form.city).toBe('Nassau')
    form.form.street2 = 'The blue house behind the church'
    // Back at sea no address is found, so the typed street and the city of the last pin stay and
    // are saved with the new location.
    form.movePin(sea)
    await form.save()
    expect(town.town.addresses.at(-1)).toMatchObject({
      street2: 'The blue house behind the church',
      city: 'Nassau',
      location: sea,
    })
  })

  test('that was saved without a street leads to its form, not to the order', async () => {
    town.town.addresses = [{ ...unit4, id: 'unit4', street2: '', city: '' }]
    const screen = await open('1')
    // An address without a street cannot be shipped to, so choosing it opens its form instead, and
    // the checkout takes nothing over.
    await screen.deliverytoaddressradio(screen.list.data![0]!)
    expect([told.length, current.name, checkoutOf('k28').address]).toEqual([1, 'editaddresspage', undefined])
  })

  test('that is refused or incomplete is not shipped to, and what was typed stays', async () => {
    const { form } = await open('2')
    await form.save()
    expect([told, form.errors?.street1, form.errors?.phone]).toEqual([
      ['all fields are mandatory'],
      expect.stringContaining('number of the flat'),
      '',
    ])
    Object.assign(form.form, { street1: 'Unit 4', zip: '8174' })
    // Fails each attempt to save, as it has no `times`. The user is told once more, the form keeps
    // its text and the checkout gets no address.
    town.faults.push({ match: 'POST /kelvora-ecommerce/api/v1/mobileAppEcommerce/deliveryAddress', fail: 500 })
    await form.save()
    expect([told.length, form.form.street1, checkoutOf('k28').address]).toEqual([2, 'Unit 4', undefined])
  })

  // Signs and spaces are taken out of a phone number and outer spaces off a zip. Letters or a gap
  // within the zip are refused, not dropped: then nothing is saved and the last address is still
  // 'unit4'.
  test.each([
    ['+1 242 555 0101', ' 8174 ', { phone: 12425550101, zip: 8174 }],
    ['(242) 555-0101 ', '8174', { phone: 2425550101, zip: 8174 }],
    ['555 0101 ext 3', '8174', { id: 'unit4' }],
    ['12425550101', '81 74', { id: 'unit4' }],
  ])('with the mobile number "%s" and the PO box "%s" makes the last one %o', async (phone, zip, last) => {
    const { form } = await open('2')
    Object.assign(form.form, { street1: 'Unit 4', phone, zip })
    await form.save()
    expect(town.town.addresses.at(-1)).toMatchObject(last)
  })

  test('that is saved late leaves alone what was chosen meanwhile', async () => {
    const { form } = await open('2')
    Object.assign(form.form, { street1: 'Unit 4', zip: '8174' })
    town.faults.push({ match: 'POST /kelvora-ecommerce/api/v1/mobileAppEcommerce/deliveryAddress', delay: 50 })
    void form.save()
    await go('deliverysection', { companyid: 'k28' })
    const screen = show(delivery)
    // Choosing a store while the address is being saved makes pickup the later choice, which the
    // answer must not turn back into a delivery.
    screen.checkedradio('k28a')
    await expect.poll(() => town.town.addresses.at(-1)?.id).not.toBe('unit4')
    // The address is in the town before the app has its answer, so this gives the app time to
    // react to it.
    await pause(50)
    expect(checkoutOf('k28')).toMatchObject({ way: 'pickup', store: 'k28a' })
  })

  test('that was typed or stored stays when the pin moves, until that of the pin is taken over', async () => {
    await open('2')
    // Neither the zip nor the country fits the pin in Nassau, so any silent replacement by a
    // lookup would show.
    const stored = { ...unit4, zip: 1234, country: 'JM' }
    await go('editaddresspage', { companyid: 'k28', addressID: 'unit4', address: stored })
    const form = show(editaddress)!
    const shown = async (pin: Place) => {
      form.movePin(pin)
      await expect.poll(() => form.looking.on).toBe(false)
      const { street2, city, zip, country } = form.form
      return [form.differs, street2, city, zip, country]
    }
    // The form notes that it differs from the address at the pin, but it keeps what was stored.
    expect(await shown(miami)).toEqual([true, unit4.street2, 'Nassau', '1234', 'JM'])
    form.takeAddress()
    expect([form.differs, form.form.city, form.form.zip, form.form.country]).toEqual([false, 'Miami', '33132', 'US'])
    // After takeAddress the fields follow the pin again, except those typed since. So the next
    // move changes the street, zip and country but leaves 'Key West'.
    form.form.city = 'Key West'
    const foxHill = '40 Fox Hill Road,Fox Hill,Nassau,New Providence'
    expect(await shown([25.0489, -77.2862])).toEqual([true, foxHill, 'Key West', '8174', 'BS'])
  })

  test('is not saved with the street of an earlier pin where that of the latest cannot be found out', async () => {
    const { form } = await open('2')
    Object.assign(form.form, { street1: 'Unit 4', zip: '8174' })
    const { fetch } = globalThis
    vi.stubGlobal('fetch', async (url: string, init?: RequestInit) => {
      // The same kind of error that fetch throws without a connection, but for the lookup of
      // addresses alone, so saving would still work.
      if (url.includes('geocode')) throw new TypeError('offline')
      return fetch(url, init)
    })
    form.movePin(miami)
    form.form.street2 = 'Pier 5'
    // Only the street was typed; the city still belongs to the pin before, so the two would not
    // fit together. Once the city is typed too, the address is saved.
    await form.save()
    expect(told).toEqual([expect.stringContaining('could not be found out')])
    form.form.city = 'Miami'
    await form.save()
    expect(town.town.addresses.at(-1)).toMatchObject({ street2: 'Pier 5', city: 'Miami', location: miami })
  })

  test('that was typed whole is saved without the address at the pin, which may never come', async () => {
    const { form } = await open('2')
    const { fetch } = globalThis
    // The lookup never answers here, so a save that waited for it would hang. As every field that
    // it could fill was typed, there is nothing to wait for.
    vi.stubGlobal('fetch', (url: string, init?: RequestInit) =>
      url.includes('geocode') ? new Promise(() => {}) : fetch(url, init),
    )
    form.movePin(miami)
    const typed = { street1: 'Unit 4', street2: 'Pier 5', city: 'Key West', country: 'US' }
    Object.assign(form.form, typed, { zip: '33040' })
    await form.save()
    expect(town.town.addresses.at(-1)).toMatchObject({ ...typed, zip: 33040, location: miami })
  })

  test('that is changed opens as it was stored, and leads back to the list', async () => {
    await open('2')
    await go('editaddresspage', { companyid: 'k28', addressID: 'unit4', address: { ...unit4, country: 'JM' } })
    const form = show(editaddress)!
    await expect.poll(() => form.looking.on).toBe(false)
    expect([form.form.zip, form.form.country, form.form.latitude]).toEqual(['8174', 'JM', '25.0782'])
    // Below the least longitude of -180. The error appears at the field, without a dialog.
    form.form.longitude = '-200'
    await form.save()
    expect([form.errors?.longitude, told]).toEqual([expect.any(String), []])
    form.movePin([0.5, 105.25])
    await form.save()
    await expect.poll(() => current.name).toBe('addresspage')
    // The location of a changed address is kept as texts with four decimals, in the town as in the
    // checkout.
    expect(town.town.addresses.find(({ id }) => id === 'unit4')).toMatchObject({ location: ['0.5000', '105.2500'] })
    expect(checkoutOf('k28').address?.location).toEqual(['0.5000', '105.2500'])
  })

  test('that is deleted is not shipped to any more', async () => {
    told = answerDialogs(true)
    const screen = await open('1')
    await screen.deliverytoaddressradio(screen.list.data![0]!)
    const again = await open('1')
    // Even with this request failing, the address leaves both the list and the checkout.
    town.faults.push({ match: 'alertType', fail: 500 })
    await again.deletetheaddress(again.list.data![0]!)
    expect([again.list.data, checkoutOf('k28').address]).toEqual([[], undefined])
  })
})

test.each([
  ['placingorderpage', { Companyid: 'k28' }, 'deliverysection'],
  ['promotionpage', { CompanyId: 'k28' }, 'placingorderpage'],
  ['ecommpaymentpage', { companyId: 'k28' }, 'addresspage'],
  ['addresspage', { companyid: 'k28' }, 'deliverysection'],
  ['editaddresspage', { companyid: 'k28', addressID: 'unit4', address: unit4 }, 'addresspage'],
  ['deliverysection', { companyid: 'k28' }, 'cartitemslistpage'],
] as const)('back from %s leads to %s', async (name, params, behind) => {
  // Goes to the page without passing the one it should lead back to, so the target of the back
  // button has to come from the page itself. The casts only serve to use one call for all the
  // names.
  await go(name as 'placingorderpage', params as unknown as { Companyid: string }, {
    preferences: { enterningfrommyshoppingcart: 'entered' },
  })
  await pressBack()
  await expect.poll(() => current.name).toBe(behind)
  // Looks at the values alone, as the pages spell the name of the company's parameter differently.
  expect(Object.values(current.params)).toContain('k28')
})

test.each([
  ['buynow', 'productdetails'],
  ['cart', 'cartitemslistpage'],
] as const)('back from the addresses of a checkout from "%s" leads through "Delivery" to %s', async (from, behind) => {
  const bought = from === 'buynow' ? { productId: 'k28p3', cartId: 'l1', attributes: [] } : undefined
  await go('productdetails', { productID: 'k28p3', companyid: 'k28' })
  beginCheckout('k28', { from, bought })
  // Goes from the product straight to the order, so for 'cart' the cart page was never visited and
  // still has to come up behind the delivery.
  await go('placingorderpage', { Companyid: 'k28' })
  await show(placeorder).editdeliverytype()
  await go('addresspage', { companyid: 'k28', ProId: '1' })
  for (const state of ['deliverysection', behind]) {
    await pressBack()
    await expect.poll(() => current.name).toBe(state)
  }
})

test('back from an order leads through "Delivery" to the product of the last "Buy Now", also once it was placed', async () => {
  // Two purchases in a row from different products: the delivery has to carry the product of the
  // current one and not of the first.
  for (const productID of ['k28p3', 'k28p8']) {
    await go('productdetails', { productID, companyid: 'k28' })
    beginCheckout('k28', { from: 'buynow', bought: { productId: productID, cartId: 'l1', attributes: [] } })
    await go('placingorderpage', { Companyid: 'k28' })
    await pressBack()
    await expect.poll(() => current).toMatchObject({ name: 'deliverysection', params: { bought: productID } })
  }
  checkoutEnd('k28')()
  await pressBack()
  // Comes after the checkout has ended, so the product must be known from the page and not from
  // the checkout. `steps` of -1 shows a real step back in the history, not a further page.
  await expect.poll(() => current).toMatchObject({ name: 'productdetails', params: { productID: 'k28p8' }, steps: -1 })
})

test('a payment by card takes a good card, and one with credits what all comes to', async () => {
  fill('k28p3', 1)
  shipTo('k28', unit4)
  const saved = { endUserId: 'u1', cardHolderName: 'Alma Rolle', bought: 0 }
  town.town.cards = [
    { ...saved, id: 'old', last4: '0069', expired: true },
    { ...saved, id: 'good', last4: '4242' },
  ]
  await go('ecommpaymentpage', { companyId: 'k28' })
  const screen = show(payment)
  await expect.poll(() => screen.basis.ready && screen.basis.balance && screen.cards.data).toBeTruthy()
  await screen.placedelivery()
  // One piece at 12 and a delivery of 3.75 make 15.75; 1.5 % and 0.30 on top give 16.286, shown as
  // $16.29.
  expect(money(screen.basis.total?.total)).toBe('$16.29')
  screen.view.type = 'endusercredits'
  alma().balance = 16.28
  // Makes the screen load the balance again, which is now one cent short of the total.
  raise('settled')
  await expect.poll(() => screen.basis.ready && screen.basis.balance).toBe(16.28)
  expect(screen.basis.missing).toBe(0.01)
  await screen.placedelivery()
  screen.view.type = 'stripe'
  await screen.placedelivery()
  screen.cards.choose('old')
  await screen.pay()
  // One notice for each try that was stopped: no way of paying, too few credits, an expired card.
  // The plain choice of 'stripe' in between adds none.
  expect(told).toEqual([
    'Please select payment type',
    "You don't have sufficient balance in your wallet",
    'Preferred Card valid expired,Please use new card',
  ])
  screen.cards.choose('good')
  await screen.pay()
  // Nothing is charged here; the page leads on to the order with the chosen way of paying.
  expect(current).toMatchObject({ name: 'placingorderpage', params: { paymenttype: 'stripe' } })
})
