/*
 * Uses the home screen by touch without registering: the row of posters, a page behind an item,
 * the round menu and the choice of a country. The posters seen at the start serve again at the end
 * to show that the country has changed.
 */
import { expect, test } from '@playwright/test'
import { swipe } from './swipe'

test('a visitor uses home by touch: posters, a page behind an item, the round menu, and another country', async ({
  page,
}) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  await page.goto('/')
  await button('Look around first').tap()
  await expect(button('Weather')).toBeVisible()

  await expect(button('Shop the market')).not.toBeInViewport()
  // The swipe is made on the list around the poster, because the list is what scrolls.
  await swipe(button('Weekend deals').locator('xpath=ancestor::ul'), 'left')
  await expect(button('Shop the market')).toBeInViewport()

  await button('Pay and Give').tap()
  await expect(page.getByRole('heading', { name: 'Pay and Give' })).toBeVisible()
  await expect(button('Conch Corner')).toBeVisible()
  await button('Back').tap()

  await button('More').tap()
  await button('Favourites').tap()
  await expect(page.getByText('Please register to view the Page')).toBeVisible()
  await button('Cancel').tap()

  await button('Country: Bahamas').tap()
  await page.getByPlaceholder('Search country name').fill('german')
  await button('Germany').tap()
  await button('OK').tap()
  await expect(button('Country: Germany')).toBeVisible()
  await expect(button('New in town')).toBeVisible()
  // Counts to zero because a poster that was merely scrolled aside would still be in the page.
  await expect(button('Weekend deals')).toHaveCount(0)
})
