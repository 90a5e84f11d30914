import { computed, reactive } from 'vue'
import { rounded, typedAmount } from '../../rules/money'
import { alert, confirm, openModal } from '../../shell/dialogs'
import { paramsOf } from '../../shell/go'
import { once, whileOpen } from '../../shell/screen'
import { sayWaiting, underWay } from '../../shell/settle'
import CashBackPreview from './CashBackPreview.vue'
import { openedPayment } from './payments'
import { tillScreen } from './screen'

/** Gives back an amount of a payment, the cash that was taken along with it, or both at once. */
export function refund() {
  const { till, company, leaveFor } = tillScreen()
  const { transactionid = '', publicchannelid = '' } = paramsOf('scanandpayrefund')
  const here = whileOpen()
  const opened = openedPayment(till, company, transactionid)
  const form = reactive({ amount: '', cashBack: false, description: undefined as string | undefined })
  const toList = () => leaveFor('pos')

  const payment = computed(() => opened.data.value?.payment)
  const balance = computed(() => payment.value?.balAmt ?? 0)
  /** An amount that cannot be given back counts as none */
  const amount = computed(() => typedAmount(form.amount, { most: balance.value }).value ?? 0)
  const cashBackReturned = computed(() => !!opened.data.value?.cashBackRefunds.length)
  const hasCashBack = computed(() => payment.value?.cashBackPayment === true && !cashBackReturned.value)
  const cashBackTotal = computed(() => {
    const { cashBackAmt = 0, cashBackKWFees = 0, cashBackVatAmt = 0 } = payment.value ?? {}
    return rounded(Number(cashBackAmt) + Number(cashBackKWFees) + Number(cashBackVatAmt))
  })

  const submit = once(async () => {
    if (underWay.value) return sayWaiting()
    const cashBack = form.cashBack && hasCashBack.value
    const alone = cashBack && !amount.value
    if (!alone && !amount.value) return
    // what is confirmed is what is sent, whatever the form says by then
    const sent = {
      endUserId: payment.value!.endUserId,
      commCustId: company,
      publicChannelId: publicchannelid,
      transactionId: alone ? '' : transactionid,
      refundedAmount: alone ? '' : amount.value,
      cashBackTransId: (cashBack && payment.value!.cashBackTransId) || '',
      cashBackPayment: cashBack,
      description: form.description,
      amount: !alone,
    }
    const preview = { payment: payment.value, total: cashBackTotal.value }
    const sure = alone
      ? openModal<boolean>(CashBackPreview, preview, { firm: true })
      : confirm('Are you sure you want to proceed')
    if (!(await here(sure))) return
    const done = alone ? 'CASH Back Refund Processed' : 'Refund Processed'
    await opened.change(() => till.refund(sent), { done, asked: 'refunded' }, toList)
  })

  const cancel = once(async () => {
    if (underWay.value) return sayWaiting()
    await here(alert('Cancelled'))
    toList()
  })

  return reactive({
    ...opened,
    payment,
    form,
    balance,
    rest: computed(() => rounded(balance.value - amount.value)),
    hasCashBack,
    cashBackReturned,
    cashBackTotal,
    submit,
    cancel,
  })
}
