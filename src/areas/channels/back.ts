/*
 * Holds the rules for going back from ticket pages and company pages. From a single ticket the way
 * leads to the tickets of its event, then to the ticket details, the list of tickets and home,
 * unless a stored preference sends it to a company's page instead.
 */
import { followedLink } from '../../links/wayback'
import { backTo, unlessLinked } from '../../shell/back'
import { companyPageOf, companyPages, goToCompanyPage } from '../../shell/companypages'
import { goHome } from '../../shell/home'
import { backToImageChannel } from './media/wayback'

declare module '../../shell/preferences' {
  interface Preferences {
    /** "entered" on a company's page that the full view of another one's image channel opened */
    ImagechannelsInnerOtherComcustId: string
    /** "Ticketnotification" when the tickets were opened on a company's page */
    IndivudualTicket: string
  }
}

/**
 * In the maps for `backTo`, the key is a parameter of the page returned to and the value names the
 * current page's parameter that holds it.
 */
export const channelBack = unlessLinked([
  {
    on: ['fulleventimage'],
    act: backTo(
      'custEVenttransactions',
      { ID: 'TicketEventId' },
      { custName: 'TicketEventName', CommCustIDV: 'CommcustId', CommcustNameva: 'commcustName' },
    ),
  },
  {
    on: ['custEVenttransactions'],
    act: backTo('myticketsdetails', { ID: 'CommCustIDV' }, { CustName: 'CommcustNameva' }),
  },
  {
    on: ['myticketsdetails'],
    when: { IndivudualTicket: 'Ticketnotification' },
    test: () => companyPageOf('IndivudualAllCoupon'),
    act: () => goToCompanyPage(),
  },
  { on: ['myticketsdetails'], unless: { IndivudualAllCoupon: 'commcust' }, act: backTo('mytickets') },
  { on: ['mytickets'], unless: followedLink, act: goHome },
  { on: companyPages, when: { ImagechannelsInnerOtherComcustId: 'entered' }, act: backToImageChannel },
])
