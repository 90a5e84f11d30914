import type { Place } from '../../platform/directions'
import type { CommCust, ImageChannel, PrivateChannel, ServiceChannel } from '../../services/customer/company'
import type { PosChannel } from '../../services/customer/pointofsale'
import type { ListedSurvey, SurveyChannel } from '../../services/customer/surveys'
import { eventPage, flurryService } from '../../services/flurryservice'
import type { CompanyAddress } from '../../services/records'
import type { Variant } from './variants'

declare module '../../shell/context' {
  interface AppContext {
    /** Messages of the company on show that the user has not read; unset while unknown */
    countofchat: number | undefined
  }
}

/** What a company's page knows. It fills as the replies arrive, and the menu follows. */
export interface CompanyPageData {
  readonly variant: Variant
  /** First words of the page's usage events */
  readonly origin: string
  readonly CustomerID: string
  /** Where a way to the company starts; 0,0 while unknown */
  readonly start: () => Place
  Customer: CommCust | undefined

  ImageChannels: ImageChannel[]
  ServiceChannels: ServiceChannel[]
  /** The addresses, the nearest first */
  ComcustomerLatlongarray: CompanyAddress[]
  SurveyChannels: SurveyChannel[]
  newSurveyChannels: ListedSurvey[]

  // the user's rights here; empty without them
  /** Administers the company's transactions */
  StatusAdmin: boolean
  POSPrivateChannel: PosChannel | undefined
  PremPOSPrivateChannel: PosChannel | undefined
  /** Channels of a ticket reader, and of a voter */
  privatechannel: PrivateChannel[]
  PVMprivatechannel: PrivateChannel[]

  /** The count that was sent last for a tap on this page */
  taps: number
}

/** A company's page whose entries can be tapped: its record is there. */
export interface OpenCompany extends CompanyPageData {
  Customer: CommCust
  /** Keeps replies with a tap: `await page.here(call)` goes on only while the page is open and no later tap waits */
  here: <T>(reply: Promise<T>) => Promise<T>
  /** The page's busy indicator, for calls that a tap waits for */
  busy: { during<T>(call: Promise<T>): Promise<T> }
}

/** Counts what was tapped on a company's page. */
export const logTap = ({ origin, Customer }: OpenCompany, words: string) =>
  flurryService.logEvent(origin + words, eventPage(Customer.commCustName))
