import { computed, reactive, ref, watchEffect } from 'vue'
import { rounded } from '../../rules/money'
import { ecommerceService } from '../../services/ecommerceservice'
import type { ShopCoupon } from '../../services/shop/records'
import { alert } from '../../shell/dialogs'
import { failureText, noConnection } from '../../shell/failures'
import { current, goBackTo, paramsOf, setTitle } from '../../shell/go'
import { loaded, once, whileOpen } from '../../shell/screen'
import { user } from '../../shell/session'
import type { StateName } from '../../shell/states'
import { cartLines } from './cartlines'
import { checkoutOf } from './checkout'
import { openShop, shop } from './shop'

interface CouponsSettings {
  /** The shop */
  company: () => string | undefined
  /** A typed code is sent in capitals */
  capitals?: boolean
  /** The text below a coupon that needs a larger order */
  above: string
}

const unknown = 'This code is not known here.'
const above = 'Applicable on orders above   $'

/** The settings by the state that shows the coupons */
const screens: { [K in StateName]?: CouponsSettings } = {
  promotionpage: { company: () => paramsOf('promotionpage').CompanyId, capitals: true, above },
  mcommpromotionalcouponslist: {
    company: () => paramsOf('mcommpromotionalcouponslist').companyid,
    above: 'Applicable on Orders above   $',
  },
}

/** The coupons of a shop that the user has not used yet: one is picked, or its code typed, for the order. */
export function coupons() {
  const settings = screens[current.name as StateName]!
  const { ID } = openShop(settings.company(), { badges: ['wishes'] })
  watchEffect(() => setTitle(shop.name || 'Coupons'))
  const me = user()!
  const here = whileOpen()
  const checkout = checkoutOf(ID)
  delete checkout.coupon
  const list = loaded(async () => (await ecommerceService.getcouponscodelistbyid(ID, me.id)).data ?? [])
  const code = ref('')
  /** Why the typed code cannot be used */
  const problem = ref('')
  /** The cart whose sum decides if a coupon can be used; an empty cart refuses none. */
  const cart = cartLines()
  const isTooSmall = ({ minimumOrderValue }: ShopCoupon) =>
    cart.lines.length > 0 && rounded(cart.sums.base) < minimumOrderValue
  /** Waits for the cart, and says so if it could not be loaded. */
  async function cartKnown() {
    await here(cart.ready())
    if (cart.failed) await alert(noConnection)
    return !cart.failed
  }

  function take(coupon: ShopCoupon) {
    checkout.coupon = coupon
    goBackTo('placingorderpage', { Companyid: ID })
  }

  return reactive({
    list,
    problem,
    code: computed({
      get: () => code.value,
      set(text) {
        code.value = settings.capitals ? text.toUpperCase() : text
        problem.value = ''
      },
    }),
    /** The order value that a coupon needs, if the order is below it */
    noticeOf: (coupon: ShopCoupon) => (isTooSmall(coupon) ? settings.above + coupon.minimumOrderValue : ''),
    pick: once(async (coupon: ShopCoupon) => {
      if ((await cartKnown()) && !isTooSmall(coupon)) take(coupon)
    }),
    Applyingcoupon: once(async () => {
      const typed = code.value.trim()
      if (!typed) return void (problem.value = 'Please enter a code')
      if (!(await cartKnown())) return
      // a code is part of the request's path, which cannot hold these
      if (typed === '.' || typed === '..') return void (problem.value = unknown)
      try {
        const [coupon] = (await here(ecommerceService.getcouponcodestatus(ID, me.id, typed))).data
        if (!coupon) problem.value = unknown
        else if (isTooSmall(coupon)) problem.value = above + coupon.minimumOrderValue
        else take(coupon)
      } catch (reason) {
        await alert(`"${failureText(reason, 'This code cannot be used.')}"`)
      }
    }),
  })
}
