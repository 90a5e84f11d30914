/*
 * Runs the startup of the app against a sandbox server and checks the screen, the stored
 * preferences and the requests that come of it. The helper start fills the open store, opens a
 * town and sets deviceReady going without waiting for it. From then on a test adds faults or
 * changes the town's records, moves the fake clock with pass, and reads current, context,
 * http.token and the town's own lists. Push messages go in through the receiver that the app
 * registers during startup. The last group sends the open app out of view and back, with a
 * substitute for the page and its events.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { visitorhome } from '../src/areas/account/visitorhome'
import { position } from '../src/platform/position'
import { push, type PushMessage } from '../src/platform/push'
import { lifecycle } from '../src/platform/lifecycle'
import { protectedStorage, storage } from '../src/platform/storage'
import { categoriesService } from '../src/services/categoriesservice'
import { http } from '../src/services/http'
import { walletBalance } from '../src/shell/balance'
import { context } from '../src/shell/context'
import { pressBack } from '../src/shell/back'
import { current, go } from '../src/shell/go'
import { followPosition } from '../src/shell/position'
import { loadPreferences, preferences } from '../src/shell/preferences'
import { walletOpen } from '../src/shell/walletgate'
import { loadSections } from '../src/shell/sections'
import { endUserId, refreshToken, restoreUser, user } from '../src/shell/session'
import { deviceReady } from '../src/shell/startup'
import { answerDialogs, nassau, openScreen, openTown } from './town'

/**
 * Holds the receiver that the app passes to push.listen. It is set only once startup has come that
 * far, so arrive has to follow start and some passing of time.
 */
let receive: (message: PushMessage) => void
/**
 * The type goes beside the other data in additionalData, and the text that the user would read
 * stays outside it in message.
 */
const arrive = (type: string, data: object = {}, message = '') =>
  receive({ message, additionalData: { type, ...data } })
/**
 * The async form of advancing lets promises settle between timers. With the plain form, a timer
 * set after an awaited reply would not yet exist when the clock moves.
 */
const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)

/** Starts the app again, with the data that an earlier run has left in the open store. */
async function start({ as, left = {} }: { as?: string; left?: Record<string, string> } = {}) {
  // Queued before openTown, because that already calls loadPreferences. The value serves a single
  // load; later loads no longer get it.
  vi.spyOn(storage, 'load').mockResolvedValueOnce(left)
  const sandbox = await openTown({ as })
  // With `as`, openTown has signed the person in and set a token. Both are emptied in memory, as
  // in a new process, so that startup has to bring them back by itself.
  http.token = ''
  delete context.CURRENT_USER
  // Not awaited, because the clock stands still until a test calls pass. The caller gets the
  // sandbox while startup is under way and can still add faults or change records.
  void deviceReady()
  return sandbox
}

// Both push functions are plain assignments, not spies. A test may therefore overwrite them, and
// this block puts them right again before the next one. By default registration succeeds at once
// with 'push-1'.
beforeEach(() => {
  vi.useFakeTimers()
  push.listen = async (received) => void (receive = received)
  push.register = async ({ registered }) => registered('push-1')
})
afterEach(() => vi.useRealTimers())

test('a new device gets a record and a token, and the start screen', async () => {
  const { town, calls } = await start()
  await pass(600)
  expect(current.name).toBe('home')
  // The town must hold exactly one device, under the uuid that the app has for itself and with the
  // token from push.register.
  expect(town.devices).toMatchObject([{ uuid: context.DeviceInfo!.uuid, gcmRegToken: 'push-1' }])
  expect(http.token).toBe(town.tokens[0]!.token)
  expect(context.newlookdashboard?.length).toBeGreaterThan(0)
  // With nothing stored, the request goes out with the country BS and the registration type
  // before.
  expect(calls.some((call) => call.endsWith('countryCode/BS/registrationType/before'))).toBe(true)
  // A value that is missing when a path is put together shows up in it as the word undefined, so
  // one search over all calls finds such a slip.
  expect(calls.join()).not.toContain('undefined')
})

