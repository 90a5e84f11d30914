/*
 * Drives the company list with its map, and the favourites and directions beside it, against a
 * sandbox town on a fake clock, checking both what is on show and which requests went out. Before
 * each test a fresh sandbox goes into a shared variable; `open` fills it with companies, navigates
 * and hands back the live screen. A test then acts, moves the clock with `pass`, and reads
 * `names()` or `asked()`. Faults have to be pushed before the request they are meant to hit, and
 * replies and timers come in the order in which the clock is moved.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { companies } from '../sandbox/town/companies'
import { companylist } from '../src/areas/categories/companylist'
import { directions } from '../src/platform/directions'
import { speech } from '../src/platform/speech'
import type { Category, CompanyAddress } from '../src/services/records'
import { context } from '../src/shell/context'
import { current, go, stepBack } from '../src/shell/go'
import { preferences } from '../src/shell/preferences'
import { ShowMap } from '../src/ui/directions'
import { toggleFavourite } from '../src/ui/favourites'
import { answerDialogs, nassau, openScreen, openTown } from './town'

let sandbox: Awaited<ReturnType<typeof openTown>>
/**
 * Even zero milliseconds matter: the call lets pending promises and timers that are already due
 * run before the next check.
 */
const pass = (milliseconds = 0) => vi.advanceTimersByTimeAsync(milliseconds)
const coordinates = { CurrentLatitude: nassau.latitude, CurrentLongitude: nassau.longitude }
/**
 * `PositionValue` is what makes a position certain for a signed-in user; with the bare coordinates
 * the request carries 0/0, as the table of users and visitors below shows.
 */
const located = { ...coordinates, PositionValue: nassau }

beforeEach(async () => {
  // The clock is faked before the town opens, so that timers set while it opens also obey `pass`.
  vi.useFakeTimers()
  sandbox = await openTown()
})
afterEach(() => vi.useRealTimers())

/**
 * The companies and the position must be in place before `go` and `openScreen`, since opening the
 * screen already brings the first page. An empty `at` adds nothing to the context and so stands
 * for a device without a position.
 */
async function open({ state = 'commericalcustomersList', ID = 'c1', extra = 0, at = located as object } = {}) {
  sandbox.town.companies = companies(extra)
  Object.assign(context, at)
  await go(state as 'commericalcustomersList', { ID })
  const { screen } = openScreen(companylist)
  await pass()
  const { search } = screen
  // A function, not a value, because `shown` changes with each search or page.
  const names = () => search.list.shown.map(({ commCustName }) => commCustName)
  return { screen, search, map: search.map!, names }
}
/**
 * Reads the sandbox of the moment, so a test that opens another town counts only the calls of that
 * one.
 */
const asked = (piece: string) => sandbox.calls.filter((call) => call.includes(piece))

// The radius goes into the path without its unit but with the blank before it, so "5.00 Miles"
// ends as "5.00 ", while "ALL" becomes 30000. A visitor's coordinates are sent even without
// `PositionValue`.
test.each([
  ['a user, within the own radius', 'u1', '5.00 Miles', located, '/25.0782/-77.3431/country/all/5.00 /endUserId/u1'],
  ['a user who wants all', 'u1', 'ALL', located, '/25.0782/-77.3431/country/all/30000/endUserId/u1'],
  ['a user whose position is doubtful', 'u1', 'ALL', coordinates, '/0/0/country/all/30000/endUserId/u1'],
  ['a visitor', undefined, '', coordinates, '/25.0782/-77.3431/country/all/30000'],
  ['a visitor without a position', undefined, '', {}, '/0/0/country/all/30000'],
])('companies are found for %s', async (_, as, radius, at, path) => {
  sandbox = await openTown({ as })
  if (as) context.CURRENT_USER!.radius = radius
  const { names } = await open({ state: as ? 'commericalcustomers' : 'commericalcustomersList', at })
  // The array demands exactly one request, and the closing `$` proves that a visitor's path has no
  // user part after the radius.
  expect(asked('/categoryId/c1')).toEqual([expect.stringMatching(new RegExp(`${path}$`))])
  expect(names()).toContain('Conch Corner')
})

test('an empty list names the country that was chosen in the directory', async () => {
  expect((await open()).screen.emptyText).toBeUndefined()
  Object.assign(preferences, { setCountrycode: 'DE', setCountryName: 'Germany' })
  expect((await open()).screen.emptyText).toContain('Only those in Germany are shown')
})

