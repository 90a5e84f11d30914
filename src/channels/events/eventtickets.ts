import { computed } from 'vue'
import { sameId, type Id } from '../../rules/ids'
import { loaded } from '../../shell/screen'
import { ownTickets } from './ticketlist'

/** The user's tickets for one event, the last one of the server's list first. */
export function eventTickets(eventId: Id | undefined) {
  const { data, ...list } = loaded(ownTickets)
  const tickets = computed(() => data.value?.filter((ticket) => sameId(ticket.eventId, eventId)).toReversed())
  return { ...list, tickets }
}
