import { computed, reactive } from 'vue'
import { rounded, typedAmount } from '../../rules/money'
import { alert, confirm } from '../../shell/dialogs'
import { paramsOf } from '../../shell/go'
import { once, whileOpen } from '../../shell/screen'
import { sayWaiting, underWay } from '../../shell/settle'
import { confirmPayment, type PaymentLine } from '../../ui/confirmpayment'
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
  /** What the cash back came to with its charges */
  const cashBackLines = computed((): PaymentLine[] => {
    const { cashBackAmt = 0, cashBackKWFees = 0, cashBackVatAmt = 0 } = payment.value ?? {}
    return [
      ['CASH Back Refund:', Number(cashBackAmt)],
      ['Convenience Fees:', Number(cashBackKWFees)],
      ['VAT:', Number(cashBackVatAmt)],
    ]
  })
  const cashBackTotal = computed(() => rounded(cashBackLines.value.reduce((sum, [, amount]) => sum + amount, 0)))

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
    const done = alone ? 'CASH Back Refund Processed' : 'Refund Processed'
    const pay = () => opened.change(() => till.refund(sent), { done, asked: 'refunded' }, toList)
    if (!alone) return (await here(confirm('Are you sure you want to proceed'))) && pay()
    await confirmPayment({
      title: 'Do you want to Proceed',
      lines: [['Total Amount:', cashBackTotal.value], ...cashBackLines.value],
      to: payment.value!.endUserName,
      buttons: ['PROCEED', 'CANCEL'],
      pay,
    })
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
    cashBackLines,
    cashBackTotal,
    submit,
    cancel,
  })
}
