/*
 * Plays one campaign and one survey from the menu to the closing words, all as one newly
 * registered person. The numbers on the coupon buttons are compared before and after the campaign,
 * and the balance is read from the sandbox state once both are finished. The steps build on each
 * other, so an extra answer or a changed order alters the final sums.
 */
import { expect, test } from '@playwright/test'
import { register } from './register'
import { rubAndTap } from './rub'

test('a campaign and a survey cost what they say, win coupons, and go on after a link', async ({ page }) => {
  const button = (name: string | RegExp) => page.getByRole('main').getByRole('button', { name })
  const title = (name: string) => expect(page.getByRole('heading', { name })).toBeVisible()
  const open = async (entry: string) => {
    await page.getByRole('button', { name: 'Menu' }).tap()
    await page.getByRole('dialog').getByRole('button', { name: entry }).tap()
  }
  const answer = async (text: string) => {
    await page.getByText(text).tap()
    await button('OK').tap()
  }
  // The button helper looks inside main, so the OK of a dialog needs a locator of its own.
  const toCoupon = () => page.getByRole('dialog').getByRole('button', { name: 'OK' }).tap()
  await register(page, { name: 'Hilda Sawyer', number: '5550108' })

  await open('My Coupons')
  await expect(button('Goat Pepper Grill 3')).toBeVisible()
  await open('My Campaigns')
  await button('Taste of the islands').tap()
  await page.getByLabel('PIN', { exact: true }).fill('1234')
  await button('Continue').tap()
  await button('Start Campaign').tap()
  await answer('Its smell')
  await toCoupon()
  await rubAndTap(page, 'Goat Pepper Grill')
  await title('Goat Pepper Grill')
  await page.getByRole('button', { name: 'Back' }).tap()

  // Back from the company's page leads straight to the next question, so nothing is pressed in
  // between, unlike after the two later coupons, which are left unrubbed.
  await answer('Tamarind')
  await toCoupon()
  await button('Save & Show Next Question').tap()
  await answer('Johnnycake')
  await toCoupon()
  await button('Save & Show Next Question').tap()
  await expect(page.getByText('Thank you for playing!')).toBeVisible()
  await open('My Coupons')
  // Three answers won a coupon each: the button said 3 at the start and says 6 now.
  await expect(button('Goat Pepper Grill 6')).toBeVisible()

  await open('My Polls / Surveys')
  for (const sender of ['Platform Polls/Surveys 2', 'Conch Corner 1', 'Island Light & Power 1'])
    await expect(button(sender)).toBeVisible()
  await button('Conch Corner').tap()
  await button('Your visit to Conch Corner').tap()
  await button('Start Survey').tap()
  await answer('Now and then')
  await answer('From friends')
  await answer('No, never')
  await button('Save & Show Next Question').tap()
  await expect(page.getByText('6 of 6')).toBeVisible()
  await answer('Yes')
  await expect(page.getByText('Thank you for your answers!')).toBeVisible()
  const { people } = (await (await page.request.get('/sandbox/state')).json()) as {
    people: { name: string; balance: number }[]
  }
  // toBe allows no tolerance, and a person who is missing from the state gives undefined, which
  // fails as well.
  expect(people.find(({ name }) => name === 'Hilda Sawyer')?.balance).toBe(234.25)
})
