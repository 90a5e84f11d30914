/*
 * Drives the home screen, the business directory and the weather report against a sandbox server
 * that holds the data of a town. A test opens the town, navigates with `go`, gets the controller
 * of the current screen from `openScreen` and then waits for its data, as loading goes on after
 * the navigation. Slow or refused replies are staged by pushing onto `town.faults`, and the place
 * of that push decides which request it hits. The tests of the home screen share `town`, which is
 * replaced before each of them; the later ones open their own.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import type { Sandbox } from '../sandbox/server'
import { businessdirectory } from '../src/areas/categories/businessdirectory'
import { myhomescreen } from '../src/areas/categories/myhomescreen'
import { weatherreport } from '../src/areas/categories/weatherreport'
import { position } from '../src/platform/position'
import { speech } from '../src/platform/speech'
import { context } from '../src/shell/context'
import { current, go, stepBack } from '../src/shell/go'
import { readPlace } from '../src/shell/weather'
import { answerDialogs, nassau, openScreen, openTown } from './town'

let town: Sandbox

/**
 * Returns only once `data` is there, because `named` looks categories up in it without a check of
 * its own.
 */
async function home() {
  await go('Homecategories')
  const { screen } = openScreen(myhomescreen)
  await vi.waitUntil(() => screen.data)
  return screen
}
/**
 * The `!` hides a miss: a name that is not in the data hands `undefined` to the screen's method
 * instead of failing here.
 */
const named = (screen: Awaited<ReturnType<typeof home>>, name: string) =>
  screen.data!.find(({ categoryName }) => categoryName === name)!
const names = (categories: { categoryName: string }[]) => categories.map(({ categoryName }) => categoryName)

describe('my home screen', () => {
  beforeEach(async () => {
    town = await openTown({ as: 'u2' })
  })

  test('quick ticks are saved one after the other, and one that is refused goes back, in words', async () => {
    const told = answerDialogs()
    const screen = await home()
    // Pushed after the screen has loaded and spent after one use, so it hits the first of the
    // three saves below, that of Banks.
    town.faults.push({
      match: 'POST /kelvora/api/v1.0/mobileappext/WebCategories/endUserSelected',
      fail: 500,
      times: 1,
    })
    // All three ticks begin before any answer is in. Had they been sent side by side, it would be
    // open which of them met the refusal.
    await Promise.all(['Banks', 'Hotels', 'Trades'].map((name) => screen.filteredItems1(named(screen, name))))
    expect(told).toEqual(['The server has a problem. Please try again.'])
    expect(names(screen.tiles)).toEqual(['Hotels', 'Trades'])
    // Hotels is c5 and Trades is c12. They are stored in the order of the ticks, and the refused
    // Banks has left nothing behind.
    expect(town.town.picks.get('u2')).toEqual(['c5', 'c12'])
    expect(names(screen.categories)).not.toContain('Hotels')
  })

  test('a tick that was saved although its answer was lost stays', async () => {
    const told = answerDialogs()
    const screen = await home()
    // With `done` the town carries the request out and still answers 500. The status is the same
    // as in the test before, yet here the tile stays and no dialog appears, so the status alone
    // cannot decide whether a tick is undone.
    town.faults.push({ match: 'POST', fail: 500, done: true, times: 1 })
    await screen.filteredItems1(named(screen, 'Banks'))
    expect([names(screen.tiles), told]).toEqual([['Banks'], []])
  })

  test('a tile that is tapped before the recent views have come keeps the latest of them', async () => {
    // The index serves as the time: c10 gets 0 and is the oldest, c1 gets 8 and is the latest.
    // Nine views are stored, so the tap on c3 makes ten and c10 has to drop out.
    town.town.views.set(
      'u2',
      ['c10', 'c9', 'c8', 'c7', 'c6', 'c5', 'c4', 'c2', 'c1'].map((categoryId, recentViewedTime) => ({
        categoryId,
        recentViewedTime,
      })),
    )
    // Must be in place before the screen opens, or the recent views could arrive ahead of the tap.
    town.faults.push({ match: 'endUserRecentlyViewed/', delay: 50 })
    const screen = await home()
    await screen.CategoryOnClick(named(screen, 'Utilities'))
    expect(current).toMatchObject({ name: 'commericalcustomers', params: { ID: 'c3' } })
    // The new screen is already current at this point, while the saved views may follow later, so
    // they are waited for.
    await vi.waitUntil(() => town.town.views.get('u2')![0]!.categoryId === 'c3')
    expect(town.town.views.get('u2')!.map(({ categoryId }) => categoryId)).toEqual([
      'c3',
      'c1',
      'c2',
      'c4',
      'c5',
      'c6',
      'c7',
      'c8',
      'c9',
    ])
  })

  test('the section of the other categories stays as it was left', async () => {
    const first = await home()
    await first.directorycat()
    // `toMatchObject` also compares the length of an array, so this asserts exactly one stored
    // switch.
    expect(town.town.switches).toMatchObject([{ type: 'directorycategories', status: true }])
    const second = await home()
    await expect.poll(() => second.IsVisibleDirectory).toBe(true)
    // Showing the section again only reads the switch; a second entry would mean that opening the
    // screen had written one.
    expect(town.town.switches).toHaveLength(1)

    // a tap counts more than a reply that comes after it
    await second.directorycat()
    // The section was just closed, so the stored status is now false. The delayed reply brings
    // that old value after the tap below has opened the section, and it must not close it again.
    town.faults.push({ match: 'endUserCategoriesStatus', delay: 50 })
    const third = await home()
    await third.directorycat()
    expect(town.town.switches).toMatchObject([{ status: true }])
    expect(third.IsVisibleDirectory).toBe(true)
  })
})

