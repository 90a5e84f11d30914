/*
 * Covers what holds for the app as a whole rather than for one task: looking around unregistered,
 * push messages, steps back, focus, scroll position, a missing network, markup from the server and
 * screens that fail. The tests are independent of each other; where one needs a slow, altered or
 * broken reply it sets a route on its own page, and messages or steps back from the device are
 * sent through the sandbox's addresses.
 */
import { expect, test } from '@playwright/test'
import { takesTaps } from './impatient'
import { register } from './register'

test('a new device looks around, gets a push message and goes back', async ({ page }) => {
  await page.goto('/')
  await page.getByRole('button', { name: 'Look around first' }).tap()
  await expect(page.getByText('Restaurants')).toBeVisible()
  await expect(page.getByRole('button', { name: 'Back' })).toHaveCount(0)

  await page.request.post('/sandbox/push/SN?foreground=true')
  await expect(page.getByText('You received a notification. Do you want to see.. ?')).toBeVisible()
  await page.getByRole('button', { name: 'Cancel' }).tap()
  await expect(page.getByText('Restaurants')).toBeVisible()
})

test('after the app was loaded again a browser steps back to what was there before', async ({ page }) => {
  await register(page)
  await page.getByRole('button', { name: 'Weather' }).tap()
  await expect(page.getByText('Humidity')).toBeVisible()
  await page.getByRole('button', { name: 'Menu' }).tap()
  await page.getByRole('dialog').getByRole('button', { name: 'Home', exact: true }).tap()
  await expect(page.getByText('Restaurants')).toBeVisible()
  // Loading again drops what the page held in memory, so the step back to the weather has to work
  // from what outlives it, such as the browser's history.
  await page.reload()
  await expect(page.getByText('Restaurants')).toBeVisible()
  await page.goBack()
  await expect(page.getByText('Humidity')).toBeVisible()
})

test('what a tap opened takes no second tap at once', async ({ page }) => {
  await page.goto('/')
  // Called before the tap and awaited after it, so that the watching is already under way when the
  // new screen opens.
  const underFinger = takesTaps(page, 'main .content button')
  await page.getByRole('button', { name: 'Look around first' }).tap()
  expect(await underFinger).toEqual([false, true])
})

test('back answers a question like its last button, and the next question still comes', async ({ page }) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const question = page.getByText('Please register to view the Page')
  await page.goto('/')
  await button('Look around first').tap()
  await button('More').tap()
  await button('Favourites').tap()
  await expect(question).toBeVisible()
  // This back comes through the sandbox and closes the question, as its last button would.
  await page.request.post('/sandbox/back')
  await expect(question).toBeHidden()

  await button('More').tap()
  await button('Favourites').tap()
  await expect(question).toBeVisible()
  // The browser's own step back, unlike the one through the sandbox, is expected to leave the
  // question standing, so that "Cancel" can still answer it.
  await page.goBack()
  await expect(question).toBeVisible()
  await button('Cancel').tap()
  await expect(question).toBeHidden()
})

test('a tap without a network says why nothing opens', async ({ page, context }) => {
  await page.goto('/')
  // The start screen has to be loaded before the network goes, or there would be nothing to tap.
  await page.getByRole('button', { name: 'Look around first' }).waitFor()
  await context.setOffline(true)
  // Listens before the tap, since a native dialog holds up the page until it is answered; awaiting
  // it first would wait for a dialog that no tap has caused yet.
  const said = page.waitForEvent('dialog').then(async (dialog) => {
    await dialog.accept()
    return dialog.message()
  })
  await page.getByRole('button', { name: 'Look around first' }).tap()
  expect(await said).toContain('check your connection')
})

test('what opens over a screen is read from its start, and then the reading goes on where it was', async ({ page }) => {
  await page.goto('/')
  const opener = page.getByRole('button', { name: 'Menu' })
  await opener.tap()
  await expect(page.getByRole('dialog', { name: 'Menu' })).toBeFocused()
  await page.getByRole('button', { name: 'Country: Bahamas' }).tap()
  await expect(page.getByRole('dialog', { name: 'List of Countries' })).toBeFocused()
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).tap()
  // The focus returns to the button that began it all, although the dialog closed last was opened
  // from within the menu.
  await expect(opener).toBeFocused()
})

