/*
 * Opens states of the app, presses back and checks which state `current` ends up in, and with
 * which params. The way back depends on two things that the tests set up: the places visited
 * through `go`, `goByName` or `followLink`, and the marks in `preferences` and `context` that tell
 * where a screen was entered from. Each test begins with `categories` as its first place, so that
 * is where a row of presses runs out. Navigation may still be under way when `pressBack` resolves,
 * which is why the name of the state is mostly polled.
 */
import { ref } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { companypage } from '../src/areas/companypage/companypage'
import { intoShop } from '../src/areas/ecommerce/road'
import { backToShop, shop } from '../src/areas/ecommerce/shop'
import { leaveTill } from '../src/areas/pointofsale/back'
import { followLink } from '../src/links/followlink'
import { scanner } from '../src/platform/scanner'
import { context } from '../src/shell/context'
import { pressBack } from '../src/shell/back'
import { backToPaid, goToCompanyPage } from '../src/shell/companypages'
import { openDialogs, openMessage, openPicker } from '../src/shell/dialogs'
import { current, go, goByName } from '../src/shell/go'
import { openMenu } from '../src/shell/menus'
import { preferences } from '../src/shell/preferences'
import { codeScanner } from '../src/shell/scanner'
import { answerDialogs, openScreen, openTown } from './town'

// The town is opened before STATUS is set and before the first `go`, since both belong to the
// visitor u1 of that town. The wallet test takes STATUS away again to stand at the PIN screen.
beforeEach(async () => {
  await openTown({ as: 'u1' })
  preferences.STATUS = '1'
  await go('categories')
})

/**
 * Shared by the rows that lead to `imagechannel`: the first mark comes back as its ID, here '9',
 * and the second as its Name.
 */
const fullView = {
  ImageChannelFullviewCommcustID: '9',
  ImageChannelFullviewComcustName: 'N',
  ImageChannelFullviewType: 'T',
}

// Rows without marks show where back leads by default, and the others which mark wins over it. In
// the rows with CurrentState 'products', for instance, the mark of the list of carts beats the
// shop's own products.
test.each<[string, object, string, object?, string?]>([
  // from, marks, to, with, searched for
  ['promotionalCouponCode', {}, 'mainwallet'],
  ['mainwallet', {}, 'categories'],
  [
    'mainwallet',
    { EnteringtoAppPageLinks: 'Clicked', Globallinks: 'Fav', AppPageGlobalCommcustID: '4' },
    'favouritecustomersdetails',
    { ID: '4' },
  ],
  [
    'mainwallet',
    { EnteringtoAppPageLinks: 'Clicked', Globallinks: 'unknown', IndivudualAllCoupon: 'commcust' },
    'categories',
  ],
  ['aroundnewcommcustdetails', {}, 'around'],
  ['otp', {}, 'categories'],
  [
    'myticketsdetails',
    { IndivudualTicket: 'Ticketnotification', IndivudualAllCoupon: 'commcust', IndivudualCommcustId: '3' },
    'customerdetails',
    { ID: '3' },
  ],
  [
    'myticketsdetails',
    { IndivudualTicket: 'Ticketnotification', IndivudualAllCoupon: 'advancecommcust', IndivudualCommcustId: '3' },
    'advancecustomerdetailsDashboard',
    { ID: '3' },
    'Conch',
  ],
  ['myticketsdetails', {}, 'mytickets'],
  [
    'cartitemslistpage',
    { CurrentState: 'products', EcommCartId: '5', EcommCartName: 'Hats' },
    'products',
    { ID: '5', name: 'Hats' },
  ],
  ['cartitemslistpage', { CurrentState: 'products', enterningfrommyshoppingcart: 'entered' }, 'myshoppingcart'],
  [
    'cartitemslistpage',
    { mCommDashboard: 'entered', EcommEnteredId: '6', EcommerceIndivudualCommcustId: '7' },
    'mcommercedashboard',
    { commcustid: '6' },
  ],
  // as after a reload of the page in a browser
  ['cartitemslistpage', { EcommerceIndivudualCommcustId: '7' }, 'mcommercedashboard', { commcustid: '7' }],
  [
    'favouritecustomersdetails',
    { ImagechannelsInnerOtherComcustId: 'entered', ...fullView },
    'imagechannel',
    { ID: '9', Name: 'N' },
  ],
  [
    'mysurveys',
    { FullCouponPage: 'entered', CouponCommcustId: '2', CouponCommcustName: 'C' },
    'custcoupons',
    { ID: '2', custName: 'C' },
  ],
  [
    'mysurveys',
    { FullCouponPage: 'entered', ImageChannelFullPage: 'entered', ...fullView },
    'imagechannel',
    { ID: '9' },
  ],
  [
    'mysurveys',
    { FullCouponPage: 'entered', ImageChannelFullPage: 'exit', IndivudualCommcustId: '8' },
    'customerdetails',
    { ID: '8' },
  ],
  ...['promotionalCouponCode', 'myshoppingcart', 'orderslistpage'].map((opened): [string, object, string, object] => [
    opened,
    { FullNotificationsPage: 'entered', PushNotifyCommcustId: '2' },
    'custnotifications',
    { ID: '2' },
  ]),
  // the company's page shows once, in whatever variant a till led back to
  [
    'advancecustomerdetails',
    { FullCouponPage: 'entered', ImageChannelFullPage: 'exit', IndivudualCommcustId: '8', CouponCommcustId: '2' },
    'custcoupons',
    { ID: '2' },
  ],
  ['aroundnewcommcustdetails', { AppPage: 'onClickGraphic', CouponCommcustId: '2' }, 'custgraphiccoupons', { ID: '2' }],
])('from %s with %o back leads to %s', async (from, marks, to, params = {}, searched?: string) => {
  // Rows without a fifth entry write undefined here, so the 'Conch' of one row can't decide the
  // way back in the next.
  context.vcommCustName = searched
  // All rows open their state with the ID '1', and no row expects that ID, so an expected ID can
  // come from the marks alone. The marks are set after the state has opened, so that nothing
  // written on the way in replaces them.
  await goByName(from, { ID: '1' })
  Object.assign(preferences, marks)
  await pressBack()
  await expect.poll(() => current.name).toBe(to)
  // Compares just the params that a row names; a row without any checks the state alone.
  expect(current.params).toMatchObject(params)
})

