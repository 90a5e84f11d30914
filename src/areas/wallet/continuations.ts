import { context } from '../../shell/context'
import { current, go, goByName } from '../../shell/go'
import { goHome } from '../../shell/home'
import type { Payment } from '../../shell/states'
import { letPaymentThrough, walletOpen } from '../../shell/walletgate'
import type { BeforePayment } from './states'

/** What follows takes the place of the PIN screen, so that back leads past it. */
const replace = { replace: true }

/** Where a PIN screen that was opened by itself leads on to, by its `type`. */
const continuations: Record<Payment, (given: BeforePayment) => Promise<boolean>> = {
  // whom they pay is known to the state that was asked for alone
  Donate: () => goHome(),
  BillPayment: () => goHome(),
  EventPage: () => goHome(),
  ScanandPay: () =>
    go(
      'scanandpaypage',
      { name: 'Scan and Pay', commcustid: context.CommcustID, TypeofPOS: context.TypeofPOS },
      replace,
    ),
  ScanandPayglobal: () => go('scanandpay', { name: 'Scan and Pay' }, replace),
  CreditsTransfer: ({ name }) => go('transfercredits', { name }, replace),
  campaigns: () => go('campaigns', {}, replace),
  mainwallet: () => go('mainwallet', {}, replace),
}

export const isPayment = (type = ''): type is Payment => Object.hasOwn(continuations, type)

/** A PIN that was only just reset opens the payment that waits, but not these: they ask for it. */
const askAgain: Payment[] = ['CreditsTransfer', 'mainwallet']

/** Leads on to what the PIN screen stands before: the state that was asked for, as it was asked for. */
export function continueTo(type: Payment, given: BeforePayment) {
  if (!walletOpen() && !askAgain.includes(type))
    // a scanned code leads to the payment form of its company
    letPaymentThrough(type, ...(type === 'ScanandPayglobal' ? (['ScanandPay'] as const) : []))
  const { asked } = current
  if (!asked) return continuations[type](given)
  // past the PIN a channel's own name is no title any more
  const title = type === 'ScanandPay' && { name: 'Scan and Pay' }
  return goByName(asked.name, { ...asked.params, ...title }, replace)
}
