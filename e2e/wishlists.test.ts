/*
 * Follows one wishlist between two people, each in a browser context of their own. The first fills
 * and shares it; the second approves it, moves its product to the cart, orders with an address and
 * a coupon, and cancels. Both pages talk to the same town, so what one does shows up on the other
 * once it opens the list. The order of the steps matters: sharing comes before approval, and the
 * address and coupon before the order. At the end the refund and the owner's list are checked.
 */
import { expect, test, type Page } from '@playwright/test'
import { takesTaps } from './impatient'
import { register } from './register'

const shop = '/#/mcommercedashboard?commcustid=k28&CommCutname=Straw+Market+Online'
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })
/**
 * "Share" and "Cancel order" each name a button on the page and another in the dialog that it
 * opens, so the second tap has to be narrowed to the dialog.
 */
const inDialog = (page: Page, name: string) => page.getByRole('dialog').getByRole('button', { name })
/** What stands beside a word in the sums of an order */
const sum = (page: Page, word: string) => page.locator('dt', { hasText: word }).locator('+ dd')

test('a shared wishlist is ordered, and the order cancelled', async ({ page, browser }) => {
  // A context has its own cookies and storage; a second page in the first one would be signed in
  // as the same person.
  const other = await (await browser.newContext()).newPage()
  await Promise.all([
    register(page, { name: 'Alma Rolle', number: '5550101' }),
    register(other, { name: 'Esther Pinder', number: '5550105' }),
  ])
  await page.goto('/#/productdetails?productID=k28p1&companyid=k28')
  await button(page, /^Colour/).tap()
  await page.getByRole('option', { name: 'Blue' }).tap()
  // The quantity starts at one, so three taps make the four items that the cart shows later.
  for (const _ of [2, 3, 4]) await button(page, 'One more').tap()
  await button(page, 'Add to Wishlist').tap()
  await button(page, 'New wishlist').tap()
  await page.getByLabel('Name of the wishlist').fill('Gifts')
  await button(page, 'Create').tap()
  await expect(page.getByText('Product added to Wishlist')).toBeVisible()
  await inDialog(page, 'OK').tap()
  await button(page, /^Wishlists/).tap()
  await page.getByText('Gifts').tap()
  await button(page, 'Share').tap()
  await button(page, /^Country/).tap()
  // the field beneath takes taps as soon as a country is chosen
  const underFinger = takesTaps(page, '[role=dialog]:not(:has(~ [role=dialog])) [inputmode=tel]')
  // The watch on the field has begun before this tap, so it catches the moment when the list of
  // countries goes. Its selector takes the dialog that no other dialog follows, which is the
  // uppermost.
  await page.getByRole('option', { name: 'Bahamas' }).tap()
  expect(await underFinger).toEqual([true, true])
  await page.getByLabel('Mobile number').fill('5550105')
  await inDialog(page, 'Share').tap()
  await expect(page.getByText('Folder shared successfully')).toBeVisible()
  await inDialog(page, 'OK').tap()

  await other.goto(shop)
  await button(other, /^Wishlists/).tap()
  await expect(other.getByText('Alma Rolle shares this wishlist with you.')).toBeVisible()
  await button(other, 'Approve').tap()
  await other.getByText('Gifts').tap()
  await button(other, /^Move to cart: Raffia tote/).tap()
  await expect(other.getByRole('dialog')).toContainText('4 items): (KVTs) $89.70')
  await inDialog(other, 'Continue Shopping').tap()

  await button(other, 'Shop account').tap()
  await other.getByText('My Addresses').tap()
  await button(other, 'ADD ADDRESS').tap()
  await other.getByLabel('Enter Flat/House/Block No').fill('Unit 4')
  await other.getByLabel('PO BOX').fill('1234')
  await button(other, 'Add and Ship to this Address').tap()
  await expect(other.getByText(/Unit 4$/)).toBeVisible()
  await button(other, 'Back').tap()
  await other.getByText('My Coupons').tap()
  // Choosing the coupon leads straight to the order, where the address added before is already
  // filled in.
  await other.getByText('REGATTA').tap()

  await expect(other.getByText('Unit 4')).toBeVisible()
  // The cart's 89.70 less the coupon's 12.33 is 77.37; other charges of 14.37 bring it to 91.74.
  await expect(other.getByText('Grand Total : KVT $91.74')).toBeVisible()
  await button(other, 'Place your order').tap()
  await expect(other.getByText('Your order has been placed')).toBeVisible()
  await inDialog(other, 'My Orders').tap()
  await button(other, /Pending/).tap()
  await expect(sum(other, 'Coupon')).toHaveText('- $12.33')
  await button(other, 'Cancel order').tap()
  await inDialog(other, 'Cancel order').tap()
  await inDialog(other, 'My Orders').tap()
  await expect(button(other, /Cancelled/)).toBeVisible()
  await button(other, 'Wallet').tap()
  await other.getByRole('textbox', { name: 'PIN' }).fill('1234')
  await button(other, 'Continue').tap()
  // The whole balance is back. Had the order kept its 91.74, only 158.26 would be left of the 250.
  await expect(other.getByText('250.00')).toBeVisible()

  await button(page, /^Wishlists/).tap()
  await page.getByText('Gifts').tap()
  // The owner's list still offers the tote, although the other person moved it to a cart.
  await expect(button(page, /^Move to cart: Raffia tote/)).toBeVisible()
})
