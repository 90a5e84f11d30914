import { expect, test } from '@playwright/test'
import { register } from './register'

test('a person registers with the code that was sent, and is greeted by name', async ({ page }) => {
  await register(page, { name: 'Rosie Cartwright' })
  await page.getByRole('button', { name: 'Menu' }).tap()
  await expect(page.getByText('Rosie Cartwright')).toBeVisible()
})
