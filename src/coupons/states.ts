/*
 * Declares the states for coupons and advertisements, as lists and as single items. The single
 * ones need an item's own id besides the company, while the `Individual` lists accept an optional
 * `AppBtFlag`.
 */
import { planned } from '../shell/states'

interface Company {
  ID: string
  custName: string
}

export const couponStates = {
  custcoupons: planned<Company>({ title: 'Coupons' }),
  custfullcouponGCM: planned<Company & { CoupID: string }>({ title: 'Coupon' }),
  Individualcustcoupons: planned<Company & { AppBtFlag?: string }>({ title: 'Coupons' }),
  custgraphiccoupons: planned<Company>({ title: 'Advertisements' }),
  custfullgraphiccoupon: planned<Company & { NotID: string }>({ title: 'Advertisement' }),
  Individualcustgraphiccoupons: planned<Company & { AppBtFlag?: string }>({ title: 'Advertisements' }),
}