test.each([
  [false, 'categories'],
  [true, 'Homecategories'],
])('a stored user whose own home screen is %s lands on %s, with a fresh record', async (chosen, state) => {
  const { town } = await start({ as: 'u1' })
  // openTown has given the app a copy of the user, so this change reaches only the server's
  // record. The new name can appear in the app only by being fetched.
  Object.assign(town.people[0]!.user, { myHomeScreenFlag: chosen, endUserName: 'Alma R.' })
  await pass(600)
  expect(current.name).toBe(state)
  expect(user()?.endUserName).toBe('Alma R.')
  // The fetched record is also written back to the preferences as JSON, so that the next run
  // starts from it.
  expect(JSON.parse(preferences.LOGGED_USER!)).toMatchObject({ endUserName: 'Alma R.' })
})

test('a token that the server no longer takes is replaced by a new one', async () => {
  const { faults, town } = await start({ as: 'u1' })
  faults.push({ match: 'checkTokenStatus', fail: 500 })
  await pass(100)
  expect(http.token).toBe(town.tokens.at(-1)!.token)
  // The first token was made by openTown for u1, the second by the renewal. A third would mean
  // that the app had renewed twice.
  expect(town.tokens).toHaveLength(2)
})

test.each([
  ['fails', { fail: 500 }],
  ['stays silent', { delay: 60_000 }],
])('a visitor is greeted at once, also when the server %s', async (_, fault) => {
  const { faults } = await start()
  faults.push({ match: '/', ...fault })
  // The clock does not move at all here, so the home screen cannot depend on a reply that takes 60
  // s or on a timer of its own.
  await pass(0)
  expect(current.name).toBe('home')
})

test('what a visitor opens before the device has its token waits for it', async () => {
  const { faults, town } = await start()
  // The registration takes 300 ms, which lies between the two checks at 200 ms and 400 ms.
  faults.push({ match: 'registerKVTrailerVersion', delay: 300 })
  await pass(0)
  // Spied on only after the first requests have left, so that the calls recorded are those made
  // while the registration is pending.
  const reach = vi.spyOn(globalThis, 'fetch')
  void categoriesService.getAllCategories()
  await pass(200)
  expect(reach).not.toHaveBeenCalled()
  await pass(200)
  // The piece 'ategor' fits the address whether the word begins with a capital or not.
  const [, sent] = reach.mock.calls.find(([url]) => String(url).includes('ategor'))!
  expect(sent!.headers).toMatchObject({ AuthRegToken: town.tokens[0]!.token })
})

test('place, weather, country and pictures are asked for once, whoever needs them', async () => {
  // an hour later, so that replies from other tests are out of date
  vi.setSystemTime(Date.now() + 3_600_000)
  await start()
  const reach = vi.spyOn(globalThis, 'fetch')
  // The screen opens right after startup has begun, so both want the same data while the first
  // requests may still be open.
  await pass(0)
  openScreen(visitorhome)
  await pass(1000)
  // Reduces each address to the name of what it asks for, provided that it ends the path or stands
  // before a query or json. Other addresses give undefined and are filtered out. A thing asked for
  // twice would stand twice in the list, and sorting makes the order of the requests irrelevant.
  const asked = reach.mock.calls.map(
    ([url]) => /(country\d|geocode|weather|forecast|sliders)(?=\/?(\?|$|json))/.exec(String(url))?.[0],
  )
  expect(asked.filter(Boolean).toSorted()).toEqual([
    'country1',
    'country2',
    'forecast',
    'geocode',
    'sliders',
    'weather',
  ])
})

