/*
 * Drives the screen of a shop's categories. The shop's id goes into two independent requests, for
 * categories and for banners; the categories become a tree, from which the branches on show are
 * computed.
 */
import { computed, reactive, ref } from 'vue'
import { sameId } from '../rules/ids'
import { byPosition } from '../rules/lists'
import { followLink } from '../router/followlink'
import { ecommerceService } from '../services/ecommerceservice'
import type { ShopBanner, ShopCategory } from '../services/shop/records'
import { kept, paramsOf } from '../shell/go'
import { log } from '../shell/log'
import { loaded, whileOpen } from '../shell/screen'
import { write } from '../shell/write'
import { dropCoupons } from './checkout'
import { goOn, openCategory, openShop } from './shop'
import { treeOf } from './tree'

/** A shop's categories: all in two levels, or those of one main category. */
export function categories() {
  const { commcustid, parent } = paramsOf('ecomcatlist')
  // With `CurrentState` empty, the cart's back rules that name a shop screen do not match until
  // one is written again.
  write({ preferences: { categoryAllBanner: '', CurrentState: '' } })
  const { ID } = openShop(commcustid)
  dropCoupons(ID)
  const here = whileOpen()
  const view = reactive(kept('view', () => ({ grid: true })))
  const list = loaded(async () => (await ecommerceService.getecommercecatlist(ID)).data ?? [])
  const banners = ref<ShopBanner[]>([])
  // A failure here is only logged: `banners` stays empty and the category list is unaffected.
  here(ecommerceService.getmcommbanners(ID)).then(
    (all) => (banners.value = all.toSorted(byPosition)),
    () => log.warn('no banners of a shop'),
  )

  const tree = computed(() => treeOf(list.data.value ?? []))
  /** The main categories, or those below the one that was opened */
  const branches = computed(() =>
    parent
      ? (tree.value.find(({ main }) => sameId(main.categoryId, parent))?.children ?? []).map((main) => ({
          main,
          children: [],
        }))
      : tree.value,
  )
  return reactive({
    view,
    list,
    banners,
    branches,
    openCategory,
    // A main category 7 with two children reopens this state with `parent` 7. Those two are then
    // branches with empty `children`, so the next tap reaches `openCategory`.
    choose({ main, children }: { main: ShopCategory; children: ShopCategory[] }) {
      return children.length ? goOn('ecomcatlist', { commcustid: ID, parent: main.categoryId }) : openCategory(main)
    },
    follow: ({ linkType, linkValue }: ShopBanner) => followLink(linkType, linkValue),
  })
}
