import { expect, test, type Locator } from '@playwright/test'

async function swipeLeft(over: Locator) {
  const { x, y, width, height } = (await over.boundingBox())!
  const devtools = await over.page().context().newCDPSession(over.page())
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', part?: number) =>
    devtools.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: part === undefined ? [] : [{ x: x + width * part, y: y + height / 2 }],
    })
  await touch('touchStart', 0.9)
  for (let part = 0.8; part > 0.1; part -= 0.1) await touch('touchMove', part)
  await touch('touchEnd')
}

test('a visitor uses home by touch: posters, a page behind an item, the round menu, and another country', async ({
  page,
}) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  await page.goto('/')
  await button('Look around first').tap()
  await expect(button('Weather')).toBeVisible()

  await expect(button('Shop the market')).not.toBeInViewport()
  await swipeLeft(button('Weekend deals').locator('xpath=ancestor::ul'))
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
  await expect(button('Weekend deals')).toHaveCount(0)
})
