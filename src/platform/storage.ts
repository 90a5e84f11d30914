/*
 * Keeps texts under keys behind one interface of loading all, setting one and removing one. Which
 * store answers is settled once, when the module loads: Capacitor plugins on a phone, otherwise
 * localStorage. Loading gives a plain object that later writes do not change, so a caller that
 * keeps it must update it along with the store.
 */
import { onPhone } from './native'

export interface TextStore {
  load(): Promise<Record<string, string>>
  set(key: string, value: string): Promise<void>
  remove(key: string): Promise<void>
}

/** The browser's own store under a prefix. Where there is none, as in tests, nothing is stored. */
function browserStore(prefix: string): TextStore {
  const area = globalThis.localStorage as Storage | undefined
  return {
    async load() {
      const keys = area ? Object.keys(area).filter((key) => key.startsWith(prefix)) : []
      return Object.fromEntries(keys.map((key) => [key.slice(prefix.length), area!.getItem(key) ?? '']))
    },
    async set(key, value) {
      area?.setItem(prefix + key, value)
    },
    async remove(key) {
      area?.removeItem(prefix + key)
    },
  }
}

const phoneStore: TextStore = {
  async load() {
    const { Preferences } = await import('@capacitor/preferences')
    const { keys } = await Preferences.keys()
    // The values are read side by side, and a single read that fails makes the whole load fail. A
    // key without a value loads as an empty text.
    const pairs = await Promise.all(keys.map(async (key) => [key, (await Preferences.get({ key })).value ?? '']))
    return Object.fromEntries(pairs)
  },
  async set(key, value) {
    const { Preferences } = await import('@capacitor/preferences')
    await Preferences.set({ key, value })
  },
  async remove(key) {
    const { Preferences } = await import('@capacitor/preferences')
    await Preferences.remove({ key })
  },
}

/** The phone's keychain or keystore. */
const phoneSafe: TextStore = {
  async load() {
    const { SecureStorage } = await import('@aparajita/capacitor-secure-storage')
    // a value that the phone can no longer decipher counts as missing
    const read = async (key: string) => [key, await SecureStorage.getItem(key).catch(() => null)]
    const pairs = await Promise.all((await SecureStorage.keys()).map(read))
    // Only null is dropped, so a stored empty text survives. A failure to list the keys is not
    // caught and still fails the load.
    return Object.fromEntries(pairs.filter(([, value]) => value !== null))
  },
  async set(key, value) {
    const { SecureStorage } = await import('@aparajita/capacitor-secure-storage')
    await SecureStorage.setItem(key, value)
  },
  async remove(key) {
    const { SecureStorage } = await import('@aparajita/capacitor-secure-storage')
    await SecureStorage.removeItem(key)
  },
}

/**
 * In a browser both stores share localStorage. Neither prefix begins with the other, so loading
 * one never picks up keys of the other.
 */
export const storage = onPhone ? phoneStore : browserStore('kelvora.')
export const protectedStorage = onPhone ? phoneSafe : browserStore('kelvora-protected.')
