import { nativeDialogs } from './dialogs'

/** A plug-in that asks for the permissions it needs, and tells which of them were given. */
interface Asking<Given> {
  requestPermissions(): Promise<Given>
}

let last: Promise<unknown> = Promise.resolve()
const open = new Map<unknown, Promise<unknown>>()

/**
 * Android refuses a permission that is asked for while another question is open, so each waits for the one before.
 * Whoever asks the same meanwhile gets the same answer.
 */
export function askInTurn<Given>(plugin: Asking<Given>): Promise<Given> {
  const asked = open.get(plugin) as Promise<Given> | undefined
  if (asked) return asked
  const answer = last.then(() => plugin.requestPermissions()).finally(() => open.delete(plugin))
  open.set(plugin, answer)
  last = answer.catch(() => {})
  return answer
}

/** Says why a tap does nothing, where the user has refused what it needs. */
export const tellRefused = (needed: 'camera' | 'microphone') =>
  nativeDialogs.alert(`Kelvora may not use the ${needed}. You can allow it in your phone's settings.`)
