import { alert } from '../shell/dialogs'
import { log } from '../shell/log'
import { pause } from '../shell/screen'
import type { Result, Row, Step, Value } from './engine'
import { joinOptions, MakeOptions } from './options'
import { columnsOf, type Table } from './schema'

export type { Result, Row, Step } from './engine'

/** Milliseconds before the second try to open the database */
const MOMENT = 500

type Run = (steps: Step[]) => Promise<Result>
let opened: Promise<Run> | undefined

/** Runs the database in a worker, because a browser opens its files to workers only. It answers in order. */
async function inWorker(): Promise<Run> {
  const worker = new Worker(new URL('./worker.ts', import.meta.url), { type: 'module' })
  const asked: { resolve: (result: Result) => void; reject: (reason: Error) => void }[] = []
  worker.addEventListener('message', ({ data }: MessageEvent<{ result: Result; error?: Error }>) => {
    const { resolve, reject } = asked.shift()!
    if (data.error) reject(data.error)
    else resolve(data.result)
  })
  let isOpen = false
  const stop = (reason: Error) => {
    worker.terminate()
    // until it is open, statements wait for the second try
    if (isOpen) opened = undefined
    for (const { reject } of asked.splice(0)) reject(reason)
  }
  worker.addEventListener('error', ({ message }) => stop(new Error(message || 'the database could not be loaded')))
  const run: Run = (steps) =>
    new Promise((resolve, reject) => {
      asked.push({ resolve, reject })
      worker.postMessage(steps)
    })
  // the first answer comes once the database is open
  await run([]).catch((error: Error) => {
    stop(error)
    throw error
  })
  isOpen = true
  return run
}

async function inMemory(): Promise<Run> {
  const { openDatabase } = await import('./engine')
  const run = await openDatabase()
  return async (steps) => run(steps)
}

class NotOpened extends Error {}

const start = import.meta.env.SSR ? inMemory : inWorker

/** Opens the database when it is first needed; after a failure the next statement tries again. */
function open() {
  opened ??= start()
    // a reload can cut off the download of the engine
    .catch(() => pause(MOMENT).then(start))
    .catch((error: Error) => {
      opened = undefined
      log.error('the database could not be opened', error)
      void alert('Unable to create Database. Please repost this error')
      throw new NotOpened(error.message)
    })
  return opened
}

/** Runs steps, in the order in which they are issued. Callers may ignore the outcome. */
function issue(steps: Step[]) {
  const result = open().then((run) => run(steps))
  result.catch((error: Error) => log.error('a statement failed', error.message))
  return result
}

/** Texts and numbers are stored as they are, missing values as NULL, lists of texts as one text, records as JSON. */
function bound(value: unknown): Value {
  if (value == null) return null
  if (typeof value === 'string' || typeof value === 'number') return value
  if (typeof value !== 'object') return String(value)
  const isTexts = Array.isArray(value) && value.every((item) => typeof item === 'string')
  return isTexts ? joinOptions(value) : JSON.stringify(value)
}

export const step = (sql: string, ...values: unknown[]): Step => ({ sql, values: [values.map(bound)] })

/** Stores records under the columns of their table. */
export function insertion(table: Table, records: object[]): Step {
  const columns = columnsOf(table)
  return {
    sql: `INSERT INTO ${table} (${columns.join()}) VALUES (${columns.map(() => '?').join()})`,
    values: records.map((record) => columns.map((column) => bound((record as Record<string, unknown>)[column]))),
  }
}

/** The app's database. */
export const KRDB = {
  /** Runs one statement with its bound values. */
  run: <R = Row>(sql: string, ...values: unknown[]) => issue([step(sql, ...values)]) as Promise<Result<R>>,
  /** Runs all steps or none and gives the result of the last one. */
  together: (...steps: Step[]) => issue(steps),
}

/**
 * Shows the user that an operation failed: with the error as text, as JSON, or only when the database could not be
 * opened for it.
 */
export function tellFailure<T>(result: Promise<T>, as?: 'text' | 'json' | 'unopened') {
  result.catch((error: Error) => {
    if (!as) return
    if (as === 'text' || error instanceof NotOpened) void alert(error.message)
    else if (as === 'json') void alert(JSON.stringify({ message: error.message }))
  })
  return result
}

export const db_dataprocessfactory = {
  GetRows: <R>({ rows }: Result<R>) => rows,
  MakeOptions,
  /** Opens the database if need be, without waiting for it. */
  CreateTables() {
    open().catch(() => {})
    return KRDB
  },
}
