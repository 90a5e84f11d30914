import { openModal } from '../../shell/dialogs'
import { go } from '../../shell/go'
import { once } from '../../shell/screen'
import { sayWaiting, underWay, type Outcome } from '../../shell/settle'
import PaymentResult from './PaymentResult.vue'

/**
 * The action of a button that pays, or ends a payment: it waits for the payment before, on whichever screen that was
 * made. `sending` is true while what it sent itself has no answer yet.
 */
export function payOnce(action: () => unknown) {
  const run = once(async () => (underWay.value ? sayWaiting() : action()))
  const sending = { get: () => run.busy && underWay.value }
  return Object.defineProperty(run, 'sending', sending) as typeof run & { readonly sending: boolean }
}

/** What the buttons under an outcome do, by their texts: the main one first, the way out last. */
export type Ways = Record<string, () => unknown>

export const stay = () => {}

/** Where credits are that this company takes. */
export const creditWays = (type: string | undefined): Ways =>
  type === 'RestrictedWallet'
    ? { 'Available Merchants': () => go('restrictedompanieslist') }
    : { 'Go to Wallet': () => go('mainwallet') }

interface ResultOptions {
  /** What was paid, or was to be */
  amount: number
  /** In place of credits */
  unit?: string
  /** In place of the usual heading after a success */
  heading?: string
  done: () => unknown
  refused: (type: string | undefined) => Ways
  /** What a tap beside the dialog does; without it the dialog stays until a button is pressed */
  beside?: () => unknown
}

/**
 * Tells what became of a payment. The buttons lead on from the screen that sent it; whoever has left that screen by
 * then is told, and moved nowhere.
 */
export async function tellResult(
  result: Outcome<{ message?: string }>,
  stayed: () => boolean,
  { amount, unit, heading, done, refused, beside }: ResultOptions,
) {
  const ways: Ways = {
    ...(stayed() && result.is === 'refused' && refused(result.type)),
    ...(stayed() && result.is === 'unanswered' && { 'My Transactions': () => go('alltypetransactions'), Ok: stay }),
  }
  if (!Object.keys(ways).length) ways.Ok = done
  const html = result.is === 'done' ? result.reply.message : result.message
  const pressed = await openModal<string>(
    PaymentResult,
    { is: result.is, amount, unit, heading, html, buttons: Object.keys(ways) },
    { stays: true, firm: stayed() && !beside },
  )
  if (!stayed()) return
  if (pressed) await ways[pressed]!()
  else if (result.is !== 'unanswered') await beside?.()
}
