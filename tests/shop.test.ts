/*
 * Walks through the shop against a sandbox server: products are put into the cart, bought at once,
 * listed and reviewed, and the way back is followed screen by screen. `openTown` provides the
 * server, whose carts, stock, faults and calls the tests read and change directly. After a move,
 * `reach` waits for the state and opens its screen. Helpers such as `put`, `buy` and `openCartOf`
 * bring about the starting position, and many checks compare `saved`, the cart as the server has
 * it, with what was done on the screens.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import type { Sandbox } from '../sandbox/server'
import { allcarts } from '../src/areas/ecommerce/allcarts'
import { cart } from '../src/areas/ecommerce/cart'
import { categories } from '../src/areas/ecommerce/categories'
import { checkoutOf } from '../src/areas/ecommerce/checkout'
import { home } from '../src/areas/ecommerce/home'
import { lineToJoin } from '../src/areas/ecommerce/lines'
import { product } from '../src/areas/ecommerce/product'
import { products } from '../src/areas/ecommerce/products'
import { quoteform } from '../src/areas/ecommerce/quoteform'
import { review } from '../src/areas/ecommerce/review'
import { backToCompany, backToShop, openCart, shop } from '../src/areas/ecommerce/shop'
import { followLink } from '../src/links/followlink'
import { storage } from '../src/platform/storage'
import type { CartLine } from '../src/services/shop/records'
import { pressBack } from '../src/shell/back'
import { intoShop } from '../src/areas/ecommerce/road'
import { openDialogs } from '../src/shell/dialogs'
import { raise } from '../src/shell/events'
import { current, go, stepBack } from '../src/shell/go'
import { loadPreferences } from '../src/shell/preferences'
import { answerDialogs, openTown, show } from './town'

let town: Sandbox
const market = { commcustid: 'k28', CommCutname: 'Straw Market Online' }
/**
 * `road` tells the shop where the user came from; the company button and the way back depend on
 * it.
 */
const enter = (road = {}) =>
  go('mcommercedashboard', market, { preferences: intoShop('k28', 'Straw Market Online', road) })

/** The screens by their states, opened as the app would: the one before closes. */
const controllers = {
  mcommercedashboard: home,
  ecomcatlist: categories,
  products,
  mcommsearchlist: products,
  productdetails: product,
  fromcartproductdetails: product,
  cartitemslistpage: cart,
  newcartitemslistpage: cart,
  myshoppingcart: allcarts,
}
/** Waits for a state, and opens its screen. */
async function reach(name: keyof typeof controllers, params = {}) {
  await expect.poll(() => current.name).toBe(name)
  expect(current.params).toMatchObject(params)
  return show(controllers[name] as () => unknown)
}

/** What lies in the cart of Alma, by the server. */
const saved = () => town.town.carts.map(({ productId, quantity }) => `${productId} ${quantity}`)
const requests = (piece: string) => town.calls.filter((call) => call.includes(piece)).length

async function openProduct(productID: string, companyid = 'k28') {
  await go('productdetails', { productID, companyid })
  const screen = show(product)
  // A product can be sold once both its details and the status of the shop are there, so an action
  // before that would meet a half-loaded screen.
  await expect.poll(() => screen.detail.data && screen.status.data).toBeTruthy()
  return screen
}
/**
 * `values` maps the id of an attribute to the id of the chosen value. Expects no dialog to be open
 * beforehand: it waits for the one that follows the addition and closes it, so that the next step
 * starts without one.
 */
async function put(productID: string, values: Record<string, string> = {}, quantity = 1) {
  const screen = await openProduct(productID)
  Object.assign(screen.view, { quantity, values })
  const adding = screen.addtocart()
  await expect.poll(() => openDialogs.length).toBe(1)
  openDialogs[0]!.close()
  await adding
}
async function openCartOf(companyid: string) {
  await go('cartitemslistpage', { companyid })
  const screen = show(cart)
  await expect.poll(() => screen.cart.settled && screen.status.data).toBeTruthy()
  return screen
}
const blue = { k28p1a0: 'k28p1a0v1' }

beforeEach(async () => {
  town = await openTown({ as: 'u1' })
  // `shop` outlives a test as one shared object, so its fields are set back in place.
  Object.assign(shop, { ID: '', name: '', cart: 0, wishes: 0 })
  await go('categories')
})

