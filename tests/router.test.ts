/*
 * Follows links as menus, pages and notices do, and checks where they end: the screen with its
 * parameters, the preferences and context handed over, the way back, and what is said when a link
 * cannot be followed. Two tables carry much of it: `links` has one row for a link and feeds
 * several tests through its optional fields, and `roads` pairs a starting screen with a link.
 * `current`, `preferences`, `context`, `spinner` and `openDialogs` are shared by the whole app, so
 * a test opens a town before it reads them. Later tests use slow or failing calls to settle which
 * of two competing steps wins.
 */
import { describe, expect, test, vi } from 'vitest'
import { tokenFor } from '../sandbox/town/town'
import { KRDB } from '../src/DB_factories/database'
import { db_Allglobalsurveyfactory } from '../src/DB_factories/progress'
import { inAppBrowser } from '../src/platform/browser'
import { leaveTill } from '../src/areas/pointofsale/back'
import { openExternal } from '../src/links/external'
import { menuLinks, sideMenuLinks, type LinkHost } from '../src/links/hosts'
import { followLink } from '../src/links/followlink'
import { parseLink } from '../src/links/parse'
import { pressBack } from '../src/shell/back'
import { backToPaid, goToCompanyPage } from '../src/shell/companypages'
import { pageBehindShop } from '../src/areas/ecommerce/road'
import { context } from '../src/shell/context'
import { openDialogs } from '../src/shell/dialogs'
import { current, go, goByName } from '../src/shell/go'
import { preferences } from '../src/shell/preferences'
import { busyWhile, spinner } from '../src/shell/screen'
import { registerDeviceRecord, setToken } from '../src/shell/session'
import type { StateName } from '../src/shell/states'
import { answerDialogs, nassau, openTown } from './town'

/** Opens the town on the home screen, with the wallet open unless told otherwise. */
async function start(as?: string, STATUS = '1') {
  const sandbox = await openTown({ as })
  await go('categories')
  // Set before a link is followed, because links that lead to a payment read it: with '0' the
  // wallet opens first and asks for the PIN.
  preferences.STATUS = STATUS
  return sandbox
}

/**
 * Follows a link as an entry of the menu does. What the place with the link adds or lacks comes
 * from `menuLinks`; tests about other places call `followLink` themselves.
 */
const tapMenu = (link: string) => followLink('internal', link, menuLinks)

/**
 * One row serves up to four tests. The user test takes them all; `asks` puts a row into the
 * registration test and takes it out of the visitor test, while `pin` and `fails` add the tests of
 * the same name.
 */
interface Case {
  link: string
  opens: string
  /**
   * Compared in part, so a parameter that is not named here may be present without failing the
   * test.
   */
  params?: object
  /** What the next screen and the way back find */
  preferences?: Partial<typeof preferences>
  context?: Partial<typeof context>
  /** What a visitor is asked */
  asks?: string
  /** What opens for a visitor, where it is another state */
  visitor?: string
  /** The `type` with which the PIN screen comes first */
  pin?: string
  /** A call that fails, and the screen that opens all the same; if there is none, the user is told */
  fails?: [call: string, opens?: string]
}

const register = 'Please register to view the Page'
/**
 * The two preferences that many links to a company's content leave behind. For 'k1' they are
 * 'commcust' and 'k1'.
 */
const opened = (company: string) => ({ IndivudualAllCoupon: 'commcust', IndivudualCommcustId: company })

/**
 * Names such as 'Conch Corner' are not in the links: they are looked up by the company's id, which
 * is why a failing 'commCustId/k1' appears in `fails`. One kind of link can open different
 * screens: 's':'all' gives the list of surveys and 's':'k1survey' a single one, and a bill of k13
 * is paid at once while that of k14 first has its account verified. The flag of custnotifications
 * is accepted with or without quotes and arrives as text.
 */