test('a way back is no way forward: the next press goes on from where the first one led', async () => {
  await go('advancedsearch')
  await go('around')
  await go('aroundnewcommcustdetails', { ID: '1' })
  await go('commcustevents', { ID: '1', EventName: 'E', publicId: '2' })
  // From the events this leads back to the page that lies beneath them. Were it counted as a new
  // place on top, the next press could return to `commcustevents`, and the two would lead to each
  // other in a circle.
  goToCompanyPage('1', 'aroundnewcommcustdetails')
  for (const state of ['aroundnewcommcustdetails', 'around', 'advancedsearch', 'categories']) {
    await expect.poll(() => current.name).toBe(state)
    // The last state is where the chain ends, so no press follows it.
    if (state !== 'categories') await pressBack()
  }
  // nor does it matter whether the place that it leads to was ever opened
  await go('aroundnewcommcustdetails', { ID: '1' })
  // `around` has not been opened since `categories` was reached, yet the page leads there. The
  // second press must then go on to `categories` and not return to the company's page.
  for (const state of ['around', 'categories']) {
    await pressBack()
    await expect.poll(() => current.name).toBe(state)
  }
})

// Both links belong to the company k34 while the page of k1 is open. Leaving the payment has to
// put a page of k34 on top and keep the one of k1 beneath it, which gives the order k34, k1,
// `around`, `categories`.
test.each([
  ['a donation', "Donate-({'id':'k34','channel':'k34donations','name':'Relief'})", () => backToPaid('k34')],
  ['a till', "scanandpaypos-({'id':'k34','channel':'k34pos'})", leaveTill],
])('from the company of %s that a link of another one has opened, back leads to that one', async (_, link, leave) => {
  await go('around')
  await go('aroundnewcommcustdetails', { ID: 'k1' })
  // Runs the company page's own code for k1 and leaves it again, as a real visit would. The same
  // happens for k34 and for k1 on the way back, so that anything the screen itself does to the way
  // back is part of the test.
  openScreen(companypage).close()
  await followLink('internal', link)
  leave()
  await expect.poll(() => current).toMatchObject({ name: 'aroundnewcommcustdetails', params: { ID: 'k34' } })
  openScreen(companypage).close()
  for (const place of ['aroundnewcommcustdetails k1', 'around ', 'categories ']) {
    await pressBack()
    // Name and ID are compared as one text, because the pages of k34 and k1 share their name.
    // States without an ID end in a blank.
    await expect.poll(() => `${current.name} ${String(current.params.ID ?? '')}`).toBe(place)
    if (current.params.ID) openScreen(companypage).close()
  }
})

