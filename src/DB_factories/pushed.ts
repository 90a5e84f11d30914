/*
 * Keeps pushed notifications, coupons and campaigns as JSON texts in the preferences and gives
 * filtered or grouped views of them. A view starts from the stored list and a change writes the
 * whole list back, so the factories share no state but the preferences. Notifications and pushed
 * coupons are only read here; campaigns and won coupons are written too. A campaign moves from the
 * waiting list to the current key, loses its questions one by one, and counts as over when none is
 * left.
 */
import { sameId, type Id } from '../rules/ids'
import type { AwardedCoupon } from '../services/campaignservice'
import { KRAPP } from '../shell/constants'
import { preferences, storedRecord } from '../shell/preferences'
import { groupBy } from '../rules/lists'

const keys = KRAPP.ENUMS
type Key = (typeof keys)[keyof typeof keys]

declare module '../shell/preferences' {
  /** Pushed items, as JSON */
  interface Preferences extends Record<Key, string> {}
}

interface Pushed<Data> {
  message?: string
  additionalData: Data
}
interface FromCompany {
  type: string
  commCustId: Id
  commCustName: string
}
type PushedNotification = Pushed<FromCompany>
/** `couponExpiry` is in epoch seconds. */
type PushedCoupon = Pushed<FromCompany & { notId: Id; couponExpiry: number | string }>
type PushedCampaign = Pushed<{ campaignId: Id; triviaQuestions: { id: Id }[] }>

/** The stored list under a key; a missing or unreadable one is empty. */
function listUnder<T>(key: Key): T[] {
  const list = storedRecord<T[]>(key)
  // The element type is not checked at run time. Valid JSON that is no list, such as an object,
  // also ends up empty.
  return Array.isArray(list) ? list : []
}
const store = (key: Key, value: object) => void (preferences[key] = JSON.stringify(value))

const ofCompany = <T extends PushedNotification>(items: T[], type: string, companyId: Id) =>
  items.filter(({ additionalData: data }) => data.type === type && sameId(data.commCustId, companyId))
/**
 * Groups go by name, so companies that share a name fall into one group; getCustomersList goes by
 * id instead.
 */
const byCompanyName = <T extends PushedNotification>(items: T[]) =>
  groupBy(items, ({ additionalData }) => additionalData.commCustName)

export const notificationsFactory = {
  getAll: () => listUnder<PushedNotification>(keys.ALL_NOTIFICATIONS),
  getByCustomer: (companyId: Id) => ofCompany(notificationsFactory.getAll(), 'SN', companyId),
  getPANotifications: () => notificationsFactory.getAll().filter(({ additionalData }) => additionalData.type === 'PN'),
  /** The first notification of each company. */
  getCustomersList: () =>
    [...groupBy(notificationsFactory.getAll(), ({ additionalData }) => additionalData.commCustId).values()].map(
      ([first]) => first!,
    ),
  getNotificationGroups: () => byCompanyName(notificationsFactory.getAll()),
}

/**
 * An expiry of "1700000000" becomes 1700000000000 and is compared with the clock in milliseconds.
 * One that is no number gives NaN, which is greater than nothing, so that coupon is left out.
 */
const active = (coupons: PushedCoupon[]) =>
  coupons.filter(({ additionalData }) => Math.trunc(Number(additionalData.couponExpiry)) * 1000 > Date.now())
const withId = (coupons: PushedCoupon[], notId: Id) =>
  coupons.find(({ additionalData }) => sameId(additionalData.notId, notId))

/** Static coupons, and graphic ones: advertisements. */
export const staticCouponNotificationsFactory = {
  getAll: () => listUnder<PushedCoupon>(keys.STATIC_COUPONS_NOTIFICATIONS),
  getAllgraphic: () => listUnder<PushedCoupon>(keys.GRAPHIC_COUPONS_NOTIFICATIONS),
  getAllActiveCoupons: () => active(staticCouponNotificationsFactory.getAll()),
  getAllActiveGraphicCoupons: () => active(staticCouponNotificationsFactory.getAllgraphic()),
  getByCustomer: (companyId: Id) => ofCompany(staticCouponNotificationsFactory.getAll(), 'SC', companyId),
  getByCustomerGraphic: (companyId: Id) => ofCompany(staticCouponNotificationsFactory.getAllgraphic(), 'GC', companyId),
  getCouponByCouponNotID: (notId: Id) => withId(staticCouponNotificationsFactory.getAll(), notId),
  getGraphicCouponByCouponNotID: (notId: Id) => withId(staticCouponNotificationsFactory.getAllgraphic(), notId),
  getNotificationGroups: () => byCompanyName(staticCouponNotificationsFactory.getAll()),
}

/** Campaigns that wait to be played, and the one that is. */
export const campaignFactory = {
  getAll: () => listUnder<PushedCampaign>(keys.CAMPAIGN_NOTIFICATIONS),
  // Takes the campaign that has waited at the front and replaces the current one, whatever
  // questions that still has.
  pickNextCampaign() {
    const [next, ...others] = campaignFactory.getAll()
    if (!next) return undefined
    // The current campaign is written first: if the second write throws, the campaign is stored
    // twice rather than lost.
    store(keys.CURRENT_CAMPAIGN, next)
    store(keys.CAMPAIGN_NOTIFICATIONS, others)
    return next
  },
  /** The campaign that is played, while it has questions. */
  getCurrentCampaign() {
    const campaign = storedRecord<PushedCampaign>(keys.CURRENT_CAMPAIGN)
    if (campaign?.additionalData.triviaQuestions.length) return campaign
    // The empty campaign stays under the current key until the next pick; this only drops waiting
    // entries with the same id.
    if (campaign) campaignFactory.removeCampaign(campaign.additionalData.campaignId)
    return undefined
  },
  /** Takes a campaign from those that wait. */
  removeCampaign(campaignId: Id) {
    const others = campaignFactory
      .getAll()
      .filter(({ additionalData }) => !sameId(additionalData.campaignId, campaignId))
    store(keys.CAMPAIGN_NOTIFICATIONS, others)
  },
  removeQuestionFromCampaign(questionId: Id) {
    const campaign = storedRecord<PushedCampaign>(keys.CURRENT_CAMPAIGN)
    if (!campaign) return
    const { additionalData: data } = campaign
    // Removing 2 from the questions 1, 2, 3 leaves 1, 3. Once the list is empty,
    // getCurrentCampaign treats the campaign as over.
    data.triviaQuestions = data.triviaQuestions.filter(({ id }) => !sameId(id, questionId))
    store(keys.CURRENT_CAMPAIGN, campaign)
  },
}

/** Coupons won in campaigns. */
export const campaignCouponFactory = {
  AddCampaignCoupon(coupon: AwardedCoupon) {
    // Nothing looks for duplicates, so a coupon added twice is listed twice.
    store(keys.CAMPAIGN_COUPONS, [...campaignCouponFactory.getAllCampaignCoupons(), coupon])
  },
  getAllCampaignCoupons: () => listUnder<AwardedCoupon>(keys.CAMPAIGN_COUPONS),
  getAllCampaignCouponsByCustomerID: (companyId: Id) =>
    campaignCouponFactory.getAllCampaignCoupons().filter(({ commCustId }) => sameId(commCustId, companyId)),
}
