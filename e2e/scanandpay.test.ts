/*
 * Takes scanned payments through the customer's side, from finding a company and creating a PIN to
 * the receipt, and then through a connection that breaks while paying. Both tests also guard the
 * confirmation against double taps: the first sends an early tap to the place where the button
 * will appear, the second counts the bookings that the server reports.
 */
import { expect, test } from '@playwright/test'
import { register } from './register'

test('a person finds a company, creates the wallet PIN and pays at its till, with cash back and a contribution', async ({
  page,
}) => {
  const press = (name: string) => page.getByRole('main').getByRole('button', { name, exact: true }).tap()
  await register(page, { name: 'Celia Ferguson', number: '5550103' })
  await page.getByRole('main').getByText('Restaurants').tap()
  await page.getByPlaceholder('Search Companies').fill('Conch')
  // Retries until the search has taken the other company off the list, so the next tap meets the
  // filtered result.
  await expect(page.getByRole('main').getByText('Switcha & Co')).toHaveCount(0)
  await page.getByRole('main').getByText('Conch Corner').tap()
  await press('Scan and Pay')

  await page.getByRole('textbox', { name: 'New PIN' }).fill('2580')
  await page.getByRole('textbox', { name: 'Repeat PIN' }).fill('2580')
  for (const place of [1, 2, 3]) {
    await page.getByRole('button', { name: `Question ${place}` }).tap()
    await page.getByRole('option').first().tap()
    await page.getByLabel(`Answer ${place}`).fill('Nassau')
  }
  await press('Create PIN')
  await page.getByRole('button', { name: 'OK' }).tap()
  await page.getByRole('textbox', { name: 'PIN' }).fill('2580')
  await press('Continue')

  await page.getByPlaceholder('Enter S&P Amount to Pay *').fill('100')
  await page.getByRole('radio', { name: '$20.00' }).tap()
  await expect(page.getByText('Total Amount : $103.00')).toBeVisible()
  // The 20.00 of cash back adds 20.59 to the 103.00, and the contribution below adds another 1.05,
  // which makes 124.64.
  await expect(page.getByText('Total KVT : $123.59')).toBeVisible()
  await page.getByText('Charity Contribution').tap()
  await expect(page.getByText('Total KVT : $124.64')).toBeVisible()
  await press('PAY NOW')
  const confirm = page.getByRole('dialog').getByText('PROCESS PAYMENT')
  // Measured on a first opening, so that after the second one a raw tap can hit the same spot at
  // once; `confirm.tap()` alone would wait until the button is ready.
  const { x, y } = (await confirm.boundingBox())!
  await page.getByRole('button', { name: 'Close' }).tap()
  // the second tap of a double tap confirms nothing
  await press('PAY NOW')
  await confirm.waitFor()
  await page.touchscreen.tap(x + 9, y + 9)
  // Works only if the raw tap confirmed nothing: otherwise the payment would already be on its
  // way.
  await confirm.tap()

  await expect(page.getByText('Transaction Successful')).toBeVisible()
  await expect(page.getByText('KVT $124.64')).toBeVisible()
  await expect(page.getByText(/^SP\w+$/)).toBeVisible()
  await press('DONE')
  await expect(page.getByText('Restaurants')).toBeVisible()
})

test('a double tap pays once; where the network goes meanwhile, people read that it may have gone through', async ({
  page,
  context,
}) => {
  await register(page, { name: 'Basil Knowles', number: '5550102' })
  await page.goto('/#/scanandpaypage?name=Lunch&commcustid=k1')
  await page.getByRole('textbox', { name: 'PIN' }).fill('1234')
  await page.getByRole('main').getByRole('button', { name: 'Continue' }).tap()
  await page.getByPlaceholder('Enter S&P Amount to Pay *').fill('1')

  let booked = 0
  await page.route(/createScannedPayment/, async (route) => {
    // `route.fetch` lets the request reach the server, so the payment is really booked; the page
    // then gets a broken connection instead of the answer. Hence the count is kept here and not
    // read from the screen.
    const { success } = (await (await route.fetch()).json()) as { success: boolean }
    if (success) booked++
    await context.setOffline(true)
    await route.abort()
  })
  await page.getByRole('button', { name: 'PAY NOW' }).tap()
  await page.getByRole('button', { name: 'PROCESS PAYMENT' }).dblclick()
  await expect(page.getByText('Your payment may have gone through')).toBeVisible()
  expect(booked).toBe(1)
})
