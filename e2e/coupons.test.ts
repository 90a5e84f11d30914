/*
 * Goes from coupons to the companies behind them and back, and lets a pushed advertisement
 * interrupt an open coupon. The way back is checked screen by screen, down to the very coupon that
 * was open when the push arrived.
 */
import { expect, test } from '@playwright/test'
import { takesTaps } from './impatient'
import { register } from './register'
import { rubAndTap } from './rub'

test('coupons lead to companies, and a pushed advertisement back to the coupon that was open', async ({ page }) => {
  const button = (name: string | RegExp) => page.getByRole('button', { name })
  const title = (name: string) => expect(page.getByRole('heading', { name })).toBeVisible()
  const open = async (entry: string) => {
    await button('Menu').tap()
    await page.getByRole('dialog').getByRole('button', { name: entry }).tap()
  }
  await register(page)

  await open('My Coupons')
  for (const sender of ['Platform Coupons 2', 'Conch Corner 3', 'Goat Pepper Grill 3'])
    await expect(button(sender)).toBeVisible()
  await button('Conch Corner').tap()
  await title('Conch Corner Coupons')
  // Started without await, since it polls the page until the link exists, and the link comes with
  // the tap below. Awaited here, it would wait for good.
  const underFinger = takesTaps(page, 'main section:not([inert]) [role=link]')
  await button('Stay the night').tap()
  // Right after opening, the link does not take a tap; 600 ms later it does. That keeps a double
  // tap from going through to the company.
  expect(await underFinger).toEqual([false, true])
  await button('Back').tap()
  await button('Free fritters').tap()
  const oldest = page.getByRole('img', { name: 'Stay the night' })
  await expect(page.getByRole('region', { name: '2 of 3' })).toBeVisible()
  await page.mouse.move(300, 400)
  await page.mouse.down()
  // A drag of 260 pixels to the left, in five moves, so that the page sees a swipe and not a
  // single jump. It leads from the second coupon to the oldest.
  await page.mouse.move(40, 400, { steps: 5 })
  await page.mouse.up()
  await oldest.tap()
  await title('Poinciana Hotel')
  await button('Back').tap()
  await title('Conch Corner Coupons')

  await button('Free fritters').tap()
  // The push arrives while the second of three coupons is open, which is the place the last Back
  // has to reach.
  await page.request.post('/sandbox/push/GC?scratch=yes&foreground=true')
  await expect(page.getByText('You received a new Advertisements. Do you want to use it .. ?')).toBeVisible()
  await button('OK').tap()
  await expect(page.getByRole('dialog')).toBeHidden()
  const card = page.getByRole('img', { name: 'Covered' })
  // the cover lies over it
  await card.tap({ force: true })
  await rubAndTap(page, 'Rushin Parade Company')
  await title('Platform Coupons')

  await button('Back').tap()
  await title('Rushin Parade Company Advertisements')
  await button('Back').tap()
  await expect(card).toBeVisible()
  await button('Back').tap()
  await expect(page.getByRole('region', { name: '2 of 3' }).getByRole('img', { name: 'Free fritters' })).toBeVisible()
  await open('My Advertisements')
  await expect(button('Rushin Parade Company 3')).toBeVisible()
})
