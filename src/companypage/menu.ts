/*
 * Turns a company's record, and the channels loaded beside it, into the rows of its menu. menuOf
 * sorts the company's menuOrder by priority and hands each item to rowsOf, which looks up its type
 * in menuTypes, checks flag and sign-in and lets that type build its rows. A row holds no function
 * but a tap, the name of an operation followed by its values, which the page carries out later.
 * Nothing here changes the page, so the menu can be computed anew whenever a reply fills another
 * part of it.
 */
import type { Id } from '../rules/ids'
import { milesText } from '../rules/distances'
import { shorten } from '../rules/texts'
import type { ChannelMenuItem } from '../services/customer/company'
import type { Picture, PublicChannel } from '../services/records'
import { signedIn } from '../shell/session'
import type { CompanyPageData } from './page'

/** What a tap on a channel runs, and what it passes. */
export interface Entries {
  /**
   * Each tuple is the argument list of its operation, and its order counts: scanandpay takes the
   * name first, scanandpaypos the id.
   */
  ecommerce: [storeOpened: boolean | undefined, storeClosedResponse: string | undefined]
  scanandpay: [name: string, id: Id]
  scanandpayprem: [name: string, id: Id]
  scanandpaypos: [id: Id, commCustId: Id]
  scanandpayposprem: [id: Id, commCustId: Id]
  Textchannel: [id: Id, name: string, informationText: string | undefined, type: string]
  staticcoupons: []
  pushnotifications: []
  graphicnotifications: []
  tickets: []
  individualcusttrans: []
  companytrans: []
  Donate: [name: string, id: Id]
  billpayment: [name: string, id: Id, channel: PublicChannel]
  shareChannel: [name: string, id: Id]
  events: [name: string, id: Id, ticketCost: PublicChannel['ticketCost']]
  surveymodal: [id: Id]
  beforesurveyclicking: [name: string, id: Id]
  imagechannelss: [channelLable: string, id: Id]
  servicechannelss: [lable: string, id: Id]
  adminevents: [id: Id, commCustId: Id, channelLabelName: string]
  voterstuff: [id: Id, channelLabelName: string]
  /** One survey of a channel */
  Surveychannel: [id: Id, publicID: Id, name: string]
  // the contact bar
  chat: []
  /**
   * No type in menuTypes builds this or chat, so menuOf does not yield them.
   */
  chattele: []
}

/** What the page does by itself. */
export interface OwnEntries {
  /**
   * runEntry does not accept these operations, so the page has to tell them from Entries before it
   * passes a tap on.
   */
  Click_favarote: []
  ShowMap: [latitude: number, longitude: number]
  externalLink: [link: string | undefined, name: string]
  Apppageglobalinks: [linkValue: string | undefined, linkType: string | undefined]
  groupchaneeldata: [groupId: Id, grouplabel: string, groupName: string]
}

type All = Entries & OwnEntries
/**
 * Indexing the mapped type by its own keys makes a union with one tuple per operation, such as
 * ['Donate', name, id], so the values are checked against the operation they belong to.
 */
export type Tap = { [K in keyof All]: [operation: K, ...values: All[K]] }[keyof All]

/** A row of the list, and a tile of the grid. */
export interface MenuRow {
  label: string
  /** A picture of the server, or the name of an icon of the app */
  picture?: Picture | null
  icon?: string
  /** Shown at the end of the row: a distance or a count */
  value?: string | number
  /** Runs on a tap; a heading opens its rows instead */
  tap?: Tap
  /**
   * Inner rows get no key, as rowsOf adds one to the outer rows only.
   */
  rows?: MenuRow[]
}

/**
 * The id serves only to build the key; rowsOf takes it off again, and headings and single rows
 * have none.
 */
type Row = MenuRow & { id?: Id }

interface MenuType {
  /** Only for a signed-in user */
  user?: true
  /** Stands in the menu whatever its flag says */
  unflagged?: true
  /**
   * Runs after rowsOf has checked flag and sign-in, so it need not repeat them. An empty array
   * leaves the entry out of the menu.
   */
  rows: (page: CompanyPageData) => Row[]
}

/** One row without a channel of its own. */
const single = (label: string, icon: string, tap: Tap, when: (page: CompanyPageData) => unknown = () => true) => ({
  // The condition may be any truthy value: Tickets passes a count, and 0 offered event channels
  // means no row.
  rows: (page: CompanyPageData): Row[] => (when(page) ? [{ label, icon, tap }] : []),
})

/**
 * Without a record or channels the result is empty. The filter makes a new array, so callers may
 * sort it without reordering the record.
 */
