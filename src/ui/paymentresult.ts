import { openModal } from '../shell/dialogs'
import { go } from '../shell/go'
import type { Sent } from '../shell/sent'
import type { Outcome } from '../shell/settle'
import PaymentResult from './PaymentResult.vue'

/** What is shown of a payment that has ended */
export interface PaymentEnd extends Sent {
  is: Outcome<unknown>['is']
  heading: string
  /** The server's words */
  html?: string
}

/** What the buttons under an outcome do, by their texts: the main one first, the way out last. */
export type Ways = Record<string, () => unknown>

export const stay: () => unknown = () => {}

/** Whether something was refused because the wallet holds too little. */
export const creditsAreShort = (type: string | undefined) => type === 'creditsNotAvailable' || type === 'endUserCredits'

/** The button that leads to credits which the company takes, if a payment was refused for lack of them. */
export function creditWays(type: string | undefined): Ways | undefined {
  if (type === 'RestrictedWallet') return { 'Available Merchants': () => go('restrictedompanieslist') }
  return creditsAreShort(type) ? { 'Go to Wallet': () => go('mainwallet') } : undefined
}

/** The buttons under any refusal: that of `creditWays`, if there is one, and the way out. */
export function refusedWays(type: string | undefined, leave = stay, otherwise = leave): Ways {
  const ways = creditWays(type)
  return ways ? { ...ways, Cancel: leave } : { Ok: otherwise }
}

export interface ResultOptions extends Sent {
  /** In place of the usual headings */
  headings?: Partial<Record<PaymentEnd['is'], string>>
  /** In place of the words of the reply */
  words?: string
  /** Where each outcome leads */
  done: Ways
  refused?: (type: string | undefined) => Ways
  /** Also where the answer leaves it uncertain */
  unanswered?: Ways
}

const history: Ways = { 'My Transactions': () => go('alltypetransactions'), Ok: stay }
const usual = {
  done: 'Payment Successful',
  refused: 'Payment Failed',
  unanswered: 'No Answer',
  uncertain: 'Not Certain',
}

/**
 * Tells what became of a payment, until a button is pressed. The buttons lead on from the screen that sent it; a user
 * who has left that screen by then is told the same, but stays where they are.
 */
export async function tellResult(
  result: Outcome<unknown>,
  stayed: () => boolean,
  { headings, words, done, refused = () => ({ Ok: stay }), unanswered = history, ...shown }: ResultOptions,
) {
  let ways = result.is === 'done' ? done : unanswered
  if (result.is === 'refused') ways = refused(result.type)
  if (!stayed()) ways = { Ok: stay }
  const { is } = result
  const said = (is === 'done' ? result.reply : result) as { message?: string } | undefined
  const end: PaymentEnd = { ...shown, is, heading: headings?.[is] ?? usual[is], html: words ?? said?.message }
  const pressed = await openModal<string>(
    PaymentResult,
    { ...end, buttons: Object.keys(ways) },
    { stays: true, firm: true },
  )
  if (pressed && stayed()) await ways[pressed]!()
}
