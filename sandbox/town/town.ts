import type { CategorySwitch, RecentCategoryView } from '../../src/services/categoriesservice.ts'
import type { NotificationItem } from '../../src/services/couponservice.ts'
import type { AnyTransaction } from '../../src/services/history.ts'
import type { AuthToken, EndUser } from '../../src/services/records.ts'
import type { StoredVoterRecord } from '../../src/services/voterinfoservice.ts'
import type { TownAnswer } from './answers.ts'
import { campaigns, type TownCampaign } from './campaigns.ts'
import { cards, type SavedCard } from './cards.ts'
import { addresses, type TownAddress } from './checkout.ts'
import { companies, type Company } from './companies.ts'
import type { TownCoupon } from './coupons.ts'
import { documentsOf, type Documents } from './documents.ts'
import { earlierTransactions } from './earlier.ts'
import { events, tickets, type TownEvent, type TownTicket } from './events.ts'
import { earlierOrders } from './earlierorders.ts'
import type { TownOrder } from './orders.ts'
import { billerAccounts, type BillerAccount, type SavedAccount } from './payables.ts'
import { people, type Person } from './people.ts'
import { olderPayments, type Booked } from './pointofsale.ts'
import { products, type TownProduct } from './products.ts'
import { sandDollarAccounts, type TownAccount } from './sanddollar.ts'
import type { TownCartLine } from './shops.ts'
import { employees, type Employee } from './staff.ts'
import { surveys, type TownSurvey } from './surveys.ts'
import { texts } from './texts.ts'
import type { TownFolder } from './wishlists.ts'

/** A phone that has reported itself; its record id stays the same for the same device. */
export interface Device {
  id: string
  uuid: string
  gcmRegToken: string | null
  platform: string
  mostPopularCategoriesFlag: boolean
  platformNotificationsFlag: boolean
  endUser_channel_view_type: string
}

export interface TokenRecord extends AuthToken {
  /** Id of the user or of the device record that it belongs to */
  owner: string
}

/**
 * Everything that the server remembers. An area adds a field here, fills it from a file of its own beside this one, and
 * serves it from its file in `../routes`, which `../server.ts` lists. What moves credits is booked in `ledger.ts`; what
 * people open from the side menu has a line in `menus.ts`, from home one in `dashboard.ts`.
 */
export interface Town {
  companies: Company[]
  people: Person[]
  devices: Device[]
  tokens: TokenRecord[]
  /** Seconds for which a new token holds */
  signInLasts: number
  /** One-time codes that were "sent", the latest first */
  codes: { mobileNum: string; otp: string; user: EndUser }[]
  /** Reports of code entries that were locked after too many wrong codes */
  codeLocks: { otpReceiverEndUserMobileNum: string; otpReceiverEndUserEmailAddr: string }[]
  surveys: TownSurvey[]
  campaigns: TownCampaign[]
  /** To the questions of both */
  answers: TownAnswer[]
  /** Payments of everybody, the latest first */
  transactions: Booked[]
  /** Payments at the tills of some companies from before the demo began, the latest first */
  tills: Booked[]
  /** Transactions from before the demo began, which only the histories show */
  earlier: AnyTransaction[]
  cards: SavedCard[]
  /** Sand Dollar accounts of people and companies, and those that nobody has linked yet */
  accounts: TownAccount[]
  /** Settings that were switched, one record for each change */
  settingChanges: { endUserId: string; type: string; flag: boolean }[]
  documents: Documents[]
  /** Pictures that the app sent, as base64 text, by their id */
  uploads: Map<string, string>
  /** By the id of a person or of a device's record, from the first look on */
  notifications: Map<string, NotificationItem[]>
  coupons: Map<string, TownCoupon[]>
  employees: Employee[]
  events: TownEvent[]
  tickets: TownTicket[]
  billerAccounts: BillerAccount[]
  savedAccounts: SavedAccount[]
  /** By the id of their questionnaire, from the first look on */
  voters: Map<string, StoredVoterRecord[]>
  /** Taps on a company's channels, counted for each user by where the company was found */
  taps: { endUserId: string; commCustId: string; categoryId: string; publicChannelId: string; count: number }[]
  /** Taps on companies in lists, counted for each user by category */
  visits: { endUserId: string; commCustId: string; categoryId: string; count: number }[]
  products: TownProduct[]
  /** Ids of the categories that people picked for their home screen */
  picks: Map<string, string[]>
  switches: (CategorySwitch & { endUserId: string })[]
  /** Recently viewed categories, by person or by device */
  views: Map<string, RecentCategoryView[]>
  /** The lines of everybody's carts */
  carts: TownCartLine[]
  /** Of everybody in all shops, the latest first */
  orders: TownOrder[]
  /** The wishlists of everybody */
  folders: TownFolder[]
  /** Where shops deliver to, of everybody */
  addresses: TownAddress[]
  /** Requests for the price of a product */
  quotes: object[]
  texts: Record<string, string>
}

export const createTown = (extraCompanies = 0): Town => {
  const all = companies(extraCompanies)
  const inhabitants = people()
  const sold = products(all, inSeconds())
  return {
    companies: all,
    people: inhabitants,
    devices: [],
    tokens: [],
    signInLasts: SIGN_IN_LASTS,
    codes: [],
    codeLocks: [],
    settingChanges: [],
    documents: documentsOf(inhabitants),
    uploads: new Map(),
    notifications: new Map(),
    coupons: new Map(),
    surveys: surveys(all, inSeconds()),
    campaigns: campaigns(inSeconds()),
    answers: [],
    transactions: [],
    tills: olderPayments(all, inSeconds()),
    earlier: earlierTransactions(all, inSeconds()),
    cards: cards(),
    accounts: sandDollarAccounts(all),
    employees: employees(),
    events: events(all, new Date()),
    tickets: tickets(),
    billerAccounts: billerAccounts(),
    savedAccounts: [],
    voters: new Map(),
    taps: [],
    visits: [],
    products: sold,
    picks: new Map(),
    switches: [],
    views: new Map(),
    carts: [],
    orders: earlierOrders(inhabitants, sold, inSeconds()),
    folders: [],
    addresses: addresses(),
    quotes: [],
    texts: { ...texts },
  }
}

let drawn = Date.now()
/** An id that no other record has, of an earlier run neither. */
export const newId = (prefix: string) => `${prefix}${(++drawn).toString(36)}`

export const inSeconds = (seconds = 0) => Math.floor(Date.now() / 1000) + seconds
const SIGN_IN_LASTS = 30 * 86_400

/** Ends every sign-in, and lets new ones hold for so many seconds. */
export function endSignIns(town: Town, seconds?: number) {
  for (const token of town.tokens) token.expiryDtTime = 0
  town.signInLasts = seconds || SIGN_IN_LASTS
}

/** The owner's token: a current one again, else a new one. */
export function tokenFor(town: Town, owner: string, renew = false): AuthToken {
  const held = town.tokens.find((token) => token.owner === owner && token.expiryDtTime > inSeconds())
  if (held && !renew) return { token: held.token, expiryDtTime: held.expiryDtTime }
  const token = { owner, token: crypto.randomUUID(), expiryDtTime: inSeconds(town.signInLasts) }
  town.tokens.push(token)
  return { token: token.token, expiryDtTime: token.expiryDtTime }
}
