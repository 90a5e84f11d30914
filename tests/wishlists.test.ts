/*
 * Follows products between the cart, the wishlist folders and a second person's phone, in a
 * sandbox town that acts as the server. Each test starts from the cart page with the stock that
 * `furnish` writes straight into the town's records. `pick` opens the choice of a folder for one
 * wish and `openFolder` opens one folder; both wait for the data to arrive. The tests then act on
 * the screen and compare `held`, which lists cart and folders together, so that a lost or doubled
 * piece shows. Delays and failures in `town.faults` bring about overlaps and half-finished moves.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import type { Sandbox } from '../sandbox/server'
import { endSignIns } from '../sandbox/town/town'
import { cart } from '../src/areas/ecommerce/cart'
import { beginCheckout, checkoutOf } from '../src/areas/ecommerce/checkout'
import { folder } from '../src/areas/ecommerce/folder'
import { folders } from '../src/areas/ecommerce/folders'
import type { Wish } from '../src/areas/ecommerce/lines'
import { sharing } from '../src/areas/ecommerce/sharing'
import { shop } from '../src/areas/ecommerce/shop'
import type { WishlistFolder } from '../src/services/shop/records'
import { pressBack } from '../src/shell/back'
import { openDialogs } from '../src/shell/dialogs'
import { current, go } from '../src/shell/go'
import { answerDialogs, openTown, show } from './town'

/**
 * The test of sharing replaces it midway, and `held` then reports on the new town.
 */
let town: Sandbox
let told: string[]

/**
 * Both the cart line and the wish carry this variant, which is what lets them be matched.
 */
const blue = { attributeDetailsId: 'k28p1a0v1', attributeId: 'k28p1a0', name: 'Colour', valueString: 'Blue' }
/** Four totes in the cart of Alma, and two folders: one is empty, one holds three fans. */
function furnish() {
  town.town.carts = [
    { cartId: 'l1', endUserId: 'u1', companyId: 'k28', productId: 'k28p1', quantity: 4, attributes: [blue] },
  ]
  // Marks a folder as the person's own and approved, in contrast to one received from somebody
  // else, which has to be approved first.
  const own = { userId: 'u1', companyId: 'k28', folderType: 'Family', createdBy: 'own', status: 'approved' }
  town.town.folders = [
    { ...own, id: 'f1', folderName: 'Gifts', wishes: [] },
    {
      ...own,
      id: 'f2',
      folderName: 'Summer',
      wishes: [{ wishListId: 'w1', productId: 'k28p3', quantity: 3, attributes: [] }],
    },
  ]
}
/** All that the town holds */
const held = () => ({
  cart: town.town.carts.map(({ productId, quantity }) => `${productId} ${quantity}`),
  wishes: town.town.folders.flatMap(({ folderName, wishes }) =>
    wishes.map(({ productId, quantity }) => `${folderName}: ${productId} ${quantity}`),
  ),
})
/**
 * The folder that most moves must leave alone, as `held` prints it.
 */
const fans = 'Summer: k28p3 3'

/**
 * The origin decides where the person is taken afterwards and whether a cart line is involved.
 * From `ProductDetails` there is no `cartId`, so the product is copied; otherwise line `l1` is to
 * be moved.
 */
const wish = (origin: Wish['origin'] = 'Cart'): Wish => ({
  origin,
  item: {
    productId: 'k28p1',
    quantity: 4,
    purchaseCost: 119.6,
    productDiscount: 25,
    productDiscountUnit: 'PERCENTAGE',
  },
  attributes: [blue],
  cartId: origin === 'ProductDetails' ? undefined : 'l1',
})
/**
 * Leaving out the origin means `Cart`, through the default of `wish`. The wait counts on exactly
 * the two folders of `furnish`.
 */
