import { onErrorCaptured } from 'vue'
import { log } from '../shell/log'

/** The places of an error after which nothing is shown: the framework names them, or numbers them in a build. */
const leavesNothing = /^(setup function|render function|async component loader|component update)$|-(0|1|13|15)$/

/**
 * Keeps errors inside a part of the frame from the rest of the app. Calls `tell` if the part shows nothing after one;
 * an error in a tap or a reply leaves it as it was.
 */
export function catchFailures(tell: () => unknown) {
  onErrorCaptured((error, _, during) => {
    log.error('a part of the screen has failed', error)
    if (leavesNothing.test(during)) tell()
    return false
  })
}
