/*
 * Checks how service calls behave when the server no longer accepts a token, for a user and for a
 * visitor. `endSignIns` makes the town refuse the present tokens; the tests then count in `calls`
 * how often a token was renewed and how often a request was sent. Reads are repeated after a
 * renewal, payments are not, and a refusal for lack of rights must neither renew without end nor
 * block a later renewal.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { endSignIns } from '../sandbox/town/town'
import { couponservice } from '../src/services/couponservice'
import { customerservice } from '../src/services/customerservice'
import { http } from '../src/services/http'
import { transferCreditsService } from '../src/services/transfercreditsservice'
import { walletservice } from '../src/services/walletservice'
import { context } from '../src/shell/context'
import { endUserId, recipient, refreshToken } from '../src/shell/session'
import { openTown } from './town'

const DAYS = 86_400_000
const people: [string, string | undefined][] = [
  ['user', 'u1'],
  ['visitor', undefined],
]

afterEach(() => void vi.restoreAllMocks())

async function open(as?: string) {
  const sandbox = await openTown({ as })
  // a visitor's device is known to the town, as after a start
  await refreshToken()
  // Drops the calls of the start, so that counts begin at zero. The array is emptied in place,
  // since the town goes on writing to this one.
  sandbox.calls.length = 0
  const count = (piece: string) => sandbox.calls.filter((call) => call.includes(piece)).length
  return { ...sandbox, count }
}
const read = () => couponservice.getAllNotificationsData(recipient())
const pay = () =>
  transferCreditsService.transferCreditsProcess({
    id: endUserId()!,
    countryCode: 'BS',
    mobileNum: '12425550102',
    amount: 1,
  })

test.each(people)('a %s is signed in anew when calls are refused, once for all of them', async (_, as) => {
  const { town, count, faults } = await open(as)
  endSignIns(town)
  const replies = await Promise.all([read(), read(), read()])
  expect(replies.every((reply) => Array.isArray(reply))).toBe(true)
  // Each of the three reads goes out twice, before and after the renewal they share.
  expect([count('checkTokenStatus'), count('GET ')]).toEqual([1, 6])
  // and again, however soon the new one ends, also after a try that has failed
  endSignIns(town)
  // `oken` matches `Token` as well as `token`. The renewal can't get through, so the caller sees
  // the first refusal; the next read must try to renew again.
  faults.push({ match: 'oken', fail: 'offline' })
  await expect(read()).rejects.toMatchObject({ status: 403 })
  faults.length = 0
  await read()
})

test.each(people)(
  'a %s whose app comes back after weeks waits for a new token, and is refused nothing',
  async (_, as) => {
    const { town, count, faults } = await open(as)
    // Moves the clock past the life of the token, so the app can tell by itself that it needs a
    // new one before asking.
    vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 31 * DAYS)
    // without a network it is tried again by the next call
    faults.push({ match: '', fail: 'offline' })
    await expect(read()).rejects.toMatchObject({ status: 0 })
    faults.length = 0
    await Promise.all([read(), read()])
    expect(http.token).toBe(town.tokens.at(-1)!.token)
    // One failed read and two good ones make three requests: none was refused and sent again.
    expect(count('GET ')).toBe(3)
  },
)

test('a payment that is refused is not sent again; the next one goes out with the new token', async () => {
  const { town, count } = await open('u1')
  // a check of rights was refused a moment ago, for another reason than the token
  await expect(couponservice.getAllNotificationsData('u2')).rejects.toMatchObject({ status: 403 })
  endSignIns(town)
  await expect(pay()).rejects.toMatchObject({ status: 403 })
  // The payment reached the server once and booked nothing. Only a new call by the user of the
  // service sends it again.
  expect([count('endUserTransanctions'), town.transactions.length]).toEqual([1, 0])
  await pay()
  expect(town.transactions).toHaveLength(1)
})

test('lists and checks of rights come at once after the server has ended a sign-in, whatever was refused before', async () => {
  // Here `u4` is a clerk of `k1` and may make both calls below. The refusal over `u2` must not
  // keep them from getting a new token.
  const { town } = await open('u4')
  const { mobileNum } = context.CURRENT_USER!
  await expect(couponservice.getAllNotificationsData('u2')).rejects.toMatchObject({ status: 403 })
  endSignIns(town)
  const till = customerservice.postscanandpayposmemberchecking('k1', mobileNum!)
  const history = walletservice.GetAlltransactionsbyweek('u4', 0, Date.now() / 1000, 0)
  await expect(Promise.all([till, history])).resolves.toMatchObject([{ member: { role: 'clerk' } }, {}])
})

test('what is not allowed is asked for once, however often it is tried, and renews the token once', async () => {
  const { count } = await open('u1')
  for (let time = 0; time < 3; time++)
    await expect(couponservice.getAllNotificationsData('u2')).rejects.toMatchObject({ status: 403 })
  // Three tries send three requests. The first leads to a token check, but even that one isn't
  // repeated afterwards.
  expect([count('checkTokenStatus'), count('notifications/u2')]).toEqual([1, 3])
})

test('two kinds of calls that are not allowed check the token once, also if one is refused later', async () => {
  const { count, faults } = await open('u1')
  // This refusal arrives after the other has already had the token checked, and must not start a
  // second check.
  faults.push({ match: 'notifications/u2', delay: 100 })
  const history = walletservice.GetAlltransactionsbyweek('u2', 0, Date.now() / 1000, 0)
  const refusals = await Promise.allSettled([couponservice.getAllNotificationsData('u2'), history])
  expect(refusals).toMatchObject([{ reason: { status: 403 } }, { reason: { status: 403 } }])
  expect(count('checkTokenStatus')).toBe(1)
})

test('a clock that runs a year ahead has no token renewed for each call', async () => {
  const { count } = await open('u1')
  const [reach, now] = [fetch, Date.now]
  let inApp = true
  // App and town share one `Date.now`, so the clock runs ahead only outside of `fetch`.
  vi.spyOn(Date, 'now').mockImplementation(() => now() + (inApp ? 365 * DAYS : 0))
  // the server's own clock is right
  vi.stubGlobal('fetch', (...call: Parameters<typeof fetch>) => {
    inApp = false
    // Set back on failure too, or the app would go on with the right clock.
    return reach(...call).finally(() => (inApp = true))
  })
  // One after the other, as `inApp` is a single flag that overlapping calls would upset.
  for (let time = 0; time < 3; time++) await read()
  expect(count('checkTokenStatus')).toBe(1)
})
