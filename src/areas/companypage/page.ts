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

/** The data of a company's page. It fills as the replies arrive, and the menu follows. */
export interface CompanyPageData {
  readonly variant: Variant
  /** First words of the page's usage events */
  readonly origin: string
  readonly CustomerID: string
  /** The place where a route to the company starts; 0,0 while unknown */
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

/** A company's page whose record has loaded, so that its entries can be tapped. */
export interface OpenCompany extends CompanyPageData {
  Customer: CommCust
  /** Waits for a reply; what follows runs only if the page is still open and nothing else was tapped since */
  here: <T>(reply: Promise<T>) => Promise<T>
  /** The page's busy indicator, for calls that a tap waits for */
  busy: { during<T>(call: Promise<T>): Promise<T> }
}

/** Logs the usage event of a tap on a company's page. */
export const logTap = ({ origin, Customer }: OpenCompany, words: string) =>
  flurryService.logEvent(origin + words, eventPage(Customer.commCustName))