test('the directory says which country its lists show; without a microphone the text filters its categories', async () => {
  await openTown()
  // Has to precede the opening of the screen, and holds for one question only.
  vi.spyOn(speech, 'isAvailable').mockResolvedValueOnce(false)
  await go('businessdirectory')
  const { screen } = openScreen(businessdirectory)
  expect(screen.title).toBe('Business Directory-All Countries')
  await vi.waitUntil(() => screen.categories.length)
  screen.search.text = 'bank'
  expect(names(screen.categories)).toEqual(['Banks'])
  screen.search.text = 'nothing of this kind'
  expect(screen.noMatch).toBe(true)
  await go('mysurveys')
  stepBack()
  await vi.waitUntil(() => current.name === 'businessdirectory')
  // A new controller is made after the step back, so the text must have been kept somewhere that
  // outlives the first one.
  expect(openScreen(businessdirectory).screen.search.text).toBe('nothing of this kind')
})

test.each([
  ['BS', ['BS']],
  ['DE', ['Default']],
  ['', ['Default']],
])('banners for a device in "%s"', async (country, shown) => {
  await openTown()
  await go('businessdirectory')
  const { screen } = openScreen(businessdirectory)
  // Set only after the screen is open: the banners have to wait for the country or follow it, not
  // read it once at the start.
  context.Countrycode = country
  await vi.waitUntil(() => screen.banners.settled)
  // The set reduces the banners to their distinct countries, so one entry proves that local and
  // default banners are not mixed.
  expect([...new Set(screen.banners.shown.map((banner) => banner.country))]).toEqual(shown)
})

test('the temperature follows from the unit, also on the next visit', async () => {
  await openTown()
  await go('weatherreport')
  const first = openScreen(weatherreport).screen
  await vi.waitUntil(() => context.DataAvailableweather)
  first.showIn('C')
  // the home screen reads the place in the same way
  await readPlace(nassau)
  // A second controller after a fresh reading must still show Celsius, the unit chosen on the
  // first. The comparison is approximate because a conversion between units may leave a rounding
  // difference.
  const again = openScreen(weatherreport).screen
  expect(again.temperature).toBeCloseTo(context.tempC!)
})

test('an old reading of the weather is on show until that of the new place is there', async () => {
  await openTown()
  // Minus 40 is the same temperature in Fahrenheit and Celsius, so the expectation holds whichever
  // unit is set.
  Object.assign(context, { DataAvailableweather: true, tempF: -40 })
  let found: (fix: typeof nassau) => void = () => {}
  // The position stays pending until the test calls `found`, which gets its real function only
  // when the screen asks for the position.
  position.current = () => new Promise((resolve) => (found = resolve))
  await go('weatherreport')
  const { screen } = openScreen(weatherreport)
  // Both are checked together: the old figure must be on show with the loading sign already off,
  // although the position is still unknown.
  await expect.poll(() => [screen.loading.on, screen.temperature]).toEqual([false, -40])
  found({ ...nassau, latitude: 26.5285 })
  await expect.poll(() => screen.temperature).toBeGreaterThan(0)
})