test('from the wallet back leads to where one came from, and home from its PIN screen or where nothing lies behind', async () => {
  await go('around')
  await go('mainwallet')
  await pressBack()
  await expect.poll(() => current.name).toBe('around')

  // `around` still lies behind at this point, so a plain step back would lead there; from `wallet`
  // the press has to go home instead.
  preferences.STATUS = ''
  await go('wallet')
  await pressBack()
  await expect.poll(() => current.name).toBe('categories')

  await openTown({ as: 'u1' })
  preferences.STATUS = '1'
  // The new town has had no `go` yet, and `replace` puts the wallet in the place of the entry that
  // is there, so there is no earlier place to step back to.
  await go('mainwallet', {}, { replace: true })
  await pressBack()
  await expect.poll(() => current.name).toBe('categories')
})

test('the wallet counts once, also where a message leads there from itself', async () => {
  await go('around')
  await go('mainwallet')
  // Each round opens `wallet` and replaces it by `mainwallet`. Counted one by one, that would make
  // three wallets in a row above `around` after two rounds, and a single press has to pass them
  // all.
  for (const _ of [1, 2]) {
    await go('wallet')
    await go('mainwallet', {}, { replace: true })
  }
  await pressBack()
  await expect.poll(() => current.name).toBe('around')
})

test('the prize of a campaign may lead to a company that was visited before: the next question is one step away', async () => {
  await go('customerdetails', { ID: 'k34' })
  await go('allcampaigns')
  await go('campaigns', { campaignId: '1' })
  await followLink('internal', "Donate-({'id':'k34','channel':'k34donations','name':'Relief'})")
  expect(current.name).toBe('Donate')
  // The page of k34 was also the first place of this test. Stepping back to that visit would drop
  // the campaign that came after it, so the page has to open anew on top, with `campaigns` right
  // beneath.
  backToPaid('k34')
  await expect.poll(() => current).toMatchObject({ name: 'customerdetails', params: { ID: 'k34' } })
  await pressBack()
  await expect.poll(() => current.name).toBe('campaigns')
})

test.each(['custnotifications', 'custfullcoupon'] as const)(
  'a payment that a link of %s has opened leads back there, also where the PIN was given before',
  async (state) => {
    await goByName(state, { ID: 'k1' })
    await followLink('internal', "scanandpaypage-({'name':'Pay','id':'k3'})")
    expect(current.name).toBe('scanandpaypage')
    await pressBack()
    // `steps: -1` tells a step back by one place from opening the same state once more, which
    // would leave the payment in between.
    await expect.poll(() => current).toMatchObject({ name: state, steps: -1 })
  },
)

test('a shop that was opened from the list of all carts leads back there, though it was visited before', async () => {
  // Makes the options for entering the shop of company 1; `road` adds marks about where it was
  // entered from.
  const enter = (road = {}) => ({ preferences: intoShop('1', 'Hats', road) })
  await go('mcommercedashboard', { commcustid: '1' }, enter())
  await go('myshoppingcart')
  await go('newcartitemslistpage', { companyid: '1' }, enter({ enterningfrommyshoppingcart: 'entered' }))
  shop.ID = '1'
  // The dashboard was visited before the list of carts. Returning to that older visit would skip
  // the list, so `backToShop` has to show the dashboard above it, and the press that follows finds
  // `myshoppingcart`.
  await backToShop()
  await expect.poll(() => current.name).toBe('mcommercedashboard')
  await pressBack()
  await expect.poll(() => current.name).toBe('myshoppingcart')
})

