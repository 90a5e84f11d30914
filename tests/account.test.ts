/*
 * Runs the registration form, the code screen and the start screen against a sandbox server, and
 * checks where each one leads, what the server received and who is signed in afterwards. `fillIn`
 * sends the form; once the server takes it, `town.town.codes` holds the code that the next screen
 * asks for. The clock is fake, so a delayed reply, a lock or a job comes about only when `pass`
 * moves the time on. Entries in `town.faults` make the calls that they match slow or let them
 * fail. Several tests end with `stepBack`, because the screens that were passed through must not
 * stay in the history.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import type { Sandbox } from '../sandbox/server'
import { visitorhome } from '../src/areas/account/visitorhome'
import { otp } from '../src/areas/account/otp'
import { registration } from '../src/areas/account/registration'
import { termsconditions } from '../src/areas/account/termsconditions'
import { lifecycle } from '../src/platform/lifecycle'
import { http } from '../src/services/http'
import { context } from '../src/shell/context'
import { current, go, stepBack } from '../src/shell/go'
import { preferences } from '../src/shell/preferences'
import { loadSections } from '../src/shell/sections'
import { registerDeviceRecord, replaceUser, signedIn, user } from '../src/shell/session'
import { answerDialogs, openScreen, openTown } from './town'

/**
 * The number is a local one with a space in it. Together with the country code it reaches the
 * server as 12425550199, which is the form that the tests look for.
 */
const rosie = {
  endUserName: 'Rosie Cartwright',
  countryCode: 'BS',
  mobileNum: '555 0199',
  endUserEmailAddr: 'rosie@example.com',
}
/**
 * The async variant also lets promises settle between the timers, so a reply and the code that
 * waits for it get their turn. Even `pass(0)` is of use for that.
 */
const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)

/**
 * Tests that need a signed-in user put another town here. The helpers read the variable when they
 * are called, so they follow the change.
 */
let town: Sandbox
let told: string[]

beforeEach(async () => {
  // The clock is replaced before the town opens, so that timers set from here on are under the
  // control of `pass`.
  vi.useFakeTimers()
  town = await openTown()
  told = answerDialogs()
  await registerDeviceRecord('push-1')
  openScreen(termsconditions).close()
})
afterEach(() => vi.useRealTimers())

/**
 * Lays `record` over what the form starts with, sends it and leaves the form. Sending is awaited,
 * so `current` tells the outcome on return: 'otp' if the server took it, still 'registration' if
 * it was refused.
 */
async function fillIn(record: object = rosie) {
  await go('registration')
  const { screen, close } = openScreen(registration)
  Object.assign(screen.User, record)
  await screen.RegisterUser()
  close()
}

