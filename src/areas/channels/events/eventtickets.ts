import { computed, reactive, ref } from 'vue'
import { sameId, type Id } from '../../../rules/ids'
import type { EventTicket } from '../../../services/mytransactionsservice'
import { listen } from '../../../shell/events'
import { go, paramsOf, setTitle } from '../../../shell/go'
import { loaded } from '../../../shell/screen'
import { ownTickets } from './ticketlist'

/** The user's tickets for one event, the last one of the server's list first. */
function ticketsFor(event: Id | undefined) {
  const { data, ...list } = loaded(ownTickets)
  const tickets = computed(() => data.value?.filter(({ eventId }) => sameId(eventId, event)).toReversed())
  return { ...list, tickets }
}

/** The codes of all tickets for an event. */
export function eventtickets() {
  const { ID, custName, CommCustIDV, CommcustNameva } = paramsOf('custEVenttransactions')
  if (custName) setTitle(`${custName} Tickets`)
  const list = ticketsFor(ID)
  // further ones may have been bought by a payment that was still under way
  listen('settled', list.load)
  return reactive({
    ...list,
    open: (ticket: EventTicket, place: number) =>
      go('fulleventimage', {
        ID: ticket.id,
        Index: place,
        CommcustId: CommCustIDV,
        commcustName: CommcustNameva,
        TicketEventId: ID,
        TicketEventName: custName,
      }),
  })
}

/** The code of one ticket, to be read at the door; the others for its event are a swipe away. */
export function fulleventimage() {
  const { ID, TicketEventId, TicketEventName } = paramsOf('fulleventimage')
  if (TicketEventName) setTitle(TicketEventName)
  const { tickets, ...list } = ticketsFor(TicketEventId)
  // found by its id, since tickets bought later change the places
  const tapped = computed(() => tickets.value?.findIndex(({ id }) => sameId(id, ID)) ?? -1)
  const moved = ref<number>()
  const place = computed(() => moved.value ?? tapped.value)
  return reactive({
    ...list,
    tickets,
    tapped,
    place,
    isLast: computed(() => place.value === tickets.value!.length - 1),
    moveTo: (at: number) => (moved.value = at),
  })
}
