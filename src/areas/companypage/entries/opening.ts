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
    /** The category in which the company on show was found, for the counting of taps */
    CategoryId: string
    CategoryName: string
  }
}

/** The screen that a channel opens. */
export interface Opening extends Destination {
  /** The marks for the way back to the page */
  marks?: (keyof CompanyMarks)[]
  /** Asks a visitor to register first */
  asks?: string
  counts?: [type: string, channelId: Id, subType: string]
  /** The end of the usage event, which begins with the page's first words, or with `origin` */
  event?: string
  origin?: string
}

/** Marks for the way back. Payments and similar screens have one more. */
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

/** Counts a tap for the search that led to the company, on pages that do so. Nothing waits for the reply. */
export function ChannelClickCount(page: OpenCompany, type: string, channelId: Id, subType: string) {
  const me = user()
  if (me && page.variant.countsTaps)
    countTap(page, me.id, type, channelId, subType).catch(() => log.warn('a tap was not counted'))
}

/** Opens the screen of a channel, with its marks and its counting. */
export async function open(page: OpenCompany, { state, params, context, preferences, ...opening }: Opening) {
  const { marks = [], asks, counts, event, origin = page.origin } = opening
  if (event) logTap({ ...page, origin }, event)
  if (asks && !signedIn()) return registerPrompt(asks)
  if (counts) ChannelClickCount(page, ...counts)
  // a page that has no value for a mark leaves it as it is
  const left = marks.filter((key) => key in page.variant.marks).map((key) => [key, page.variant.marks[key]])
  await goByName(state, params as Record<string, unknown>, {
    context,
    preferences: { IndivudualCommcustId: page.CustomerID, ...Object.fromEntries(left), ...preferences },
  })
}
