/*
 * Checks the screens that find companies, products and residents, on a fake clock and with a
 * sandbox of known places around one position. Most tests call open, which prepares the sandbox
 * and position and then shows the screen; show alone opens a screen again in the same sandbox
 * after a test has changed something. Searches wait before they ask, so a call is often left
 * unawaited and pass moves the clock until the answer is in. Results are read from the shown list,
 * the map, the page that was reached, or the requests that the sandbox has recorded.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { companies } from '../sandbox/town/companies'
import { around } from '../src/areas/categories/around'
import { channellist } from '../src/areas/categories/channellist'
import { productsearch } from '../src/areas/categories/productsearch'
import { groupOf, residential } from '../src/areas/categories/residential'
import { userhome } from '../src/areas/categories/userhome'
import { allentries } from '../src/areas/customers/allentries'
import { favouritecustomers } from '../src/areas/customers/favouritecustomers'
import { merchants } from '../src/areas/customers/merchants'
import { voicesearch } from '../src/areas/customers/voicesearch'
import { position } from '../src/platform/position'
import { speech } from '../src/platform/speech'
import { METRES_PER_MILE } from '../src/rules/distances'
import { context } from '../src/shell/context'
import { current, go, stepBack } from '../src/shell/go'
import { locateAgain } from '../src/shell/position'
import { preferences } from '../src/shell/preferences'
import { user } from '../src/shell/session'
import type { StateName } from '../src/shell/states'
import { answerDialogs, nassau, openScreen, openTown } from './town'

let sandbox: Awaited<ReturnType<typeof openTown>>
/**
 * Moves the fake clock and lets waiting promises run. Even with 0 milliseconds it lets answers
 * that are already due arrive, which is why it follows nearly every step.
 */
const pass = (milliseconds = 0) => vi.advanceTimersByTimeAsync(milliseconds)
/**
 * Gives the recorded requests that contain a piece of text, counted from the opening of the
 * current sandbox.
 */
const asked = (piece: string) => sandbox.calls.filter((call) => call.includes(piece))

// The clock has to be fake before a screen is opened, as its timers would otherwise run in real
// time and pass could not move them.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const located = { CurrentLatitude: nassau.latitude, CurrentLongitude: nassau.longitude, PositionValue: nassau }
const screens = { allentries, around, channellist, favouritecustomers, merchants, voicesearch, residential }
const states: Record<keyof typeof screens, StateName> = {
  allentries: 'advancedsearch',
  around: 'around',
  channellist: 'appapgechannelslistpage',
  favouritecustomers: 'favouritecustomers',
  merchants: 'restrictedompanieslist',
  voicesearch: 'Voicesearch',
  residential: 'residentialpage',
}

async function open<K extends keyof typeof screens>(
  name: K,
  { as, extra = 0, at = located, type }: { as?: string; extra?: number; at?: object; type?: string } = {},
) {
  // The order matters: companies and position must stand before show, since the screen begins to
  // load as soon as it opens. The extra companies serve to fill more than one page.
  sandbox = await openTown({ as })
  sandbox.town.companies = companies(extra)
  Object.assign(context, at)
  return show(name, type)
}
async function show<K extends keyof typeof screens>(name: K, type?: string) {
  // The cast picks one state whose parameters include a type, so that a single call fits every
  // name in the table.
  await go(states[name] as 'appapgechannelslistpage', { type: type ?? '' })
  const { screen } = openScreen(screens[name] as () => ReturnType<(typeof screens)[K]>)
  await pass()
  return screen
}
/** These marks as they stand now */
const standing = (marks: object) =>
  Object.fromEntries(Object.keys(marks).map((key) => [key, preferences[key as keyof typeof preferences]]))
/**
 * The names in the order shown, so a comparison checks the sorting as well as the matches.
 */
const names = ({ list }: { list: { shown: { commCustName: string }[] } }) =>
  list.shown.map(({ commCustName }) => commCustName)

