/*
 * Walks through the company page as a user would and checks where each tap leads, what the page
 * keeps for the way back and which analytics event it logs. `visit` sets up a sandbox town, opens
 * one company from a chosen screen and hands back a `tap` helper along with the sandbox. Tests
 * then read the shared `current`, `preferences`, `context` and `openDialogs`, which the page's
 * code changes as it runs. Failures and delays are injected by pushing onto `faults`, and the
 * town's own data is edited directly between opening the page and tapping.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { run } from '../src/areas/companypage/actions'
import { companypage } from '../src/areas/companypage/companypage'
import type { OpenCompany } from '../src/areas/companypage/page'
import { contact } from '../src/platform/contact'
import { followLink } from '../src/links/followlink'
import { flurryService } from '../src/services/flurryservice'
import { pressBack } from '../src/shell/back'
import { context } from '../src/shell/context'
import { openDialogs } from '../src/shell/dialogs'
import { current, go, stepBack } from '../src/shell/go'
import { preferences } from '../src/shell/preferences'
import type { CompanyPage } from '../src/shell/companypages'
import { answerDialogs, openScreen, openTown } from './town'

/** What was counted: the event and its `page`. */
let events: [name: string, page: string][] = []
beforeEach(() => {
  events = []
  vi.stubGlobal(
    'KelvoraAnalytics',
    class {
      init() {}
      /**
       * Looks up the variable `events` at the moment of the call, not a list captured earlier.
       * That is why `tap` and single tests can assign a new array and still receive what is logged
       * afterwards.
       */
      logEvent = (name: string, { page }: { page: string }) => void events.push([name, page])
    },
  )
})

/**
 * Leaving out `as` gives a visitor who isn't registered; otherwise it is the id of a user of the
 * town, such as `u1`.
 */
interface Visit {
  as?: string
  from?: CompanyPage
  wallet?: 'open' | 'closed'
  /** How the company was found */
  found?: Partial<typeof context>
}

/** Opens a company's page; `tap` takes the label of a channel or of a contact button. */
async function visit(company: string, { as, from = 'customerdetails', wallet = 'open', found }: Visit = {}) {
  // The order matters: the sandbox comes first, then the context and the wallet state, then the
  // navigation. `openScreen` is given no company, so the route set by `go` has to name it
  // beforehand.
  const sandbox = await openTown({ as })
  Object.assign(context, found)
  flurryService.init('1')
  preferences.STATUS = wallet === 'open' ? '1' : '0'
  await go(from, { ID: company })
  const { screen, close } = openScreen(companypage)
  const tap = async (label: string) => {
    // The menu may fill only after the page has opened, so this waits for the row to appear. A
    // label that never shows up makes the wait time out and fails the test.
    const row = await vi.waitUntil(() => screen.menu.find((item) => item.label === label))
    // Emptied only once the row is there and just before it is chosen, so `events[0]` is the first
    // event of this tap and not one from opening the page.
    events = []
    await screen.choose(row)
  }
  // No test gets hold of the page before its company has loaded; tapping earlier would race with
  // that request.
  await vi.waitFor(() => expect(screen.page.Customer).toBeDefined())
  return { ...sandbox, screen, close, tap }
}

/** The keys that the way back and the next screen find. */
function expectKept(keys: Partial<typeof preferences>) {
  // Compares just the keys that the caller names, so other preferences may hold anything. An empty
  // object therefore passes without checking a thing.
  const names = Object.keys(keys) as (keyof typeof preferences)[]
  expect(Object.fromEntries(names.map((key) => [key, preferences[key]]))).toEqual(keys)
}

/**
 * One tap and its result. `params` must match exactly, whereas `preferences` and `context` are
 * checked only for the keys given. `event` is the tail of the event's name, after the part that
 * tells the way here.
 */
interface Case {
  company: string
  as?: string
  label: string
  opens: string
  params: object
  preferences?: Partial<typeof preferences>
  context?: object
  event: string
}

/**
 * Several rows show that the company's data and not the label picks the screen: "Pay a bill" opens
 * `BillPayment` for k13 but `BillPaymentthirdpartyAccountverify` for k14, and "Scan and Pay"
 * passes a `TypeofPOS` of `premium` for k3 and an empty one for k1. Rows with `as: 'u5'` cover
 * entries tapped by another user than the default `u1`.
 */
