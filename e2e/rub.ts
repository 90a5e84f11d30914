import { expect, type Page } from '@playwright/test'

/** Rubs the scratch card on show free, once nothing lies over it, and taps what appears. */
export async function rubAndTap(page: Page, name: string) {
  const card = page.getByRole('img', { name: 'Covered' })
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect.poll(async () => (await card.boundingBox())!.height).toBeGreaterThan(400)
  const { x, y, width, height } = (await card.boundingBox())!
  await page.mouse.move(x + 5, y + 5)
  await page.mouse.down()
  for (let down = 5; down < height; down += 30) {
    await page.mouse.move(x + 5, y + down)
    await page.mouse.move(x + width - 5, y + down, { steps: 3 })
  }
  await page.mouse.up()
  await page.getByRole('img', { name }).tap()
}
