/*
 * Opens a company from the list of its category, tries the entries on its page and returns to the
 * list. The favourite set at the start has to survive the detour through the payment entry, and
 * each screen must be one Back away from the one before.
 */
import { expect, test } from '@playwright/test'
import { register } from './register'

test('a person opens a company from its list, favours it, looks around, and finds the way back', async ({ page }) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const heading = (name: string) => page.getByRole('heading', { name, exact: true })
  // Looked up anew at each use, so it also finds the heart of a page that was left and opened
  // again.
  const heart = button('Favorite - To receive special offers')
  await register(page)
  await page.getByRole('main').getByRole('button', { name: 'Restaurants' }).first().tap()
  await page.getByRole('button', { name: 'Switcha & Co' }).first().tap()
  await expect(heading('Switcha & Co')).toBeVisible()

  await heart.tap()
  await button('Ok').tap()
  await expect(heart).toHaveAttribute('aria-pressed', 'true')

  await button('Call').tap()
  await expect(page.getByRole('option', { name: 'Bay Street' })).toBeVisible()
  // Leaving the choice of numbers by Cancel keeps the test from starting a call.
  await button('Cancel').tap()

  await button('Maps & Directions').tap()
  await expect(page.getByText('0.19 Miles')).toBeVisible()
  await button('Show as a grid').tap()
  await expect(button('Push Notifications')).toBeVisible()

  // the PIN comes first, and the way back leads past it
  await button('Scan and Pay').tap()
  await expect(heading('Switcha & Co')).toBeHidden()
  await button('Back').tap()
  await expect(heading('Switcha & Co')).toBeVisible()
  await expect(heart).toHaveAttribute('aria-pressed', 'true')
  // A PIN page left behind in the history would turn up here instead of the list.
  await button('Back').tap()
  await expect(heading('Restaurants')).toBeVisible()
})
