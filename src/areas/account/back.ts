import { backToLink } from '../../links/wayback'
import { backTo, type BackRule } from '../../shell/back'
import { context } from '../../shell/context'
import { goHome } from '../../shell/home'

declare module '../../shell/context' {
  interface AppContext {
    /** True while the countdown of the registration code runs */
    TimerOn: boolean
  }
}
declare module '../../shell/preferences' {
  interface Preferences {
    /** The company whose notifications were on show */
    PushNotifyCommcustId: string
    PushNotifyCommcustname: string
    PushNotifyIsFromPA: string
  }
}

export const accountBack: BackRule[] = [{ on: ['otp'], act: () => (context.TimerOn === true ? undefined : goHome()) }]

const toNotifications = backTo(
  'custnotifications',
  { ID: 'PushNotifyCommcustId', IsFromPA: 'PushNotifyIsFromPA' },
  { custName: 'PushNotifyCommcustname' },
)

/** The way back from a screen that a notification's link has opened. */
export const notificationLinkBack: BackRule[] = [
  { when: { FullNotificationsPage: 'entered' }, act: backToLink(toNotifications) },
]
