import { scanner, type ScanOptions } from '../platform/scanner'
import { untilClosed, whileOpen } from './screen'

/**
 * Reads one code at a time, and closes with the screen. Empty when the user cancelled; rejects where the camera cannot be
 * used. Call it at the top of a controller.
 */
export function codeScanner(options: Partial<ScanOptions> = {}) {
  const here = whileOpen()
  const signal = untilClosed()
  const prompt = 'Place a barcode inside the scan area'
  return () => here(scanner.scan({ prompt, ...options, signal }))
}
