import { onErrorCaptured } from 'vue'
import { log } from '../shell/log'

/**
 * Where a component can fail so that nothing of it is shown. The framework tells the place by its name, and in a build by
 * an address that ends in "-" and its number.
 */
const leavesNothing = {
  0: 'setup function',
  1: 'render function',
  13: 'async component loader',
  15: 'component update',
}
const showsNothing = (place: string) =>
  Object.entries(leavesNothing).some(([number, name]) => place === name || place.endsWith(`-${number}`))

/**
 * Keeps errors inside a part of the frame from the rest of the app. Calls `tell` if the part shows nothing after one;
 * an error in a tap or a reply leaves it as it was.
 */
export function catchFailures(tell: () => unknown) {
  onErrorCaptured((error, _, during) => {
    log.error('a part of the screen has failed', error)
    if (showsNothing(during)) tell()
    return false
  })
}
