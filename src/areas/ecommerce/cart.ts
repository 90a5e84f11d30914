/*
 * Joins the cart's lines with the shop's status to a total, and decides from both whether the
 * checkout may begin. The lines do their own loading and saving; from here a line can be opened,
 * put on a wishlist or asked about.
 */
import { computed, reactive, watchEffect } from 'vue'
import { cartTotal } from '../../rules/shopprices'
import type { CartLine } from '../../services/shop/records'
import { paramsOf, setTitle } from '../../shell/go'
import { cartLines } from './cartlines'
import { beginCheckout } from './checkout'
import { folderPicker, wishOf } from './lines'
import { askForQuote } from './quote'
import { backToShop, goOn, openShop, shopStatus } from './shop'

/** The user's cart in one shop, its price, and the way to the checkout. */
export function cart() {
  // The shop is opened first, since `cartLines` takes its id from the shop on show.
  const { ID } = openShop(paramsOf('cartitemslistpage').companyid, { badges: ['wishes'] })
  const lines = cartLines()
  const status = shopStatus()
  const toFolder = folderPicker()
  watchEffect(() => setTitle(lines.lines.length ? `Shopping Cart (${lines.lines.length})` : 'Shopping Cart'))

  const total = computed(() => status.data.value && cartTotal(lines.sums, status.data.value))
  // A status that is unknown or failed to load counts as not open.
  const isOpen = computed(() => !status.failed.value && status.data.value?.storeOpened === true)
  return reactive({
    cart: lines,
    status,
    moving: toFolder.busy,
    total,
    /** True if the shop is open, every price is known, and something can be bought */
    ready: computed(() => isOpen.value && lines.settled && lines.sellable && Number.isFinite(total.value?.total)),
    open: ({ productId }: CartLine) => goOn('fromcartproductdetails', { productID: productId, companyid: ID }),
    wish: (line: CartLine) => toFolder(wishOf(line, 'Cart', lines.now)),
    enquire: (line: CartLine) => askForQuote(line, 'Cart'),
    async checkout() {
      // Comes before the move, so that the delivery page finds a fresh record without the product
      // of an earlier "Buy Now".
      beginCheckout(ID, { from: 'cart' })
      await goOn('deliverysection', { companyid: ID })
    },
    backToShop,
  })
}