const links: Case[] = [
  {
    link: "imagefull-({'c':'k1','i':'k1image2','t':'default','n':'1','l':'Photos','ch':'k1images'})",
    opens: 'imagefull',
    params: {
      comcustId: 'k1',
      CommcustName: 'Conch Corner',
      ID: 'k1image2',
      Type: 'default',
      Index: '1',
      LabelName: 'Photos',
      ChannelId: 'k1images',
    },
    preferences: { ImageChannelFullview: 'entered', IndivudualCommcustId: 'k1' },
    context: { IMAGECHANNEL: expect.arrayContaining([expect.objectContaining({ id: 'k1image2' })]) },
    fails: ['commCustId/k1', 'imagefull'],
  },
  {
    link: "imagechannel-({'c':'k1','t':'default','l':'Photos','ch':'k1images'})",
    opens: 'imagechannel',
    params: { ID: 'k1', Name: 'Conch Corner', Type: 'default', LabelName: 'Photos', ChannelIdv: 'k1images' },
    preferences: opened('k1'),
    fails: ['commCustId/k1', 'imagechannel'],
  },
  {
    link: "textpublicchannel-({'c':'k1','ch':'k1text','n':'About us','t':'Hello'})",
    opens: 'textpublicchannel',
    params: { ID: 'k1text', Name: 'About us', Text: 'Hello' },
    preferences: opened('k1'),
    context: { CouumcstName: 'Conch Corner' },
    fails: ['commCustId/k1', 'textpublicchannel'],
  },
  {
    link: "sevicechannel-({'c':'k1','ch':'7','l':'Videos'})",
    opens: 'sevicechannel',
    params: { ID: 'k1', Name: 'Conch Corner', Type: '', Labelname: 'Videos', ObjId: '7' },
    preferences: opened('k1'),
    fails: ['commCustId/k1', 'sevicechannel'],
  },
  {
    link: "commcustevents-({'c':'k34','ch':'9','n':'Gala','t':''})",
    opens: 'commcustevents',
    params: { ID: 'k34', EventName: 'Gala', publicId: '9', ticketCost: '' },
    preferences: { ...opened('k34'), Pagefrom: 'customerdetails' },
    asks: register,
  },
  {
    link: "commcustlist-({'id':'c2'})",
    opens: 'commericalcustomers',
    params: { ID: 'c2' },
    preferences: { FromDashboardCategory: 'Entered' },
    visitor: 'commericalcustomersList',
  },
  {
    link: "mcommercedashboard-({'c':'k6'})",
    opens: 'mcommercedashboard',
    params: { commcustid: 'k6', CommCutname: 'Guava Duff Bakery' },
    preferences: {
      IndivudualAllCoupon: '',
      EcommerceIndivudualCommcustId: 'k6',
      EcommerceIndivudualCommcustname: 'Guava Duff Bakery',
    },
    fails: ['commCustId/k6'],
  },
  {
    link: "scanandpaypos-({'c':'k4','ch':'5'})",
    opens: 'scanandpayposlist',
    params: { commcustid: 'k4', publicchannelid: '5' },
    preferences: { IndivudualAllCoupon: 'advancecommcust' },
    asks: register,
  },
  {
    link: "scanandpaypage-({'n':'Lunch','c':'k4'})",
    opens: 'scanandpaypage',
    params: { name: 'Lunch', commcustid: 'k4' },
    preferences: { ...opened('k4'), Pagefrom: 'customerdetails' },
    asks: register,
    pin: 'ScanandPay',
  },
  {
    link: "prescanandpaypage-({'n':'Lunch','c':'k3'})",
    opens: 'scanandpaypage',
    params: { name: 'Lunch', commcustid: 'k3', TypeofPOS: 'premium' },
    preferences: { IndivudualAllCoupon: 'advancecommcust' },
    asks: register,
    pin: 'ScanandPay',
  },
  {
    link: "Donate-({'c':'k34','ch':'k34donations','n':'Relief'})",
    opens: 'Donate',
    params: { name: 'Relief', commcustid: 'k34', publicchannelid: 'k34donations' },
    preferences: { IndivudualAllCoupon: 'commcust', Pagefrom: 'customerdetails' },
    asks: register,
    pin: 'Donate',
  },
  {
    link: "BillPayment-({'c':'k13','ch':'k13bills','n':'Power bill','t':'BillPayment'})",
    opens: 'BillPayment',
    params: { name: 'Power bill', commcustid: 'k13', publicchannelid: 'k13bills' },
    preferences: { Pagefrom: 'customerdetails' },
    asks: register,
    pin: 'BillPayment',
    fails: ['paymentChannel/BillPayment'],
  },
  {
    link: "BillPayment-({'c':'k14','ch':'k14billsElsewhere','n':'Water bill','t':'BillPayment'})",
    opens: 'BillPaymentthirdpartyAccountverify',
    params: { name: 'Water bill', commcustid: 'k14' },
    pin: 'BillPayment',
    asks: register,
  },
  {
    link: "custgraphiccoupons-({'c':'k1'})",
    opens: 'custgraphiccoupons',
    params: { ID: 'k1', custName: 'Conch Corner' },
    asks: register,
    fails: ['notifications/graphicCoupon'],
  },
  {
    link: "custcoupons-({'c':'k4'})",
    opens: 'custcoupons',
    params: { ID: 'k4', custName: 'Switcha & Co' },
    asks: register,
    fails: ['commCustId/k4', 'custcoupons'],
  },
  {
    link: "custnotifications-({'c':'k1','f': false})",
    opens: 'custnotifications',
    params: { ID: 'k1', custName: 'Conch Corner', IsFromPA: 'false' },
    asks: register,
    fails: ['notifications/pushNotifications'],
  },
  {
    link: "custnotifications-({'c':'all','f':'true'})",
    opens: 'custnotifications',
    params: { ID: 'all', custName: 'Platform Push Notifications' },
  },
  {
    link: "IndividualAllsurvey-({'c':'k1','s':'all'})",
    opens: 'IndividualAllsurvey',
    params: { CommcustId: 'k1', CommcustName: 'Conch Corner' },
    asks: register,
    fails: ['commCustId/k1', 'IndividualAllsurvey'],
  },
  {
    link: "IndividualAllsurvey-({'c':'k1','s':'k1survey'})",
    opens: 'globalsurvey',
    params: { CommcustId: 'k1', surveyId: 'k1survey' },
    context: { Allsurveydata: expect.objectContaining({ survey: expect.objectContaining({ id: 'k1survey' }) }) },
    asks: register,
    fails: ['surveys/k1survey', 'IndividualAllsurvey'],
  },
  { link: 'customerdetails({\'ID\':"k1-2"})', opens: 'customerdetails', params: { ID: 'k1-2' } },
  { link: 'mysurveys', opens: 'mysurveys', preferences: { IndivudualCommcustId: '' } },
  { link: 'favouritecustomers', opens: 'favouritecustomers', asks: register },
  { link: 'wallet', opens: 'wallet', asks: register },
  { link: 'advancedsearch', opens: 'advancedcustomersearch', visitor: 'advancedsearch' },
  {
    link: 'scanandpay',
    opens: 'scanandpay',
    params: { name: 'Scan and Pay' },
    asks: 'Please register to Scan & Pay',
    pin: 'ScanandPayglobal',
  },
]