describe('every list of companies', () => {
  const nearest = ['DistanceOrder', 'Straw Market Online']
  test.each([
    ['allentries', { as: 'u1' }, [150, 300], 'reef', 999, ['Outer Reef Trust', 'Reef Keepers'], nearest],
    ['allentries', {}, [150, 300], 'reef', 1999, ['Outer Reef Trust', 'Reef Keepers'], nearest],
    ['around', {}, [150, 300], 'bank', 0, ['Royal Palm Bank'], ['Alphabeticalorder', 'Androsia Cloth House']],
    [
      'channellist',
      { type: 'scanAndPay' },
      [300, 600],
      'market',
      0,
      ['Straw Market Online', 'Mangrove Market'],
      nearest,
    ],
    ['merchants', { as: 'u4' }, [4, 4], 'market', 999, ['Straw Market Online', 'Mangrove Market'], nearest],
    [
      'favouritecustomers',
      { as: 'u1' },
      [3, 3],
      'fritters',
      0,
      ['Conch Corner'],
      ['Alphabeticalorder', 'Casuarina Inn'],
    ],
  ] as const)('%s for %o pages, searches and orders', async (name, who, pages, word, wait, found, emptied) => {
    // Columns after the options: records after the first and second page, the word, the last
    // millisecond without a result, the names found, and the order with its first name once the
    // box is emptied.
    const { search } = await open(name, { ...who, extra: 600 })
    // The first radius around the user does not hold enough companies for two pages, so it is
    // widened here.
    if (name === 'around') await search.update('10.00 Miles')
    const first = search.list.records.length
    // Lists of 4 or 3 companies have ended with their first page, and their count stays the same.
    if (!search.list.ended) await search.list.next()
    expect([first, search.list.records.length]).toEqual(pages)

    // Three letters are too few: even after five seconds nobody is shown.
    void search.searchdata(word.slice(0, 3))
    await pass(5000)
    expect(names(search)).toEqual([])
    void search.searchdata(word)
    const early = names(search)
    await pass(wait)
    // A wait of 999 means that there is still nothing at 999 milliseconds and a result at 1000.
    // Where the wait is 0 the second value is 0 by itself, and the single millisecond below has to
    // be enough.
    expect([early, wait && names(search).length]).toEqual([[], 0])
    await pass(1)
    expect(names(search)).toEqual(found)

    void search.orderBy('Alpha')
    await pass(1000)
    expect(names(search)).toEqual(found.toSorted())
    void search.searchdata('')
    await pass(1000)
    // Emptying the box also drops the alphabetical order chosen above and returns to the order in
    // which the list began.
    expect([search.view.order, names(search)[0]]).toEqual(emptied)
  })
})