const channels: Case[] = [
  {
    company: 'k1',
    label: 'Scan and Pay',
    opens: 'scanandpaypage',
    params: { name: 'Scan and Pay', commcustid: 'k1', TypeofPOS: '' },
    preferences: {
      IndivudualAllCoupon: 'commcust',
      Pagefrom: 'customerdetails',
      AdvertisementCustPageCommcustDetails: 'Commcustdetails',
    },
    event: ' - Scan and Pay',
  },
  {
    company: 'k3',
    label: 'Scan and Pay',
    opens: 'scanandpaypage',
    params: { name: 'Scan and Pay', commcustid: 'k3', TypeofPOS: 'premium' },
    event: ' - Scan and Pay',
  },
  {
    company: 'k34',
    label: 'Donations',
    opens: 'Donate',
    params: { name: 'Donations', commcustid: 'k34', publicchannelid: 'k34donations' },
    preferences: { IndivudualAllCoupon: 'commcust', Pagefrom: 'customerdetails' },
    event: ' - Donate- Donations',
  },
  {
    company: 'k13',
    label: 'Pay a bill',
    opens: 'BillPayment',
    params: { name: 'Pay a bill', commcustid: 'k13', publicchannelid: 'k13bills' },
    event: ' - BillPayment- Pay a bill',
  },
  {
    company: 'k14',
    label: 'Pay a bill',
    opens: 'BillPaymentthirdpartyAccountverify',
    params: { name: 'Pay a bill', commcustid: 'k14', publicchannelid: 'k14billsElsewhere' },
    event: ' - BillPayment- Pay a bill',
  },
  {
    company: 'k43',
    label: 'Events',
    opens: 'commcustevents',
    params: { ID: 'k43', EventName: 'Events', publicId: 'k43events', ticketCost: '15' },
    preferences: { IndivudualAllCoupon: 'commcust', Pagefrom: 'customerdetails' },
    event: ' - Event Channel- Events',
  },
  {
    company: 'k43',
    label: 'Tickets',
    opens: 'myticketsdetails',
    params: { ID: 'k43', CustName: 'Rushin Parade Company', Type: 'Event Transactions' },
    preferences: { IndivudualTicket: 'Ticketnotification', IndivudualAllCoupon: 'commcust' },
    event: ' - Tickets',
  },
  {
    company: 'k6',
    label: 'Shop',
    opens: 'mcommercedashboard',
    params: { commcustid: 'k6', CommCutname: 'Guava Duff Bakery' },
    preferences: { IndivudualAllCoupon: 'commcust', EcommerceIndivudualCommcustId: 'k6' },
    event: ' - mCommerce',
  },
  {
    company: 'k1',
    label: 'Coupons',
    opens: 'Individualcustcoupons',
    params: { ID: 'k1', custName: 'Conch Corner', AppBtFlag: 'true' },
    preferences: { CouponsCustPageCommcustDetails: 'Commcustdetails' },
    event: ' - Coupons',
  },
  {
    company: 'k1',
    label: 'Advertisements',
    opens: 'Individualcustgraphiccoupons',
    params: { ID: 'k1', custName: 'Conch Corner', AppBtFlag: 'true' },
    preferences: { AdvertisementCustPageCommcustDetails: 'Commcustdetails' },
    event: ' - Advertisements',
  },
  {
    company: 'k1',
    label: 'Push Notifications',
    opens: 'Individualcustnotifications',
    params: { ID: 'k1', custName: 'Conch Corner', IsFromPA: 'false' },
    preferences: { IndivudualAllCoupon: 'commcust' },
    event: ' - Push Notifications',
  },
  {
    company: 'k1',
    label: 'About us',
    opens: 'textpublicchannel',
    params: { ID: 'k1text', Name: 'About us' },
    context: { CouumcstName: 'Conch Corner' },
    event: ' - Information Channel-About us',
  },
  {
    company: 'k1',
    label: 'Pictures',
    opens: 'imagechannel',
    params: { ID: 'k1', Name: 'Conch Corner', Type: 'functional', LabelName: 'Pictures', ChannelIdv: 'k1images' },
    preferences: { IndivudualAllCoupon: 'commcust' },
    event: ' - Image Channel-Pictures',
  },
  {
    company: 'k1',
    label: 'Videos',
    opens: 'sevicechannel',
    params: { ID: 'k1', Name: 'Conch Corner', Type: 'functional', Labelname: 'Videos', ObjId: 'k1videos' },
    preferences: { IndivudualAllCoupon: 'commcust' },
    event: ' - sevicechannel-Videos',
  },
  {
    company: 'k1',
    label: 'Transactions',
    opens: 'allcommcusttransactions',
    params: { ID: 'k1', Name: 'Conch Corner' },
    event: '-My Transactions In AppPage',
  },
  {
    company: 'k41',
    label: 'Voter Information',
    opens: 'voterListQuestions',
    params: {
      ID: 'k41',
      privatechannelid: 'k41voters',
      LableName: 'Voter Information',
      CommcustName: 'Voter Information Centre',
    },
    preferences: { IndivudualAllCoupon: 'commcust', Pagefrom: 'customerdetails' },
    event: ' - Private Channel- Voter Information',
  },
  {
    company: 'k1',
    as: 'u5',
    label: 'Point of Sale',
    opens: 'scanandpayposlist',
    params: { commcustid: 'k1', publicchannelid: 'k1pos' },
    preferences: { Pagefrom: 'customerdetails' },
    event: ' - Scan and Pay',
  },
  {
    company: 'k43',
    as: 'u5',
    label: 'Ticket Reader',
    opens: 'admincommcustevents',
    params: { ID: 'k43', Name: 'Rushin Parade Company', PrivaeChannelId: 'k43reader' },
    event: ' -Ticket Reader Channel-Ticket Reader',
  },
  {
    company: 'k1',
    as: 'u5',
    label: 'All Company Transactions',
    opens: 'allcompanytransactions',
    params: { ID: 'k1', Name: 'Conch Corner' },
    event: '-All Endusers Trancations wrto Company Channel',
  },
]

