import { nativeDialogs } from './dialogs'

/** A plug-in that asks for the permissions it needs, and tells which of them were given. */
interface Asking<Given> {
  requestPermissions(): Promise<Given>
}

let last: Promise<unknown> = Promise.resolve()
const open = new Map<unknown, Promise<unknown>>()

/**
 * Asks for the permissions of a plug-in after all earlier questions, because Android refuses one that comes while
 * another is open. Several calls for the same plug-in share one question.
 */
export function askInTurn<Given>(plugin: Asking<Given>): Promise<Given> {
  const asked = open.get(plugin) as Promise<Given> | undefined
  if (asked) return asked
  const answer = last.then(() => plugin.requestPermissions()).finally(() => open.delete(plugin))
  open.set(plugin, answer)
  last = answer.catch(() => {})
  return answer
}

/** Tells the user that a tap does nothing because a permission was refused. */
export const tellRefused = (needed: 'camera' | 'microphone') =>
  nativeDialogs.alert(`Kelvora may not use the ${needed}. You can allow it in your phone's settings.`)
