/*
 * One list screen serves two states: tickets grouped by company, or one company's tickets grouped
 * by event. The current state picks a set of three functions that filter the loaded tickets, tell
 * the group of a ticket and open a tapped group. Both states load the same transactions of the
 * user, so the narrowing to one company happens here and not in the request.
 */
import { computed, reactive } from 'vue'
import { sameId } from '../../../rules/ids'
import { sendersOf, type Sender } from '../../../rules/lists'
import { eventPage, flurryService } from '../../../services/flurryservice'
import { myTransactionsService, type EventTicket } from '../../../services/mytransactionsservice'
import { listen } from '../../../shell/events'
import { current, go, paramsOf, setTitle } from '../../../shell/go'
import { loaded } from '../../../shell/screen'
import { user } from '../../../shell/session'
import { write } from '../../../shell/write'

/** Companies at which the user holds tickets, and how many. */
function byCompany() {
  flurryService.logEvent('My Tickets', eventPage())
  write({ preferences: { IndivudualTicket: '', IndivudualAllCoupon: '' } })
  return {
    isShown: () => true,
    group: ({ commCustId, commCustName }: EventTicket) => ({ id: commCustId, name: commCustName }),
    open: ({ id, name }: Sender) => go('myticketsdetails', { ID: id, CustName: name, Type: 'Event Transactions' }),
  }
}

/** Events of one company for which the user holds tickets. */
function byEvent() {
  const { ID, CustName = '' } = paramsOf('myticketsdetails')
  setTitle(`${CustName} Tickets`)
  return {
    isShown: ({ commCustId }: EventTicket) => sameId(commCustId, ID),
    group: ({ eventId, eventName }: EventTicket) => ({ id: eventId, name: eventName }),
    open: ({ id, name }: Sender) =>
      go('custEVenttransactions', { ID: id, custName: name, CommCustIDV: ID, CommcustNameva: CustName }),
  }
}

/**
 * Needs a signed-in user, as `user()` is taken to exist.
 */
export const ownTickets = () => myTransactionsService.geteventtransactions(user()!.id)

export function ticketlist() {
  // Only the set that fits may be built, because building it already logs the visit or sets the
  // title.
  const { isShown, group, open } = current.name === 'mytickets' ? byCompany() : byEvent()
  const { data, ...list } = loaded(ownTickets)
  // tickets may have been bought by a payment that was still under way
  listen('settled', list.load)
  // While there is no data, `rows` passes on the missing value, which a view can tell from an
  // empty list.
  return reactive({ ...list, rows: computed(() => data.value && sendersOf(data.value.filter(isShown), group)), open })
}
