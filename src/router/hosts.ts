import type { HandOver } from '../shell/states'
import type { LinkKind } from './parse'

/** Marks that the next screen and the way back read; undefined: this one is not written. */
export type Marks = NonNullable<HandOver['preferences']>

/** Anything that shows that a link is being followed. */
export interface Busy {
  during<T>(call: Promise<T>): Promise<T>
}

/** What the place that holds a link changes about following it. */
export interface LinkHost {
  /** Written with every link that opens a screen */
  marks?: Marks
  /** Written with links of one kind, besides or in place of what the kind writes */
  marksOf?: { [K in LinkKind]?: Marks }
  /** Kinds that lead nowhere from here */
  lacks?: LinkKind[]
  /** Whether somebody is signed in, for a screen that goes by the user whom it opened for */
  registered?: () => boolean
  /** Asks a visitor to register for scan and pay */
  registerToPay?: string
  /** Told to a user who follows a link to the registration */
  alreadyRegistered?: string
  /** The tapped entry of a menu loses its highlight when its link opens nothing */
  highlights?: true
  /** Shows while a link is being followed, in place of the app-wide indicator */
  busy?: Busy
  /** Milliseconds after which the indicator ends in any case */
  busyFor?: number
  /** Milliseconds before a survey opens */
  surveyDelay?: number
}

/** Footer and circular menu. */
export const menuLinks: LinkHost = {
  lacks: ['TabItems-'],
  registerToPay: 'Please register to Scan & Pay',
  highlights: true,
}

/** What the side menu opens leads back to no company, survey or campaign that was visited before. */
export const sideMenuLinks: LinkHost = {
  ...menuLinks,
  marks: { ClcikingthroughSide: 'entered', IndivudualCommcustId: '' },
}

/** The items of the home dashboard and of the pages behind them. */
export const dashboardLinks: LinkHost = {
  marksOf: { 'scanandpaypage-': { IndivudualAllCoupon: 'advancecommcust' } },
}