/**
 * Gives a line the joined ids as its `cartId`, 'red,s' for red and s, so that the table can name
 * the expected line. A line without a variant has the id '', which differs from undefined, the
 * sign that no line fits.
 */
const row = (...ids: (string | number)[]) =>
  ({
    cartId: ids.join(),
    userCartProductAttributes: ids.map((attributeDetailsId) => ({ attributeDetailsId })),
  }) as CartLine
// The order of the ids does not matter but their type does: red and m find 'm,red', while the text
// '1' does not find the number 1. Something without a variant gets a new line if one with a
// variant lies there, whereas a single line without a variant takes in red.
test.each([
  ['the same values in another order', [row('red', 's'), row('m', 'red')], ['red', 'm'], 'm,red'],
  ['the first of two equal lines', [row(), row('red'), row('red')], ['red'], 'red'],
  ['a new line for another variant', [row('red', 's')], ['red'], undefined],
  ['a new line beside variants for none', [row(), row('red')], [], undefined],
  ['the one line without a variant', [row()], ['red'], ''],
  ['a number that is no text', [row(1)], ['1'], undefined],
])('what is added joins %s', (_, lines, ids, joined) =>
  expect(lineToJoin(lines, row(...ids).userCartProductAttributes)?.cartId).toBe(joined),
)

describe('a product', () => {
  test('goes into the cart once, however often one taps, and then joins the line of its variant', async () => {
    const screen = await openProduct('k28p1')
    Object.assign(screen.view, { quantity: 2, values: blue })
    // Keeps the first request under way while the other two taps come; they must be ignored, even
    // the purchase.
    town.faults.push({ match: 'createCart', delay: 100 })
    const adding = Promise.all([screen.addtocart(), screen.addtocart(), screen.buynow()])
    await expect.poll(() => openDialogs[0]?.props).toMatchObject({ pieces: 2, sum: 44.85 })
    openDialogs[0]!.close()
    await adding
    await put('k28p1', blue)
    await put('k28p1', { k28p1a0: 'k28p1a0v2' })
    // Two from the first round and one from `put` share the blue line, 2 + 1 = 3; the other value
    // gets its own. `shop.cart` counts lines, 2, and not pieces, 4.
    expect(saved()).toEqual(['k28p1 3', 'k28p1 1'])
    await expect.poll(() => shop.cart).toBe(2)
  })

  test('is said to be all that are left where the cart holds those already', async () => {
    town.town.products.find(({ productId }) => productId === 'k28p3')!.quantity = 2
    await put('k28p3', {}, 2)
    const screen = await openProduct('k28p3')
    void screen.addtocart()
    await expect.poll(() => openDialogs[0]?.props).toMatchObject({ pieces: 1, full: true })
  })

  test('waits for a choice of its variant', async () => {
    const screen = await openProduct('k28p1')
    await screen.addtocart()
    await screen.addtowishlist()
    expect([screen.incomplete, requests('addToCart/createCart'), current.name]).toEqual([true, 0, 'productdetails'])
  })

  test('that cannot be added says why, and can be tried again', async () => {
    const told = answerDialogs()
    const screen = await openProduct('k28p3')
    // Each fault is used up by one attempt. The first fails while the cart is looked up, before
    // anything was added, and speaks of the connection; the second fails at `createCart` itself,
    // where the app cannot know the result, and says that the product may be in the cart.
    for (const match of ['cartProductDetails/u1/k28/k28p3', 'createCart'])
      town.faults.push({ match, fail: 'offline', times: 1 })
    await screen.addtocart()
    await screen.addtocart()
    expect(told).toEqual([expect.stringContaining('no connection'), expect.stringContaining('may be in your cart')])
    await put('k28p3')
    expect(saved()).toEqual(['k28p3 1'])
  })

  test('is neither shown nor sold as long as it has not come, nor in a closed shop', async () => {
    // A product loaded before shows that its data does not remain when the next one fails.
    await openProduct('k28p1')
    town.faults.push({ match: 'detail/k28p3', fail: 500, times: 1 })
    await go('productdetails', { productID: 'k28p3', companyid: 'k28' })
    const screen = show(product)
    await expect.poll(() => screen.detail.failed).toBe(true)
    expect([screen.detail.data, screen.sellable]).toEqual([undefined, false])
    await screen.detail.load()
    await expect.poll(() => screen.sellable).toBe(true)

    expect((await openProduct('k31p1', 'k31')).sellable).toBe(false)
  })

  test('that is bought at once begins a checkout of its own', async () => {
    const screen = await openProduct('k28p3')
    await screen.buynow()
    const [{ cartId } = { cartId: '' }] = town.town.carts
    expect(checkoutOf('k28')).toEqual({ from: 'buynow', bought: { productId: 'k28p3', cartId, attributes: [] } })
    expect([current.name, openDialogs.length]).toEqual(['addresspage', 0])
  })
})

