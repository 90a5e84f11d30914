/*
 * Follows two purchases, a scanned payment and event tickets, into the lists where they have to
 * turn up: first the buyer's own history, then the company's transactions as its administrator
 * sees them. The history is counted before and after, so the test relies on the increase and not
 * on what the sandbox already holds. The amounts on the cards are then compared line by line.
 */
import { expect, test, type Page } from '@playwright/test'
import { register } from './register'
import { swipe } from './swipe'

const button = (page: Page, name: string | RegExp) => page.getByRole('main').getByRole('button', { name })
const back = (page: Page) => page.getByRole('button', { name: 'Back' }).tap()
const card = (page: Page, text: string) => page.getByRole('article').filter({ hasText: text }).first()
/** Lines of a card read label and value in one. */
const says = async (page: Page, text: string, lines: string[]) => {
  for (const line of lines) await expect(card(page, text)).toContainText(line)
}

test('what somebody pays is found by kind, day and company, and by the company’s administrator', async ({
  page,
  browser,
}) => {
  await register(page, { name: 'Alma Rolle', number: '5550101' })
  const openHistory = async () => {
    await page.getByRole('button', { name: 'Menu' }).tap()
    await page.getByRole('dialog').getByRole('button', { name: 'My Transactions' }).tap()
  }
  const countOf = async (kind: string) => {
    // The kind contains no digits, so the first number in the row is its count: "Event
    // Transactions 3" gives 3.
    const row = button(page, new RegExp(`^${kind} \\d`))
    return Number((await row.innerText()).match(/\d+/)![0])
  }
  const kinds = ['Scan and Pay Transactions', 'Event Transactions']
  await openHistory()
  const before = await Promise.all(kinds.map(countOf))

  await page.goto('/#/scanandpaypage?name=Lunch&commcustid=k1')
  await page.getByRole('textbox', { name: 'PIN' }).fill('1234')
  await button(page, 'Continue').tap()
  await page.getByPlaceholder('Enter S&P Amount to Pay *').fill('18.40')
  await page.getByRole('radio', { name: '$20.00' }).tap()
  await button(page, 'PAY NOW').tap()
  // the payment goes through, and its answer gets lost
  await page.route(/createScannedPayment/, async (route) => {
    await route.fetch()
    await route.abort()
  })
  await page.getByRole('button', { name: 'PROCESS PAYMENT' }).tap()
  await expect(page.getByText('Your payment may have gone through')).toBeVisible()

  await page.goto('/#/customerdetails?ID=k43')
  await button(page, 'Events').tap()
  for (const [name, count] of [
    ['Rush on Bay Street', '1'],
    ['Grandstand Seats', '4'],
  ] as const) {
    await card(page, name).getByRole('checkbox').tap()
    await card(page, name).getByRole('textbox').fill(count)
  }
  await button(page, 'Submit').tap()
  await button(page, 'Purchase').tap()
  await page.getByRole('dialog').getByRole('button', { name: 'Ok' }).tap()

  await openHistory()
  // The payment whose answer was lost counts like any other, and the five tickets, bought in one
  // go, add one transaction and not five.
  expect(await Promise.all(kinds.map(countOf))).toEqual(before.map((count) => count + 1))
  await button(page, /^All Transactions/).tap()
  const today = new Date().toLocaleDateString('en-US', { month: 'long', day: 'numeric', year: 'numeric' })
  await expect(page.getByRole('heading', { name: today })).toBeVisible()
  // The tickets were bought after the payment, so they come first: the list runs from the newest
  // down.
  await expect(page.getByRole('article').nth(0)).toContainText('Event Tickets')
  await expect(page.getByRole('article').nth(1)).toContainText('Conch Corner')
  // scrolling on shows nothing twice
  const list = page.getByRole('main')
  const length = () => list.evaluate(({ scrollHeight }) => scrollHeight)
  // A list that was appended to itself would be about twice as high, so a limit of 1.5 times
  // catches that and still tolerates small changes in height.
  const whole = await length()
  for (let touch = 0; touch < 4; touch++) await swipe(list, 'up')
  expect(await length()).toBeLessThan(whole * 1.5)
  await back(page)
  await button(page, /^Scan and Pay Transactions/).tap()
  await button(page, /^Conch Corner/).tap()
  // The lines add up together with the 20.00 of cash back: 18.40 + 0.96 + 20.00 + 0.55 + 0.04 =
  // 39.95.
  await says(page, 'Conch Corner', [
    'S&P Amount:$18.40',
    'Convenience Fee:$0.96',
    'CASH Back Convenience Fee:$0.55',
    'CASH Back VAT Fee:$0.04',
    'Total Amount:$39.95',
  ])

  // Has its own context, so that signing in as the administrator does not touch Alma's
  // registration.
  const office = await (await browser.newContext({ hasTouch: true, isMobile: true })).newPage()
  await register(office, { name: 'Esther Pinder', number: '5550105' })
  await office.goto('/#/customerdetails?ID=k43')
  await button(office, 'All Company Transactions').tap()
  await button(office, /^Event Transactions/).tap()
  await button(office, /^Alma Rolle/).tap()
  // The prices are for one ticket, the total for the numbers bought: 1 x 6.25 + 4 x 11.40 = 51.85,
  // and with 2.59 and 6.22 that makes 60.66.
  await says(office, 'Rush on Bay Street', [
    'Ticket Price:1)$6.25 2)$11.40',
    'Service Charge:$2.59',
    'VAT Tax:$6.22',
    'Total Amount:$60.66',
  ])
})
