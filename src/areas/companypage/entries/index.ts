/*
 * Maps each kind of menu entry to a function that says what a tap on it opens. runEntry picks the
 * function by its key and passes it the page and the row's values. Many of the functions only
 * build an Opening, and open then logs the event, asks a visitor to register, counts the tap and
 * navigates, in that order. Others, such as the chat, survey and premium point of sale entries,
 * first run requests or dialogs of their own and may end without an Opening.
 */
import { channelScreens } from '../../../links/channelscreens'
import { to } from '../../../links/roads'
import type { PublicChannel } from '../../../services/records'
import { intoShop } from '../../ecommerce/road'
import { registerPrompt } from '../../../shell/registerprompt'
import { signedIn } from '../../../shell/session'
import type { Entries } from '../menu'
import type { OpenCompany } from '../page'
import { chat, chattele, shareChannel } from './contact'
import { back, backFromPayment, open, type Opening } from './opening'
import { scanandpaypos, scanandpayposprem } from './pointofsale'
import { surveymodal, Surveychannel } from './surveys'

export { ChannelClickCount } from './opening'

/**
 * The type under which a tap is counted. Surveychannel in surveys.ts writes the same text itself,
 * so a change here must be made there too.
 */
const FUNCTIONAL = 'FunctionalChannel'
const PRIVATE = 'Private Channels'

/**
 * The screens differ in how they spell their parameters: this pair has Name, the coupon lists take
 * custName and the tickets CustName, so one cannot stand in for another.
 */
const named = ({ CustomerID, Customer }: OpenCompany) => ({ ID: CustomerID, Name: Customer.commCustName })

const isFavourites = ({ variant }: OpenCompany) => variant.name === 'favouritecustomersdetails'
/**
 * With 'Coupons' the prompt ends in "view Coupons", but on the favourites page in "view the page",
 * unless a third argument replaces those words.
 */
const register = (page: OpenCompany, what: string, favourites = 'the page') =>
  `Please register to view ${isFavourites(page) ? favourites : what}`

/**
 * The type is fixed when the table is built, and the inner function runs at the tap. There is no
 * counts here, so the tap is logged but not counted.
 */
const scanAndPay =
  (type: 'scanAndPay' | 'prescanAndPay') =>
  ({ Customer }: OpenCompany, channel: PublicChannel): Opening => ({
    ...channelScreens[type](Customer, channel),
    marks: [...backFromPayment, 'AdvertisementCustPageCommcustDetails'],
    asks: 'Please register to view Scan and Pay Channel',
    event: ' - Scan and Pay',
  })

/** Opens one of the lists of coupons, notifications and the like from this company. */
const sent = (page: OpenCompany, name: string, counted: string): Omit<Opening, 'state' | 'params'> => ({
  marks: back,
  asks: register(page, name),
  counts: [FUNCTIONAL, counted, counted],
  event: ` - ${name}`,
})
const couponList = ({ CustomerID, Customer, variant }: OpenCompany) => ({
  ID: CustomerID,
  custName: Customer.commCustName,
  AppBtFlag: variant.hideAppPageButton,
})

/**
 * Nothing returned means that the entry has finished by itself, for example after a dialog that
 * the user closed.
 */
type Outcome = Opening | void

