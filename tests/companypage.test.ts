/*
 * Exercises the company page in a sandbox town: its menu as rows and tiles, list or grid view,
 * late and failed replies, contacts, the favourite heart, addresses and links. Before each test a
 * town is opened for user u1; tests about somebody else open another over it. The helpers first go
 * to a screen with a company's ID and then open the page there. Results are read from the screen
 * and from the shared context, preferences and current screen that a tap leaves changed.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { companypage } from '../src/areas/companypage/companypage'
import { menuOf, type MenuRow } from '../src/areas/companypage/menu'
import type { CompanyPageData } from '../src/areas/companypage/page'
import { followLink } from '../src/links/followlink'
import { inAppBrowser } from '../src/platform/browser'
import { contact } from '../src/platform/contact'
import { directions } from '../src/platform/directions'
import { hhmmss } from '../src/rules/filters'
import type { ChannelMenuItem, ImageChannel } from '../src/services/customer/company'
import type { PublicChannel } from '../src/services/records'
import { context } from '../src/shell/context'
import { openDialogs } from '../src/shell/dialogs'
import { current, go } from '../src/shell/go'
import { preferences } from '../src/shell/preferences'
import type { CompanyPage } from '../src/shell/companypages'
import { fillMarkup } from '../src/ui/parsestyle'
import { answerDialogs, openScreen, openTown } from './town'

/**
 * The town from beforeEach. A test that calls openTown again does not reassign this, so it has to
 * push its faults to the town it got back.
 */
let sandbox: Awaited<ReturnType<typeof openTown>>
beforeEach(async () => {
  sandbox = await openTown({ as: 'u1' })
})

/**
 * Returns without waiting for the replies, for tests that close the page early or expect loading
 * to fail.
 */
async function open(company: string, from: CompanyPage = 'customerdetails') {
  await go(from, { ID: company })
  return openScreen(companypage)
}
/**
 * Retries until Customer is there and the page has settled. A company that cannot be loaded would
 * run into the timeout here, so such tests use open.
 */
async function opened(company: string, from?: CompanyPage) {
  const { screen } = await open(company, from)
  await vi.waitFor(() => expect(screen.page.Customer && screen.settled).toBe(true))
  return screen
}
const labels = (rows: MenuRow[]) => rows.map(({ label }) => label)

describe('the menu', () => {
  const everybody = ['Coupons', 'Surveys', 'Maps & Directions', 'Transactions']
  // The last two columns are labels that must be there and labels that must not. Extra labels
  // pass, and whole labels are compared: withholding 'Point of Sale' does not forbid 'Premium
  // Point of Sale'.
  test.each([
    ['a visitor', undefined, 'k1', everybody, ['Scan and Pay', 'Point of Sale']],
    ['a user', 'u1', 'k1', [...everybody, 'Scan and Pay'], ['Point of Sale', 'All Company Transactions']],
    ['a clerk', 'u4', 'k1', ['Scan and Pay', 'Point of Sale'], ['All Company Transactions']],
    ['an administrator', 'u5', 'k1', ['Point of Sale', 'All Company Transactions'], ['Premium Point of Sale']],
    ['the phone of a premium till', 'u5', 'k3', ['Premium Point of Sale'], ['Point of Sale', 'Maps']],
    ['a ticket reader', 'u5', 'k43', ['Events', 'Tickets', 'Ticket Reader'], ['Voter Information']],
    ['a voter', 'u1', 'k41', ['Voter Information'], ['Ticket Reader', 'Coupons']],
  ])('offers %s what is theirs, as list and grid alike', async (_, as, company, offered, withheld) => {
    await openTown({ as })
    const { menu, tiles } = await opened(company)
    expect(labels(menu)).toEqual(expect.arrayContaining(offered))
    expect(labels(menu).filter((label) => withheld.includes(label))).toEqual([])
    expect(labels(tiles)).toEqual(labels(menu))
  })

  const channel = (type: string, name: string, more: Partial<PublicChannel> = {}): PublicChannel => ({
    id: name,
    name,
    type,
    status: 'yes',
    ...more,
  })
  // Positions are texts: compared as texts, '10' would come before '9'. The channel of type
  // 'other' has the lowest position, yet it is expected in no result.
  const publicChannels = [
    channel('Text', 'text'),
    channel('FunctionalText', 'functional text'),
    channel('Text', 'closed', { status: 'no' }),
    channel('Social', 'tenth', { link: 'example.com', channelType: 'default', channelPosition: '10' }),
    channel('Social', 'ninth', { link: 'example.com', channelType: 'functional', channelPosition: '9' }),
    channel('Social', 'other', { link: 'example.com', channelType: 'other', channelPosition: '1' }),
  ]
  const entry = (type: string, priority: string, flag: string | boolean = 'true'): ChannelMenuItem => ({
    type,
    priority,
    flag,
  })
  // Each row pairs a menu order with the exact labels expected, in sequence. Priorities count as
  // whole numbers: 2.7 and 2.1 both mean place 2, so the two entries keep the order they were
  // given in, although 2.1 is smaller. In the first case eventTickets has the first place but adds
  // no label, because the page below holds nothing for it.
  test.each<[why: string, menuOrder: ChannelMenuItem[], shown: string[], status?: string]>([
    [
      '10 comes after 9',
      [entry('couponsEnable', '10'), entry('eventTickets', '1'), entry('Social', '9')],
      ['ninth', 'tenth', 'Coupons'],
    ],
    [
      '2.7 and 2.1 are one place',
      [entry('couponsEnable', '2.7'), entry('myTransacrionsEnable', '2.1')],
      ['Coupons', 'Transactions'],
    ],
    [
      'only the text "true" shows an entry',
      [entry('couponsEnable', '1', true), entry('informationChannel', '2', 'false')],
      [],
    ],
    ['but voters need none', [entry('PrivateChannel', '1', 'false')], ['voters']],
    ['closed channels stay hidden', [entry('informationChannel', '1')], ['text', 'functional text']],
    ['a channel that was given no name hides no other', [entry('serviceChannelEnable', '1')], ['', 'videos']],
    ['surveys need a new one', [entry('surveys', '1')], []],
    ['unknown kinds show nothing', [entry('constructor', '1'), entry('later', '2')], []],
    ['nothing of a closed company', [entry('couponsEnable', '1')], [], 'Inactive'],
  ])('%s', (_, menuOrder, shown, commCustStatus = 'Active') => {
    // Holds just what the cases need, hence the cast. The old survey without a new one must yield
    // no row, and the null label must come out as an empty text beside 'videos'.
    const page = {
      Customer: { id: '1', commCustName: 'C', commCustStatus, publicChannels, menuOrder },
      SurveyChannels: [{ id: 's', name: 'survey' }],
      newSurveyChannels: [],
      ServiceChannels: [
        { id: 'a', lable: 'videos' },
        { id: 'b', lable: null },
      ],
      PVMprivatechannel: [{ id: 'v', commCustId: '1', channelLabelName: 'voters' }],
    } as unknown as CompanyPageData
    expect(labels(menuOf(page))).toEqual(shown)
  })
})

