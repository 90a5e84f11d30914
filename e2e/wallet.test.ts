/*
 * Plays the wallet through as a person with a finger would: making and replacing a PIN, then
 * buying, sending and converting credits, then tapping impatiently. Each test first registers its
 * own person, then moves through the screens by button names and checks the messages and sums that
 * appear. The sums build on each other, so a step left out or moved changes the figures after it.
 * The tests use one sandbox town between them: the last one aborts its transfers, so they do not
 * touch the balance that the second one reads for the same person.
 */
import { expect, test } from '@playwright/test'
import { goOnTapping } from './impatient'
import { register } from './register'

test('a new user creates the PIN of the wallet, forgets it, and chooses another', async ({ page }) => {
  const questions = ['Who was your favourite teacher?', 'On which street did you grow up?', 'What was your first job?']
  // Names match as substrings, and a tap fails if two buttons fit, so the search stays inside the
  // main part of the page.
  const press = (name: string) => page.getByRole('main').getByRole('button', { name }).tap()
  const choose = async (pin: string) => {
    await page.getByRole('textbox', { name: 'New PIN' }).fill(pin)
    await page.getByRole('textbox', { name: 'Repeat PIN' }).fill(pin)
  }
  // The message has to be closed here, because the next step works on the screen beneath it.
  const told = async (text: string) => {
    await expect(page.getByText(text)).toBeVisible()
    await page.getByRole('button', { name: 'OK' }).tap()
  }

  await register(page)
  // Requests made through `page` carry the cookies of its browser, so the push goes to this app
  // alone and not to those of tests that run beside it.
  await page.request.post('/sandbox/push/MN')
  await expect(page.getByRole('heading', { name: 'Create Wallet PIN' })).toBeVisible()
  await choose('2580')
  for (const [place, question] of questions.entries()) {
    // a tap close to the one that chose the last question, and as soon, would count as a double tap
    await page.waitForTimeout(500)
    await page.getByRole('button', { name: `Question ${place + 1}` }).tap()
    await page.getByRole('option', { name: question }).tap()
    // The answer holds the index, "It is 0" to "It is 2", so an answer stored under the wrong
    // question would be refused further down.
    await page.getByLabel(`Answer ${place + 1}`).fill(`It is ${place}`)
  }
  await press('Create PIN')
  await told('Your wallet PIN is created successfully')

  // "PIN" would also fit "New PIN" and "Repeat PIN"; it works here because this screen has a
  // single PIN field.
  await page.getByRole('textbox', { name: 'PIN' }).fill('0852')
  await press('Continue')
  await told('Please enter the correct PIN')
  await press('Forgot your PIN?')
  // The questions come back one at a time in the order in which they were chosen. "Next" follows
  // the last answer too, and leads to the fields for the new PIN.
  for (const [place, question] of questions.entries()) {
    await expect(page.getByText(question)).toBeVisible()
    await page.getByLabel('Answer').fill(`It is ${place}`)
    await press('Next')
  }
  await choose('1379')
  await press('Change PIN')
  await told('Your Wallet PIN has been changed')
  await expect(page.getByRole('heading', { name: 'Enter Wallet PIN' })).toBeVisible()
})

