import type { Id } from '../../rules/ids'
import { having } from '../../rules/lists'
import { fill, get, getList, main, post, unread } from '../http'
import type { CompanyAddress, Envelope, Picture, PublicChannel } from '../records'
import { routes } from '../routes'

/** A way to contact a company; the field that belongs to its type is filled. */
export interface CommunicationChannel {
  type: 'Phone' | 'Email' | 'sms' | 'chat'
  /** Offered while "yes" */
  status: string
  name: string
  phoneNumber?: string
  emailId?: string
  smsNumber?: string
}

/** Whether a kind of channel stands in a company's menu, and at which position. */
export interface ChannelMenuItem {
  type: string
  /** Shown while the text "true" */
  flag: string | boolean
  /** A number written as text */
  priority: string | number
}

/** A company as its page shows it. */
export interface CommCust {
  id: Id
  commCustName: string
  /** The page has a menu while "Active" */
  commCustStatus: string
  /** Present for a signed-in user */
  endUserFav?: boolean
  /** "grid", or a list */
  channel_view_type?: string
  /** The path of the code that customers scan to pay */
  customerQRCode?: string
  merchentCode?: string
  sandDollarIdentifier?: string
  commCustImage?: Picture | null
  commCustCircleIcon?: Picture | null
  app_page_backGround_Img?: Picture | null
  commCustAddress?: CompanyAddress[]
  publicChannels?: PublicChannel[]
  commuChannels?: CommunicationChannel[]
  menuOrder?: ChannelMenuItem[]
}

export interface ImageChannel {
  id: Id
  channelLable: string
  galleryImage: Picture
  /** "default" is a communication channel */
  type: string
}

export interface ImageChannelItem {
  id: Id
  channelId: Id
  commCustId: Id
  commCustName: string
  channelImage: Picture
  position: string | number
  /** What a tap opens */
  imageLink?: string | null
  linktype?: string
  /** The company page that the picture leads to */
  appPageLinkType?: string
  paCommCustId?: Id
  paCommCustName?: string
}

export interface ServiceChannel {
  id: Id
  lable: string
  serviceChannelgalleryImage: Picture
  channelType: 'Functional' | 'Communication'
}

export interface ServiceChannelItem {
  type: 'youtube' | 'vimeo'
  /** The video's page at its host */
  url: string
}

/** A channel for chosen people: ticket readers or voters. */
export interface PrivateChannel {
  id: Id
  commCustId: Id
  channelLabelName: string
  channelImage: Picture
  gridViewImage?: Picture
}

/** Whether a company's shop is open, and its charges. */
export interface ShopStatus {
  storeOpened: boolean
  /** HTML, shown while the shop is closed */
  storeClosedResponse: string
  convenienceFixedFee: number
  conveniencePercentage: number
}

/** Earlier taps, counted by where the company was found. */
export interface ClickCount {
  categoryId: Id
  count: number
}

/** A tap with those before it. */
interface CountedTaps extends ClickCount {
  endUserId: Id
  commCustId: Id
  categoryName: string
  /** Epoch milliseconds */
  clickedTime: number
}

/** One company's page: its record, its channels, and what the user may do there. */
export const company = {
  getCustomerWithFavsadvanceNew: (commCustId: Id, endUserId: Id) =>
    get<CommCust>(fill(routes.getCustomerWithFavsadvanceNew, { commCustId, endUserId })),
  /** The same record, for a visitor. */
  getAllCustomersNewindividual: (commCustId: Id) =>
    get<CommCust>(fill(routes.getAllCustomersNewindividual, { commCustId })),
  getcommcustfavstatus: (commCustId: Id, endUserId: Id) =>
    get<boolean>(fill(routes.getcommcustfavstatus, { commCustId, endUserId })),
  getmcommstorestatus: (commCustId: Id, type: 'ecommerce') =>
    get<ShopStatus>(fill(routes.getmcommstorestatus, { commCustId, type })),

  // channels
  getAllCustomerPublicChannelData: (commCustId: Id) =>
    getList<PublicChannel>(fill(routes.getAllCustomerPublicChannelData, { commCustId })),
  GETPublichChanneldata: (publicChannelId: Id) =>
    get<PublicChannel>(fill(routes.GETPublichChanneldata, { publicChannelId })),
  getAllCustomerImageChannelData: (commCustId: Id) =>
    getList<ImageChannel>(fill(routes.getAllCustomerImageChannelData, { commCustId })),
  getAllCustomerIndividualImageChannelData: (channelId: Id, commCustId: Id) =>
    getList<ImageChannelItem>(fill(routes.getAllCustomerIndividualImageChannelData, { commCustId, channelId })).then(
      having('channelImage'),
    ),
  getAllCustomerserviceChannelData: (commCustId: Id) =>
    getList<ServiceChannel>(fill(routes.getAllCustomerserviceChannelData, { commCustId })),
  getAllCustomerserviceChannelDataWithchannel: (channelId: Id, commCustId: Id) =>
    getList<ServiceChannelItem>(fill(routes.getAllCustomerserviceChannelDataWithchannel, { commCustId, channelId })),

  // the user's rights; a failure means none
  getStatusofadmin: (phnNumWithOutCode: string, commCustId: Id) =>
    get<{ success: boolean }>(main`mobileappext/commCustEvents/mobileNum/${phnNumWithOutCode}/${commCustId}`),
  getAdminstatus: (commCustId: Id, endUserId: Id) =>
    get<void>(main`mobileappext/commcusts/${commCustId}/eventTicketTraderMember/endUserId/${endUserId}`, unread),
  getAdminstatusPrivatechannel: (commCustId: Id) =>
    getList<PrivateChannel>(main`mobileApp/commcusts/${commCustId}/eventTicketTraderChannel`),
  getPVMAdminstatus: (commCustId: Id, endUserId: Id) =>
    get<Envelope<{ channelId: Id }>>(main`mobileApp/${commCustId}/privateChannelMember/endUserId/${endUserId}`),
  getPVMAdminstatusPrivatechannel: (commCustId: Id) =>
    getList<PrivateChannel>(main`mobileApp/${commCustId}/privateChannel`),

  // counted taps: the earlier counts, and the next one
  getAllCount: (endUserId: Id, categoryId: Id, commCustId: Id) =>
    getList<ClickCount>(fill(routes.getAllCount, { endUserId, categoryId, commCustId })),
  getcountofapppage: (taps: CountedTaps) => post<void>(main`mobileappext/analytics/clicks`, taps, unread),
  getAllChannelsCount: (endUserId: Id, categoryId: Id, commCustId: Id) =>
    getList<ClickCount & { publicChannelId: Id }>(
      fill(routes.getAllChannelsCount, { endUserId, categoryId, commCustId }),
    ),
  getcountofchannels: (taps: CountedTaps & { publicChannelId: Id; type: string; subType: string }) =>
    post<void>(main`mobileappext/analytics/functionalComm`, taps, unread),
}
