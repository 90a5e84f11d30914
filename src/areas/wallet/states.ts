import { state, type Payment, type StateOptions } from '../../shell/states'

const buying = () => import('./formandresult')

const inWallet = (title: string): StateOptions => ({ title, user: true, wallet: 'mainwallet' })
/** A state that needs the wallet's PIN and has a bar of its own in place of the footer. */
const paying = (title: string): StateOptions => ({ ...inWallet(title), bare: true })

export const walletStates = {
  /** `type` says before which payment the PIN screen stands; opened by itself it leads to the wallet */
  wallet: state<{ type?: Payment }>(() => import('./pin.vue'), { title: 'Wallet' }),
  passwordcampaigns: state<{ type?: Payment }>(() => import('./pin.vue'), { title: 'Wallet', user: true }),
  mainwallet: state(() => import('./mainwallet.vue'), inWallet('My Wallet')),
  transfercredits: state<{ name?: string }>(() => import('./transfercredits.vue'), {
    ...paying('Transfer Credits'),
    wallet: 'CreditsTransfer',
  }),
  promotionalCouponCode: state(() => import('./promotionalcoupon.vue'), { title: 'Promotional Code', user: true }),
  redemmprocess: state(() => import('./redeemcredits.vue'), paying('Redeem Credits')),
  paymentform: state(async () => (await buying()).form, paying('Buy Credits')),
  thankyou: state<{ bought: { credits?: number } }>(async () => (await buying()).result, {
    title: 'Thank You',
    user: true,
    // a footer would take the second tap of somebody who taps "Buy credits" twice
    bare: true,
  }),
  sanddollaraccount: state(() => import('./sanddollaraccount.vue'), inWallet('Sand Dollar Accounts')),
  /** `CardId` is the id of the account that gets a name */
  identiferset: state<{ CardId: string }>(() => import('./accountname.vue'), inWallet('Name of the Account')),
  /** Reads what was scanned from `SQR` */
  devicepair: state(() => import('./devicepair.vue'), inWallet('Pair a Device')),
  /** `type` is "kvtosd" from credits to Sand Dollar, else the other way; `id` is that of the account chosen first */
  kvtosdconv: state<{ type: string; id?: string }>(() => import('./convert.vue'), paying('Convert')),
  sdtosd: state(() => import('./sendsanddollar.vue'), paying('Send Sand Dollar')),
  sandtransactions: state<{ AccId: string; AccNo: string }>(
    () => import('./accounttransactions.vue'),
    inWallet('Account Transactions'),
  ),
}