describe('all entries', () => {
  test.each([
    ['a user', 'u1', located, '25.00 Miles', ['/25.00 /WithLimitRange', '/25.00 /range']],
    ['a user who wants all', 'u1', located, 'ALL', ['/30000/WithLimitRange', '/30000/range']],
    ['a user who is nowhere', 'u1', {}, 'ALL', ['/0/0/30000/WithLimitRange', '/0/0/0/range']],
    ['a visitor', undefined, located, '', ['/30000/withLimitRange', '/30000/range']],
  ])('reach as far as %s wants', async (_, as, at, radius, paths) => {
    const { search } = await open('allentries', { as, at })
    if (as) {
      context.CURRENT_USER!.radius = radius
      // The radius is changed after the screen has loaded, so it is asked to load again. A visitor
      // has no user in the context and keeps the widest reach.
      void search.load()
    }
    void search.searchdata('reef')
    await pass(2000)
    // The piece leaves out the first letter because users and visitors have paths that differ in
    // its case. '25.00 Miles' goes out as '25.00 ' with its space, and 'ALL' as 30000.
    expect([asked('imitRange').at(-1), asked('/range')[0]]).toEqual(paths.map((path) => expect.stringContaining(path)))
  })

  test('follow a new radius, which is the user’s own once it is saved', async () => {
    const screen = await open('allentries', { as: 'u1' })
    void screen.search.searchdata('reef')
    await pass(2000)
    void screen.update('5.00 Miles')
    await pass(1000)
    // Outer Reef Trust lies within 5 miles and Reef Keepers does not, so one of the two names is
    // left.
    expect([names(screen.search), user()!.radius]).toEqual([['Outer Reef Trust'], '5.00 Miles'])

    const told = answerDialogs()
    // Saving fails this time, yet the list follows the new radius and shows both names again. The
    // user's own radius stays at the last value that was saved, 5 miles.
    sandbox.faults.push({ match: 'PUT', fail: 500 })
    void screen.update('25.00 Miles')
    await pass(1000)
    expect([names(screen.search).length, screen.radius, user()!.radius]).toEqual([2, '25.00 Miles', '5.00 Miles'])
    expect(told).toEqual(['Your radius of interest could not be saved. It holds for this list only.'])
  })

  test('count taps on a company, for its page too', async () => {
    const screen = await open('allentries', { as: 'u1' })
    for (const count of [1, 2]) {
      await screen.ClickedOnCustomer(screen.search.list.shown[0]!)
      await pass()
      // The second tap raises the count of the same visit from 1 to 2 and adds no second entry.
      expect(sandbox.town.visits).toMatchObject([{ endUserId: 'u1', categoryId: 'Advance Search', count }])
    }
    expect([current.name, context.CategoryName]).toEqual(['advancecustomerdetails', 'Advance Search'])
  })

  test('show a visitor what was said, by name', async () => {
    const listen = vi.spyOn(speech, 'listen').mockResolvedValue(['market'])
    const { search } = await open('allentries')
    void search.speech.startSpeech()
    await pass(1000)
    // For a visitor the matches stand by name, whereas the same word in a list ordered by distance
    // puts Straw Market Online first.
    expect(names(search)).toEqual(['Mangrove Market', 'Straw Market Online'])
    listen.mockRestore()
  })
})