async function pick(origin?: Wish['origin']) {
  await go('wishlistaddingfloder', { companyid: 'k28', productid: 'k28p1', wish: wish(origin) })
  const screen = show(folders)
  await expect.poll(() => screen.folders?.length).toBe(2)
  return screen
}
async function openFolder(id: string) {
  await go('wishlist', { companyid: 'k28', folder: id })
  const screen = show(folder)
  // One finished load means that an empty list is the server's answer and not just the state
  // before it.
  await expect.poll(() => screen.loads).toBe(1)
  return screen
}
// The town must exist before `furnish` writes into it. `shop` is module state that outlives a
// test, so it is reset by hand, and the visit to the cart gives the tests a page to go back to.
beforeEach(async () => {
  town = await openTown({ as: 'u1' })
  furnish()
  told = answerDialogs()
  Object.assign(shop, { ID: '', name: '', cart: 0, wishes: 0 })
  await go('cartitemslistpage', { companyid: 'k28' })
})

describe('from the cart to a wishlist', () => {
  test('a line moves once, however often one taps, and its cart is shown without it', async () => {
    const screen = await pick()
    // Holds the adding open long enough for all three taps to overlap.
    town.faults.push({ match: 'POST /kelvora-ecommerce/api/v1/mobileAppEcommerce/wishlist', delay: 300 })
    const [gifts, summer] = screen.folders!
    // The first tap wins, even over the one on another folder: `Gifts` gets the 4 pieces once and
    // `Summer` stays as it was.
    await Promise.all([screen.choose(gifts!), screen.choose(gifts!), screen.choose(summer!)])
    expect(held()).toEqual({ cart: [], wishes: ['Gifts: k28p1 4', fans] })
    // A step of -1 means that the cart was reached by going back, not opened a second time on top.
    await expect.poll(() => [current.name, current.steps]).toEqual(['cartitemslistpage', -1])
    expect(told).toEqual(['Product added to Wishlist'])
  })

  test('a line that another phone has moved is not added again', async () => {
    const screen = await pick()
    // The screen still holds a wish for line `l1`. The cart has to be looked at before anything is
    // added, or the 4 pieces would exist twice.
    town.town.carts = []
    await screen.choose(screen.folders![0]!)
    expect(told).toEqual(['This is no longer in your cart. It may be on your wishlist already.'])
    expect([held().wishes, current.name]).toEqual([[fans], 'wishlistaddingfloder'])
  })

  test('a line that did not move stays, and moves with the next tap', async () => {
    const screen = await pick('Orderscreen')
    // Adding fails while the cart still has its line, so adding has to come before deleting; the
    // other order would lose the pieces here.
    town.faults.push({ match: 'productId/k28p1/folderId', fail: 500, times: 1 })
    await screen.choose(screen.folders![0]!)
    expect([held().cart, current.name]).toEqual([['k28p1 4'], 'wishlistaddingfloder'])
    await screen.choose(screen.folders![0]!)
    expect(held()).toEqual({ cart: [], wishes: ['Gifts: k28p1 4', fans] })
    await expect.poll(() => current.name).toBe('placingorderpage')
  })

  test('a line that cannot leave the cart is said to be in both places', async () => {
    const screen = await pick()
    // Fails for every attempt, so the product is on the wishlist and cannot leave the cart. The
    // person gets the good news first and then the warning.
    town.faults.push({ match: 'deleteProduct', fail: 'offline' })
    await screen.choose(screen.folders![0]!)
    expect(held()).toEqual({ cart: ['k28p1 4'], wishes: ['Gifts: k28p1 4', fans] })
    expect(told).toEqual(['Product added to Wishlist', expect.stringContaining('still be in your cart')])
  })

  test('whoever went back to the cart meanwhile sees the line go', async () => {
    const screen = await pick()
    town.faults.push({ match: 'productId/k28p1/folderId', delay: 300 })
    const adding = screen.choose(screen.folders![0]!)
    // Waits until the request is on its way; leaving sooner would not test a move in progress.
    await expect.poll(() => town.calls.at(-1), { timeout: 2000 }).toContain('folderId')
    await go('cartitemslistpage', { companyid: 'k28' })
    const { cart: lines } = show(cart)
    await adding
    // This cart was opened while the line was still in it and has to drop it without being
    // reopened. The finished move must not navigate either, as the person has already left the
    // choice of folders.
    await expect.poll(() => [lines.lines.length, lines.settled]).toEqual([0, true])
    expect([current.name, held().wishes]).toEqual(['cartitemslistpage', ['Gifts: k28p1 4', fans]])
  })

  test('a "Buy Now" without its own line goes on with those of the cart', async () => {
    // The purchase rests on cart line `l1`. When that line moves to a folder nothing is left to
    // buy on its own, so the checkout falls back to the whole cart.
    beginCheckout('k28', { from: 'buynow', bought: { productId: 'k28p1', cartId: 'l1', attributes: [] } })
    const screen = await pick('Orderscreen')
    await screen.choose(screen.folders![0]!)
    expect(checkoutOf('k28')).toMatchObject({ from: 'cart', bought: undefined })
  })

  test('a product is copied from its page, and joins the wish of the same variant', async () => {
    // The second round finds the same variant in `Gifts` and adds to it: 4 + 4 = 8 in one wish,
    // not two wishes of 4. The cart keeps its 4.
    for (const _ of [1, 2]) {
      const screen = await pick('ProductDetails')
      await screen.choose(screen.folders![0]!)
      await expect.poll(() => current.name).toBe('productdetails')
    }
    expect(held()).toEqual({ cart: ['k28p1 4'], wishes: ['Gifts: k28p1 8', fans] })
  })
})

