/*
 * Turns a company of the town into the record that its page shows, and lists the headings of its
 * picture and video channels. `companyPage` puts together the menu, the ways to get in touch, the
 * public channels and the till's code, and the company's offers decide much of what appears. A
 * company for which `merchantsOf` gives nothing just lacks the code fields, because spreading
 * undefined adds none.
 */
import type {
  ChannelMenuItem,
  CommCust,
  CommunicationChannel,
  ImageChannel,
  ServiceChannel,
} from '../../src/services/customer/company.ts'
import { publicChannels } from './channels.ts'
import { phoneOf, type Company, type Offer } from './companies.ts'
import { merchantsOf, printedCode } from './merchants.ts'
import { codePicture, picture, scene, tile } from './pictures.ts'

/** The kinds of entries in a company's menu, in their usual order; some companies hide what they do not offer. */
const menu: [type: string, offer?: Offer][] = [
  ['favUnFavEnable'],
  ['donate'],
  ['scanAndPay'],
  ['prescanAndPay'],
  ['billPayments'],
  ['ecommerce'],
  ['events'],
  ['eventTickets'],
  ['informationChannel'],
  ['imageChannelEnable'],
  ['serviceChannelEnable'],
  ['appPageGlobalLink'],
  ['couponsEnable', 'coupons'],
  ['graphicNotificationEnable', 'advertisements'],
  ['pushNotificatonEnable', 'notifications'],
  ['surveys'],
  ['Social'],
  ['shareChannel'],
  ['groupChat'],
  ['mapsDirectionsEnable'],
  ['myTransacrionsEnable'],
  ['PrivateChannel'],
  ['scanAndPayPOS'],
  ['preScanAndPayPOS'],
  ['ticketReaderEnable'],
  ['companyTransactionsEnable'],
]
/**
 * Entries that aren't offered stay in the list with the flag "false", so priorities are the same
 * for every company. Harbour Chowder has no coupons, yet its `couponsEnable` keeps priority "13".
 * Flags and priorities are strings, and "false" as a string is truthy, so compare the text.
 */
const menuOrder = ({ offers }: Company): ChannelMenuItem[] =>
  menu.map(([type, offer], place) => ({
    type,
    flag: String(!offer || offers.includes(offer)),
    priority: String(place + 1),
  }))

const commuChannels = ({ name, line, email, offers, addresses }: Company): CommunicationChannel[] => [
  ...addresses.map(({ text }, place) => ({
    type: 'Phone' as const,
    status: 'yes',
    name: text.split(', ')[0]!,
    phoneNumber: phoneOf(line + place),
  })),
  { type: 'Email', status: 'yes', name: `Write to ${name}`, emailId: email },
  { type: 'sms', status: offers.includes('notifications') ? 'yes' : 'no', name: 'Text us', smsNumber: phoneOf(line) },
  { type: 'chat', status: offers.includes('chat') ? 'yes' : 'no', name: 'Chat' },
]

/** The code of the company's till: to be typed, and as a picture to be scanned. */
const codesOf = (company: Company) =>
  merchantsOf([company]).map(({ till, code }) => ({
    merchentCode: code,
    customerQRCode: codePicture(printedCode(company, till)),
  }))[0]

/** A company as its page shows it. */
export const companyPage = (company: Company): CommCust => ({
  id: company.id,
  commCustName: company.name,
  commCustStatus: company.status,
  endUserFav: false,
  channel_view_type: company.offers.includes('images') ? 'grid' : 'list',
  ...codesOf(company),
  commCustImage: { filePath: scene(company.name) },
  commCustCircleIcon: { filePath: picture(company.name) },
  app_page_backGround_Img: company.offers.includes('videos') ? { filePath: tile(company.name) } : null,
  commCustAddress: company.addresses.map(({ text, position }, place) => ({
    addrName: text,
    position,
    baseLocation: place === 0,
  })),
  publicChannels: publicChannels(company),
  commuChannels: commuChannels(company),
  menuOrder: menuOrder(company),
})

/**
 * The id must equal the `channelId` of the pictures and the one written into links, as `k24images`
 * is. Blue Lagoon Tours has this channel although its list of pictures is empty.
 */
export const imageChannels = ({ id, offers }: Company): ImageChannel[] =>
  offers.includes('images')
    ? [
        {
          id: `${id}images`,
          channelLable: 'Pictures',
          galleryImage: { filePath: picture('Pictures') },
          type: 'default',
        },
      ]
    : []

/**
 * Links name this id too, as `k24videos`, so the suffix must change in both places.
 */
export const serviceChannels = ({ id, offers }: Company): ServiceChannel[] =>
  offers.includes('videos')
    ? [
        {
          id: `${id}videos`,
          lable: 'Videos',
          serviceChannelgalleryImage: { filePath: picture('Videos') },
          channelType: 'Functional',
        },
      ]
    : []
