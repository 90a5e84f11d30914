/*
 * Produces the town's events, one ticket already sold, and the text and record through which a
 * ticket is shown. Events are computed from the given time, so their dates move along with it,
 * while their ids depend on the company and the place in its list. Tickets point to events by that
 * id. ticketText writes key and value pairs joined by commas, after plain has replaced commas and
 * colons inside the values, so that a reader can split them again.
 */
import type { CompanyEvent } from '../../src/services/customer/payments'
import type { EventTicket } from '../../src/services/mytransactionsservice'
import type { Company } from './companies'
import type { Person } from './people'

/**
 * Adds what the town needs to find an event and charge for it.
 */
export interface TownEvent extends CompanyEvent {
  id: string
  commCustId: string
  ticketCost: number
}

export interface TownTicket {
  id: string
  /** The first item of the ticket's QR code, which names the ticket */
  code: string
  /**
   * Must equal the id that events builds: k43event5 is the fifth event in the list of company k43.
   */
  eventId: string
  endUserId: string
  /**
   * In seconds, as are the dates of events.
   */
  createdDtTime: number
  status: 'notverified' | 'verified' | 'Expired'
}

/**
 * Days count from today and may be negative for an event that is over. The extra fields replace
 * the defaults, except for the id and the cost, which the type keeps out.
 */
type Listed = [name: string, cost: number, days: number, more?: Partial<Omit<CompanyEvent, 'id' | 'ticketCost'>>]

const soldOut = { maxSoldTickets: 0 }
/**
 * Keyed by the company's exact name. Add new events at the end of a list: the place makes the id,
 * and an insertion would leave existing tickets pointing to another event.
 */
const own: Record<string, Listed[]> = {
  'Rushin Parade Company': [
    ['Rush on Bay Street', 6.25, 12],
    ['Grandstand Seats', 11.4, 12, { maxSoldTickets: 40, eventLocation: 'Rawson Square' }],
    ['Costume Workshop', 20, 5, soldOut],
    ['Evening with the Drummers', 35, 30, { maxNumOfTickets: 2, maxSoldTickets: 5 }],
    ["Last Year's Rush", 5, -200],
  ],
  'Fort Charlotte Stage': [
    ['Rake and Scrape Night', 18.5, 3],
    ['The Lighthouse Keeper', 24, 9, { maxNumOfTickets: 4 }],
  ],
  'Flamingo Relief Fund': [['Run for Relief', 10, 20]],
}
/**
 * For companies that offer events but have no list of their own.
 */
const usual: Listed[] = [['Open House', 7.5, 8]]

/**
 * An eighth of this is 10,800 seconds, so events last three hours and end at 22:30.
 */
const DAY = 86_400
const description = 'Doors open an hour before. Bring your ticket on your phone.'

/** Events of the companies that have some, counted in days from now; each begins at half past seven in the evening. */
export const events = (companies: Company[], now: Date): TownEvent[] =>
  companies
    .filter(({ offers }) => offers.includes('events'))
    .flatMap((company) =>
      (own[company.name] ?? usual).map(([eventName, ticketCost, days, more], place) => {
        // Date carries days past the end of a month over, so 12 days from 25 January becomes 6
        // February, and negative days go back in the same way. Building the date from its parts
        // keeps 19:30 local time even when the clocks change in between.
        const start = new Date(now.getFullYear(), now.getMonth(), now.getDate() + days, 19, 30).getTime() / 1000
        return {
          id: `${company.id}event${place + 1}`,
          commCustId: company.id,
          publicChannelId: `${company.id}events`,
          eventName,
          ticketCost,
          eventShortDec: `An evening with ${company.name}`,
          eventLongDec: `<p>${description}</p>`,
          eventLocation: company.addresses[0]!.text,
          maxSoldTickets: 200,
          maxNumOfTickets: 'noLimit',
          eventStrtDate: start,
          eventEndDate: start + DAY / 8,
          ...more,
        }
      }),
    )

/** Somebody kept a ticket of an event that is over. */
export const tickets = (): TownTicket[] => [
  {
    id: 'ticket1',
    code: 'RPC0001',
    eventId: 'k43event5',
    endUserId: 'u2',
    createdDtTime: 1_700_000_000,
    status: 'notverified',
  },
]

/** Commas and colons part the items of a ticket's code. */
const plain = (text: unknown) => String(text).replace(/[,:]/g, ' ')

/** The text in a ticket's QR code. */
export const ticketText = ({ code }: TownTicket, event: TownEvent, company: Company, { user }: Person) =>
  Object.entries({
    qrCode: code,
    commCustName: company.name,
    commCustId: company.id,
    eventName: event.eventName,
    eventId: event.id,
    eventStrtDate: event.eventStrtDate,
    eventEndDate: event.eventEndDate,
    mobileNum: user.mobileNum,
    email: user.endUserEmailAddr,
    endUserId: user.id,
    endUserName: user.endUserName,
    line1: 'Admits one',
    line2: 'null',
  })
    .map(([key, value]) => `${key}:${plain(value)}`)
    .join()

/** A ticket as its owner sees it. */
export const shownTicket = (ticket: TownTicket, event: TownEvent, company: Company, text: string): EventTicket => ({
  id: ticket.id,
  eventId: event.id,
  eventName: event.eventName,
  commCustId: company.id,
  commCustName: company.name,
  title: `Ticket ${ticket.code}`,
  createdDtTime: ticket.createdDtTime,
  qrImage: { filePath: `outside/qr?data=${encodeURIComponent(text)}` },
})
