/*
 * Pays in four ways as one person and compares the drop in the balance with the sum of all four
 * totals, so a payment made twice or not at all shows up at the end. On the way it tries untidy
 * input and impatient taps. One of the tickets bought is then read by a second person in another
 * browser context, and a last test holds back the server's answers to look at fields that wait for
 * them.
 */
import { expect, test, type Page } from '@playwright/test'
import { register } from './register'

const press = (page: Page, name: string) => page.getByRole('main').getByRole('button', { name, exact: true }).tap()
const enterPin = async (page: Page) => {
  await page.getByRole('textbox', { name: 'PIN' }).fill('1234')
  await press(page, 'Continue')
}
/**
 * Reads the balance of the person registered in the first test. Called before the registration,
 * the lookup would find nobody and throw.
 */
const credits = async (page: Page) => {
  const reply = await page.request.get('/sandbox/state')
  const { people } = (await reply.json()) as { people: { name: string; balance: number }[] }
  return people.find(({ name }) => name === 'Franklin Bethel')!.balance
}

test('somebody pays a bill, gives, buys tickets and pays an outside biller; the ticket is read at the door', async ({
  page,
  browser,
}) => {
  const sent: Record<string, unknown>[] = []
  page.on('request', (request) => {
    // Collects the bodies of the two bill payments; the donation and the tickets do not go to this
    // address and are checked through the balance.
    if (request.url().endsWith('/billpayments')) sent.push(request.postDataJSON() as Record<string, unknown>)
  })
  const open = async (company: string, channel: string) => {
    await page.goto(`/#/customerdetails?ID=${company}`)
    await press(page, channel)
  }
  const result = page.getByRole('dialog')
  await register(page, { name: 'Franklin Bethel', number: '5550106' })
  const before = await credits(page)

  await open('k13', 'Pay a bill')
  await enterPin(page)
  // keyboards that complete a word leave a blank behind it
  await page.getByLabel('Account number', { exact: true }).fill('B100 ')
  // Typed without the blank that the first field has, and still accepted as the same number.
  await page.getByLabel('Account number again').fill('B100')
  await page.getByLabel('Account name').fill('Franklin Bethel')
  await page.getByLabel('Invoice number').fill('77')
  // pasted, and confirmed on the keypad, which pays nothing yet
  await page.getByPlaceholder('Payment Amount').fill(' 46 ')
  await page.getByPlaceholder('Payment Amount').press('Enter')
  await expect(page.getByText('Convenience Fee : $0.83')).toBeVisible()
  await expect(page.getByText('Total Amount : KVT $46.83')).toBeVisible()
  await press(page, 'Submit')
  const ok = result.getByRole('button', { name: 'Ok' })
  // The place of the button is noted now, because the taps in the next payment have to hit it
  // before its dialog is there.
  const { x, y } = (await ok.boundingBox())!
  await ok.tap()

  await open('k34', 'Donations')
  await page.getByPlaceholder('Enter Amount to Donate').fill('35.50')
  await page.getByPlaceholder('*REQUIRED').fill('For the children')
  await expect(page.getByText('Total Amount : KVT $36.57')).toBeVisible()
  await press(page, 'Submit')
  // an impatient finger, on the button that is to come and beside it, does not tap the result away
  for (let tap = 0; tap < 12; tap++) {
    await page.touchscreen.tap(x + 9, y + 24)
    await page.touchscreen.tap(4, y)
    await page.waitForTimeout(60)
  }
  // This tap would find no button if one of the 24 hasty ones had closed the result.
  await ok.tap()

  await open('k43', 'Events')
  // a tick's area that lies outside the list stays behind when that scrolls
  await expect(page.locator('html')).toHaveJSProperty('scrollHeight', page.viewportSize()!.height)
  for (const [name, count] of [
    ['Rush on Bay Street', '1'],
    ['Grandstand Seats', '2'],
  ] as const) {
    const card = page.getByRole('article').filter({ hasText: name })
    await card.getByRole('checkbox').tap()
    await card.getByRole('textbox').fill(count)
  }
  await press(page, 'Submit')
  const purchase = page.getByRole('button', { name: 'Purchase' })
  /** A second after its amount has appeared, however slow the machine is, a tap buys nothing. */
  const tapTooEarly = async () => {
    // The button rests by means of an animation. Pausing it and setting it to 1000 ms fixes the
    // moment of the tap, whatever time the machine has really taken.
    await purchase.evaluate((button) => {
      for (const rest of button.getAnimations()) {
        rest.pause()
        rest.currentTime = 1000
      }
    })
    const { x, y } = (await purchase.boundingBox())!
    // A raw touch at a point, since a locator's tap would first wait until the button can take it.
    await page.touchscreen.tap(x + 9, y + 9)
    await page.waitForTimeout(100)
    // Ends the rest at once, so that the real purchase below need not sit it out.
    await purchase.evaluate((button) => button.getAnimations().forEach((rest) => rest.finish()))
  }
  await tapTooEarly()
  await page.getByRole('article').filter({ hasText: 'Rush on Bay Street' }).getByRole('textbox').fill('3')
  await press(page, 'Update')
  // Tried again because the update brings a new amount, and the button has to rest anew.
  await tapTooEarly()
  await expect(page.getByText('Service Charge 5% $2.08')).toBeVisible()
  await expect(page.getByText('Total Price KVT $48.62')).toBeVisible()
  await press(page, 'Purchase')
  await result.getByRole('button', { name: 'Ok' }).tap()

  await open('k14', 'Pay a bill')
  // The blank in front stands for a pasted number and must not spoil the lookup.
  await page.getByPlaceholder('Enter Account number').fill(' 20250101')
  await press(page, 'Verify Account Number')
  await page.getByPlaceholder('Amount').fill('27.80')
  await page.getByRole('button', { name: 'Island' }).tap()
  await page.getByRole('option', { name: 'Exuma' }).tap()
  await press(page, 'Make Payment')
  // The total is named before anything is paid: 27.80 + 1.31 = 29.11.
  await expect(result.getByText('KVT $29.11 to Clearwater Works')).toBeVisible()
  await result.getByRole('button', { name: 'PROCEED' }).tap()
  await expect(result.getByText('BillPayment Processed')).toBeVisible()
  await result.getByRole('button', { name: 'Ok' }).tap()

  // The length of the list has to match too, so a bill sent twice would fail. The types differ
  // between the two forms: strings in the first, numbers in the second.
  expect(sent).toMatchObject([
    { kwFees: '0.83', paymentAmount: '46.83' },
    { kwFees: 1.31, paymentAmount: 29.11 },
  ])
  // 46.83 + 36.57 + 48.62 + 29.11 = 161.13. The difference of two balances can be off in the last
  // binary digits, so it is compared to within half a cent.
  expect(before - (await credits(page))).toBeCloseTo(161.13)

  // A separate context keeps the doorkeeper's registration apart from the buyer's; tap needs
  // hasTouch.
  const door = await (await browser.newContext({ hasTouch: true, isMobile: true })).newPage()
  await register(door, { name: 'Esther Pinder', number: '5550105' })
  await door.goto('/#/customerdetails?ID=k43')
  await press(door, 'Ticket Reader')
  await press(door, 'Scan QR Code')
  // The reader must be open before a code is held in front of it.
  await expect(door.getByRole('dialog')).toBeVisible()
  const reply = await door.request.get('/sandbox/state')
  const { tickets } = (await reply.json()) as { tickets: { name: string; printed: string }[] }
  await door.request.post('/sandbox/code', {
    data: { text: tickets.find(({ name }) => name.includes('Franklin'))!.printed },
  })
  await expect(door.getByText('Welcome! This ticket is valid.')).toBeVisible()
  await expect(door.getByText('Franklin Bethel')).toBeVisible()
  await expect(door.getByText('Rush on Bay Street')).toBeVisible()
})

test('whom a number or a code names stays as it was typed until the answer is there', async ({ page }) => {
  await register(page, { name: 'Gloria Sands', number: '5550133' })
  // A handler that does nothing leaves the request hanging, neither answered nor failed, so the
  // waiting state lasts as long as the check needs.
  await page.route(/billerAccounts.verify|merchantCode|searchOnbaordedUser/, () => {})
  await page.goto('/#/mainwallet')
  await enterPin(page)
  // The next address is opened once the PIN has been accepted and the wallet is there.
  await page.getByText('Your credits').waitFor()
  for (const [address, field, text, button] of [
    ['BillPaymentthirdpartyAccountverify?commcustid=k14', 'Account Number :', '20250101', 'Verify Account Number'],
    ['scanandpaypayment?ID=merchancode', 'MerchantCode', 'SPK2', 'Proceed'],
    ['sdtosd', 'Account number', 'SDM100001', 'Find'],
  ] as const) {
    await page.goto(`/#/${address}`)
    const typed = page.getByRole('textbox', { name: field })
    await typed.fill(text)
    await press(page, button)
    // With the field locked, the text cannot drift away from the number or code that was asked
    // about.
    await expect(typed).not.toBeEditable()
  }
})
