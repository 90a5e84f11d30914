/*
 * Checks how the app learns where it is, and what it works out from that: distances, the weather
 * and the address. `position.watch` is replaced by a version that records its callbacks in
 * `watches`, and the helpers `fix` and `error` then play the phone's part on the newest watch. A
 * test counts the recorded watches to see whether one was shared or started again, and reads the
 * results from `context`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { position, type Fix, type FixError } from '../src/platform/position'
import { GetDistance, GetDistanceWithUnits, milesText } from '../src/rules/distances'
import { context } from '../src/shell/context'
import { awaitPosition, distancefactory, locateOnce, watchPosition } from '../src/shell/position'
import { preferences } from '../src/shell/preferences'
import { readAddress, readWeather } from '../src/shell/weather'
import { answerDialogs, nassau, openTown } from './town'

let watches: { fix: (fix: Fix) => void; error: (error: FixError) => void; running: boolean }[]
const fix = (accuracy: number) => watches.at(-1)!.fix({ ...nassau, accuracy })
const error = (code: number) => watches.at(-1)!.error({ code, message: '' })

beforeEach(async () => {
  await openTown()
  watches = []
  position.watch = (_, onFix, onError) => {
    const watch = { fix: onFix, error: onError, running: true }
    watches.push(watch)
    // Stopping merely marks the watch, so a test can tell an ended one from a running one.
    return () => (watch.running = false)
  }
})
afterEach(() => vi.useRealTimers())

test('one watch serves everybody and ends with the first fix of 20 m or better', async () => {
  const told = vi.fn()
  await awaitPosition((place) => told(place))
  await awaitPosition((place) => told(place))
  // 25 m is too coarse: nobody is told and the watch runs on. The limit itself counts as good, so
  // 20 m ends it and tells both callers.
  fix(25)
  expect([watches.length, watches[0]!.running, told.mock.calls.length]).toEqual([1, true, 0])
  fix(20)
  expect([watches[0]!.running, told.mock.calls.length]).toEqual([false, 2])
  expect([context.CurrentLatitude, !!preferences.CurrentPositionValues]).toEqual([nassau.latitude, true])
})

// A fix of 99 m is too coarse to end the watch but does reset the count, so two time-outs on
// either side of it start nothing. In the last row a single time-out is enough for a second watch,
// which shows that the three errors of code 2 before it were counted.
test.each<[string, (() => void)[], number]>([
  ['three time-outs in a row start it again', [() => error(3), () => error(3), () => error(3)], 2],
  [
    'any fix between them counts anew',
    [() => error(3), () => error(3), () => fix(99), () => error(3), () => error(3)],
    1,
  ],
  ['only a time-out starts it again', [() => error(2), () => error(2), () => error(2), () => error(3)], 2],
])('%s', async (_, events, expected) => {
  await awaitPosition(() => {})
  for (const event of events) event()
  expect(watches).toHaveLength(expected)
  // Ends the watch that is still running, so none is left over for the next test.
  fix(1)
})

test('distances: in miles from where the device stands, and 0 where that is unknown', async () => {
  expect(distancefactory.GetDistanceFromMe(25.05, -77.35)).toBe(0)
  await locateOnce()
  expect(distancefactory.GetDistanceFromMe(25.05, -77.35)).toBeCloseTo(1.99, 1)
  // Coordinates of 0 and 0 stand for an unknown place, so the result is 0 and not the way to the
  // Gulf of Guinea.
  expect(GetDistance(0, 0, 25.05, -77.35)).toBe(0)
  expect(GetDistance(25.0782, -77.3431, 25.0782, -77.3431)).toBe(0)
  expect(GetDistanceWithUnits(25, -77, 26, -77, 'K')).toBeCloseTo(GetDistance(25, -77, 26, -77) * 1.609344)
  // Zero and NaN give no text, but a tiny distance that rounds to zero still does.
  expect([0, NaN, 0.001, 1234.567].map(milesText)).toEqual(['', '', '0.00 Miles', '1,234.57 Miles'])
})

test('the weather of a place, with the coming days but not today, whichever reply comes first', async () => {
  // Built from local time, five minutes past midnight on 5 March, so the expected day and hour
  // hold in any time zone.
  const observed = new Date(2026, 2, 5, 0, 5).getTime() / 1000
  const entry = (dt: number) => ({
    dt,
    main: { temp: 300, humidity: 60 },
    weather: [{ description: 'rain', icon: '10d' }],
  })
  const today = { ...entry(observed), sys: { country: 'BS' }, wind: { speed: 10 } }
  // The hours fall on the 5th, 5th, 6th, 6th and 7th. Today's two are dropped and the 6th is kept
  // once, which leaves two days.
  const days = { list: [0, 3, 24, 27, 48].map((hours) => entry(observed + hours * 3600)) }
  vi.stubGlobal('fetch', async (url: string) => {
    // Holds back today's weather by 5 ms, so the forecast arrives before the day that has to be
    // left out of it is known.
    if (!url.includes('forecast')) await new Promise((resolve) => setTimeout(resolve, 5))
    return Response.json(url.includes('forecast') ? days : today)
  })
  expect(await readWeather(25, -77)).toBe(true)
  expect(context).toMatchObject({ MonthDate: 'Mar 5', time: 'Thursday ,  12:05 AM' })
  // A wind of 10 m/s is 22.3694 miles per hour, and 300 K are 26.85 °C or 80.33 °F.
  expect(context.windval).toBeCloseTo(22.3694)
  expect([context.tempF, context.tempC]).toEqual([expect.closeTo(80.33), expect.closeTo(26.85)])
  expect(context.weatherdata?.map(({ date, DayName }) => [date, DayName])).toEqual([
    ['06-3-2026', 'Fri'],
    ['07-3-2026', 'Sat'],
  ])
})

test('an address names its places from the end; missing parts become unset', async () => {
  const read = async (formatted_address: string, latitude: number) => {
    vi.stubGlobal('fetch', async () => Response.json({ status: 'OK', results: [{ formatted_address }] }))
    await readAddress(latitude, -77)
    return [context.Area, context.city]
  }
  // With four parts the first is the area and the second the city, which keeps the space after its
  // comma. With three parts the city comes first and the area of the previous address must not
  // linger.
  expect(await read('Bay Street, Nassau, New Providence, Bahamas', 25)).toEqual(['Bay Street', ' Nassau'])
  expect(await read('Nassau, New Providence, Bahamas', 26)).toEqual([undefined, 'Nassau'])
})

test.each([
  ['opens the settings', true, 1],
  ['leaves it at that', false, 0],
])('with location off a screen that needs it asks each time, and %s', async (_, answer, opened) => {
  position.isOn = async () => false
  position.openSettings = vi.fn(async () => {})
  const told = answerDialogs(answer, answer)
  await watchPosition()
  await watchPosition()
  // Two calls give two questions, so an earlier answer isn't remembered. Neither answer begins a
  // watch.
  expect(told).toEqual([expect.stringMatching(/^Your GPS is switched off/), expect.any(String)])
  expect(position.openSettings).toHaveBeenCalledTimes(opened * 2)
  expect(watches).toHaveLength(0)
})

test('screens share one watch, which ends with the first good fix', async () => {
  await watchPosition()
  await watchPosition()
  fix(20.1)
  expect([watches.length, watches[0]!.running, context.CurrentLatitude]).toEqual([1, true, undefined])
  fix(20)
  expect([watches[0]!.running, context.CurrentLatitude]).toEqual([false, nassau.latitude])
})

test('a location that was not permitted at first is watched once a later screen asks', async () => {
  await watchPosition()
  // Code 1 is a refused permission. It has to give up the watch, or the next screen would share
  // one that never delivers.
  error(1)
  await watchPosition()
  fix(5)
  expect([watches.length, context.CurrentLatitude]).toEqual([2, nassau.latitude])
})
