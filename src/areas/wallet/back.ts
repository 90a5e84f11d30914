import { followedLink } from '../../links/wayback'
import { backTo, oneStep, unlessLinked, type BackRule } from '../../shell/back'
import { companyPageOf, goToCompanyPage } from '../../shell/companypages'
import { current, stepBack } from '../../shell/go'
import { goHome } from '../../shell/home'
import { preferences } from '../../shell/preferences'
import { placesBehind } from '../../shell/trail'

export const walletBack: BackRule[] = [
  // a PIN that was asked for on the way to something is not given: back to where that way began
  { on: ['wallet', 'passwordcampaigns'], test: () => current.asked, act: () => stepBack() },
  {
    on: ['wallet', 'mainwallet'],
    when: { EnteringtoAppPageLinks: 'Clicked' },
    test: () => companyPageOf('Globallinks'),
    act: () => goToCompanyPage(preferences.AppPageGlobalCommcustID, companyPageOf('Globallinks')),
  },
  { on: ['wallet'], unless: followedLink, act: goHome },
  // nothing lies behind where a push message started the app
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