/** The keys that a case names, as they are held now. */
const held = (keys: Case['preferences'] = {}) =>
  Object.fromEntries(Object.keys(keys).map((key) => [key, preferences[key as keyof typeof preferences]]))

// The rest parameter gathers what is handed over. Preferences are compared exactly, but just for
// the keys that the row names, since others may be left from opening the home screen.
test.each(links)('$link opens its screen for a user', async ({ link, opens, params = {}, ...handedOver }) => {
  await start('u1')
  await tapMenu(link)
  expect(current).toMatchObject({ name: opens, params })
  expect(held(handedOver.preferences)).toEqual(handedOver.preferences ?? {})
  expect(context).toMatchObject(handedOver.context ?? {})
})

test.each(links.filter(({ asks }) => asks))('$link asks a visitor to register', async (row) => {
  await start()
  // The answers are used in order: the first dialog is declined, the second accepted. One test
  // thus covers staying at home and going on to the registration.
  const told = answerDialogs(false, true)
  await tapMenu(row.link)
  expect([told, current.name]).toEqual([[row.asks], 'categories'])
  // A declined link must leave no preference behind, or later screens would act as if it had been
  // opened. The expected list has one undefined for each key the row names.
  expect(Object.values(held(row.preferences))).toEqual(Object.keys(row.preferences ?? {}).map(() => undefined))
  await tapMenu(row.link)
  await expect.poll(() => current.name).toBe('termsconditions')
})

// Rows that ask for registration are left out. `visitor` falls back to `opens`, so it is given
// just where a visitor lands elsewhere, as with 'advancedsearch'.
test.each(links.filter(({ asks }) => !asks))('$link opens for a visitor', async ({ link, opens, visitor = opens }) => {
  await start()
  await tapMenu(link)
  expect(current.name).toBe(visitor)
})

test.each(links.filter(({ pin }) => pin))('$link asks for the PIN first', async ({ link, opens, params, pin }) => {
  await start('u1', '0')
  await tapMenu(link)
  // The wallet keeps the wanted screen and its parameters in `asked`, so the target is not lost
  // while the PIN is entered.
  expect(current).toMatchObject({ name: 'wallet', params: { type: pin }, asked: { name: opens, params } })
})

test.each(links.filter(({ fails }) => fails))('$link makes do when a look-up fails', async ({ link, fails }) => {
  // Without a second item the link must not open: the home screen stays and exactly one message
  // appears. With one, that screen opens and nothing is said. The indicator has to be off in both
  // cases.
  const [match, state = 'categories'] = fails!
  const { faults } = await start('u1')
  const told = answerDialogs()
  faults.push({ match, fail: 500 })
  await tapMenu(link)
  expect([current.name, told.length, spinner.on]).toEqual([state, state === 'categories' ? 1 : 0, false])
})

