import { expect, test } from '@playwright/test'
import { register } from './register'

test('a person finds companies near and far, keeps favourites, and pays one that takes scan and pay', async ({
  page,
}) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const cards = page.getByRole('article')
  const search = page.getByPlaceholder('Search Companies')
  const menu = async (entry: string) => {
    await button('Menu').tap()
    await page.getByRole('dialog').getByRole('button', { name: entry, exact: true }).tap()
  }
  const favour = async (name: string) => {
    await search.fill(name)
    await expect(cards).toHaveText([new RegExp(name)])
    await button('Favourite').tap()
    await page.getByRole('dialog').getByRole('button', { name: 'Ok' }).tap()
  }
  const choose = async (radius: string) => {
    await page.getByText('Radius of Interest :').tap()
    await page.getByRole('option', { name: radius, exact: true }).tap()
  }
  await register(page, { name: 'Gloria Sands', number: '5550133' })

  await menu('All Entries')
  await favour('Reef Keepers')
  await favour('Conch Corner')

  await menu('My Favorites')
  await expect(cards).toHaveText([/Conch Corner1.01 Miles/, /Reef Keepers13.46 Miles/])
  await button('Map View').tap()
  const pins = page.locator('.leaflet-marker-icon')
  await expect(pins).toHaveCount(1)
  await choose('ALL')
  await expect(pins).toHaveCount(3)

  await menu('All Entries')
  await search.fill('reef')
  await expect(cards).toHaveText([/Outer Reef Trust0.72 Miles/, /Reef Keepers/])
  await choose('5.00 Miles')
  await expect(cards).toHaveText([/Outer Reef Trust/])

  await menu('Home')
  await page.getByRole('main').getByText('Pay and Give').tap()
  await page.getByRole('main').getByText('Scan and Pay', { exact: true }).tap()
  await page.getByRole('main').getByText('Switcha & Co').tap()
  await page.getByRole('textbox', { name: 'PIN' }).fill('1234')
  await page.getByRole('main').getByRole('button', { name: 'Continue' }).tap()
  await expect(page.getByText('Switcha & Co')).toBeVisible()
  await expect(page.getByPlaceholder('Enter S&P Amount to Pay *')).toBeVisible()
  await button('Back').tap()
  await expect(page.getByRole('main').getByText('Jitney Line 10')).toBeVisible()
})