const offered = (page: CompanyPageData, ...types: string[]) =>
  (page.Customer?.publicChannels ?? []).filter(({ type, status }) => types.includes(type) && status === 'yes')

/** A row for each channel of a type that the company offers. */
const channels = (type: string, tap: (channel: PublicChannel) => Tap, ...more: string[]) => ({
  // Further channel types can share one menu entry: informationChannel lists both Text and
  // FunctionalText channels, in the order of the record.
  rows: (page: CompanyPageData): Row[] => offered(page, type, ...more).map((channel) => channelRow(channel, tap)),
})
const channelRow = (channel: PublicChannel, tap: (channel: PublicChannel) => Tap): Row => ({
  id: channel.id,
  label: channel.name,
  picture: channel.channelImage,
  tap: tap(channel),
})

/** The number before the point: places that differ only behind it are the same place. */
const place = (position: string | number | undefined) => Math.trunc(Number(position)) || 0
/**
 * Ignores case, so "apple" stands before "Banana".
 */
const byName = (a: Row, b: Row) => a.label.toLowerCase().localeCompare(b.label.toLowerCase())
const socialKinds = ['default', 'functional', 'Communicational']

/** Every kind of entry that a company can put into its menu. */
const menuTypes: Record<string, MenuType> = {
  ecommerce: channels('ecommerce', (shop) => ['ecommerce', shop.storeOpened, shop.storeClosedResponse]),
  scanAndPay: { user: true, ...channels('scanAndPay', ({ name, id }) => ['scanandpay', name, id]) },
  prescanAndPay: { user: true, ...channels('prescanAndPay', ({ name, id }) => ['scanandpayprem', name, id]) },
  scanAndPayPOS: {
    user: true,
    // loadRights sets this channel only when the reply names the user as a member, so nobody else
    // gets the row.
    rows: ({ POSPrivateChannel: pos }) =>
      pos ? [{ label: pos.lableName, picture: pos.listViewImg, tap: ['scanandpaypos', pos.id, pos.commCustId] }] : [],
  },
  preScanAndPayPOS: {
    user: true,
    rows: ({ PremPOSPrivateChannel: pos }) =>
      pos
        ? [{ label: pos.lableName, picture: pos.listViewImg, tap: ['scanandpayposprem', pos.id, pos.commCustId] }]
        : [],
  },
  groupChat: {
    // heading is declared below this table, which works because rows runs only after the module
    // has loaded. single and channels are called while the table is built and must stand above it.
    rows: ({ GropDataAll }) =>
      heading(
        'GroupChat',
        'chat-o',
        GropDataAll.map(({ groupId, grouplabel, groupName, count }) => ({
          label: shorten(grouplabel, 25),
          value: count,
          tap: ['groupchaneeldata', groupId, grouplabel, groupName],
        })),
      ),
  },
  Social: {
    // Positions "2.9" and "2.1" both count as 2 and keep the order of the record, as the sort is
    // stable; a missing position counts as 0.
    rows: (page) =>
      offered(page, 'Social')
        .filter(({ channelType }) => socialKinds.includes(channelType!))
        .sort((a, b) => place(a.channelPosition) - place(b.channelPosition))
        .map((channel) => channelRow(channel, ({ link, name }) => ['externalLink', link, name])),
  },
  mapsDirectionsEnable: {
    // takeCompany has already dropped addresses without a position and put the nearest first. The
    // spread position supplies latitude and longitude as the two values of the tap.
    rows: ({ ComcustomerLatlongarray }) =>
      heading(
        'Maps & Directions',
        'location-o',
        ComcustomerLatlongarray.map(({ addrName = '', position, distance = 0 }) => ({
          label: shorten(addrName, 25),
          value: milesText(distance),
          tap: ['ShowMap', ...position],
        })),
      ),
  },
  appPageGlobalLink: channels('appPageGlobalLink', ({ linkValue, linkType }) => [
    'Apppageglobalinks',
    linkValue,
    linkType,
  ]),
  informationChannel: channels(
    'Text',
    ({ id, name, informationText, type }) => ['Textchannel', id, name, informationText, type],
    'FunctionalText',
  ),
  couponsEnable: single('Coupons', 'coupon-o', ['staticcoupons']),
  pushNotificatonEnable: single('Push Notifications', 'bell', ['pushnotifications']),
  graphicNotificationEnable: single('Advertisements', 'photo-o', ['graphicnotifications']),
  eventTickets: {
    user: true,
    ...single('Tickets', 'bookmark-o', ['tickets'], (page) => offered(page, 'EventReg').length),
  },
  myTransacrionsEnable: single('Transactions', 'orders-o', ['individualcusttrans']),
  favUnFavEnable: single('Favorite - To receive special offers', 'heart', ['Click_favarote']),
  donate: { user: true, ...channels('Donate', ({ name, id }) => ['Donate', name, id]) },
  billPayments: {
    user: true,
    ...channels('BillPayment', (channel) => ['billpayment', channel.name, channel.id, channel]),
  },
  shareChannel: channels('shareChannel', ({ name, id }) => ['shareChannel', name, id]),
  events: { user: true, ...channels('EventReg', ({ name, id, ticketCost }) => ['events', name, id, ticketCost]) },
  surveys: {
    // newSurveyChannels only decides whether there are rows, while SurveyChannels supplies them.
    // Separate replies fill the two, so nothing shows until both have brought something. A
    // visitor's tap runs a different operation, which takes the name before the id.
    rows: ({ newSurveyChannels, SurveyChannels }) =>
      newSurveyChannels.length
        ? SurveyChannels.map(({ id, name, channelImage }): Row => ({
            id,
            label: name,
            picture: channelImage,
            tap: signedIn() ? ['surveymodal', id] : ['beforesurveyclicking', name, id],
          })).sort(byName)
        : [],
  },
  imageChannelEnable: {
    // The sort works on the array that map has just made, so the page's own list keeps its order.
    rows: ({ ImageChannels }) =>
      ImageChannels.map(({ id, channelLable, galleryImage }): Row => ({
        id,
        label: channelLable,
        picture: galleryImage,
        tap: ['imagechannelss', channelLable, id],
      })).sort(byName),
  },
  serviceChannelEnable: {
    // The Row return type is needed because sort follows: without it the tap would be inferred as
    // a plain array instead of a tuple.
    rows: ({ ServiceChannels }) =>
      ServiceChannels.map(({ id, lable, serviceChannelgalleryImage }): Row => ({
        id,
        label: lable,
        picture: serviceChannelgalleryImage,
        tap: ['servicechannelss', lable, id],
      })).sort(byName),
  },
  companyTransactionsEnable: {
    user: true,
    ...single('All Company Transactions', 'orders-o', ['companytrans'], ({ StatusAdmin }) => StatusAdmin),
  },
  ticketReaderEnable: {
    user: true,
    // loadRights asks for the user's reader status first; if that request fails, privatechannel
    // stays empty and no row appears.
    rows: ({ privatechannel }) =>
      privatechannel.map(({ id, commCustId, channelLabelName, channelImage }) => ({
        id,
        label: channelLabelName,
        picture: channelImage,
        tap: ['adminevents', id, commCustId, channelLabelName],
      })),
  },
  PrivateChannel: {
    user: true,
    unflagged: true,
    // Being unflagged waives the flag only: the type must still occur in menuOrder and the user
    // must be signed in. memberChannels has already narrowed the list to channels the user belongs
    // to.
    rows: ({ PVMprivatechannel }) =>
      PVMprivatechannel.map(({ id, channelLabelName, channelImage }) => ({
        id,
        label: channelLabelName,
        picture: channelImage,
        tap: ['voterstuff', id, channelLabelName],
      })),
  },
}

