/*
 * Derives a company's channels, pictures and videos from its list of offers. `publicChannels`
 * walks a table of kinds, keeps the rows whose offer the company has, adds payment terms, charges
 * or shop status where they apply, and appends the links of that company's menu. Pictures and
 * videos come from two further functions, which give an empty list when the offer is absent. Ids
 * are built from the company's id, and the links written out here rely on that pattern.
 */
import type { ImageChannelItem, ServiceChannelItem } from '../../src/services/customer/company.ts'
import type { PublicChannel } from '../../src/services/records.ts'
import type { Company, Offer } from './companies.ts'
import { termsOf } from './merchants.ts'
import { chargesOf } from './payables.ts'
import { link, toPowerBill, toRelief, toTill } from './links.ts'
import { picture, poster } from './pictures.ts'
import { shopStatus } from './shops.ts'

/**
 * The order of the rows is the order of the channels. A channel's id is the company's id followed
 * by the offer, such as `k35donations` or `k43events`; the links below spell such ids out, so
 * renaming an offer means changing them too. The name "Scan and Pay", not the type, decides
 * whether `termsOf` is added, which is why both scan rows carry it. `more` is spread last and wins
 * over the fields set before it.
 */
const kinds: [offer: Offer, type: string, name: string, more?: Partial<PublicChannel>][] = [
  ['text', 'Text', 'About us'],
  ['donations', 'Donate', 'Donations'],
  ['bills', 'BillPayment', 'Pay a bill'],
  ['billsElsewhere', 'BillPayment', 'Pay a bill', { thirdPartyPayment: true }],
  ['scanAndPay', 'scanAndPay', 'Scan and Pay'],
  ['premiumScanAndPay', 'prescanAndPay', 'Scan and Pay'],
  ['events', 'EventReg', 'Events', { ticketCost: 15 }],
  ['shop', 'ecommerce', 'Shop'],
  ['coupons', 'shareChannel', 'Tell a friend'],
  ['chat', 'Social', 'Follow us', { channelType: 'default', channelPosition: '1', link: 'https://example.com' }],
  [
    'restrictedCredits',
    'appPageGlobalLink',
    'About credits',
    { linkType: 'external', linkValue: 'https://example.com' },
  ],
]

/** Links in companies' menus to what others offer. */
const pageLinks: Record<string, [name: string, value: string][]> = {
  'Conch Corner': [
    ['Stay the night', link('imagechannel-', { c: 'k24', t: 'default', l: 'Pictures', i: 'k24images' })],
  ],
  'Flamingo Relief Fund': [['Community Kitchen', toTill('k38')]],
  // a page that every list of companies leads to
  'Mangrove Market': [
    ['Switcha & Co', toTill('k4')],
    ['Johnnycake House', link('prescanandpaypage-', { n: 'Scan and Pay', c: 'k3' })],
    ['Island Light & Power', toPowerBill],
    ['Reef Keepers', link('Donate-', { c: 'k35', ch: 'k35donations', n: 'Donations' })],
    ['Rushin Parade', link('commcustevents-', { c: 'k43', ch: 'k43events', n: 'Events', t: '' })],
    ['Getting around Nassau', link('IndividualAllsurvey-', { c: 'Global', s: '15' })],
    ['Scan any code', 'scanandpay'],
  ],
}

/**
 * Links are looked up by the company's name, so a renamed company loses them without an error, and
 * one without an entry gets an empty list. Ids count from 1: the seven links of Mangrove Market,
 * `k33`, are `k33link1` to `k33link7`.
 */
const linksOf = ({ id, name }: Company): PublicChannel[] =>
  (pageLinks[name] ?? []).map(([label, linkValue], place) => ({
    id: `${id}link${place + 1}`,
    name: label,
    type: 'appPageGlobalLink',
    status: 'yes',
    channelImage: { filePath: picture(label) },
    linkType: 'internal',
    linkValue,
  }))

/** A company's channels. Their ids hold no dash, so that links can carry them. */
export const publicChannels = (company: Company): PublicChannel[] => [
  ...kinds
    .filter(([offer]) => company.offers.includes(offer))
    .map(([offer, type, name, more]) => ({
      id: company.id + offer,
      name,
      type,
      status: 'yes',
      channelImage: { filePath: picture(name) },
      text: `<h2>${company.name}</h2><p>We have served Nassau since <b>1973</b>. Come and see us at ${company.addresses[0]!.text}.</p><ul><li>Monday to Friday from 9 to 5</li><li>Saturday until noon</li></ul>`,
      informationText: `<p>Welcome to <b>${company.name}</b>.</p>`,
      ...(name === 'Scan and Pay' && termsOf(company)),
      ...chargesOf(company, type),
      ...(type === 'ecommerce' && shopStatus(company.id)),
      ...more,
    })),
  ...linksOf(company),
]

/**
 * The two middle places accept undefined so that a picture without a link can still name its
 * button in the last one. `otherapppage` also brings the id and name of the company whose page
 * opens. The five pictures get positions "7" to "11" and are then reversed, so a reader must sort
 * them as numbers; sorted as text, "10" and "11" would come before "7".
 */
type Shown = [title: string, linktype: string | undefined, imageLink: string | undefined, appPage?: string]

/** Pictures with every kind of link, and with a button to their company's page, to another one's, or without one. */
const shown: Shown[] = [
  ['Welcome', undefined, undefined, 'apppage'],
  ['Stay the night', 'internal', link('sevicechannel-', { c: 'k24', i: 'k24videos', l: 'Videos' }), 'otherapppage'],
  ['This week', 'external', 'https://example.com'],
  ['Find us', 'external', 'map', 'apppage'],
  ['Give a little', 'internal', toRelief],
]

/** The pictures of a company's channel, in no order; one company has none yet. */
export const channelPictures = (company: Company): ImageChannelItem[] =>
  company.offers.includes('images') && company.name !== 'Blue Lagoon Tours'
    ? shown
        .map(([title, linktype, imageLink, appPageLinkType], place) => ({
          id: `${company.id}image${place + 1}`,
          channelId: `${company.id}images`,
          commCustId: company.id,
          commCustName: company.name,
          channelImage: { filePath: poster(title) },
          // 10 comes after 9, as a number
          position: String(place + 7),
          linktype,
          imageLink,
          appPageLinkType,
          ...(appPageLinkType === 'otherapppage' && { paCommCustId: 'k24', paCommCustName: 'Casuarina Inn' }),
        }))
        .reverse()
    : []

/** The videos of a company's channel. */
export const channelVideos = ({ offers }: Company): ServiceChannelItem[] =>
  offers.includes('videos')
    ? [
        { type: 'vimeo', url: 'https://vimeo.com/channels/nassau/76979871' },
        { type: 'youtube', url: 'https://youtu.be/aqz-KE-bpKQ?t=4' },
        { type: 'youtube', url: 'https://www.youtube.com/watch?list=1&v=M7lc1UVf-VE' },
      ]
    : []
