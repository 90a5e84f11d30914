import { reactive } from 'vue'
import { ecommerceService } from '../../services/ecommerceservice'
import type { PickupStore } from '../../services/shop/records'
import { openModal } from '../../shell/dialogs'
import { whereDeviceIs } from '../../shell/position'
import { loaded } from '../../shell/screen'
import { shop } from './shop'
import StoreMap from './StoreMap.vue'

/** The stores at which orders of the shop on show can be picked up, with a map of each. */
export function pickupStores() {
  const { ID } = shop
  const [latitude, longitude] = whereDeviceIs()
  return reactive({
    ...loaded(() => ecommerceService.getstorepicupaddress(ID, longitude, latitude)),
    open: (store: PickupStore) => openModal(StoreMap, { store }),
  })
}
export type PickupStores = ReturnType<typeof pickupStores>
