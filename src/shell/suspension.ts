import { openMessage } from './dialogs'
import type { whileOpen } from './screen'
import { serverText } from './texts'

/**
 * Tells people that their account is suspended, in the server's words. Resolves with the button that they press, and
 * with nothing when the dialog was dismissed; who leaves the screen meanwhile is asked nothing.
 */
export async function tellSuspended(here: ReturnType<typeof whileOpen>, buttons = ['OK']) {
  const html = await here(serverText('endUserStatus', 'Your account is suspended.'))
  return openMessage({ title: 'Alert', html, buttons }, { firm: true })
}
