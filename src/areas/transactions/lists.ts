import type { Id } from '../../rules/ids'
import type { AnyTransaction } from '../../services/history'
import { listen } from '../../shell/events'
import { pause } from '../../shell/screen'

/** A row of any list: which fields it has depends on what it is. */
export type Row = Partial<AnyTransaction>
export type Field = keyof Row

type Replies = Map<unknown, Map<string, Promise<unknown>>>
let held: Replies = new Map()

/** Drops all replies, so that every list is fetched from the server again. */
export const forgetLists = () => void (held = new Map())
// a list that was fetched before a payment would lack it
listen('settled', forgetLists)

/**
 * Sends a request unless the same one about the same person or company is under way or has been answered. A failed
 * request is sent again the next time.
 */
export function ask<T>(request: unknown, about: Id[], send: () => Promise<T>): Promise<T> {
  const key = about.join('/')
  const replies = held.get(request) ?? new Map<string, Promise<unknown>>()
  held.set(request, replies)
  const known = replies.get(key)
  if (known) return known as Promise<T>
  const reply = send()
  replies.set(key, reply)
  reply.catch(() => replies.delete(key))
  return reply
}

/** Replaces the held reply by a newer one. */
export const hold = (request: unknown, about: Id[], reply: unknown) =>
  void held.set(request, new Map([[about.join('/'), Promise.resolve(reply)]]))

/** Fetches a list. A reply that is no list counts as a failure. */
export const listOf = <About extends Id[]>(request: (...about: About) => Promise<Row[]>, ...about: About) =>
  ask(request, about, async () => {
    const rows = await request(...about)
    if (!Array.isArray(rows)) throw new Error('a history that is no list')
    return rows
  })

/** Asks once more, a second later, when the first try fails. */
export const twice =
  <About extends Id[], T>(request: (...about: About) => Promise<T>) =>
  (...about: About) =>
    request(...about).catch(async () => {
      await pause(1000)
      return request(...about)
    })

/** True for rows whose field contains the text, in capitals or not; false where the field is missing. */
export const is = (field: Field, text: string) => (row: Row) =>
  String(row[field] ?? '')
    .toLowerCase()
    .includes(text.toLowerCase())
export const isNot = (field: Field, text: string) => (row: Row) => !is(field, text)(row)
export const has = (field: Field) => (row: Row) => row[field] != null

/** Normal and premium payments as one list, premium ones first; `alone` chooses among normal ones without any of those. */
export const merge = (normal: Row[], premium: Row[], alone: (row: Row) => boolean = () => true) =>
  premium.length ? [...premium, ...normal] : normal.filter(alone)

/** Times stand in a field that depends on the kind; all are epoch seconds. */
export const secondsOf = (row: Row) =>
  row.createdDtTime ?? row.createdTransnDtTime ?? row.transactionDtTime ?? row.createdDateTime ?? NaN

/** The company or person that a row is with: the names of the fields that hold id and name. */
export interface Party {
  id: Field
  name: Field
  /** Title of the entry for rows without a name; if absent, those rows have no entry */
  none?: string
}
/** The id of the party, or else its name. */
export const partyId = (row: Row, { id, name }: Party) => String(row[id] ?? row[name] ?? '')
