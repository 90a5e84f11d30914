import type { Id } from '../../rules/ids'
import type { AnyTransaction } from '../../services/history'
import { listen } from '../../shell/events'
import { pause } from '../../shell/screen'

/** A row of any list: which fields it has depends on what it is. */
export type Row = Partial<AnyTransaction>
export type Field = keyof Row

type Replies = Map<unknown, Map<string, Promise<unknown>>>
let held: Replies = new Map()

/** The next question for a list goes to the server again. */
export const forgetLists = () => void (held = new Map())
// a list from before a payment must not look as if that was missing
listen('settled', forgetLists)

/**
 * What `request` brings about a person or a company: the reply under way or held, else it is asked for. One that failed
 * is asked for again.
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

/** Holds a newer reply in place of the one before. */
export const hold = (request: unknown, about: Id[], reply: unknown) =>
  void held.set(request, new Map([[about.join('/'), Promise.resolve(reply)]]))

/** A list of the server; whatever else it answers is a failure. */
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

/** A field is a text when it contains it, in any case; a missing one never is. */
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

/** Whom rows are with: the fields with their id and their name. */
export interface Party {
  id: Field
  name: Field
  /** How rows without a name are called; without it they have no entry */
  none?: string
}
export const partyId = (row: Row, { id }: Party) => String(row[id] ?? '')