test('a search begins with the fourth character; an emptied field brings all back', async () => {
  const { search, names } = await open()
  const all = names()
  search.searchdata('gri')
  await pass()
  // Three characters leave the list alone and send nothing: the one call counted is that of the
  // opening.
  expect([names(), asked('categoryId').length]).toEqual([all, 1])
  search.searchdata('gril')
  await pass()
  expect(names()).toEqual(['Goat Pepper Grill'])
  search.searchdata('nowhere')
  await pass()
  expect([names(), search.list.message]).toEqual([[], 'No companies were found.'])
  search.searchdata('')
  await pass()
  expect(names()).toEqual(all)
})

test('a late reply to an older search is dropped, and later pages belong to the search on show', async () => {
  const { search, names } = await open({ extra: 400 })
  // The delay hits just the next request, the one for "goat". Its reply is due at 500 ms, long
  // after "kitchen" was asked for at 100 ms, and must not replace the newer result.
  sandbox.faults.push({ match: 'categoryId', delay: 500, times: 1 })
  search.searchdata('goat')
  await pass(100)
  search.searchdata('kitchen')
  await pass(1000)
  expect(names()).toHaveLength(150)
  // Too short to start a search, so the next page must still be fetched for "kitchen": 150 names
  // and 150 more make 300.
  search.searchdata('kit')
  await search.list.next()
  expect(new Set(names().map((name) => name.split(' ')[0]))).toEqual(new Set(['Kitchen']))
  expect(names()).toHaveLength(300)
})

test('a page that failed is asked for again, and a name is shown once', async () => {
  const { search, names } = await open({ extra: 400 })
  sandbox.faults.push({ match: 'categoryId', fail: 500, times: 1 })
  await search.list.next()
  expect([search.list.failed, names().length]).toEqual([true, 150])
  // From here on the later pages bring the same name again and again. `records` still counts all
  // 407 companies, in pages of 150, 150 and 107, while `shown` keeps one of each name.
  sandbox.town.companies.forEach((company) => (company.name = company.name.replace(/Kitchen .*/, 'Kitchen 1')))
  await search.list.next()
  await search.list.next()
  expect([search.list.failed, search.list.ended, search.list.records.length]).toEqual([false, true, 407])
  expect(new Set(names()).size).toBe(names().length)
})

test('a first page that failed can be asked for again', async () => {
  sandbox.faults.push({ match: 'categoryId', fail: 'offline', times: 1 })
  const { search, names } = await open()
  expect([search.list.failed, search.list.loading, names()]).toEqual([true, false, []])
  await search.list.next()
  expect(names()).toContain('Conch Corner')
})

test('another order takes a second, and leads back from the map', async () => {
  const { search, names } = await open()
  // These promises are not awaited: the clock stands still until `pass` moves it, so waiting for
  // one that depends on a timer would hang.
  void search.mapviewnormal()
  void search.update('ALL')
  await pass()
  expect(search.view.onMap).toBe(true)
  search.orderBy('Alpha')
  // Choosing an order leaves the map at once and puts the radius back from "ALL" to its default;
  // only the request waits out the second.
  expect([search.view.onMap, search.view.radius]).toEqual([false, '3.00 Miles'])
  await pass(999)
  expect(asked('Reg/categoryId')).toHaveLength(1)
  await pass(1)
  expect(names()).toEqual(names().toSorted())
})

test('a step back finds the companies as they were left, with as many pages', async () => {
  const { search, names } = await open({ extra: 800 })
  // The trailing blank is deliberate: the text has to come back exactly as typed, not trimmed.
  void search.searchdata('kitchen ')
  void search.orderBy('Alpha')
  await pass(1000)
  await search.list.next()
  const left = names()
  expect(left).toHaveLength(300)
  await go('settings')
  stepBack()
  await pass()
  const { search: again } = openScreen(companylist).screen
  await pass()
  expect(again.list.shown.map(({ commCustName }) => commCustName)).toEqual(left)
  expect(again.view).toMatchObject({ text: 'kitchen ', order: 'Alphabeticalorder' })
  // Two pages were loaded before leaving, so the restored list must go on with the third rather
  // than begin again at the second.
  await again.list.next()
  expect(again.list.page).toBe(3)
})

