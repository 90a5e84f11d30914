import { protectedStorage, storage } from '../platform/storage'

/**
 * Texts that survive a restart. Each key is declared beside the code that owns it:
 * `declare module '../shell/preferences' { interface Preferences { … } }`.
 */
export interface Preferences {
  /** The signed-in user's record as JSON */
  LOGGED_USER: string
  /** The signed-in user's token record as JSON */
  AUTH_TOKEN: string
  /** The device's token record before registration, as JSON */
  BeforeAUTH_TOKEN: string
}

const secret = new Set<string>(['LOGGED_USER', 'AUTH_TOKEN', 'BeforeAUTH_TOKEN'])
const values = new Map<string, string>()
const storeOf = (key: string) => (secret.has(key) ? protectedStorage : storage)

function write(key: string, value: unknown) {
  if (values.get(key) === (value ?? undefined)) return true
  if (value == null) {
    values.delete(key)
    void storeOf(key).remove(key)
  } else {
    values.set(key, String(value))
    void storeOf(key).set(key, String(value))
  }
  return true
}

/**
 * Read and written like an object, at once; the device's store follows behind. Numbers become their text, an unset
 * value removes the key, and a key that was never written is undefined.
 */
export const preferences = new Proxy({} as { [K in keyof Preferences]?: Preferences[K] }, {
  get: (_, key) => values.get(String(key)),
  set: (_, key, value) => write(String(key), value),
  deleteProperty: (_, key) => write(String(key), undefined),
  has: (_, key) => values.has(String(key)),
})

/** Reads both stores; must end before the app starts. Secrets that an older version left in the open move over. */
export async function loadPreferences() {
  const [open, hidden] = await Promise.all([storage.load(), protectedStorage.load()])
  values.clear()
  for (const [key, value] of Object.entries({ ...open, ...hidden })) values.set(key, value)
  for (const key of secret) {
    const old = open[key]
    if (old === undefined) continue
    if (!(key in hidden)) await protectedStorage.set(key, old)
    await storage.remove(key)
  }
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
