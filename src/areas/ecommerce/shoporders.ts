/*
 * Pages through the user's orders in one shop, for two screen names. The name on show selects a
 * road, which decides whether badges are counted, whether the title is set here and which details
 * screen opens.
 */
import { reactive, watchEffect } from 'vue'
import type { Id } from '../../rules/ids'
import { ecommerceService } from '../../services/ecommerceservice'
import type { ShopOrderEntry } from '../../services/shop/records'
import { listen } from '../../shell/events'
import { current, paramsOf, setTitle } from '../../shell/go'
import { user } from '../../shell/session'
import { pagedList } from '../../ui/pagedlist'
import { roadOf } from './orderstatus'
import { goOn, openShop } from './shop'

/** What the user has ordered in one shop, the latest first. */
export function shoporders() {
  const road = roadOf(current.name)
  // With no badges, openShop neither counts the cart nor listens for settled orders.
  const shop = openShop(paramsOf('mcommorderlist').companyid, road.inShop ? {} : { badges: [] })
  // Taken once, since `shop` is shared and changes when another shop opens.
  const { ID } = shop
  if (!road.inShop) watchEffect(() => setTitle(shop.name || 'My Orders'))

  const list = pagedList<ShopOrderEntry, Id>({
    request: (company, page, limit) => ecommerceService.getorderslistwithlimit(company, user()!.id, page, limit),
    limit: 20,
    oneOfEach: 'id',
  })
  void list.open(ID)
  // an order may have been cancelled
  listen('settled', list.again)

  return reactive({
    list,
    inShop: road.inShop,
    open: ({ id }: ShopOrderEntry) => goOn(road.order, { ID: id, companyid: ID }),
  })
}
