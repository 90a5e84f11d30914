import { accountStates } from './account/states'
import { campaignStates } from './campaigns/states'
import { categoriesStates } from './categories/states'
import { channelStates } from './channels/states'
import { companypageStates } from './companypage/states'
import { couponStates } from './coupons/states'
import { customerStates } from './customers/states'
import { ecommerceStates } from './ecommerce/states'
import { scanandpayStates } from './scanandpay/states'
import type { BackRule } from './shell/back'
import { transactionStates } from './transactions/states'
import { walletStates } from './wallet/states'

/** Every state of the app. */
export const states = {
  ...accountStates,
  ...campaignStates,
  ...categoriesStates,
  ...channelStates,
  ...companypageStates,
  ...couponStates,
  ...customerStates,
  ...ecommerceStates,
  ...scanandpayStates,
  ...transactionStates,
  ...walletStates,
}

type States = typeof states
declare module './shell/states' {
  interface StateTable extends States {}
}

/** The ways back that the areas' own screens know, in the order in which they are tried. */
export const backRules: BackRule[] = []
