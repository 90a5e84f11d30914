/*
 * Follows a cart from the shop to the paid order, and then checks that hasty taps do not place an
 * order by themselves. The first test compares the same purchase in three places: the sums on the
 * screen, the body of the request and the balance in the sandbox state. Amounts on the screen are
 * rounded to cents while the request carries more decimals, so the expected values differ on
 * purpose.
 */
import { expect, test } from '@playwright/test'
import type { ShopOrder } from '../src/services/shop/records'
import { goOnTapping } from './impatient'
import { register } from './register'
import { swipe } from './swipe'

test('a cart is delivered to a new address with a coupon, and paid to the cent', async ({ page }) => {
  const button = (name: string | RegExp) => page.getByRole('button', { name })
  const exactly = (name: string) => page.getByRole('button', { name, exact: true })
  const sums = async (expected: Record<string, string>) => {
    // "+ dd" is the element right after the label, so each sum is read beside its own name. The
    // whole text has to match, with its sign.
    for (const [what, sum] of Object.entries(expected))
      await expect(page.locator('dt', { hasText: what }).locator('+ dd')).toHaveText(sum)
  }
  await register(page, { name: 'Quincy Albury', number: '5550140' })
  await button('Shops').tap()
  await button(/Straw Market Online/).tap()
  await exactly('Shop').tap()

  // three totes and a fan
  await button(/^Raffia tote \$22\.43/).tap()
  await button(/^Colour/).tap()
  await page.getByRole('option', { name: 'Blue' }).tap()
  await button('One more').tap()
  await button('One more').tap()
  await exactly('Add to Cart').tap()
  await button('Continue Shopping').tap()
  await page.getByPlaceholder('Search Products').fill('fan')
  await page.keyboard.press('Enter')
  await button(/Palm fan/).tap()
  await exactly('Add to Cart').tap()
  await button('View Cart').tap()
  await button('Proceed to checkout').tap()

  await button('New address').tap()
  await expect(page.getByText('12 Bay Street,Downtown')).toBeVisible()
  // a finger on the map scrolls the form, and leaves the pin
  const map = page.locator('.leaflet-container')
  const latitude = await page.getByLabel('Latitude').inputValue()
  await swipe(map, 'up')
  // Less than nine tenths of the map in view proves that the form did scroll.
  await expect(map).not.toBeInViewport({ ratio: 0.9 })
  await expect(page.getByLabel('Latitude')).toHaveValue(latitude)
  await page.getByLabel('Enter Flat/House/Block No').fill('Unit 4')
  await page.getByLabel('PO BOX*').fill('8174')
  await button('Add and Ship to this Address').tap()

  await page.getByText('Express, on the same day').tap()
  await page.getByText('Apply a coupon').tap()
  await page.getByLabel('Coupon code').fill('junkanoo')
  await button('Apply').tap()
  // Three totes at 22.43 make 67.29, which leaves 34.41 of the 101.70 for the fan. The discount
  // equals one tote, so 79.27 remain; VAT makes that 86.00, delivery 92.50, and the coupon brings
  // it down to 85.62.
  const expected = {
    'Original Item Price :': '$101.70',
    'Item discount': '- $22.43',
    'VAT :': '+ $6.73',
    'Delivery Fee': '+ $6.50',
    'Coupon Discount': '- $6.88',
    'Convenience Fee': '+ $1.58',
  }
  await sums(expected)

  // what was chosen outlives a look at a product
  await button('Show Palm fan').tap()
  await expect(page.getByRole('heading', { name: 'Palm fan' })).toBeVisible()
  await button('Back').tap()
  await sums(expected)

  await expect(page.getByText('Grand Total : KVT $87.20')).toBeVisible()
  // The listener has to be there before the tap that sends the order.
  const sent = page.waitForRequest(/\/create$/)
  await button('Place your order').tap()
  const order = (await sent).postDataJSON() as ShopOrder
  // Fields that are not named here are ignored. The coupon typed in small letters goes out in
  // capitals, the flat is put before the street, and the total is unrounded: 85.62 + 1.5843 =
  // 87.2043, shown as 87.20.
  expect(order).toMatchObject({
    user: { address: 'Unit 4,12 Bay Street,Downtown,Nassau,New Providence' },
    couponCode: 'JUNKANOO',
    productNetAmount: 86,
    subtotal: 85.62,
    kwFees: 1.5843,
    grandTotal: 87.2043,
  })
  await expect(page.getByText('Your order has been placed')).toBeVisible()
  await exactly('Continue Shopping').tap()
  await expect(button('All categories')).toBeVisible()
  await button('Cart').tap()
  await expect(page.getByText('Your Shopping Bag is Empty !')).toBeVisible()

  const state = await page.request.get('/sandbox/state')
  const { people } = (await state.json()) as { people: { number: string; balance: number }[] }
  // The state has the registered number with 1242 in front of it. The balance is in whole cents
  // although the order carried four decimals.
  expect(people.find(({ number }) => number === '12425550140')?.balance).toBe(162.8)
})

test('a finger that goes on tapping gets to the order, and does not place it', async ({ page }) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  await register(page)
  await page.goto('/#/productdetails?productID=k6p1&companyid=k6')
  await button('Buy Now').tap()
  await page.getByText('The bakery').tap()
  // Measured while the button is still there: all twelve taps go to this one spot, where the first
  // meets Proceed and later ones meet whatever has opened.
  const { x, y } = (await button('Proceed').boundingBox())!
  await goOnTapping(page, x + 9, y + 9)
  await expect(page.getByRole('heading', { name: 'Your Order at Guava Duff Bakery' })).toBeVisible()
  // The heading and an enabled button together show that the order could be placed by now and has
  // not been.
  await expect(button('Place your order')).toBeEnabled()
  await expect(page.getByText('Grand Total :')).toBeVisible()
})
