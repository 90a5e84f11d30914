import type { ScanAndPayCharges } from '../../rules/charges'
import { timeText } from '../../rules/dates'
import type { Id } from '../../rules/ids'
import { rounded } from '../../rules/money'
import { shorten } from '../../rules/texts'
import { isPaid, type Contribution } from '../../services/customer/payments'
import { customerservice } from '../../services/customerservice'
import { go } from '../../shell/go'
import { settle } from '../../shell/settle'
import { confirmPayment, type PaymentQuestion } from '../../ui/confirmpayment'
import { stay, tellResult } from '../../ui/paymentresult'
import type { Merchant } from './merchant'

/** A payment as the user confirms it. What is shown of it is what is sent. */
export interface ScannedPayment {
  readonly merchant: Merchant
  readonly endUserId: Id
  readonly charges: ScanAndPayCharges
  /** What goes to the causes of the merchant, with the words and the total that are shown for each */
  readonly contributes: readonly { sent: Contribution; label: string; total: number }[]
  readonly description?: string
}

/** The outcome of a payment, as the result screen gets it. */
export interface PaymentOutcome {
  succscanmessage: string
  transactionId?: Id
  Amountwithconv: number
  FinalDate: string
  merchant: Merchant
}

/** The headings of the result screen, by outcome. */
export const headings = {
  success: 'Transaction Successful',
  fail: 'Transaction Failed',
  unanswered: 'No Answer',
  uncertain: 'Not Certain',
}

function send({ merchant, endUserId, charges, contributes, description }: ScannedPayment) {
  const { amount, fee, amountWithFee, cashBack, contributed, total } = charges
  const post = merchant.premium ? customerservice.premiumscanandpaypost : customerservice.scanandpaypost
  return post({
    endUserId,
    commCustId: merchant.id,
    publicChannelId: merchant.channel.id,
    description,
    netAmount: amountWithFee,
    shareAmount: amount,
    kwFees: fee,
    cashBackPayment: cashBack.amount > 0,
    cashBackAmt: cashBack.amount,
    cashBackKWFees: cashBack.fee,
    cashBackVatAmt: cashBack.vat,
    contributionModule: contributed > 0,
    contributes: contributes.map(({ sent }) => sent),
    paymentAmtWithCashBack: total,
  })
}

/** Asks before a payment, and sends it. After a success, `clear` empties the form, since a step back can lead there. */
export function askAndPay(payment: ScannedPayment, clear: () => unknown) {
  const { charges, contributes, description } = payment
  const { amountWithFee, cashBack, contributed, total } = charges
  const lines: PaymentQuestion['lines'] = [['S&P Amount :', amountWithFee]]
  if (cashBack.amount) lines.push(['CASH Back :', rounded(cashBack.total)])
  if (contributed)
    for (const { label, total } of contributes)
      lines.push([`Charity Contribution :${label ? ` (${label})` : ''}`, total])
  if (lines.length > 1) lines.unshift(['Total :', total])
  return confirmPayment(
    {
      lines,
      to: payment.merchant.name,
      note: description && `Description : ${shorten(description, 100)}`,
      buttons: ['PROCESS PAYMENT', 'Close'],
      pay: () => pay(payment, clear),
    },
    {},
  )
}

/**
 * Sends a payment. The result screen replaces the form, unless a refusal names what is missing: then a step back finds the
 * form filled in. Without a reason the charges may have changed, which only a new look-up of the merchant brings. A user
 * who has left the form is told in a dialog.
 */
function pay(payment: ScannedPayment, clear: () => unknown) {
  const sent = { amount: payment.charges.total, whom: `to ${payment.merchant.name}` }
  return settle(
    () => send(payment),
    async (result, stayed) => {
      const status = result.is === 'done' ? 'success' : result.is === 'refused' ? 'fail' : result.is
      const { message, data } = result.is === 'done' ? result.reply : { message: result.message }
      const outcome: PaymentOutcome = {
        succscanmessage: message ?? '',
        transactionId: data?.[0]?.transactionId,
        Amountwithconv: payment.charges.total,
        FinalDate: timeText(new Date(), payment.merchant.premium ? ',' : ', '),
        merchant: payment.merchant,
      }
      const Type = result.is === 'refused' ? result.type : undefined
      if (stayed() && (await go('scanandpaysuccfailpage', { status, Type, outcome }, { replace: !Type }))) return
      if (result.is === 'done') clear()
      await tellResult(result, stayed, { ...sent, done: { Ok: stay } })
    },
    { sent, isDone: isPaid },
  )
}
