import { go } from './go'
import { user } from './session'
import { write } from './write'

declare module './context' {
  interface AppContext {
    /** What is searched for on the home screen */
    CategorySearch: string
  }
}

/** The app-wide home: the user's own categories if they chose so, else the dashboard. */
export const homeState = () => (user()?.myHomeScreenFlag === true ? 'Homecategories' : 'categories')

export function goHome() {
  const home = homeState()
  if (user() && home === 'categories') write({ context: { CategorySearch: '' } })
  return go(home)
}
