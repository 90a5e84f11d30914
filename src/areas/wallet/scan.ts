import { getCurrentScope, onScopeDispose } from 'vue'
import { scanner } from '../../platform/scanner'
import { alert } from '../../shell/dialogs'
import { whileOpen } from '../../shell/screen'

/**
 * Has a Sand Dollar code scanned, as long as the screen is open. Empty when the user cancelled, and nothing where the
 * camera could not be used, which the user is told.
 */
export function codeScanner(prompt: string, shownFor: number) {
  const here = whileOpen()
  const closing = new AbortController()
  if (getCurrentScope()) onScopeDispose(() => closing.abort())
  return async () => {
    try {
      return await here(scanner.scan({ prompt, shownFor, orientation: 'portrait', signal: closing.signal }))
    } catch (error) {
      await alert(`Scanning failed: ${error instanceof Error ? error.message : String(error)}`)
      return undefined
    }
  }
}
