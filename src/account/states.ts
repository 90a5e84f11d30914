import { planned, state } from '../shell/states'

export const accountStates = {
  home: state(() => import('./home.vue'), { title: 'Kelvora' }),
  termsconditions: planned({ title: 'Terms & Conditions' }),
  registration: planned({ title: 'Registration' }),
  otp: planned({ title: 'Registration' }),
  profile: planned({ title: 'My Profile', user: true }),
  settings: planned({ title: 'Settings' }),
  mynotifications: planned({ title: 'My Notifications' }),
  custnotifications: planned<{ ID: string; custName: string; IsFromPA: string }>({ title: 'Notifications' }),
  Individualcustnotifications: planned<{ ID: string; custName: string; IsFromPA: string }>({ title: 'Notifications' }),
}
