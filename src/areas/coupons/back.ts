import { backToLink } from '../../links/wayback'
import { backTo, type BackRule } from '../../shell/back'
import { companyPages } from '../../shell/companypages'

declare module '../../shell/preferences' {
  interface Preferences {
    /** The company whose coupons or advertisements were on show */
    CouponCommcustId: string
    CouponCommcustName: string
    /** "onClickCoupon", "onClickGraphic": the button of a coupon or an advertisement opened the company's page */
    AppPageCoupon: string
    AppPage: string
  }
}

const toCoupons = backTo('custcoupons', { ID: 'CouponCommcustId' }, { custName: 'CouponCommcustName' })
const toAdvertisements = backTo('custgraphiccoupons', { ID: 'CouponCommcustId' }, { custName: 'CouponCommcustName' })

/** From the page of a company that the button of a coupon or an advertisement has opened. */
export const couponButtonBack: BackRule[] = [
  { on: companyPages, when: { AppPage: 'onClickGraphic' }, act: toAdvertisements },
  { on: companyPages, when: { AppPageCoupon: 'onClickCoupon' }, act: toCoupons },
]

/** From what a link of a coupon or an advertisement has opened. */
export const couponLinkBack: BackRule[] = [
  { when: { FullGraphiPage: 'entered' }, act: backToLink(toAdvertisements) },
  { when: { FullCouponPage: 'entered' }, act: backToLink(toCoupons) },
]