test('a list is found by its company, also where its name was cut or is missing', async () => {
  await go('custcoupons', { ID: '2', custName: 'Conch Corner' })
  const link = { FullCouponPage: 'entered', CouponCommcustId: '2', CouponCommcustName: '' }
  // The marks agree with the visited list in the company '2' but not in its name. The press must
  // still find the visit itself, which shows in the step of -1 and in the name 'Conch Corner' that
  // the list was opened with.
  await go('textpublicchannel', { ID: '9', Name: 'N' }, { preferences: { ...link, IndivudualCommcustId: '' } })
  await pressBack()
  await expect
    .poll(() => current)
    .toMatchObject({ name: 'custcoupons', steps: -1, params: { custName: 'Conch Corner' } })
})

test('the code screen keeps its visitor while its countdown runs, and while back closes the menu over it', async () => {
  await go('otp')
  context.TimerOn = true
  await pressBack()
  context.TimerOn = false
  // `openMenu` holds the ref of the menu that is open, so its inner value tells whether the menu
  // still shows.
  openMenu.value = ref(true)
  await pressBack()
  // That nothing moves can't be polled for, as it holds from the start. The short wait gives a
  // wrong navigation the time to happen.
  await new Promise((resolve) => setTimeout(resolve, 10))
  expect([current.name, openMenu.value.value]).toEqual(['otp', false])
  // The menu is shared by the whole module, and left in place it would catch the first press of a
  // later test.
  openMenu.value = undefined
})

test('an open dialog is closed at home and outlined elsewhere', async () => {
  // Not awaited, since the message stays open until something closes it.
  void openMessage({ html: '' })
  await pressBack()
  expect(openDialogs).toHaveLength(0)
  await go('mysurveys')
  void openMessage({ html: '' })
  await pressBack()
  expect([openDialogs[0]?.outlined, current.name]).toEqual([true, 'mysurveys'])
})

test('back closes the scanner and nothing else, also where it is asked for again; "Scan and Pay" is left with it', async () => {
  // A scan ends here only through the abort of its signal, so a result proves that back has
  // cancelled it.
  vi.spyOn(scanner, 'scan').mockImplementation(
    ({ signal }) => new Promise((resolve) => signal!.addEventListener('abort', () => resolve(''))),
  )
  const text = vi.fn()
  await go('mysurveys')
  const { screen: read } = openScreen(codeScanner)
  // The second round shows that a closed scanner can be opened again. Each cancelled reading gives
  // undefined, so the calls grow from one to two, and a press that answered twice would break the
  // count.
  for (const times of [1, 2]) {
    void read().then(text)
    await pressBack()
    await expect.poll(() => text.mock.calls).toEqual(Array(times).fill([undefined]))
  }
  expect(current.name).toBe('mysurveys')
  // Here the scanner is the whole purpose of the state, so one press closes it and also steps back
  // to `mysurveys`.
  await go('scanandpay', { name: '' })
  const { screen: scan, close } = openScreen(codeScanner)
  void scan()
  await pressBack()
  await expect.poll(() => current.name).toBe('mysurveys')
  close()
})

test('a picker closes everywhere, and the dialog beneath it stays', async () => {
  await go('registration')
  void openMessage({ html: '' })
  const picked = openPicker({})
  await pressBack()
  // One press is spent on the picker alone: it resolves to undefined, and the message beneath is
  // neither closed nor outlined.
  expect([await picked, openDialogs.length, openDialogs[0]?.outlined]).toEqual([undefined, 1, false])
  expect([current.name, preferences.ChannelEmail]).toEqual(['registration', 'Clicking'])
})

test('a survey of a company is left only on purpose', async () => {
  await go('serveychannel', { ID: '7', channelid: '1', surveyId: '1' })
  Object.assign(preferences, {
    IndivudualAllCoupon: 'favcommcust',
    IndivudualCommcustId: '7',
  })
  // The first question is declined and the second accepted. `told` collects the texts, so after
  // one press it has one entry and the survey is still open; the second press leaves for the page
  // that the marks name.
  const told = answerDialogs(false, true)
  await pressBack()
  expect([told, current.name]).toEqual([['Do you want to leave this survey?'], 'serveychannel'])
  await pressBack()
  await expect.poll(() => current.name).toBe('favouritecustomersdetails')
})
