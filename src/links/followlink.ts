import { watch } from 'vue'
import { alert } from '../shell/dialogs'
import { failureText } from '../shell/failures'
import { current, goByName } from '../shell/go'
import { registerPrompt } from '../shell/registerprompt'
import { clearHighlight } from '../shell/menus'
import { locateOnce } from '../shell/position'
import { pause, spinner } from '../shell/screen'
import { signedIn } from '../shell/session'
import type { StateName } from '../shell/states'
import { openExternal } from './external'
import { hosts, type LinkHost, type Marks } from './hosts'
import type { LinkRow } from './kinds'
import { parseLink, type LinkKind, type ParsedLink } from './parse'
import type { Tap } from './roads'

/** Ends the link that was followed last: it opens nothing and tells nothing any more. */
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

/** Kinds that work only from places that name them in `has` */
const rare: LinkKind[] = ['TabItems-', 'products-', 'productdetails-']
const leads = (kind: LinkKind, { has, lacks, hasNoOthers }: LinkHost) =>
  hasNoOthers || rare.includes(kind) ? has?.includes(kind) : !lacks?.includes(kind)

/** What a link opens; nothing when it leads nowhere from this place. */
async function rowOf(link: ParsedLink, host: LinkHost): Promise<LinkRow | undefined> {
  // loaded only now, because the first screen does not need it
  const { linkKinds, plainLinks } = await import('./kinds')
  if ('kind' in link) return leads(link.kind, host) ? linkKinds[link.kind] : undefined
  if (host.hasNoOthers) return undefined
  if (link.ID !== undefined) return opens(link.state, { ID: link.ID })
  return plainLinks.get(link.state) ?? opens(link.state)
}

/** What a link hands over: the place's marks, those of the kind, and what the place changes about these. */
function marksFor(link: ParsedLink, written: Marks = {}, { marks, marksOf, IndivudualAllCoupon }: LinkHost): Marks {
  const returns = IndivudualAllCoupon !== undefined && 'IndivudualAllCoupon' in written && { IndivudualAllCoupon }
  return {
    IndivudualCommcustId: '',
    ...marks,
    ...written,
    ...returns,
    ...('kind' in link && marksOf?.[link.kind]),
  }
}

/** Opens what a link names. If the user is told or asked something instead, resolves with a function that does so. */
async function follow(link: ParsedLink, tap: Tap): Promise<(() => unknown) | undefined> {
  const { host } = tap
  const row = await rowOf(link, host)
  if (!row) return
  const values = ('kind' in link ? link.values : []) as Parameters<LinkRow['open']>[0]
  const needsUser = typeof row.user === 'function' ? row.user(values[0]) : row.user
  if (needsUser && !tap.registered) return () => registerPrompt()

  const outcome = await row.open(values, tap)
  if (typeof outcome === 'function') return outcome
  if (!outcome || !tap.wanted()) return
  const { state, params, preferences, context } = outcome
  const marks = marksFor(link, preferences, host)
  await goByName(state, params as Record<string, unknown>, {
    preferences: marks,
    context,
    // not in a full view: back from its links leads to the list behind it
    linked: !marks.FullCouponPage && !marks.FullGraphiPage,
  })
}

async function followInternal(link: string, host: LinkHost) {
  const { wanted, over } = whileWanted()
  const parsed = parseLink(link)
  if (parsed) {
    const failed = (reason: unknown) => () =>
      alert(failureText(reason, 'This link could not be opened. Please try again.'))
    const followed = Promise.race([follow(parsed, { host, wanted, registered: signedIn() }).catch(failed), over])
    const limit = host.busyFor && pause(host.busyFor)
    await (host.busy ?? spinner).during(limit ? Promise.race([followed, limit]) : followed)

    const tell = await followed
    if (wanted()) await tell?.()
  }
  if (wanted() && host.isMenu) clearHighlight()
}

/**
 * Follows a link of server data: opens its screen or a page outside the app, asks a visitor to register, or says why it
 * cannot be opened. A broken link does nothing. `hosts` tells what the current screen changes about its links; `own`
 * adds to that, or is the record of a menu. Resolves once nothing is left to do. Another link, or leaving the screen,
 * ends this one.
 */
export async function followLink(
  type: string | null | undefined,
  value: string | null | undefined,
  own: LinkHost = {},
): Promise<void> {
  const place = own.isMenu ? undefined : hosts[current.name as StateName]
  const host: LinkHost = { ...place, ...own, marks: { ...place?.marks, ...own.marks } }
  if (type !== 'external' && (type === 'internal' || !host.typed)) return followInternal(value ?? '', host)
  if (host.isMenu) clearHighlight()
  if (type !== 'external') return
  if (host.locates) void locateOnce({ enableHighAccuracy: true })
  await openExternal(value, host)
}
