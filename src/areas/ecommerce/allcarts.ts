/*
 * Loads the carts that the user has in different shops and reloads them when an order settles or a
 * cart is left. Opening an entry logs the visit, enters the shop through `intoShop` and hands the
 * resulting preferences to the cart page.
 */
import { ecommerceService } from '../../services/ecommerceservice'
import { eventPage, flurryService } from '../../services/flurryservice'
import type { ShopCartEntry } from '../../services/shop/records'
import { intoShop } from './road'
import { listen } from '../../shell/events'
import { go } from '../../shell/go'
import { loaded } from '../../shell/screen'
import { user } from '../../shell/session'
import { reactive } from 'vue'

/** The shops in which the user has put something into a cart. */
export function allcarts() {
  const carts = loaded(() => ecommerceService.getdatashoppingcart(user()!.id))
  // an order empties its cart
  listen('settled', carts.load)
  listen('leftCart', carts.load)
  return reactive({
    carts,
    open({ companyId, companyName }: ShopCartEntry) {
      flurryService.logEvent(`My Shopping Cart -${companyName}`, eventPage())
      // The mark 'entered' is what the rules in `shopBack` look for to lead back to the list of
      // all carts.
      const preferences = intoShop(companyId, companyName, { enterningfrommyshoppingcart: 'entered' })
      return go('newcartitemslistpage', { companyid: companyId }, { preferences })
    },
  })
}
