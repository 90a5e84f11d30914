import { clockTime, monthNames, timeText, whenKnown } from '../../../rules/dates'
import { unique } from '../../../rules/lists'
import { readAmount } from '../../../rules/money'
import type { CompanyEvent } from '../../../services/customer/payments'

/** An event with the number of tickets that is typed for it. */
export interface EventChoice {
  event: CompanyEvent
  count: string
}

/** The words of the two screens that test a count, and which test comes first. */
interface CountTest {
  none: string
  own: string
  /** The user's own limit comes before the tickets that are left */
  ownFirst: boolean
}
export const onList: CountTest = { none: 'Please enter Valid No.of Tickets', own: 'to enter Tickets', ownFirst: true }
export const atCheckout: CountTest = { none: 'Enter Valid No.of Tickets', own: 'to buy', ownFirst: false }

export const isSoldOut = ({ maxSoldTickets }: CompanyEvent) => !(readAmount(maxSoldTickets) > 0)

/** The error of a number of tickets; empty if they can be bought. */
export function countProblem({ event, count }: EventChoice, { none, own, ownFirst }: CountTest) {
  if (Number.isNaN(readAmount(event.ticketCost))) return 'The price of these tickets could not be loaded'
  const wanted = /^\d+$/.test(count) ? Number(count) : 0
  if (!wanted) return none
  const left = wanted > readAmount(event.maxSoldTickets) && 'Entered No.of Tickets exceed the limit'
  // "noLimit" becomes NaN, and no number is above that
  const limit = readAmount(event.maxNumOfTickets)
  const above = wanted > limit && `User has limit of ${limit} ${own}`
  return (ownFirst ? above || left : left || above) || ''
}

/** What the tickets of an event cost. */
export const costOf = ({ event, count }: EventChoice) => Number(count) * readAmount(event.ticketCost)

/** Each event once, as it was chosen first. */
export const choicesOf = (choices: EventChoice[] = []): EventChoice[] =>
  unique(
    choices.map((choice) => ({ ...choice, id: choice.event.id })),
    'id',
  ).map(({ event, count }) => ({ event, count }))

const dateOf = (seconds: number) => new Date(seconds * 1000)

const startOn = whenKnown(
  (date, sign: string) => `${monthNames[date.getMonth()]}.${date.getDate()}${sign}${clockTime(date)}`,
)
/** "Jan.5, 7:30 PM": when an event begins, with the sign between day and time. */
export const startText = ({ eventStrtDate }: CompanyEvent, sign = ', ') => startOn(dateOf(eventStrtDate), sign)

/** "5 Jan,2017 | 7:30 PM": when an event begins, in the form that purchases send. */
export const sentTime = (seconds: number) => timeText(dateOf(seconds), ',')
