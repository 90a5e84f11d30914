/*
 * Plays both sides of a payment at the counter: a customer pays on one page, then a member of
 * staff finds that payment on a second phone and processes and refunds it, or cancels it.
 * `customerPays` reads the customer's balance from the sandbox before the payment and hands back a
 * function that reads it again, so what the staff do is measured by its effect on the customer.
 * The two phones meet only through the server, so the payment has to be finished before `staffAt`
 * opens the second one.
 */
import { expect, test, type Browser, type Page } from '@playwright/test'
import { register } from './register'
import { swipe } from './swipe'

/**
 * Without `exact` a name also matches as part of a longer one, so "Point of Sale" would fit
 * "Premium Point of Sale" too.
 */
const press = (page: Page, name: string) => page.getByRole('main').getByRole('button', { name, exact: true }).tap()
const answer = (page: Page, name: string) => page.getByRole('dialog').getByRole('button', { name, exact: true }).tap()
const back = (page: Page) => page.getByRole('button', { name: 'Back', exact: true }).tap()

/** A customer who pays at the counter; tells how many credits that has cost by now. */
async function customerPays(page: Page, who: { name: string; number: string }, form: string, amounts: () => unknown) {
  const credits = async () => {
    const reply = await page.request.get('/sandbox/state')
    const { people } = (await reply.json()) as { people: { name: string; balance: number }[] }
    // The balance is looked up by name, not by number, so `who.name` has to be in the sandbox
    // state; without a match this throws.
    return people.find(({ name }) => name === who.name)!.balance
  }
  await register(page, who)
  const before = await credits()
  await page.goto(`/#/scanandpaypage?name=Lunch&${form}`)
  await page.getByRole('textbox', { name: 'PIN' }).fill('1234')
  await press(page, 'Continue')
  // Runs between the PIN and PAY NOW, when the form for the amounts is open; it is awaited so that
  // its checks of the total finish before the payment starts.
  await amounts()
  await press(page, 'PAY NOW')
  await page.getByRole('button', { name: 'PROCESS PAYMENT' }).tap()
  await expect(page.getByText('Transaction Successful')).toBeVisible()
  // A function rather than a number, because the cost changes later: it gives 25.50 after Iris has
  // paid and 0 once her payment is cancelled.
  return async () => before - (await credits())
}

/** The phone of somebody of the staff, on the page of the company. */
async function staffAt(browser: Browser, company: string, who: { name: string; number: string }) {
  // A context of its own keeps this registration apart from the customer's, who stays signed in on
  // the other page.
  const page = await (await browser.newContext()).newPage()
  await register(page, who)
  await page.goto(`/#/customerdetails?ID=${company}`)
  return page
}

test('a manager processes and refunds what a customer has just paid, and finds it in her report', async ({
  page: customer,
  browser,
}) => {
  const spent = await customerPays(
    customer,
    { name: 'Humphrey Storr', number: '5550121' },
    'commcustid=k1',
    async () => {
      await customer.getByRole('radio', { name: '$20.00' }).tap()
      await customer.getByPlaceholder('Enter S&P Amount to Pay *').fill('40')
      await expect(customer.getByText('Total KVT : $62.09')).toBeVisible()
    },
  )
  const page = await staffAt(browser, 'k1', { name: 'Janelle Cox', number: '5550123' })
  // A locator is looked up anew at each use, so this one still finds the payment after the list
  // was left and opened again.
  const payment = page.getByRole('button', { name: /Humphrey Storr/ })
  await press(page, 'Point of Sale')
  await page.getByText('Transaction Details').tap()
  await payment.tap()
  await page.getByText('Terrace').tap()
  await page.getByText('Take away').tap()
  await press(page, 'PROCESS')
  await answer(page, 'OK')
  await answer(page, 'Transactions')
  await payment.tap()
  await expect(page.getByText('Terrace , Take away')).toBeVisible()
  await press(page, 'REFUND')
  await page.getByPlaceholder('Enter Amount*').fill('11.50')
  await page.getByRole('checkbox', { name: 'CASH Back Refund' }).tap()
  await press(page, 'REFUND')
  await answer(page, 'PROCEED')
  await answer(page, 'Transactions')
  await payment.tap()
  // The refund takes back 11.50 of the 40 and the 20 of cash back, with 0.59 on top: 32.09 of the
  // 62.09 paid, which leaves 30.00.
  await expect(page.getByText('Balance Amount : $30.00')).toBeVisible()
  expect(await spent()).toBeCloseTo(30)

  await back(page)
  await back(page)
  await page.getByText('Batch Reports').tap()
  // a date counts although its wheel still rolls
  const start = page.getByRole('button', { name: /^START DATE/ })
  const years = page.locator('.van-picker-column').first()
  await start.tap()
  // waits until the dialog takes touches
  await years.tap({ trial: true })
  // `swipe` measures the column once and sends raw touches there without waiting for anything, so
  // the column must be ready by now.
  await swipe(years, 'down', true)
  await page.getByRole('button', { name: 'DONE' }).tap()
  // Comes before the check of the year, which a button that shows no date yet would pass as well.
  await expect(start).toContainText(/-20\d\d/)
  await expect(start).not.toContainText(String(new Date().getFullYear()))
  await press(page, 'CLEAR')
  await page.getByRole('button', { name: /^Select Member/ }).tap()
  await page.getByRole('option', { name: 'Janelle Cox' }).tap()
  await press(page, 'SUBMIT')
  await expect(page.getByText('CashBack Refunds : $20.00')).toBeVisible()
  await expect(page.getByText('$62.09 - $32.09 = $30.00')).toBeVisible()
})

test('an employee signs in on the phone of the till, cancels a payment and signs out', async ({
  page: customer,
  browser,
}) => {
  const who = { name: 'Iris Kemp', number: '5550122' }
  const spent = await customerPays(customer, who, 'commcustid=k3&TypeofPOS=premium', async () => {
    await customer.getByPlaceholder('Enter S&P Amount to Pay *').fill('25')
    await expect(customer.getByText('Total KVT : $25.50')).toBeVisible()
  })
  // Checked before the cancelling, so that the 0 further down proves money that came back, not a
  // payment that never happened.
  expect(await spent()).toBeCloseTo(25.5)
  const page = await staffAt(browser, 'k3', { name: 'Kirk Miller', number: '5550124' })
  const payment = page.getByRole('button', { name: /Iris Kemp/ })
  await press(page, 'Premium Point of Sale')
  await page.getByLabel('User ID').fill('opal')
  await page.getByRole('textbox', { name: 'Password' }).fill('Cake4you!')
  await press(page, 'Login')
  await page.getByText('Transaction Details').tap()
  await payment.tap()
  await press(page, 'CANCEL')
  await answer(page, 'Cancel payment')
  await answer(page, 'Transactions')
  await expect(payment).toContainText('TRANSACTION CANCELLED')
  expect(await spent()).toBeCloseTo(0)

  await back(page)
  await page.getByText('LogOut').tap()
  await answer(page, 'OK')
  await expect(page.getByRole('heading', { name: 'Johnnycake House' })).toBeVisible()
  // Going forward must end at the login form, so the history gives no way back into the till after
  // signing out.
  await page.goForward()
  await expect(page.getByLabel('User ID')).toBeVisible()
})
