import { preferences } from './preferences'
import type { Payment, State } from './states'

declare module './preferences' {
  interface Preferences {
    /** "1" once the wallet's PIN has been accepted in this run of the app */
    STATUS: string
  }
}

/** The payments that the PIN screen let through although the wallet is closed, as after a reset of the PIN. */
let letThrough: Payment[] = []

export const walletOpen = () => preferences.STATUS === '1'

/** The PIN screen that must come first, if one must. */
export function gateFor(type: Payment) {
  if (walletOpen() || letThrough.includes(type)) return undefined
  return type === 'campaigns' ? 'passwordcampaigns' : 'wallet'
}

/** Called by the PIN screen alone, with the payment that it leads on to and those of that payment's inner screens. */
export function letPaymentThrough(...types: Payment[]) {
  letThrough = types
}

/** Called as a state opens. One that needs no open wallet ends the payment that was let through. */
export function leaveGate(opened: State | undefined) {
  if (!opened?.wallet) letThrough = []
}
