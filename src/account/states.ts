/*
 * Names the account area's screens: entries made with `state` import their .vue file through a
 * loader, planned ones carry a title and, for two of them, parameter types. areas.ts derives
 * StateTable from this table, so renaming a key changes that type.
 */
import { planned, state } from '../shell/states'

export const accountStates = {
  home: state(() => import('./home.vue'), { title: 'Kelvora' }),
  termsconditions: state(() => import('./termsconditions.vue'), { title: 'Terms & Conditions' }),
  registration: state(() => import('./registration.vue'), { title: 'Registration' }),
  otp: state(() => import('./otp.vue'), { title: 'Registration' }),
  profile: state(() => import('./profile.vue'), { title: 'My Profile', user: true }),
  settings: state(() => import('./settings.vue'), { title: 'Settings' }),
  mynotifications: planned({ title: 'My Notifications' }),
  custnotifications: planned<{ ID: string; custName: string; IsFromPA: string }>({ title: 'Notifications' }),
  Individualcustnotifications: planned<{ ID: string; custName: string; IsFromPA: string }>({ title: 'Notifications' }),
}
