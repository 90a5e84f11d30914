/*
 * Adds a bill's own fields to the shared payment form: account, holder and invoice. That form gets
 * the company's record, the limits, the errors and the sending from here, while earlier payments
 * fill the list of saved accounts. Choosing another account refills the account fields and empties
 * the amount and the text.
 */
import { computed, reactive, shallowRef, toRef, watch } from 'vue'
import { dayDigits, timeDigits } from '../../../rules/dates'
import { sameId } from '../../../rules/ids'
import { unique } from '../../../rules/lists'
import { customerservice } from '../../../services/customerservice'
import type { BillPaymentRow } from '../../../services/history'
import { myTransactionsService } from '../../../services/mytransactionsservice'
import { kept, paramsOf } from '../../../shell/go'
import { user } from '../../../shell/session'
import { from, payment, problemOf, problemOfAgain } from './payment'

/**
 * Stands in `chosen` for an account yet to be typed, in the place of a saved account's number.
 */
export const NEW_ACCOUNT = 'newAccount'

/** The form for a bill of a company; accounts that the user has paid for there before are offered again. */
export function billpayment() {
  const { name = '', commcustid = '', publicchannelid = '' } = paramsOf('BillPayment')
  const account = reactive(
    kept('account', () => ({
      /** The number of a saved account, or "new" */
      chosen: NEW_ACCOUNT,
      accountNumber: '',
      again: '',
      accountName: '',
      invoice: '',
    })),
  )
  const chosen = toRef(account, 'chosen')
  // Decides whether the account fields are tested; the invoice is tested in both cases.
  const isNew = computed(() => chosen.value === NEW_ACCOUNT)
  const saved = shallowRef<BillPaymentRow[]>([])

  const screen = payment(
    { company: commcustid, channel: publicchannelid, name },
    {
      record: (company) => customerservice.commcustdetailsbyidforscanndpaypremium(company, 'BillPayment'),
      async also() {
        const rows = await myTransactionsService.getbillpaymentTransactions(user()!.id)
        // The comparison with `false` is strict, so a row that lacks `cableBahamasPay` is left out
        // as well.
        const here = rows.filter(
          ({ commCustId, cableBahamasPay }) => cableBahamasPay === false && sameId(commCustId, commcustid),
        )
        // A user may have paid for one account many times; it is offered once.
        saved.value = unique(here, 'accountNumber')
      },
      // The company's record supplies both the least amount and the message for it.
      limits: ({ minBillpaymnetAmount, minBillPaymentValidationMsg }) =>
        from(minBillpaymnetAmount, minBillPaymentValidationMsg),
      errors: () => ({
        // the data of a saved account cannot be changed here
        ...(isNew.value && {
          accountNumber: problemOf(account.accountNumber, /^[a-z\d]+$/i, 'Letters and digits only'),
          again: problemOfAgain(account.again, account.accountNumber),
          accountName: problemOf(account.accountName, /^[\p{L} ]+$/u, 'Letters and blanks only'),
        }),
        invoice: problemOf(account.invoice),
      }),
      send({ amount, fee, total, text, sandDollarIdentifier, userId, commCustId, publicChannelId, labelName }) {
        // Date and time are taken from one moment, so they cannot fall on different sides of
        // midnight.
        const now = new Date()
        return customerservice.billpayments({
          paymentType: 'kvCredits',
          receiverDeviceNo: sandDollarIdentifier,
          paymentDate: dayDigits(now),
          paymentTime: timeDigits(now),
          userId,
          commCustId,
          publicChannelId,
          paymentAmount: total.toFixed(2),
          paymentDescription: text,
          labelName,
          invoice_number: account.invoice,
          accountName: account.accountName,
          accountNumber: account.accountNumber,
          actualBillpayment: amount,
          kwFees: fee.toFixed(2),
        })
      },
    },
  )

  // an amount that was typed for one account must not be paid for another
  watch(
    chosen,
    (number) => {
      // No saved row matches a new account, so its number and name become empty.
      const { accountNumber = '', accountName = '' } = saved.value.find((row) => row.accountNumber === number) ?? {}
      // The number is copied into `again` too, so both fields agree. The watcher runs in the same
      // step as the choice, which means that nothing entered after it is wiped by a late reset.
      Object.assign(account, { accountNumber, again: accountNumber, accountName, invoice: '' })
      Object.assign(screen.form, { amount: '', text: '' })
    },
    { flush: 'sync' },
  )

  return reactive({ payment: screen, account, chosen, saved, isNew })
}