/** What a tap on each kind of channel does, and what it opens in the end. */
const entries: { [K in keyof Entries]: (page: OpenCompany, ...values: Entries[K]) => Outcome | Promise<Outcome> } = {
  // payments
  scanandpay: scanAndPay('scanAndPay'),
  scanandpayprem: scanAndPay('prescanAndPay'),
  Donate: ({ Customer }, channel) => ({
    ...channelScreens.Donate(Customer, channel),
    marks: backFromPayment,
    counts: [FUNCTIONAL, channel.id, channel.name],
    event: ` - Donate- ${channel.name}`,
  }),
  // Unlike donations and events, a bill payment is logged without being counted.
  billpayment: ({ Customer }, channel) => ({
    ...channelScreens.BillPayment(Customer, channel),
    marks: backFromPayment,
    event: ` - BillPayment- ${channel.name}`,
  }),
  events: ({ Customer }, channel) => ({
    ...channelScreens.EventReg(Customer, channel),
    marks: backFromPayment,
    counts: [FUNCTIONAL, channel.id, channel.name],
    event: ` - Event Channel- ${channel.name}`,
  }),
  // Its mark travels inside preferences, which open spreads last, so these values win over the
  // company id that open sets itself. The origin key is added on one page only; elsewhere open
  // falls back to the page's own origin.
  ecommerce: ({ CustomerID, Customer, variant }) => ({
    ...channelScreens.ecommerce(Customer),
    preferences: intoShop(CustomerID, Customer.commCustName, {
      IndivudualAllCoupon: variant.marks.IndivudualAllCoupon,
    }),
    event: variant.name === 'restrictadvancecustomerdetails' ? ' - Ecommerce' : ' - mCommerce',
    ...(variant.name === 'advancecustomerdetails' && { origin: 'From Advance Search' }),
  }),

  // the company's staff
  scanandpaypos,
  scanandpayposprem,
  adminevents: (page, id, label) => ({
    ...to('admincommcustevents', { ...named(page), PrivaeChannelId: id }),
    counts: [PRIVATE, id, label],
    event: `${page.variant.name === 'customerdetails' ? ' ' : ''}-Ticket Reader Channel-${label}`,
  }),
  // This entry has no channel id, so its label fills that place in the count. A visitor's tap is
  // logged but not counted, since open asks for registration before it counts.
  companytrans: (page) => ({
    ...to('allcompanytransactions', named(page)),
    asks: register(page, 'Company Transactions', 'Comapny Transactions'),
    counts: [PRIVATE, 'Company Transactions', 'Company Transactions'],
    event: '-All Endusers Trancations wrto Company Channel',
  }),

  // the user's own entries at this company
  tickets: (page) => ({
    ...to(
      'myticketsdetails',
      { ID: page.CustomerID, CustName: page.Customer.commCustName, Type: 'Event Transactions' },
      { preferences: { IndivudualTicket: 'Ticketnotification' } },
    ),
    marks: back,
    counts: [FUNCTIONAL, 'Tickets', 'Tickets'],
    event: ' - Tickets',
  }),
  individualcusttrans: (page) => ({
    ...to('allcommcusttransactions', named(page)),
    asks: register(page, 'Transactions'),
    counts: [FUNCTIONAL, 'Transactions', 'Transactions'],
    event: '-My Transactions In AppPage',
  }),
  // The marks must stay below the spread of sent, whose shorter list would otherwise replace them.
  staticcoupons: (page) => ({
    ...sent(page, 'Coupons', 'Coupons'),
    ...to(isFavourites(page) ? 'custcoupons' : 'Individualcustcoupons', couponList(page)),
    marks: [...back, 'CouponsCustPageCommcustDetails'],
  }),
  // The event says "Advertisements" while the count says "Graphic Notification". The last spread
  // replaces the prompt from sent on one page.
  graphicnotifications: (page) => ({
    ...sent(page, 'Advertisements', 'Graphic Notification'),
    ...to(isFavourites(page) ? 'custgraphiccoupons' : 'Individualcustgraphiccoupons', couponList(page)),
    marks: [...back, 'AdvertisementCustPageCommcustDetails'],
    ...(page.variant.name === 'aroundnewcommcustdetails' && { asks: register(page, 'Graphic Notifications') }),
  }),
  // Visitors reach the second event text, with its two spaces, because open logs before it asks
  // them to register.
  pushnotifications: (page) => ({
    ...sent(page, 'Push Notifications', 'Push Notification'),
    ...to(isFavourites(page) ? 'custnotifications' : 'Individualcustnotifications', {
      ID: page.CustomerID,
      custName: page.Customer.commCustName,
      IsFromPA: false,
    }),
    event: signedIn() ? ' - Push Notifications' : ' -  Push Notifications',
  }),

  // the company's texts, pictures, videos and events
  Textchannel: (page, id, name, type) => ({
    ...to('textpublicchannel', { ID: id, Name: name }, { context: { CouumcstName: page.Customer.commCustName } }),
    counts: [type, id, name],
    event: ` - Information Channel-${name}`,
  }),
  // The label comes before the id here, the reverse of Textchannel and voterstuff; the order must
  // match the values in the menu row.
  imagechannelss: (page, label, id) => ({
    ...to('imagechannel', { ...named(page), Type: 'functional', LabelName: label, ChannelIdv: id }),
    marks: back,
    counts: [FUNCTIONAL, id, label],
    event: ` - Image Channel-${label}`,
  }),
  // Counted as 'functional', not under the constant that image channels use.
  servicechannelss: (page, label, id) => ({
    ...to('sevicechannel', { ...named(page), Type: 'functional', Labelname: label, ObjId: id }),
    marks: back,
    counts: ['functional', id, label],
    event: ` - sevicechannel-${label}`,
  }),
  voterstuff: (page, id, label) => ({
    ...to('voterListQuestions', {
      ID: page.CustomerID,
      privatechannelid: id,
      LableName: label,
      CommcustName: page.Customer.commCustName,
    }),
    marks: backFromPayment,
    counts: [PRIVATE, id, label],
    event: ` - Private Channel- ${label}`,
  }),

  // surveys
  surveymodal,
  Surveychannel,
  beforesurveyclicking: () =>
    registerPrompt('Please register and Favorite the Commercial Customer then you will get a survey'),

  // ways to reach the company and others
  chat,
  chattele,
  shareChannel,
}

/** Runs the entry that was tapped in the company's menu. */
export async function runEntry<K extends keyof Entries>(page: OpenCompany, operation: K, values: Entries[K]) {
  // The await takes plain results and promises alike; an error from an entry passes on to the
  // caller.
  const opening = await entries[operation](page, ...values)
  if (opening) await open(page, opening)
}
