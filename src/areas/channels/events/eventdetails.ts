/*
 * Prices the chosen tickets, lets their counts be changed or events be removed, and pays for them.
 * The choices come from the page's parameters and the rates from the company's channels, and the
 * charges are computed anew whenever either changes. A typed count affects the price only after
 * `Updatedata`, and `Purchasedata` stops while one still differs, so that the user pays the total
 * that was on show.
 */
import { computed, reactive, ref } from 'vue'
import { ticketCharges } from '../../../rules/charges'
import { isPaid, payeeName } from '../../../services/customer/payments'
import { customerservice } from '../../../services/customerservice'
import { backToPaid, companyPageOf } from '../../../shell/companypages'
import { go, goBackTo, kept, paramsOf } from '../../../shell/go'
import { loaded } from '../../../shell/screen'
import { user } from '../../../shell/session'
import { payOnce, settle } from '../../../shell/settle'
import { fieldErrors } from '../../../ui/fielderrors'
import { refusedWays, tellResult } from '../../../ui/paymentresult'
import { atCheckout, choicesOf, costOf, countProblem, sentTime, type EventChoice } from './selection'

/** Repeats the tickets that were chosen, with all that they cost, and buys them. */
export function eventdetails() {
  const { ID = '', PublicId = '', Jsondata } = paramsOf('EventDetails')
  /** The tickets with the typed count and the count that is priced: the two differ until "Update" */
  const choices = ref(kept('choices', () => choicesOf(Jsondata).map((choice) => ({ ...choice, typed: choice.count }))))

  const { data, ...list } = loaded(async () => {
    // The two requests run side by side, and if one fails the whole load fails.
    const [company, channels] = await Promise.all([
      customerservice.commcustdetailsbyidforscanndpay(ID),
      customerservice.getAllCustomerPublicChannelData(ID),
    ])
    // Without an "EventReg" channel `rates` is undefined, which leaves `charges` undefined and
    // keeps `canBuy` false.
    return { company, rates: channels.find(({ type }) => type === 'EventReg') }
  })

  const charges = computed(() => data.value?.rates && ticketCharges(data.value.rates, choices.value.map(costOf)))
  type Typed = EventChoice & { typed: string }
  // Judges the typed count, not the priced one, so a problem shows before the update.
  const typedProblem = ({ event, typed }: Typed) => countProblem({ event, count: typed }, atCheckout)
  const isChanged = ({ typed, count }: Typed) => typed !== count
  const { errors, check } = fieldErrors(() => ({ changed: choices.value.some(isChanged) }))
  // `Number.isFinite` is false for undefined and NaN alike, so missing rates and an unreadable
  // total both block the purchase.
  const canBuy = computed(() => choices.value.length > 0 && Number.isFinite(charges.value?.total))

  const leave = () => (companyPageOf('Pagefrom') ? backToPaid(ID) : go('categories'))
  const toEvents = () => goBackTo('commcustevents', { ID, publicId: PublicId }, { EventName: 'Events' })

  const Purchasedata = payOnce(async () => {
    if (!canBuy.value || !check()) return
    // The `!` holds because `canBuy` was just found true, which needs a finite total.
    const { subTotal, service, tax, total } = charges.value!
    // `costOf` also feeds `ticketCharges`, so the cost sent for each event is the one that went
    // into the sum.
    const items = choices.value.map((choice) => ({
      commCustId: ID,
      eventId: choice.event.id,
      eventName: choice.event.eventName,
      totalEventCost: costOf(choice),
      numberOfTickets: choice.count,
      eventStrtDate: sentTime(choice.event.eventStrtDate),
      eventEndDate: sentTime(choice.event.eventEndDate),
    }))
    const sent = { amount: total, whom: `to ${payeeName(data.value!.company)}` }
    await settle(
      () =>
        customerservice.getPurchaseevents({
          eventIds: items,
          endUserId: user()!.id,
          // the server's names: `subTotal` is the total, `actualAmount` the sum of the tickets
          subTotal: total.toFixed(2),
          publicChannelId: PublicId,
          commCustId: ID,
          eventServiceCharge: service.toFixed(2),
          eventVATTax: tax.toFixed(2),
          actualAmount: subTotal.toFixed(2),
        }),
      (result, stayed) => {
        // emptied, since a step back can lead here
        if (result.is === 'done') choices.value.length = 0
        return tellResult(result, stayed, {
          ...sent,
          done: { Ok: leave },
          // the list has the prices and the tickets that are left
          refused: (type) => refusedWays(type, leave, toEvents),
        })
      },
      { sent, isDone: isPaid },
    )
  })

  return reactive({
    ...list,
    ID,
    content: data,
    choices,
    charges,
    // A faulty count is reported first. The hint to update waits for a failed check: with 2 priced
    // and 3 typed, it appears once the user has tried to buy.
    problemOf: (choice: Typed) =>
      typedProblem(choice) || (errors.value && isChanged(choice) ? 'Please tap Update to see the new price' : ''),
    canBuy,
    Updatedata() {
      // All counts are taken over together or none is: a single faulty one leaves every price as
      // it was.
      if (!choices.value.some(typedProblem)) for (const choice of choices.value) choice.count = choice.typed
    },
    Purchasedata,
    // Removes the entry in place, which makes the charges follow without an update.
    eventdelete: (place: number) => choices.value.splice(place, 1),
  })
}
