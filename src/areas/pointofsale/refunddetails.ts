/*
 * Lays out a single refund as labelled rows. It loads all refunds of the company, picks the one
 * whose id came with the screen's parameters, and builds rows that differ between a cash-back
 * refund and an ordinary one. Rows without a value are dropped only at the end, so the steps
 * before may put in anything empty.
 */
import { computed, reactive } from 'vue'
import { shortMonths, timeText } from '../../rules/dates'
import { sameId } from '../../rules/ids'
import { amountDue, money } from '../../rules/money'
import { paramsOf } from '../../shell/go'
import { loaded } from '../../shell/screen'
import { tillScreen } from './screen'

/** One refund in full. */
export function refunddetails() {
  const { till, company } = tillScreen()
  const { id } = paramsOf('scanandpayposrefunddetails')
  const { data, ...asked } = loaded(() => till.refunds(company))

  const refund = computed(() => data.value?.find((one) => sameId(one.id, id)))
  const rows = computed((): [label: string, value: unknown][] => {
    // Covers both the time before the reply and an id that is not in it; `there` tells the two
    // apart, as it turns true with any reply.
    if (!refund.value) return []
    const { status, endUserName, createdDtTime, transactionId, mainTransactionId, ...more } = refund.value
    const isCashBack = status === 'cashBackRefund'
    const own: [label: string, value: unknown][] = isCashBack
      ? [
          ['CASH Back Refunded Amount', amountDue(more.cashBackAmt)],
          ['Description', more.description],
          ['Transaction ID', more.cashBackTransId],
          // refunds of cash back name the payment in `transactionId`
          ['Main Transaction ID', mainTransactionId && transactionId],
          ['Manager Name', till.cashBackClerk(refund.value)],
        ]
      : [
          ['Refunded S&P Amount', amountDue(more.refundedAmount)],
          ['Balance Remaining', money(more.balAmt)],
          ['Transaction Total', money(more.netAmount)],
          ['Description', more.refundDescription],
          ['Transaction ID', transactionId],
          ['Main Transaction ID', mainTransactionId],
          ['Manager Name', more.clerkName],
        ]
    // The phone row becomes `false` where the till does not show numbers, and so falls out below.
    // `createdDtTime` is in seconds, while `Date` takes milliseconds.
    return [
      ['Refund to', endUserName],
      ...own,
      ['Device MobileNumber', till.showsPhone && more.deviceRegMobNo],
      ['Date & Time', timeText(new Date(createdDtTime * 1000), ',', shortMonths)],
    ]
  })

  return reactive({
    ...asked,
    there: computed(() => !!data.value),
    rows: computed(() => rows.value.filter(([, value]) => value)),
  })
}