test('somebody buys credits, sends some, and has Sand Dollar made of others, which pay a company', async ({ page }) => {
  const press = (name: string) => page.getByRole('main').getByRole('button', { name }).tap()
  const dialog = (name: string) => page.getByRole('dialog').getByRole('button', { name }).tap()
  const open = async (entry: string) => {
    await page.getByRole('button', { name: 'Menu' }).tap()
    await dialog(entry)
  }
  const amount = (typed: string) => page.getByPlaceholder('Amount').fill(typed)

  await register(page, { name: 'Ophelia Stubbs', number: '5550131' })
  await open('My Wallet')
  // The PIN is asked for once: the transfer further down opens without it, as the wallet has been
  // unlocked by then.
  await page.getByRole('textbox', { name: 'PIN' }).fill('1234')
  await page.keyboard.press('Enter')
  await press('Buy credits')
  await amount('35')
  await page.getByLabel('Card number').fill('4242424242424242')
  await page.getByLabel('Expires').fill('1290')
  await page.getByLabel('Security code').fill('123')
  await page.getByLabel('Name on the card').fill('Ophelia Stubbs')
  // Of the 35 paid, 33.68 arrives as credits and 1.32 is kept as the fee. The balance of 250 then
  // becomes 283.68.
  await expect(page.getByText('KVT $33.68')).toBeVisible()
  // an impatient finger does not tap the thanks away
  const { x, y } = (await page.getByRole('main').getByRole('button', { name: 'Buy credits' }).boundingBox())!
  await press('Buy credits')
  await goOnTapping(page, x + 9, y + 9)
  await expect(page.getByText('Thank you!')).toBeVisible()
  // After this pause a single tap on the same spot does close the thanks, which the earlier taps
  // could not.
  await page.waitForTimeout(1500)
  await page.touchscreen.tap(x + 9, y + 9)
  await expect(page.getByText('KVT $33.68')).toBeVisible()
  await expect(page.getByText('Available $283.68')).toBeVisible()

  await open('Transfer Credits')
  // the bar with the button lies at the lower edge, however short the form is
  const bar = page.locator('.pay-bar')
  // Asked repeatedly until the layout has settled; less than one pixel allows for fractions in the
  // measured edge.
  await expect
    .poll(async () => bar.evaluate((element) => innerHeight - element.getBoundingClientRect().bottom))
    .toBeLessThan(1)
  await page.getByLabel('Mobile number').fill('5550132')
  await press('Find')
  await expect(page.getByText('To Perry Dean')).toBeVisible()
  await amount('12.50')
  await press('Transfer')
  await dialog('My Wallet')
  // 283.68 less the 12.50 sent.
  await expect(page.getByText('KVT $271.18')).toBeVisible()

  await press('Sand Dollar accounts')
  await press('Create an account')
  await page.getByRole('button', { name: 'District' }).tap()
  await page.getByRole('option', { name: 'Exuma' }).tap()
  await page.getByRole('button', { name: 'How much it may hold' }).tap()
  await page.getByRole('option').first().tap()
  await press('Create')
  await press('Activate')
  await dialog('Add credits')
  await amount('40')
  // Listening starts before the tap, since the request could otherwise be gone before anybody
  // waits for it. The promise is awaited further down, where the body is checked.
  const converted = page.waitForRequest(/convertKVCToSDC/)
  await press('Convert')
  await expect(page.getByRole('dialog').getByText('$40.70')).toBeVisible()
  // a second tap on the same place, a second later, must not close a result that nobody could read yet
  const still = await page.addStyleTag({ content: '* { animation-play-state: paused !important }' })
  // Sets every running animation to a given moment. With the clock of the animations stopped, the
  // outcome does not depend on how fast the machine is.
  const later = (time: number) =>
    page.evaluate((ms) => {
      for (const animation of document.getAnimations()) animation.currentTime = ms
    }, time)
  await later(5000)
  // Measured while the button is there, because the second tap has to hit this place after the
  // button has gone.
  const proceed = (await page.getByRole('dialog').getByRole('button', { name: 'Proceed' }).boundingBox())!
  await dialog('Proceed')
  await expect(page.getByRole('heading', { name: 'Converted' })).toBeVisible()
  await page.waitForTimeout(500)
  // Puts the new result at one second of its animations, when the tap below must have no effect.
  // Had it closed the result, "My Wallet" could not be tapped afterwards.
  await later(1000)
  await page.touchscreen.tap(proceed.x + 9, proceed.y + 9)
  // Lets the animations run on, so that the buttons of the result become usable.
  await still.evaluate((style) => (style as Element).remove())
  expect((await converted).postDataJSON()).toMatchObject({ amtToExchg: 40, kwFees: '0.70' })
  await dialog('My Wallet')

  await press('Sand Dollar accounts')
  await press('Send Sand Dollar')
  await page.getByLabel('Account number').fill('SDM100001')
  await press('Find')
  await amount('14')
  // 14 and a fee of 0.16. Of the 40 converted, 25.84 is left.
  await expect(page.getByText('$14.16')).toBeVisible()
  await press('Send')
  await dialog('Sand Dollar Accounts')
  await press('Balance')
  await expect(page.getByText('$25.84')).toBeVisible()
  await press('My Wallet')
  // The conversion cost 40 and a fee of 0.70: 271.18 less 40.70 is 230.48.
  await expect(page.getByText('KVT $230.48')).toBeVisible()
  // The receiver has no screen open in this test, so his balance is read from the town itself: 25
  // includes the 12.50 sent above.
  const { people } = (await (await page.request.get('/sandbox/state')).json()) as { people: { balance: number }[] }
  expect(people).toContainEqual(expect.objectContaining({ name: 'Perry Dean', balance: 25 }))
})

test('held sideways, further taps on "Ok" do not send credits again', async ({ page }) => {
  const press = (name: string) => page.getByRole('main').getByRole('button', { name }).tap()
  await register(page, { name: 'Perry Dean', number: '5550132' })
  await page.getByRole('button', { name: 'Menu' }).tap()
  await page.getByRole('dialog').getByRole('button', { name: 'Transfer Credits' }).tap()
  await page.getByRole('textbox', { name: 'PIN' }).fill('1234')
  await page.keyboard.press('Enter')
  await page.getByLabel('Mobile number').fill('5550101')
  await press('Find')
  await page.getByPlaceholder('Amount').fill('1')
  await page.setViewportSize({ width: 844, height: 390 })
  let sent = 0
  // Counts each attempt and then lets it fail, so the app shows its "Ok" dialog and no credits
  // move.
  await page.route(/endUserTransanctions/, (route) => (sent++, route.abort()))
  const transfer = (await page.getByRole('main').getByRole('button', { name: 'Transfer' }).boundingBox())!
  await press('Transfer')
  const button = page.getByRole('dialog').getByRole('button', { name: 'Ok' })
  // A trial click does not press anything; it waits until the button stands still and can be hit,
  // so that the box measured next is the final one.
  await button.click({ trial: true })
  const ok = (await button.boundingBox())!
  // where the two overlap
  const [x, y] = [Math.max(ok.x, transfer.x) + 9, Math.max(ok.y, transfer.y) + 3]
  // One tap closes the dialog and the others land on "Transfer" beneath it. For these three
  // seconds they must not send anything.
  for (let tap = 0; tap < 5; tap++) {
    await page.touchscreen.tap(x, y)
    await page.waitForTimeout(600)
  }
  await expect(button).toBeHidden()
  expect(sent).toBe(1)
  // who means it can send them once more
  await page.waitForTimeout(1300)
  await page.touchscreen.tap(x, y)
  await expect.poll(() => sent).toBe(2)
})
