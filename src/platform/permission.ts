import { nativeDialogs } from './dialogs'

/** A plug-in that asks for the permissions it needs, and tells which of them were given. */
interface Asking<Given> {
  requestPermissions(): Promise<Given>
}

let last: Promise<unknown> = Promise.resolve()
const open = new Map<unknown, Promise<unknown>>()

/**
 * For a question about permissions: it awaits its `turn` after all earlier ones, because Android refuses one that comes
 * while another is open. The later ones wait for it from now on, also while it finds out whether it has to ask at all.
 * Several calls about the same thing share one question.
 */
export function questionInTurn<Given>(about: unknown, ask: (turn: Promise<unknown>) => Promise<Given>): Promise<Given> {
  const asked = open.get(about) as Promise<Given> | undefined
  if (asked) return asked
  const answer = ask(last).finally(() => open.delete(about))
  open.set(about, answer)
  last = Promise.allSettled([last, answer])
  return answer
}

/** Asks for the permissions of a plug-in. */
export const askInTurn = <Given>(plugin: Asking<Given>) =>
  questionInTurn(plugin, (turn) => turn.then(() => plugin.requestPermissions()))

/** Tells the user that a tap does nothing because a permission was refused. */
export const tellRefused = (needed: 'camera' | 'microphone') =>
  nativeDialogs.alert(`Kelvora may not use the ${needed}. You can allow it in your phone's settings.`)
