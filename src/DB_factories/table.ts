import type { Id } from '../rules/ids'
import { db_dataprocessfactory, insertion, KRDB, tellFailure, type Row } from './database'
import { columnsOf, type Table } from './schema'

type Alert = Parameters<typeof tellFailure>[1]

/** A statement that gives rows; `Values` are what it binds. */
export const read =
  <R = Row, Values extends unknown[] = []>(sql: string, alert?: Alert) =>
  (...values: Values) =>
    tellFailure(KRDB.run<R>(sql, ...values).then(db_dataprocessfactory.GetRows), alert)

/** A statement of which only the first row counts, if there is one. */
export const first =
  <R = Row, Values extends unknown[] = []>(sql: string) =>
  (...values: Values) =>
    tellFailure(KRDB.run<R>(sql, ...values).then(({ rows }) => rows[0]))

/** A statement that changes rows. */
export const write =
  <Values extends unknown[] = []>(sql: string) =>
  (...values: Values) =>
    KRDB.run(sql, ...values)

export const markRead = (table: Table) => {
  const mark = write<[status: number, id: Id]>(`UPDATE ${table} SET readStatus=? WHERE id=?`)
  return (id: Id, status: number) => mark(status, id)
}

type Fields = Record<string, unknown>
type Records<Given> = Given[] | Record<string, Given>

interface Description<Given> {
  /** Columns that do not take the record's field of the same name: another field, or what is made of the record */
  from?: Record<string, (keyof Given & string) | ((record: Given) => unknown)>
  /** Columns that are given in seconds and stored in milliseconds */
  seconds?: string[]
  /** What a new row holds where that is not an empty text */
  fresh?: Fields
  /** How the user learns of a row that could not be stored */
  alert?: Alert
}

/** An empty value counts as 0; one that is no number becomes NaN, which is stored as NULL. */
const milliseconds = (seconds: unknown) => Math.trunc(Number(seconds)) * 1000

/** How one table takes in rows, and lists of the server's records. */
export function tableOf<Given extends object>(table: Table, { from, seconds = [], fresh, alert }: Description<Given>) {
  const sources: Description<Given>['from'] = { readStatus: () => 0, ...from }
  const columns = columnsOf(table)
  const newRow = (): Fields => ({
    ...Object.fromEntries(columns.map((column) => [column, ''])),
    readStatus: 0,
    ...fresh,
  })
  const convert = (records: Records<Given>) =>
    Object.values(records).map((record) => {
      const row = newRow()
      for (const column of columns) {
        const source = sources[column] ?? column
        row[column] = typeof source === 'function' ? source(record) : (record as Fields)[source]
      }
      return row
    })
  /** Stores a row, and changes its times in place from seconds to milliseconds. */
  const add = (row: Fields) => {
    for (const column of seconds) row[column] = milliseconds(row[column])
    return tellFailure(KRDB.together(insertion(table, [row])), alert)
  }
  /** Adds record by record, without waiting; one that fails does not hold up the others. */
  const addAll = (records: Records<Given>) => {
    for (const row of convert(records)) void add(row)
  }
  return { newRow, convert, add, addAll }
}
