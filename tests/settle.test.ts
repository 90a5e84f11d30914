/*
 * Follows a payment from sending to being told. `settle` calls the given send function, sorts the
 * answer into done, refused, uncertain or unanswered, and hands that outcome to a callback that
 * shows it; meanwhile `underWay` is true and a second payment is dropped. A note of what was sent
 * stays on the device until the outcome counts as told, and `lostPayments` returns it at the next
 * start. The tests replace `fetch`, `storage` or `document` to lose an answer, restart the app or
 * hide it.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { Sandbox } from '../sandbox/server'
import { nativeDialogs } from '../src/platform/dialogs'
import { storage } from '../src/platform/storage'
import { isPaid, type PaymentReply } from '../src/services/customer/payments'
import { customerservice } from '../src/services/customerservice'
import { alert, openDialogs, openMessage } from '../src/shell/dialogs'
import { listen } from '../src/shell/events'
import { current, go } from '../src/shell/go'
import { loadPreferences } from '../src/shell/preferences'
import { REST } from '../src/shell/resting'
import { once, pause } from '../src/shell/screen'
import { lostPayments } from '../src/shell/sent'
import { replaceUser } from '../src/shell/session'
import { settle, underWay, type Outcome } from '../src/shell/settle'
import { tellLost } from '../src/ui/lostpayments'
import { openTown, paymentResult } from './town'

let town: Sandbox
beforeEach(async () => {
  town = await openTown({ as: 'u1' })
  await go('categories')
})

const sent = { amount: 25, whom: 'to Conch Shack' }

/**
 * Replaces `fetch` when the payment is sent and not when the table is built, since `beforeEach`
 * opens a town in between. The payment still goes through `customerservice.donate`, so status and
 * body are judged as in the app.
 */
const reply = (status: number, body?: string) => async () => {
  globalThis.fetch = async () => new Response(body, { status })
  return customerservice.donate({} as Parameters<typeof customerservice.donate>[0])
}

// A verdict outranks the status: `success` or a `transactionId` means done, a `type` means refused
// even with status 500. Words without a verdict are uncertain, and an answer that cannot be read
// is unanswered. `perhaps` follows as a new sentence: 'No' gets a full stop, 'Your session has
// expired.' no second one.
test.each<[string, () => Promise<PaymentReply>, object]>([
  ['success', reply(200, '{"success":true}'), { is: 'done', reply: { success: true } }],
  ['an id of the transaction', reply(200, '{"data":[{"transactionId":"t1"}]}'), { is: 'done' }],
  [
    'a refusal',
    reply(200, '{"success":false,"type":"KYC","message":"No"}'),
    { is: 'refused', type: 'KYC', message: 'No' },
  ],
  ['a refusal without words', reply(403), { is: 'refused', message: '' }],
  ['a refusal by a server that breaks down over it', reply(500, '{"type":"KYC"}'), { is: 'refused', type: 'KYC' }],
  ['an error with words', reply(500, '{"message":"No"}'), { is: 'uncertain', message: 'No. Look at your orders.' }],
  ['a server that broke down over it', reply(500, '<h1>Oops</h1>'), { is: 'unanswered' }],
  [
    'a reply that says neither yes nor no',
    reply(200, '{"message":"Your session has expired."}'),
    { is: 'uncertain', message: 'Your session has expired. Look at your orders.' },
  ],
  ['nothing', reply(200, 'null'), { is: 'unanswered', message: 'No answer arrived. Look at your orders.' }],
  ['an empty reply', reply(200), { is: 'unanswered' }],
  ['a page', reply(200, '<h1>Sign in to this network</h1>'), { is: 'unanswered' }],
  ['a gateway that gave up', reply(524), { is: 'unanswered' }],
])('the answer to a payment: %s', async (_, send, expected) => {
  let told: Outcome<PaymentReply> | undefined
  await settle(send, (outcome) => (told = outcome), { sent, isDone: isPaid, perhaps: 'Look at your orders.' })
  expect(told).toMatchObject(expected)
})

test('the next payment can be sent once the outcome is on show, answered or not; lists that are held are old then', async () => {
  let old = 0
  listen('settled', () => old++)
  void openMessage({ html: 'Really?' })
  // Holds the answer back for 20 ms, so that the second `settle` comes while the first is under
  // way. That one is dropped without sending: `town.calls` holds one donation.
  town.faults.push({ match: 'donate', delay: 20 })
  const donate = () => customerservice.donate({} as Parameters<typeof customerservice.donate>[0])
  const first = settle(donate, () => openMessage({ html: 'Thank you' }), { sent, isDone: isPaid })
  void settle(donate, () => openMessage({ html: 'Twice' }), { sent, isDone: isPaid })
  expect([underWay.value, openDialogs.length]).toEqual([true, 2])
  // Resolves although 'Thank you' is still open: the next payment waits until the outcome is
  // shown, not until its message is closed.
  await first
  expect(openDialogs.map(({ message }) => message!.html)).toEqual(['Thank you'])
  expect([underWay.value, old]).toEqual([false, 1])
  expect(town.calls.filter((call) => call.includes('donate'))).toHaveLength(1)
})

test.each([
  ['lost answer may be booked after it: what is on show is old once more when its message has closed', 524, 2],
  ['server that broke down may book it too', 500, 2],
  ['refusal is final', 403, 1],
])('a %s', async (_, status, times) => {
  let old = 0
  onTestFinished(listen('settled', () => old++))
  await settle(reply(status, '{"message":"No"}'), () => openMessage({ html: 'Told' }), { sent, isDone: isPaid })
  await pause(5)
  expect(old).toBe(1)
  // Closing the message raises `settled` again where the booking may still follow, so lists loaded
  // in the meantime count as old too.
  openDialogs[0]!.close()
  await pause(5)
  expect(old).toBe(times)
})