test.each(channels)('$label of $company opens $opens', async ({ company, as = 'u1', label, ...expected }) => {
  const { tap } = await visit(company, { as })
  await tap(label)
  expect(current.name).toBe(expected.opens)
  expect(current.params).toEqual(expected.params)
  expectKept(expected.preferences ?? {})
  expect(context).toMatchObject(expected.context ?? {})
  // The tail carries its own leading space or dash, as the names aren't uniform: ` - Coupons`
  // gives "List - Coupons", while `-My Transactions In AppPage` follows "List" directly. The fixed
  // first part belongs to `customerdetails`, the screen `visit` starts from by default.
  expect(events[0]![0]).toBe(`From Category-Comeercial Customer List${expected.event}`)
})

/**
 * What the page must record for each screen that can lead to it. `words` opens the event's name;
 * `coupons` is set only where the coupons open on another screen than `Individualcustcoupons`.
 */
interface Way {
  from: CompanyPage
  words: string
  IndivudualAllCoupon: string
  Pagefrom: string
  CouponsCustPageCommcustDetails: string
  coupons?: string
}

const ways: Way[] = [
  {
    from: 'favouritecustomersdetails',
    words: 'From Favourites',
    IndivudualAllCoupon: 'favcommcust',
    Pagefrom: 'Favdetails',
    CouponsCustPageCommcustDetails: 'Favdetails',
    coupons: 'custcoupons',
  },
  {
    from: 'aroundnewcommcustdetails',
    words: 'From Around Me',
    IndivudualAllCoupon: 'aroundcommcust',
    Pagefrom: 'aroundnewcommcustdetails',
    CouponsCustPageCommcustDetails: 'aroundmedetails',
  },
  {
    from: 'advancecustomerdetailsDashboard',
    words: 'Voice(Mike)-search',
    IndivudualAllCoupon: 'advancecommcust',
    Pagefrom: 'advancedetails',
    CouponsCustPageCommcustDetails: 'EnteredFromvoice',
  },
  {
    from: 'restrictadvancecustomerdetails',
    words: 'Voice(Mike)-search',
    IndivudualAllCoupon: 'restrictcommcust',
    Pagefrom: 'restrictdetails',
    CouponsCustPageCommcustDetails: 'EnteredFromvoice',
  },
]
// `marks` is what remains after destructuring: `IndivudualAllCoupon` and
// `CouponsCustPageCommcustDetails`. `Pagefrom` is taken out because it is checked only after the
// second tap.
test.each(ways)('a channel leads back to $from', async ({ from, words, coupons, Pagefrom, ...marks }) => {
  const found = { Searchdatafrom: 'Voice(Mike)-search' }
  const { tap } = await visit('k1', { as: 'u1', from, found })
  // Set before the tap as a leftover from a voice search. The favourites and around-me rows expect
  // another value, so there the tap has to overwrite it, while the two voice rows expect to find
  // it afterwards.
  preferences.CouponsCustPageCommcustDetails = 'EnteredFromvoice'
  await tap('Coupons')
  expect(current.name).toBe(coupons ?? 'Individualcustcoupons')
  expectKept(marks)
  // Comparing the whole list also proves that the tap logged exactly one event. Its page joins
  // user id, user name and company name with double dashes.
  expect(events).toEqual([[`${words} - Coupons`, 'u1--Alma Rolle--Conch Corner']])

  // Taps the same opened page again, although the coupons are now the current screen; the way back
  // must still be that of the screen the page was opened from.
  await tap('Scan and Pay')
  expectKept({ Pagefrom })
})

