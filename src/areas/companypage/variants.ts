import { companyMarks, type CompanyMarks, type CompanyPage, type CompanyVariant } from '../../shell/companypages'
import { context } from '../../shell/context'
import { preferences, type Preferences } from '../../shell/preferences'

/** The differences of the company page by the way that led there. */
export interface Variant {
  name: CompanyVariant
  /** The marks that a channel leaves for the way back */
  marks: CompanyMarks
  /** Marks for the way back that end on this page, besides those that end on every company page */
  ends: (keyof Preferences)[]
  /** First words of the usage events */
  origin: () => string
  /** First words of the usage events of links, if they differ */
  linkOrigin?: string
  /** The usage event when the page opens, for a user and for a visitor */
  opened: { user: string; visitor?: string }
  /**
   * True if only users have a list that leads here: visitors then keep the grid, and the heart offers no registration
   */
  forUsers?: true
  /** Loads the side menu again */
  refreshesMenu?: true
  /** Routes start where the device is at the tap; on other pages, where it was when the page opened */
  followsDevice?: true
  /** A long list of numbers or addresses shows its end first */
  contactsFromEnd?: true
  /** Counts taps on channels for the search that led here */
  countsTaps?: true
  /** Passed to the lists of coupons and advertisements as `AppBtFlag` */
  hideAppPageButton?: true
  /**
   * The chat is a group's, for users with the company as a favourite; on other pages it is open unless the company has
   * blocked the user
   */
  favouritesChat?: true
  /** Closing a survey alert closes nothing else */
  alertsAlone?: true
}

/** The name of the search that led here, for usage events. */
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
