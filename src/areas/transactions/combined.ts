import { afterNow } from '../../rules/dates'
import type { Id } from '../../rules/ids'
import { newestFirst } from '../../rules/lists'
import { walletservice } from '../../services/walletservice'
import { user } from '../../shell/session'
import { ask, hold, type Row } from './lists'

/** The periods on offer, by the days that they go back from today's midnight. */
export const chooseVal = [
  { Value: 'Current Week', count: '6' },
  { Value: 'View Last 15 Days', count: '13' },
  { Value: 'View Last Month', count: '27' },
  { Value: 'View Last 3 Months', count: '81' },
  { Value: 'ALL', count: '18250' },
]
export const periodName = (count: string) => chooseVal.find((choice) => choice.count === count)!.Value

/** "ALL" begins here, whatever the date. */
const BEGINNING = 1_420_102_710
const DAY = 86_400

/** Transactions of every kind, with the period that they are from. */
export interface Combined {
  count: string
  rows: Row[]
}

/** The server takes the start as a number or as its text: the search for a period begins with a number. */
async function inPeriod(endUserId: Id, count: string, searching = false): Promise<Combined> {
  const midnight = new Date().setHours(0, 0, 0, 0) / 1000
  const start = count === '18250' ? BEGINNING : midnight - Number(count) * DAY
  const sent = count === '18250' || (searching && count === '6') ? start : String(start)
  const rows = await walletservice.GetAlltransactionsbyweek(endUserId, sent, Math.round(afterNow().getTime() / 1000), 0)
  if (!Array.isArray(rows)) throw new Error('a history that is no list')
  return { count, rows: rows.toSorted(newestFirst(({ createdDtTime }) => createdDtTime)) }
}

/** The shortest period with any transaction; the longest one when there is none at all. */
async function search(endUserId: Id): Promise<Combined> {
  let found: Combined
  for (const { count } of chooseVal) {
    found = await inPeriod(endUserId, count, true)
    if (found.rows.length) break
  }
  return found!
}

/**
 * The transactions of the period that was chosen last. Where none are held, or a payment has made them old, they are
 * loaded again: for the period `onShow` or, while nothing is on show, for the shortest one with any.
 */
export function combined(onShow = '') {
  const { id } = user()!
  return ask(search, [id], () => (onShow ? inPeriod(id, onShow) : search(id)))
}

export const choosePeriod = (count: string) => inPeriod(user()!.id, count)
export const holdPeriod = (chosen: Combined) => hold(search, [user()!.id], chosen)
