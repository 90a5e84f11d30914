import { pause } from '../../shell/screen'
import type { CompanyView } from '../../ui/companysearch'

/** What people changed before companies were asked for by name */
export type Change = 'typed' | 'spoken' | 'order' | 'radius'

/**
 * Lets the companies that a name has found appear a moment after their reply; how long depends on what was changed.
 * Further pages, and a list that a step back brings again, appear at once.
 */
export function moments(milliseconds: (change: Change) => number) {
  let last: CompanyView | undefined
  return async (view: CompanyView, page: number) => {
    if (page) return
    const [before, byName] = [last, view.term !== last?.term]
    last = view
    if (!before || !view.term) return
    const change = byName ? (view.spoken ? 'spoken' : 'typed') : view.order !== before.order ? 'order' : 'radius'
    await pause(milliseconds(change))
  }
}