describe('around me', () => {
  test('a category that a new radius does not hold gives way to all, in list and map', async () => {
    const screen = await open('around')
    const { search } = screen
    void screen.update('10.00 Miles')
    await pass()
    void screen.Categoryupdate('c5')
    await pass()
    expect(names(search)).toContain('Poinciana Hotel')
    void screen.update('1.00 Miles')
    // Read before the answer for 1 mile is in: the chosen category is still offered, so the
    // selection does not vanish while loading. Once the answer shows no company in it, the view
    // falls back to 'all'.
    expect(screen.categories.map(({ text }) => text)).toEqual(['All', 'Hotels'])
    await pass()
    expect([search.view.category, names(search)[0]]).toEqual(['all', 'Straw Market Online'])
  })

  test('the map numbers on, ten at a time, until nobody is left', async () => {
    const { search } = await open('around')
    const all = search.list.records.length
    void search.mapviewnormal()
    await pass()
    expect(search.map!.pins).toHaveLength(10)
    expect(search.map!.drawing!.metres).toBeCloseTo(1.91 * METRES_PER_MILE)
    await pass(20_000)
    expect(search.map!.pins.map(({ number }) => number)).toEqual(Array.from({ length: all }, (_, place) => place + 1))
    // One request filled the list, then came one for each ten pins and a last one that added
    // nobody. With 23 companies that would be 1 + 3 + 1 = 5.
    expect(asked('/all/distanceOrder')).toHaveLength(1 + Math.ceil(all / 10) + 1)
  })

  test.each([
    ['sees who is near now', 2000, 26.5285],
    ['waits but a moment for the position', 20_000, nassau.latitude],
  ])('whoever has just come back to the app %s', async (_, wait, latitude) => {
    // Opens the sandbox directly and not through open, because the search for the position has to
    // be under way before the screen starts.
    sandbox = await openTown()
    Object.assign(context, located)
    Object.assign(position, {
      // The position arrives after the given wait. 2000 milliseconds fall within the four seconds
      // that pass below, so the new latitude is used; 20,000 do not, and the stored one has to
      // serve.
      current: () => new Promise((found) => setTimeout(found, wait, { ...nassau, latitude: 26.5285 })),
      watch: () => () => {},
    })
    void locateAgain(true)
    const { search } = await show('around')
    void search.mapviewnormal()
    await pass(4000)
    // Comparing with every request for the list shows that none went out with the other latitude,
    // not even an early one.
    expect(asked(`/${latitude}/`)).toEqual(asked('/distanceOrder'))
    expect(search.map!.drawing!.centre[0]).toBe(latitude)
  })

  test('a step back finds as many pages as were there', async () => {
    const { search } = await open('around', { extra: 600 })
    await search.update('10.00 Miles')
    await search.list.next()
    const before = names(search)
    await go('aroundnewcommcustdetails', { ID: 'k1' })
    stepBack()
    await pass()
    // A new screen is built after the step back, so the two pages must come from what was kept
    // with the page and not from the old object.
    const { screen } = openScreen(around)
    await pass()
    expect(names(screen.search)).toEqual(before)
  })

  test('nobody near is asked for once more, but not at the opening', async () => {
    // Latitude 10 is far from every company. The opening asks once and accepts the empty answer,
    // while a change of radius that finds nobody asks a second time: 1 + 2 = 3.
    const screen = await open('around', { at: { ...located, CurrentLatitude: 10 } })
    expect(asked('/all/distanceOrder')).toHaveLength(1)
    sandbox.town.companies = []
    await screen.update('3.00 Miles')
    expect(asked('/all/distanceOrder')).toHaveLength(3)
  })

  test('companies with several places near are marked, and a tap says where they were found', async () => {
    const screen = await open('around')
    void screen.update('3.00 Miles')
    await pass()
    // The bakery has two places within 3 miles and still takes one row, with the number in count.
    const bakery = screen.search.list.shown.find(({ commCustName }) => commCustName === 'Guava Duff Bakery')!
    expect(bakery.count).toBe(2)
    await screen.ClickedOnCustomer(bakery)
    expect([current.name, current.params.ID, context.CategoryId]).toEqual([
      'aroundnewcommcustdetails',
      'k6',
      'Around New',
    ])
  })
})

test.each(['residential', 'favouritecustomers'] as const)(
  'the banners of "%s" are those of where the device is, whatever country home shows',
  async (name) => {
    await open(name, { as: 'u1', at: { ...located, Countrycode: 'DE' } })
    // The device is in 'BS' while the home page is set to 'DE'. The marks are set after the first
    // opening, so the screen is shown a second time to load its banners by them.
    Object.assign(preferences, { currentcountycode: 'BS', settabsCountrycode: 'DE' })
    const { banners } = await show(name)
    expect(new Set(banners.shown.map(({ country }) => country))).toEqual(new Set(['BS']))
    await go('categories')
    openScreen(userhome)
    // Opening home puts its own country back into the context, so the banners of the other screens
    // have not changed what home shows.
    expect([context.Countrycode, context.Countrycodefornewlook]).toEqual(['DE', 'DE'])
  },
)

