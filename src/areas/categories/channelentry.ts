import { to, type Destination } from '../../links/roads'
import type { ChannelCompany } from '../../services/categoriesservice'
import { eventPage, flurryService } from '../../services/flurryservice'
import type { PublicChannel } from '../../services/records'
import { intoShop } from '../ecommerce/road'
import { alert } from '../../shell/dialogs'
import { goByName } from '../../shell/go'
import { registerPrompt } from '../../shell/registerprompt'
import { signedIn } from '../../shell/session'

interface ChannelEntry {
  open: (company: ChannelCompany, channel: PublicChannel) => Destination
  /** A visitor is asked to register, where the state itself does not ask */
  user?: true
  /** First words of the usage event */
  event?: string
}

/** Tells a shop that one of these lists opened it, not a company's page. */
export const fromList = { FromShopNowDashboard: 'Entered' }

/** A payment leads back to the company's page, and so do events, whose tickets are paid. */
const payment = { preferences: { Pagefrom: 'advancedetails' } }
const pay =
  (state: 'Donate' | 'BillPayment' | 'BillPaymentthirdpartyAccountverify') =>
  ({ id: commcustid }: ChannelCompany, { name, id: publicchannelid }: PublicChannel) =>
    to(state, { name, commcustid, publicchannelid }, payment)

const scanAndPay: ChannelEntry = {
  open: ({ id: commcustid }, { name, type }) =>
    to('scanandpaypage', { name, commcustid, TypeofPOS: type === 'prescanAndPay' ? 'premium' : '' }, payment),
}

/** What a tap on a company opens, by the type of channel that the list is about. */
const entries: Partial<Record<string, ChannelEntry>> = {
  donate: { open: pay('Donate') },
  scanAndPay,
  prescanAndPay: scanAndPay,
  scanandpremium: scanAndPay,
  billpayments: {
    open: (company, channel) =>
      pay(channel.thirdPartyPayment === true ? 'BillPaymentthirdpartyAccountverify' : 'BillPayment')(company, channel),
  },
  events: {
    user: true,
    event: 'Event Tickets -',
    open: ({ id: ID }, { name: EventName, id: publicId }) =>
      to('commcustevents', { ID, EventName, publicId, ticketCost: '' }, payment),
  },
  mcommerce: {
    event: 'Shop Now -',
    open: ({ id, commCustName }) =>
      to(
        'mcommercedashboard',
        { commcustid: id, CommCutname: commCustName },
        {
          preferences: intoShop(id, commCustName, fromList),
        },
      ),
  },
}

/** Opens the channel of a company, past its page. */
export async function openChannel(type: string, company: ChannelCompany) {
  const entry = entries[type]
  const channel = company.publicChannels?.[0]
  if (!entry || !channel) return alert(`${company.commCustName} does not offer this at the moment.`)
  if (entry.user && !signedIn()) return registerPrompt()
  if (entry.event) flurryService.logEvent(entry.event + company.commCustName, eventPage())
  const { state, params, preferences, context } = entry.open(company, channel)
  await goByName(state, params as Record<string, unknown>, { preferences, context })
}
