/*
 * Checks the entry of a new card and the choice of a period without opening a screen. The card is
 * validated on the device by check, and token then asks the card processor; the period watches its
 * own fields and moves its error mark accordingly.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { momentText } from '../src/rules/dates'
import { cardExpiry, newCard } from '../src/ui/newcard'
import { choosePeriod } from '../src/ui/period'
import { openTown } from './town'

beforeEach(() => openTown({ as: 'u1' }))

const good = { number: '4242 4242 4242 4242', expiry: '12/26', cvc: '123', name: 'Alma Rolle' }

test.each([
  ['number', '4242 4242 4242 4243'],
  ['number', '0'],
  ['expiry', '11/26'],
  ['expiry', '13/27'],
  ['expiry', '12'],
  ['cvc', '12'],
  ['name', ' '],
] as const)('a card whose %s is "%s" is not sent', (field, value) => {
  // In the last hour of December 2026 a card of 12/26 is still good and 11/26 is not. Faking Date
  // alone leaves timers running.
  vi.useFakeTimers({ now: new Date(2026, 11, 31, 23), toFake: ['Date'] })
  const card = newCard()
  Object.assign(card.card, good)
  expect(card.check()).toBe(true)
  card.card[field] = value
  expect(card.check()).toBe(false)
  expect(card.errors![field]).toBeTruthy()
  vi.useRealTimers()
})

// A slash follows two digits, a single month gets a zero, and long years lose their century.
test.each([
  ['7/27', '07/27'],
  ['12/2027', '12/27'],
  ['122', '12/2'],
  ['1', '1'],
])('the expiry "%s" reads %s', (typed, shown) => expect(cardExpiry(typed)).toBe(shown))

test('the card processor gives a token, or says why not; the token of the session stays here', async () => {
  const card = newCard()
  Object.assign(card.card, good)
  const ask = vi.spyOn(globalThis, 'fetch')
  expect((await card.token()).id).toMatch(/^tok_/)
  expect(JSON.stringify(ask.mock.calls)).not.toContain('AuthRegToken')
  card.card.number = '1'
  await expect(card.token()).rejects.toMatchObject({ data: { message: 'Your card number is incorrect.' } })
  // A request that never got an answer is reported as status 0.
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('offline')))
  await expect(card.token()).rejects.toMatchObject({ status: 0 })
})

test('the mark of a missing end goes with a choice and follows what is emptied', () => {
  const period = choosePeriod()
  period.missing = 'start'
  // Months count from 0, so 5 is June.
  period.end = new Date(2019, 5, 5, 21, 5)
  expect([period.missing, momentText(period.end)]).toEqual([undefined, '5-June-2019 | 9:05 PM'])
  period.missing = 'start'
  period.end = undefined
  expect(period.missing).toBe('end')
})
