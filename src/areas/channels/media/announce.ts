import { eventPage, flurryService } from '../../../services/flurryservice'
import { setTitle } from '../../../shell/go'

/** The title of a channel. After a failed look-up the company's name is missing. */
export const channelTitle = (...names: (string | undefined)[]) => names.filter(Boolean).join(' ')

/** Names the channel on show in the title bar, and counts that it was opened. */
export function announce(company = '', channel = '', event = `${company}-${channel}Channel`) {
  setTitle(channelTitle(company, channel))
  flurryService.logEvent(event, eventPage())
}
