import { sameId, type Id } from '../../../rules/ids'
import type { Destination } from '../../../links/roads'
import { customerservice } from '../../../services/customerservice'
import type { CompanyMarks } from '../../../shell/companypages'
import { context } from '../../../shell/context'
import { goByName } from '../../../shell/go'
import { registerPrompt } from '../../../shell/registerprompt'
import { log } from '../../../shell/log'
import { signedIn, user } from '../../../shell/session'
import { logTap, type OpenCompany } from '../page'

declare module '../../../shell/context' {
  interface AppContext {
    /** Where the company on show was found, as counted taps say it */
    CategoryId: string
    CategoryName: string
  }
}

/** The screen that a channel opens. */
export interface Opening extends Destination {
  /** What stays behind for the way back to the page */
  marks?: (keyof CompanyMarks)[]
  /** Asks a visitor to register first */
  asks?: string
  counts?: [type: string, channelId: Id, subType: string]
  /** The usage event: what follows the page's first words, or others in their place */
  event?: string
  origin?: string
}

/** Marks for the way back. Payments, and what is like them, return by one of their own. */
export const back: (keyof CompanyMarks)[] = ['IndivudualAllCoupon']
export const backFromPayment: typeof back = [...back, 'Pagefrom']

async function countTap(page: OpenCompany, endUserId: Id, type: string, channelId: Id, subType: string) {
  const { CategoryId = 'Advance Search', CategoryName = CategoryId } = context
  const earlier = await customerservice.getAllChannelsCount(endUserId, CategoryId, page.CustomerID)
  const last = earlier.findLast(
    ({ categoryId, publicChannelId }) => categoryId === 'Advance Search' && sameId(publicChannelId, channelId),
  )
  page.taps = (earlier.length ? (last?.count ?? 0) : page.taps) + 1
  await customerservice.getcountofchannels({
    endUserId,
    commCustId: page.CustomerID,
    categoryId: CategoryId,
    categoryName: CategoryName,
    publicChannelId: channelId,
    type,
    subType,
    count: page.taps,
    clickedTime: Date.now(),
  })
}

/** Counts a tap by the search that led to the company, on the pages that do so. Nobody waits for it. */
export function ChannelClickCount(page: OpenCompany, type: string, channelId: Id, subType: string) {
  const me = user()
  if (me && page.variant.countsTaps)
    countTap(page, me.id, type, channelId, subType).catch(() => log.warn('a tap was not counted'))
}

/** Opens what a channel stands for. */
export async function open(page: OpenCompany, { state, params, context, preferences, ...opening }: Opening) {
  const { marks = [], asks, counts, event, origin = page.origin } = opening
  if (event) logTap({ ...page, origin }, event)
  if (asks && !signedIn()) return registerPrompt(asks)
  if (counts) ChannelClickCount(page, ...counts)
  // a search leaves some marks as they were
  const left = marks.filter((key) => key in page.variant.marks).map((key) => [key, page.variant.marks[key]])
  await goByName(state, params as Record<string, unknown>, {
    context,
    preferences: { IndivudualCommcustId: page.CustomerID, ...Object.fromEntries(left), ...preferences },
  })
}
