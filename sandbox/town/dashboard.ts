/*
 * Builds the sections of the home dashboard and the pages that open from it, out of short tables
 * of label, link type and link. itemsOf turns such entries into numbered items with a drawn image.
 * An item made by withPage has no link of its own: its id is a key of the pages table, and
 * tabItems answers with the entries found there. The tables are filled once when the module loads,
 * while dashboard makes new items at each call.
 */
import type { TabItem } from '../../src/services/categoriesservice.ts'
import type { DashboardItem, DashboardSection } from '../../src/services/records.ts'
import { categories, companies } from './companies.ts'
import { link, toPicture, toPlatformCoupons, toPowerBill, toRelief, toTill } from './links.ts'
import { glyph, picture, poster } from './pictures.ts'

/**
 * Company ids are looked up by name once, at load. If two companies shared a name, the later one
 * would win.
 */
const ids = new Map(companies().map(({ id, name }) => [name, id]))
/**
 * The name must match a company exactly. For an unknown name the result is undefined in spite of
 * the type, and the links below would carry that as text.
 */
const idOf = (name: string) => ids.get(name)!
const conch = idOf('Conch Corner')
const cake = idOf('Johnnycake House')
const power = idOf('Island Light & Power')
const market = idOf('Straw Market Online')
const parade = idOf('Rushin Parade Company')

/**
 * The label does double duty: it is shown as the name and is also the text from which the image is
 * drawn.
 */
type Entry = [label: string, linkType: DashboardItem['linkType'], linkValue: string]

/** Titles of the lists of companies by what they offer. */
const channelLists = {
  billpayments: 'All bills',
  donate: 'All causes',
  scanAndPay: 'Scan and Pay',
  prescanAndPay: 'Premium Scan and Pay',
  scanandpremium: 'All merchants',
  events: 'All events',
  mcommerce: 'All shops',
}

/** The pages behind items, by the item's id. */
const pages: Record<string, Entry[]> = {
  pay: [
    ['Island Light & Power', 'internal', toPowerBill],
    ['Conch Corner', 'internal', toTill(conch)],
    ['Johnnycake House', 'internal', link('prescanandpaypage-', { n: 'Scan and Pay', c: cake })],
    ['Flamingo Relief Fund', 'internal', toRelief],
    ['Straw Market Online', 'internal', link('mcommercedashboard-', { c: market })],
    ...Object.entries(channelLists).map(([type, label]): Entry => [
      label,
      'internal',
      link('AppPagechannels-', { type }),
    ]),
  ],
  media: [
    [
      'Conch Corner',
      'internal',
      link('imagechannel-', { c: conch, t: 'default', l: 'Pictures', ch: `${conch}images` }),
    ],
    [
      'About Conch Corner',
      'internal',
      link('textpublicchannel-', { c: conch, ch: `${conch}text`, n: 'About us', t: '' }),
    ],
    ['Stay the night', 'internal', toPicture],
    ['One video', 'internal', 'sevicechannelvimeo'],
    ['Island Light & Power', 'internal', link('custnotifications-', { c: power, p: 'false' })],
    ['Visit Nassau', 'external', 'https://example.com'],
    ['Where am I?', 'external', 'map'],
    ['Pay and Give', 'internal', link('TabItems-', { id: 'pay' })],
  ],
}

/**
 * Ids and positions count from 1 within one call, so prefix h with three entries gives h1, h2 and
 * h3. Prefixes must differ between sections to keep the ids apart.
 */
const itemsOf = (prefix: string, entries: Entry[], draw = picture): DashboardItem[] =>
  entries.map(([lableName, linkType, linkValue], place) => ({
    id: `${prefix}${place + 1}`,
    lableName,
    linkType,
    linkValue,
    havingSubItems: false,
    position: place + 1,
    sectionItemImg: { filePath: draw(lableName) },
  }))

/**
 * itemsOf would give pay1 at position 1, so the fields after the spread have to replace both. The
 * id must be a key of pages, or tabItems finds nothing. The position is one past the categories,
 * which take 1 up to their count, and all items made here share it.
 */
const withPage = (id: string, lableName: string): DashboardItem => ({
  ...itemsOf(id, [[lableName, 'none', '']])[0]!,
  id,
  havingSubItems: true,
  position: categories.length + 1,
})

/**
 * The order matters beyond the display: the third poster is the one that other countries get.
 */
const posters: Entry[] = [
  ['Weekend deals', 'internal', toPlatformCoupons],
  ['Rushin Parade', 'internal', link('commcustevents-', { c: parade, ch: `${parade}events`, n: 'Events', t: '' })],
  ['New in town', 'external', 'https://example.com'],
  ['Give a little', 'internal', toRelief],
  ['Tell us more', 'internal', link('IndividualAllsurvey-', { c: 'Global', s: 'all' })],
  ['Shop the market', 'internal', link('mcommercedashboard-', { c: market })],
  ['Island pictures', 'internal', link('TabItems-', { id: 'media' })],
]

/** The home dashboard of a country, for users and for visitors. Only The Bahamas has posters and pages of its own. */
export function dashboard(country: string, registered: boolean): DashboardSection[] {
  // The country code may come in either case, so bs counts as home too.
  const atHome = country.toUpperCase() === 'BS'
  // Away from home, slice(2, 3) leaves the single poster New in town, which itemsOf then numbers
  // s1 at position 1, since numbering happens after the cut. My Merchants is given position 99 to
  // stand behind the categories and pages, which holds while there are fewer than 98 categories.
  return [
    {
      sectionType: 'dashboardHeader',
      itemsData: itemsOf('h', [
        ['Around Me', 'internal', 'around'],
        ['Search', 'internal', 'advancedsearch'],
        ['Weather', 'internal', 'weatherreport'],
      ]),
    },
    {
      sectionType: 'dasboardSlider',
      itemsData: itemsOf('s', atHome ? posters : posters.slice(2, 3), poster),
    },
    {
      sectionType: 'dasboardContent',
      itemsData: [
        ...itemsOf(
          'c',
          categories.map(({ id, name }): Entry => [name, 'internal', link('commcustlist-', { id })]),
        ),
        ...(atHome ? [withPage('pay', 'Pay and Give'), withPage('media', 'Look and Listen')] : []),
        { ...itemsOf('r', [['My Merchants', 'internal', 'restrictedompanieslist']])[0]!, position: 99 },
      ],
    },
    {
      sectionType: 'dasboardFooter',
      itemsData: itemsOf(
        'f',
        [
          ['Home', 'internal', 'categories'],
          ['Wallet', 'internal', 'mainwallet'],
          ['More', 'none', ''],
          ['Coupons', 'internal', 'coupons'],
          registered ? ['Profile', 'internal', 'profile'] : ['Register', 'internal', 'termsconditions'],
        ],
        glyph,
      ),
    },
    {
      sectionType: 'dasboardCircularMenu',
      itemsData: itemsOf('m', [
        ['Favourites', 'internal', 'favouritecustomers'],
        ['Scan and Pay', 'internal', 'scanandpay'],
        ['Surveys', 'internal', 'mysurveys'],
        ['Lunch', 'internal', toTill(conch)],
        ['New in town', 'external', 'https://example.com'],
      ]),
    },
  ]
}

/**
 * An unknown id gives undefined and not an empty list, so callers can tell a missing page from one
 * without entries.
 */
export const tabItems = (id: string): TabItem[] | undefined =>
  pages[id]?.map(([commCustName, linkType, linkValue], place) => ({
    commCustName,
    linkType,
    linkValue,
    position: place + 1,
    subItemImg: { filePath: picture(commCustName) },
  }))
