import { getCurrentScope, onScopeDispose } from 'vue'
import { scanner, type ScanOptions } from '../platform/scanner'
import { whileOpen } from './screen'

/**
 * Reads one code at a time, and closes with the screen. Empty when the user cancelled; rejects where the camera cannot be
 * used. Call it at the top of a controller.
 */
export function codeScanner(options: Partial<ScanOptions> = {}) {
  const here = whileOpen()
  const closing = new AbortController()
  if (getCurrentScope()) onScopeDispose(() => closing.abort())
  const prompt = 'Place a barcode inside the scan area'
  return () => here(scanner.scan({ prompt, ...options, signal: closing.signal }))
}
