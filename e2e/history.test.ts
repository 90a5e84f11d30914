/*
 * Tests the way back when screens are opened by changing the address, not by tapping. Setting the
 * hash loads no new document, so the app keeps running and has to keep its own record of screens
 * and of what was typed in them. The tests cover a history longer than the browser keeps, an
 * unknown address, and several forms of one kind.
 */
import { expect, test, type Page } from '@playwright/test'
import { register } from './register'

const title = (page: Page, name: string) => expect(page.getByRole('heading', { name, exact: true })).toBeVisible()

/** Opens a screen as somebody does who types its address. */
const typeAddress = (page: Page, state: string, params: Record<string, string> = {}) =>
  page.evaluate(
    (address) =>
      new Promise((resolve) => {
        // The listener is added before the hash changes, and the promise waits for the event.
        // Setting the address that is already open fires no hashchange and would wait for good, so
        // consecutive calls need different addresses. The final then() drops the event, which is
        // of no use outside the page.
        addEventListener('hashchange', resolve, { once: true })
        location.hash = address
      }).then(() => {}),
    `/${state}?${new URLSearchParams(params).toString()}`,
  )

test('back leads on to screens that the browser has dropped from its history', async ({ page }) => {
  await register(page)
  await typeAddress(page, 'mytickets')
  await title(page, 'My Tickets')
  await typeAddress(page, 'myticketsdetails', { ID: 'k44', CustName: 'Stage' })
  await title(page, 'Stage Tickets')
  // A different ID each time makes every step a real change of address. Fifty of them push the
  // earlier screens out of the browser's history.
  for (let i = 1; i <= 50; i++) await typeAddress(page, 'textpublicchannel', { ID: String(i) })
  await typeAddress(page, 'custEVenttransactions', { ID: '1', custName: 'Play', CommCustIDV: 'k44' })
  // The fifty channel screens are no stops on the way back: Stage Tickets follows directly on Play
  // Tickets.
  for (const name of ['Play Tickets', 'Stage Tickets', 'My Tickets']) {
    await title(page, name)
    await page.getByRole('button', { name: 'Back' }).tap()
  }
})

test('an address that no screen has leads home', async ({ page }) => {
  await page.goto('/')
  await page.getByRole('button', { name: 'Look around first' }).tap()
  await page.getByRole('button', { name: 'Weather' }).tap()
  await title(page, 'Weather')
  await typeAddress(page, 'nosuchscreen')
  await expect(page.getByText('Restaurants')).toBeVisible()
  // One step back reaches the weather, so the unknown address does not catch the visitor again.
  await page.goBack()
  await title(page, 'Weather')
})

test('forms that were opened by typed addresses keep their own amounts', async ({ page }) => {
  await register(page, { name: 'Rhoda Thompson', number: '5550126' })
  await typeAddress(page, 'mainwallet')
  await page.getByRole('textbox', { name: 'PIN' }).fill('1234')
  await page.getByRole('button', { name: 'Continue' }).tap()
  await title(page, 'My Wallet')
  // Means the first text field of whichever form is open when it is used.
  const amount = page.getByRole('main').getByRole('textbox').first()
  const companies = ['k34', 'k35', 'k36']
  for (const company of companies) {
    await typeAddress(page, 'Donate', { name: company, commcustid: company, publicchannelid: `${company}donations` })
    await title(page, company)
    await amount.fill(company.slice(1))
  }
  // Backwards through the history, k36 must still hold 36, then k35 its 35 and k34 its 34. Forms
  // that shared one amount would all show the last.
  for (const company of companies.toReversed()) {
    await title(page, company)
    await expect(amount).toHaveValue(company.slice(1))
    await page.goBack()
  }
})
