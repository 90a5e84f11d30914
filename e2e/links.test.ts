/*
 * Follows a chain of banners and links from the weather to a till, once as a registered person and
 * once as a visitor. The shared walk ends with the tap on the last link and does not wait for what
 * opens, because that differs: the PIN for the one, a request to register for the other.
 */
import { expect, test, type Page } from '@playwright/test'
import { register } from './register'

/** Follows the links from the weather to "Charities", to a page of companies, and to another company's till. */
async function toTill(page: Page) {
  // These three are bound to the page and handed back, so that a test goes on with the same
  // helpers.
  const title = (name: string) => expect(page.getByRole('heading', { name, exact: true })).toBeVisible()
  const press = (name: string) => page.getByRole('main').getByRole('button', { name, exact: true }).tap()
  const back = () => page.getByRole('button', { name: 'Back' }).tap()
  await press('Weather')
  await page.getByRole('button', { name: 'Advertisement' }).first().tap()
  await title('Charities')
  // the banner rests while a tap may still mean the screen before
  await page.waitForTimeout(600)
  await press('Charities')
  await title('Flamingo Relief Fund')
  await press('Community Kitchen')
  return { title, press, back }
}

test('a banner, another one and a link lead to a till, and back through all of them to the weather', async ({
  page,
}) => {
  await register(page, { name: 'Rhoda Thompson', number: '5550126' })
  const { title, press, back } = await toTill(page)
  await page.getByRole('textbox', { name: 'PIN' }).fill('1234')
  await press('Continue')
  await page.getByPlaceholder('Enter S&P Amount to Pay *').fill('36.40')
  // The fee is added to the amount: 36.40 + 0.73 = 37.13.
  await expect(page.getByText('Convenience Fee : $0.73')).toBeVisible()
  await expect(page.getByText('Total KVT : $37.13')).toBeVisible()
  await press('Community Kitchen')
  await title('Community Kitchen')

  // The first Back from the company's page leads to the page with the link, so neither the till
  // nor its PIN is met again.
  for (const place of ['Flamingo Relief Fund', 'Charities', 'Weather']) {
    await back()
    await title(place)
  }
})

test('a visitor who would rather not register stays on the page whose link leads to a till', async ({ page }) => {
  await page.goto('/')
  await page.getByRole('button', { name: 'Look around first' }).tap()
  const { title } = await toTill(page)
  await expect(page.getByText('Please register to view the Page')).toBeVisible()
  // Declining must leave the visitor where the link was, not at the start.
  await page.getByRole('button', { name: 'Cancel' }).tap()
  await title('Flamingo Relief Fund')
})
