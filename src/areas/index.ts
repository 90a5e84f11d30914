/*
 * Joins the tables of the areas into one set of states and one list of back rules. The type of
 * `states` is merged into the shell's StateTable, so a state added to an area's table becomes
 * known there with its parameters. Position matters in both: a later state replaces an earlier one
 * of the same key, and rules are tried from the top. That is why the coupon and account rules come
 * in two parts, each with a place of its own.
 */
import { accountBack, notificationLinkBack } from './account/back'
import { accountStates } from './account/states'
import { campaignBack } from './campaigns/back'
import { campaignStates } from './campaigns/states'
import { categoriesStates } from './categories/states'
import { channelBack } from './channels/back'
import { channelStates } from './channels/states'
import { companypageBack } from './companypage/back'
import { companypageStates } from './companypage/states'
import { couponButtonBack, couponLinkBack } from './coupons/back'
import { couponStates } from './coupons/states'
import { customerStates } from './customers/states'
import { shopBack } from './ecommerce/back'
import { ecommerceStates } from './ecommerce/states'
import { pointOfSaleBack } from './pointofsale/back'
import { pointOfSaleStates } from './pointofsale/states'
import { scanandpayStates } from './scanandpay/states'
import type { BackRule } from '../shell/back'
import { transactionBack } from './transactions/back'
import { transactionStates } from './transactions/states'
import { walletBack } from './wallet/back'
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
  ...pointOfSaleStates,
  ...scanandpayStates,
  ...transactionStates,
  ...walletStates,
}

/**
 * An interface can extend a named type but not a `typeof` expression, hence this alias.
 */
type States = typeof states
declare module '../shell/states' {
  interface StateTable extends States {}
}

/** The ways back, in the order in which they are tried. */
export const backRules: BackRule[] = [
  ...couponButtonBack,
  ...campaignBack,
  ...accountBack,
  ...walletBack,
  ...channelBack,
  ...pointOfSaleBack,
  ...transactionBack,
  ...companypageBack,
  ...shopBack,
  ...couponLinkBack,
  ...notificationLinkBack,
]