test('a text of the server stays in its place, and its links never take that of the app', async ({ page, baseURL }) => {
  // Brings several kinds of link: inside a drawing, on an image map, stretched over the whole
  // screen, to the app's own address, and with a scheme but no host.
  const alertMsg = `<b>Terms</b>
    <svg width="300" height="40"><a xlink:href="/nowhere"><text y="20">drawn</text></a></svg>
    <img usemap="#m" width="300" height="40"><map name="m"><area href="/nowhere" coords="0,0,300,40"></map>
    <a href="/nowhere" style="position:fixed;inset:0;z-index:9999">cover</a>
    <a href="${baseURL}/#/mainwallet">your prize</a> <a href="http:#/mainwallet">here</a>`
  await page.route(/TermsAndCond/, (route) => route.fulfill({ json: { alertMsg } }))
  await page.goto('/')
  await page.getByRole('button', { name: 'Register', exact: true }).first().tap()
  const text = page.locator('main', { hasText: 'Terms' }).locator('.server-html')
  await expect(text).toContainText('cover')
  // The words stay while the link targets go: "cover" is still to be read, but nothing with an
  // `href` is left.
  await expect(text.locator('svg, area, [href]')).toHaveCount(0)
  // Also proves that the stretched link covers nothing, because Playwright taps a button only if
  // the button itself would receive the touch.
  await page.getByRole('button', { name: 'Accept and continue' }).tap()
  await expect(page.getByRole('heading', { name: 'Registration' })).toBeVisible()
})

test('a step back finds a screen where it was left, also when its content comes late', async ({ page }) => {
  const top = () => page.getByRole('main').evaluate((main) => Math.round(main.scrollTop))
  await page.setViewportSize({ width: 360, height: 480 })
  await page.goto('/')
  await page.getByRole('button', { name: 'Look around first' }).tap()
  await page.getByRole('button', { name: 'Weather' }).tap()
  // The wheel acts on what lies under the mouse, so the pointer has to be over the main area
  // first.
  await page.getByRole('main').hover()
  // The comma turns the wheel and then reads the position, so each new try scrolls 100 further
  // until more than 250 is reached.
  await expect.poll(async () => (await page.mouse.wheel(0, 100), await top())).toBeGreaterThan(250)
  // NaN equals nothing, so the first comparison below fails and at least two readings are taken.
  let left = NaN
  // a screen goes on scrolling for a moment
  await expect.poll(async () => left === (left = await top()), { intervals: [300] }).toBe(true)
  await page.getByRole('button', { name: 'Coupons' }).tap()
  await expect(page.getByRole('heading', { name: 'My Coupons' })).toBeVisible()
  // Set after the first visit, so that only the return finds its content a second late, when the
  // place to scroll to does not exist yet.
  await page.route(/weather/, async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 1000))
    await route.continue()
  })
  await page.getByRole('button', { name: 'Back' }).tap()
  await expect.poll(top).toBe(left)
})

test.describe('an error costs one screen, not the app', () => {
  // The keys become test titles, the values the members of a Vue component written as source text.
  // In the third, the object passes for a vnode, so rendering succeeds, and the error comes when
  // an element is created whose name contains a space.
  const failures = {
    'while it is set up': 'setup() { if (fails()) throw new Error() }, render: () => "Sunny"',
    'while it is shown': 'render() { if (fails()) throw new Error(); return "Sunny" }',
    'on its way into the page':
      'render: () => (fails() ? { __v_isVNode: true, type: "no name", shapeFlag: 1, el: null } : "Sunny")',
    'when it changes':
      'data: () => ({ late: false }), mounted() { this.late = true }, render() { if (this.late && fails()) throw new Error(); return "Sunny" }',
  }
  for (const [when, screen] of Object.entries(failures))
    test(when, async ({ page }) => {
      // Stands in for the script of the weather screen. `tries` belongs to the module and so
      // outlives the component: the first visit fails, the second fails, and "Try again" is the
      // third call, which shows "Sunny".
      await page.route('**/assets/weatherreport-*.js', (route) =>
        route.fulfill({
          contentType: 'text/javascript',
          body: `let tries = 0; const fails = () => tries++ < 2; export default { ${screen} }`,
        }),
      )
      await register(page)
      const main = page.getByRole('main')
      const weather = page.getByRole('button', { name: 'Weather' })
      await weather.tap()
      await expect(main).toContainText('This screen could not be shown.')
      await page.getByRole('button', { name: 'Back' }).tap()
      await expect(page.getByText('Restaurants')).toBeVisible()

      await weather.tap()
      await main.getByRole('button', { name: 'Try again' }).tap()
      await expect(main).toHaveText('Sunny')
      await page.getByRole('button', { name: 'Menu' }).tap()
      await page.getByRole('dialog').getByRole('button', { name: 'Home', exact: true }).tap()
      await expect(page.getByText('Restaurants')).toBeVisible()
    })
})
