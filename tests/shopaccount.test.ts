/*
 * Drives the shop's address, coupon and account screens against a sandbox town signed in as `u8`.
 * Before each test a checkout begins and `order` is taken from `checkoutOf`; the tests then read
 * there what the screens have written. Each test goes to a state first and shows its screen
 * afterwards, then polls until the data has arrived. Server failures, delays and cart lines are
 * put into the town before the step that is to meet them.
 */
import { beforeEach, expect, test } from 'vitest'
import type { Sandbox } from '../sandbox/server'
import { account } from '../src/areas/ecommerce/account'
import { addresses } from '../src/areas/ecommerce/addresses'
import { beginCheckout, checkoutOf } from '../src/areas/ecommerce/checkout'
import { coupons } from '../src/areas/ecommerce/coupons'
import { pressBack } from '../src/shell/back'
import { current, go } from '../src/shell/go'
import { answerDialogs, openTown, show } from './town'

let town: Sandbox
const companyid = 'k28'
let order: ReturnType<typeof checkoutOf>

async function openAddresses() {
  await go('mcommaddresslist', { companyid })
  const screen = show(addresses)
  await expect.poll(() => screen.list.data).toBeTruthy()
  return screen
}

beforeEach(async () => {
  town = await openTown({ as: 'u8' })
  beginCheckout(companyid, { from: 'cart' })
  order = checkoutOf(companyid)
  answerDialogs(true, true, true)
})

test('only a choice among the addresses changes the order, and the chosen one has the mark', async () => {
  const [first] = town.town.addresses
  town.town.addresses.push({ ...first!, id: 'A2' })
  Object.assign(order, { way: 'pickup', store: 'k28a' })
  const screen = await openAddresses()
  expect([screen.view.tab, screen.marked?.id, order.way, order.address]).toEqual(['1', 'A2', 'pickup', undefined])
  // The address pushed last is listed first, so index 1 is `A1`. Until this choice the mark on
  // `A2` is only shown: the order stays on pickup and has no address.
  await screen.deliverytoaddressradio(screen.list.data![1]!)
  expect([current.name, screen.marked?.id, order.way]).toEqual(['mcommaddresslist', 'A1', 'delivery'])

  // Only the first deletion fails. The order must keep `A1` until the server has really removed
  // it; the second try clears the address and the mark falls to `A2`.
  town.faults.push({ match: 'disableDeliveryAddress', fail: 500, times: 1 })
  await screen.deletetheaddress(screen.marked!)
  expect(order.address?.addressId).toBe('A1')
  await screen.deletetheaddress(screen.marked!)
  expect([order.address, screen.marked?.id]).toEqual([undefined, 'A2'])
})

test('an address is changed on a screen of its own, from which back leads to the list and the account', async () => {
  const screen = await openAddresses()
  await screen.editingtheaddress(screen.list.data![0]!)
  expect(current).toMatchObject({ name: 'mcommaddressedit', params: { companyid, address: { id: 'A1' } } })
  // The test body opened only the list, yet back goes on to the profile and the dashboard.
  for (const state of ['mcommaddresslist', 'mcommprofile', 'mcommercedashboard']) {
    await pressBack()
    await expect.poll(() => current.name).toBe(state)
  }
})

test('a coupon is taken into the order, as typed and without a minimum where nothing is in the cart yet', async () => {
  await go('mcommpromotionalcouponslist', { companyid })
  const screen = show(coupons)
  await expect.poll(() => screen.list.data?.map(screen.noticeOf)).toEqual(['', '', ''])
  screen.code = 'regatta'
  await screen.Applyingcoupon()
  // The request carries the lower-case text as typed, while the order ends up with `REGATTA`.
  expect(town.calls.some((call) => call.endsWith('couponCode/regatta'))).toBe(true)
  await expect.poll(() => [current.name, order.coupon?.couponCode]).toEqual(['placingorderpage', 'REGATTA'])

  await go('mcommprofile', { companyid })
  show(account)
  expect(order.coupon).toBeUndefined()
})

test('a coupon asks its minimum of what is in the cart now, also where it is picked before that is known', async () => {
  town.town.carts.push({
    cartId: 'l1',
    endUserId: 'u8',
    companyId: 'k28',
    productId: 'k28p3',
    quantity: 1,
    attributes: [],
  })
  // Holds the cart back so that the coupons arrive first. The notice is therefore still empty, and
  // `pick` has to wait for the cart before it can refuse the coupon.
  town.faults.push({ match: 'cartProductDetails', delay: 100, times: 1 })
  await go('mcommpromotionalcouponslist', { companyid })
  const screen = show(coupons)
  await expect.poll(() => screen.list.data).toBeTruthy()
  const large = screen.list.data!.find(({ minimumOrderValue }) => minimumOrderValue === 150)!
  expect(screen.noticeOf(large)).toBe('')
  await screen.pick(large)
  expect([current.name, order.coupon, screen.noticeOf(large)]).toEqual([
    'mcommpromotionalcouponslist',
    undefined,
    'Applicable on Orders above   $150',
  ])
})

test('the categories of the account are narrowed by name, with those above and below', async () => {
  await go('mcommprofile', { companyid })
  const { shelf } = show(account)
  await expect.poll(() => shelf.branches.length).toBe(3)
  // Reads the branches straight after setting the text, so they must follow it without a wait.
  // `hat` matches a child and keeps its parent; `house` matches a parent and keeps its child.
  const named = (text: string) => {
    shelf.view.text = text
    return shelf.branches.map(({ main, children }) => [main.name, ...children.map(({ name }) => name)])
  }
  expect(named('hat')).toEqual([['To wear and carry', 'Hats']])
  expect(named('house')).toEqual([['For the house', 'Mats']])
  await shelf.choose(shelf.branches[0]!)
  expect(current).toMatchObject({ name: 'ecomcatlist', params: { parent: 'k28For the house' } })
})
