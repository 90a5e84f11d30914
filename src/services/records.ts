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
  /** What the user's Sand Dollar accounts hold */
  sandDollarsAmt?: number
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

/** A picture that leads somewhere. */
export interface Banner {
  id: Id
  filePath: string
  /** A country code or "Default" */
  country: string
  bannerLink: string
  linkedType: string
  type: string
}

/** A business category. */
export interface Category {
  id: Id
  categoryName: string
  categoryDesc: string
  type: string
  bannerLink: string
  bannerImagePath: string
  fileName?: string
  fileReName?: string
  fileType?: string
  fileSize?: string | number
  filePath?: string
}

/** A stored picture; its path continues `ImageBaseURL`. */
export interface Picture {
  filePath: string
}

export interface CompanyAddress {
  addrName?: string
  /** Latitude first in the company page's record, longitude first in lists */
  position: [number, number]
  /** The company's main address */
  baseLocation?: boolean
  /** Miles */
  distance?: number
  /** Present in the list of favourites */
  commCustName?: string
}

/** A company as lists show it; which fields are there depends on the list. */
export interface CommCustSummary {
  id: Id
  commCustName: string
  commCustImage?: Picture | null
  commCustIcon?: Picture | null
  commCustCircleIcon?: Picture | null
  /** Miles from the position that was sent; 0 when unknown */
  distance?: number
  avaialbleCoupons?: boolean
  /** Present for a signed-in user */
  endUserFav?: boolean
  commCustAddress?: CompanyAddress[]
  tags?: string[]
  /** The company offers chat */
  chatStatus?: boolean
  /** The channels of the type that was asked for */
  publicChannels?: PublicChannel[]
}

/** An amount to choose with one tap. */
export interface AmountChoice {
  /** "Other" lets the user type it */
  amount: number | string
  defaultAmt?: boolean
  /** Shown while "active" */
  status?: string
  position?: number
  bgColor?: string
  bgTxtColor?: string
}

/** One of a company's channels, with the settings of its type. */
export interface PublicChannel {
  id: Id
  name: string
  /** "scanAndPay", "prescanAndPay", "Donate", "BillPayment", "EventReg", "Social", "Text", "ecommerce", … */
  type: string
  /** Offered while "yes" */
  status: string
  channelType?: string
  /** A number written as text */
  channelPosition?: string | number
  channelImage?: Picture | null

  // links and texts
  link?: string
  linkValue?: string
  linkType?: string
  text?: string
  /** HTML */
  informationText?: string

  // charges; percentages and amounts in credits
  conveniencePercentage?: number
  convenienceFixedFee?: number
  servicetax?: number
  vat?: number

  // the least amount, in force while its status is "yes"
  minBillpaymnetAmount?: number | string
  minBillPayemntAmountStatus?: string
  minBillPaymentValidationMsg?: string
  minDonateAmount?: number | string
  minDonateAmountStatus?: string
  minDonateValidationMsg?: string

  // scan and pay
  cashBackRequired?: boolean
  cashBackCC?: number
  cashBackCFF?: number
  cashBackVat?: number
  cashBackAmts?: AmountChoice[]
  contributionModule?: boolean
  channelEmails?: unknown

  // bills and events
  /** Bills go to an outside biller */
  thirdPartyPayment?: boolean
  ticketCost?: number | string
}
