import { go, isOpenable } from './go'
import { user } from './session'
import { write } from './write'

declare module './context' {
  interface AppContext {
    /** Text and results of the search for companies on the home screen */
    CategorySearch: string
    searchcommcust: unknown[]
  }
}

/** The app-wide home: the user's own categories if they chose so, else the dashboard. */
export function goHome() {
  if (user()?.myHomeScreenFlag === true && isOpenable('Homecategories')) return go('Homecategories')
  if (user()) write({ context: { CategorySearch: '', searchcommcust: [] } })
  return go('categories')
}
