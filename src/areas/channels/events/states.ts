import { state } from '../../../shell/states'
import type { EventChoice } from './selection'

/** A list of what the user has bought: tickets by company, or those of one company by event */
const tickets = () => import('./ticketlist.vue')

export const eventStates = {
  commcustevents: state<{ ID: string; EventName: string; publicId: string; ticketCost?: string }>(
    () => import('./eventlist.vue'),
    { title: 'Events', user: true, bare: true },
  ),
  /** `ID` is the company's, `PublicId` the channel's */
  EventDetails: state<{ ID: string; PublicId: string; Jsondata?: EventChoice[] }>(() => import('./eventdetails.vue'), {
    title: 'Events',
    user: true,
    wallet: 'EventPage',
    bare: true,
  }),
  eventregistrationform: state<{ commCustId: string; eventId: string; eventName: string; ticketCost: string }>(
    () => import('./eventform.vue'),
    { title: 'Registration', user: true, wallet: 'EventPage', bare: true },
  ),
  admincommcustevents: state<{ ID: string; Name: string; PrivaeChannelId: string }>(() => import('./adminevents.vue'), {
    title: 'Admin Events',
    user: true,
  }),

  mytickets: state(tickets, { title: 'My Tickets', user: true }),
  myticketsdetails: state<{ ID: string; CustName: string; Type?: string }>(tickets, { title: 'Tickets', user: true }),
  /** `ID` is the event's, the others name its company */
  custEVenttransactions: state<{ ID: string; custName: string; CommCustIDV: string; CommcustNameva: string }>(
    () => import('./eventtickets.vue'),
    { title: 'Tickets', user: true },
  ),
  /** `ID` is the ticket's, and `Index` its place among those of the event */
  fulleventimage: state<{
    ID: string
    Index: string
    CommcustId: string
    commcustName: string
    TicketEventId: string
    TicketEventName: string
  }>(() => import('./ticket.vue'), { title: 'Ticket', user: true }),
}