// The first link uses the names x, y and z and still yields three values in order. The space
// before 7 is kept, single quotes are dropped, double quotes are not, and "Hot-dogs" is cut at its
// dash to '"Hot'. The second link has two values where this kind needs three, so it yields
// undefined. The ID of customerdetails is read by another rule, which keeps the dash in 'k1-2'.
test('values are known by their place; a dash, comma or colon ends them, and a missing one breaks the link', () => {
  expect(
    [
      `sevicechannel-({'x':'k1','y': '7',"z":"Hot-dogs"})`,
      `sevicechannel-({'x':'k1','y':'7'})`,
      `customerdetails({"ID":"k1-2"})`,
      'customerdetails()',
      'mytickets',
    ].map(parseLink),
  ).toEqual([
    { kind: 'sevicechannel-', values: ['k1', ' 7', '"Hot'] },
    undefined,
    { state: 'customerdetails', ID: 'k1-2' },
    undefined,
    { state: 'mytickets' },
  ])
})

// 'constructor' is there because plain objects inherit a property of that name, so a careless
// look-up in a table of screens would find something. The AppPagechannels and TabItems links lead
// nowhere from the menu, yet the next test shows them working without the menu's host.
test.each([
  'nosuchscreen',
  'constructor',
  '',
  "Donate-({'c':'k34'})",
  "AppPagechannels-({'t':'Donate'})",
  "TabItems-({'id':'7'})",
  "custnotifications-({'c':'k1','f':'maybe'})",
])('a link that leads nowhere ends quietly: %s', async (link) => {
  await start('u1')
  const told = answerDialogs()
  await tapMenu(link)
  expect([current.name, told, spinner.on]).toEqual(['categories', [], false])
})

test('a dashboard item leads to the page behind it, and names the companies of one channel type', async () => {
  await start('u1')
  await followLink('internal', "TabItems-({'id':'7'})")
  expect(current).toMatchObject({ name: 'tabitemslistpage', params: { tabid: '7' } })
  // The name for the list comes from the item that was tapped, not from the link.
  await followLink('internal', "AppPagechannels-({'t':'Donate'})", { item: { commCustName: 'Give' } })
  expect([current.name, context.Apppagechannelname]).toEqual(['appapgechannelslistpage', 'Give'])
  await followLink('internal', "scanandpaypage-({'n':'Lunch','c':'k4'})")
  // The same till link leaves 'commcust' when it is followed from the home screen. Here it starts
  // from the list of one channel type, so the value depends on the place as well as on the link.
  expect(preferences.IndivudualAllCoupon).toBe('advancecommcust')
})

// `marks` apply to whatever the host opens, `marksOf` to one kind of link, and `lacks` names kinds
// that do nothing from here.
test('the place that holds a link may change what it hands over, lack kinds, and show its own indicator', async () => {
  await start('u1')
  const busy = busyWhile()
  const host: LinkHost = {
    marks: { FullCouponPage: 'entered', ImageChannelFullPage: 'exit' },
    marksOf: { 'Donate-': { Pagefrom: 'Favdetails' } },
    lacks: ['custcoupons-'],
    busy,
  }
  await followLink('internal', "custcoupons-({'c':'all'})", host)
  // A lacking kind writes no marks either; they are handed over just when a screen opens.
  expect([current.name, preferences.FullCouponPage]).toEqual(['categories', undefined])
  // Not awaited yet, so that the indicators can be read while the look-up is under way. The host's
  // own one is on and the general spinner stays off.
  const followed = followLink('internal', "Donate-({'c':'k34','ch':'2','n':'Relief'})", host)
  expect([busy.on, spinner.on]).toEqual([true, false])
  await followed
  // The host's 'Favdetails' wins over the 'customerdetails' that a Donate link sets by itself.
  expect([busy.on, preferences.FullCouponPage, preferences.Pagefrom]).toEqual([false, 'entered', 'Favdetails'])
})

const toShop = "mcommercedashboard-({'c':'k28'})"
const toCounter = "scanandpaypos-({'c':'k4','ch':'5'})"
const toTill = "scanandpaypage-({'n':'Lunch','c':'k4'})"
const toDonation = "Donate-({'c':'k34','ch':'2','n':'Relief'})"
const toBill = "BillPayment-({'c':'k13','ch':'k13bills','n':'Power bill','t':''})"
const toEvents = "commcustevents-({'c':'k34','ch':'9','n':'Gala','t':''})"
const toCoupons = "custcoupons-({'c':'all'})"

/** The buttons with a company's name, by the screen that has them */
const companyButtons: Record<string, () => unknown> = {
  scanandpayposlist: leaveTill,
  // A function, so that the page behind the shop is worked out when the button is pressed, after
  // the link has been followed.
  mcommercedashboard: () => goToCompanyPage('k28', pageBehindShop()),
}

/**
 * Just `from` and `link` are required. Without `opens` the link must leave the screen as it is,
 * and then neither `back` nor `button` is looked at.
 */
