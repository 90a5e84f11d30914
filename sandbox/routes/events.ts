/*
 * Sells tickets for the events of companies, lists them to their owners and has them checked at
 * the door. A purchase has to pass the checks of events, prices, ticket limits and wallet before
 * book takes the money and hand creates the tickets. The door needs two calls: qrCodeVerification
 * only gives a verdict, and the status is stored by the later updateStatus call. Tickets, events,
 * companies and people are lists of the town that refer to each other by id.
 */
import type { Context } from 'hono'
import { ticketCharges } from '../../src/rules/charges.ts'
import { rounded } from '../../src/rules/money.ts'
import type {
  EventPurchase,
  EventRegistration,
  PaymentReply,
  TicketVerificationReply,
} from '../../src/services/customer/payments.ts'
import { ownerOf, personOf, refuse, type Server } from '../access.ts'
import { publicChannels } from '../town/channels.ts'
import { shownTicket, ticketText, type TownEvent, type TownTicket } from '../town/events.ts'
import { book, walletRefusal } from '../town/ledger.ts'
import type { Person } from '../town/people.ts'
import { inSeconds, newId, type Town } from '../town/town.ts'

/** A ticket with its event, the company that holds it, the owner, and what its code says. */
export function describeTicket(town: Town, ticket: TownTicket) {
  // The lookups rely on every ticket pointing to an existing event, company and person. If an
  // event were removed while tickets for it remain, reading its commCustId on the next line would
  // throw.
  const event = town.events.find(({ id }) => id === ticket.eventId)!
  const company = town.companies.find(({ id }) => id === event.commCustId)!
  const person = town.people.find(({ user }) => user.id === ticket.endUserId)!
  return { ticket, event, company, person, text: ticketText(ticket, event, company, person) }
}

