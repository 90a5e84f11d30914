import { computed, watch } from 'vue'
import { shortMonths, timeText } from '../../rules/dates'
import { sameId, type Id } from '../../rules/ids'
import { amountDue, readAmount, readCharge, type Figure } from '../../rules/money'
import type { PosTransaction } from '../../services/customer/pointofsale'
import { listen } from '../../shell/events'
import { setTitle } from '../../shell/go'
import { loaded } from '../../shell/screen'
import { settle, underWay } from '../../shell/settle'
import { stay, tellResult } from '../../ui/paymentresult'
import { plain } from '../../ui/plain'
import type { Till } from './tills'

/** The whole amount of a payment, cash back included. */
export const amountPaid = ({ paymentAmtWithCashBack, netAmount }: Partial<PosTransaction>) =>
  readAmount(readCharge(paymentAmtWithCashBack) > 0 ? paymentAmtWithCashBack : netAmount)

/** An amount as the cards show it. */
export const credits = (amount: Figure) => amountDue(amount, 'KVT\xa0')

/** When something happened, or "NA" where it has not. */
export const timeOf = (seconds?: number) => (seconds && timeText(new Date(seconds * 1000), ' , ', shortMonths)) || 'NA'

export const newestFirst = (refunds: PosTransaction[] = []) =>
  refunds.toSorted((a, b) => (b.createdDtTime ?? 0) - (a.createdDtTime ?? 0))

/** Takes the place of a reply where a change was not sent after all. */
export class Unsent {
  constructor(readonly message: string) {}
}
/** These calls have no reply to read: any success status means that they worked. */
const isDone = (reply: unknown) => !(reply instanceof Unsent)

/** The changes to a payment, with the direction in which its credits move. */
const ways = { processed: 'from', cancelled: 'back to', refunded: 'back to' }

interface Change {
  asked: keyof typeof ways
  /** The message after a success */
  done: string
  /** The amount, if it is only a part of the payment */
  amount?: number
}

/** One payment with its refunds, loaded each time: an outdated balance would allow a second refund. */
export function openedPayment(till: Till, company: Id, transactionid: Id) {
  async function ask() {
    const [payments, entries] = await Promise.all([
      till.payments(company),
      till.search({
        commCustId: company,
        page: 0,
        limit: 1000,
        transactionId: transactionid,
        endUserName: null,
        startDate: null,
        endDate: null,
      }),
    ])
    const payment = payments.find(
      ({ status, transactionId }) => status !== 'cashBackRefund' && sameId(transactionId, transactionid),
    )
    const entry = entries.find(({ mainTransaction }) => sameId(mainTransaction?.transactionId, transactionid))
    return {
      payment: payment && { ...payment, endUserName: payment.endUserName ?? 'Customer' },
      refunds: newestFirst(entry?.refundTransactions),
      cashBackRefunds: newestFirst(entry?.cashBackRefunds),
    }
  }
  const opened = loaded(ask)

  watch(opened.data, (found) => found?.payment && setTitle(`${found.payment.endUserName} Transactions`))
  // loads the payment again after any change of money, since that may have been this payment
  listen('settled', opened.load)

  /**
   * Sends a change of the payment, and tells its outcome. If the user is still on the screen, `leave` follows, or
   * `look` if no answer came, to see how the payment stands.
   */
  function change(send: () => Promise<unknown>, { asked, done, amount }: Change, leave: () => unknown, look = stay) {
    const payment = opened.data.value!.payment!
    const sent = { amount: amount ?? amountPaid(payment), whom: `${ways[asked]} ${payment.endUserName}` }
    const perhaps = `The payment ${plain(transactionid)} of ${plain(payment.endUserName)} may have been ${asked} all the same: please look at it before you try again.`
    return settle(
      send,
      (outcome, stayed) =>
        tellResult(outcome, stayed, {
          ...sent,
          headings: { done, refused: `Payment not ${asked}` },
          done: { Transactions: leave },
          unanswered: { Ok: look },
        }),
      { sent, atTill: true, isDone, perhaps },
    )
  }

  return {
    ...opened,
    /** How the payment stands now, also for whoever has left its screen */
    ask,
    /** True while a change is being sent, or the payment is loading or could not be loaded: the buttons are off */
    resting: computed(() => underWay.value || opened.loading.on || opened.failed.value),
    change,
  }
}