interface Road {
  from: StateName
  link: string
  /** The screen that the link opens; absent if it opens none */
  opens?: StateName
  /** Where back leads, if not to the place with the link */
  back?: StateName
  /** Which page the company's button opens */
  button?: StateName
}
/**
 * Where the button leads depends on both ends of the road. From 'advancecustomerdetails' the
 * till's button goes to 'customerdetails', while the donation's goes to 'advancecustomerdetails'.
 * Back does not have to return to the start either: from the home screen the counter goes back to
 * 'advancecustomerdetails', and what was opened from a full coupon goes back to the list of
 * coupons.
 */
const roads: Road[] = [
  { from: 'categories', link: toTill, opens: 'scanandpaypage', button: 'customerdetails' },
  { from: 'categories', link: toCounter, opens: 'scanandpayposlist', back: 'advancecustomerdetails' },
  { from: 'categories', link: toShop, opens: 'mcommercedashboard', button: 'advancecustomerdetails' },
  { from: 'customerdetails', link: toTill, opens: 'scanandpaypage', button: 'customerdetails' },
  { from: 'favouritecustomersdetails', link: toTill, opens: 'scanandpaypage', button: 'favouritecustomersdetails' },
  { from: 'aroundnewcommcustdetails', link: toBill, opens: 'BillPayment', button: 'aroundnewcommcustdetails' },
  { from: 'advancecustomerdetails', link: toTill, opens: 'scanandpaypage', button: 'customerdetails' },
  { from: 'advancecustomerdetails', link: toDonation, opens: 'Donate', button: 'advancecustomerdetails' },
  { from: 'restrictadvancecustomerdetails', link: toBill, opens: 'BillPayment', button: 'customerdetails' },
  {
    from: 'restrictadvancecustomerdetails',
    link: toEvents,
    opens: 'commcustevents',
    button: 'restrictadvancecustomerdetails',
  },
  { from: 'commericalcustomersList', link: toShop, opens: 'mcommercedashboard', button: 'customerdetails' },
  { from: 'weatherreport', link: toBill, opens: 'BillPayment', button: 'advancecustomerdetails' },
  { from: 'weatherreport', link: toDonation, opens: 'Donate', button: 'customerdetails' },
  { from: 'businessdirectory', link: toShop, opens: 'mcommercedashboard', button: 'customerdetails' },
  { from: 'businessdirectory', link: toCoupons },
  { from: 'Homecategories', link: toCoupons },
  { from: 'favouritecustomers', link: toCoupons, opens: 'custcoupons' },
  { from: 'custnotifications', link: 'mytickets', opens: 'mytickets' },
  { from: 'custfullcoupon', link: 'mytickets', opens: 'mytickets', back: 'custcoupons' },
  { from: 'custfullgraphiccoupon', link: 'mytickets', opens: 'mytickets', back: 'custgraphiccoupons' },
  { from: 'globalsurvey', link: toCoupons, opens: 'custcoupons' },
  { from: 'serveychannel', link: toCoupons },
  { from: 'campaigns', link: toCoupons },
  { from: 'ecomcatlist', link: 'mytickets' },
]
test.each(roads)('$from: $link', async ({ from, link, opens = from, back = from, button }) => {
  await start('u1')
  // Used twice, because going back consumes the road: the button has to be tried on a screen that
  // was reached afresh in the same way.
  const open = async () => {
    await goByName(from, { ID: 'k1' })
    await followLink('internal', link)
    expect([current.name, spinner.on]).toEqual([opens, false])
  }
  await open()
  // Staying was already checked inside `open`, and there is nothing to go back from.
  if (opens === from) return
  pressBack()
  await expect.poll(() => current.name).toBe(back)
  if (!button) return
  await open()
  // Screens without an entry in `companyButtons` use the general way back to the company that was
  // paid.
  await (companyButtons[opens] ?? (() => backToPaid('k2')))()
  await expect.poll(() => current.name).toBe(button)
})

test('back from the wallet that a company has linked leads to its page', async () => {
  await start('u1')
  await go('favouritecustomersdetails', { ID: 'k1' })
  // The mark names the company whose page holds the link. Back from the wallet uses it to open
  // that page again with the right ID.
  await followLink('internal', 'mainwallet', { marks: { AppPageGlobalCommcustID: 'k1' } })
  pressBack()
  await expect.poll(() => current).toMatchObject({ name: 'favouritecustomersdetails', params: { ID: 'k1' } })
})

test.each<StateName>(['weatherreport', 'custfullcoupon', 'imagefull'])(
  'from %s a link that cannot be looked up says so',
  async (place) => {
    const { faults } = await start('u1')
    await goByName(place)
    const told = answerDialogs()
    // 'offline' stands for a call that gets no answer, where other tests use a status such as 500.
    // The user stays in place and gets one message, whichever screen holds the link.
    faults.push({ match: 'paymentChannel', fail: 'offline' })
    await followLink('internal', toBill)
    expect([current.name, told.length, spinner.on]).toEqual([place, 1, false])
  },
)