describe('a visitor', () => {
  // Each row has the label tapped, the screen the page was opened from and the text of the dialog.
  // The wording depends on the channel.
  test.each<[label: string, from: CompanyPage, asked: string]>([
    ['Coupons', 'customerdetails', 'Please register to view Coupons'],
    ['Advertisements', 'aroundnewcommcustdetails', 'Please register to view Graphic Notifications'],
    ['Push Notifications', 'favouritecustomersdetails', 'Please register to view the page'],
    ['Transactions', 'advancecustomerdetails', 'Please register to view Transactions'],
    ['Surveys', 'customerdetails', 'Please register and Favorite the Commercial Customer then you will get a survey'],
  ])('who taps %s on %s is asked to register', async (label, from, asked) => {
    const { tap } = await visit('k1', { from })
    // Two answers, one per tap: the first declines, so the visitor stays, and the second agrees,
    // so the terms open.
    const told = answerDialogs(false, true)
    await tap(label)
    expect(told).toEqual([asked])
    expect(current.name).toBe(from)
    // Declining must leave no trace: a mark written before the question would misdirect a later
    // way back.
    expect(preferences.IndivudualAllCoupon).toBe('')
    await tap(label)
    expect(current.name).toBe('termsconditions')
  })

  test('reads, looks and shops without registering', async () => {
    const { tap } = await visit('k1')
    await tap('About us')
    expect(current.name).toBe('textpublicchannel')
    // For a visitor the device takes the place of the user id and "Not Registered" that of the
    // name.
    expect(events[0]![1]).toBe('test-device--Not Registered--Conch Corner')
  })
})

// Guards against a way back that relies on whichever company was opened last: k1 is opened after
// k43, yet the tickets of k43 must return to k43.
test('what a step back brings again leads back to its own company, whichever page was opened since', async () => {
  const { tap, close } = await visit('k43', { as: 'u1' })
  await tap('Tickets')
  close()
  await go('categories')
  await go('customerdetails', { ID: 'k1' })
  openScreen(companypage).close()
  // The screens so far are k43's page, its tickets, the categories and k1's page, so two steps
  // back from the last one reach the tickets. The move isn't finished when the call returns, hence
  // the polling.
  stepBack(2)
  await expect.poll(() => current.name).toBe('myticketsdetails')
  await pressBack()
  await expect.poll(() => current).toMatchObject({ name: 'customerdetails', params: { ID: 'k43' } })
})

