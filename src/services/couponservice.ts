import type { Id } from '../rules/ids'
import { del, get, getList, main, unread } from './http'
import type { Envelope } from './records'
import { registered } from './sender'

interface Coupon {
  id: Id
  couponId: Id
  /** "all" for a coupon of the platform itself */
  commCustId: Id
  commCustName: string
  type: 'SC' | 'GC'
  couponURL: string
  title: string
  /** Epoch seconds, like the end */
  receivedDtTime: number
  expiryDtTime?: number
  /** The company whose page a coupon of the platform leads to */
  paCommCustId?: Id
  paCommCustName?: string
  /** True while that page is closed */
  Status?: boolean
}
export interface StaticCoupon extends Coupon {
  staticNotificationLinkType?: string
  staticNotificationLink?: string
}
/** An advertisement. */
export interface GraphicCoupon extends Coupon {
  graphicNotificationLinkType?: string
  graphicNotificationLink?: string
}

export interface NotificationItem {
  id: Id
  /** A company's notification, or one of the platform itself */
  type: 'SN' | 'PN'
  /** "all" for the platform's own */
  commCustId: Id
  commCustName: string
  message: string
  /** Epoch seconds */
  createdDateTime: number
  /** The id of the device's own record of it, which a deletion before registration names */
  deviceNotificationId?: Id
  notificationLinkType?: string
  notificationLink?: string
}

/** The lists take the user's id, or the device's while nobody is signed in. */
export const couponservice = {
  getAllCouponsData: (id: Id) =>
    get<Envelope<StaticCoupon>>(
      registered()
        ? main`mobileappext/notifications/staticCoupon/${id}`
        : main`mobileappext/notifications/staticCoupon/${id}/before`,
    ),
  getAllGraphicNotificationsData: (id: Id) =>
    get<Envelope<GraphicCoupon>>(
      registered()
        ? main`mobileappext/notifications/graphicCoupon/${id}`
        : main`mobileappext/notifications/graphicCoupon/${id}/before`,
    ),
  getAllNotificationsData: (id: Id) =>
    getList<NotificationItem>(
      registered() ? main`mobileappext/notifications/${id}` : main`mobileappext/notifications/${id}/before`,
    ),
  getdeletenotification: (notificationId: Id, endUserId: Id) =>
    del<void>(main`mobileappext/notifications/${notificationId}/${endUserId}`, unread),
  Beforegetdeletenotification: (id: Id, uuid: string, notificationId: Id) =>
    del<void>(main`mobileappext/notifications/${id}/${uuid}/${notificationId}`, unread),

  getdataofpushwithnoregisteration: (uuid: string) => get(main`mobileappext/endUser/${uuid}/uuidData`),
  PAnotificationLimit: () => get(main`mobileappext/commcusts/PANotificatioLimitToMobile`),
}
