import { eventPage, flurryService } from '../../../services/flurryservice'
import { setTitle } from '../../../shell/go'

/** What stands above a channel; a link whose look-up failed brings no company. */
export const channelTitle = (...names: (string | undefined)[]) => names.filter(Boolean).join(' ')

/** Names the channel on show in the title bar, and counts that it was opened. */
export function announce(company = '', channel = '', event = `${company}-${channel}Channel`) {
  setTitle(channelTitle(company, channel))
  flurryService.logEvent(event, eventPage())
}
