/*
 * Walks through a shop as a buyer does, from the company over categories, product and search to
 * the cart, and checks the sums and the way back. A second test alters the cart's data on its way
 * to the page, so that no total can be worked out, and expects ordering to be barred while leaving
 * still works.
 */
import { expect, test } from '@playwright/test'
import { register } from './register'

test('a shop is entered from its company, two products go into the cart, and back leads out again', async ({
  page,
}) => {
  const button = (name: string | RegExp) => page.getByRole('button', { name })
  const title = (name: string) => expect(page.getByRole('heading', { name, level: 1 })).toBeVisible()
  const add = async () => {
    await page.getByRole('button', { name: 'Add to Cart', exact: true }).tap()
    // Waiting for the dialog makes sure that the product has been added before a test step goes on
    // to close it or leave.
    await expect(page.getByRole('dialog', { name: 'Added to Cart' })).toBeVisible()
  }
  await register(page)
  await button('Shops').tap()
  await button(/Straw Market Online/).tap()
  await title('Straw Market Online')
  await page.getByRole('button', { name: 'Shop', exact: true }).tap()

  await button('SHOP BY').tap()
  await button(/To wear/).tap()
  await button(/Bags/).tap()
  await expect(page.getByRole('heading', { name: 'Bags (23)' })).toBeVisible()
  const tote = button(/Raffia tote \$22\.43/)
  // The tote need not be on the page at first, so this scrolls 500 pixels and looks for 300 ms,
  // again and again, until it shows up.
  await expect(async () => {
    await page.getByRole('main').evaluate((area) => area.scrollBy(0, 500))
    await expect(tote).toBeVisible({ timeout: 300 })
  }).toPass()
  await tote.tap()

  await button(/^Colour/).tap()
  await page.getByRole('option', { name: 'Blue' }).tap()
  // The tote goes in with one more than at first, and after "One less" it goes in again in the
  // same colour.
  await button('One more').tap()
  await add()
  // a tap beside the dialog leaves the product as it was chosen
  await expect(async () => {
    await page.touchscreen.tap(195, 20)
    await expect(page.getByRole('dialog')).toBeHidden({ timeout: 300 })
  }).toPass()
  await button('One less').tap()
  await add()
  await button('Continue Shopping').tap()
  await page.getByPlaceholder('Search Products').fill('fan')
  await page.keyboard.press('Enter')
  await button(/Palm fan/).tap()
  await add()
  await button('View Cart').tap()

  // Three additions give 2, because the tote, added twice, counts as one product beside the fan.
  await title('Shopping Cart (2)')
  // The sums have to agree: 101.70 - 22.43 + 6.73 + 1.59 = 87.59. Each value is read from the `dd`
  // right after the `dt` with its label.
  for (const [what, sum] of [
    ['Original Item Price :', '$101.70'],
    ['Item discount', '- $22.43'],
    ['VAT :', '+ $6.73'],
    ['Convenience Fee', '+ $1.59'],
    ['Grand Total :', '(KVTs) $87.59'],
  ])
    await expect(page.locator('dt', { hasText: what }).locator('+ dd')).toHaveText(sum!)
  await button('Back').tap()
  await title('Straw Market Online AppPage')
  await expect(button('All categories')).toBeVisible()
  await button('Back').tap()
  await title('Straw Market Online')
})

test('an order whose total is not known cannot be placed, but left', async ({ page }) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  await register(page)
  await page.goto('/#/productdetails?productID=k6p1&companyid=k6')
  await button('Buy Now').tap()
  await page.getByText('The bakery').tap()
  await page.route(/cartProductDetails/, async (route) => {
    const reply = await route.fetch()
    // Keeps the status and headers of the real reply and renames one field throughout, so the page
    // gets a cart whose lines carry no `salePrice`.
    await route.fulfill({ response: reply, body: (await reply.text()).replaceAll('"salePrice"', '"other"') })
  })
  await button('Proceed').tap()
  await expect(button('Place your order')).toBeDisabled()
  await button('Continue Shopping').tap()
  await expect(page.getByRole('button', { name: 'All categories' })).toBeVisible()
  // the shop counts the cart once more, and that call must not outlive the page
  await page.unrouteAll({ behavior: 'wait' })
})
