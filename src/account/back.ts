import type { BackRule } from '../shell/back'
import { stepBack } from '../shell/go'
import { preferences } from '../shell/preferences'

/** How many screens lie behind the one on show. */
const depth = () => (globalThis.history?.state as { position?: number } | null)?.position ?? 0

let openedAt = 0

/** A company's notifications were opened: anew, or again on the way back from a link that was followed there. */
export function rememberList() {
  if (preferences.FullNotificationsPage !== 'entered') openedAt = depth()
}

/** Back from a list that was opened again leads to where it was opened first, not to the link once more. */
export const accountBackRules: BackRule[] = [
  {
    on: ['custnotifications', 'Individualcustnotifications'],
    unless: { ChannelEmail: 'Clicking' },
    test: () => depth() > openedAt,
    act: () => stepBack(depth() - openedAt + 1),
  },
]