describe('"Buy Now" once more', () => {
  const green = { k28p1a0: 'k28p1a0v2' }
  const buy = async (productID: string, quantity = 1, values: Record<string, string> = {}) => {
    const screen = await openProduct(productID)
    Object.assign(screen.view, { quantity, values })
    await screen.buynow()
  }

  // A repeated purchase replaces the share of the one before and leaves the rest. With 2 put there
  // and 1 bought the line has 3; buying 4 then gives 3 - 1 + 4 = 6. What was put there since
  // stays: 1 bought, 1 put and 1 bought again make 2 - 1 + 1 = 2.
  test.each([
    ['adds nothing', 0, () => buy('k28p3'), ['k28p3 1']],
    ['keeps what lay there before', 2, () => buy('k28p3'), ['k28p3 3']],
    ['buys as many as are chosen now', 2, () => buy('k28p3', 4), ['k28p3 6']],
    ['counts only the last of three', 2, async () => (await buy('k28p3', 2), await buy('k28p3', 3)), ['k28p3 5']],
    ['adds to what was put there since', 0, async () => (await put('k28p3'), await buy('k28p3')), ['k28p3 2']],
  ])('%s', async (_, before, again, then) => {
    if (before) await put('k28p3', {}, before)
    await buy('k28p3')
    await again()
    expect(saved()).toEqual(then)
    expect(checkoutOf('k28').bought?.cartId).toBe(town.town.carts[0]!.cartId)
  })

  // The share is taken from the line of the first variant. With 2 blue, buying 1 blue makes 3, and
  // buying green leaves 2 blue and a new green line. With 2 green, the blue line of 1 disappears
  // and green grows to 3.
  test.each([
    ['the first', blue, ['k28p1 2', 'k28p1 1']],
    ['the first, beside what lay there of it', green, ['k28p1 3']],
  ])('buys another variant in place of %s', async (_, before, then) => {
    await put('k28p1', before, 2)
    await buy('k28p1', 1, blue)
    await buy('k28p1', 1, green)
    expect(saved()).toEqual(then)
    expect(checkoutOf('k28').bought?.cartId).toBe(town.town.carts.at(-1)!.cartId)
  })

  test('buys as many as are chosen where the first try has not arrived, beside what lay there', async () => {
    answerDialogs()
    await put('k28p3', {}, 2)
    // This request never gets to the server, so the second try must not subtract a purchase that
    // was not booked: 2 + 1 = 3.
    town.faults.push({ match: 'createCart', fail: 'offline', times: 1 })
    await buy('k28p3')
    await buy('k28p3')
    expect(saved()).toEqual(['k28p3 3'])
  })

  test('adds nothing either where the answer got lost and the app was closed, until all was ordered', async () => {
    answerDialogs()
    const device = vi.spyOn(storage, 'set')
    const { fetch } = globalThis
    vi.stubGlobal('fetch', async (url: string, init?: RequestInit) => {
      const reply = await fetch(url, init)
      // Thrown after the server has answered: the product is in the cart, but the app cannot know.
      if (url.includes('createCart')) throw new TypeError('fetch failed')
      return reply
    })
    await buy('k28p3')
    vi.stubGlobal('fetch', fetch)
    // Feeds the next start with what was written so far; of several writes under one key the last
    // wins.
    vi.spyOn(storage, 'load').mockResolvedValueOnce(Object.fromEntries(device.mock.calls))
    await loadPreferences()
    await buy('k28p3')
    expect(saved()).toEqual(['k28p3 1'])
    // As after an order. The remembered purchase must not be deducted from a new line: 1 put and 1
    // bought are 2.
    town.town.carts = []
    await put('k28p3')
    await buy('k28p3')
    expect(saved()).toEqual(['k28p3 2'])
  })
})

