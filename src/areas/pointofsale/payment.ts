/*
 * Shows one payment and lets it be processed, cancelled or refunded. The loaded payment, its
 * refunds and the sending of changes come from `openedPayment`; `process` and `cancel` each ask
 * the user first, then hand a send function to `opened.change`, which tells the outcome and may
 * lead back to the list. Both read the payment directly, so it must be loaded before they run. A
 * refund is not sent here but opens its own screen.
 */
import { computed, reactive, ref, shallowRef } from 'vue'
import { sameId } from '../../rules/ids'
import { money } from '../../rules/money'
import { context } from '../../shell/context'
import { confirmCancel, openMessage } from '../../shell/dialogs'
import { paramsOf } from '../../shell/go'
import { log } from '../../shell/log'
import { whileOpen } from '../../shell/screen'
import { payOnce } from '../../shell/settle'
import { serverTexts } from '../../shell/texts'
import { plain } from '../../ui/plain'
import { amountPaid, openedPayment } from './payments'
import { staffRights, tillScreen } from './screen'

/** One payment at the point of sale: its staff process it, and managers cancel and refund it. */
export function payment() {
  const { till, company, open, leaveFor } = tillScreen()
  const { transactionid = '' } = paramsOf('scanandpayposedit')
  const here = whileOpen()
  const texts = serverTexts({
    posclerkcancellwarning: 'Only a manager can cancel this payment.',
    scanandpaycanceltransactionwarningmessage: 'Do you want to cancel this payment?',
    posclerkrefundwarning: 'Only a manager can refund this payment.',
  })
  const opened = openedPayment(till, company, transactionid)
  const { manager, named, channel } = staffRights(till, company, here)
  // The till's current categories serve as a start only if they belong to this company. Those from
  // `channel` replace them once they arrive; if that fails, the start value stays and the failure
  // is only logged.
  const categories = shallowRef(sameId(context.CURRENT_CUSTOMER?.id, company) ? till.channel().categories : undefined)
  channel.then(
    (known) => (categories.value = known.categories),
    () => log.warn('no categories at the point of sale'),
  )
  /** The names that are ticked, in the order of the taps */
  const chosen = ref<string[]>([])
  const shown = computed(() => opened.data.value?.payment)
  const toList = () => leaveFor('pos')

  const process = payOnce(async () => {
    const amount = money(amountPaid(shown.value!))
    // If no amount can be shown, the question reads "process the payment from ..." instead.
    const what = amount ? `KVT\xa0${amount}` : 'the payment'
    const html = `Are you sure you want to process ${what} from ${plain(shown.value!.endUserName)}?`
    if ((await here(openMessage({ html, buttons: ['OK', 'Cancel'] }, { firm: true }))) !== 'OK') return
    const send = () => till.process({ transactionId: transactionid, categories: chosen.value })
    await opened.change(send, { asked: 'processed', done: 'Transaction Processed' }, toList)
  })

  const cancel = payOnce(async () => {
    // The user's rights have to be settled before `manager` is read, or a manager might be turned
    // away.
    await named
    if (!manager.value) return openMessage({ html: texts.posclerkcancellwarning }, { firm: true })
    const cancels = await here(confirmCancel('payment', texts.scanandpaycanceltransactionwarningmessage))
    // Only an explicit `false` leads back to the list; any other empty answer leaves the user on
    // this payment.
    if (cancels === false) return toList()
    if (!cancels) return
    const { publicChannelId, transactionId } = shown.value!
    const send = () => till.cancel({ commCustId: company, publicChannelId, transactionId })
    await opened.change(send, { asked: 'cancelled', done: 'Transaction Cancelled' }, toList)
  })

  // The spread comes first, so that `resting` below replaces the one from `opened` and also covers
  // the time in which a question is on show.
  return reactive({
    ...opened,
    resting: computed(() => opened.resting.value || process.busy || cancel.busy),
    payment: shown,
    texts,
    manager,
    categories: computed(() => (shown.value?.status === 'approved' ? [] : (categories.value ?? []))),
    chosen,
    refundable: computed(() => {
      const { status, balAmt = 0, cashBackPayment } = shown.value ?? {}
      // Cash back can be returned once, apart from the balance: an approved payment with `balAmt`
      // 0 and cash back is still refundable until `cashBackRefunds` has an entry. The data is
      // surely there when `cashBackPayment` is true.
      const cashBackLeft = cashBackPayment === true && !opened.data.value!.cashBackRefunds.length
      return status === 'approved' && (balAmt > 0 || cashBackLeft)
    }),
    cashBackClerk: till.cashBackClerk,
    process,
    cancel,
    refund: () => open('refund', { transactionid, publicchannelid: shown.value!.publicChannelId }),
  })
}
