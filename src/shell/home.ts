import { go } from './go'
import { user } from './session'

/** The app-wide home: the user's own categories if they chose so, else the dashboard. */
export const homeState = () => (user()?.myHomeScreenFlag === true ? 'Homecategories' : 'categories')

export const goHome = () => go(homeState())