describe('the cart', () => {
  test('saves the last of several wishes, and takes back one that was refused', async () => {
    const told = answerDialogs()
    await put('k28p3')
    const screen = await openCartOf('k28')
    const [line] = screen.cart.lines
    town.faults.push({ match: 'updateQuantity', delay: 50, times: 2 })
    const first = screen.cart.setQuantity(line!, 2)
    // Waits until the request for 2 is on its way, so that 3, 4 and 5 come while it runs. The
    // total shows the last wish at once, but the cart is not ready before it is saved; of the
    // waiting wishes just 5 is sent, which makes two requests.
    await expect.poll(() => requests('updateQuantity')).toBe(1)
    const changes = [first, ...[3, 4, 5].map((quantity) => screen.cart.setQuantity(line!, quantity))]
    expect([screen.total?.total, screen.ready]).toEqual([61.2, false])
    await Promise.all(changes)
    expect([saved(), requests('updateQuantity')]).toEqual([['k28p3 5'], 2])

    // A refused change goes back to the last quantity that was saved, 5, and the cart becomes
    // ready again.
    town.faults.push({ match: 'updateQuantity', fail: 409, times: 1 })
    await screen.cart.setQuantity(line!, 6)
    await expect.poll(() => screen.ready).toBe(true)
    expect([screen.cart.lines[0]!.quantity, told]).toEqual([5, ['The server has a problem. Please try again.']])
  })

  test.each(['cartProductDetails/u1/k29', 'storeStatus'])(
    'of a second shop leads nowhere while "%s" fails, and shows nothing of the first',
    async (match) => {
      await put('k28p3')
      await openCartOf('k28')
      // Has no `times`, so it is not used up by one request. Whichever of the two fails, the lines
      // of k28 must not appear under k29, nor may the cart count as ready.
      town.faults.push({ match, fail: 500 })
      await go('cartitemslistpage', { companyid: 'k29' })
      const screen = show(cart)
      await expect.poll(() => screen.cart.failed || screen.status.failed).toBe(true)
      expect([screen.ready, screen.cart.lines]).toEqual([false, []])
    },
  )

  test('can take out a line after another one has left while the list was loading', async () => {
    await put('k28p3')
    await put('k28p1', blue)
    const screen = await openCartOf('k28')
    town.faults.push({ match: 'cartProductDetails', delay: 50, times: 1 })
    // Both lines are taken from the list before it reloads; the second must still be removable
    // after `leftCart` was raised in the middle of the loading.
    const [first, second] = screen.cart.lines
    const removed = screen.cart.remove(first!)
    await expect.poll(() => screen.cart.loading.on).toBe(true)
    raise('leftCart')
    await removed
    await screen.cart.remove(second!)
    expect([screen.cart.lines, saved()]).toEqual([[], []])
  })

  test('of a visitor is empty, and nobody asks the server for it', async () => {
    town = await openTown()
    const screen = await openCartOf('k28')
    // The empty cart counts as known without a request, so no screen waits for it; it is not
    // ready, as there is nothing to order.
    expect([screen.cart.known, screen.cart.lines, requests('addToCart'), screen.ready]).toEqual([true, [], 0, false])
  })

  test('shows the first shop again after a visit to a second one', async () => {
    await put('k28p3')
    await enter()
    await reach('mcommercedashboard')
    await openCart()
    await reach('cartitemslistpage')
    await go('mcommercedashboard', { commcustid: 'k31' }, { preferences: intoShop('k31', undefined) })
    await reach('mcommercedashboard')
    await expect.poll(() => [shop.name, shop.cart]).toEqual(['Blue Hole Electronics', 0])
    stepBack()
    const screen = (await reach('cartitemslistpage', { companyid: 'k28' })) as ReturnType<typeof cart>
    await expect.poll(() => screen.ready).toBe(true)
    // Name and count are again those of k28, and the total is one piece at 12 plus the fee of
    // 0.48.
    expect([shop.name, shop.cart, screen.total]).toEqual(['Straw Market Online', 1, { fee: 0.48, total: 12.48 }])
  })

  test('is found in the list of all carts, to which back leads from its shop and company alone', async () => {
    await put('k28p3')
    await go('myshoppingcart')
    const { carts, open } = show(allcarts)
    await expect.poll(() => carts.data).toEqual([{ companyId: 'k28', companyName: 'Straw Market Online' }])
    await open(carts.data![0]!)
    await reach('newcartitemslistpage')
    // a company that was opened from another list does not lead back to the carts
    await go('customerdetails', { ID: 'k1' })
    await pressBack()
    await reach('newcartitemslistpage')
    // From here the buttons lead on instead of back. The company page that is opened this way
    // returns to the list of carts, while the one opened as `customerdetails` led back to the
    // cart.
    backToShop()
    await reach('mcommercedashboard')
    backToCompany()
    await expect.poll(() => current.name).toBe('advancecustomerdetails')
    await pressBack()
    await reach('myshoppingcart')
  })
})

