import { watch } from 'vue'
import { alert } from '../shell/dialogs'
import { current, goByName } from '../shell/go'
import { registerPrompt } from '../shell/registerprompt'
import { clearHighlight } from '../shell/menus'
import { pause, spinner } from '../shell/screen'
import { signedIn } from '../shell/session'
import { menuLinks, type LinkHost, type Marks } from './hosts'
import type { LinkRow } from './kinds'
import { parseLink, type ParsedLink } from './parse'
import type { Tap, TappedItem } from './roads'

/** Silences the link that was followed last. */
let supersede = () => {}

/** A link is wanted until the user taps another one or leaves the screen. */
function whileWanted() {
  supersede()
  let wanted = true
  const over = new Promise<void>((resolve) => {
    const stop = watch(
      () => current.opened,
      () => supersede(),
      { flush: 'sync' },
    )
    supersede = () => {
      wanted = false
      stop()
      resolve()
    }
  })
  return { wanted: () => wanted, over }
}

const opens = (state: string, params: object = {}): LinkRow => ({ open: () => ({ state, params }) })

interface Road {
  row?: LinkRow
  values?: string[]
  /** Handed over whatever the link opens */
  marks?: Marks
}

async function roadOf(link: ParsedLink, { lacks, marksOf }: LinkHost): Promise<Road> {
  // the first screen needs none of this
  const { linkKinds, plainLinks } = await import('./kinds')
  if ('kind' in link)
    return lacks?.includes(link.kind)
      ? {}
      : { row: linkKinds[link.kind], values: link.values, marks: marksOf?.[link.kind] }
  if (link.ID !== undefined) return { row: opens(link.state, { ID: link.ID }) }
  return { row: plainLinks.get(link.state) ?? opens(link.state) }
}

/** Opens what a link names. Resolves with what is left to tell or to ask where it opens nothing. */
async function follow(link: ParsedLink, tap: Tap): Promise<(() => unknown) | undefined> {
  const { row, values = [], marks } = await roadOf(link, tap.host)
  if (!row) return
  const needsUser = typeof row.user === 'function' ? row.user(values[0]!) : row.user
  if (needsUser && !tap.registered) return () => registerPrompt()

  const outcome = await row.open(values as Parameters<LinkRow['open']>[0], tap)
  if (typeof outcome === 'function') return outcome
  if (!outcome || !tap.wanted()) return
  const all = Object.entries({ IndivudualCommcustId: '', ...tap.host.marks, ...outcome.preferences, ...marks })
  const preferences = Object.fromEntries(all.filter(([, value]) => value !== undefined))
  await goByName(outcome.state, outcome.params as Record<string, unknown>, { preferences, context: outcome.context })
}

/**
 * Follows a link of server data as the place that holds it would have it: opens its screen, asks a visitor to
 * register, or says why it cannot be opened. A broken link does nothing. Resolves once there is nothing left to do;
 * a newer link, or leaving the screen, silences the one before.
 */
export async function Internallink(link: string | null | undefined, host: LinkHost = menuLinks, item?: TappedItem) {
  const { wanted, over } = whileWanted()
  const parsed = parseLink(link ?? '')
  if (parsed) {
    const tap: Tap = { host, item, wanted, registered: (host.registered ?? signedIn)() }
    const failed = () => () => alert('This link could not be opened. Please check your connection and try again.')
    const followed = Promise.race([follow(parsed, tap).catch(failed), over])
    const limit = host.busyFor && pause(host.busyFor)
    await (host.busy ?? spinner).during(limit ? Promise.race([followed, limit]) : followed)

    const tell = await followed
    if (wanted()) await tell?.()
  }
  if (wanted() && host.highlights) clearHighlight()
}