describe('the map', () => {
  test('numbers its pins, moves them apart, and adds a second page after five seconds, but no third', async () => {
    const { search, map } = await open({ extra: 1200 })
    // All companies get the same single address, so that each yields one pin and all pins would
    // coincide if they were not moved apart.
    for (const company of sandbox.town.companies)
      company.addresses = [{ text: 'Bay Street, Nassau', position: [25.08, -77.34] }]
    void search.mapviewnormal()
    await pass()
    expect(asked('mapview')).toEqual([expect.stringMatching('/25.0782/-77.3431/country/all/3.00 $')])
    expect(map.drawing).toMatchObject({ metres: 3 * 1609.34, centre: [nassau.latitude, nassau.longitude] })
    const { pins } = map
    expect(new Set(pins.map(({ position }) => position.join())).size).toBe(500)
    // Pins may move by less than 0.0004 degrees of latitude, about 44 metres, so they stay near
    // their address.
    expect(Math.max(...pins.map(({ position }) => Math.abs(position[0] - 25.08)))).toBeLessThan(0.0004)
    await pass(4999)
    expect(asked('mapview')).toHaveLength(1)
    await pass(20_000)
    expect([asked('mapview').length, map.pins.at(-1)?.number]).toEqual([2, 1000])
    // The same object, not an equal one: the second page is added to the pins without building the
    // first ones anew.
    expect(map.pins[0]).toBe(pins[0])
  })

  test('says nothing of distances while the device is not located', async () => {
    const { search, map } = await open({ at: {} })
    void search.mapviewnormal()
    await pass()
    expect(new Set(map.pins.map(({ lines }) => lines[1]))).toEqual(new Set(['']))
  })

  test('does without a second page that failed', async () => {
    const { search, map } = await open({ extra: 1200 })
    void search.mapviewnormal()
    await pass()
    // Pushed after the first page has arrived, so only the second fails. A whole minute then shows
    // that it is not tried again and that the first pins stay.
    sandbox.faults.push({ match: 'mapview', fail: 500 })
    await pass(60_000)
    expect([asked('mapview').length, map.failed, map.pins.length > 0]).toEqual([2, false, true])
  })

  test('follows the radius and the search; a short term leads back to the companies', async () => {
    const { search, map } = await open()
    // an address without a city has a pin, but no chip
    sandbox.town.companies[0]!.addresses[0]!.text = 'Arawak Cay'
    void search.mapviewnormal()
    await pass(3000)
    // Three seconds before and three after make six, past the five-second wait begun under the
    // first radius but not past the one begun here.
    search.update('ALL')
    await pass(3000)
    // the page that the earlier radius would have brought next never comes
    expect(asked('mapview').map((call) => call.split('/').at(-1))).toEqual(['3.00 ', '30000'])
    expect(map.chips.map(({ title }) => title)).toEqual(['Freeport', 'Nassau'])
    // 30000 miles at 1609.34 metres each.
    expect(map.drawing?.metres).toBe(48_280_200)
    search.searchdata('conch')
    await pass()
    expect(map.pins.map(({ number, lines }) => [number, lines[0]!.split(',')[0]])).toEqual([
      [1, 'Arawak Cay'],
      [2, 'Port Lucaya'],
    ])
    search.searchdata('con')
    // Ten seconds outlast the wait for a second page, so the count of three shows that leaving the
    // map cancels it.
    await pass(10_000)
    expect([search.view.onMap, asked('mapview').length]).toEqual([false, 3])
  })
})

describe('the heart', () => {
  // Builds a new record each time, because `toggleFavourite` changes `endUserFav` on the record it
  // is given.
  const company = () => ({ id: 'k2', endUserFav: false })

  test('asks a visitor to register, whatever it shows', async () => {
    // The answers are used in turn: the first question is declined and leaves everything as it
    // was, the second is accepted and leads to the registration terms.
    const told = answerDialogs(false, true)
    const favourite = { id: 'k1', endUserFav: true }
    await toggleFavourite(favourite)
    await pass()
    expect([current.name, favourite.endUserFav]).toEqual(['', true])
    await toggleFavourite(company())
    await pass()
    expect([current.name, ...new Set(told)]).toEqual(['termsconditions', 'Please register to select as a favorite'])
  })

  test('makes a favourite at once, and asks before it takes one away', async () => {
    sandbox = await openTown({ as: 'u2' })
    const told = answerDialogs(false, true)
    const { favourites } = sandbox.town.people[1]!
    const grill = company()
    sandbox.faults.push({ match: 'endUserFavoirtes', fail: 500, times: 1 })
    await toggleFavourite(grill)
    expect([grill.endUserFav, told]).toEqual([false, []])
    // Two taps at once count as one: "k2" is added a single time, and the second tap does not take
    // it away again.
    await Promise.all([toggleFavourite(grill), toggleFavourite(grill)])
    // `favourites` still holds the list from before the first tap, so the current one is read from
    // the town again.
    expect([grill.endUserFav, sandbox.town.people[1]!.favourites]).toEqual([true, [...favourites, 'k2']])
    await toggleFavourite(grill)
    expect(grill.endUserFav).toBe(true)
    await toggleFavourite(grill)
    expect([grill.endUserFav, sandbox.town.people[1]!.favourites]).toEqual([false, favourites])
    expect(told).toHaveLength(3)
  })
})

