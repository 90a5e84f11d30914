/*
 * Loads a shop's categories, narrows them by the typed text and builds the two-level tree from the
 * rest. Each step is computed from the one before, so typing filters again without another
 * request. With a `parent`, its children become branches with empty child lists, which gives both
 * cases one shape.
 */
import { computed, reactive } from 'vue'
import { sameId, type Id } from '../../rules/ids'
import { holds } from '../../rules/lists'
import type { ShopCategory } from '../../services/shop/records'
import { kept } from '../../shell/go'
import { loaded } from '../../shell/screen'
import { goOn, openCategory } from './shop'
import { categoriesOf, treeOf } from './tree'

/** The categories whose name contains a text, with their parents and children. */
function named(categories: ShopCategory[], text: string) {
  const isNamed = ({ name }: ShopCategory) => holds(name, text.trim())
  const found = categories.filter(isNamed)
  // The parent of a match must stay, because treeOf starts from categories without a parent and
  // would drop the match otherwise. If only 2 matches among 1 with children 2 and 3, then 1 and 2
  // stay.
  const isBeside = (one: ShopCategory) =>
    found.some(({ categoryId, parentId }) => sameId(one.parentId, categoryId) || sameId(one.categoryId, parentId))
  return categories.filter((one) => isNamed(one) || isBeside(one))
}

/** A shop's categories in a grid or a list: all in two levels, or those below one main category. */
export function shelf(ID: Id, parent?: string) {
  const view = reactive(kept('view', () => ({ grid: true, text: '' })))
  const list = loaded(() => categoriesOf(ID))
  const categories = computed(() => named(list.data.value ?? [], view.text))
  const tree = computed(() => treeOf(categories.value))
  return reactive({
    view,
    list,
    categories,
    branches: computed(() =>
      parent
        ? (tree.value.find(({ main }) => sameId(main.categoryId, parent))?.children ?? []).map((main) => ({
            main,
            children: [],
          }))
        : tree.value,
    ),
    openCategory,
    // Below a main category the branches have no children, so a choice there opens the category
    // itself.
    choose({ main, children }: { main: ShopCategory; children: ShopCategory[] }) {
      return children.length ? goOn('ecomcatlist', { commcustid: ID, parent: main.categoryId }) : openCategory(main)
    },
  })
}
export type Shelf = ReturnType<typeof shelf>