test('a device that can no longer read what it stored starts as a new one', async () => {
  const load = vi.spyOn(protectedStorage, 'load').mockRejectedValue(new Error('no key'))
  // The stored user is cut off in the middle and is not valid JSON, and the country is no real
  // code. Startup must get past both, besides the protected store that rejects.
  await start({ left: { LOGGED_USER: '{"id":"u1', settabsCountrycode: '??' } })
  await pass(600)
  load.mockRestore()
  expect([current.name, user()]).toEqual(['home', undefined])
})

// The columns are how the app was left, what its open store gives (undefined stands for a load
// that rejects), and the user expected afterwards. Only a store that loads and is empty counts as
// a new installation; a failed load must not sign anybody out.
test.each<[string, Record<string, string> | undefined, string | undefined]>([
  ['was deleted and installed again', {}, undefined],
  ['was only closed', { UDIDResponseID: '1' }, 'u1'],
  ['cannot read its open store for once', undefined, 'u1'],
])('whoever opens an app that %s is signed in only if they were', async (_, open, id) => {
  const hidden = { LOGGED_USER: '{"id":"u1"}', AUTH_TOKEN: '{}', OpenedSandDollar: '{"id":"u1"}' }
  vi.spyOn(protectedStorage, 'load').mockResolvedValueOnce(hidden)
  // Spying on a method that is already spied on returns the same spy, so calls from earlier tests
  // are cleared before any are counted.
  const removed = vi.spyOn(protectedStorage, 'remove').mockClear()
  // The rejection is created inside the function, when load is called. A rejected promise made
  // beforehand could be reported as unhandled.
  vi.spyOn(storage, 'load').mockImplementationOnce(async () => open ?? Promise.reject(new Error()))
  await loadPreferences()
  restoreUser()
  expect([user()?.id, preferences.OpenedSandDollar]).toEqual([id, hidden.OpenedSandDollar])
  // OpenedSandDollar stays in each case; what goes after a new installation is the user and the
  // token, removed in that order.
  expect(removed.mock.calls.flat()).toEqual(id ? [] : ['LOGGED_USER', 'AUTH_TOKEN'])
})

test('an employee and a country outlive a run; marks do not, and what an older version stored of them is removed', async () => {
  // The spies are in place before start, since the clearing up of old entries happens while the
  // preferences are loaded.
  const [removed, stored, hidden] = [
    vi.spyOn(storage, 'remove'),
    vi.spyOn(storage, 'set'),
    vi.spyOn(protectedStorage, 'set'),
  ]
  await start({ left: { 'device-id': 'd', EMPIDVALUE: '7', settabsCountrycode: 'JM', STATUS: '1', AUTH_TOKEN: '{}' } })
  expect([preferences.EMPIDVALUE, preferences.settabsCountrycode, walletOpen()]).toEqual(['7', 'JM', false])
  // STATUS is dropped for good, while AUTH_TOKEN moves: it leaves the open store and is set in the
  // protected one.
  expect(removed.mock.calls.flat().toSorted()).toEqual(['AUTH_TOKEN', 'STATUS'])
  expect(hidden.mock.calls).toEqual([['AUTH_TOKEN', '{}']])

  // An assignment to preferences writes through to the store at once, so the spy can be read
  // without waiting. EMPIDVALUE gets there, STATUS stays in memory.
  Object.assign(preferences, { STATUS: '1', EMPIDVALUE: '8' })
  expect(stored.mock.lastCall).toEqual(['EMPIDVALUE', '8'])
  expect(stored.mock.calls.join()).not.toContain('STATUS')
})

test('a silent server keeps nobody from the app, and what it says in the end is taken over', async () => {
  const { faults, town } = await start({ as: 'u1' })
  faults.push({ match: '/', delay: 30_000 })
  town.people[0]!.user.endUserName = 'Alma R.'
  // After 9 s no reply can have come, as each takes 30 s, so the app shows the record it had
  // stored. The next 60 s leave room for two replies in a row.
  await pass(9000)
  expect([current.name, user()?.endUserName]).toEqual(['categories', 'Alma Rolle'])
  await pass(60_000)
  expect([current.name, user()?.endUserName]).toEqual(['categories', 'Alma R.'])
})

