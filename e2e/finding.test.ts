/*
 * Lets one person arrange a home screen, search by distance, collect favourites and get as far as
 * the amount of a payment. The state is shared along the way: the saved categories outlive a
 * reload, favourites from two different lists meet in one, and a radius chosen in one list narrows
 * a search started elsewhere. Each part therefore needs the ones before it.
 */
import { expect, test } from '@playwright/test'
import { register } from './register'

test('a person makes a home screen of their own, finds companies near and far, keeps favourites, and pays one', async ({
  page,
}) => {
  const main = page.getByRole('main')
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const cards = page.getByRole('article')
  const search = page.getByPlaceholder('Search Companies')
  // The heading is awaited so that the next step does not act on the old screen. It mostly equals
  // the entry; where it differs, as for Home, it is passed in.
  const menu = async (entry: string, title = entry) => {
    await button('Menu').tap()
    await page.getByRole('dialog').getByRole('button', { name: entry, exact: true }).tap()
    await expect(page.getByRole('heading', { name: title, exact: true })).toBeVisible()
  }
  const favour = async (company: string) => {
    // Each card has a heart of the same name, so the card is picked by its company first.
    await cards.filter({ hasText: company }).getByRole('button', { name: 'Favourite', exact: true }).tap()
    await page.getByRole('dialog').getByRole('button', { name: 'Ok' }).tap()
  }
  const choose = async (radius: string) => {
    await page.getByText('Radius of Interest :').tap()
    await page.getByRole('option', { name: radius, exact: true }).tap()
  }
  await register(page, { name: 'Gloria Sands', number: '5550133' })

  await menu('Settings')
  await page.getByRole('switch', { name: 'Start with My Home Screen' }).tap()
  await button('OK').tap()
  await menu('My Home Screen')
  await main.getByRole('button', { name: 'My Home Screen' }).tap()
  await page.getByRole('checkbox', { name: 'Banks' }).tap()
  await page.getByRole('checkbox', { name: 'Charities' }).tap()
  // a ticked category leaves the others once it is saved
  await button('All other categories').tap()
  // Exactly one button means that the category has moved and is not listed in both places.
  await expect(main.getByRole('button', { name: 'Charities' })).toHaveCount(1)
  // The reload throws away what the page held in memory, so the start screen and both categories
  // must come from what was saved.
  await page.reload()
  await expect(page.getByRole('heading', { name: 'My Home Screen' })).toBeVisible()
  await expect(main.getByRole('button', { name: 'Banks' })).toBeVisible()
  await expect(main.getByRole('button', { name: 'Charities' })).toBeVisible()

  await page.getByPlaceholder('Search Categories / Companies').fill('reef')
  await button('Search').tap()
  // The order counts too: the nearer company, at 0.72 miles, comes before the one at 13.46.
  await expect(cards).toHaveText([/Outer Reef Trust0.72 Miles/, /Reef Keepers13.46 Miles/])
  await favour('Reef Keepers')

  await menu('All Entries')
  await search.fill('Conch Corner')
  await expect(cards).toHaveText([/Conch Corner/])
  await favour('Conch Corner')

  await menu('My Favorites')
  await expect(cards).toHaveText([/Conch Corner1.01 Miles/, /Reef Keepers13.46 Miles/])
  await button('Map View').tap()
  const pins = page.locator('.leaflet-marker-icon')
  await expect(pins).toHaveCount(1)
  await choose('ALL')
  // The wider radius raises the number of pins from one to three.
  await expect(pins).toHaveCount(3)

  await menu('All Entries')
  await choose('5.00 Miles')
  await menu('My Home Screen')
  await page.getByPlaceholder('Search Categories / Companies').fill('reef')
  await button('Search').tap()
  // The same search gave two companies before. With 5.00 miles set under All Entries, the one at
  // 13.46 miles drops out and the one at 0.72 stays.
  await expect(cards).toHaveText([/Outer Reef Trust/])

  await menu('Home', 'Kelvora')
  await main.getByText('Pay and Give').tap()
  await main.getByText('Scan and Pay', { exact: true }).tap()
  await main.getByText('Switcha & Co').tap()
  await page.getByRole('textbox', { name: 'PIN' }).fill('1234')
  await main.getByRole('button', { name: 'Continue' }).tap()
  await expect(page.getByText('Switcha & Co')).toBeVisible()
  await expect(page.getByPlaceholder('Enter S&P Amount to Pay *')).toBeVisible()
  // One Back from the amount is enough, so the PIN page is not a stop on the way.
  await button('Back').tap()
  await expect(main.getByText('Jitney Line 10')).toBeVisible()
})