describe('the registration form', () => {
  test('sends four fields and hands the whole record on for the code', async () => {
    const blank = { endUserName: 'Rosie Cartwright ', endUserEmailAddr: ' rosie@example.com ' }
    // The blanks around name and address have to be gone from the record that is handed on. The
    // current year is the highest that passes; the next one is refused further down.
    await fillIn({ ...rosie, ...blank, year: new Date().getFullYear() })
    expect(current.name).toBe('otp')
    expect(town.town.codes).toMatchObject([{ mobileNum: '12425550199' }])
    expect(context.CURRENT_USER).toMatchObject({
      ...rosie,
      mobileNum: '12425550199',
      radius: '100.00 Miles',
      uuid: 'test-device',
      platformNotificationsFlag: true,
    })
    // Sending the form signs nobody in: the record waits in `context.CURRENT_USER`, and nothing is
    // stored until the code is accepted.
    expect([signedIn(), preferences.LOGGED_USER]).toEqual([false, undefined])
  })

  test('stands as it was sent until a code is accepted', async () => {
    // Opens a new form each time and reads what it starts with, so the entries must have been kept
    // outside the screen that was closed.
    const form = () => {
      const { screen, close } = openScreen(registration)
      close()
      return screen.User
    }
    await fillIn()
    await go('categories')
    await go('registration')
    expect(form()).toMatchObject(rosie)
    await go('otp')
    const { screen } = openScreen(otp)
    screen.OTPCode = town.town.codes[0]!.otp
    await screen.Verify()
    expect(form().endUserName).toBeUndefined()
  })

  // The last column lists the dialogs. A missing name and a bad address hold the form back without
  // one; only a wrong year is put into words.
  test.each([
    ['without a name', { endUserName: ' ' }, []],
    ['with half an e-mail address', { endUserEmailAddr: 'rosie@' }, []],
    ['with two figures for a year', { year: 88 }, ['You entered wrong year, please check once']],
    ['with a year to come', { year: new Date().getFullYear() + 1 }, ['You entered wrong year, please check once']],
  ])('sends nothing %s', async (_, wrong, words) => {
    // Starts from the other value, so that the '0' at the end shows that the form has set it.
    preferences.STATUS = '1'
    await fillIn({ ...rosie, ...wrong })
    expect([current.name, town.town.codes, told]).toEqual(['registration', [], words])
    expect(preferences.STATUS).toBe('0')
  })

  test('passes a refusal on in the words of the server, and nobody is signed in', async () => {
    await fillIn({ ...rosie, endUserEmailAddr: 'alma@example.com' })
    expect(told).toEqual(['This e-mail address belongs to another account.'])
    expect([current.name, context.CURRENT_USER]).toEqual(['registration', undefined])
  })
})

// The history is customerdetails, categories, registration. The form gives way to the home that
// lies before it, and one step back from there reaches customerdetails, so home is not in the
// history twice.
test('whom a step forward leads to the form after the registration is led back home', async () => {
  town = await openTown({ as: 'u1' })
  await go('customerdetails', { ID: 'k1' })
  await go('categories')
  await go('registration')
  openScreen(registration).close()
  await pass(10)
  expect(current.name).toBe('categories')
  stepBack()
  await pass(10)
  expect(current.name).toBe('customerdetails')
})

test('who has stepped back to the form is led home once the code is accepted, and back from there past the terms', async () => {
  await go('categories')
  await go('customerdetails', { ID: 'k1' })
  await go('termsconditions')
  await fillIn()
  const { screen, close } = openScreen(otp)
  // The delay holds the answer back for 50 ms, long enough to step back to the form before the
  // code is accepted.
  town.faults.push({ match: 'validateOtp', delay: 50 })
  screen.OTPCode = town.town.codes[0]!.otp
  // Not awaited, since the answer cannot arrive before `pass` moves the clock.
  void screen.Verify()
  stepBack()
  close()
  const form = openScreen(registration)
  await pass(100)
  form.close()
  expect([current.name, signedIn()]).toEqual(['categories', true])
  stepBack()
  await pass(10)
  expect(current.name).toBe('customerdetails')
})

// The failed call must leave both the user in memory and the stored record as they were; a form
// that cleared them before sending would fail here.
test('a registration on which the server breaks down signs nobody out', async () => {
  town = await openTown({ as: 'u1' })
  town.faults.push({ match: 'mobileappext/endUser', fail: 500 })
  await fillIn()
  expect([user()?.id, JSON.parse(preferences.LOGGED_USER!)]).toEqual(['u1', expect.objectContaining({ id: 'u1' })])
})

