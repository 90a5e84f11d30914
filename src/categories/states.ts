/*
 * Declares the screens around categories with their titles, paths and parameters. Built screens
 * import their component inside a function, so its code is fetched on demand; planned ones name no
 * component.
 */
import { planned, state } from '../shell/states'

/**
 * Both commericalcustomers states open the same component, and companylist() tells them apart by
 * the state's name: the first searches within the user's radius, the second is the visitors' list.
 * Neither has a title here, because companylist() sets the category's name once it is known.
 */
export const categoriesStates = {
  categories: state(() => import('./categories.vue'), { title: 'Kelvora' }),
  Homecategories: state(() => import('./homecategories.vue'), { title: 'My Home Screen', user: true }),
  businessdirectory: state(() => import('./businessdirectory.vue'), { title: 'Business Directory' }),
  about: state(() => import('./about.vue'), { title: 'About' }),
  share: state(() => import('./share.vue'), { title: 'Share' }),
  tabitemslistpage: state<{ tabid: string; label?: string }>(() => import('./tabitemslist.vue')),
  weatherreport: state<{ cache?: string }>(() => import('./weatherreport.vue'), {
    title: 'Weather',
    path: '/weatherreport/:cache?',
  }),
  commericalcustomers: state<{ ID: string }>(() => import('./companylist.vue'), { user: true }),
  commericalcustomersList: state<{ ID: string }>(() => import('./companylist.vue')),
  around: planned<{ cache?: string }>({ title: 'Around Me', path: '/around/:cache?' }),
  residentialpage: planned<{ cache?: string }>({ title: 'Residential Directory', path: '/residentialpage/:cache?' }),
  appapgechannelslistpage: planned<{ type: string }>({ title: 'Companies' }),
}
