import { followedLink } from '../../links/wayback'
import { backTo, oneStep, unlessLinked, type BackRule } from '../../shell/back'
import { companyPageOf, goToCompanyPage } from '../../shell/companypages'
import { current, stepBack } from '../../shell/go'
import { goHome } from '../../shell/home'
import { preferences } from '../../shell/preferences'
import { placesBehind } from '../../shell/trail'

export const walletBack: BackRule[] = [
  // back from a PIN that stands before another screen leads to where that screen was to be opened from
  { on: ['wallet', 'passwordcampaigns'], test: () => current.asked, act: () => stepBack() },
  {
    on: ['wallet', 'mainwallet'],
    when: { EnteringtoAppPageLinks: 'Clicked' },
    test: () => companyPageOf('Globallinks'),
    act: () => goToCompanyPage(preferences.AppPageGlobalCommcustID, companyPageOf('Globallinks')),
  },
  { on: ['wallet'], unless: followedLink, act: goHome },
  // nothing lies behind the wallet if a push message has started the app with it
  { on: ['mainwallet'], unless: followedLink, act: () => (placesBehind() ? stepBack() : goHome()) },
  ...unlessLinked([{ on: ['promotionalCouponCode'], unless: followedLink, act: backTo('mainwallet') }]),
  { on: ['sandtransactions'], act: backTo('sanddollaraccount') },
  oneStep(
    'paymentform',
    'thankyou',
    'redemmprocess',
    'sanddollaraccount',
    'identiferset',
    'devicepair',
    'kvtosdconv',
    'sdtosd',
  ),
  { ...oneStep('transfercredits'), unless: followedLink },
]