test('a linked survey stays closed once the page with its link is left', async () => {
  const { faults } = await start('u1')
  await go('restrictadvancecustomerdetails', { ID: 'k1' })
  // Keeps the survey's look-up open for 50 ms, long enough for the user to leave. The answer then
  // arrives for a page that is gone and must not open anything over 'mytickets'.
  faults.push({ match: 'k1survey', delay: 50 })
  const followed = followLink('internal', "IndividualAllsurvey-({'c':'k1','s':'k1survey'})")
  await go('mytickets')
  await followed
  expect([current.name, spinner.on]).toEqual(['mytickets', false])
})

// Links marked 'internal' are followed inside the app. Some places also follow one marked 'none'
// or not marked at all, as the first two rows show, while the home screen ignores 'none' and the
// notifications do not take 'External' for an inner link.
test.each<[StateName, string | undefined, string]>([
  ['commericalcustomersList', 'none', 'mysurveys'],
  ['customerdetails', undefined, 'mysurveys'],
  ['categories', 'none', 'categories'],
  ['custnotifications', 'External', 'custnotifications'],
])('from %s a link of the type %s leads to %s', async (place, type, opens) => {
  await start('u1')
  await goByName(place, { ID: 'k34' })
  await followLink(type, 'mysurveys')
  expect(current.name).toBe(opens)
})

test('a link to a company that is gone says so', async () => {
  await start('u1')
  const told = answerDialogs()
  // The look-up itself works here but finds no company, so the text differs from that of a failed
  // call, and the link ends at home.
  await followLink('internal', "mcommercedashboard-({'c':'gone'})")
  expect([told, current.name]).toEqual([['There is no such company.'], 'categories'])
})

test('of two links the later one wins, however late the answers of the first arrive', async () => {
  const { faults } = await start('u1')
  // Delays the first company alone, so its answer comes after the second link has already opened
  // its screen.
  faults.push({ match: 'commCustId/k35', delay: 30 })
  const slow = tapMenu("imagechannel-({'c':'k35','t':'default','l':'Reefs','ch':'1'})")
  await tapMenu("imagechannel-({'c':'k34','t':'default','l':'Relief','ch':'2'})")
  await slow
  // Longer than the 30 ms delay, so that the late answer has arrived by the time the parameters
  // are checked.
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(current.params).toMatchObject({ Name: 'Flamingo Relief Fund', LabelName: 'Relief' })
})

test('only a link that leads somewhere ends the one before it, and the highlight of its entry in the menu', async () => {
  const { faults } = await start('u1')
  const browser = vi.spyOn(inAppBrowser, 'open').mockResolvedValue()
  // Starts a slow link, runs `next` while it waits, and reports the final screen and whether the
  // tapped entry is still highlighted. The last pause exceeds the 40 ms delay, so a late answer
  // has had its chance to open something.
  const follow = async (next: () => unknown) => {
    // `times: 1` uses the fault up in one round, so the delays of earlier rounds do not pile up on
    // the next.
    faults.push({ match: 'commCustId/k35', delay: 40, times: 1 })
    const item = { Clickedtab: true }
    const slow = followLink('internal', "imagechannel-({'c':'k35','t':'default','l':'Reefs','ch':'1'})", {
      ...sideMenuLinks,
      item,
    })
    await next()
    await slow
    await new Promise((resolve) => setTimeout(resolve, 60))
    return [current.name, item.Clickedtab]
  }
  // The outside link counts as a new destination: the slow one is dropped, the home screen stays
  // and the highlight goes out.
  expect(await follow(() => followLink('external', 'https://example.com'))).toEqual(['categories', false])
  for (const nowhere of ['', 'nosuchscreen', "products-({'c':'k1','i':'1','n':'2'})"]) {
    // The round before may have ended on 'imagechannel', which would make the next check pass
    // without the link having opened it.
    await go('categories')
    expect(await follow(() => followLink('internal', nowhere))).toEqual(['imagechannel', true])
  }
  browser.mockRestore()
})

test('a link that was left behind opens nothing any more, and its indicator ends at once', async () => {
  const { faults } = await start('u1')
  faults.push({ match: 'commCustId/k34', delay: 30 })
  const left = tapMenu("imagechannel-({'c':'k34','t':'default','l':'Relief','ch':'2'})")
  await go('mytickets')
  await left
  // Read before the delayed answer can be relied on to have come: leaving must end the wait and
  // its indicator, not the reply.
  expect(spinner.on).toBe(false)
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(current.name).toBe('mytickets')
})

test('nothing of an earlier company shows under the next one', async () => {
  const { faults } = await start('u1')
  // Puts the name 'Conch Corner' into the context. The second link cannot look up its company, and
  // the old name must then be gone rather than stand above k3's text.
  await tapMenu("textpublicchannel-({'c':'k1','ch':'k1text','n':'About us','t':''})")
  faults.push({ match: 'mobileApp', fail: 'offline' })
  await tapMenu("textpublicchannel-({'c':'k3','ch':'k3text','n':'News','t':''})")
  expect([current.params.ID, context.CouumcstName]).toEqual(['k3text', undefined])
})

