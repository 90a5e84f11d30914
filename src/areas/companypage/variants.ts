import { companyMarks, type CompanyMarks, type CompanyPage, type CompanyVariant } from '../../shell/companypages'
import { context } from '../../shell/context'
import { preferences, type Preferences } from '../../shell/preferences'

/** What one way to the company page changes about it. */
export interface Variant {
  name: CompanyVariant
  /** What a channel leaves behind for the way back, by the key that holds it */
  marks: CompanyMarks
  /** Marks of earlier roads that end here, besides those that end on every company page */
  ends: (keyof Preferences)[]
  /** First words of the usage events */
  origin: () => string
  /** First words of the usage events of links, if they differ */
  linkOrigin?: string
  /** The event of the opened page, for a user and for a visitor */
  opened: { user: string; visitor?: string }
  /** Only users have a list that leads here: a visitor keeps the grid, and the heart offers no registration */
  forUsers?: true
  /** The side menu is loaded anew */
  refreshesMenu?: true
  /** Ways start from where the device is at the tap; elsewhere from where it was when the page opened */
  followsDevice?: true
  /** A long list of numbers or addresses shows its end first */
  contactsFromEnd?: true
  /** Taps on channels are counted by the search that led here */
  countsTaps?: true
  /** Passed to the lists of coupons and advertisements as `AppBtFlag` */
  hideAppPageButton?: true
  /** The chat is a group's, for those who favour the company; elsewhere it is closed to those whom the company blocked */
  favouritesChat?: true
  /** A survey alert closes only itself */
  alertsAlone?: true
}

/** What the search that led here is called. */
const search = () =>
  preferences.ClcikingthroughSide === 'entered' || !context.Searchdatafrom
    ? 'From Advance Search'
    : context.Searchdatafrom

const category = 'From Category-Comeercial Customer List'

const bySearch: Omit<Variant, 'name' | 'marks'> = {
  ends: [],
  origin: search,
  opened: { user: 'From Advance Search-App Page', visitor: 'From Advance Search-App Page' },
  refreshesMenu: true,
  countsTaps: true,
  favouritesChat: true,
}

const variants: Record<CompanyVariant, Omit<Variant, 'name' | 'marks'>> = {
  customerdetails: {
    ends: ['AppPage', 'AppPageCoupon', 'CouponsCustPageCommcustDetails'],
    origin: () => category,
    opened: { user: `${category}-App Page`, visitor: `${category}-App Page` },
    refreshesMenu: true,
    hideAppPageButton: true,
  },
  favouritecustomersdetails: {
    ends: ['AppPage', 'AppPageCoupon', 'CouponsCustPageCommcustDetails'],
    origin: () => 'From Favourites',
    linkOrigin: 'From My Favourites',
    opened: { user: 'From Favourites -App Page' },
    forUsers: true,
    hideAppPageButton: true,
    favouritesChat: true,
  },
  advancecustomerdetails: { ...bySearch, contactsFromEnd: true },
  restrictadvancecustomerdetails: { ...bySearch, alertsAlone: true },
  aroundnewcommcustdetails: {
    ends: ['CouponsCustPageCommcustDetails'],
    origin: () => 'From Around Me',
    opened: { user: 'From Around Me - App Page', visitor: 'From Around Me -App Page' },
    followsDevice: true,
    hideAppPageButton: true,
  },
}

/** The settings of a company-page state; a search for a name differs from other searches only in its state. */
export function variantOf(page: CompanyPage): Variant {
  const name = page === 'advancecustomerdetailsDashboard' ? 'advancecustomerdetails' : page
  return { name, marks: companyMarks[name], ...variants[name] }
}