test('without a push service the device is registered all the same', async () => {
  push.register = () => Promise.reject(new Error('none here'))
  const { town } = await start()
  await pass(600)
  // A refused push registration leaves gcmRegToken at null, but the device record itself is still
  // made.
  expect([current.name, town.devices.length, town.devices[0]?.gcmRegToken]).toEqual(['home', 1, null])
})

test('without a network the app says so and still opens its first screen', async () => {
  const told = answerDialogs()
  const online = vi.spyOn(lifecycle, 'isOnline').mockResolvedValue(false)
  const { faults } = await start({ as: 'u1' })
  faults.push({ match: '/', fail: 'offline' })
  await pass(6000)
  expect(told).toEqual(['Kelvora requires a WiFi or data connection, please exit the app or restart your device.'])
  expect(current.name).toBe('categories')
  online.mockRestore()
})

// The last column lists the push tokens of the devices that the town knows in the end. For u1 the
// first token is the one openTown made, and no device is entered; for a visitor the device is
// registered once the network is back.
test.each([
  ['user', 'u1', []],
  ['visitor', undefined, ['push-1']],
])('a %s who starts without a network is known to the server as soon as it is back', async (_, as, entered) => {
  const { faults, town } = await start({ as })
  faults.push({ match: '/', fail: 'offline' })
  await pass(6000)
  expect(http.token).toBe('')
  // Emptied in place, because the sandbox works with this same array. From here on requests
  // succeed, and loadSections is the first call that needs a token.
  faults.length = 0
  await loadSections()
  expect(http.token).toBe(town.tokens[0]!.token)
  expect(endUserId()).toBe(town.tokens[0]!.owner)
  expect(town.devices.map(({ gcmRegToken }) => gcmRegToken)).toEqual(entered)
})

// Uses openTown without a startup, so that only the renewal and the sections run. The checks at
// 1.9 s and 2.1 s enclose the limit: the request for the sections must be held back at the first
// and sent by the second.
test('a renewal of the token that hangs holds nobody up for more than 2 s', async () => {
  const { faults, calls } = await openTown({ as: 'u1' })
  faults.push({ match: 'checkTokenStatus', delay: 60_000 })
  void refreshToken()
  void loadSections()
  await pass(1900)
  expect(calls.join()).not.toContain('countryCode')
  await pass(200)
  expect(calls.join()).toContain('countryCode')
})

