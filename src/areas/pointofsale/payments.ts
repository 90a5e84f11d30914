import { computed, watch } from 'vue'
import { shortMonths, timeText } from '../../rules/dates'
import { sameId, type Id } from '../../rules/ids'
import { amountDue } from '../../rules/money'
import type { PosTransaction } from '../../services/customer/pointofsale'
import { listen } from '../../shell/events'
import { setTitle } from '../../shell/go'
import { loaded } from '../../shell/screen'
import { settle, underWay } from '../../shell/settle'
import { stay, tellResult } from '../../ui/paymentresult'
import type { Till } from './tills'

/** The whole amount of a payment, cash back included. */
export const amountPaid = ({ paymentAmtWithCashBack = 0, netAmount }: Partial<PosTransaction>) =>
  paymentAmtWithCashBack > 0 ? paymentAmtWithCashBack : netAmount

/** How cards write an amount. */
export const credits = (amount?: number) => amountDue(amount, 'KVT\xa0')

/** When something happened, or "NA" where it has not. */
export const timeOf = (seconds?: number) => (seconds && timeText(new Date(seconds * 1000), ' , ', shortMonths)) || 'NA'

export const newestFirst = (refunds: PosTransaction[] = []) =>
  refunds.toSorted((a, b) => (b.createdDtTime ?? 0) - (a.createdDtTime ?? 0))

/** These calls have no reply to read: any success status means that they worked. */
const isDone = () => true

/** The changes to a payment, with the direction in which its credits move. */
const ways = { processed: 'from', cancelled: 'back to', refunded: 'back to' }

interface Change {
  asked: keyof typeof ways
  /** What is said once it is done */
  done: string
  /** How much of the payment, where that is not all */
  amount?: number
}

/** One payment with its refunds, always as the server knows them now: an old balance would allow a second refund. */
export function openedPayment(till: Till, company: Id, transactionid: Id) {
  const opened = loaded(async () => {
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
  })

  watch(opened.data, (found) => found?.payment && setTitle(`${found.payment.endUserName} Transactions`))
  // loads the payment again after any change of money, since that may have been this payment
  listen('settled', opened.load)

  /**
   * Sends what changes the payment, and tells what became of it. Whoever is still there goes on by `leave`, or without
   * an answer by `look` to the payment as it stands; who has left is only told.
   */
  function change(send: () => Promise<unknown>, { asked, done, amount }: Change, leave: () => unknown, look = stay) {
    const payment = opened.data.value!.payment!
    const sent = { amount: amount ?? amountPaid(payment), whom: `${ways[asked]} ${payment.endUserName}` }
    const noAnswer = `No answer arrived. The payment ${transactionid} of ${payment.endUserName} may have been ${asked} all the same: please look at it before you try again.`
    return settle(
      send,
      (outcome, stayed) =>
        tellResult(outcome, stayed, {
          ...sent,
          headings: { done, refused: `Payment not ${asked}` },
          done: { Transactions: leave },
          unanswered: { Ok: look },
        }),
      { sent, atTill: true, isDone, noAnswer },
    )
  }

  return {
    ...opened,
    /** Nothing can be pressed while something is on its way, or while it is not known how the payment stands */
    resting: computed(() => underWay.value || opened.loading.on || opened.failed.value),
    change,
  }
}
