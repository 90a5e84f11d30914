import { computed, reactive } from 'vue'
import type { Id } from '../../rules/ids'
import { ecommerceService } from '../../services/ecommerceservice'
import { alert } from '../../shell/dialogs'
import { paramsOf } from '../../shell/go'
import { locateOnce, watchPosition } from '../../shell/position'
import { loaded } from '../../shell/screen'
import { checkoutOf, type Checkout } from './checkout'
import { pickupStores } from './pickup'
import { deliverySettings, goOn, openShop, settingOf } from './shop'

const both = { inStorePickup: true, shipToAddress: true }

/** Whether an order is picked up at a store or delivered, and how. */
export function delivery() {
  const { ID } = openShop(paramsOf('deliverysection').companyid)
  const checkout = checkoutOf(ID)
  const settings = deliverySettings()
  const stores = pickupStores()
  // a shop that does not say what it offers is asked for both
  const offers = loaded(() =>
    ecommerceService.getdeliverytypedata(ID).then(
      ({ data }) => data ?? both,
      () => both,
    ),
  )
  void watchPosition()
  void locateOnce()

  /** The default first; one that offers nothing delivers */
  const ways = computed(() => {
    const { inStorePickup, shipToAddress } = offers.data.value ?? both
    const delivers = shipToAddress || !inStorePickup
    return [...(delivers ? (['delivery'] as const) : []), ...(inStorePickup ? (['pickup'] as const) : [])]
  })
  const toAddresses = (ProId: '1' | '2') => () => goOn('addresspage', { companyid: ID, ProId })

  return reactive({
    checkout,
    settings,
    stores,
    loading: offers.loading,
    ways,
    way: computed(() => ways.value.find((way) => way === checkout.way) ?? ways.value[0]),
    chosen: computed(() => settingOf(settings.data.value, checkout.setting)),
    userselectiondelivery(chosen: Checkout['way']) {
      checkout.way = chosen
    },
    selecting({ type }: { type: string }) {
      Object.assign(checkout, { way: 'delivery', setting: type })
    },
    checkedradio(store: Id) {
      Object.assign(checkout, { way: 'pickup', store })
    },
    async proceed() {
      if (!checkout.store) return alert('please select any one store pick up address to proceed')
      checkout.way = 'pickup'
      await goOn('placingorderpage', { Companyid: ID })
    },
    selectaddress: toAddresses('1'),
    Addaddress: toAddresses('2'),
  })
}
