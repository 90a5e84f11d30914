import { channelScreens } from '../../links/channelscreens'
import type { Destination } from '../../links/roads'
import type { ChannelCompany } from '../../services/categoriesservice'
import { eventPage, flurryService } from '../../services/flurryservice'
import type { PublicChannel } from '../../services/records'
import { alert } from '../../shell/dialogs'
import { goByName } from '../../shell/go'
import { intoShop } from '../ecommerce/road'

/** Channels of other types open nothing by themselves. */
const screens: Partial<Record<string, (company: ChannelCompany, channel: PublicChannel) => Destination>> =
  channelScreens

/** First words of the usage event, by the type of channel. */
const events: Partial<Record<string, string>> = { EventReg: 'Event Tickets -', ecommerce: 'Shop Now -' }

/** Tells a shop that one of these lists opened it, not a company's page. */
export const fromList = { FromShopNowDashboard: 'Entered' }

/** Opens the channel of a company, past its page. */
export async function openChannel(company: ChannelCompany) {
  const { id, commCustName, publicChannels } = company
  const channel = publicChannels?.[0]
  const opening = channel && screens[channel.type]?.(company, channel)
  if (!opening) return alert(`${commCustName} does not offer this at the moment.`)
  const opened = await goByName(opening.state, opening.params as Record<string, unknown>, {
    // a payment leads back to the company's page, and so do events, whose tickets are paid
    preferences: channel.type === 'ecommerce' ? intoShop(id, commCustName, fromList) : { Pagefrom: 'advancedetails' },
  })
  const event = events[channel.type]
  if (opened && event) flurryService.logEvent(event + commCustName, eventPage())
}
