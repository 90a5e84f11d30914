import { openMessage } from './dialogs'
import { stepBack } from './go'
import { goHome } from './home'
import type { whileOpen } from './screen'
import { serverText } from './texts'

/**
 * Tells users that their account is suspended, in the server's words. Resolves with the button that they press, or
 * undefined when the dialog was dismissed. Nothing is shown once they have left the screen.
 */
export async function tellSuspended(here: ReturnType<typeof whileOpen>, buttons = ['OK']) {
  const html = await here(serverText('endUserStatus', 'Your account is suspended.'))
  return openMessage({ title: 'Alert', html, buttons }, { firm: true })
}

/** For a screen that is closed to suspended users: tells them so and leads them home. */
export async function sendHomeSuspended(here: ReturnType<typeof whileOpen>) {
  if (await tellSuspended(here)) await goHome()
}

/** For a screen whose form suspended users do not get: they stay without it, or go one step back. */
export async function withholdFromSuspended(here: ReturnType<typeof whileOpen>) {
  if ((await tellSuspended(here, ['OK', 'Cancel'])) === 'Cancel') stepBack()
}