describe('a payment behind a closed wallet', () => {
  test('goes to the company on show, although a link to another one was followed up to the PIN', async () => {
    const { tap } = await visit('k34', { as: 'u1', wallet: 'closed', from: 'favouritecustomersdetails' })
    // Leaves a payment to k35 waiting at the wallet. The tap on k34 below must replace it, or the
    // money would go to the company of the link once the wallet opens.
    await followLink('internal', "Donate-({'c':'k35','ch':'k35donations','n':'Reefs'})")
    expect(current.name).toBe('wallet')

    await tap('Donations')
    expect(current).toMatchObject({
      name: 'wallet',
      asked: { name: 'Donate', params: { commcustid: 'k34', publicchannelid: 'k34donations' } },
    })
    // The stop at the wallet must not lose the way back to the favourites.
    expectKept({ Pagefrom: 'Favdetails' })
  })
})

describe('a tap on a page that a search led to', () => {
  test('is counted on from the last one, under the name of the list that led here', async () => {
    const { tap, town } = await visit('k1', {
      as: 'u1',
      from: 'advancecustomerdetails',
      found: { CategoryId: 'Around New' },
    })
    const earlier = { endUserId: 'u1', commCustId: 'k1', publicChannelId: 'k1text' }
    // The last "Advance Search" entry has 4, so the next tap is 4 + 1 = 5. The 9 under "Around
    // New" must not be counted on from, although the new count is stored under that very name.
    town.taps = [
      { ...earlier, categoryId: 'Advance Search', count: 2 },
      { ...earlier, categoryId: 'Advance Search', count: 4 },
      { ...earlier, categoryId: 'Around New', count: 9 },
    ]
    await tap('About us')
    expect(current.name).toBe('textpublicchannel')
    // `find` returns the first match, so the seeded entry with 9 mustn't remain ahead of the new
    // count, or the check for 5 would fail.
    const tapOf = (channel: string) =>
      town.taps.find(({ publicChannelId: id, categoryId }) => id === channel && categoryId === 'Around New')
    // Retried because the screen may open before the count has reached the town.
    await vi.waitFor(() => expect(tapOf('k1text')).toMatchObject({ count: 5, type: 'Text', subType: 'About us' }))
    await tap('Pictures')
    // No earlier tap on this channel exists, so its count starts at 1.
    await vi.waitFor(() => expect(tapOf('k1images')).toMatchObject({ count: 1, type: 'FunctionalChannel' }))
  })
  test('opens its channel although it cannot be counted', async () => {
    const { tap, faults } = await visit('k1', { as: 'u1', from: 'advancecustomerdetails' })
    // Only requests that match this text fail. Counting is a side task, so its failure must
    // neither reject the tap nor keep the channel from opening.
    faults.push({ match: 'functionalComm', fail: 'offline' })
    await tap('Pictures')
    expect(current.name).toBe('imagechannel')
  })
})

