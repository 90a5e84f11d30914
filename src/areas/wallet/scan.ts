import { alert } from '../../shell/dialogs'
import { codeScanner } from '../../shell/scanner'

/** Reads a Sand Dollar code. Where the camera cannot be used the user is told, and there is nothing to go on with. */
export function sandDollarScanner(options?: { prompt: string; shownFor: number }) {
  const scan = codeScanner({ shownFor: 500, orientation: 'portrait', ...options })
  return async () => {
    try {
      return await scan()
    } catch (error) {
      await alert(`Scanning failed: ${error instanceof Error ? error.message : String(error)}`)
      return undefined
    }
  }
}