describe('the code screen', () => {
  // The default '0' serves as a wrong code.
  const enter = async (screen: ReturnType<typeof otp>, code = '0') => {
    screen.OTPCode = code
    await screen.Verify()
  }
  const open = async () => {
    await fillIn()
    return openScreen(otp)
  }
  // A function, because the code exists only after the form was sent.
  const rightCode = () => town.town.codes[0]!.otp

  test('signs the person in, reports the device, and starts the jobs for a new user', async () => {
    const { screen, close } = await open()
    town.calls.length = 0
    await enter(screen, rightCode())
    close()
    expect(current.name).toBe('categories')
    expect(user()).toMatchObject({ endUserName: rosie.endUserName, mobileNum: '12425550199' })
    expect(JSON.parse(preferences.LOGGED_USER!)).toMatchObject({ id: user()!.id, otpRequired: false })
    expect(http.token).toBe(user()!.authToken!.token)
    expect(town.calls.at(-1)).toContain('pushGCMToken')
    // The jobs start 2000 ms after the code was accepted: none is seen at 1900, and the first ones
    // are there 100 ms later. The pattern on the joined calls also fixes their order.
    await pass(1900)
    expect(town.calls.join()).not.toContain('updateUUIdDetails')
    await pass(100)
    expect(town.calls.join()).toMatch(/updateUUIdDetails.*instantSurveys.*withRespectToCommCustId/)
    await pass(2000)
    expect(town.calls.at(-1)).toContain('instantAdvancedNotifications')
  })

  test('takes a code that is accepted after its screen was left, and the footer no longer offers to register', async () => {
    const { screen, close } = await open()
    await loadSections()
    const labels = () => context.FooterdatafromsectionData?.map(({ lableName }) => lableName)
    expect(labels()).toContain('Register')
    town.faults.push({ match: 'validateOtp', delay: 50 })
    const entered = enter(screen, rightCode())
    stepBack()
    close()
    await pass(100)
    // Awaited only after the clock has moved; the other way round, the test would wait for an
    // answer that cannot come.
    await entered
    // No form is opened here after the step back, so nothing leads on to home, yet the person is
    // signed in.
    expect([current.name, signedIn()]).toEqual(['registration', true])
    expect(labels()).not.toContain('Register')
  })

  test.each([
    ['once a code is accepted', false],
    ['for somebody who is registered already', true],
  ])('gives way to home %s: back leads to what was there before the registration', async (_, registered) => {
    await go('customerdetails', { ID: 'k1' })
    await go('termsconditions')
    await fillIn()
    // The user is set before the code screen opens, so the screen finds somebody signed in and
    // gives way without a code.
    if (registered) replaceUser({ id: 'u1' })
    const { screen, close } = openScreen(otp)
    if (!registered) await enter(screen, rightCode())
    await pass(10)
    close()
    expect(current.name).toBe('categories')
    // The name is changed after the arrival at home, to show that stepping back does not bring an
    // older record with it.
    replaceUser({ ...user()!, endUserName: 'Rosie Rolle' })
    stepBack()
    await pass(10)
    expect([current.name, user()?.endUserName]).toEqual(['customerdetails', 'Rosie Rolle'])
  })

  // The lock falls on the fourth tap, not on the third wrong code. That tap is not checked at all:
  // even the right code is not sent to the server.
  test('closes for 15 minutes after three wrong codes, then gives three fresh tries', async () => {
    const { screen } = await open()
    for (const _ of [1, 2, 3]) await enter(screen)
    expect(told).toEqual(Array(3).fill('Please enter the correct OTP'))
    town.calls.length = 0
    await enter(screen, rightCode())
    await pass(0)
    expect(told[3]).toBe(town.town.texts.validateotpstoppinginterval)
    expect(town.calls.join()).not.toContain('validateOtp')
    expect(town.town.codeLocks).toMatchObject([{ otpReceiverEndUserMobileNum: '12425550199' }])
    expect([screen.countdown, screen.closed, context.TimerOn]).toEqual(['15:00', true, true])
    // 14 minutes and 59 seconds leave 00:01 on show; one second more empties the countdown and
    // opens the screen.
    await pass(14 * 60_000 + 59_000)
    expect([screen.countdown, context.TimerOn]).toEqual(['00:01', true])
    await pass(1000)
    expect([screen.countdown, screen.closed, context.TimerOn]).toEqual(['', false, false])
    // Two wrong codes and then the right one: this third try passes only if the count began anew
    // after the lock.
    for (const _ of [1, 2]) await enter(screen)
    await enter(screen, rightCode())
    expect(signedIn()).toBe(true)
  })

  test('blocks and ends the app on the tap after the third lock', async () => {
    const exit = vi.spyOn(lifecycle, 'exit').mockResolvedValue()
    const { screen } = await open()
    // Each round is three wrong codes, the tap that locks, and the 15 minutes until the screen
    // opens again. After three rounds, three more wrong codes are still answered as usual, and the
    // tap after them makes the fourth lock, which ends the app.
    for (let lock = 0; lock < 3; lock++) {
      for (let tap = 0; tap < 4; tap++) await enter(screen)
      await pass(15 * 60_000)
    }
    for (let tap = 0; tap < 3; tap++) await enter(screen)
    expect(exit).not.toHaveBeenCalled()
    await enter(screen)
    await pass(0)
    expect(told.at(-1)).toBe(town.town.texts.validateotpblockmessage)
    expect([exit.mock.calls.length, preferences.blockCounvalue, town.town.codeLocks.length]).toEqual([1, '4', 4])
    exit.mockRestore()
  })

  test.each([
    ['does not count a try without an answer', 'offline', true],
    ['counts a try to which the server says something, since some refuse a wrong code by breaking down', 500, false],
  ] as const)('%s', async (_, fail, isOpen) => {
    const { screen } = await open()
    // The fault is used up after three calls, so a fourth would succeed. Offline tries do not
    // count and the right code signs in; after three errors of the server the fourth tap locks
    // instead.
    town.faults.push({ match: 'validateOtp', fail, times: 3 })
    for (const _ of [1, 2, 3]) await enter(screen, rightCode())
    expect([told.length, told.join()]).toEqual([3, expect.not.stringContaining('OTP')])
    await enter(screen, rightCode())
    expect(signedIn()).toBe(isOpen)
  })
})

