import { planned, state } from '../shell/states'

/** What the PIN screen is told of the payment that it leads on to, where it is opened by itself. */
export interface BeforePayment {
  type?: string
  name?: string
}

export const walletStates = {
  wallet: state<BeforePayment>(() => import('./password.vue'), { title: 'Wallet' }),
  passwordcampaigns: state<{ type?: string }>(() => import('./password.vue'), { title: 'Wallet', user: true }),
  mainwallet: planned({ title: 'My Wallet', user: true, wallet: 'mainwallet' }),
  transfercredits: planned<{ name?: string }>({ title: 'Transfer Credits', user: true, wallet: 'CreditsTransfer' }),
  promotionalCouponCode: planned({ title: 'Promotional Code', user: true }),
}