describe('back', () => {
  test('leads from the cart to the home of the shop, and from there to the page of the company', async () => {
    await go('customerdetails', { ID: 'k28' })
    await enter({ IndivudualAllCoupon: 'commcust' })
    const first = (await reach('mcommercedashboard')) as ReturnType<typeof home>
    await expect.poll(() => first.featured).toBeTruthy()
    await first.openFeatured(first.featured!)
    await reach('productdetails', { productID: 'k28p1' })
    await openCart()
    await reach('cartitemslistpage')
    // Skips the product from which the cart was opened: above the cart stands the home of the
    // shop.
    await pressBack()
    await reach('mcommercedashboard')
    await pressBack()
    await expect.poll(() => current).toMatchObject({ name: 'customerdetails', steps: -1 })
  })

  test('leads up through the levels of the category tree, and never round in circles', async () => {
    await enter()
    await reach('mcommercedashboard')
    await go('ecomcatlist', { commcustid: 'k28' })
    const tree = (await reach('ecomcatlist')) as ReturnType<typeof categories>
    await expect
      .poll(() => tree.shelf.branches.map(({ main }) => main.name))
      .toEqual(['To wear and carry', 'For the house', 'Souvenirs'])
    // A branch with further branches opens the same state again, one level down with `parent`; one
    // without them opens its products.
    await tree.shelf.choose(tree.shelf.branches[0]!)
    const below = (await reach('ecomcatlist', { parent: 'k28To wear and carry' })) as ReturnType<typeof categories>
    await expect.poll(() => below.shelf.branches.map(({ main }) => main.name)).toEqual(['Hats', 'Bags'])
    await below.shelf.choose(below.shelf.branches[1]!)
    const list = (await reach('products')) as ReturnType<typeof products>
    await expect.poll(() => list.list.records.length).toBe(10)
    await list.open(list.list.records[0]!)
    await reach('productdetails')
    for (const state of ['products', 'ecomcatlist', 'ecomcatlist', 'mcommercedashboard', 'categories']) {
      await pressBack()
      await expect.poll(() => [current.name, current.steps]).toEqual([state, -1])
      if (state in controllers) show(controllers[state as keyof typeof controllers] as () => unknown)
    }
  })

  test.each(['k6p1', 'k28p3'])(
    'after "Buy Now" leads to the product, also where there is only pickup: %s',
    async (ID) => {
      const screen = await openProduct(ID, ID.split('p')[0])
      await screen.buynow()
      // k6 offers pickup alone, so its order begins at `deliverysection`, while that of k28 begins
      // with the address. On the way back neither passes through the cart.
      expect(current.name).toBe(ID === 'k6p1' ? 'deliverysection' : 'addresspage')
      await pressBack()
      await expect.poll(() => current).toMatchObject({ name: 'productdetails', params: { productID: ID }, steps: -1 })
    },
  )

  test("leads from another shop's product to the shop whose tile named it, whose cart it never reaches", async () => {
    await enter()
    const first = (await reach('mcommercedashboard')) as ReturnType<typeof home>
    // Searched anew at each poll, as the products arrive later. The tile stands in k28 but the
    // product belongs to k29, so the cart is that of k29, and back leads to k28, where the user
    // was.
    const shirt = () => first.products.find(({ product }) => product.name === 'Batik shirt')
    await expect.poll(shirt).toBeTruthy()
    await first.openProduct(shirt()!)
    await reach('productdetails', { companyid: 'k29' })
    await openCart()
    await reach('cartitemslistpage', { companyid: 'k29' })
    await pressBack()
    await reach('mcommercedashboard', { commcustid: 'k28' })
  })
})