test('a right that is known only once the menu is on show moves no row or tile under the finger', async () => {
  const screen = await opened('k1')
  const before = labels(screen.menu)
  // Replacing the channels once the page has settled takes 'Pictures' away and brings a new entry.
  // That entry must come last, whatever place the menu order gives it, while the others keep their
  // sequence.
  screen.page.ImageChannels = [{ id: 'late', channelLable: 'Late pictures' }] as ImageChannel[]
  const after = [...before.filter((label) => label !== 'Pictures'), 'Late pictures']
  expect([labels(screen.menu), labels(screen.tiles)]).toEqual([after, after])
})

// 'default' and undefined leave the decision to the company, whereas an empty text means grid even
// for k3, whose own view is a list. An explicit choice overrides the company either way.
test.each([
  // the company's own view is a grid for k1 and a list for k3
  ['k1', 'default', true],
  ['k3', 'default', false],
  ['k3', undefined, false],
  ['k3', '', true],
  ['k1', 'List View', false],
  ['k3', 'Grid View', true],
])('%s opens for somebody who chose %o as a grid: %s', async (company, choice, grid) => {
  // Has to be set before the page opens, and relies on u1 being signed in.
  context.CURRENT_USER!.endUser_channel_view_type = choice
  expect((await opened(company)).gridView).toBe(grid)
})

test('what arrives late for one company changes nothing for the next', async () => {
  // Holds back k1's reply about the user and the first till check. With times: 1 the delay is used
  // up by one call, so a later check is answered without it.
  await openTown({ as: 'u5' }).then(({ faults }) => {
    faults.push({ match: 'commcusts/k1/endUserId', delay: 60 }, { match: 'validatePOSMember', delay: 60, times: 1 })
  })
  const first = await open('k1')
  first.close()
  await opened('k3')
  // Outlasts the 60 ms delays, so that the replies meant for k1 have arrived before the shared
  // state is compared. Without this wait the test could pass too early.
  await new Promise((resolve) => setTimeout(resolve, 80))
  expect(context).toMatchObject({ CURRENT_CUSTOMER: { id: 'k3' }, PrePOSID: 'k3pos', POSID: undefined })
  expect(preferences.IndivudualCommcustId).toBe('k3')
})

