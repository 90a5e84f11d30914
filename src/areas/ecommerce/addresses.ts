/*
 * Runs the list of a user's delivery addresses for one shop, in two roles: choosing where an order
 * goes, or just managing the addresses. The current state's name picks the settings, and a `next`
 * step among them marks the choosing role. The list, the form for a new address and deletion share
 * `addressChanges`, while the checkout remembers which address was chosen. Questions to the user
 * go through `here`, so that the steps after them belong to a screen that is still open.
 */
import { computed, reactive } from 'vue'
import { sameId } from '../../rules/ids'
import { ecommerceService } from '../../services/ecommerceservice'
import type { DeliveryAddress } from '../../services/shop/records'
import { alert, confirm } from '../../shell/dialogs'
import { changeText } from '../../shell/failures'
import { current, kept, paramsOf } from '../../shell/go'
import { locateOnce, watchPosition } from '../../shell/position'
import { loaded, once, whileOpen } from '../../shell/screen'
import { user } from '../../shell/session'
import type { StateName } from '../../shell/states'
import { serverTexts } from '../../shell/texts'
import { addressChanges, addressForm } from './addressform'
import { checkoutOf, forgetAddress, shipTo } from './checkout'
import { goOn, openShop, shop } from './shop'

interface AddressesSettings {
  /** Opens the next screen after an address was chosen or saved; absent where the list is only managed */
  next?: () => unknown
  edit: (address: DeliveryAddress) => unknown
}

/** The settings by the state that shows the list */
const screens: { [K in StateName]?: AddressesSettings } = {
  addresspage: {
    // The shop's id is read when the function runs, not when this table is built, so it is that of
    // the shop open at that time.
    next: () => goOn('placingorderpage', { Companyid: shop.ID }),
    edit: (address) => goOn('editaddresspage', { companyid: shop.ID, addressID: address.id, address }),
  },
  mcommaddresslist: {
    edit: (address) => goOn('mcommaddressedit', { companyid: shop.ID, addressID: address.id, address }),
  },
}

/** The addresses that a shop delivers to for the user: one is chosen, changed or deleted, or a new one added. */
export function addresses() {
  const { companyid, ProId } = paramsOf('addresspage')
  const { ID } = openShop(companyid)
  // The state on show must have an entry in `screens`; a further state that uses this list needs
  // one too, or this line throws.
  const { next, edit } = screens[current.name as StateName]!
  const me = user()!
  const here = whileOpen()
  const checkout = checkoutOf(ID)
  // A product id from the parameters decides the tab first; without one it is '' when choosing and
  // '1' when managing. A kept view goes before both.
  const view = reactive(kept('view', () => ({ tab: ProId ?? (next ? '' : '1') })))
  // The server's order is turned round, so its last address comes first. A reply without data
  // gives an empty list.
  const list = loaded(
    async () => ((await ecommerceService.getuseraddressformecommerce(ID, me.id)).data ?? []).toReversed(),
    addressChanges,
  )
  const words = serverTexts({
    shippingAddressEditAlert: 'Do you want to change this address?',
    shippingAddressDeleteAlert: 'Do you want to delete this address?',
  })
  void watchPosition()
  void locateOnce()

  /** The address that the order is to go to */
  const chosen = computed(() => list.data.value?.find(({ id }) => sameId(checkout.address?.addressId, id)))

  return reactive({
    view,
    list,
    form: addressForm({
      ID,
      saved: next ?? (() => goOn('mcommaddresslist', { companyid: ID })),
      // A failed save may still have reached the server, so the list is read again.
      failed: () => list.load(),
    }),
    marked: computed(() => chosen.value ?? (next ? undefined : list.data.value?.[0])),
    // An address without a street or city never reaches the checkout from here: the user is told
    // and sent to edit it. A complete one is handed to the checkout before the next screen opens,
    // which needs it there.
    async deliverytoaddressradio(address: DeliveryAddress) {
      if (!address.street2 || !address.city) {
        await here(alert('This address has no street or no city. Please complete it first.'))
        return edit(address)
      }
      shipTo(ID, address)
      return next?.()
    },
    async editingtheaddress(address: DeliveryAddress) {
      if (await here(confirm(words.shippingAddressEditAlert))) await edit(address)
    },
    deletetheaddress: once(async ({ id }: DeliveryAddress) => {
      if (!(await here(confirm(words.shippingAddressDeleteAlert)))) return
      try {
        // The checkout forgets the address only after the server has deleted it; a failure skips
        // that step.
        await addressChanges.change(() => ecommerceService.deleteaddress(id))
        forgetAddress(ID, id)
      } catch (reason) {
        void alert(changeText(reason, 'This address may be gone all the same.', 'This address could not be deleted.'))
      }
      // Runs after success and failure alike, since a failed deletion may have taken effect. The
      // alert is not awaited, so the list does not wait for it to be closed.
      await list.load()
    }),
  })
}
