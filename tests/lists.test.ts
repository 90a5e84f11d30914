/*
 * Checks on plain values how senders are grouped and sorted, how loosely written numbers are
 * ordered, and how a time of receipt is worded.
 */
import { expect, test } from 'vitest'
import { receivedTime } from '../src/rules/dates'
import { byPosition, orderObjectBy, placeIn, sendersOf } from '../src/rules/lists'

test('senders come with their counts, the platform first and the others by name whatever its case', () => {
  // The ids 7 and '7' are one sender, counted twice under the id and name met first. 'all' leads
  // although Zed would sort last.
  const sent = [
    { from: 7, as: 'beta' },
    { from: 'all', as: 'Zed' },
    { from: '7', as: 'Beta Ltd' },
    { from: 9, as: 'Alpha' },
  ]
  expect(sendersOf(sent, ({ from, as }) => ({ id: from, name: as }))).toEqual([
    { id: 'all', name: 'Zed', count: 1 },
    { id: 9, name: 'Alpha', count: 1 },
    { id: 7, name: 'beta', count: 2 },
  ])
})

test('places are whole numbers, however they are written', () => {
  const places = ['10', 2.7, '2 apples', 1, undefined].map((at) => ({ at }))
  // 2.7 and '2 apples' both count as 2 and so keep their given order; a missing place comes before
  // 1.
  expect(orderObjectBy(places, 'at').map(({ at }) => at)).toEqual([undefined, 1, 2.7, '2 apples', '10'])
})

test('entries of a menu stand in the order of their numbers; one without a number comes last', () => {
  const menu = ['10', 'soon', '2.5', '3rd', 1].map((position) => ({ position: placeIn(position) }))
  // Unlike above, fractions count here: '2.5' stays 2.5, while 'soon' becomes Infinity.
  expect(menu.sort(byPosition).map(({ position }) => position)).toEqual([1, 2.5, 3, 10, Infinity])
})

test('the time at which something was received has seconds and one comma', () => {
  // Months count from 0, so 6 is July; the function takes seconds, hence the division.
  expect(receivedTime(new Date(2025, 6, 3, 14, 5, 9).getTime() / 1000)).toBe('Jul 3, 2025 2:05:09 PM')
})