describe('a push message', () => {
  const coupon = { commCustId: 'k1', commCustName: 'Conch Corner', picture: 'p.svg', notificationId: 5, notId: 6 }
  const shop = { ID: 'k1', custName: 'Conch Corner' }

  // The columns are the type, the data sent, the screen, the params it must get, and preferences
  // to compare afterwards. SN and PN share a screen and differ in IsFromPA, as SQ and GSQ do in
  // pushed. The picture travels as CoupID for SC and as NotID for GC.
  test.each([
    ['SN', { ...coupon }, 'custnotifications', { ...shop, IsFromPA: 'false' }, {}],
    ['PN', { ...coupon }, 'custnotifications', { ...shop, IsFromPA: 'true' }, {}],
    [
      'PN',
      { commCustId: 'all', commCustName: 'P' },
      'custnotifications',
      { ID: 'all', custName: 'P', IsFromPA: 'true' },
      {},
    ],
    ['MN', {}, 'wallet', {}, {}],
    ['SC', coupon, 'custfullcouponGCM', { ...shop, CoupID: 'p.svg' }, { CouponsCustPageCommcustDetails: '' }],
    ['GC', coupon, 'custfullgraphiccoupon', { ...shop, NotID: 'p.svg' }, { AdvertisementCustPageCommcustDetails: '' }],
    ['CS', {}, 'allcampaigns', {}, {}],
    ['SQ', coupon, 'IndividualAllsurvey', { CommcustId: 'k1', CommcustName: 'Conch Corner', pushed: 'company' }, {}],
    ['GSQ', coupon, 'IndividualAllsurvey', { CommcustId: 'k1', pushed: 'platform' }, {}],
  ])('of type %s opens its screen', async (type, data, state, params, keys) => {
    await start({ as: 'u1' })
    // Startup is finished before the message arrives, so its screen replaces the start screen
    // instead of competing with it.
    await pass(600)
    arrive(type, data, 'Hello')
    await pass(10)
    expect(current).toMatchObject({ name: state, params })
    expect(Object.keys(keys).map((key) => preferences[key as 'CouponsCustPageCommcustDetails'])).toEqual(
      Object.values(keys),
    )
  })

  test('is asked about while the app is in front, and changes nothing when declined', async () => {
    await start({ as: 'u1' })
    await pass(600)
    // The answers are used up in order: the first message is declined, the same one sent again is
    // accepted.
    const told = answerDialogs(false, true)
    arrive('SC', { ...coupon, foreground: true })
    await pass(10)
    expect(told).toEqual(['You received a new coupon. Do you want to use it .. ?'])
    expect([current.name, context.ScData]).toEqual(['categories', undefined])
    arrive('SC', { ...coupon, foreground: true })
    await pass(10)
    expect(current.name).toBe('custfullcouponGCM')
    expect(context.ScData).toMatchObject({ customerId: 'k1', couponURL: 'p.svg' })
  })

  test('that started the app leads back home, whatever the last run was in the middle of', async () => {
    // Hands over the message the moment the app starts to listen, as happens when a tap on it
    // launched the app.
    push.listen = async (received) => received({ additionalData: { type: 'CS' } })
    await start({ as: 'u1', left: { FullCouponPage: 'entered', CouponCommcustId: 'k1' } })
    await pass(1000)
    // openTown sets opened to 0, so a value of 1 leaves no room for a start screen opened before
    // this one.
    expect(current).toMatchObject({ name: 'allcampaigns', opened: 1 })
    await go('mysurveys')
    await pressBack()
    await pass(10)
    expect(current.name).toBe('allcampaigns')
  })

  test('that started the app keeps its screen, also when the user record arrives later', async () => {
    const { faults } = await start({ as: 'u1' })
    faults.push({ match: 'u1/mobile', delay: 800 })
    // The message comes at 550 ms and the user record at 800 ms or later. Its arrival must neither
    // lead to the start screen nor reset STATUS.
    await pass(550)
    preferences.STATUS = '1'
    arrive('CS')
    await pass(1000)
    expect([current.name, preferences.STATUS]).toEqual(['allcampaigns', '1'])
  })
})