test('a company that could not be loaded is asked for again, with all that it offers', async () => {
  // An empty match is part of every call, so nothing at all can be loaded.
  sandbox.faults.push({ match: '', fail: 'offline' })
  const { screen } = await open('k41')
  await vi.waitFor(() => expect(screen.failed).toBe(true))
  // Empties the array in place, because the sandbox keeps using this same array.
  sandbox.faults.length = 0
  await screen.load()
  expect(screen.failed).toBe(false)
  expect(labels(screen.menu)).toEqual(expect.arrayContaining(['Surveys', 'Voter Information']))
})

test('the list of favourites is made for users: a visitor sees a grid, and is only told to register', async () => {
  await openTown()
  // A stored wish for a list must not count here, since nobody is signed in.
  context.Endusergridviewflag = 'List View'
  const told = answerDialogs(true)
  const { gridView, choose } = await opened('k3', 'favouritecustomersdetails')
  // The label is empty because the tap alone says what to do. Even though the dialog is answered
  // with true, the visitor stays on the same screen.
  await choose({ label: '', tap: ['toggleFavourite'] })
  expect([gridView, told, current.name]).toEqual([
    true,
    ['Please register to select as a favorite'],
    'favouritecustomersdetails',
  ])
})

/** Presses a button of the dialog on show, once there is one. */
async function answerModal(answer?: string) {
  await vi.waitFor(() => expect(openDialogs).toHaveLength(1))
  // Closing without an answer stands for Cancel.
  openDialogs[0]!.close(answer)
}

describe('reaching a company', () => {
  const ways = (types: string[]) =>
    types.map((type) => ({ type, status: 'yes', name: type, phoneNumber: '1', emailId: 'a@b', smsNumber: '2' }))
  // Email comes last wherever it is offered. Phone leads when there is one, and sms then precedes
  // chat; without Phone these two keep the order in which they were offered. 'SMS' and 'sms' count
  // as the same kind.
  test.each<[offered: string[], shown: string[]]>([
    [
      ['chat', 'Email', 'SMS', 'Phone'],
      ['Phone', 'sms', 'chat', 'Email'],
    ],
    [
      ['chat', 'Email', 'sms'],
      ['chat', 'sms', 'Email'],
    ],
    [
      ['sms', 'chat'],
      ['sms', 'chat'],
    ],
    [[], []],
  ])('with %o shows %o', async (types, shown) => {
    const screen = await opened('k1')
    screen.page.Customer!.commuChannels = ways(types) as never
    expect(screen.contacts.map(({ kind }) => kind)).toEqual(shown)
  })

  test('calls and writes to what was chosen, and to nobody after Cancel', async () => {
    const reached: string[] = []
    vi.spyOn(contact, 'call').mockImplementation((number) => void reached.push(number))
    vi.spyOn(contact, 'mail').mockImplementation((...mail) => void reached.push(mail.join()))
    const screen = await opened('k1')
    // Answers are positions counted from 0, given as texts: '1' takes the second number and '0'
    // the first mail address. The undefined answer in between must add nothing to reached.
    for (const [kind, answer] of [
      ['Phone', '1'],
      ['Phone', undefined],
      ['Email', '0'],
    ] as const) {
      // Not awaited yet: the promise ends only after the dialog is answered, so awaiting it here
      // would block the test.
      const done = screen.contact(kind)
      await answerModal(answer)
      await done
    }
    expect(reached).toEqual(['(242) 322-0002', 'hello@conchcorner.example,Write to Conch Corner'])
  })
})