/** A company's events: their tickets are bought, shown by those who bought them, and checked at the door. */
export function eventRoutes({ town, main }: Server) {
  // The comparison is strict, so an event still counts as running in the very second of its end.
  const isOver = ({ eventEndDate }: TownEvent) => eventEndDate < inSeconds()
  const held = ({ user }: Person, eventId: string) =>
    town.tickets.filter((ticket) => ticket.endUserId === user.id && ticket.eventId === eventId)

  main.get('/mobileappext/commCustEvents/:commCustId/status', (c) =>
    c.json(town.events.filter((event) => event.commCustId === c.req.param('commCustId') && !isOver(event))),
  )
  main.get('/mobileappext/commCustEvents/endUserEvents/:endUserId', (c) => {
    const person = personOf(town, c)
    if (!person) return refuse(c, 'Not your account.', 403)
    const own = town.tickets.filter(({ endUserId }) => endUserId === person.user.id)
    return c.json(
      own.map((ticket) => {
        const { event, company, text } = describeTicket(town, ticket)
        return shownTicket(ticket, event, company, text)
      }),
    )
  })

  function hand(person: Person, event: TownEvent, count: number) {
    // Despite its name the field holds the tickets that are still for sale: 10 with a count of 3
    // leaves 7. The callers must have checked the stock and booked the price before they come
    // here.
    event.maxSoldTickets -= count
    for (let made = 0; made < count; made++) {
      const id = newId('K')
      const { id: endUserId } = person.user
      town.tickets.push({
        id,
        code: id.toUpperCase(),
        eventId: event.id,
        endUserId,
        createdDtTime: inSeconds(),
        status: 'notverified',
      })
    }
  }

  main.post('/mobileappext/commCustEvents/endUserQrcode/purchase', async (c) => {
    const purchase = await c.req.json<EventPurchase>()
    const person = personOf(town, c, String(purchase.endUserId))
    const company = town.companies.find(({ id }) => id === purchase.commCustId)
    // The charges come from the company's public EventReg channel. A company without one sells no
    // tickets, even if it has events.
    const rates = company && publicChannels(company).find(({ type }) => type === 'EventReg')
    if (!person) return refuse(c, 'Not your account.', 403)
    if (!company || !rates) return refuse(c, 'This company sells no tickets.', 404)

    // An event of another company is treated like an unknown one. The cast hides that event may be
    // undefined here, and the next check is what makes it true for the code below.
    const wanted = purchase.eventIds.map(({ eventId, numberOfTickets, totalEventCost }) => ({
      event: town.events.find((event) => event.id === eventId && event.commCustId === company.id),
      count: Number(numberOfTickets),
      cost: totalEventCost,
    })) as { event: TownEvent; count: number; cost: number }[]
    // The test for a missing event must come first, as isOver reads the event. NaN and zero fail
    // count > 0, and count % 1 turns away fractions such as 1.5.
    if (!wanted.length || wanted.some(({ event, count }) => !event || isOver(event) || !(count > 0) || count % 1))
      return refuse(c, 'These are no tickets.')
    // Worked out from the stored ticket prices, so the sums in the body serve only for comparison.
    const due = ticketCharges(
      rates,
      wanted.map(({ event, count }) => event.ticketCost * count),
    )
    // The names do not line up: actualAmount is compared with due.subTotal, and the body's
    // subTotal with due.total. Number makes text such as 20.00 equal to 20.
    const sent = [purchase.actualAmount, purchase.eventServiceCharge, purchase.eventVATTax, purchase.subTotal].map(
      Number,
    )
    // The four sums are compared as one text in this order, for example 20,1,0.1,21.1. A single
    // different or missing sum refuses the purchase before anything is booked.
    const isPricedRight =
      wanted.every(({ event, count, cost }) => rounded(event.ticketCost * count) === rounded(cost)) &&
      String(sent) === String([due.subTotal, due.service, due.tax, due.total])
    if (!isPricedRight) return refuse(c, 'The prices have changed. Please start again.', 409)
    // Tickets from earlier purchases count as well: with 3 held and a maximum of 4, buying 2 more
    // makes 5 and is refused.
    const exceeds = wanted.find(
      ({ event, count }) => held(person, event.id).length + count > Number(event.maxNumOfTickets),
    )
    if (exceeds)
      return refuse(c, `You may have ${exceeds.event.maxNumOfTickets} tickets for ${exceeds.event.eventName}.`)
    const soldOut = wanted.find(({ event, count }) => count > event.maxSoldTickets)
    // Answered as an ordinary reply with a type, unlike the refusals above, and it names how many
    // tickets are left.
    if (soldOut)
      return c.json({
        success: false,
        type: 'ticketsSoldOut',
        message: `Only ${soldOut.event.maxSoldTickets} tickets are left for <b>${soldOut.event.eventName}</b>.`,
      } satisfies PaymentReply)
    // This has to stay ahead of book, whose result is not looked at in this route.
    const refused = walletRefusal(person, company, due.total)
    if (refused) return c.json(refused)

    const transactionId = newId('E')
    // One record covers all events of the purchase; eventNames, totalTickets and ticketPrice run
    // in parallel, so the same index means the same event. Its subTotal is the full sum with
    // service charge and tax.
    book(town, [[person, -due.total]], {
      id: transactionId,
      transactionId,
      transactionType: 'Event',
      commCustId: company.id,
      commCustName: company.name,
      endUserId: person.user.id,
      endUserName: person.user.endUserName,
      eventNames: wanted.map(({ event }) => event.eventName),
      totalTickets: wanted.map(({ count }) => count),
      ticketPrice: wanted.map(({ event }) => event.ticketCost),
      eventServiceCharge: due.service,
      eventVATTax: due.tax,
      subTotal: due.total,
      kwFees: 0,
    })
    for (const { event, count } of wanted) hand(person, event, count)
    return c.json({
      success: true,
      message: 'Your tickets are under <b>My Tickets</b>.',
      data: [{ transactionId }],
    } satisfies PaymentReply)
  })

  main.post('/mobileappext/commCustEvents', async (c) => {
    const { endUserId, eventId, commCustId, amount } = await c.req.json<EventRegistration>()
    const person = personOf(town, c, String(endUserId))
    const event = town.events.find(({ id }) => id === eventId)
    if (!person) return refuse(c, 'Not your account.', 403)
    if (!event || event.commCustId !== commCustId || isOver(event)) return refuse(c, 'There is no such event.', 404)
    // A registration is for one ticket at its bare price, without charges. The strict comparison
    // also refuses an amount sent as text.
    if (amount !== event.ticketCost) return refuse(c, 'This is not the price of the ticket.', 409)
    if (!event.maxSoldTickets) return refuse(c, 'There are no tickets left.', 409)
    const transactionId = newId('E')
    const booked = book(town, [[person, -amount]], {
      id: transactionId,
      transactionId,
      transactionType: 'Event',
      commCustId,
      commCustName: town.companies.find(({ id }) => id === commCustId)!.name,
      endUserId,
      endUserName: person.user.endUserName,
      eventNames: [event.eventName],
      totalTickets: [1],
      ticketPrice: [amount],
      eventServiceCharge: 0,
      eventVATTax: 0,
      subTotal: amount,
      kwFees: 0,
    })
    // Here the result of book decides whether the wallet was sufficient, so the ticket is handed
    // out only after this line.
    if (!booked) return refuse(c, 'Your wallet does not hold enough.', 409)
    hand(person, event, 1)
    return c.json({ message: `You are registered for ${event.eventName}.` })
  })

  // at the door
  const reads = (c: Context, commCustId: string) =>
    town.people.find(({ user }) => user.id === ownerOf(town, c))?.rights[commCustId]?.includes('ticketReader')
  const verdicts = {
    verified: 'Welcome! This ticket is valid.',
    'already verified': 'This ticket was used before.',
    Expired: 'This event is over.',
  }
  main.post('/mobileappext/commCustEvents/qrCodeVerification', async (c) => {
    const { endUserId, qrCode, commCustId, eventId } =
      await c.req.json<Record<'endUserId' | 'qrCode' | 'commCustId' | 'eventId', string>>()
    // The right belongs to whoever ownerOf finds for the request. The endUserId in the body is the
    // ticket's owner, not the reader.
    if (!reads(c, commCustId)) return refuse(c, 'You do not read tickets here.', 403)
    const ticket = town.tickets.find(({ code }) => code === qrCode)
    const event = town.events.find((one) => one.id === eventId && one.commCustId === commCustId)
    // An unknown code fails the first comparison, because undefined differs from the id of the
    // event just found; ticket is therefore there when its owner is compared.
    if (!event || ticket?.eventId !== eventId || ticket.endUserId !== endUserId)
      return refuse(c, 'This ticket is not known.', 404)
    // Earlier use is tested first, so a used ticket for a past event is reported as already
    // verified, not as Expired. The ticket itself stays unchanged.
    const type = ticket.status === 'verified' ? 'already verified' : isOver(event) ? 'Expired' : 'verified'
    return c.json({
      status: 200,
      type,
      message: verdicts[type],
      data: [{ id: ticket.id }],
    } satisfies TicketVerificationReply)
  })
  main.put('/mobileappext/commCustEvents/:id/updateStatus/endUserReg', async (c) => {
    const { status } = await c.req.json<{ status: 'verified' | 'Expired' }>()
    const ticket = town.tickets.find(({ id }) => id === c.req.param('id'))
    // The company is taken from the ticket's own event, so a reader of one company cannot change
    // tickets of another. describeTicket needs a ticket, hence the order.
    if (!ticket || !reads(c, describeTicket(town, ticket).company.id))
      return refuse(c, 'You do not read tickets here.', 403)
    ticket.status = status
    return c.body(null, 204)
  })
}