describe('favourites', () => {
  test('are as far as their main address, and leave with their heart', async () => {
    const screen = await open('favouritecustomers', { as: 'u1' })
    const { list } = screen.search
    expect(list.shown.map(({ commCustName, distance }) => [commCustName, distance!.toFixed(2)])).toEqual([
      ['Conch Corner', '1.01'],
      ['Casuarina Inn', '1.50'],
      ['Island Light & Power', '1.52'],
    ])
    // Answers the question about removal with yes. The company leaves both the list on the screen
    // and the favourites stored in the sandbox.
    answerDialogs(true)
    await screen.toggleFavourite(list.shown[0]!)
    expect([names(screen.search).length, sandbox.town.people[0]!.favourites]).toEqual([2, ['k13', 'k24']])
    void screen.search.orderBy('Alpha')
    await pass(1000)
    // Still one request for the favourites: the new order is made from the records already held,
    // and the removed company does not return with it.
    expect([names(screen.search)[0], asked('endUserFavoirtes/enduserId').length]).toEqual(['Casuarina Inn', 1])
  })

  // Within 3 miles each favourite has one pin and the map reaches as far as the radius. With 'ALL'
  // a second address of Conch Corner gets its own pin, and the map has to reach 129.7 miles to
  // hold it.
  test.each([
    ['3.00 Miles', ['Conch Corner', 'Casuarina Inn', 'Island Light & Power'], 3],
    ['ALL', ['Conch Corner', 'Conch Corner', 'Casuarina Inn', 'Island Light & Power'], 129.7],
  ])('within %s stand on the map', async (radius, titles, reach) => {
    const { search } = await open('favouritecustomers', { as: 'u1' })
    void search.mapviewnormal()
    void search.update(radius)
    await pass()
    expect(search.map!.pins.map(({ title }) => title)).toEqual(titles)
    expect(search.map!.drawing!.metres).toBeCloseTo(reach * METRES_PER_MILE)
  })

  test('with an address that has no place keep the pins of all others', async () => {
    await open('favouritecustomers', { as: 'u1' })
    // An empty position has no coordinates to reckon with. The address is left out, and neither
    // the four other pins nor the reach of the map may suffer from it.
    sandbox.town.companies[0]!.addresses.push({ text: 'Somewhere', position: [] as never })
    const { search } = await show('favouritecustomers')
    void search.mapviewnormal()
    void search.update('ALL')
    await pass()
    expect(search.map!.pins).toHaveLength(4)
    expect(search.map!.drawing!.metres).toBeCloseTo(129.7 * METRES_PER_MILE)
  })

  test('that did not come can be asked for again', async () => {
    const opening = open('favouritecustomers', { as: 'u1' })
    await pass()
    const { search } = await opening
    // Added after the first screen has loaded, so the failure meets the second one. It holds for
    // one request, which lets next succeed and bring the three favourites.
    sandbox.faults.push({ match: 'endUserFavoirtes', fail: 500, times: 1 })
    const again = await show('favouritecustomers')
    expect([search.list.failed, again.search.list.failed]).toEqual([false, true])
    await again.search.list.next()
    expect(names(again.search)).toHaveLength(3)
  })
})

describe('the search of the whole app', () => {
  // The word is handed over in the context, as the screen takes it from there when it opens.
  const search = (vcommCustName: string, as?: string, more = {}) =>
    open('voicesearch', { as, at: { ...located, vcommCustName, ...more } })

  // After the user come the number of companies, the names of categories and whether a company
  // lies too far away. isEmpty speaks of companies alone: 'shop' finds a category and is still
  // empty.
  test.each([
    ['companies within the radius', 'reef', 'u1', 2, [], false],
    ['categories', 'shop', 'u1', 0, ['Shops'], false],
    ['a company beyond the radius', 'grace', 'u1', 0, [], true],
    ['the same for a visitor, who has no radius', 'grace', undefined, 1, [], false],
    ['nobody', 'zzz', 'u1', 0, [], false],
    ['nobody without a word', '', 'u1', 0, [], false],
  ])('finds %s', async (_, word, as, count, categories, isTooFar) => {
    const screen = await search(word, as)
    expect(screen).toMatchObject({ isTooFar, isEmpty: count === 0 })
    expect([names(screen).length, screen.data!.categories.map(({ categoryName }) => categoryName)]).toEqual([
      count,
      categories,
    ])
  })

  test.each([
    ['is told where it found nobody', 'zzz', [], true],
    ['is told where the companies failed too', 'reef', ['commcusts/endUserId'], true],
    ['hides no companies that were found', 'reef', [], false],
  ])('without its categories %s', async (_, word, more, told) => {
    // The first search just opens the sandbox. Faults and the new word are set afterwards, so they
    // meet the second opening and not the first.
    await search('', 'u1')
    for (const match of ['mobileappext/categories', ...more]) sandbox.faults.push({ match, fail: 500 })
    context.vcommCustName = word
    const screen = await show('voicesearch')
    // A failure is shown when no company was found. With two companies on the list the missing
    // categories go unmentioned.
    expect([screen.failed, names(screen).length]).toEqual([told, told ? 0 : 2])
  })

  test('leads to companies, which say where they were found, and to categories, and is there again on the way back', async () => {
    await search('', 'u1')
    await go('Voicesearch', {}, { context: { vcommCustName: 'market' } })
    const { screen } = openScreen(voicesearch)
    await pass()
    await screen.ClickedOnCustomer(screen.list.shown[0]!)
    expect([current.name, context.CategoryName]).toEqual(['advancecustomerdetailsDashboard', 'Advance Search'])
    // The word is cleared on purpose. The step back must restore it from the page that was left,
    // and not take what the context holds by then.
    context.vcommCustName = ''
    stepBack()
    await pass()
    expect(openScreen(voicesearch).screen.term).toBe('market')
  })
})

