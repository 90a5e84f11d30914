import { computed, reactive } from 'vue'
import { readAmount, readCharge, rounded, typedAmount } from '../../rules/money'
import { alert } from '../../shell/dialogs'
import { failureText } from '../../shell/failures'
import { paramsOf, stepBack } from '../../shell/go'
import { whileOpen } from '../../shell/screen'
import { payOnce } from '../../shell/settle'
import { confirmPayment, type PaymentLine } from '../../ui/confirmpayment'
import { fieldErrors } from '../../ui/fielderrors'
import { openedPayment, Unsent } from './payments'
import { tillScreen } from './screen'

const refundedMeanwhile = 'Some of this payment has been refunded meanwhile. Please look at what is left of it.'

/** Gives back an amount of a payment, the cash that was taken along with it, or both at once. */
export function refund() {
  const { till, company, leaveFor } = tillScreen()
  const { transactionid = '', publicchannelid = '' } = paramsOf('scanandpayrefund')
  const here = whileOpen()
  const opened = openedPayment(till, company, transactionid)
  const form = reactive({ amount: '', cashBack: false, description: undefined as string | undefined })
  const toList = () => leaveFor('pos')
  /** Leads to the payment, which lists its refunds and has opened this form */
  const toPayment = () => stepBack()

  const payment = computed(() => opened.data.value?.payment)
  const balance = computed(() => readAmount(payment.value?.balAmt))
  /** The amount to refund; 0 if it is invalid, or if the balance is not known */
  const amount = computed(() => typedAmount(form.amount, { most: balance.value || 0 }).value ?? 0)
  const cashBackReturned = computed(() => !!opened.data.value?.cashBackRefunds.length)
  const hasCashBack = computed(() => payment.value?.cashBackPayment === true && !cashBackReturned.value)
  /** The cash back with its charges */
  const cashBackLines = computed((): PaymentLine[] => [
    ['CASH Back Refund:', readAmount(payment.value?.cashBackAmt)],
    ['Convenience Fees:', readCharge(payment.value?.cashBackKWFees)],
    ['VAT:', readCharge(payment.value?.cashBackVatAmt)],
  ])
  const cashBackTotal = computed(() => rounded(cashBackLines.value.reduce((sum, [, amount]) => sum + amount, 0)))

  const cashBack = computed(() => form.cashBack && hasCashBack.value)
  const total = computed(() => rounded(amount.value + (cashBack.value ? cashBackTotal.value : 0)))

  const { errors, check } = fieldErrors(() => ({
    amount: total.value > 0 ? '' : 'Please enter an amount',
  }))
  const whatIsLeft = ({ payment, cashBackRefunds } = opened.data.value!) =>
    [readAmount(payment?.balAmt), !!cashBackRefunds.length].join()
  const submit = payOnce(async () => {
    if (!check()) return
    // the values are taken before the question, so that what was confirmed is what is sent
    const [given, withCashBack, all] = [amount.value, cashBack.value, total.value]
    // the same may have been given back at another till since the form opened
    const known = whatIsLeft()
    await opened.load()
    if (opened.failed.value) return
    if (whatIsLeft() !== known) return alert(refundedMeanwhile)
    const { endUserId, endUserName, cashBackTransId } = payment.value!
    const giveBack = till.refund({
      endUserId,
      commCustId: company,
      publicChannelId: publicchannelid,
      transactionId: given ? transactionid : '',
      refundedAmount: given || '',
      cashBackTransId: (withCashBack && cashBackTransId) || '',
      cashBackPayment: withCashBack,
      description: form.description,
      amount: !!given,
    })
    async function send() {
      // another till may have been faster while the question was on show
      const reason = await opened
        .ask()
        .then((now) => (whatIsLeft(now) === known ? undefined : refundedMeanwhile), failureText)
      return reason ? new Unsent(reason) : giveBack()
    }
    const done = given ? 'Refund Processed' : 'CASH Back Refund Processed'
    const lines: PaymentLine[] = given && withCashBack ? [['Scan & Pay Refund Amount:', given]] : []
    if (withCashBack) lines.push(...cashBackLines.value)
    await confirmPayment({
      title: 'Do you want to Proceed',
      lines: [['Total Amount:', all], ...lines],
      to: endUserName,
      buttons: ['PROCEED', 'CANCEL'],
      pay: () => opened.change(send, { asked: 'refunded', done, amount: all }, toList, toPayment),
    })
  })

  const cancel = payOnce(async () => {
    await here(alert('Cancelled'))
    toList()
  })

  return reactive({
    ...opened,
    payment,
    form,
    errors,
    balance,
    rest: computed(() => rounded(balance.value - amount.value)),
    hasCashBack,
    cashBackReturned,
    cashBackLines,
    cashBackTotal,
    total,
    submit,
    cancel,
  })
}