describe('whoever comes back to an app that was left open', () => {
  const off = async () => false
  afterEach(() => void vi.unstubAllGlobals())

  /** Leaves the open app for a while, in which the balance grows; `turn` brings it back into view. */
  async function leave(away: number, { as, before }: { as?: string; before?: Partial<typeof position> }) {
    // One event target plays both the document and the window, so visibilitychange and online are
    // dispatched on the same object. The listener functions are bound to it because they need it
    // as their `this`.
    const page = Object.assign(new EventTarget(), { visibilityState: 'visible' })
    vi.stubGlobal('document', page)
    vi.stubGlobal('addEventListener', page.addEventListener.bind(page))
    vi.stubGlobal('removeEventListener', page.removeEventListener.bind(page))
    // Sets the state before it dispatches, since a listener reads visibilityState when the event
    // reaches it.
    const turn = (visibilityState: string) =>
      Object.assign(page, { visibilityState }).dispatchEvent(new Event('visibilitychange'))
    const sandbox = await start({ as })
    // Has to follow start, because openTown sets the functions of position anew and would undo it.
    Object.assign(position, before)
    await pass(1000)
    // Runs both in one scope, so that close stops them together. A visitor has no wallet, hence no
    // balance.
    const { screen: balance, close } = openScreen(() => (followPosition(), as ? walletBalance() : undefined))
    await pass(1000)

    turn('hidden')
    await pass(away)
    // The balance goes from 250 to 255 on the server only. Calls and temperature are emptied too,
    // so that whatever is found later was fetched after the return.
    sandbox.town.people[0]!.balance += 5
    sandbox.calls.length = 0
    context.tempF = undefined
    const watch = vi.fn(() => () => {})
    // The device now stands at latitude 26.5 and location is on, whatever `before` had said. The
    // new watch never reports a fix, so a changed place must come from current.
    Object.assign(position, {
      isOn: async () => true,
      current: async () => ({ ...nassau, latitude: 26.5 }),
      watch,
    })
    return { ...sandbox, page, turn, watch, balance, close }
  }

  // The columns are the time away, position before leaving, what differs on return, and the
  // outcome: latitude, whether weather was fetched, balance, whether watching began. 59 s and 61 s
  // enclose the minute after which things count as old. Location that was off and is now on is
  // used after 5 s already, without a new balance.
  test.each([
    ['after a while sees the place, its weather and the balance of now', 61_000, {}, {}, [26.5, true, 255, false]],
    ['after a moment finds all as it was', 59_000, {}, {}, [nassau.latitude, false, 250, false]],
    ['is not asked for the position', 61_000, {}, { isPermitted: off }, [nassau.latitude, false, 255, false]],
    ['with location switched on is located at once', 5000, { isOn: off }, {}, [26.5, true, 250, true]],
    ['while the server fails keeps the balance', 61_000, {}, { fail: 500 }, [26.5, true, 250, false]],
  ])('%s', async (_, away, before, { fail, ...now }: Partial<typeof position> & { fail?: number }, expected) => {
    const { faults, turn, watch, balance, close } = await leave(away, { as: 'u1', before })
    if (fail) faults.push({ match: '/', fail })
    // Laid over what leave has set, just before the return, so a refused permission applies only
    // from then on.
    Object.assign(position, now)
    turn('visible')
    await pass(1000)
    expect([context.CurrentLatitude, !!context.tempF, balance?.value, watch.mock.calls.length > 0]).toEqual(expected)
    close()
  })

  test.each([
    ['before the network sees what is new once that is there', 'u1', 61_000, false, [1, true, 255]],
    ['before the network sees the weather as a visitor too', undefined, 61_000, false, [0, true, undefined]],
    ['after a moment without a network finds all as it was', 'u1', 59_000, false, [0, false, 250]],
    ['with the network has nothing asked for twice', 'u1', 61_000, true, [1, true, 255]],
  ])('%s', async (_, as, away, connected, expected) => {
    const { calls, page, turn, balance, close } = await leave(away, { as })
    const online = vi.spyOn(lifecycle, 'isOnline').mockResolvedValue(connected)
    // Keeps the sandbox's fetch, so that it can be put back when the network returns.
    const { fetch } = globalThis
    if (!connected) vi.stubGlobal('fetch', () => Promise.reject(new TypeError('fetch failed')))
    // The quick change out of view and back must not make the app believe that it was away only a
    // moment, nor make it ask twice.
    for (const view of ['visible', 'hidden', 'visible']) turn(view)
    await pass(1000)
    vi.stubGlobal('fetch', fetch)
    online.mockResolvedValue(true)
    // The network reports itself three times, yet the balance may be asked for only once: the
    // first success settles what was owed.
    for (let flicker = 0; flicker < 3; flicker++) {
      page.dispatchEvent(new Event('online'))
      await pass(1000)
    }
    const asked = calls.filter((call) => call.includes('endUserCredits')).length
    expect([asked, !!context.tempF, balance?.value]).toEqual(expected)
    online.mockRestore()
    close()
  })
})
