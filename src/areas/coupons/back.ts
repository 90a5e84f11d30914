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

/** The way back from a company's page that a coupon's or an advertisement's button has opened. */
export const couponButtonBack: BackRule[] = [
  { on: companyPages, when: { AppPage: 'onClickGraphic' }, act: toAdvertisements },
  { on: companyPages, when: { AppPageCoupon: 'onClickCoupon' }, act: toCoupons },
]

/** The way back from a screen that a coupon's or an advertisement's link has opened. */
export const couponLinkBack: BackRule[] = [
  { when: { FullGraphiPage: 'entered' }, act: backToLink(toAdvertisements) },
  { when: { FullCouponPage: 'entered' }, act: backToLink(toCoupons) },
]
