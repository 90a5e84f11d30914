import { ref } from 'vue'
import type { ScanAndPayCharges } from '../rules/charges'
import { timeText } from '../rules/dates'
import type { Id } from '../rules/ids'
import { RequestFailed } from '../services/http'
import type { Contribution, PaymentReply } from '../services/customer/payments'
import { customerservice } from '../services/customerservice'
import { dismissDialogs, openMessage } from '../shell/dialogs'
import { unanswered } from '../shell/failures'
import { current, go } from '../shell/go'
import { preferences } from '../shell/preferences'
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

/** What became of a payment, for the screen that tells it. */
export interface PaymentOutcome {
  succscanmessage: string
  transactionId?: Id
  Amountwithconv: number
  FinalDate: string
  merchant: Merchant
}

const noAnswer =
  'No answer arrived. Your payment may have gone through all the same: please look at your transactions before you pay again.'

/** True while a payment waits for its answer, whatever screen the user is on meanwhile. */
export const underWay = ref(false)

function send({ merchant, endUserId, charges, contributes, description }: ScannedPayment) {
  const { amount, fee, amountWithFee, cashBack, contributed, total } = charges
  const post = merchant.premium ? customerservice.premiumscanandpaypost : customerservice.scanandpaypost
  return post(
    cashBack.fee,
    cashBack.vat,
    total,
    cashBack.amount,
    cashBack.amount > 0,
    endUserId,
    merchant.id,
    amountWithFee,
    amount,
    fee,
    merchant.channel.id,
    description,
    undefined,
    undefined,
    contributed > 0,
    contributes.map(({ sent }) => sent),
  )
}

/** What a payment came to, and how the screen that tells it names that. */
export const headings = {
  success: 'Transaction Successful',
  fail: 'Transaction Failed',
  unanswered: 'No Answer',
}
interface Answer {
  staus: keyof typeof headings
  /** Why it was refused */
  Type?: string
  message?: string
  id?: Id
}

const answered = ({ success, type, message, data }: PaymentReply): Answer =>
  success === false
    ? { staus: 'fail', Type: type, message }
    : { staus: 'success', message, id: data?.[0]?.transactionId }

function failed(error: unknown): Answer {
  if (!(error instanceof RequestFailed) || unanswered(error)) return { staus: 'unanswered', message: noAnswer }
  return { staus: 'fail', Type: error.data?.type, message: error.data?.message }
}

/** Sends a payment, one at a time, and tells what became of it wherever the user is by then. */
export async function pay(payment: ScannedPayment) {
  if (underWay.value) return
  underWay.value = true
  const form = current.opened
  const { staus, Type, message = '', id } = await send(payment).then(answered).catch(failed)
  underWay.value = false
  preferences.Transactions = 'OTP'
  const outcome: PaymentOutcome = {
    succscanmessage: message,
    transactionId: id,
    Amountwithconv: payment.charges.total,
    FinalDate: timeText(new Date(), payment.merchant.premium ? ',' : ', '),
    merchant: payment.merchant,
  }
  if (await go('scanandpaysuccfailpage', { staus, Type, outcome }, { replace: current.opened === form })) return
  dismissDialogs()
  await openMessage({ title: headings[staus], html: message }, { stays: true })
}