describe('a new folder', () => {
  test('takes the wish at once, or after one more tap where that failed', async () => {
    const screen = await pick('ProductDetails')
    Object.assign(screen.form, { open: true, name: 'Beach' })
    // Only putting the wish in fails; the folder has been created by then. The next tap must
    // therefore use `Beach` rather than create it again.
    town.faults.push({ match: 'POST /kelvora-ecommerce/api/v1/mobileAppEcommerce/wishlist', fail: 500, times: 1 })
    await screen.create()
    expect([screen.folders!.map(({ folderName }) => folderName), held().wishes]).toEqual([
      ['Gifts', 'Summer', 'Beach'],
      [fans],
    ])
    await screen.choose(screen.folders![2]!)
    expect(held().wishes).toEqual([fans, 'Beach: k28p1 4'])
  })

  test('is refused for its name', async () => {
    await go('wishlistfolder', { companyid: 'k28' })
    const screen = show(folders)
    Object.assign(screen.form, { open: true, name: 'Gifts' })
    await screen.create()
    // The form stays open with the name in it, so that it can be corrected.
    expect([told, screen.form.open, screen.form.name]).toEqual([['Foldername Already Exist'], true, 'Gifts'])
    // a sign-in that has ended says nothing of the name
    endSignIns(town.town)
    // The name is still the taken one, yet the message has to be about the sign-in, since the
    // server no longer gets as far as the name.
    await screen.create()
    expect(told.at(-1)).toBe('Not your wishlists.')
  })
})

describe('from a wishlist to the cart', () => {
  test('a wish moves once, however slow the server, and whoever comes back finds it gone', async () => {
    const screen = await openFolder('f2')
    expect([shop.wishes, screen.wishes.length]).toEqual([1, 1])
    town.faults.push({ match: 'createCart', delay: 400 })
    const [fan] = screen.wishes
    // Neither call is awaited, so both taps and the reopening below fall into the 400 ms of the
    // slow request.
    void screen.goingtocart(fan!)
    void screen.goingtocart(fan!)
    // The new screen's first load has to wait for the move; otherwise it would still list the
    // wish, and a tap there would move it again.
    expect((await openFolder('f2')).wishes).toEqual([])
    expect(held()).toEqual({ cart: ['k28p1 4', 'k28p3 3'], wishes: [] })
  })

  test('the dialog tells what moved: no more than there is', async () => {
    // Two pieces are in stock for a wish of three. The dialog speaks of 2 pieces for 24, that is
    // 12 each, and the wish goes as a whole: the third piece is not kept.
    town.town.products.find(({ productId }) => productId === 'k28p3')!.quantity = 2
    const screen = await openFolder('f2')
    const moving = screen.goingtocart(screen.wishes[0]!)
    await expect.poll(() => openDialogs[0]?.props).toMatchObject({ pieces: 2, sum: 24 })
    // `goingtocart` finishes only after its dialog is closed, so awaiting it earlier would hang.
    openDialogs[0]!.close()
    await moving
    expect(held()).toEqual({ cart: ['k28p1 4', 'k28p3 2'], wishes: [] })
  })

  test('a wish that another phone has moved is not added again', async () => {
    const screen = await openFolder('f2')
    // Emptied behind the screen's back. The wish it still shows must not reach the cart, and the
    // list has to correct itself afterwards.
    town.town.folders[1]!.wishes = []
    await screen.goingtocart(screen.wishes[0]!)
    expect(told).toEqual(['This is no longer on your wishlist. It may be in your cart already.'])
    expect([held().cart, openDialogs.length]).toEqual([['k28p1 4'], 0])
    await expect.poll(() => screen.wishes).toEqual([])
  })

  // The first request adds to the cart, so its failure leaves everything in place. The second
  // removes the wish, so its failure leaves the 3 fans in both places, and the words have to say
  // so.
  test.each([
    ['createCart', ['k28p1 4'], 'No answer arrived'],
    ['wishlistId', ['k28p1 4', 'k28p3 3'], 'still be on your wishlist'],
  ])('a wish stays where "%s" fails, and that is said', async (match, lines, words) => {
    const screen = await openFolder('f2')
    town.faults.push({ match, fail: 'offline' })
    void screen.goingtocart(screen.wishes[0]!)
    await expect.poll(() => told).toEqual([expect.stringContaining(words)])
    expect(held()).toEqual({ cart: lines, wishes: [fans] })
    // After a failure the folder is loaded a second time, so what it shows is the server's state
    // and not a guess.
    await expect.poll(() => screen.loads).toBe(2)
    expect(screen.wishes).toHaveLength(1)
  })
})