describe('the list of one type of channel', () => {
  // The mark that most of these pages get, so that they know where the user came from; the shop
  // page gets the company's id in its place.
  const paid = { Pagefrom: 'advancedetails' }
  // The type of the list decides which page a tap opens and under which names the ids are handed
  // over. Bill payments have two targets: one company leads to the verification of an account, the
  // other straight to its payment channel.
  test.each([
    ['donate', 'Reef Keepers', 'Donate', { commcustid: 'k35', publicchannelid: 'k35donations' }, paid],
    ['scanAndPay', 'Switcha & Co', 'scanandpaypage', { commcustid: 'k4', TypeofPOS: '' }, paid],
    ['scanandpremium', 'Johnnycake House', 'scanandpaypage', { commcustid: 'k3', TypeofPOS: 'premium' }, paid],
    ['billpayments', 'Clearwater Works', 'BillPaymentthirdpartyAccountverify', { commcustid: 'k14' }, paid],
    ['billpayments', 'Royal Palm Bank', 'BillPayment', { commcustid: 'k8', publicchannelid: 'k8bills' }, paid],
    ['events', 'Steelpan School', 'commcustevents', { ID: 'k55', publicId: 'k55events' }, paid],
    [
      'mcommerce',
      'Animal Haven',
      'mcommercedashboard',
      { commcustid: 'k37' },
      { EcommerceIndivudualCommcustId: 'k37' },
    ],
  ])('%s: %s opens %s', async (type, company, state, params, marks) => {
    const screen = await open('channellist', { as: 'u1', type })
    preferences.STATUS = '1'
    await screen.clickedonsectionitem(screen.search.list.shown.find(({ commCustName }) => commCustName === company)!)
    expect(current).toMatchObject({ name: state, params })
    expect(standing(marks)).toEqual(marks)
  })

  test('asks a visitor to register for events, and says so where a company has no channel', async () => {
    const told = answerDialogs()
    const screen = await open('channellist', { type: 'events' })
    const [first] = screen.search.list.shown
    await screen.clickedonsectionitem(first!)
    // A copy of the same company without channels. The visitor gets a different message for it,
    // and neither tap leaves the page.
    await screen.clickedonsectionitem({ ...first!, publicChannels: [] })
    expect(told).toEqual([
      'Please register to view the Page',
      `${first!.commCustName} does not offer this at the moment.`,
    ])
    expect(current.name).toBe('appapgechannelslistpage')
  })
})

