/*
 * Puts two categories on a personal home screen, makes that screen the first one, and reloads the
 * page to see whether both choices were kept. One category is then opened to show that its button
 * still leads to companies.
 */
import { expect, test } from '@playwright/test'
import { register } from './register'

test('a person makes a home screen of their own, and finds it again after a restart', async ({ page }) => {
  await register(page)
  // The entry is sought in the dialog, since the page behind it can have a button of the same
  // name.
  const menu = async (entry: string) => {
    await page.getByRole('button', { name: 'Menu' }).tap()
    await page.getByRole('dialog').getByRole('button', { name: entry, exact: true }).tap()
  }
  await menu('Settings')
  await page.getByRole('switch', { name: 'Start with My Home Screen' }).tap()
  await page.getByRole('button', { name: 'OK' }).tap()
  await menu('My Home Screen')
  await page.getByRole('main').getByRole('button', { name: 'My Home Screen' }).tap()
  await page.getByRole('checkbox', { name: 'Banks' }).tap()
  await page.getByRole('checkbox', { name: 'Charities' }).tap()
  // Waits until the choice has arrived on the screen, so that the reload does not come ahead of
  // it.
  await expect(page.getByRole('main').getByRole('button', { name: 'Charities' })).toBeVisible()

  await page.reload()
  await expect(page.getByRole('heading', { name: 'My Home Screen' })).toBeVisible()
  await expect(page.getByRole('main').getByRole('button', { name: 'Banks' })).toBeVisible()
  await page.getByRole('main').getByRole('button', { name: 'Charities' }).tap()
  await expect(page.getByText('Flamingo Relief Fund')).toBeVisible()
})
