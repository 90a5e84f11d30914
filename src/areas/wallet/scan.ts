import { alert } from '../../shell/dialogs'
import { codeScanner } from '../../shell/scanner'

/** Reads a Sand Dollar code. If the camera cannot be used, says so and returns undefined. */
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
