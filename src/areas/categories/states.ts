/*
 * Maps the names of states to the pages they open, with the title, path and parameters where a
 * state has them. A page is given as an import function, so its code is loaded when that function
 * is called and not along with this table.
 */
import { state } from '../../shell/states'

/** The companies of a category: one state is for users, the other for visitors too. */
const ofCategory = state<{ ID: string }>(() => import('./companylist.vue'), { user: true })
const ofCategoryForVisitors = state<{ ID: string }>(() => import('./companylist.vue'))

/**
 * The keys are the names that calls such as `go('categories')` and `paramsOf('tabitemslistpage')`
 * use, so a changed spelling must be changed there too. Names that share a constant share one
 * state object, and a new option for one applies to the other.
 */
export const categoriesStates = {
  categories: state(() => import('./userhome.vue'), { title: 'Kelvora' }),
  Homecategories: state(() => import('./myhomescreen.vue'), { title: 'My Home Screen', user: true }),
  businessdirectory: state(() => import('./businessdirectory.vue'), { title: 'Business Directory' }),
  about: state(() => import('./about.vue'), { title: 'About Kelvora®' }),
  share: state(() => import('./share.vue'), { title: 'Share' }),
  tabitemslistpage: state<{ tabid: string; label?: string }>(() => import('./tabitemslist.vue')),
  weatherreport: state<{ cache?: string }>(() => import('./weatherreport.vue'), {
    title: 'Weather',
    path: '/weatherreport/:cache?',
  }),
  commericalcustomers: ofCategory,
  searchcommericalcustomers: ofCategory,
  commericalcustomersList: ofCategoryForVisitors,
  searchcommericalcustomersList: ofCategoryForVisitors,
  around: state<{ cache?: string }>(() => import('./around.vue'), { title: 'Around Me', path: '/around/:cache?' }),
  residentialpage: state<{ cache?: string }>(() => import('./residential.vue'), {
    title: 'Residential Directory',
    path: '/residentialpage/:cache?',
  }),
  appapgechannelslistpage: state<{ type: string }>(() => import('./channellist.vue'), { title: 'Companies' }),
}
