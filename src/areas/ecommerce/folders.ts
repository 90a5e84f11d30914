import { computed, reactive, ref } from 'vue'
import { unique } from '../../rules/lists'
import { ecommerceService } from '../../services/ecommerceservice'
import type { WishlistFolder } from '../../services/shop/records'
import { alert, confirm } from '../../shell/dialogs'
import { changeText, refusalText } from '../../shell/failures'
import { current, goBackTo, paramsOf } from '../../shell/go'
import { registerPrompt } from '../../shell/registerprompt'
import { loaded, once, pause, whileOpen } from '../../shell/screen'
import { user } from '../../shell/session'
import { fieldErrors } from '../../ui/fielderrors'
import { addToFolder, cartOf, moveFailed, takeFromCart, VARIANT_REST, type Wish } from './lines'
import { backToShop, countBadge, goOn, openShop } from './shop'

export const folderTypes = ['Personal', 'Family', 'Work']

/** True for a shared wishlist that the user has not accepted yet. */
export const isWaiting = ({ status }: WishlistFolder) => status !== 'approved'

/** Back to the screen that a wish came from. */
function backFrom({ origin, item: { productId } }: Wish, companyid: string) {
  if (origin === 'Cart') goBackTo('cartitemslistpage', { companyid })
  else if (origin === 'Orderscreen') goBackTo('placingorderpage', { Companyid: companyid })
  else goBackTo('productdetails', { productID: productId, companyid })
}

/** The user's wishlists in a shop: to open one, or, with a `wish` in hand, to pick the one that it goes to. */
export function folders() {
  const { companyid, wish } = paramsOf('wishlistaddingfloder')
  const { ID } = openShop(companyid)
  const here = whileOpen()
  const screen = current.opened
  const form = reactive({ open: false, name: '', type: folderTypes[0]! })
  const { errors, check, clear } = fieldErrors(() => ({ name: form.name.trim() ? '' : 'Please enter a name' }))
  /** Wishlists that were created here: shown at once, even if the list was loaded before them. */
  const created = ref<WishlistFolder[]>([])
  const cart = cartOf(ID)
  const list = loaded(async () => {
    const me = user()
    return me ? ((await ecommerceService.getwishlistfolders(me.id, ID)).data ?? []) : []
  }, cart)
  /** Runs one action at a time; taps meanwhile do nothing. */
  const act = once((action: () => Promise<unknown>) => action())

  /** Puts a wish into a folder. One from the cart leaves the cart before that is shown again. */
  async function add(wanted: Wish, { id }: WishlistFolder) {
    if (wanted.attributes.length) await here(pause(VARIANT_REST))
    try {
      await addToFolder(ID, id, wanted)
    } catch (reason) {
      return alert(moveFailed(reason, 'on your wishlist'))
    } finally {
      void countBadge('wishes')
    }
    await alert('Product added to Wishlist')
    try {
      if (wanted.cartId !== undefined) await takeFromCart(ID, wanted.cartId)
    } catch {
      await alert('This is on your wishlist now, but may still be in your cart too.')
    }
    if (current.opened === screen) backFrom(wanted, ID)
  }
  const choose = (folder: WishlistFolder) =>
    wish ? add(wish, folder) : goOn('wishlist', { companyid: ID, folder: folder.id })

  async function create() {
    const me = user()
    if (!me) return registerPrompt(undefined, backToShop)
    const [name, type] = [form.name.trim(), form.type]
    if (!check()) return
    let folder: WishlistFolder
    try {
      const { data } = await cart.change(() => ecommerceService.wishlistfolderpost(me.id, ID, name, type))
      folder = { ...data, folderName: name, folderType: type, status: 'approved' }
    } catch (reason) {
      // it may be there all the same, or have come from another phone
      void list.load()
      return alert(refusalText(reason, 'Foldername Already Exist', 'This wishlist may be there all the same.'))
    }
    created.value.push(folder)
    Object.assign(form, { open: false, name: '' })
    clear()
    if (wish) await add(wish, folder)
  }

  /** Accepts or rejects a shared wishlist, and loads the list again. */
  async function answer(request: () => Promise<unknown>) {
    try {
      await cart.change(request)
    } catch (reason) {
      await alert(changeText(reason, 'This may have been done all the same.'))
    }
    void countBadge('wishes')
    await list.load()
  }

  const all = computed(() => list.data.value && unique([...list.data.value, ...created.value], 'id'))
  return reactive({
    picking: !!wish,
    form,
    errors,
    list,
    folders: all,
    /** A key that changes when rows move, so that they are drawn anew and a double tap cannot meet two of them. */
    places: computed(() => [form.open, ...(all.value ?? []).map(({ id, status }) => id + status)].join()),
    act,
    choose: (folder: WishlistFolder) => act(() => choose(folder)),
    create: () => act(create),
    approve: ({ id }: WishlistFolder) =>
      act(() => answer(() => ecommerceService.wishlistsharedfolderput(user()!.id, ID, id))),
    deny: ({ id }: WishlistFolder) =>
      act(async () => {
        if (await confirm('Are you sure you want to Deny this folder?'))
          await answer(() => ecommerceService.wishlistfoldersdelete(id))
      }),
  })
}
