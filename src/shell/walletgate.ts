import { preferences } from './preferences'
import type { State } from './states'

declare module './preferences' {
  interface Preferences {
    /** "1" once the wallet's PIN has been accepted in this run of the app */
    STATUS: string
  }
}

/** The payment that the PIN screen let through although the wallet is closed, as after a reset of the PIN. */
let letThrough: string | undefined

export const walletOpen = () => preferences.STATUS === '1'

/** True when the PIN screen must come first. */
export const gateFor = (type: string) => !walletOpen() && letThrough !== type

/** Called by the PIN screen alone, with the payment that it leads on to. */
export function letPaymentThrough(type: string) {
  letThrough = type
}

/** A payment is over once a state opens that belongs to no payment. */
export function leaveGate(opened: State | undefined) {
  if (!opened?.wallet) letThrough = undefined
}
