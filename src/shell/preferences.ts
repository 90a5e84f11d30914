import { protectedStorage, storage, type TextStore } from '../platform/storage'
import { KRAPP } from './constants'
import { log } from './log'

/**
 * Texts that screens leave for one another, and those that outlive a run. Each key is declared beside the code that
 * owns it: `declare module './preferences' { interface Preferences { … } }`.
 */
export interface Preferences {
  /** The signed-in user's record as JSON */
  LOGGED_USER: string
  /** The signed-in user's token record as JSON */
  AUTH_TOKEN: string
  /** The device's token record before registration, as JSON */
  BeforeAUTH_TOKEN: string
}

type Keys = (keyof Preferences | 'device-id')[]

/** What the device stores; everything else ends with the run. */
const open = new Set<string>([
  'UDIDResponseID',
  'EMPID',
  'EMPIDVALUE',
  'EmpNameValue',
  'settabsCountrycode',
  'currentcountycode',
  'CurrentPositionValues',
  'BoughtAtOnce',
  ...Object.values(KRAPP.ENUMS),
  // the id by which a browser is known, read and written by platform/device.ts
  'device-id',
] satisfies Keys)
const signIn = ['LOGGED_USER', 'AUTH_TOKEN', 'BeforeAUTH_TOKEN'] satisfies Keys
const secret = new Set<string>([...signIn, 'OpenedSandDollar'] satisfies Keys)
const storeOf = (key: string) => (secret.has(key) ? protectedStorage : open.has(key) ? storage : undefined)

const values = new Map<string, string>()

function store(key: string, value: unknown) {
  const text = value == null ? undefined : String(value)
  if (values.get(key) === text) return true
  if (text === undefined) values.delete(key)
  else values.set(key, text)
  const stored = text === undefined ? storeOf(key)?.remove(key) : storeOf(key)?.set(key, text)
  stored?.catch(() => log.error(`the device did not store ${key}`))
  return true
}

/**
 * Read and written like an object, at once; the device's store follows behind. Numbers become their text, an unset
 * value removes the key, and a key that was never written is undefined.
 */
export const preferences = new Proxy({} as { [K in keyof Preferences]?: Preferences[K] }, {
  get: (_, key) => values.get(String(key)),
  set: (_, key, value) => store(String(key), value),
  deleteProperty: (_, key) => store(String(key), undefined),
  has: (_, key) => values.has(String(key)),
})

/** A record that empties these keys. */
export const emptied = <K extends keyof Preferences>(keys: readonly K[]) =>
  Object.fromEntries(keys.map((key) => [key, ''])) as Record<K, ''>

/** The content of a store; none when the device cannot read it, as after its encryption keys have changed. */
const contentOf = (store: TextStore) =>
  store.load().catch(() => void log.error('a store of the device could not be read'))

/**
 * Reads both stores; must end before the app starts. Secrets that an older version left in the open store move to the
 * protected one, and its marks are removed. Payments under way (`sent.ts`) stay in the open store.
 */
export async function loadPreferences() {
  const [readable, hidden = {}] = await Promise.all([contentOf(storage), contentOf(protectedStorage)])
  const found = readable ?? {}
  values.clear()
  for (const [key, value] of Object.entries({ ...found, ...hidden })) if (storeOf(key)) values.set(key, value)
  const tidy = async (key: string) => {
    if (secret.has(key) && !(key in hidden)) await protectedStorage.set(key, found[key]!)
    await storage.remove(key)
  }
  const misplaced = Object.keys(found).filter((key) => !open.has(key) && !key.startsWith('sent.'))
  await Promise.all(misplaced.map((key) => tidy(key).catch(() => log.error(`${key} could not be moved`))))
  // an iPhone keeps the protected store when the app is deleted, but whoever installs it again is not signed in
  if (readable && !Object.keys(readable).length) for (const key of signIn) delete preferences[key]
}

/** The record that a preference holds as JSON; an unreadable one counts as none. */
export function storedRecord<T>(key: keyof Preferences): T | undefined {
  try {
    const record: unknown = JSON.parse(preferences[key] ?? 'null')
    return record && typeof record === 'object' ? (record as T) : undefined
  } catch {
    return undefined
  }
}
