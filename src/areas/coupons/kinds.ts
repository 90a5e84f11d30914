import { sameId, type Id } from '../../rules/ids'
import { newestFirst } from '../../rules/lists'
import { couponservice, type GraphicCoupon, type StaticCoupon } from '../../services/couponservice'
import { current } from '../../shell/go'
import { recipient } from '../../shell/session'

/** A coupon or an advertisement; each has link fields of its own. */
export type Coupon = StaticCoupon & GraphicCoupon

declare module '../../shell/context' {
  interface AppContext {
    /** The whole list from which a full view takes the coupons, or the advertisements, of its sender */
    AllstaticCoupons: Coupon[]
    AllgraphicNotification: Coupon[]
  }
}

/** The differences between advertisements and coupons. */
interface Kind {
  type: Coupon['type']
  ask: (id: Id) => Promise<{ data: Coupon[] }>
  /** True if entries with the same time are shown in the reverse order of the reply */
  reversed: boolean
  /** The parameters that name the tapped one */
  keysOf: (coupon: Coupon) => { CoupID?: Id; Time?: number; NotID?: Id }

  senders: 'coupons' | 'mygraphiccoupons'
  grid: 'custcoupons' | 'custgraphiccoupons'
  fullView: 'custfullcoupon' | 'custfullgraphiccoupon'
  /** The fields of `context` with the whole list, and with the one that a push message has brought */
  list: 'AllstaticCoupons' | 'AllgraphicNotification'
  pushed: 'ScData' | 'GcData'
  /**
   * The key that names the variant of the company's page, and the mark that the full view sets when it opens that page
   */
  page: 'CouponsCustPageCommcustDetails' | 'AdvertisementCustPageCommcustDetails'
  pageMark: { AppPageCoupon: string } | { AppPage: string }
  /** The mark that is set while a link of the full view is open */
  linkMark: 'FullCouponPage' | 'FullGraphiPage'

  /** Usage events of the list of senders */
  opened: string
  chosen: string
  title: (sender: string) => string
  none: string
  noPage: string
}

const coupons: Kind = {
  type: 'SC',
  ask: couponservice.getAllCouponsData,
  reversed: false,
  keysOf: ({ couponId, receivedDtTime }) => ({ CoupID: couponId, Time: receivedDtTime }),
  senders: 'coupons',
  grid: 'custcoupons',
  fullView: 'custfullcoupon',
  list: 'AllstaticCoupons',
  pushed: 'ScData',
  page: 'CouponsCustPageCommcustDetails',
  pageMark: { AppPageCoupon: 'onClickCoupon' },
  linkMark: 'FullCouponPage',
  opened: 'My Coupons',
  chosen: 'My Coupons',
  title: (sender) => (/^Platform Coupons?$/.test(sender) ? 'Platform Coupons' : `${sender} Coupons`),
  none: 'No Coupons Found',
  noPage: 'No redirection link exist for this Coupon',
}

const advertisements: Kind = {
  type: 'GC',
  ask: couponservice.getAllGraphicNotificationsData,
  reversed: true,
  keysOf: ({ id }) => ({ NotID: id }),
  senders: 'mygraphiccoupons',
  grid: 'custgraphiccoupons',
  fullView: 'custfullgraphiccoupon',
  list: 'AllgraphicNotification',
  pushed: 'GcData',
  page: 'AdvertisementCustPageCommcustDetails',
  pageMark: { AppPage: 'onClickGraphic' },
  linkMark: 'FullGraphiPage',
  opened: 'My Advertisements',
  chosen: 'My  Advertisements',
  title: (sender) => (sender === 'Platform Advertisements' ? sender : `${sender}  Advertisements`),
  none: 'No Advertisements Found',
  noPage: 'No redirection link exist for this Advertisement',
}

/** The names of all states of advertisements contain "graphic". */
export const kindOnShow = () => (current.name.includes('graphic') ? advertisements : coupons)

/** All coupons or advertisements that the user has received, or the device before the registration. */
export const received = async ({ ask }: Kind) => (await ask(recipient())).data ?? []

/** The coupons or advertisements of one sender, the newest first. */
export const sentBy = (ID: Id | undefined, list: Coupon[], { reversed }: Kind) =>
  (reversed ? list.toReversed() : list)
    .filter(({ commCustId }) => sameId(commCustId, ID))
    .sort(newestFirst(({ receivedDtTime }) => receivedDtTime))
