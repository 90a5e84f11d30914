import type { Id } from '../rules/ids'

/** Most lists and records of the main server. */
export interface Envelope<T> {
  data: T[]
  message?: string
}

/** The token that travels with every request. */
export interface AuthToken {
  token: string
  /** Epoch seconds */
  expiryDtTime: number
}

/** A person as the server knows them. Fields that no screen names are kept with the rest. */
export interface EndUser {
  /** Absent until a registration code was accepted */
  id?: Id
  endUserName?: string
  mobileNum?: string
  countryCode?: string
  /** The mobile number without its country's dialling code */
  phnNumWithOutCode?: string
  endUserEmailAddr?: string
  gender?: string
  /** English name of the month of birth */
  selectedMonth?: string
  year?: number
  /** Radius of interest, such as "100.00 Miles" */
  radius?: string
  address?: string
  state?: string
  city?: string
  postalcode?: string
  /** Home position: latitude, longitude */
  position?: [number, number]
  uuid?: string
  platform?: string
  mostPopularCategoriesFlag?: boolean
  platformNotificationsFlag?: boolean
  endUser_channel_view_type?: string
  endUserCampaignOptFlag?: boolean
  endUserSurveyOptFlag?: boolean
  endUserSoundnotifyOptFlag?: boolean
  myHomeScreenFlag?: boolean
  walletPwdReq?: boolean
  kycStatus?: string
  supplementalStatus?: string
  endUserstatus?: string
  otpNum?: string
  otpRequired?: boolean
  authToken?: AuthToken
}

/** The server's record of a device before registration; its id stands where a user id would. */
export interface UnregisteredDevice {
  id: Id
  mostPopularCategoriesFlag?: boolean
  platformNotificationsFlag?: boolean
  endUser_channel_view_type?: string
}

/** A text that the server owns; it may hold markup and placeholders. */
export interface ServerText {
  alertMsg: string
}

export interface DashboardItem {
  id: Id
  lableName: string
  linkType: 'external' | 'internal' | 'none'
  linkValue: string
  havingSubItems: boolean
  /** A number written as text until it has been read for ordering */
  position: string | number
  sectionItemImg?: { filePath: string }
  /** Highlighted in the footer or the side menu */
  Clickedtab?: boolean
}

export interface DashboardSection {
  sectionType: 'dashboardHeader' | 'dasboardSlider' | 'dasboardContent' | 'dasboardFooter' | 'dasboardCircularMenu'
  itemsData: DashboardItem[]
}

/** An entry of the side menu. */
export interface MenuItem {
  id: Id
  lableName: string
  /** The link that the entry opens */
  redirectionLink: string
  position: string | number
  Clickedtab?: boolean
}
