/*
 * Checks the list of notification senders, the list of one company's notifications, and the way
 * back from where a notification leads. A test starts a sandbox town through `start`, either
 * signed in as a user or as a bare device, then opens a screen and moves fake time on with `pass`.
 * What the server holds is read and changed through `town`, which is assigned anew by `start`, so
 * that call has to come first. `current` tells which state the app is in after a link or a press
 * of back.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import type { Sandbox } from '../sandbox/server'
import { companynotifications } from '../src/areas/account/companynotifications'
import { mynotifications } from '../src/areas/account/mynotifications'
import { companypage } from '../src/areas/companypage/companypage'
import { inAppBrowser } from '../src/platform/browser'
import type { NotificationItem } from '../src/services/couponservice'
import { context } from '../src/shell/context'
import { current, go } from '../src/shell/go'
import { preferences } from '../src/shell/preferences'
import { pressBack } from '../src/shell/back'
import { refreshDeviceToken, registerDeviceRecord } from '../src/shell/session'
import { answerDialogs, nassau, openScreen, openTown } from './town'

let town: Sandbox
/**
 * The async variant lets promises settle between timers, so replies of the sandbox arrive while
 * the clock is moved.
 */
const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)

/**
 * Without `as` the device gets a record of its own and its token is refreshed with that record's
 * id. The push id is put into the context before either call.
 */
