import { state } from '../../shell/states'

interface Sender {
  /** The company, or "all" for the platform */
  ID: string
  custName: string
}
interface FullView extends Sender {
  /** The tapped coupon with its time of arrival, or the tapped advertisement */
  CoupID?: string
  Time?: string
  NotID?: string
  /** Its place in the list; absent for one that a push message has brought */
  Index?: string
  HideBtn?: string
}

const senders = (title: string) => state(() => import('./senders.vue'), { title })
const grid = (title: string) => state<Sender & { AppBtFlag?: string }>(() => import('./grid.vue'), { title })
const fullView = (title: string) => state<FullView>(() => import('./fullview.vue'), { title })

/** Company pages open these grids by other state names. */
const coupons = grid('Customer Coupons')
const advertisements = grid('Customer Graphic Coupons')

export const couponStates = {
  coupons: senders('My Coupons'),
  custcoupons: coupons,
  Individualcustcoupons: coupons,
  custfullcoupon: fullView('Customer Coupon'),
  custfullcouponGCM: fullView('Customer Coupon'),
  mygraphiccoupons: senders('My Advertisements'),
  custgraphiccoupons: advertisements,
  Individualcustgraphiccoupons: advertisements,
  custfullgraphiccoupon: fullView('Advertisement'),
}
