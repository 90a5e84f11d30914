/*
 * Checks the first steps into the app: registering by code, the handling of an incomplete form,
 * and the display of terms that the server sends as markup. The first test uses the shared
 * `register` helper, while the others walk the screens themselves because they stop before
 * registration is complete.
 */
import { expect, test } from '@playwright/test'
import { register } from './register'

test('a person registers with the code that was sent, and is greeted by name', async ({ page }) => {
  await register(page, { name: 'Rosie Cartwright' })
  await page.getByRole('button', { name: 'Menu' }).tap()
  await expect(page.getByText('Rosie Cartwright')).toBeVisible()
})

test('a form that lacks something leads to its first empty field', async ({ page }) => {
  await page.setViewportSize({ width: 320, height: 480 })
  await page.goto('/')
  // Hides the imported helper inside this test; the same locator serves the start screen and then
  // the form, as both have a "Register" button.
  const register = page.getByRole('main').getByRole('button', { name: 'Register' })
  await register.tap()
  await page.getByRole('button', { name: 'Accept and continue' }).tap()
  await page.getByLabel('Name').fill('Rosie Cartwright')
  await register.tap()
  await expect(page.getByRole('button', { name: /^Country/ })).toBeFocused()
  await expect(page.getByText('Please choose your country')).toBeInViewport()
})

test('markup of the server shows its formatting and runs nothing', async ({ page }) => {
  // The image would run its script when loading fails, the link when tapped; either would leave
  // `ran` on the window.
  const alertMsg = `<b>Our terms</b><img src="none" onerror="window.ran = 1"><a href="javascript:ran = 1">Read more</a>`
  await page.route('**/alertType/TermsAndCond', (route) => route.fulfill({ json: { alertMsg } }))
  await page.goto('/')
  await page.getByRole('main').getByRole('button', { name: 'Register' }).tap()
  await expect(page.locator('b', { hasText: 'Our terms' })).toBeVisible()
  await page.getByText('Read more').tap()
  expect(await page.evaluate(() => 'ran' in window)).toBe(false)
})
