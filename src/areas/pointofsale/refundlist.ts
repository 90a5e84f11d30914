import { computed, reactive, watch } from 'vue'
import type { Id } from '../../rules/ids'
import { listen } from '../../shell/events'
import { loaded } from '../../shell/screen'
import { newestFirst } from './payments'
import { tillScreen } from './screen'

/** All that the company gave back, the latest first: amounts, and cash that was taken along. */
export function refundlist() {
  const { till, company, open } = tillScreen()
  const { data, ...asked } = loaded(() => till.refunds(company))
  // a refund may still have been under way
  listen('settled', asked.load)
  // those from before it may deny it
  watch(asked.failed, (failed) => failed && (data.value = undefined))

  const refunds = computed(() =>
    newestFirst(data.value).flatMap((refund) => {
      const { id, status, refundedAmount, cashBackAmt, transactionId, cashBackTransId, clerkName } = refund
      const shared = { id: id!, name: refund.endUserName, time: refund.createdDtTime }
      if (status === 'Refunded')
        return { ...shared, kind: 'Refund', amount: refundedAmount, shownId: transactionId, clerk: clerkName }
      if (status !== 'cashBackRefund') return []
      const clerk = till.cashBackClerk(refund)
      return { ...shared, kind: 'CASH Back Refund', amount: cashBackAmt, shownId: cashBackTransId, clerk }
    }),
  )
  return reactive({
    ...asked,
    refunds,
    choose: (id: Id) => open('posrefunddetails', { id }),
  })
}