describe('chat', () => {
  // Returns the promise of the contact button, so a test can await the chat, hold it while a
  // dialog is open or let it run on unattended.
  const chat = ({ screen }: Awaited<ReturnType<typeof visit>>) => screen.contact('chat')

  // The third column is the status with which the request for the block fails, if it does. The
  // last two rows share the blocked company k20: a known block closes the chat, an unanswered
  // question doesn't.
  test.each([
    ['is open to a user', 'k1', undefined, 'commcustchat'],
    ['is closed to a user whom the company has blocked', 'k20', undefined, 'customerdetails'],
    ['is open although nobody knows of a block', 'k20', 500, 'commcustchat'],
  ])('%s', async (_, company, fail, opens) => {
    const visited = await visit(company, { as: 'u2' })
    if (fail) visited.faults.push({ match: 'blockStatus', fail })
    const told = answerDialogs()
    await chat(visited)
    expect(current.name).toBe(opens)
    expect(told).toEqual(opens === 'customerdetails' ? ['your conversation has been blocked'] : [])
  })
  test.each<[when: string, what: (visited: Awaited<ReturnType<typeof visit>>) => unknown, stays: string]>([
    ['the page was left', ({ close }) => (close(), go('categories')), 'categories'],
    ['something else was tapped', ({ screen }) => void screen.contact('Phone'), 'customerdetails'],
  ])('does not open once %s', async (_, next, stays) => {
    const visited = await visit('k1', { as: 'u2' })
    // Holds back the answer about the block for 20 ms, which leaves time to leave the page or tap
    // something else while the chat is still pending.
    visited.faults.push({ match: 'blockStatus', delay: 20 })
    void chat(visited)
    await next(visited)
    // Outlasts the 20 ms delay, so a chat that opened late would show up in the check below.
    await new Promise((resolve) => setTimeout(resolve, 40))
    expect(current.name).toBe(stays)
  })
  test('with the group is for those who favour the company', async () => {
    const visited = await visit('k1', { as: 'u2', from: 'restrictadvancecustomerdetails' })
    const favourites = () => visited.town.people.find(({ user }) => user.id === 'u2')!.favourites
    // Both answers keep the user on the page. "Yes" only adds the favourite; it takes another tap
    // on the chat, after the loop, to open the group.
    for (const [answer, expected] of [
      ['No', []],
      ['Yes', ['k1']],
    ] as const) {
      // Not awaited yet: the promise settles only after the dialog is answered, so awaiting it
      // here would hang.
      const done = chat(visited)
      await vi.waitFor(() => expect(openDialogs).toHaveLength(1))
      openDialogs[0]!.close(answer)
      await done
      expect(favourites()).toEqual(expected)
      expect(current.name).toBe('restrictadvancecustomerdetails')
    }
    await chat(visited)
    expect(current.name).toBe('chatgroupppage')
    expect(preferences.IndivudualAllCoupon).toBe('restrictcommcust')
  })
  test('once used, keeps the count of unread messages for the company on show', async () => {
    const visited = await visit('k1', { as: 'u1', from: 'favouritecustomersdetails' })
    // Switched on only after `visit`, whose waits run on real time.
    vi.useFakeTimers()
    await chat(visited)
    // Used twice on purpose: later exactly one request is expected in four seconds, so the second
    // use mustn't start a second round of counting.
    await chat(visited)
    const asked = () => visited.calls.filter((call) => call.includes('unreadCount'))
    await vi.advanceTimersByTimeAsync(4000)
    // The chat was used, but on the favourites screen no count is asked for; requests begin on
    // `advancecustomerdetails`.
    expect(asked()).toEqual([])
    await go('advancecustomerdetails', { ID: 'k1' })
    await vi.advanceTimersByTimeAsync(4000)
    expect(asked()).toHaveLength(1)
    expect(context.countofchat).toBe(2)
    await go('advancecustomerdetails', { ID: 'k13' })
    await vi.advanceTimersByTimeAsync(4000)
    // The 2 unread messages belong to k1 and must not linger once k13 is on show.
    expect(context.countofchat).toBe(0)
  })
  // Runs after each test of this group, even a failed one, so faked time can't stall the tests
  // that follow.
  afterEach(() => void vi.useRealTimers())
})

test('a text message goes to the number of the company', async () => {
  const { screen } = await visit('k1', { as: 'u1' })
  // Replaces the call that would start a text message; only its argument is of interest.
  const text = vi.spyOn(contact, 'text').mockReturnValue()
  await screen.contact('sms')
  expect(text).toHaveBeenCalledWith('(242) 322-0001')
  expect(events.at(-1)).toEqual([
    'From Category-Comeercial Customer List- SMS channel',
    'u1--Alma Rolle--(242) 322-0001--Conch Corner',
  ])
})

