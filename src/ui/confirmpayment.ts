import { openModal, type ModalOptions } from '../shell/dialogs'
import ConfirmPayment from './ConfirmPayment.vue'

export type PaymentLine = [label: string, amount: number]

/** What is about to be paid: how much in all, to whom, and what that is made of. */
export interface PaymentQuestion {
  title?: string
  /** What the amounts are counted in, where that is not credits */
  unit?: string
  /** The first one is what is paid in all */
  lines: [PaymentLine, ...PaymentLine[]]
  to: string
  note?: string
  buttons: [pays: string, leaves: string]
  pay: () => unknown
}

/** Asks whether a payment is right. The button that pays turns until the outcome is on show. */
export const confirmPayment = (question: PaymentQuestion, options: ModalOptions = { firm: true }) =>
  openModal(ConfirmPayment, question, options)
