/*
 * Lets the user choose between pickup and delivery and writes each choice straight into the shop's
 * checkout record, which the later order pages share. Pickup goes on to the order at once, while
 * delivery goes through the addresses first.
 */
import { computed, reactive } from 'vue'
import type { Id } from '../../rules/ids'
import { alert } from '../../shell/dialogs'
import { paramsOf } from '../../shell/go'
import { locateOnce, watchPosition } from '../../shell/position'
import { fieldErrors } from '../../ui/fielderrors'
import { checkoutOf, type Checkout } from './checkout'
import { pickupStores } from './pickup'
import { bothWays, deliverySettings, deliveryWays, goOn, openShop, settingOf } from './shop'

/** Whether an order is picked up at a store or delivered, and how. */
export function delivery() {
  const { ID } = openShop(paramsOf('deliverysection').companyid)
  const checkout = checkoutOf(ID)
  const settings = deliverySettings()
  const stores = pickupStores()
  const offered = deliveryWays()
  // Until the shop's offer has loaded, both ways are shown.
  const ways = computed(() => offered.data.value ?? bothWays)
  void watchPosition()
  void locateOnce()

  // An empty text means no error, so the check passes as soon as a store is chosen.
  const { errors, check } = fieldErrors(() => ({ store: checkout.store ? '' : 'Please choose a store' }))

  const toAddresses = (ProId: '1' | '2') => () => goOn('addresspage', { companyid: ID, ProId })

  return reactive({
    checkout,
    errors,
    settings,
    stores,
    loading: offered.loading,
    ways,
    way: computed(() => ways.value.find((way) => way === checkout.way) ?? ways.value[0]),
    chosen: computed(() => settingOf(settings.data.value, checkout.setting)),
    // Changes only the way; a store or setting that was chosen before stays in the record.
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
      if (!check()) return alert('please select any one store pick up address to proceed')
      // The way on show may be just the first one offered, which is never written to the checkout,
      // so it is set here before the order page reads it.
      checkout.way = 'pickup'
      await goOn('placingorderpage', { Companyid: ID })
    },
    selectaddress: toAddresses('1'),
    Addaddress: toAddresses('2'),
  })
}
