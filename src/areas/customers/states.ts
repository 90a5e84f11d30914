import { state } from '../../shell/states'

/** All companies, under a name for users and one for visitors; who is signed in decides. */
const allEntries = state(() => import('./allentries.vue'), { title: 'All Entries' })

export const customerStates = {
  Voicesearch: state(() => import('./voicesearch.vue'), { title: 'Search' }),
  advancedcustomersearch: allEntries,
  advancedsearch: allEntries,
  favouritecustomers: state(() => import('./favouritecustomers.vue'), {
    title: 'My Favorites',
    user: 'Please register then select customers as favorite to view the list',
  }),
  restrictedompanieslist: state(() => import('./merchants.vue'), { title: 'Available Merchants', user: true }),
}
