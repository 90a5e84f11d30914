import type { Place } from '../platform/directions'
import { companyMarks, type CompanyVariant } from '../shell/companypages'
import type { HandOver, StateName } from '../shell/states'
import type { LinkKind } from './parse'

/** Marks that the next screen and the way back read */
export type Marks = NonNullable<HandOver['preferences']>

/** Anything that shows that a link is being followed. */
export interface Busy {
  during<T>(call: Promise<T>): Promise<T>
}

/** What was tapped: an item of the dashboard, or a tile behind one. */
export interface TappedItem {
  lableName?: string
  commCustName?: string
  /** Highlighted in its menu */
  Clickedtab?: boolean
}

/** What the place that holds a link changes about following it. */
export interface LinkHost {
  /** Written with every link that opens a screen */
  marks?: Marks
  /**
   * The variant of the company page to which back leads from here, for links after which back leads to a company at all.
   * `kinds.ts` says which these are, and names a variant for them that this one replaces.
   */
  IndivudualAllCoupon?: string
  /** Written with links of one kind, besides or in place of what the kind writes */
  marksOf?: { [K in LinkKind]?: Marks }
  /** Kinds that work from a few places only, among them this one */
  has?: LinkKind[]
  /** Links of any other kind, and those to other screens, lead nowhere from here */
  hasNoOthers?: true
  /** Kinds that lead nowhere from here */
  lacks?: LinkKind[]
  /** Only the types "internal" and "external" do something; elsewhere every type but "external" is internal */
  typed?: true
  /** The event under which links that lead out are counted */
  event?: string
  /** The place that maps show, instead of the device's current position */
  position?: Place
  /** A link that leads out also asks where the device is now, for later screens */
  locates?: true
  /** Asks a visitor to register for scan and pay */
  registerToPay?: string
  /** Told to a user who follows a link to the registration */
  alreadyRegistered?: string
  /** Shows while a link is being followed, in place of the app-wide indicator */
  busy?: Busy
  /** Milliseconds after which the indicator ends in any case */
  busyFor?: number
  item?: TappedItem
  /** True for the menus around the screen. They work alike everywhere, whatever `hosts` says about the screen on show. */
  isMenu?: true
}

const forKinds = (kinds: LinkKind[], marks: Marks) => Object.fromEntries(kinds.map((kind) => [kind, marks]))

const registerToPay = 'Please register to Scan & Pay'
const likeCompanyPage = { 'scanandpaypage-': { IndivudualAllCoupon: 'commcust' } }

/** Footer and circular menu. Their tapped entry loses its highlight when it opens no screen. */
export const menuLinks: LinkHost = { isMenu: true, typed: true, registerToPay, marksOf: likeCompanyPage }

/** Side menu. From what it opens, back leads to no company, survey or campaign that was visited before. */
export const sideMenuLinks: LinkHost = { ...menuLinks, marks: { ClcikingthroughSide: 'entered' } }

const donations: LinkKind[] = ['Donate-', 'commcustevents-']
const payments: LinkKind[] = [...donations, 'scanandpaypage-', 'prescanandpaypage-', 'BillPayment-']

/** Links on a company's page lead back to that page. So do the results of payments, for the kinds in `paid`. */
function companyPage(page: CompanyVariant, paid: LinkKind[], more?: LinkHost): LinkHost {
  const { Globallinks, IndivudualAllCoupon, Pagefrom } = companyMarks[page]
  return {
    marks: { EnteringtoAppPageLinks: 'Clicked', Globallinks },
    IndivudualAllCoupon,
    marksOf: forKinds(paid, { Pagefrom }),
    ...more,
  }
}
const searched = companyPage('advancecustomerdetails', donations)

/** Links of notifications lead back to the list of these. */
const notifications: LinkHost = {
  marks: { FullNotificationsPage: 'entered', ImageChannelFullPage: 'exit' },
  marksOf: likeCompanyPage,
  typed: true,
  registerToPay,
}

/** Links in the full view of a coupon or an advertisement lead back to the list from which that was opened. */
const fullView = (mark: 'FullCouponPage' | 'FullGraphiPage', busyFor: number): LinkHost => ({
  marks: { [mark]: 'entered', ImageChannelFullPage: 'exit' },
  marksOf: { 'imagefull-': { ImageChannelFullPage: 'entered' } },
  busyFor,
})
const coupon: LinkHost = { ...fullView('FullCouponPage', 2000), locates: true }

const lists: LinkKind[] = ['custgraphiccoupons-', 'custcoupons-', 'custnotifications-']
/** Links of a coupon that was won in a survey lead back to the survey. */
const survey: LinkHost = { marks: { SurveyAnswerPage: 'Entered' } }

/** Links of a shop's pictures lead only to its own categories and products. */
const shopLinks: LinkKind[] = ['products-', 'productdetails-']
const shop = (marks: Marks): LinkHost => ({
  has: shopLinks,
  hasNoOthers: true,
  typed: true,
  marksOf: forKinds(shopLinks, marks),
})

/** The places that change something about their links, by the state on show. */
export const hosts: { [K in StateName]?: LinkHost } = {
  categories: { has: ['TabItems-'], typed: true, event: 'dashboard' },
  tabitemslistpage: { has: ['TabItems-'] },
  Homecategories: { lacks: lists },
  businessdirectory: { lacks: lists, marksOf: { 'mcommercedashboard-': { IndivudualAllCoupon: 'commcust' } } },
  weatherreport: {
    IndivudualAllCoupon: 'advancecommcust',
    marksOf: { 'BillPayment-': { Pagefrom: 'advancedetails' } },
  },
  favouritecustomers: { alreadyRegistered: 'Unable  to view the Page' },
  commericalcustomersList: { IndivudualAllCoupon: 'commcust' },
  searchcommericalcustomersList: { IndivudualAllCoupon: 'commcust' },
  custnotifications: notifications,
  Individualcustnotifications: notifications,
  custfullcoupon: coupon,
  custfullcouponGCM: coupon,
  custfullgraphiccoupon: fullView('FullGraphiPage', 5000),
  campaigns: { marks: { campaignAnswerPage: 'Entered' }, lacks: lists },
  globalsurvey: survey,
  serveychannel: { ...survey, lacks: lists },
  mcommercedashboard: shop({ mCommDashboard: 'entered', DashboardcategoryAllBanner: 'entered' }),
  ecomcatlist: shop({ categoryAllBanner: 'entered' }),
  customerdetails: companyPage('customerdetails', []),
  favouritecustomersdetails: companyPage('favouritecustomersdetails', payments),
  aroundnewcommcustdetails: companyPage('aroundnewcommcustdetails', payments, { registerToPay }),
  advancecustomerdetails: searched,
  advancecustomerdetailsDashboard: searched,
  restrictadvancecustomerdetails: companyPage('restrictadvancecustomerdetails', donations),
}
