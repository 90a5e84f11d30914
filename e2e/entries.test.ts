/*
 * Checks two texts that a company's page shows in dialogs: the one for passing on to a friend, and
 * the notice before a survey. The reply for the notice is replaced by one with markup and
 * placeholders, so the result does not depend on stored texts.
 */
import { expect, test } from '@playwright/test'
import { register } from './register'

test("a user passes on a company's text without its markup, and is offered its survey", async ({ page }) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const alertMsg = '<p>The survey <b>$SURVEY-NAME</b> starts on $SURVEY-DATE .</p>'
  await page.route('**/alertType/scheduledSurveysWhenUnfav', (route) => route.fulfill({ json: { alertMsg } }))
  await register(page, { name: 'Alma Rolle', number: '5550101' })
  await page.getByRole('main').getByText('Restaurants').tap()
  await page.getByText('Conch Corner', { exact: true }).tap()

  await button('Tell a friend').tap()
  await expect(page.getByText('Welcome to Conch Corner.', { exact: true })).toBeVisible()
  await button('OK').tap()

  await button('Surveys').tap()
  // Tags shown as plain text would stand between the words and break this match. It also proves
  // that the name was put in; the date is left out of the expectation.
  await expect(page.getByText('The survey Dishes for the summer starts on')).toBeVisible()
  await button('OK').tap()
  await expect(page.getByRole('option', { name: 'Your visit to Conch Corner' })).toBeVisible()
  await button('Cancel').tap()
  // Counting to zero makes sure that no dialog is left beneath the cancelled one.
  await expect(page.getByRole('dialog')).toHaveCount(0)
})
