import { emptied } from './preferences'

/** Marks of how screens were reached. Home empties them, so that neither back nor the next screen acts on them. */
const ended = [
  // a push message
  'PushNotifyCommcustId',
  'PushNotifyCommcustname',
  'PushNotifyIsFromPA',
  // a link that was followed from home, a list, a full view or a survey
  'FromDashboardCategory',
  'ImageChannelFullview',
  'ImageChannelFullPage',
  'Globallinks',
  'AppPageGlobalCommcustID',
  // the company page that was visited
  'IndivudualCommcustId',
  'IndivudualAllCoupon',
  'AdvertisementCustPageCommcustDetails',
  'CouponsCustPageCommcustDetails',
  'CouponCommcustName',
  // a shop, or the list that led to it
  'FromShopNowDashboard',
  'enterningfrommyshoppingcart',
  'EcommEnteredId',
  'EcommerceIndivudualCommcustId',
  'EcommerceIndivudualCommcustname',
  'EcommCartId',
  'EcommCartName',
] as const

type Ended = Record<(typeof ended)[number], string>
declare module './preferences' {
  interface Preferences extends Ended {}
}

/** The preferences that every home screen writes as it opens. */
export const homeKeys = {
  ...emptied(ended),
  Counvalue: '0',
  blockCounvalue: '0',
}
