import type { Id } from './ids'

/** Drops the records of a reply that lack a part without which they cannot be shown. */
export const having =
  <T>(part: keyof T) =>
  (records: T[] | undefined) =>
    (records ?? []).filter((record) => record[part])

/** The first item of each value, in their order. */
export function unique<T>(items: T[], value: keyof T | ((item: T) => unknown)) {
  const seen = new Set<unknown>()
  const valueOf = typeof value === 'function' ? value : (item: T) => item[value]
  return items.filter((item) => !seen.has(valueOf(item)) && seen.add(valueOf(item)))
}

/** Whether a text, which the server may have left out, contains another; capitals make no difference. */
export const holds = (text: string | undefined, part: string) => !!text?.toLowerCase().includes(part.toLowerCase())

/** Orders by a text, in which capitals make no difference; items without one come first. */
export const byText =
  <T>(textOf: (item: T) => string | undefined) =>
  (a: T, b: T) =>
    (textOf(a) ?? '').toLowerCase().localeCompare((textOf(b) ?? '').toLowerCase())

/** Orders by a time, the newest first; items without one come last. */
export const newestFirst =
  <T>(timeOf: (item: T) => number | undefined) =>
  (a: T, b: T) =>
    (timeOf(b) ?? 0) - (timeOf(a) ?? 0)

/** Orders what the server has numbered: numbers as numbers, and texts as texts, so that "10" comes before "9". */
export const byPosition = <T extends { position: string | number }>(a: T, b: T) =>
  a.position > b.position ? 1 : a.position < b.position ? -1 : 0

/** The number with which the server's text for a position begins; infinity if it has none, so that it comes last. */
export function placeIn(position: unknown) {
  const place = parseFloat(String(position))
  return Number.isNaN(place) ? Infinity : place
}

/** The items by the text of a value, in their order. */
export function groupBy<T>(items: T[], valueOf: (item: T) => unknown) {
  const groups = new Map<string, T[]>()
  for (const item of items) {
    const value = String(valueOf(item))
    const group = groups.get(value)
    if (group) group.push(item)
    else groups.set(value, [item])
  }
  return groups
}

/** The whole number that a text begins with: 2.7 and "2 apples" are 2; nothing and words are 0. */
const whole = (value: unknown) => parseInt(String(value), 10) || 0

/** Ordered by the whole numbers of a field; what shares a place keeps its order. */
export const orderObjectBy = <T>(items: T[], field: keyof T) =>
  items.toSorted((a, b) => whole(a[field]) - whole(b[field]))

/** Who sent something, and how much. */
export interface Sender {
  id: Id
  name: string
  count: number
}

/** One row for each sender, named as in its first record, in their order. */
export const countedBy = <T>(items: T[], of: (item: T) => Omit<Sender, 'count'>): Sender[] =>
  [...groupBy(items, (item) => of(item).id).values()].map((sent) => ({ ...of(sent[0]!), count: sent.length }))

/** One row for each sender, the platform first and the others by name. */
export function sendersOf<T>(items: T[], of: (item: T) => Omit<Sender, 'count'>, platform = 'all'): Sender[] {
  const isOther = ({ id }: Sender) => Number(id !== platform)
  const byName = byText<Sender>(({ name }) => name)
  return countedBy(items, of).sort((a, b) => isOther(a) - isOther(b) || byName(a, b))
}
