import { sameId, type Id } from '../../rules/ids'
import { byPosition } from '../../rules/lists'
import { ecommerceService } from '../../services/ecommerceservice'
import type { ShopCategory } from '../../services/shop/records'

/** A shop's categories, without those that have no name. */
export const categoriesOf = async (company: Id) =>
  ((await ecommerceService.getecommercecatlist(company)).data ?? []).filter(({ name }) => name)

/** The main categories with their children. Those with children come first; deeper levels are not shown. */
export function treeOf(categories: ShopCategory[]) {
  const ordered = categories.toSorted(byPosition)
  const branches = ordered
    .filter(({ parentId }) => parentId == null)
    .map((main) => ({ main, children: ordered.filter(({ parentId }) => sameId(parentId, main.categoryId)) }))
  return [...branches.filter(({ children }) => children.length), ...branches.filter(({ children }) => !children.length)]
}
