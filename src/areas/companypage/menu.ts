import type { Id } from '../../rules/ids'
import { milesText } from '../../rules/distances'
import { byText } from '../../rules/lists'
import type { ChannelMenuItem } from '../../services/customer/company'
import type { PosChannel } from '../../services/customer/pointofsale'
import type { Picture, PublicChannel } from '../../services/records'
import { signedIn } from '../../shell/session'
import type { CompanyPageData } from './page'

/** The actions of taps on channels, with their parameters. */
export interface Entries {
  ecommerce: []
  scanandpay: [channel: PublicChannel]
  scanandpayprem: [channel: PublicChannel]
  scanandpaypos: [id: Id, commCustId: Id]
  scanandpayposprem: [id: Id, commCustId: Id]
  Textchannel: [id: Id, name: string, type: string]
  staticcoupons: []
  pushnotifications: []
  graphicnotifications: []
  tickets: []
  individualcusttrans: []
  companytrans: []
  Donate: [channel: PublicChannel]
  billpayment: [channel: PublicChannel]
  shareChannel: [name: string, id: Id]
  events: [channel: PublicChannel]
  surveymodal: [id: Id]
  beforesurveyclicking: []
  imagechannelss: [channelLable: string, id: Id]
  servicechannelss: [lable: string, id: Id]
  adminevents: [id: Id, channelLabelName: string]
  voterstuff: [id: Id, channelLabelName: string]
  /** One survey of a channel. No row opens it: people pick a survey from those that `surveymodal` offers. */
  Surveychannel: [id: Id, publicID: Id, name: string]
  // the contact bar
  chat: []
  chattele: []
}

/** The actions that the page handles itself. */
export interface OwnEntries {
  toggleFavourite: []
  ShowMap: [latitude: number, longitude: number]
  externalLink: [link: string | undefined, name: string]
  Apppageglobalinks: [linkValue: string | undefined, linkType: string | undefined]
}

type All = Entries & OwnEntries
export type Tap = { [K in keyof All]: [operation: K, ...values: All[K]] }[keyof All]

/** A row of the list, and a tile of the grid. */
export interface MenuRow {
  label: string
  /** A picture of the server, or the name of an icon of the app */
  picture?: Picture | null
  icon?: string
  /** Shown at the end of the row, such as a distance */
  value?: string
  /** Runs on a tap; a heading opens its rows instead */
  tap?: Tap
  rows?: MenuRow[]
}

type Row = MenuRow & { id?: Id }
type Rows = (page: CompanyPageData) => Row[]

const row = (id: Id, name: string | null, picture: Picture | null | undefined, tap: Tap): Row => ({
  id,
  label: name ?? '',
  picture,
  tap,
})

const offered = ({ Customer }: CompanyPageData, types: string[]) =>
  (Customer?.publicChannels ?? []).filter(({ type, status }) => types.includes(type) && status === 'yes')

/** A row for each channel of a type that the company offers. */
const channels =
  (types: string[], tap: (channel: PublicChannel) => Tap): Rows =>
  (page) =>
    offered(page, types).map((channel) => row(channel.id, channel.name, channel.channelImage, tap(channel)))

/** One row that belongs to no channel. */
const single =
  (label: string, icon: string, tap: Tap, when: (page: CompanyPageData) => unknown = () => true): Rows =>
  (page) =>
    when(page) ? [{ label, icon, tap }] : []

const forUsers =
  (rows: Rows): Rows =>
  (page) =>
    signedIn() ? rows(page) : []

const paying: (keyof Entries)[] = ['ecommerce', 'scanandpay', 'scanandpayprem', 'Donate', 'billpayment', 'events']

/** Whether a row leads to a payment. It stands out, since most people come to pay. */
export const pays = ({ tap }: MenuRow) => paying.some((entry) => entry === tap?.[0])

/** The whole number of a position: entries that differ only in the decimals have the same place. */
const place = (position: string | number | undefined) => Math.trunc(Number(position)) || 0
const byName = byText<Row>(({ label }) => label)
const socialKinds = ['default', 'functional', 'Communicational']

const pointOfSale = (operation: 'scanandpaypos' | 'scanandpayposprem', channel: PosChannel | undefined) =>
  channel ? [row(channel.id, channel.lableName, channel.listViewImg, [operation, channel.id, channel.commCustId])] : []