test('whoever leaves beneath the message of an outcome is not led on from the screen that paid', async () => {
  let led: boolean | undefined
  const paid = settle(
    reply(200, '{"success":true}'),
    async (_, stayed) => {
      // `stays` keeps the message open while the screen beneath changes. `stayed` is asked after
      // the message has closed, as the user can leave until then.
      await openMessage({ html: 'Thank you' }, { stays: true })
      led = stayed()
    },
    { sent, isDone: isPaid },
  )
  await expect.poll(() => openDialogs.length).toBe(1)
  await go('termsconditions')
  openDialogs[0]!.close('OK')
  await paid
  // Polled, since `settle` can resolve before its callback has ended; undefined would mean that
  // the callback never got that far.
  await expect.poll(() => led).toBe(false)
})

test('a payment whose answer was not awaited is told once by the next start of whoever sent it', async () => {
  const stored: Record<string, string> = {}
  vi.spyOn(storage, 'set').mockImplementation(async (key, text) => void (stored[key] = text))
  vi.spyOn(storage, 'remove').mockImplementation(async (key) => void delete stored[key])
  vi.spyOn(storage, 'load').mockImplementation(async () => ({ ...stored }))
  let answer: (reply: PaymentReply) => void
  const paid = settle(
    () => new Promise<PaymentReply>((resolve) => (answer = resolve)),
    () => openMessage({ html: 'Thank you' }),
    { sent, isDone: isPaid },
  )
  // Plays a start of the app: the preferences are read from `stored`, a user is set, and the
  // payments not yet told come back for that user alone, hence none for u2.
  const started = async (id: string) => {
    await loadPreferences()
    replaceUser({ id })
    return await lostPayments()
  }
  expect(await started('u2')).toEqual([])
  const lost = await started('u1')
  void tellLost([...lost, ...lost])
  const { press, ...told } = await paymentResult()
  expect(told).toMatchObject({ ...sent, is: 'unanswered', buttons: ['My Transactions', 'Ok'] })
  // closed again before that could be read, the app has not told it yet
  expect(await started('u1')).toEqual(lost)
  // The note disappears by itself once the message has been on show for a while, before any button
  // is pressed; the longer timeout leaves room for that.
  await expect.poll(() => started('u1'), { timeout: 5000 }).toEqual([])
  press('My Transactions')
  await expect.poll(() => current.name).toBe('alltypetransactions')

  // The first payment has to end here, or the next `settle` would be dropped as a second payment
  // under way.
  answer!({ success: true, message: '' })
  await paid
  // this answer comes while the app lies in the background, where it could be closed before anybody looks
  const page = Object.assign(new EventTarget(), { visibilityState: 'hidden' })
  vi.stubGlobal('document', page)
  await settle(reply(200, '{"success":true}'), () => openMessage({ html: 'Thank you' }), { sent, isDone: isPaid })
  const kept = () => Object.keys(stored).filter((key) => key.startsWith('sent.'))
  // More time than `REST` passes, but on a hidden page that does not count, so the note stays.
  await pause(REST + 100)
  expect(kept()).toHaveLength(1)
  page.dispatchEvent(new Event('visibilitychange'))
  await expect.poll(kept).toEqual([])
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

const page = new EventTarget()
test.each<[string, () => unknown, () => unknown]>([
  ['pressed', () => openMessage({ html: 'Told' }), () => page.dispatchEvent(new Event('click'))],
  ['closed by the back button', () => openMessage({ html: 'Told' }), () => openDialogs.at(-1)!.close()],
  ['left by the back button', () => go('about', {}, { replace: true }), () => go('categories')],
])('"No Answer" counts as told once it is %s', async (_, show, end) => {
  vi.stubGlobal('document', page)
  const forgotten = vi.spyOn(storage, 'remove')
  const pay = (send: () => Promise<PaymentReply>) => settle(send, show, { sent, isDone: isPaid })
  await pay(reply(524))
  // Here time alone is not enough for a lost answer: nothing may be removed until the message is
  // pressed, closed or left.
  await pause(REST + 100)
  expect(forgotten).not.toHaveBeenCalled()
  await end()
  await expect.poll(() => forgotten.mock.calls.length).toBe(1)
  // A refusal needs no such act; its note is removed although `end` is not called again.
  await pay(reply(403))
  await expect.poll(() => forgotten.mock.calls.length).toBe(2)
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

test('a screen that fails to tell the outcome does not stop all further payments', async () => {
  const broken = settle(reply(200, '{"success":true}'), () => Promise.reject(new Error('no screen')), {
    sent,
    isDone: isPaid,
  })
  await expect(broken).rejects.toThrow('no screen')
  expect(underWay.value).toBe(false)
})

test('a button turns while something is under way, but not while it asks or reproaches', async () => {
  let read = () => {}
  nativeDialogs.alert = () => new Promise((resolve) => (read = resolve))
  // An open dialog by itself does not stop the turning; what counts is one that opens after the
  // press.
  void openMessage({ html: 'The dialog that the button stands in' })
  const button = once(async () => {
    await pause(5)
    await openMessage({ html: 'Really?' })
    await pause(5)
    await alert('Please enter an amount')
  })
  // Samples of `busy`: true during the first pause, false while 'Really?' waits, true again as
  // soon as that closes. Then the alert makes it false once more, before `read` has ended the
  // alert.
  const turns: boolean[] = []
  const done = button()
  turns.push(button.busy)
  await expect.poll(() => openDialogs.length).toBe(2)
  turns.push(button.busy)
  openDialogs[1]!.close()
  turns.push(button.busy)
  await expect.poll(() => button.busy).toBe(false)
  read()
  await done
  expect(turns).toEqual([true, false, true])
})
