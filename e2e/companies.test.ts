/*
 * Searches for restaurants as an unregistered visitor, first by distance, then by typed text, on
 * the map, by name and by speech. The search text and the chosen order carry over from step to
 * step, so each expected list depends on what was set before it.
 */
import { expect, test } from '@playwright/test'

test('a visitor finds a restaurant by typing and speaking, on the map and by name', async ({ page }) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const cards = page.getByRole('article')
  const search = page.getByPlaceholder('Search Companies')
  // Speak is answered through a browser dialog here. Without this listener Playwright would
  // dismiss the dialog, and no word would reach the search.
  page.on('dialog', (dialog) => dialog.accept('bakery'))
  await page.goto('/')
  await button('Look around first').tap()
  await button('Restaurants').tap()
  // Name and distance are separate elements, so their texts join without a blank.
  await expect(cards.first()).toContainText('Switcha & Co0.19 Miles')

  // a company that has to be scrolled into view
  await cards.getByText('Conch Corner', { exact: true }).tap()
  await expect(page.getByRole('heading', { name: 'Conch Corner' })).toBeVisible()
  await button('Back').tap()

  await search.fill('con')
  // Three letters are one short of the minimum; the five of the next try are enough.
  await expect(page.getByText('Please enter a minimum of 4 characters')).toBeVisible()
  await search.fill('conch')
  // A list of one pattern also demands that there is exactly one card.
  await expect(cards).toHaveText([/Conch Corner/])
  await button('Favourite').tap()
  await expect(page.getByText('Please register to select as a favorite')).toBeVisible()
  await button('Cancel').tap()

  // back from a company the search is as it was left
  await cards.getByText('Conch Corner', { exact: true }).tap()
  await expect(page.getByRole('heading', { name: 'Conch Corner' })).toBeVisible()
  await button('Back').tap()
  await expect(search).toHaveValue('conch')
  await expect(cards).toHaveText([/Conch Corner/])

  await button('Map View').tap()
  await page.getByText('Radius of Interest :').tap()
  await page.getByRole('option', { name: 'ALL' }).tap()
  await button('Freeport').tap()
  await expect(page.getByText('Port Lucaya, Freeport, Grand Bahama, Bahamas')).toBeVisible()

  await button('A-Z: order by name').tap()
  await search.fill('')
  // With the search emptied and the order by name, the nearest company no longer comes first.
  await expect(cards.first()).toContainText('Conch Corner')
  await button('Speak').tap()
  await expect(cards).toHaveText([/Guava Duff Bakery/])
})
