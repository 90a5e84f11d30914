import { watch } from 'vue'
import { current } from '../shell/go'
import { signedIn } from '../shell/session'
import type { LinkHost } from './hosts'
import type { Tap } from './roads'

/** Ends the link that was followed last: it opens nothing and tells nothing any more. */
let end = (_next?: LinkHost) => {}

/** For a tap after which no link from before may open over what it shows. */
export const forgetLink = () => end()

/**
 * A link is wanted until the user taps another one or something else in its place, or leaves the screen; `over` resolves
 * then. If its own screen has not opened, the highlight of its entry in a menu ends too.
 */
export function whileWanted(host: LinkHost): Tap & { over: Promise<void> } {
  end(host)
  const tap: Tap = { host, registered: signedIn(), wanted: true }
  const over = new Promise<void>((resolve) => {
    const stop = watch(
      () => current.opened,
      () => end(),
      { flush: 'sync' },
    )
    end = (next) => {
      if (!tap.wanted) return
      tap.wanted = false
      stop()
      resolve()
      const hasOpened = tap.leadsTo && [current.name, current.asked?.name].includes(tap.leadsTo)
      // an entry that is tapped twice is highlighted for the second tap
      if (host.isMenu && host.item && host.item !== next?.item && !hasOpened) host.item.Clickedtab = false
    }
  })
  return Object.assign(tap, { over })
}
