import { openMessage } from './dialogs'
import { stepBack } from './go'
import { goHome } from './home'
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

/** On a screen that is not for suspended people: from there they are led home. */
export async function sendHomeSuspended(here: ReturnType<typeof whileOpen>) {
  if (await tellSuspended(here)) await goHome()
}

/** On a screen with a form that they do not get: they stay without it, or go one step back. */
export async function withholdFromSuspended(here: ReturnType<typeof whileOpen>) {
  if ((await tellSuspended(here, ['OK', 'Cancel'])) === 'Cancel') stepBack()
}
