import { context } from './context'
import { go, isOpenable } from './go'
import { user } from './session'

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
  if (user()) Object.assign(context, { CategorySearch: '', searchcommcust: [] })
  return go('categories')
}