describe('the premium point of sale', () => {
  const here = { EMPIDVALUE: 'opal', EMPID: 'k3' }
  // `works` names the employee signed in on the town's side, `stored` what the preferences already
  // hold, and `fails` the request that breaks. Stored values alone don't open the list, and a
  // failure has two outcomes: without the rights the login opens, without the employee the page
  // stays and says so in one dialog.
  test.each([
    { what: 'nobody works here', opens: 'scanandpayloginpremium' },
    { what: 'an employee is signed in', works: 'opal', opens: 'scanandpayposlistpremium', keeps: here },
    { what: 'the employee may no longer work', works: 'opal', inactive: true, opens: 'scanandpayloginpremium' },
    { what: 'the employee works elsewhere', works: 'quincy', opens: 'scanandpayloginpremium', keeps: { EMPID: 'k30' } },
    { what: 'an employee was signed out elsewhere', stored: here, opens: 'scanandpayloginpremium' },
    { what: 'the rights cannot be asked', works: 'opal', fails: 'premiumPOSMem/opal', opens: 'scanandpayloginpremium' },
    { what: 'the employee cannot be asked', works: 'opal', fails: 'loggedIn', opens: 'customerdetails' },
  ])('opens $opens when $what', async ({ works, inactive, stored, fails, opens, keeps }) => {
    const { tap, town, faults } = await visit('k3', { as: 'u5' })
    // Clears the three keys first so that nothing from another row counts as a signed-in employee;
    // `stored` comes last and wins.
    Object.assign(preferences, { EMPIDVALUE: '', EMPID: '', EmpNameValue: '', ...stored })
    // Rows without `works` find nobody here, and the town's employees stay as they are.
    const employee = town.employees.find(({ empId }) => empId === works)
    if (employee) Object.assign(employee, { phone: '12425550105', status: inactive ? 'inactive' : 'active' })
    if (fails) faults.push({ match: fails, fail: 500 })
    const told = answerDialogs()
    await tap('Premium Point of Sale')
    expect(current.name).toBe(opens)
    expectKept(keeps ?? {})
    // Only the row that stays on the company's page may show a dialog; the others must open their
    // screen silently.
    expect(told).toHaveLength(opens === 'customerdetails' ? 1 : 0)
  })
})