describe('the start screen', () => {
  test.each([
    ['a user with a home screen of their own', { myHomeScreenFlag: true }, 'Homecategories'],
    ['a user without', { myHomeScreenFlag: false }, 'categories'],
  ])('gives way to the home of %s, with a fresh record', async (_, flags, state) => {
    town = await openTown({ as: 'u1' })
    // Changes the record on the server after the session was opened, so the flag and the name can
    // only come from a fresh load.
    Object.assign(town.town.people[0]!.user, flags, { endUserName: 'Alma R.' })
    await go('weatherreport')
    await go('home')
    openScreen(visitorhome)
    await pass(10)
    expect([current.name, user()?.endUserName]).toEqual([state, 'Alma R.'])
    stepBack()
    await pass(10)
    expect(current.name).toBe('weatherreport')
  })

  test.each([
    ['cannot be refreshed to the dashboard', { fail: 500 }, 'categories'],
    ['is long in coming to the home that they had', { delay: 60_000 }, 'Homecategories'],
  ])('sends a user whose record %s', async (_, fault, state) => {
    town = await openTown({ as: 'u1' })
    // The stored record has a home screen of its own. A failed refresh leads to 'categories' all
    // the same, while one that takes 60 seconds is given up by 3010 ms in favour of what is
    // stored.
    preferences.LOGGED_USER = JSON.stringify({ ...user(), myHomeScreenFlag: true })
    town.faults.push({ match: 'u1/mobile', ...fault })
    openScreen(visitorhome)
    await pass(3010)
    expect(current.name).toBe(state)
  })

  test('greets a new device with its pictures, which it asks for only if the start of the app has none', async () => {
    const { screen } = openScreen(visitorhome)
    await pass(10)
    expect([screen.CanShowHome, screen.sliderimages.length]).toEqual([true, 3])
    context.sliderimagess = screen.sliderimages.slice(0, 1)
    town.calls.length = 0
    // The single picture from `context` is there at once, before the clock moves, and no call for
    // sliders follows.
    expect(openScreen(visitorhome).screen.sliderimages).toHaveLength(1)
    await pass(10)
    expect(town.calls.join()).not.toContain('sliders')
  })
})