test('a company that wants to be a favourite first says so, and the menu entry is no longer highlighted', async () => {
  // u2 does not have k1 among the favourites, which is what makes its coupons unavailable.
  const { town } = await start('u2')
  const told = answerDialogs()
  // Stands for the tapped entry. Since no screen opens, its highlight has to be taken back.
  context.SidebaarmenuAfterreg = [{ id: 'm1', lableName: '', redirectionLink: '', position: 1, Clickedtab: true }]
  await tapMenu("custcoupons-({'c':'k1'})")
  expect([told, current.name]).toEqual([['Please Make favourite this Conch Corner to see the Coupons'], 'categories'])
  expect(context.SidebaarmenuAfterreg[0]!.Clickedtab).toBe(false)
  town.companies.find(({ id }) => id === 'k1')!.name = ''
  await tapMenu("custcoupons-({'c':'k1'})")
  // This message says 'this company' where the first one had the company's name.
  expect(told[1]).toBe('Please Make favourite this company to see the Coupons')
})

test('back from what the side menu opened forgets the survey before it; from the next screen it does not', async () => {
  await start('u1')
  await go('mysurveys')
  preferences.SurveyAnswerPage = 'Entered'
  // A link that leads nowhere must not leave the side menu's mark, or a later back would take the
  // wrong way.
  await followLink('internal', 'nosuchscreen', sideMenuLinks)
  expect(preferences.ClcikingthroughSide).not.toBe('entered')

  await followLink('internal', 'favouritecustomers', sideMenuLinks)
  pressBack()
  // Back returns to 'mysurveys' itself, although `SurveyAnswerPage` is still set from before.
  await expect.poll(() => current.name).toBe('mysurveys')

  await followLink('internal', 'favouritecustomers', sideMenuLinks)
  // One screen further on, the way back follows the marks handed over with that screen, here
  // `FullCouponPage`, and no longer the side menu.
  await go('customerdetails', { ID: 'k1' }, { preferences: { FullCouponPage: 'entered' } })
  pressBack()
  await expect.poll(() => current.name).toBe('custcoupons')
})

test('a user who follows a link to the registration is told, and stays', async () => {
  await start('u1')
  const told = answerDialogs(true)
  await tapMenu('termsconditions')
  // Saying yes to the dialog makes no difference: a registered user does not get to the
  // registration.
  expect([told, current.name]).toEqual([['You have already registered'], 'categories'])
})

test('a survey that the phone could not store does not open; the list of surveys does', async () => {
  await start('u1')
  // Removes the stored copy, so that the link has to fetch the survey and store it again.
  await db_Allglobalsurveyfactory.ClearCampaigns('k1survey')
  const full = Promise.reject(new Error('the disk is full'))
  // Marks the rejection as handled, because the promise is rejected before the code under test
  // takes it up and would otherwise be reported as unhandled.
  full.catch(() => {})
  const store = vi.spyOn(KRDB, 'together').mockReturnValue(full)
  await tapMenu("IndividualAllsurvey-({'c':'k1','s':'k1survey'})")
  store.mockRestore()
  expect(current.name).toBe('IndividualAllsurvey')
})