/** A row that opens others, if there are any. */
const heading = (label: string, icon: string, rows: Row[]): Row[] => (rows.length ? [{ label, icon, rows }] : [])

/**
 * The flag is the text 'true', not a boolean. A donate item with that flag and two offered
 * channels with ids 7 and 9 gives the keys "donate-7" and "donate-9"; a row without an id ends in
 * the bare dash, as in "couponsEnable-".
 */
const rowsOf = ({ type, flag }: ChannelMenuItem, page: CompanyPageData): (MenuRow & { key: string })[] => {
  // The type comes from the company's record, and hasOwn keeps names that every object inherits,
  // such as "toString", from passing as menu types. An unknown type gives no rows.
  const kind = Object.hasOwn(menuTypes, type) ? menuTypes[type]! : undefined
  if (!kind || (flag !== 'true' && !kind.unflagged) || (kind.user && !signedIn())) return []
  return kind.rows(page).map(({ id = '', ...row }) => ({ ...row, key: `${type}-${id}` }))
}

/** The menu of a company in its own order, for the list and the grid alike; none while the company is not active. */
export const menuOf = (page: CompanyPageData) =>
  page.Customer?.commCustStatus === 'Active'
    ? (page.Customer.menuOrder ?? [])
        .toSorted((a, b) => place(a.priority) - place(b.priority))
        .flatMap((item) => rowsOf(item, page))
    : []
