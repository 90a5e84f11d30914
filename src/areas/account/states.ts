/*
 * Ties the account area's state names to their screens; each component sits behind an arrow
 * function, so its import starts only when that function is called.
 */
import { state } from '../../shell/states'

/** The notifications of one company. Company pages open the screen by a state name of their own. */
const notifications = state<{ ID: string; custName: string; IsFromPA: string }>(
  () => import('./companynotifications.vue'),
  { title: 'Customer Notifications' },
)

/**
 * Both notification names share one state object, so a change to it reaches both. `settings` lacks
 * `user: true` since it also serves devices without a user.
 */
export const accountStates = {
  home: state(() => import('./visitorhome.vue'), { title: 'Kelvora' }),
  termsconditions: state(() => import('./termsconditions.vue'), { title: 'Terms & Conditions' }),
  registration: state(() => import('./registration.vue'), { title: 'Registration' }),
  otp: state(() => import('./otp.vue'), { title: 'Registration' }),
  profile: state(() => import('./profile.vue'), { title: 'My Profile', user: true }),
  settings: state(() => import('./settings.vue'), { title: 'Settings' }),
  mynotifications: state(() => import('./mynotifications.vue'), { title: 'My Notifications' }),
  custnotifications: notifications,
  Individualcustnotifications: notifications,
}