describe('a channel of surveys', () => {
  // The date is written month first and without leading zeros, so five past nine reads "9:5:0". It
  // has to agree with the start time set for `k1menu` below.
  const opens = 'The survey Dishes for the summer starts on 3/7/2030 9:5:0.'
  const active = 'The survey Your visit to Conch Corner is open now.'
  const favour = 'Make this company a favourite to receive its surveys.'
  const none = 'There are no surveys for you right now.'

  // `told` lists the texts of the dialogs in the order they must appear; `offers` lists the
  // surveys to choose from, and without it no choice may be open.
  interface Case {
    what: string
    as: string
    without?: string
    /** The server opens none to this person */
    unopened?: true
    /** The server has no words for what is to come */
    unworded?: true
    favours?: true
    told: string[]
    offers?: string[]
  }
  // Two surveys play a part: `k1survey` is open now and `k1menu` is still to come. Leaving one out
  // with `without` isolates the other's message, as for `u2`: both give three texts, either one
  // alone gives two.
  test.each<Case>([
    { what: 'offers what a user can answer', as: 'u1', without: 'k1menu', told: [], offers: ['k1survey'] },
    { what: 'tells first of what is to come', as: 'u1', told: [opens], offers: ['k1survey'] },
    { what: 'tells others what they miss', as: 'u2', told: [active, opens, favour] },
    { what: 'tells others what they miss now', as: 'u2', without: 'k1menu', told: [active, favour] },
    { what: 'asks others to favour the company in time', as: 'u2', without: 'k1survey', told: [opens, favour] },
    { what: 'has none for a user who gets none', as: 'u1', unopened: true, without: 'k1menu', told: [none] },
    { what: 'tells a user who gets none what is to come', as: 'u1', unopened: true, told: [opens] },
    { what: 'is never silent', as: 'u1', unopened: true, unworded: true, told: [none] },
    {
      what: 'says so if none opens to others who then favour the company',
      as: 'u2',
      without: 'k1survey',
      favours: true,
      told: [opens, favour, none],
    },
  ])('$what', async ({ as, without, unopened, unworded, favours = false, told, offers }) => {
    const { tap, town } = await visit('k1', { as })
    if (unworded) delete town.texts.scheduledSurveysWhenUnfav
    // Done after the page has loaded, so the page still treats the person as one who favours the
    // company, and the expected texts hold no request to do so, while the town opens no survey.
    if (unopened) town.people.find(({ user }) => user.id === as)!.favourites = []
    town.surveys = town.surveys.filter(({ id }) => id !== without)
    const later = town.surveys.find(({ id }) => id === 'k1menu')
    // Months count from zero, so 2 is March, and the time is local; dividing by 1000 turns
    // milliseconds into the seconds the town stores.
    if (later) later.start = new Date(2030, 2, 7, 9, 5, 0).getTime() / 1000
    const heard = answerDialogs(favours)
    const done = tap('Surveys')
    // With something to offer, the tap stays pending while the choice is open, so only the dialog
    // can be waited for. Without an offer the tap runs to its end, after which every text has been
    // told.
    await (offers ? vi.waitUntil(() => openDialogs.length) : done)
    expect(heard).toEqual(told)
    const { choices = [] } = (openDialogs[0]?.props ?? {}) as { choices?: { value: string }[] }
    expect(choices.map(({ value }) => value)).toEqual(offers ?? [])
  })

  test('opens to whoever favours the company, and says so to whoever has answered all', async () => {
    const { tap, town } = await visit('k1', { as: 'u2' })
    town.surveys = town.surveys.filter(({ id }) => id !== 'k1menu')
    answerDialogs(true)
    const done = tap('Surveys')
    await vi.waitUntil(() => openDialogs.length)
    // Checked while the choice is still open: the favourite is stored before a survey is picked.
    expect(town.people.find(({ user }) => user.id === 'u2')!.favourites).toContain('k1')
    openDialogs[0]!.close('k1survey')
    await done
    expect(current.params.surveyId).toBe('k1survey')

    town.surveys.find(({ id }) => id === 'k1survey')!.answeredBy.push('u2')
    const told = answerDialogs()
    await tap('Surveys')
    // Checks both at once: exactly one text was told, and no choice was left open.
    expect([told, openDialogs]).toEqual([[expect.stringContaining('answered all')], []])
  })

  test('is offered once, however often it was tapped', async () => {
    const { tap } = await visit('k1', { as: 'u1' })
    const told = answerDialogs()
    // Neither tap is awaited, so the second arrives while the first is still at work and must not
    // bring a second notice or a second choice.
    void tap('Surveys')
    void tap('Surveys')
    await vi.waitFor(() => expect(openDialogs).toHaveLength(1))
    expect(told).toHaveLength(1)
  })

  test('opens the one that was picked, and offers it again when that fails', async () => {
    const { tap, faults } = await visit('k1', { as: 'u1', from: 'aroundnewcommcustdetails' })
    const told = answerDialogs()
    const done = tap('Surveys')
    await vi.waitFor(() => expect(openDialogs).toHaveLength(1))
    // Added only once the choice is open, so the single failure hits the lookup of the picked
    // survey and not an earlier request. With `times: 1` the second pick gets through.
    faults.push({ match: 'surveys/endUserId', fail: 'offline', times: 1 })
    openDialogs[0]!.close('k1survey')
    await vi.waitFor(() => expect(told).toHaveLength(2))
    await vi.waitFor(() => expect(openDialogs).toHaveLength(1))
    openDialogs[0]!.close('k1survey')
    await done
    expect(current.name).toBe('serveychannel')
    expect(current.params).toEqual({ ID: 'k1', channelid: 'k1surveys', surveyId: 'k1survey' })
    // The survey that was looked up is handed to the next screen through the context, as the
    // parameters carry only its id.
    expect(context.surveydata).toMatchObject([{ survey: { id: 'k1survey' } }])
    expectKept({ IndivudualAllCoupon: 'aroundcommcust', Pagefrom: 'aroundnewcommcustdetails' })
  })

  test.each<[from: CompanyPage, logged: number]>([
    ['favouritecustomersdetails', 0],
    ['restrictadvancecustomerdetails', 1],
  ])('has single surveys; one that cannot be looked up on %s is logged %i times', async (from, logged) => {
    const { screen, faults } = await visit('k1', { as: 'u1', from })
    // Calls the action directly instead of using `tap`, so `events` isn't emptied between the two
    // attempts and the counts add up.
    const openSurvey = () => run(screen.page as OpenCompany, ['Surveychannel', 'k1survey', 'k1surveys', 'Your visit'])
    answerDialogs()
    events = []
    faults.push({ match: 'surveys/endUserId', fail: 'offline', times: 1 })
    await openSurvey()
    expect([current.name, events.length]).toEqual([from, logged])
    await openSurvey()
    // The successful attempt adds one event on either screen: from 0 to 1 on the favourites, and
    // from 1 to 2 on the restricted page, where the failed attempt was logged as well.
    expect([current.name, events.length]).toEqual(['serveychannel', logged + 1])
  })
})
