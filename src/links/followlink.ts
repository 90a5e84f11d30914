import { RequestFailed } from '../services/http'
import { alert } from '../shell/dialogs'
import { raise } from '../shell/events'
import { failureText } from '../shell/failures'
import { current, goByName, hasScreen, preload } from '../shell/go'
import { registerPrompt } from '../shell/registerprompt'
import { clearHighlight } from '../shell/menus'
import { locateOnce } from '../shell/position'
import { pause, spinner } from '../shell/screen'
import type { StateName } from '../shell/states'
import { openExternal } from './external'
import { hosts, type LinkHost, type Marks } from './hosts'
import type { LinkRow } from './kinds'
import { parseLink, type LinkKind, type ParsedLink } from './parse'
import type { Tap } from './roads'
import { whileWanted } from './wanted'

const opens = (state: string, params: object = {}): LinkRow => ({ open: () => ({ state, params }) })

/** Kinds that work only from places that name them in `has` */
const rare: LinkKind[] = ['TabItems-', 'products-', 'productdetails-']

/** Whether a link leads anywhere from this place. */
function leads(link: ParsedLink, { has, lacks, hasNoOthers }: LinkHost) {
  if (!('kind' in link)) return !hasNoOthers && hasScreen(link.state)
  return hasNoOthers || rare.includes(link.kind) ? has?.includes(link.kind) : !lacks?.includes(link.kind)
}

async function rowOf(link: ParsedLink): Promise<LinkRow> {
  // loaded only now, because the first screen does not need it
  const { linkKinds, plainLinks } = await import('./kinds')
  if ('kind' in link) return linkKinds[link.kind]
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
  const row = await rowOf(link)
  const values = ('kind' in link ? link.values : []) as Parameters<LinkRow['open']>[0]
  const needsUser = typeof row.user === 'function' ? row.user(values[0]) : row.user
  if (needsUser && !tap.registered) return () => registerPrompt()

  const outcome = await row.open(values, tap)
  if (typeof outcome === 'function') return outcome
  if (!outcome) return
  const { state, params, preferences, context } = outcome
  // first, since nothing that is tapped later ends the opening itself
  await preload(state)
  if (!tap.wanted) return
  tap.leadsTo = state
  const marks = marksFor(link, preferences, host)
  await goByName(state, params as Record<string, unknown>, {
    preferences: marks,
    context,
    // not in a full view: back from its links leads to the list behind it
    linked: !marks.FullCouponPage && !marks.FullGraphiPage,
  })
}

async function followInternal(link: string, host: LinkHost) {
  const parsed = parseLink(link)
  if (parsed && leads(parsed, host)) {
    const tap = whileWanted(host)
    const failed = (reason: unknown) => async () => {
      await alert(failureText(reason, 'This link could not be opened. Please try again.'))
      if (!(reason instanceof RequestFailed)) void raise('notOpened')
    }
    const followed = Promise.race([follow(parsed, tap).catch(failed), tap.over])
    const limit = host.busyFor && pause(host.busyFor)
    await (host.busy ?? spinner).during(limit ? Promise.race([followed, limit]) : followed)

    const tell = await followed
    // the only screen that anything told here leads to
    tap.leadsTo ??= 'termsconditions'
    if (tap.wanted) await tell?.()
    if (!tap.wanted) return
  }
  if (host.isMenu) clearHighlight()
}

/**
 * Follows a link of server data: opens its screen or a page outside the app, asks a visitor to register, or says why it
 * cannot be opened. A broken link does nothing. `hosts` tells what the current screen changes about its links; `own`
 * adds to that, or is the record of a menu. Resolves once nothing is left to do. Another link that
 * leads somewhere, `forgetLink`, or leaving the screen ends this one.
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
