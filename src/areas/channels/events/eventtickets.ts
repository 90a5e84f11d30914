import { computed, reactive, ref, watch, type Ref } from 'vue'
import { sameId, type Id } from '../../../rules/ids'
import type { EventTicket } from '../../../services/mytransactionsservice'
import { context } from '../../../shell/context'
import { listen } from '../../../shell/events'
import { go, paramsOf, setTitle } from '../../../shell/go'
import { loaded } from '../../../shell/screen'
import { user } from '../../../shell/session'
import { ownTickets } from './ticketlist'

declare module '../../../shell/context' {
  interface AppContext {
    /** The tickets from which one was opened, and whose they are: at the door there may be no network */
    OwnTickets: { owner: Id; all: EventTicket[] }
  }
}

const known = () => (sameId(context.OwnTickets?.owner, user()!.id) ? context.OwnTickets!.all : undefined)

/** Those for one event, the last one of the server's list first. */
const ofEvent = (all: Ref<EventTicket[] | undefined>, event: Id | undefined) =>
  computed(() => all.value?.filter(({ eventId }) => sameId(eventId, event)).toReversed())

/** The codes of all tickets for an event. */
export function eventtickets() {
  const { ID, custName, CommCustIDV, CommcustNameva } = paramsOf('custEVenttransactions')
  if (custName) setTitle(`${custName} Tickets`)
  const { data, ...list } = loaded(ownTickets)
  watch(list.failed, (failed) => failed && (data.value ??= known()))
  // further ones may have been bought by a payment that was still under way
  listen('settled', list.load)
  return reactive({
    ...list,
    tickets: ofEvent(data, ID),
    open(ticket: EventTicket, place: number) {
      context.OwnTickets = { owner: user()!.id, all: data.value! }
      return go('fulleventimage', {
        ID: ticket.id,
        Index: place,
        CommcustId: CommCustIDV,
        commcustName: CommcustNameva,
        TicketEventId: ID,
        TicketEventName: custName,
      })
    },
  })
}

/** The code of one ticket, to be read at the door; the others for its event are a swipe away. */
export function fulleventimage() {
  const { ID, TicketEventId, TicketEventName } = paramsOf('fulleventimage')
  if (TicketEventName) setTitle(TicketEventName)
  const { data, ...list } = loaded(() =>
    ownTickets().catch((reason: unknown) => {
      const all = known()
      if (!all?.some(({ id }) => sameId(id, ID))) throw reason
      return all
    }),
  )
  const tickets = ofEvent(data, TicketEventId)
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
