/*
 * Walks through channels as a visitor and as members. The visitor goes from one company's picture
 * to another company's videos and has to come back to the same picture. In the second test two
 * members work in separate browser contexts on shared voter records: one files them, the other
 * corrects an answer, and the first then sees whose hand was last. The position is posted before
 * each form is filled, because the form stores whatever is current.
 */
import { expect, test, type Page } from '@playwright/test'
import { register } from './register'

const tools = (page: Page) => ({
  button: (name: string) => page.getByRole('button', { name, exact: true }),
  title: (name: string) => expect(page.getByRole('heading', { name, exact: true })).toBeVisible(),
})

test("a visitor follows a picture to another company's videos, and finds the way back", async ({ page }) => {
  const { button, title } = tools(page)
  await page.goto('/')
  await button('Look around first').tap()
  await button('Look and Listen').tap()
  await button('Stay the night').tap()
  // The region is looked up afresh at each use, so the same locator can tell after Back that the
  // second of the five pictures is open again.
  const picture = page.getByRole('region', { name: '2 of 5' })
  await picture.getByRole('link').tap()
  await title('Casuarina Inn Videos')
  const videos = page.locator('iframe')
  await expect(videos).toHaveCount(3)
  await expect(videos.first().contentFrame().getByText('YouTube')).toBeVisible()
  await expect(videos.last().contentFrame().getByText('Vimeo')).toBeVisible()

  await button('Back').tap()
  await expect(picture).toBeVisible()
  // a new screen takes no tap at first, and a second try would swipe the picture away
  await page.waitForTimeout(500)
  await picture.getByRole('button', { name: 'Close' }).tap()
  await title('Conch Corner Pictures')
  await expect(button('Picture 4')).toBeVisible()
  await button('Back').tap()
  await title('Look and Listen')
})

test('a member files two voters at their doors, and another one corrects an answer', async ({ page, browser }) => {
  async function openChannel(on: Page, name: string, number: string) {
    await register(on, { name, number })
    await on.getByRole('main').getByText('Government').tap()
    await on.getByText('Voter Information Ce').tap()
    await tools(on).button('Voter Information').tap()
  }
  const { button } = tools(page)
  // A context of its own keeps cookies and storage apart, so both members stay signed in side by
  // side.
  const other = await (await browser.newContext()).newPage()
  await Promise.all([
    openChannel(page, 'Nadia Cartwright', '5550141'),
    openChannel(other, 'Odette Strachan', '5550142'),
  ])
  await page.getByText('Door to door').tap()

  const tomorrow = new Date()
  tomorrow.setDate(tomorrow.getDate() + 1)
  // The 41st birthday falls tomorrow, so the age today is 40, which the request at the end must
  // carry. With tomorrow as [2030, 3, 10] this gives [1989, 3, 10]; getMonth counts from 0, hence
  // the 1 added. Subtracting the years alone would give 41.
  const birth = [tomorrow.getFullYear() - 41, tomorrow.getMonth() + 1, tomorrow.getDate()]
  const doors = [
    { first: 'Theo', last: 'Zonicle', number: '242-555-7001', latitude: 25.0611, longitude: -77.3502 },
    { first: 'Una', last: 'Adderley', number: '2425557002', latitude: 25.0634, longitude: -77.3478 },
  ]
  for (const { first, last, number, ...place } of doors) {
    await page.request.post('/sandbox/position', { data: { ...place, accuracy: 8 } })
    await button('New voter').tap()
    await page.getByLabel('First Name').fill(first)
    await page.getByLabel('Last Name').fill(last)
    await page.getByLabel('Mobile Number').fill(number)
    await page.getByRole('button', { name: 'Date of Birth' }).tap()
    // The parts stand in the order of the picker's columns: year, month, day. Options are padded,
    // so 3 is looked for as 03. dispatchEvent skips the checks that a tap makes, so an option need
    // not be scrolled into view first.
    for (const [column, part] of birth.entries())
      await page
        .locator('.van-picker-column')
        .nth(column)
        .getByText(String(part).padStart(2, '0'), { exact: true })
        .dispatchEvent('click')
    await button('DONE').tap()
    // Day first and without padding: [1989, 3, 10] is expected as 10/3/1989.
    await expect(page.getByText(birth.toReversed().join('/'))).toBeVisible()
    await page.getByText('Female').tap()
    await page.getByText('Same as my current position').tap()
    await button('OK').tap()
    await expect(page.getByText('A position is stored')).toBeVisible()
    await button('Save and continue').tap()
    await page.getByText('Yes', { exact: true }).tap()
    await page.getByText('Roads').tap()
    // The second click must not file the voter again: two entries of one name would fail the
    // checks on the list below, which accept a single match.
    await button('Submit').dblclick()
    await expect(page.getByText(`${first} ${last} is on file.`)).toBeVisible()
    await button('OK').tap()
    await expect(button('New voter')).toBeVisible()
  }
  await button('R to Z').tap()
  await expect(page.getByText('Zonicle')).toBeVisible()
  await expect(page.getByText('Adderley')).toBeHidden()
  await page.getByText('Mobile number', { exact: true }).tap()
  await page.getByPlaceholder('Search by mobile number').fill('7001')
  await expect(page.getByText('Zonicle')).toBeVisible()

  await other.getByText('Door to door').tap()
  await other.getByText('Zonicle').tap()
  await expect(other.getByText('Filled in by Nadia Cartwright')).toBeVisible()
  await tools(other).button('Next').tap()
  await tools(other).button('Edit').tap()
  await other.getByText('No', { exact: true }).tap()
  // Waiting begins before the tap, or the request could be over before anybody listens.
  const sent = other.waitForRequest((request) => request.method() === 'PUT')
  await tools(other).button('Submit').tap()
  const [{ Personal, Global }] = (await sent).postDataJSON().submitForm
  // One answer was changed, so the position, the number with its hyphens and the concerns have to
  // be sent just as they were filed.
  expect(Personal).toContainEqual({ name: 'GPS', label: 'House GPS Location', value: [25.0611, -77.3502] })
  expect(Personal).toContainEqual(expect.objectContaining({ name: 'date', age: 40 }))
  expect(Personal).toContainEqual(expect.objectContaining({ name: 'mobilenumber', value: '242-555-7001' }))
  expect(Global).toContainEqual(expect.objectContaining({ name: 'concerns', value: { Roads: true } }))
  await tools(other).button('OK').tap()

  await page.getByText('Zonicle').tap()
  await expect(page.getByText('Filled in by Odette Strachan')).toBeVisible()
})