async function start({ as }: { as?: string }) {
  town = await openTown({ as })
  context.REGISTEREDID = { registrationId: 'push-1' }
  if (!as) await refreshDeviceToken((await registerDeviceRecord(null)).id)
}
beforeEach(() => void vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

const conchCorner = { ID: 'k1', custName: 'Conch Corner', IsFromPA: false }
async function openList(params: object = conchCorner) {
  await go('custnotifications', params as typeof conchCorner)
  return openScreen(companynotifications).screen
}

describe('my notifications', () => {
  test('have one row for each company and kind, which leads to its list', async () => {
    await start({ as: 'u1' })
    const { screen } = openScreen(mynotifications)
    await pass(10)
    const names = screen.companies.map(({ commCustName }) => commCustName)
    // The set has as many names as the list, so no company has two rows although some have several
    // notifications: `k1` alone has three in the table further down.
    expect([names.length, names[0], new Set(names).size]).toEqual([6, 'Conch Corner', 6])
    expect(screen.platform).toMatchObject([{ commCustId: 'all', message: 'Welcome to Kelvora!' }])
    await screen.open(screen.platform[0]!)
    expect(current).toMatchObject({ name: 'custnotifications', params: { ID: 'all', IsFromPA: 'true' } })
  })

  test('of a device are those of the platform', async () => {
    await start({})
    const { screen } = openScreen(mynotifications)
    await pass(10)
    expect([screen.companies.length, screen.platform.length]).toEqual([0, 1])
  })

  test('say when there are none, and can be asked for again after a failure', async () => {
    await start({ as: 'u1' })
    town.town.notifications.set('u1', [])
    // `times: 1` makes the first request fail and lets the `load` below reach the server. The
    // empty-list message must stay hidden after the failure, since nothing is known about the list
    // then; an empty reply is what brings it up.
    town.faults.push({ match: 'notifications', fail: 'offline', times: 1 })
    const { screen } = openScreen(mynotifications)
    await pass(10)
    expect([screen.failed, screen.EnableMessageDiv]).toEqual([true, false])
    await screen.load()
    expect([screen.failed, screen.EnableMessageDiv]).toEqual([false, true])
  })
})

describe('the notifications of a company', () => {
  test.each([
    ['u1', 3000],
    [undefined, 4000],
  ])('of %s are shown at once, and those that the server learns of meanwhile after %s ms', async (as, later) => {
    await start({ as })
    const screen = await openList({ ID: 'all' })
    await pass(10)
    expect(screen.CommCustdata).toHaveLength(2)
    // The array is the one that the town itself holds, so `unshift` changes what the next reply
    // contains without a `set`.
    const held = [...town.town.notifications.values()].at(-1)!
    held.unshift({ ...held.find(({ commCustId }) => commCustId === 'all')!, id: 'new' })
    // For `u1` the clock stands at 10 + 2980 = 2990 ms after this step and still shows two rows;
    // 20 ms later, at 3010, the third is there. The device does the same around 4000 ms.
    await pass(later - 20)
    expect(screen.CommCustdata).toHaveLength(2)
    await pass(20)
    expect(screen.CommCustdata).toHaveLength(3)
  })

  // Company ids are compared whole: `k` finds nothing although `k1` has three rows. A missing
  // platform flag gives nothing for `k1` but both rows for `all`, and a missing company gives the
  // 18 rows of all companies. The test waits ten seconds, so the later request has been made as
  // well.
  test.each([
    ['u1', 'k1', false, 3],
    ['u1', 'k1', true, 0],
    ['u1', 'k1', undefined, 0],
    ['u1', 'k', false, 0],
    ['u1', 'all', undefined, 2],
    ['u1', undefined, false, 18],
    [undefined, 'all', false, 2],
  ])('are chosen whole by user %s, company %s and platform %s: %s', async (as, ID, IsFromPA, count) => {
    await start({ as })
    const screen = await openList({ ID, IsFromPA })
    await pass(10_000)
    expect([screen.CommCustdata.length, screen.EnableMessageDiv]).toEqual([count, count === 0])
  })

  test('lead to pages, maps and screens, and from there back to the list', async () => {
    await start({ as: 'u1' })
    Object.assign(context, { CurrentLatitude: nassau.latitude, CurrentLongitude: nassau.longitude })
    const opened = vi.spyOn(inAppBrowser, 'open').mockResolvedValue()
    const screen = await openList()
    await pass(10_000)
    const [outside, inside, plain] = screen.CommCustdata
    await screen.ClickedonNotification(outside!)
    await screen.ClickedonNotification({ ...outside!, notificationLink: 'where we are' })
    await screen.ClickedonNotification({ ...outside!, notificationLink: 'javascript:alert("http")' })
    // Exactly two calls are expected: the web page, and a map at the position set above. The link
    // that merely contains "http" inside a script must open nothing.
    expect(opened.mock.calls).toEqual([['https://example.com'], [expect.stringContaining('q=loc:25.0782+-77.3431')]])
    await screen.ClickedonNotification(plain!)
    expect(current.name).toBe('custnotifications')

    await screen.ClickedonNotification(inside!)
    expect([current.name, preferences.FullNotificationsPage]).toEqual(['custcoupons', 'entered'])
    // With this preference emptied, the `k1` expected after going back has to come from the params
    // the list was opened with. They return as text: `false` went in, `'false'` comes out.
    preferences.IndivudualCommcustId = ''
    pressBack()
    await pass(10)
    expect(current).toMatchObject({ name: 'custnotifications', params: { ID: 'k1', IsFromPA: 'false' } })
  })

  test('lie behind the category that a link opened, and that behind the company', async () => {
    await start({ as: 'u1' })
    const screen = await openList()
    const notificationLink = "commcustlist-({'id':'7'})"
    await screen.ClickedonNotification({ notificationLinkType: 'internal', notificationLink } as NotificationItem)
    await go('customerdetails', { ID: 'k1' })
    openScreen(companypage).close()
    // The states were entered in the order list, category, company, so back has to pass through
    // the category before it reaches the list. Leaving out either step would lose a page the user
    // has seen.
    for (const opened of ['commericalcustomers', 'custnotifications']) {
      pressBack()
      await pass(10)
      expect(current.name).toBe(opened)
    }
  })

  test.each(['custnotifications', 'Individualcustnotifications'] as const)(
    'opened as %s are one step from where they were opened, also after a link was followed',
    async (state) => {
      await start({ as: 'u1' })
      await go('customerdetails', { ID: 'k1' })
      await go(state, { ...conchCorner, IsFromPA: 'false' })
      const { screen } = openScreen(companynotifications)
      await pass(10_000)
      await screen.ClickedonNotification(screen.CommCustdata[1]!)
      for (const opened of [state, 'customerdetails']) {
        pressBack()
        await pass(10)
        expect(current.name).toBe(opened)
        // Going back changes the state without opening a screen in the test, so the list is opened
        // here as the app would do it. The next press of back must then leave the list and not
        // repeat the followed link.
        if (opened === state) openScreen(companynotifications)
      }
    },
  )

  test.each([
    ['a user', 'u1', conchCorner, 3],
    ['a device', undefined, { ID: 'all' }, 2],
  ])('are deleted for %s once that is confirmed', async (_, as, params, count) => {
    await start({ as })
    // The first attempt is declined and the second is confirmed but meets the failing DELETE.
    // Neither may enter the list anew, so `opened` keeps its value until the third attempt.
    const told = answerDialogs(false, true, true)
    const screen = await openList(params)
    await pass(10_000)
    const { opened } = current
    const [first] = screen.CommCustdata
    await screen.deletenotification(first!)
    town.faults.push({ match: 'DELETE', fail: 'offline', times: 1 })
    await screen.deletenotification(first!)
    expect([current.opened, told.length]).toEqual([opened, 3])

    await screen.deletenotification(first!)
    // A successful deletion enters the same state once more, which raises `opened` by one. The row
    // must be gone from the new screen and from what the town holds.
    expect(current).toMatchObject({ name: 'custnotifications', opened: opened + 1 })
    expect(openScreen(companynotifications).screen.CommCustdata).toHaveLength(count - 1)
    expect([...town.town.notifications.values()][0]!.some(({ id }) => id === first!.id)).toBe(false)
  })
})
