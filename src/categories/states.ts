import { planned, state } from '../shell/states'

export const categoriesStates = {
  categories: state(() => import('./categories.vue'), { title: 'Kelvora' }),
  Homecategories: planned({ title: 'My Home Screen' }),
  tabitemslistpage: state<{ tabid: string; label?: string }>(() => import('./tabitemslist.vue')),
  weatherreport: planned<{ cache?: string }>({ title: 'Weather', path: '/weatherreport/:cache?' }),
  commericalcustomers: state<{ ID: string }>(() => import('./companylist.vue'), { user: true }),
  commericalcustomersList: state<{ ID: string }>(() => import('./companylist.vue')),
  around: planned<{ cache?: string }>({ title: 'Around Me', path: '/around/:cache?' }),
  residentialpage: planned<{ cache?: string }>({ title: 'Residential Directory', path: '/residentialpage/:cache?' }),
  appapgechannelslistpage: planned<{ type: string }>({ title: 'Companies' }),
}
