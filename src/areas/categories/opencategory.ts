import type { Category } from '../../services/records'
import { context } from '../../shell/context'
import { go } from '../../shell/go'
import { signedIn } from '../../shell/session'

/** Opens the companies of a category, which the list knows by its record. */
export function CategoryOnClick(category: Category) {
  context.CURRENT_CATEGORY = category
  return go(signedIn() ? 'commericalcustomers' : 'commericalcustomersList', { ID: category.id })
}
