import { confirm } from './dialogs'
import { go } from './go'

/** Asks a visitor to register; the first button leads to the terms with which registration starts. */
export async function registerPrompt(text = 'Please register to view the Page', onDecline?: () => void) {
  if (await confirm(text)) await go('termsconditions')
  else onDecline?.()
}
