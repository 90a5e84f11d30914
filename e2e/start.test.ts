import { expect, test } from '@playwright/test'

test('a new device looks around, gets a push message and goes back', async ({ page }) => {
  await page.goto('/')
  await page.getByRole('button', { name: 'Look around first' }).tap()
  await expect(page.getByText('Restaurants')).toBeVisible()
  await expect(page.getByRole('button', { name: 'Back' })).toHaveCount(0)

  await page.request.post('/sandbox/push/SN?foreground=true')
  await expect(page.getByText('You received a notification. Do you want to see.. ?')).toBeVisible()
  await page.getByRole('button', { name: 'Cancel' }).tap()
  await expect(page.getByText('Restaurants')).toBeVisible()
})