// The last column is the index of the expected address. A main address wins over a nearer one:
// distance 9 beats distance 1 in the first row.
test.each<[string, Partial<CompanyAddress>[], number | undefined]>([
  ['the main address, wherever it stands', [{ distance: 1 }, { distance: 9, baseLocation: true }, {}], 1],
  ['the last of several main ones', [{ baseLocation: true }, { baseLocation: true }], 1],
  ['the nearest without a main one, the first of equals', [{ distance: 4 }, { distance: 2 }, { distance: 2 }], 1],
  ['nowhere without an address', [], undefined],
])('directions lead to %s', (_, addresses, expected) => {
  const navigate = vi.spyOn(directions, 'navigate').mockReturnValue()
  // Addresses hold longitude first, but `navigate` expects latitude first: index 1 is stored as
  // [-78, 26] and must arrive as [26, -78].
  ShowMap(
    addresses.map((address, place) => ({ position: [-77 - place, 25 + place], ...address })),
    [25.1, -77.4],
  )
  expect(navigate.mock.calls).toEqual(
    expected === undefined
      ? []
      : [
          [
            [25 + expected, -77 - expected],
            [25.1, -77.4],
          ],
        ],
  )
  navigate.mockRestore()
})

test('what was said is searched for; when nothing was understood the list starts afresh in its place', async () => {
  // Two guesses come back the first time and only the first, "goat", is searched for; the second
  // attempt rejects, as when nothing was understood.
  const listen = vi.spyOn(speech, 'listen').mockResolvedValueOnce(['goat', 'coat']).mockRejectedValueOnce('0')
  const { search, names } = await open()
  expect(search.speech.offered).toBe(true)
  await search.speech.startSpeech()
  await pass()
  expect([search.view.text, names()]).toEqual(['goat', ['Goat Pepper Grill']])
  void search.orderBy('Alpha')
  await pass(1000)
  // An unchanged `opened` afterwards proves that the list was reset without navigating to the
  // screen anew.
  const { opened } = current
  await search.speech.startSpeech()
  await pass()
  expect([search.view.text, search.view.order, current.opened]).toEqual(['', 'DistanceOrder', opened])
  expect(names()).toContain('Conch Corner')
  listen.mockRestore()
})

test('the category is the tapped one, or the one that a link names; its banner rests for half a second', async () => {
  const tapped = { id: 'c1', categoryName: 'Tapped', bannerLink: 'settings', type: 'internal' } as Category
  context.CURRENT_CATEGORY = tapped
  const { screen } = await open()
  expect(current.title).toBe('Tapped')
  // Tapped too early, so the screen stays; the same tap works once the 500 ms have passed.
  await screen.bestDealClicked()
  expect(current.name).toBe('commericalcustomersList')
  await pass(500)
  await screen.bestDealClicked()
  expect(current.name).toBe('settings')

  // With this preference filled the title comes from the category with the given ID, although
  // nothing here has cleared the tapped one.
  preferences.FromDashboardCategory = 'Entered'
  await open()
  expect(current.title).toBe('Restaurants')
  preferences.FromDashboardCategory = ''
  await open({ ID: 'c2' })
  expect(current.title).toBe('Banks')
})

test('companies on show do not move when it turns out late that there is no banner', async () => {
  // The category's reply fails only after a second, while the companies are already on show. The
  // title then falls back to "Companies", but the room for the banner stays, or the rows would
  // jump.
  sandbox.faults.push({ match: 'categories/mobile', delay: 1000, fail: 404 })
  const { screen, names } = await open()
  expect([screen.bannerHasRoom, current.title]).toEqual([true, ''])
  await pass(1000)
  expect(names()).toContain('Conch Corner')
  expect([screen.bannerHasRoom, current.title]).toEqual([true, 'Companies'])
})