describe('products of all shops', () => {
  async function search(text: string, as?: string) {
    await open('channellist', { as, type: 'mcommerce' })
    const ended = vi.fn()
    // The search sits within a page of shops and calls ended when its box is emptied, so the test
    // hands in a mock to count those calls.
    const { screen } = openScreen(() => productsearch(ended))
    screen.changeSearch(text)
    await screen.SubmitFormpro()
    // found is a function because the list changes with later searches, and a list taken here
    // would go stale.
    return { screen, ended, found: () => screen.list.shown.map(({ name }) => name) }
  }

  test('are ordered by today’s price, and narrowed to one shop for further searches too', async () => {
    const { screen, found, ended } = await search('tart')
    expect(found()).toEqual(['Coconut tart'])
    // Company and order are set between two searches and must hold for the next ones as well.
    screen.view.company = 'k28'
    screen.view.order = 'plh'
    screen.changeSearch('b')
    await screen.SubmitFormpro()
    expect(found()).toEqual(['Straw hat with a ribbon in Junkanoo colours', 'Beach bag'])
    screen.changeSearch(' tart ')
    const searching = screen.SubmitFormpro()
    // While the search runs, the heading shows the trimmed word alone; the number found is added
    // at the end. As the view is narrowed to one shop, the empty text points to other companies.
    expect(screen.result).toBe('tart')
    await searching
    expect([screen.result, screen.emptyText]).toEqual(['tart (0 Found)', expect.stringContaining('other companies')])
    screen.changeSearch('')
    // Emptying the box reports the end once and lifts the narrowing to one shop.
    expect([ended.mock.calls.length, screen.view.company]).toEqual([1, 'all'])
  })

  test('open with their category, and without one all the same; a failure is told', async () => {
    const told = answerDialogs()
    const { screen } = await search('tote')
    const [tote] = screen.list.shown
    // Fails the first request for the category. That tap is told and stays on the page, and the
    // second one goes through.
    sandbox.faults.push({ match: 'categorydetails', fail: 500, times: 1 })
    await screen.ClickedOnproduct(tote!)
    expect([current.name, told.length]).toEqual(['appapgechannelslistpage', 1])
    await screen.ClickedOnproduct(tote!)
    expect(current).toMatchObject({ name: 'productdetails', params: { productID: 'k28p1', companyid: 'k28' } })
    const marks = { EcommCartName: 'Bags', EcommerceIndivudualCommcustId: 'k28' }
    expect(standing(marks)).toEqual(marks)
    // With no products left the category cannot be found. The product opens nevertheless, and the
    // name 'Bags' from the tap before must be cleared, or it would stand over the wrong product.
    sandbox.town.products = []
    const { screen: again } = openScreen(() => productsearch(() => {}))
    await again.ClickedOnproduct(tote!)
    expect([current.name, preferences.EcommCartName]).toEqual(['productdetails', undefined])
  })
})

describe('residents', () => {
  test('stand under the letter that their name is written with, and last without one', async () => {
    const { list } = await open('residential')
    const groups = [...new Set(list.shown.map(groupOf))]
    // 'A' and 'a' are separate groups, since the letter is taken as written, and '#' gathers names
    // without a letter at the end.
    expect([groups[0], groups.includes('a'), groups.at(-1)]).toEqual(['A', true, '#'])
  })

  test('are looked up by range and name; empty boxes bring all back, and the range waits', async () => {
    const screen = await open('residential')
    const all = screen.list.shown.length
    await screen.activateLetter1('g-l')
    // The text is split into its letters, so the groups must be exactly G to L, without regard to
    // order or repeats.
    expect(new Set(screen.list.shown.map(groupOf))).toEqual(new Set('GHIJKL'))
    await screen.searchflname('lastName', 'Roll')
    await screen.searchdata()
    expect(new Set(screen.list.shown.map(({ lastName }) => lastName))).toEqual(new Set(['Rolle']))
    expect(screen.view.lookedUp.range).toBe('g-l')
    await screen.searchflname('lastName', '')
    // Emptying the name brings everybody back without another call of searchdata. The range that
    // was looked up is cleared, while the chosen 'g-l' stays in its box for the next search.
    expect([screen.list.shown.length, screen.view.lookedUp.range, screen.view.range]).toEqual([all, '', 'g-l'])
  })
})
