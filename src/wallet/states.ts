import { planned } from '../shell/states'

export const walletStates = {
  wallet: planned<{ type?: string; name?: string; Jsondata?: object; PublicId?: string }>({ title: 'Wallet' }),
  passwordcampaigns: planned({ title: 'Wallet' }),
  mainwallet: planned({ title: 'My Wallet', user: true }),
  transfercredits: planned({ title: 'Transfer Credits', user: true }),
  promotionalCouponCode: planned({ title: 'Promotional Code', user: true }),
  mobiletopup: planned<{ name?: string }>({ title: 'Top-up', user: true }),
}
