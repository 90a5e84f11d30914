import { computed, reactive, watch } from 'vue'
import { sameId, type Id } from '../../rules/ids'
import { readAmount, rounded } from '../../rules/money'
import { couponOff, orderTotal } from '../../rules/shopprices'
import { categoriesService } from '../../services/categoriesservice'
import { ecommerceService } from '../../services/ecommerceservice'
import type { DeliverySetting } from '../../services/shop/records'
import { walletBalance } from '../../shell/balance'
import { alert } from '../../shell/dialogs'
import { failureText } from '../../shell/failures'
import { loaded, whileOpen } from '../../shell/screen'
import { user } from '../../shell/session'
import { addressChanges } from './addressform'
import { cartLines } from './cartlines'
import { checkoutOf, followAddress, forgetAddress, type Checkout } from './checkout'
import { cartOf } from './lines'
import { deliverySettings, deliveryWays, openShop, settingOf, shopStatus } from './shop'

/** The chosen coupon, which the server confirms first, and again whenever the cart has changed. */
function couponCheck(ID: Id, checkout: Checkout) {
  const here = whileOpen()
  const check = loaded(async () => {
    const { coupon } = checkout
    if (!coupon) return undefined
    try {
      const { data } = await here(ecommerceService.postforcopunvalidaity(ID, coupon.id, coupon.couponCode, user()!.id))
      if (data === 'valid') return coupon
    } catch (reason) {
      void alert(`Your coupon does not count yet. ${failureText(reason, 'It could not be checked.')}`)
      throw reason
    }
    if (checkout.coupon === coupon) delete checkout.coupon
    return undefined
  })
  watch(
    () => cartOf(ID).busy,
    (busy) => busy || void check.load(),
    { flush: 'sync' },
  )
  return {
    check,
    /** The coupon, if it is still chosen, confirmed and gives a discount; otherwise the order is sent without it. */
    counting: computed(() => {
      const { coupon } = checkout
      // a coupon whose discount is missing counts too: the total is then unknown, and nobody pays the full price by
      // mistake
      const counts = coupon && !check.failed.value && check.data.value === coupon && couponOff(coupon, 1) !== 0
      return counts ? coupon : undefined
    }),
  }
}

/** Loads the address of a delivery, which may have been changed or deleted on another phone since it was chosen. */
function recipientOf(ID: Id, checkout: Checkout) {
  const here = whileOpen()
  return loaded(async () => {
    const id = checkout.address?.addressId
    if (checkout.way !== 'delivery' || id === undefined) return
    const { data } = await here(ecommerceService.getuseraddressformecommerce(ID, user()!.id))
    const found = data?.find((address) => sameId(address.id, id))
    if (found) followAddress(ID, found)
    else forgetAddress(ID, id)
  }, addressChanges)
}

/** The data that an order in a shop needs, and its total with all choices. */
export function orderBasis(shop: Id | undefined) {
  const opened = openShop(shop, { badges: ['wishes'] })
  const { ID } = opened
  const checkout = checkoutOf(ID)
  const cart = cartLines((price, more) => (more ? price.cost : price.due))
  const status = shopStatus()
  const settings = deliverySettings()
  const ways = deliveryWays()
  // loaded before the order, so that the order needs no further request that leaving the screen would stop
  const company = loaded(async () => (await categoriesService.CommcustIdForName(ID)).message ?? opened.name)
  const recipient = recipientOf(ID, checkout)
  const { check, counting } = couponCheck(ID, checkout)

  /** How the order reaches the user: pickup if the shop delivers nothing, even if an address was chosen. */
  const way = computed(() => (ways.data.value?.[0] === 'pickup' ? 'pickup' : checkout.way))
  const needed = computed(() => [status, settings, ways, company, ...(way.value === 'delivery' ? [recipient] : [])])
  const delivery = computed(() =>
    way.value === 'delivery' ? settingOf(settings.data.value, checkout.setting) : undefined,
  )
  const total = computed(
    () =>
      status.data.value &&
      settings.data.value &&
      orderTotal(cart.sums, status.data.value, delivery.value ? readAmount(delivery.value.value) : 0, counting.value),
  )
  const balance = walletBalance()

  return reactive({
    ID,
    checkout,
    cart,
    status,
    settings,
    /** The shop's whole name */
    company: company.data,
    way,
    recipient,
    delivery,
    total,
    balance,
    /** How many credits the wallet is short of, once that is known */
    missing: computed(() => Math.max(0, rounded((total.value?.total ?? 0) - (balance.value ?? Infinity)))),
    /** The coupon whose discount is in the total */
    coupon: counting,
    check,
    /** True if something that an order needs could not be loaded */
    failed: computed(() => cart.failed || needed.value.some(({ failed }) => failed.value)),
    /** Asks again for what has failed */
    load: () => Promise.all([cart.failed && cart.load(), ...needed.value.map(({ ready }) => ready())]),
    /** True if the server has all changes, every figure is known, and the shop is selling */
    ready: computed(
      () =>
        cart.settled &&
        cart.sellable &&
        Number.isFinite(total.value?.total) &&
        status.data.value?.storeOpened === true &&
        !(checkout.coupon && check.loading.on) &&
        !needed.value.some(({ loading, failed }) => loading.on || failed.value),
    ),
    choose({ type }: DeliverySetting) {
      Object.assign(checkout, { way: 'delivery', setting: type })
    },
    dropCoupon() {
      delete checkout.coupon
    },
  })
}
export type OrderBasis = ReturnType<typeof orderBasis>