describe('the heart', () => {
  const heart: MenuRow = { label: '', tap: ['toggleFavourite'] }
  test('turns once the server has agreed, and leaves its marks once that was read', async () => {
    const screen = await opened('k2', 'favouritecustomersdetails')
    const told = answerDialogs(true)
    await screen.choose(heart)
    expect(told).toEqual(['Thank you for making us your fav.. stay tune you will get notifications'])
    // The shared customer has to carry the new state too, not just the page.
    expect(context.CURRENT_CUSTOMER).toMatchObject({ id: 'k2', endUserFav: true })
    expect(preferences.IndivudualAllCoupon).toBe('favcommcust')
    await screen.choose(heart)
    expect(screen.page.Customer!.endUserFav).toBe(false)
  })
  test('leaves alone what was tapped after it', async () => {
    const screen = await opened('k20')
    answerDialogs()
    sandbox.faults.push({ match: 'block', delay: 60 })
    // Left running on purpose, so that chat is tapped while the heart is still at work.
    void screen.choose(heart)
    await screen.contact('chat')
    expect(current.name).toBe('commcustchat')
  })
  test('keeps what was tapped from a link that was followed before it', async () => {
    const screen = await opened('k20')
    answerDialogs(true)
    sandbox.faults.push({ match: 'commCustId/k6', delay: 50 })
    // The link starts first and its reply is held for 50 ms. Its late arrival, covered by the 80
    // ms wait below, must not move the user off the screen.
    const slow = followLink('internal', "mcommercedashboard-({'c':'k6'})")
    await screen.choose(heart)
    await slow
    await new Promise((resolve) => setTimeout(resolve, 80))
    expect(current.name).toBe('customerdetails')
  })
  test('turns without a word for whoever has left', async () => {
    const { screen, close } = await open('k2')
    // Keeps the page object, because it is checked after the screen has closed.
    const { page } = screen
    await vi.waitFor(() => expect(page.Customer).toBeDefined())
    const told = answerDialogs()
    sandbox.faults.push({ match: 'endUserFavoirtes/add', delay: 30 })
    void screen.choose(heart)
    await go('customerdetails', { ID: 'k1' })
    close()
    // The server's answer still reaches the old page, but it may neither open a dialog nor leave a
    // mark in the preferences.
    await expect.poll(() => page.Customer!.endUserFav).toBe(true)
    expect([told, preferences.IndivudualAllCoupon]).toEqual([[], ''])
  })
  test('stays as it was when the call fails', async () => {
    const screen = await opened('k2')
    sandbox.faults.push({ match: 'endUserFavoirtes/add', fail: 500 })
    // Resolves even though the call fails: a rejection would end the test here.
    await screen.choose(heart)
    expect([screen.page.Customer!.endUserFav, preferences.IndivudualAllCoupon]).toEqual([false, ''])
  })
})

// The latitude is 26.5 when the page opens and 26.6 at the tap. From customerdetails the route
// starts where the user was at the opening; from the other screen it starts where the user is now.
test.each<[CompanyPage, start: number]>([
  ['customerdetails', 26.5],
  ['aroundnewcommcustdetails', 26.6],
])('%s lists the nearest address first, and leads there from %d', async (from, start) => {
  const navigate = vi.spyOn(directions, 'navigate').mockImplementation(() => {})
  Object.assign(context, { PositionValue: 'located', CurrentLatitude: 26.5, CurrentLongitude: -78.6 })
  const { addresses } = sandbox.town.companies.find(({ id }) => id === 'k1')!
  // Goes in between the two real addresses. Having no position, it must sink to the end with an
  // empty distance instead of upsetting the sorting.
  addresses.splice(1, 0, { text: 'Nowhere', position: [] as never })
  const { menu, choose } = await opened('k1', from)
  const maps = menu.find(({ label }) => label === 'Maps & Directions')!
  // From 26.5, -78.6 to 26.5136, -78.6362 is about 0.94 miles north and 2.24 miles west, which
  // makes 2.43 in a straight line.
  expect(maps.rows).toMatchObject([
    { label: 'Port Lucaya, Freeport, Grand Bahama, Bahamas', value: '2.43 Miles' },
    { label: 'Arawak Cay, Nassau, New Providence, Bahamas' },
    { label: 'Nowhere', value: '' },
  ])
  context.CurrentLatitude = 26.6
  const done = choose(maps)
  await answerModal('0')
  await done
  expect(navigate).toHaveBeenCalledWith([26.5136, -78.6362], [start, -78.6])
})

test('links of a company lead out, or on to screens that know the way back', async () => {
  const out = vi.spyOn(inAppBrowser, 'open').mockResolvedValue()
  const { menu, choose } = await opened('k1', 'aroundnewcommcustdetails')
  const tap = (label: string) => choose(menu.find((row) => row.label === label)!)
  await tap('Follow us')
  await tap('About credits')
  expect(out.mock.calls).toEqual([['https://example.com'], ['https://example.com']])
  await tap('Stay the night')
  expect([current.name, current.params.ID]).toEqual(['imagechannel', 'k24'])
  // These marks tell the next screen where the user came from; the last one keeps k1 although the
  // screen now shows k24.
  expect([preferences.IndivudualAllCoupon, preferences.Globallinks, preferences.AppPageGlobalCommcustID]).toEqual([
    'aroundcommcust',
    'Around',
    'k1',
  ])
})

// Hours neither wrap into days nor stop at two digits: 360,000 seconds are 100 hours. In templates
// the markup itself stays while inserted values are escaped, the characters $& are taken literally
// rather than as a replacement pattern, and an unknown name leaves nothing.
test.each([
  [hhmmss(59), '00:00:59'],
  [hhmmss('75'), '00:01:15'],
  [hhmmss(3600), '01:00:00'],
  [hhmmss(360_000), '100:00:00'],
  [fillMarkup('<b>{{ who.name }}</b>{{ nothing }}', { who: { name: '<i>$&' } }), '<b>&#60;i&#62;$&#38;</b>'],
])('texts of templates: %s', (text, expected) => expect(text).toBe(expected))
