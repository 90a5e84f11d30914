import sqlite3InitModule, { type Sqlite3Static } from '@sqlite.org/sqlite-wasm'
import { KRAPP } from '../shell/constants'
import { log } from '../shell/log'
import { createTables } from './schema'

export type Value = string | number | null
export type Row = Record<string, Value>

/** A statement that runs once for each list of bound values. */
export interface Step {
  sql: string
  values: Value[][]
}

export interface Result<R = Row> {
  rows: R[]
  /** How many rows the statement wrote or deleted */
  changes: number
}

const TRIES = 10
const PAUSE = 100
/** What browsers say of files that another page holds; the second is WebKit's. */
const TAKEN = ['NoModificationAllowedError', 'InvalidStateError']

/**
 * Opens the files that a browser keeps for the app. After a reload the old page may hold them a moment longer, so this
 * tries several times. If another page is open and keeps them, this one goes on without.
 */
async function keptFiles(sqlite3: Sqlite3Static) {
  // without the first setting a second page would throw away what the first one has stored
  const settings = { preserveOnInitFailure: true, forceReinitIfPreviouslyFailed: true, verbosity: 0 }
  for (let left = TRIES; ; left--)
    try {
      return await sqlite3.installOpfsSAHPoolVfs(settings)
    } catch (error) {
      const taken = TAKEN.includes((error as Error).name)
      if (!taken || !left) return void log.warn('the database lasts only as long as this page', error)
      await new Promise((resolve) => setTimeout(resolve, PAUSE))
    }
}

/** Opens the database with all its tables and gives what runs steps on it: all of them or none. */
export async function openDatabase() {
  const sqlite3 = await sqlite3InitModule()
  const files = typeof navigator === 'object' && 'storage' in navigator ? await keptFiles(sqlite3) : undefined
  const db = files ? new files.OpfsSAHPoolDb(`/${KRAPP.DB.Name}`) : new sqlite3.oo1.DB()
  // writing to the disk is slow in a browser: so not every statement waits for it, and a killed app still loses none
  db.exec('PRAGMA locking_mode=exclusive; PRAGMA journal_mode=WAL; PRAGMA synchronous=NORMAL')
  for (const sql of createTables) db.exec(sql)

  return (steps: Step[]): Result =>
    db.transaction(() => {
      let result: Result = { rows: [], changes: 0 }
      for (const { sql, values } of steps) {
        const before = Number(db.changes(true))
        let rows: Row[] = []
        for (const bind of values) rows = db.exec({ sql, bind, rowMode: 'object', returnValue: 'resultRows' }) as Row[]
        result = { rows, changes: Number(db.changes(true)) - before }
      }
      return result
    })
}
