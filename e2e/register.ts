import { expect, type Page } from '@playwright/test'

/** The code that was "sent" to a mobile number last. */
async function codeFor(page: Page, number: string) {
  const reply = await page.request.get('/sandbox/state')
  const { codes } = (await reply.json()) as { codes: { mobileNum: string; otp: string }[] }
  return codes.find(({ mobileNum }) => mobileNum.endsWith(number))!.otp
}

const newNumber = () => String(6_000_000 + Math.floor(Math.random() * 999_999))

/**
 * Starts the app on a new device and registers there, up to the home screen. The number of somebody who lives in the
 * town, such as Alma's "5550101", signs that person in.
 */
export async function register(page: Page, { name = 'Wanda Walker', number = newNumber() } = {}) {
  await page.goto('/')
  await page.getByRole('main').getByRole('button', { name: 'Register' }).tap()
  await page.getByRole('button', { name: 'Accept and continue' }).tap()
  await page.getByLabel('Name').fill(name)
  await page.getByRole('button', { name: /^Country/ }).tap()
  await page.getByPlaceholder('Search').fill('bahamas')
  await page.getByRole('option', { name: 'Bahamas' }).tap()
  await page.getByLabel('Mobile number').fill(number)
  await page.getByLabel('E-mail').fill(`walker${number}@example.com`)
  await page.getByRole('main').getByRole('button', { name: 'Register' }).tap()
  const code = page.getByLabel('Code')
  await code.waitFor()
  await code.fill(await codeFor(page, number))
  await page.getByRole('button', { name: 'Verify' }).tap()
  await expect(page.getByText('Restaurants')).toBeVisible()
}
