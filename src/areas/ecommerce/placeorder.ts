import { reactive } from 'vue'
import { ecommerceService } from '../../services/ecommerceservice'
import type { CartLine, OrderUser } from '../../services/shop/records'
import { goToCompanyPage } from '../../shell/companypages'
import { pageBehindShop } from './road'
import { alert, openMessage } from '../../shell/dialogs'
import { go, paramsOf } from '../../shell/go'
import { log } from '../../shell/log'
import { locateOnce } from '../../shell/position'
import { once } from '../../shell/screen'
import { user } from '../../shell/session'
import { sayWaiting, settle, underWay, type Outcome } from '../../shell/settle'
import { serverTexts } from '../../shell/texts'
import { endCheckout } from './checkout'
import { cartOf, folderPicker, wishOf } from './lines'
import { shopOrder } from './order'
import { orderBasis } from './orderbasis'
import { pickupStores } from './pickup'
import { askForQuote } from './quote'
import { backToShop, countBadge, goOn } from './shop'

const noAnswer =
  'No answer arrived. Your order may have gone through all the same: please look at "My Orders" before you order again.'

/** The last look at what is ordered, shipped and paid, and the order itself. */
export function placeorder() {
  const basis = orderBasis(paramsOf('placingorderpage').Companyid)
  const { ID, cart, checkout } = basis
  const me = user()!
  const stores = pickupStores()
  const toFolder = folderPicker()
  const texts = serverTexts({ placeOrderAlert: 'Your order has been placed.' })
  void locateOnce()

  /** Who gets the order, or what is still to be chosen. */
  function recipient(): OrderUser | string {
    if (basis.way === 'delivery' && checkout.address) return checkout.address
    if (basis.way !== 'pickup') return 'please select any one type'
    if (!checkout.store) return 'please select store pickup'
    return {
      userId: me.id,
      userName: me.endUserName ?? '',
      email: me.endUserEmailAddr ?? '',
      phone: me.mobileNum ?? '',
      fax: 'NA',
    }
  }

  /** Tells of credits that can be spent at certain merchants only. */
  async function tellRestricted(html: string, stayed: () => boolean) {
    const ways = {
      'Available Merchants': () => go('restrictedompanieslist'),
      'Company page': () => goToCompanyPage(ID, pageBehindShop()),
      Close: () => {},
    }
    const answer = await openMessage({ html, buttons: Object.keys(ways) })
    if (answer) await ways[answer as keyof typeof ways]()
    else if (stayed()) backToShop()
  }

  async function tell(outcome: Outcome<void>, stayed: () => boolean) {
    if (outcome.is === 'unanswered') return alert(outcome.message)
    if (outcome.is === 'refused' && outcome.type === 'RestrictedWallet') return tellRestricted(outcome.message, stayed)
    const words = outcome.is === 'done' ? texts.placeOrderAlert : outcome.message
    await alert(words || 'Your order was refused.')
    if (stayed()) backToShop()
  }

  const purchacepro = once(async () => {
    if (underWay.value) return sayWaiting()
    if (!basis.ready) return
    const to = recipient()
    const { bought } = checkout
    if (typeof to === 'string') return alert(to)
    const order = shopOrder({
      lines: cart.lines,
      now: cart.now,
      fees: basis.status.data!,
      coupon: basis.coupon,
      bought,
      user: to,
      delivery: basis.delivery,
      store: basis.way === 'pickup' ? checkout.store : undefined,
      companyName: basis.company!,
    })
    await settle(
      () => ecommerceService.purchaceproduct(ID, order),
      (outcome, stayed) => {
        if (outcome.is === 'done') {
          endCheckout(ID)
          if (order.checkOutFrom === 'buynow')
            cartOf(ID)
              .change(() => ecommerceService.deleteformcartlist(me.id, bought!.cartId))
              .catch(() => log.error('what was bought at once still lies in the cart'))
          void countBadge('cart')
        }
        return tell(outcome, stayed)
      },
      { isDone: () => true, noAnswer },
    )
  })

  return reactive({
    basis,
    stores,
    editdeliverytype: () => goOn('deliverysection', { companyid: ID }),
    gotoprodutsdetail: ({ productId }: CartLine) =>
      goOn('placeorderproductdetails', { productID: productId, companyid: ID }),
    addtowishlist: (line: CartLine) => toFolder(wishOf(line, 'Orderscreen', cart.now)),
    moving: toFolder.busy,
    enquire: (line: CartLine) => askForQuote(line, 'Cart'),
    promotioncouponpage: () => goOn('promotionpage', { CompanyId: ID }),
    wallet: () => go('mainwallet'),
    purchacepro,
    backToShop,
  })
}
