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
    function end() {
      // another scanner may have opened while the camera of this one was switched off
      if (close === end) close = undefined
      back.abort()
    }
    close = end
    if (closed.aborted) end()
    else closed.addEventListener('abort', end)
    const scan = scanner.scan({ prompt, ...options, signal: back.signal })
    return here(scan.then((text) => (back.signal.aborted ? undefined : text)).finally(end))
  }
}
