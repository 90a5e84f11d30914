/*
 * Turns the parameters of the result state into what the screen shows, and offers the ways on from
 * there. The payment has ended by then, so nothing is sent from here.
 */
import { reactive } from 'vue'
import { contact } from '../../platform/contact'
import { go, paramsOf } from '../../shell/go'
import { preferences } from '../../shell/preferences'
import { user } from '../../shell/session'
import { creditsAreShort } from '../../ui/paymentresult'
import { headings } from './sending'

/** Tells what became of a payment, and where to go from there. */
export function result() {
  const { status = '', Type, outcome } = paramsOf('scanandpaysuccfailpage')
  // A plain look-up would also accept inherited names such as "toString". An unknown status, or
  // one without an outcome, leaves `status` undefined below.
  const known = Object.hasOwn(headings, status)
  preferences.EnteredfromFilter = ''

  return reactive({
    status: known && outcome ? (status as keyof typeof headings) : undefined,
    outcome,
    payer: user()?.endUserName,
    /** Refused because this wallet pays only at certain merchants */
    needsOtherMerchant: Type === 'RestrictedWallet',
    needsCredits: creditsAreShort(Type),
    addwalletcredits: () => go('mainwallet'),
    toMerchants: () => go('restrictedompanieslist'),
    history: () => go('alltypetransactions'),
    done: () => go('categories'),
    email() {
      // One text can hold several addresses, parted by commas, semicolons or blanks. Missing
      // emails give an empty list.
      const addresses = String(outcome?.merchant.channel.channelEmails ?? '')
      contact.mail(addresses.split(/[\s,;]+/).filter(Boolean))
    },
  })
}
