/*
 * Shows one wishlist and lets the user move wishes to the cart, delete them, or delete or share
 * the whole list. The server sends all lists of the shop, from which the one in the page's
 * parameters is picked. Changes go through the shop's shared cart object, which the loading is
 * tied to as well. After a change to single wishes the list is loaded again, whether it succeeded
 * or not, since a failed reply does not prove that nothing has changed.
 */
import { computed, defineAsyncComponent, reactive, ref, watch } from 'vue'
import { sameId } from '../../rules/ids'
import { linePrice, piecesOf, shopNow } from '../../rules/shopprices'
import { ecommerceService } from '../../services/ecommerceservice'
import type { WishlistLine } from '../../services/shop/records'
import { alert, confirm, openModal } from '../../shell/dialogs'
import { changeText } from '../../shell/failures'
import { goBackTo, kept, paramsOf } from '../../shell/go'
import { loaded, once, pause, whileOpen } from '../../shell/screen'
import { user } from '../../shell/session'
import { attributesOf, cartOf, moveFailed, moveToCart, tellAdded, VARIANT_REST } from './lines'
import { askForQuote } from './quote'
import { isActive, openShop, shopStatus, showBadge } from './shop'

/**
 * The dialog's code is fetched only when it is first shown.
 */
const ShareFolder = defineAsyncComponent(() => import('./ShareFolder.vue'))

/** One of the user's wishlists: what is on it, and the way from there to the cart. */
export function folder() {
  const { companyid, folder: folderId } = paramsOf('wishlist')
  const { ID } = openShop(companyid, { badges: ['cart'] })
  const here = whileOpen()
  const now = shopNow()
  const status = shopStatus()
  const view = reactive(kept('view', () => ({ grid: true })))
  /** Counts the loads: each draws its wishes anew, so that the second tap of a double tap meets no other one. */
  const loads = ref(0)
  const cart = cartOf(ID)
  const list = loaded(async () => {
    const me = user()
    if (!me) return { wishes: [] }
    const { data } = await ecommerceService.getwishlistfolders(me.id, ID)
    // If the list is not found, `folder` stays undefined and there are no wishes.
    const found = data?.find(({ id }) => sameId(id, folderId))
    const wishes = (found?.productsInFolder ?? []).filter(isActive)
    return { folder: found, wishes: wishes.map(({ name = 'Unnamed product', ...wish }) => ({ ...wish, name })) }
  }, cart)
  watch(list.data, (found) => {
    loads.value++
    // Without a folder the count of 0 says nothing about the wishlist, so the badge is left alone.
    if (found?.folder) void showBadge('wishes', found.wishes.length)
  })
  // One guard for all actions, so that moving and deleting do not each run under their own.
  const act = once((action: () => Promise<unknown>) => action())

  async function move(wish: WishlistLine) {
    const { storeOpened, storeClosedResponse } = status.data.value ?? {}
    // Only a definite `false` stops the move; a status that has not loaded yet lets it pass.
    if (storeOpened === false) return alert(storeClosedResponse || 'This shop is closed at the moment.')
    if (attributesOf(wish).length) await here(pause(VARIANT_REST))
    // After a failure the alert has already told the user, and `moved` is empty, so both messages
    // below are skipped.
    const moved = await moveToCart(ID, wish, now).catch((reason) => alert(moveFailed(reason, 'in your cart')))
    if (moved && !moved.left) await alert('This is in your cart now, but may still be on your wishlist too.')
    void list.load()
    // The promise is already settled; what matters is passing through `here`, which ties the
    // message below to the open screen.
    await here(Promise.resolve())
    const { cost } = linePrice(wish, now)
    if (moved) await tellAdded({ picture: wish.defaultImage, pieces: piecesOf(wish), sum: cost, full: moved.full })
  }

  async function remove({ wishListId }: WishlistLine) {
    if (!(await confirm('Are you sure you want to delete?'))) return
    try {
      await cart.change(() => ecommerceService.deleteformwishlistlist(user()!.id, wishListId))
    } catch (reason) {
      // Not awaited, so the list reloads behind the open message.
      void alert(changeText(reason, 'This may be gone all the same.'))
    }
    await list.load()
  }

  async function removeFolder() {
    if (!(await confirm('Are you sure you want to delete this Folder?'))) return
    try {
      await cart.change(() => ecommerceService.wishlistfoldersdelete(folderId!))
    } catch (reason) {
      void alert(changeText(reason, 'This wishlist may be gone all the same.'))
      // The user stays on the page, and the reload shows whether the wishlist still exists.
      return list.load()
    }
    await here(Promise.resolve())
    goBackTo('wishlistfolder', { companyid: ID })
  }

  return reactive({
    view,
    list,
    loads,
    folder: computed(() => list.data.value?.folder),
    wishes: computed(() => list.data.value?.wishes ?? []),
    act,
    priceOf: (wish: WishlistLine) => linePrice(wish, now),
    goingtocart: (wish: WishlistLine) => act(() => move(wish)),
    deletewishlistitem: (wish: WishlistLine) => act(() => remove(wish)),
    deletelist: () => act(removeFolder),
    // Call it only once the list has loaded, since the data is read without a fallback.
    sharethelist: () => openModal(ShareFolder, { companyId: ID, folder: list.data.value!.folder }),
    enquire: (wish: WishlistLine) => askForQuote(wish, 'Wish List'),
  })
}
