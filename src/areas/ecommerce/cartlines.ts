import { computed, reactive, ref } from 'vue'
import { readAmount } from '../../rules/money'
import { linePrice, lineSums, piecesOf, shopNow, type LinePrice } from '../../rules/shopprices'
import { ecommerceService } from '../../services/ecommerceservice'
import type { CartLine } from '../../services/shop/records'
import { alert } from '../../shell/dialogs'
import { listen } from '../../shell/events'
import { changeText } from '../../shell/failures'
import { loaded, once } from '../../shell/screen'
import { user } from '../../shell/session'
import { cartOf } from './lines'
import { isActive, shop, showBadge } from './shop'

/**
 * The lines of the user's cart in the shop on show, with their prices and changes. `costOf` gives the price that is
 * sent with a new quantity; `more` is true if the quantity has grown.
 */
export function cartLines(costOf = ({ cost }: LinePrice, _more: boolean) => cost) {
  const { ID } = shop
  const cart = cartOf(ID)
  const now = shopNow()
  /** Counts the loads: each draws its rows anew, so that the second tap of a double tap meets no other line. */
  const loads = ref(0)
  /** The quantities that the server has, by line */
  const saved = new WeakMap<CartLine, number>()
  const waiting = new Set<CartLine>()

  const list = loaded(async () => {
    const me = user()
    if (!me) return []
    const { data } = await ecommerceService.getcartitemslist(me.id, ID)
    const lines = (data ?? [])
      .filter(isActive)
      .sort((a, b) => (a.cartId > b.cartId ? 1 : -1))
      .map((line) => {
        const { name = 'Unnamed product' } = line
        const productQuantity = readAmount(line.productQuantity)
        const shown = reactive({ ...line, name, productQuantity, quantity: piecesOf(line) }) as CartLine
        saved.set(shown, line.quantity)
        return shown
      })
    if (shop.ID === ID) void showBadge('cart', lines.length)
    loads.value++
    return lines
  }, cart)
  // an order empties the cart, even if its reply was lost
  listen('settled', list.load)
  listen('leftCart', list.load)
  const lines = computed(() => list.data.value ?? [])
  const priceOfLine = (line: CartLine) => linePrice(line, now)

  async function send(line: CartLine) {
    waiting.delete(line)
    const { quantity, cartId, userCartProductAttributes } = line
    const cost = costOf(priceOfLine(line), quantity > saved.get(line)!)
    await ecommerceService.putforcartlist(user()!.id, cartId, quantity, userCartProductAttributes, ID, cost)
    saved.set(line, quantity)
  }

  /** Shows a new quantity at once and saves it. Of several changes only the last is sent; a refused one is undone. */
  async function setQuantity(line: CartLine, quantity: number) {
    line.quantity = quantity
    if (waiting.has(line)) return
    waiting.add(line)
    try {
      await cart.change(() => send(line))
    } catch (reason) {
      if (waiting.has(line)) return
      void list.load()
      await alert(
        changeText(reason, 'The quantity may have changed all the same.', 'The quantity could not be changed.'),
      )
    }
  }

  const remove = once(async ({ cartId }: CartLine) => {
    try {
      await cart.change(() => ecommerceService.deleteformcartlist(user()!.id, cartId))
    } catch (reason) {
      const perhaps = 'This may have left your cart all the same.'
      void alert(changeText(reason, perhaps, 'This could not be taken out of your cart.'))
    }
    await list.load()
  })

  return reactive({
    now,
    /** The lines have come. */
    known: computed(() => !!list.data.value),
    lines,
    loads,
    priceOf: priceOfLine,
    sums: computed(() => lineSums(lines.value.map(priceOfLine))),
    /** Something can be bought. */
    sellable: computed(() => lines.value.some(({ productQuantity }) => productQuantity > 0)),
    /** The lines are known, and the server has what is shown. */
    settled: computed(() => !!list.data.value && !list.failed.value && !list.loading.on && !cart.busy),
    loading: list.loading,
    failed: list.failed,
    load: list.load,
    ready: list.ready,
    setQuantity,
    remove,
  })
}

export type CartLines = ReturnType<typeof cartLines>