describe('a survey that cannot be answered now', () => {
  /** What the user is told about a survey. */
  async function told(company: string, survey: string) {
    // Not awaited, because following the link may not end before its dialog is closed, and closing
    // is done below.
    void tapMenu(`IndividualAllsurvey-({'c':'${company}','s':'${survey}'})`)
    await expect.poll(() => openDialogs.length).toBe(1)
    // Taken out before closing, since the list of open dialogs no longer holds it afterwards.
    const [dialog] = openDialogs
    dialog!.close()
    // The message is HTML, which is why the '&' of a survey's name comes back as '&#38;' in the
    // expected texts.
    return dialog!.message!.html
  }

  // The states are set one after another on the same survey, so their order matters: the
  // favourites stay empty from the second check on. That shows which reason wins when several
  // apply.
  test('is explained by its state', async () => {
    const { town } = await start('u1')
    const survey = town.surveys.find(({ id }) => id === 'k1survey')!
    // Gives seconds, as the town keeps them, with months counted from 0: `at(2099, 2, 5, 14, 7)`
    // is 5 March 2099, 2:07 PM.
    const at = (...time: [number, number, number, number, number]) => new Date(...time).getTime() / 1000
    survey.name = 'Salt & lime'

    survey.start = at(2099, 2, 5, 14, 7)
    expect(await told('k1', 'k1survey')).toBe(
      'Survey : Salt &#38; lime  starts on 5/Mar/2099 at  2:07 PM. Please check after  5/Mar/2099 2:07 PM.',
    )
    town.people[0]!.favourites = []
    expect(await told('k1', 'k1survey')).toMatch(/2:07 PM\.Please Make Favourite$/)
    // An expired survey does not mention favourites, although the company is still not one; making
    // it a favourite would not help.
    Object.assign(survey, { start: 0, end: at(2019, 3, 30, 23, 59) })
    expect(await told('k1', 'k1survey')).toBe('Survey : Salt &#38; lime expired on 30/Apr/2019  11:59 PM')
    // an endless time has no date in the reply
    survey.end = -Infinity
    expect(await told('k1', 'k1survey')).toBe('Survey : Salt &#38; lime has expired')
    survey.start = Infinity
    expect(await told('k1', 'k1survey')).toBe('Survey : Salt &#38; lime has not started yet.Please Make Favourite')
    // Now the survey is running, so the missing favourite is the only thing left in the way.
    survey.start = 0
    survey.end = at(2099, 0, 1, 0, 0)
    expect(await told('k1', 'k1survey')).toBe('Please Make favourite Conch Corner then you will get Survey!')
    // The flag is changed in the town and in the context, so that both agree whichever one is
    // read. A survey of 'Global' is used because no favourite is needed for it.
    town.people[0]!.user.endUserSurveyOptFlag = context.CURRENT_USER!.endUserSurveyOptFlag = false
    expect(await told('Global', '15')).toBe('Please check your  Survey flag  in  settings!')
    survey.answeredBy.push('u1')
    // Being completed comes before the missing favourite and the switched-off flag, both of which
    // still apply.
    expect(await told('k1', 'k1survey')).toBe('Survey Completed')
    expect(current.name).toBe('categories')
  })

  test('says nothing about favourites while that is unknown', async () => {
    const { faults } = await start('u2')
    // Without the favourites it is not known which text would be right, so no survey opens and no
    // dialog appears.
    faults.push({ match: 'endUserFavoirtes', fail: 500 })
    await tapMenu("IndividualAllsurvey-({'c':'k1','s':'k1survey'})")
    expect([current.name, openDialogs.length]).toEqual(['categories', 0])
  })

  test('may be open to users only; a visitor answers the others', async () => {
    const { town } = await start()
    // A visitor has no user record, so the phone is registered as a device and the token is made
    // for that device's id.
    const device = await registerDeviceRecord(null)
    setToken(tokenFor(town, String(device.id)))
    expect(await told('Global', '5')).toBe('Please register to complete this survey')
    await tapMenu("IndividualAllsurvey-({'c':'Global','s':'15'})")
    // Survey 15 opens for the visitor where survey 5 asked for registration: the restriction
    // belongs to the survey, not to 'Global'.
    expect(current).toMatchObject({ name: 'globalsurvey', params: { CommcustId: 'Global' } })

    // Again set on both sides, here on the device's record and in the context, since a visitor has
    // no user settings.
    town.devices[0]!.platformNotificationsFlag = context.PushNotificationflagNoregister = false
    expect(await told('Global', '15')).toMatch(/^Please go to “Settings”/)
  })
})

test('a coupon that leads out tells later screens where the device is now; its own map shows where it was', async () => {
  await openTown()
  await goByName('custfullcoupon')
  const opened = vi.spyOn(inAppBrowser, 'open').mockResolvedValue()
  // The position given with the link decides the map, 25.5 and -78. The device's own latitude
  // reaches the context separately and later, so it is waited for.
  await followLink('external', 'where you are', { position: [25.5, -78] })
  expect(opened).toHaveBeenCalledWith(expect.stringContaining('loc:25.5+-78'))
  await expect.poll(() => context.CurrentLatitude).toBe(nassau.latitude)
})

test('links that lead out open web addresses only, and anything else a map of where the device is', async () => {
  const opened: string[] = []
  inAppBrowser.open = async (url) => void opened.push(url)
  await openTown()
  // Differs from the position passed further down, so the expected addresses show which of the two
  // was used.
  Object.assign(context, { CurrentLatitude: 25.05, CurrentLongitude: -77.35 })
  for (const link of [
    'https://example.com/a b',
    'See http://example.com',
    'Https://example.com',
    'javascript:alert("http")',
    'example.com',
  ])
    await openExternal(link)
  // Zeros are a position like another: the map must be at 0 and 0 and not fall back to that of the
  // device.
  await openExternal('', { position: [0, 0] })
  expect(opened).toEqual([
    'https://example.com/a b',
    'http://example.com',
    'Https://example.com',
    expect.stringMatching(/maps\?layer=t.*loc:25\.05\+-77\.35$/),
    expect.stringMatching(/loc:0\+0$/),
  ])
})