// Of these roads just 'favcommcust' has a page of its own; the others, the empty one included,
// share `advancecustomerdetails`.
test.each([
  [{ IndivudualAllCoupon: 'favcommcust' }, 'favouritecustomersdetails'],
  [{ IndivudualAllCoupon: 'restrictcommcust' }, 'advancecustomerdetails'],
  [{ IndivudualAllCoupon: 'commcust', FromShopNowDashboard: 'Entered' }, 'advancecustomerdetails'],
  [{}, 'advancecustomerdetails'],
])('the company button of a shop that was entered with %o opens %s', async (road, page) => {
  await enter(road)
  await reach('mcommercedashboard')
  backToCompany()
  await expect.poll(() => current).toMatchObject({ name: page, params: { ID: 'k28' } })
})

// A link is followed if it names a shop state with all that this needs: `products` without a
// `name` stays on the home of the shop, and so do states from outside the shop.
test.each([
  ["products-({'ID':'k28Bags','companyid':'k28','name':'T-Shirts'})", 'products', { ID: 'k28Bags', companyid: 'k28' }],
  [
    "productdetails-({'productID':'k29p1','companyid':'k29'})",
    'productdetails',
    { productID: 'k29p1', companyid: 'k29' },
  ],
  ["products-({'ID':'k28Bags','companyid':'k28'})", 'mcommercedashboard', {}],
  ["commcustlist-({'id':'c1'})", 'mcommercedashboard', {}],
  ['profile', 'mcommercedashboard', {}],
])('the graphic of a shop with the link %s leads to %s', async (link, state, params) => {
  await enter()
  await followLink('internal', link)
  expect(current).toMatchObject({ name: state, params })
  // The same link, followed from outside a shop, must not open a product.
  await go('categories')
  await followLink('internal', link)
  expect(current.name).not.toBe('productdetails')
})

test('a list keeps its order on further pages, and a search its term', async () => {
  await go('mcommsearchlist', { companyid: 'k28', searchname: 'p' })
  const screen = show(products)
  await expect.poll(() => screen.list.records[0]?.name).toBe('Palm fan')
  await screen.orderBy('HightoLow')
  // Both first names contain the searched p, Palm fan and Conch shell lamp, so the new order goes
  // with the old term.
  expect(screen.list.records[0]!.name).toBe('Conch shell lamp')

  await go('products', { ID: 'k28Bags', companyid: 'k28' })
  const bags = show(products)
  await expect.poll(() => bags.title).toBe('Bags (23)')
  await bags.list.next()
  await bags.list.next()
  const names = bags.list.records.map(({ name }) => name)
  // A page holds 10, so two more make 10 + 10 + 3 = 23. `toSorted` returns a copy; sorting in
  // place would make the comparison true for any order.
  expect([names.length, names]).toEqual([23, names.toSorted()])

  // the banner above them is there at once after a step back, so that they stand where they stood
  const { banner } = bags
  await go('categories')
  stepBack()
  await expect.poll(() => current.name).toBe('products')
  // Read without waiting, straight after opening; `any(String)` rules out that both are missing.
  expect([banner, show(products).banner]).toEqual([expect.any(String), banner])
})

test('a quote and a review are sent as they stand, and say so also without the words of the server', async () => {
  const told = answerDialogs()
  // Sending the review fails once, and the texts of the server fail throughout, so the messages
  // must come from the app itself.
  town.faults.push({ match: 'createReview', fail: 'offline', times: 1 }, { match: 'getAllText', fail: 500 })
  await go('mcommenquireyform', { companyid: 'k28', productid: 'k28p5', Prodctname: 'Mat' })
  const quote = show(quoteform)
  quote.form.email = 'nobody'
  await quote.RegisterUser()
  expect([quote.errors?.email, town.town.quotes]).toEqual(['Please enter your e-mail address', []])
  quote.form.email = 'alma@example.com'
  await quote.RegisterUser()
  expect(town.town.quotes).toMatchObject([{ endUserPhnNo: '12425550101', countryCode: 'BS', productId: 'k28p5' }])

  await go('mcommproreviewrating', { companyid: 'k28', productid: 'k28p1' })
  const mine = show(review)
  Object.assign(mine.form, { rating: 5, title: 'Lovely' })
  await mine.reviewsubmit()
  await mine.reviewsubmit()
  expect(told).toEqual([expect.any(String), expect.stringContaining('may have been sent'), expect.any(String)])
  const { detail } = await openProduct('k28p1')
  expect(detail.data!.productReviews[0]).toMatchObject({ rating: 5, reviewTitle: 'Lovely', userName: 'Alma Rolle' })
})
