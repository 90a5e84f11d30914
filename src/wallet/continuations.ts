import { context } from '../shell/context'
import { go, isOpenable } from '../shell/go'
import { goHome } from '../shell/home'
import type { GoOptions, Payment } from '../shell/states'
import { letPaymentThrough, walletOpen } from '../shell/walletgate'
import type { BeforePayment } from './states'

/** The PIN screen lies between the next screen and its origin, so the way back skips it. */
const between: GoOptions = { preferences: { WalletInnerpage: 'true' } }

/** Where a PIN screen leads on to, by the `type` that it was opened with. */
const continuations: Record<Payment, (given: BeforePayment) => Promise<boolean>> = {
  Donate: ({ name }) => go('Donate', { name }, between),
  BillPayment: ({ name }) =>
    go(context.BillThirdPartyAPI === true ? 'BillPaymentthirdpartyAccountverify' : 'BillPayment', { name }, between),
  EventPage: ({ Jsondata, PublicId }) =>
    go('EventDetails', { Jsondata, PublicId }, { preferences: { ...between.preferences, eventdetailspage: 'true' } }),
  ScanandPay: ({ ID, name, merchant, commcustid = context.CommcustID, TypeofPOS = context.TypeofPOS }) =>
    ID
      ? go('scanandpaypayment', { ID, name, merchant }, between)
      : go('scanandpaypage', { name: 'Scan and Pay', commcustid, TypeofPOS }, between),
  ScanandPayglobal: () => go('scanandpay', { name: 'Scan and Pay' }, between),
  CreditsTransfer: ({ name }) => go('transfercredits', { name }, between),
  campaigns: () => go('campaigns', {}, between),
  // home, as long as the open wallet has no screen
  mainwallet: () => (walletOpen() && !isOpenable('mainwallet') ? goHome() : go('mainwallet', {}, between)),
}

export const isPayment = (type = ''): type is Payment => Object.hasOwn(continuations, type)

/** A PIN that was only just reset opens the payment that waits, but not these: they ask for it. */
const askAgain: Payment[] = ['CreditsTransfer', 'mainwallet']

/** Leads on to what the PIN screen stands before. */
export function continueTo(type: Payment, given: BeforePayment) {
  if (!walletOpen() && !askAgain.includes(type))
    // a scanned code leads to the payment form of its company
    letPaymentThrough(type, ...(type === 'ScanandPayglobal' ? (['ScanandPay'] as const) : []))
  return continuations[type](given)
}
