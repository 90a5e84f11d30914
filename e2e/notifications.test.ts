/*
 * Opens a notification's screen, comes back, deletes the first notification and leaves the list.
 * It checks that deleting spares the other entry and that Back does not return to the screen
 * visited before.
 */
import { expect, test } from '@playwright/test'
import { register } from './register'

test('a notification leads to a screen and back, and can be deleted', async ({ page }) => {
  await register(page)
  const back = page.getByRole('button', { name: 'Back' })
  await page.getByRole('button', { name: 'Menu' }).tap()
  await page.getByRole('dialog').getByText('My Notifications').tap()
  await page.getByText('Welcome to Kelvora!').tap()
  await page.getByText('Is your profile up to date?').tap()
  await expect(page.getByText('Home location')).toBeVisible()

  await back.tap()
  // Each entry has such a button; the first belongs to the welcome, as the two checks below
  // confirm.
  await page.getByRole('button', { name: 'Delete this notification' }).first().tap()
  await page.getByRole('button', { name: 'OK' }).tap()
  await expect(page.getByText('Welcome to Kelvora!')).toHaveCount(0)
  await expect(page.getByText('Is your profile up to date?')).toBeVisible()

  // not once more through the screen that the notification opened
  await back.tap()
  await expect(page.getByText('Conch Corner')).toBeVisible()
})
