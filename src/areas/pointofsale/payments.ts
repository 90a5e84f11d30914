import { computed, watch } from 'vue'
import { shortMonths, timeText } from '../../rules/dates'
import { sameId, type Id } from '../../rules/ids'
import type { PosTransaction } from '../../services/customer/pointofsale'
import { alert, openMessage } from '../../shell/dialogs'
import { listen } from '../../shell/events'
import { setTitle } from '../../shell/go'
import { loaded } from '../../shell/screen'
import { sayWaiting, settle, underWay, type Outcome } from '../../shell/settle'
import type { Till } from './tills'

/** All that a payment was, with the cash that was taken along. */
export const amountPaid = ({ paymentAmtWithCashBack = 0, netAmount }: Partial<PosTransaction>) =>
  paymentAmtWithCashBack > 0 ? paymentAmtWithCashBack : netAmount

/** When something happened, or "NA" where it has not. */
export const timeOf = (seconds?: number) => (seconds ? timeText(new Date(seconds * 1000), ' , ', shortMonths) : 'NA')

export const newestFirst = (refunds: PosTransaction[] = []) =>
  refunds.toSorted((a, b) => b.createdDtTime - a.createdDtTime)

/** Nobody reads what these calls answer: any answer is a yes. */
const isDone = () => true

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
    const entry = entries.find(({ mainTransaction }) => sameId(mainTransaction.transactionId, transactionid))
    return {
      payment,
      refunds: newestFirst(entry?.refundTransactions),
      cashBackRefunds: newestFirst(entry?.cashBackRefunds),
    }
  })

  watch(opened.data, (found) => found?.payment && setTitle(`${found.payment.endUserName} Transactions`))
  // whatever moved meanwhile, also from a screen that was left, may have been this payment
  listen('settled', opened.load)

  /**
   * Sends what changes the payment, and tells what became of it. Whoever is still there goes on by `leave`, or after a
   * failure sees the payment as it stands; who has left is only told.
   */
  async function change(send: () => Promise<unknown>, words: { done: string; asked: string }, leave: () => unknown) {
    if (underWay.value) return sayWaiting()
    const { endUserName } = opened.data.value!.payment!
    const noAnswer = `No answer arrived. The payment ${transactionid} of ${endUserName} may have been ${words.asked} all the same: please look at it before you try again.`
    async function show(outcome: Outcome<unknown>, stayed: () => boolean) {
      if (outcome.is === 'done')
        await openMessage({ html: words.done, buttons: ['Close'] }, { firm: true, stays: !stayed() })
      else await alert(outcome.message || `The payment could not be ${words.asked}.`)
      if (outcome.is === 'done' && stayed()) leave()
    }
    await settle(send, show, { isDone, noAnswer })
  }

  return {
    ...opened,
    /** Nothing can be pressed while something is on its way, or while it is not known how the payment stands */
    resting: computed(() => underWay.value || opened.loading.on || opened.failed.value),
    change,
  }
}