test('a shared wishlist is a copy that its receiver approves or denies', async () => {
  // Turned to false by the callback given to `sharing`, which shows that a successful share closes
  // the form.
  let open = true
  const summer = { id: 'f2', folderName: 'Summer', folderType: 'Family' } as WishlistFolder
  const form = show(() => sharing({ companyId: 'k28', folder: summer }, () => (open = false)))
  form.form.mobile = '5550199'
  await form.share()
  form.form.mobile = '5550105'
  await form.share()
  await form.share()
  expect([open, told]).toEqual([
    false,
    [
      "Enter mobile number & country doesn't match, please try again.",
      'Folder shared successfully',
      'Folder already Shared to Esther Pinder',
    ],
  ])

  // Kept from the first town, because the receiver signs in to a new one that would know nothing
  // of the share.
  const { folders: before } = town.town
  town = await openTown({ as: 'u5' })
  town.town.folders = before
  answerDialogs(true)
  await go('wishlistfolder', { companyid: 'k28' })
  const theirs = show(folders)
  await expect.poll(() => theirs.folders?.map(({ sharedByUserName }) => sharedByUserName)).toEqual(['Alma Rolle'])
  // A folder that awaits approval is listed but adds nothing to the count; approving it raises the
  // count to 1.
  expect(shop.wishes).toBe(0)
  await theirs.approve(theirs.folders![0]!)
  await expect.poll(() => shop.wishes).toBe(1)
  await theirs.deny(theirs.folders![0]!)
  // Denying removes the receiver's copy alone: the sender's `Summer` still has its 3 fans.
  expect([theirs.folders, held().wishes]).toEqual([[], [fans]])
})

test('a visitor sees no wishlists, and is asked to register only for a new one', async () => {
  town = await openTown()
  told = answerDialogs()
  await go('wishlistfolder', { companyid: 'k28' })
  const screen = show(folders)
  // The list is not there until the visit has been dealt with, so an empty one is a result.
  // Looking around brings up no message; trying to create a folder does, and leads away.
  await expect.poll(() => screen.folders).toEqual([])
  expect(told).toEqual([])
  await screen.create()
  expect(told).toEqual(['Please register to view the Page'])
  await expect.poll(() => current.name).toBe('mcommercedashboard')
})

test('a wishlist that was deleted leads back to the others', async () => {
  answerDialogs(true)
  const screen = await openFolder('f2')
  await screen.deletelist()
  await expect.poll(() => current.name).toBe('wishlistfolder')
  // A deleted folder still counts as loaded but has no record, and one step back from it has to
  // reach the list of folders.
  expect((await openFolder('f2')).folder).toBeUndefined()
  await pressBack()
  await expect.poll(() => current.name).toBe('wishlistfolder')
})
