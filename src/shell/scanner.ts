import { scanner, type ScanOptions } from '../platform/scanner'
import { untilClosed, whileOpen } from './screen'

/** Closes the scanner that lies over the screen, for the back button; unset while there is none. */
let close: (() => void) | undefined
export const closeScanner = () => close

/**
 * Reads one code at a time, and closes with the screen. Empty when the user cancelled, undefined when the back button has
 * closed the scanner: then nothing else happens. Rejects where the camera cannot be used. Call it at the top of a
 * controller.
 */
export function codeScanner(options: Partial<ScanOptions> = {}) {
  const here = whileOpen()
  const closed = untilClosed()
  const prompt = 'Place a barcode inside the scan area'
  return () => {
    const back = new AbortController()
    close = () => back.abort()
    if (closed.aborted) close()
    else closed.addEventListener('abort', close)
    const scan = scanner.scan({ prompt, ...options, signal: back.signal }).finally(() => (close = undefined))
    return here(scan.then((text) => (back.signal.aborted ? undefined : text)))
  }
}
