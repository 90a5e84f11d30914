import { onErrorCaptured } from 'vue'
import { log } from '../shell/log'

/** Where an error leaves nothing to show, in the framework's words or as its built form numbers them. */
const leavesNothing = /^(setup function|render function|async component loader|component update)$|-(0|1|13|15)$/

/**
 * Keeps errors of what is shown inside a part of the frame from the rest of the app. `tell` is called where they leave
 * nothing to show; what only a tap or a reply has run into leaves the screen as it was.
 */
export function catchFailures(tell: () => unknown) {
  onErrorCaptured((error, _, during) => {
    log.error('a part of the screen has failed', error)
    if (leavesNothing.test(during)) tell()
    return false
  })
}
