import { reactive, ref, watch, watchEffect } from 'vue'
import { ecommerceService } from '../../services/ecommerceservice'
import type { CartLine, OrderUser } from '../../services/shop/records'
import { goToCompanyPage } from '../../shell/companypages'
import { pageBehindShop } from './road'
import { alert } from '../../shell/dialogs'
import { go, kept, paramsOf, setTitle } from '../../shell/go'
import { log } from '../../shell/log'
import { openMenu } from '../../shell/menus'
import { locateOnce } from '../../shell/position'
import { whileOpen } from '../../shell/screen'
import { user } from '../../shell/session'
import { payOnce, settle, underWay } from '../../shell/settle'
import { serverTexts } from '../../shell/texts'
import { fieldErrors } from '../../ui/fielderrors'
import { creditWays, stay, tellResult, type Ways } from '../../ui/paymentresult'
import { forgetOrdered } from './bought'
import { checkoutEnd } from './checkout'
import { cartOf, folderPicker, takeFromCart, wishOf } from './lines'
import { shopOrder } from './order'
import { orderBasis } from './orderbasis'
import { pickupStores } from './pickup'
import { askForQuote } from './quote'
import { afterOrder, backToShop, goOn } from './shop'

const perhaps = 'Your order may have gone through all the same: please look at "My Orders" before you order again.'

/** The last step of the checkout: shows what is ordered, how it is shipped and paid, and sends the order. */
export function placeorder() {
  const basis = orderBasis(paramsOf('placingorderpage').Companyid)
  const { ID, cart, checkout } = basis
  // nobody orders before they could read from whom
  watchEffect(() => basis.company && setTitle(`Your Order at ${basis.company}`))
  const me = user()!
  const stores = pickupStores()
  const toFolder = folderPicker()
  const texts = serverTexts({ placeOrderAlert: 'Your order has been placed.' })
  void locateOnce()

  /** The message for a choice that is missing before the order can be sent */
  function missing() {
    if (basis.way === 'delivery') return checkout.address ? '' : 'Please choose an address'
    if (basis.way !== 'pickup') return 'please select any one type'
    return checkout.store ? '' : 'please select store pickup'
  }
  const { errors, check } = fieldErrors(() => ({ recipient: missing() }))
  const collector: OrderUser = {
    userId: me.id,
    userName: me.endUserName ?? '',
    email: me.endUserEmailAddr ?? '',
    phone: me.mobileNum ?? '',
    fax: 'NA',
  }

  /** True once the order is placed: its lines are no longer shown then */
  const placed = ref(false)
  const here = whileOpen()
  const view = kept('view', () => ({ ended: false }))
  /**
   * Steps past the whole checkout if the cart holds nothing more to order. To find that out may take a while, and closes
   * no menu that was opened meanwhile.
   */
  async function leaveEnded() {
    await here(cart.ready())
    if (cart.known && !cart.sellable && !openMenu.value) await afterOrder['Continue Shopping']()
  }
  if (view.ended) void leaveEnded()
  // A payment still waits for its answer, and it may be the order that was sent from here. What was ordered leaves the cart
  // only after that, and then it is known whether anything is left to order here.
  if (underWay.value) {
    // so that it is looked up too if the user goes on to another screen now and steps back here after the answer
    view.ended = true
    watch(underWay, () => here(cartOf(ID).settled()).then(cart.load).then(leaveEnded), { once: true })
  }
  function refusedWays(type: string | undefined): Ways {
    if (type === 'RestrictedWallet')
      return { ...creditWays(type), 'Company page': () => goToCompanyPage(ID, pageBehindShop()), Close: stay }
    return { ...(type === 'creditsNotAvailable' && creditWays(type)), 'Continue Shopping': backToShop }
  }

  const sendOrder = payOnce(async () => {
    if (!basis.ready) return
    if (!check()) return alert(missing())
    const { bought } = checkout
    const order = shopOrder({
      lines: cart.lines,
      now: cart.now,
      fees: basis.status.data!,
      coupon: basis.coupon,
      bought,
      user: basis.way === 'delivery' ? checkout.address! : collector,
      delivery: basis.delivery,
      store: basis.way === 'pickup' ? checkout.store : undefined,
      companyName: basis.company!,
    })
    const endCheckout = checkoutEnd(ID)
    const sent = { amount: order.grandTotal, whom: `to ${order.companyName}` }
    await settle(
      () => ecommerceService.purchaceproduct(ID, order),
      (outcome, stayed) => {
        if (outcome.is !== 'refused') view.ended = true
        if (outcome.is === 'done') {
          endCheckout()
          forgetOrdered(ID, order)
          if (order.checkOutFrom === 'buynow')
            takeFromCart(ID, bought!.cartId).catch(() => log.error('what was bought at once still lies in the cart'))
        }
        placed.value = outcome.is === 'done'
        return tellResult(outcome, stayed, {
          ...sent,
          headings: { done: 'Order placed', refused: 'Order not placed' },
          words: placed.value ? texts.placeOrderAlert : undefined,
          done: afterOrder,
          refused: refusedWays,
          unanswered: { 'My Orders': () => goOn('mcommorderlist', { companyid: ID }), Ok: leaveEnded },
        })
      },
      { sent, isOrder: true, isDone: () => true, perhaps },
    )
  })

  return reactive({
    basis,
    errors,
    stores,
    editdeliverytype: () => goOn('deliverysection', { companyid: ID, bought: checkout.bought?.productId }),
    openProduct: ({ productId }: CartLine) => goOn('placeorderproductdetails', { productID: productId, companyid: ID }),
    addtowishlist: (line: CartLine) => toFolder(wishOf(line, 'Orderscreen', cart.now)),
    moving: toFolder.busy,
    enquire: (line: CartLine) => askForQuote(line, 'Cart'),
    promotioncouponpage: () => goOn('promotionpage', { CompanyId: ID }),
    wallet: () => go('mainwallet'),
    sendOrder,
    placed,
    backToShop,
    /** With nothing left in the cart there is no checkout to come back to. */
    leaveEmpty: afterOrder['Continue Shopping'],
  })
}
