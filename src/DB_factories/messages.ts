/*
 * Keeps coupons, notifications and the sound setting of push messages in three tables. Coupons of
 * different kinds share one table, as do notifications, and the statements tell them apart by the
 * `type` column or by the company id "all". `tableOf` supplies the conversion and insertion of
 * records, and the other members are single SQL statements with bound ids. Clearing and adding are
 * separate calls, so a caller that replaces a list must clear it first, or the old rows stay
 * beside the new ones.
 */
import type { Id } from '../rules/ids'
import type { AwardedCoupon } from '../services/campaignservice'
import type { GraphicCoupon, NotificationItem, StaticCoupon } from '../services/couponservice'
import type { Row } from './database'
import { filters } from './filters'
import { first, markRead, read, tableOf, write } from './table'

/**
 * The clearing statements name SC or GC, so coupons won in campaigns (CS) outlast both and go only
 * when deleted by their id. `GetAll` leaves out GC alone and therefore gives SC and CS together.
 */
const coupons = tableOf<StaticCoupon | GraphicCoupon>('Coupon', {
  from: {
    id: 'couponId',
    customerId: 'commCustId',
    customerName: 'commCustName',
    endDate: 'expiryDtTime',
    recievedDate: 'receivedDtTime',
  },
  seconds: ['endDate', 'recievedDate'],
})

/**
 * One line for each company. `couponCount` counts company ids, so rows without one form a group
 * whose count is 0. The name and type are not part of the grouping: where a company has both SC
 * and CS coupons, `type` is that of just one of its rows.
 */
interface CouponGroup {
  customerName: string | null
  couponCount: number
  customerId: string | null
  type: string
}

/** Coupons (SC), advertisements (GC) and coupons won in campaigns (CS). */
export const db_couponfactory = {
  ...filters,
  _getNewCouponObj: coupons.newRow,
  convertCoupon: coupons.convert,
  convertGraphicCoupon: coupons.convert,
  AddCoupon: coupons.add,
  AddCouponDATA: coupons.addAll,
  AddGraphicNotificationDATA: coupons.addAll,
  // Stores a won coupon as type CS and unread, without waiting for the insertion.
  AddCampaignCoupon({ commCustId, commCustName, couponURL, couponExpiry }: AwardedCoupon) {
    // One moment gives both the id and the time of receipt: 5000 milliseconds become the id "5000"
    // and a `recievedDate` of 5 seconds. The expiry is passed on as it came.
    const now = Date.now()
    void coupons.add({
      id: String(now),
      customerId: commCustId,
      customerName: commCustName,
      type: 'CS',
      couponURL,
      recievedDate: now / 1000,
      endDate: couponExpiry,
      readStatus: 0,
    })
  },
  ClearCoupons: write("DELETE FROM Coupon WHERE type='SC'"),
  ClearGraphicNotifications: write("DELETE FROM Coupon WHERE type='GC'"),
  GetAll: read("SELECT * FROM Coupon WHERE type!='GC'"),
  GetAllGraphic: read("SELECT * FROM Coupon WHERE type='GC'"),
  GetAllByCustomer: read<Row, [companyId: Id]>("SELECT * FROM Coupon WHERE customerId=? AND type!='GC'"),
  GraphicCouponGetAllByCustomer: read<Row, [companyId: Id]>("SELECT * FROM Coupon WHERE customerId=? AND type='GC'"),
  GetAllGroups: read<CouponGroup>(
    `SELECT customerName, count(customerId) AS couponCount, customerId, type
    FROM Coupon WHERE type!='GC' GROUP BY customerId`,
  ),
  GetAllGrahicGroups: read<CouponGroup>(
    `SELECT customerName, count(customerId) AS couponCount, customerId, type
    FROM Coupon WHERE customerName!='' AND type='GC' GROUP BY customerId`,
  ),
  getCouponByCoupID: first<Row, [couponId: Id]>('SELECT * FROM Coupon WHERE id=?'),
  deleteGraphicCoupon: first<never, [couponId: Id]>('DELETE FROM Coupon WHERE id=?'),
  ChangeReadStatus: markRead('Coupon'),
}

/**
 * The line for everyone counts without grouping, so it comes back even when no such notification
 * exists, with a count of 0 and empty columns. Its count leaves out rows that have no
 * `customerName`.
 */
const notifications = tableOf<NotificationItem>('Notification', {
  from: {
    // The title is the same for every notification, whatever the record says.
    title: () => 'Kelvora',
    customerId: 'commCustId',
    customerName: 'commCustName',
    receivedTime: 'createdDateTime',
  },
  seconds: ['receivedTime'],
  alert: 'text',
})

/** Notifications of companies (SN) and of the platform (PN); those to everyone have the company id "all". */
export const db_notificationfactory = {
  ...filters,
  convertNotification: notifications.convert,
  AddNotification: notifications.add,
  AddNotificationsDATA: notifications.addAll,
  ClearNotifications: write('DELETE FROM Notification'),
  GetAll: read('SELECT * FROM Notification', 'json'),
  GetAllByCustomer: read<Row, [companyId: Id]>(
    "SELECT * FROM Notification WHERE customerId=? AND type IN ('SN', 'PN')",
    'text',
  ),
  /** One line: a notification to everyone, and how many there are. */
  GetAllPANotifications: read<Row & { PAnotificationCount: number }>(
    "SELECT *, count(customerName) AS PAnotificationCount FROM Notification WHERE customerId='all'",
    'json',
  ),
  GetAllPANotificationsAll: read("SELECT * FROM Notification WHERE customerId='all'"),
  GetAllGroups: read<{ customerName: string | null; notificationCount: number; customerId: string | null }>(
    `SELECT customerName, count(customerId) AS notificationCount, customerId
    FROM Notification WHERE type IN ('SN', 'PN') GROUP BY customerId`,
  ),
  deletenotifications: first<never, [notificationId: Id]>('DELETE FROM Notification WHERE id=?'),
  ChangeReadStatus: markRead('Notification'),
}

/** Whether push messages make a sound: 1 or 0 in one row. */
export const db_endusergcmfactory = {
  AddGcmSoundstatusDATA: write<[status: 0 | 1]>('INSERT INTO EndUserGCMStaus (status) VALUES (?)'),
  GetAll: read<{ status: 0 | 1 }>('SELECT * FROM EndUserGCMStaus'),
  Clearstatus: write('DELETE FROM EndUserGCMStaus'),
  GetUpgateStatusAll: read<never, [status: 0 | 1]>('UPDATE EndUserGCMStaus SET status=?'),
}
