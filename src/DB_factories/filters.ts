import { groupBy, unique } from '../rules/lists'

/** Fields are compared by their text, so that an id may be a number or a text. */
const has = <T extends object>(item: T, fields: Partial<T>) =>
  Object.entries(fields).every(([name, value]) => String(item[name as keyof T]) === String(value))

/** What the table stores offer for lists of their rows. */
export const filters = {
  filter: <T extends object>(items: T[], wanted: Partial<T>) => items.filter((item) => has(item, wanted)),
  removewith: <T extends object>(items: T[], unwanted: Partial<T>) => items.filter((item) => !has(item, unwanted)),
  GroupBy: <T extends object>(items: T[], field: keyof T) => groupBy(items, (item) => item[field]),
  unique,
}