/** Every kind of entry that a company can put into its menu, with its rows. */
const menuTypes: Record<string, Rows> = {
  ecommerce: channels(['ecommerce'], () => ['ecommerce']),
  scanAndPay: forUsers(channels(['scanAndPay'], (channel) => ['scanandpay', channel])),
  scanAndPayPOS: forUsers(({ POSPrivateChannel }) => pointOfSale('scanandpaypos', POSPrivateChannel)),
  prescanAndPay: forUsers(channels(['prescanAndPay'], (channel) => ['scanandpayprem', channel])),
  preScanAndPayPOS: forUsers(({ PremPOSPrivateChannel }) => pointOfSale('scanandpayposprem', PremPOSPrivateChannel)),
  donate: forUsers(channels(['Donate'], (channel) => ['Donate', channel])),
  billPayments: forUsers(channels(['BillPayment'], (channel) => ['billpayment', channel])),
  events: forUsers(channels(['EventReg'], (channel) => ['events', channel])),
  eventTickets: forUsers(single('Tickets', 'bookmark-o', ['tickets'], (page) => offered(page, ['EventReg']).length)),
  shareChannel: channels(['shareChannel'], ({ name, id }) => ['shareChannel', name, id]),
  informationChannel: channels(['Text', 'FunctionalText'], ({ id, name, type }) => ['Textchannel', id, name, type]),
  appPageGlobalLink: channels(['appPageGlobalLink'], (link) => ['Apppageglobalinks', link.linkValue, link.linkType]),
  Social: (page) =>
    offered(page, ['Social'])
      .filter(({ channelType, link }) => link && socialKinds.includes(channelType!))
      .sort((a, b) => place(a.channelPosition) - place(b.channelPosition))
      .map(({ id, name, channelImage, link }) => row(id, name, channelImage, ['externalLink', link, name])),

  couponsEnable: single('Coupons', 'coupon-o', ['staticcoupons']),
  pushNotificatonEnable: single('Push Notifications', 'bell', ['pushnotifications']),
  graphicNotificationEnable: single('Advertisements', 'photo-o', ['graphicnotifications']),
  favUnFavEnable: single('Favorite - To receive special offers', 'heart', ['toggleFavourite']),
  myTransacrionsEnable: single('Transactions', 'orders-o', ['individualcusttrans']),
  companyTransactionsEnable: forUsers(
    single('All Company Transactions', 'orders-o', ['companytrans'], ({ StatusAdmin }) => StatusAdmin),
  ),

  surveys: ({ newSurveyChannels, SurveyChannels }) =>
    (newSurveyChannels.length ? SurveyChannels : [])
      .map(({ id, name, channelImage }) =>
        row(id, name, channelImage, signedIn() ? ['surveymodal', id] : ['beforesurveyclicking']),
      )
      .sort(byName),
  imageChannelEnable: ({ ImageChannels }) =>
    ImageChannels.map(({ id, channelLable, galleryImage }) =>
      row(id, channelLable, galleryImage, ['imagechannelss', channelLable, id]),
    ).sort(byName),
  serviceChannelEnable: ({ ServiceChannels }) =>
    ServiceChannels.map(({ id, lable, serviceChannelgalleryImage }) =>
      row(id, lable, serviceChannelgalleryImage, ['servicechannelss', lable, id]),
    ).sort(byName),
  ticketReaderEnable: forUsers(({ privatechannel }) =>
    privatechannel.map(({ id, channelLabelName, channelImage }) =>
      row(id, channelLabelName, channelImage, ['adminevents', id, channelLabelName]),
    ),
  ),
  PrivateChannel: forUsers(({ PVMprivatechannel }) =>
    PVMprivatechannel.map(({ id, channelLabelName, channelImage }) =>
      row(id, channelLabelName, channelImage, ['voterstuff', id, channelLabelName]),
    ),
  ),

  mapsDirectionsEnable({ ComcustomerLatlongarray }) {
    const rows = ComcustomerLatlongarray.map(({ addrName, position, distance = 0 }): MenuRow => ({
      label: addrName ?? '',
      value: milesText(distance),
      tap: ['ShowMap', ...position],
    }))
    return rows.length ? [{ label: 'Maps & Directions', icon: 'location-o', rows }] : []
  },
}

/** The rows of one entry, each with a key that stays the same. Voters see their channels whatever the flag says. */
function rowsOf({ type, flag }: ChannelMenuItem, page: CompanyPageData): (MenuRow & { key: string })[] {
  if (!Object.hasOwn(menuTypes, type) || (flag !== 'true' && type !== 'PrivateChannel')) return []
  return menuTypes[type]!(page).map(({ id = '', ...rest }) => ({ ...rest, key: `${type}-${id}` }))
}

/** The menu of a company in its own order, for the list and the grid alike; none while the company is not active. */
export const menuOf = (page: CompanyPageData) =>
  page.Customer?.commCustStatus === 'Active'
    ? (page.Customer.menuOrder ?? [])
        .toSorted((a, b) => place(a.priority) - place(b.priority))
        .flatMap((item) => rowsOf(item, page))
    : []

/**
 * Keeps rows where they were first shown, so that nothing moves under the finger: a row that comes later stands behind
 * all others, whatever the company's order says.
 */
export function inOrderOfArrival() {
  const before = new Map<string, number>()
  return <R extends { key: string }>(rows: R[]) => {
    const known = before.size
    for (const { key } of rows) if (!before.has(key)) before.set(key, known)
    return rows.toSorted((a, b) => before.get(a.key)! - before.get(b.key)!)
  }
}
