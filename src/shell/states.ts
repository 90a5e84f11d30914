import type { AppContext } from './context'
import type { Preferences } from './preferences'

type Params = object

/** What the PIN screen can lead on to: payments, and the wallet itself. */
export type Payment =
  | 'Donate'
  | 'BillPayment'
  | 'EventPage'
  | 'ScanandPay'
  | 'ScanandPayglobal'
  | 'CreditsTransfer'
  | 'campaigns'
  | 'mainwallet'

/** What it takes to open a state, for buttons, links, push messages and history steps alike. */
export interface StateOptions {
  /** Shown in the title bar until the screen names itself */
  title?: string
  /** Needs a signed-in user; a text replaces the usual words that ask a visitor to register */
  user?: true | string
  /** Needs an open wallet, as payments do and their inner screens: the `type` under which the PIN screen leads here */
  wallet?: Payment
  /** Needs an employee of the company `commcustid` who is signed in on this phone */
  employee?: true
  /** An address of its own in place of the state's name */
  path?: string
  /** Has no footer bar, because a payment form has its own bar there */
  bare?: true
}

export interface State<P extends Params = Params> extends StateOptions {
  /** Absent while the screen does not exist yet */
  screen?: () => Promise<unknown>
  /** Only its type is used */
  params?: P
}

/** A state with its screen and the parameters that it takes. */
export const state = <P extends Params = {}>(screen: () => Promise<unknown>, options: StateOptions = {}): State<P> => ({
  screen,
  ...options,
})

/** Every state of the app by name; filled in by the areas. */
export interface StateTable {}

export type StateName = keyof StateTable & string
type ParamsOf<K extends StateName> = StateTable[K] extends State<infer P> ? P : never

/** Parameters as a screen finds them: they may always be missing or empty. */
export type Received<K extends StateName> = Partial<ParamsOf<K>>

/** Texts may also be given as numbers or flags, which become their text on the way, or as nothing. */
type Given<P> = {
  [N in keyof P]: P[N] extends string | undefined ? P[N] | string | number | boolean | null | undefined : P[N]
}
export type Sent<K extends StateName> = Given<ParamsOf<K>>

/**
 * Values for the next screen, written once the change of screen is certain, and again by a step back to that screen.
 * Values that hold beyond the screen are therefore written before `go`, and a mark is handed over with what it names.
 */
export interface HandOver {
  preferences?: { [K in keyof Preferences]?: string | number | boolean | null }
  context?: Partial<AppContext>
}

export interface GoOptions extends HandOver {
  /**
   * Takes the place of the current screen in the history. With the names of states it also takes the places right behind
   * that one, as long as they belong to these. For what follows a road of several screens that must not open again, such
   * as a checkout once the order is placed: back then leads to the screen before that road.
   */
  replace?: boolean | StateName[]
  /** A link on the current screen opens the next one. No way back may skip the current screen then. */
  linked?: boolean
}
