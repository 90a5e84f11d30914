/*
 * Builds the state and the actions for the screen of one order. The order is loaded into `detail`,
 * and its lines, sums, progress and whether it can be cancelled are all computed from there, so a
 * single reload refreshes them together. The shop's own setting for cancelling is loaded apart and
 * only has a say in whether cancelling is offered. Cancelling asks the user first and then goes
 * through `settle`, whose refused and unanswered outcomes offer to load the order again. Asking
 * for the invoice is independent of this and changes nothing in the loaded order.
 */
import { computed, reactive, watchEffect } from 'vue'
import { shopTime } from '../../rules/dates'
import { sameId, type Id } from '../../rules/ids'
import { readAmount, readCharge } from '../../rules/money'
import { couponOff, orderedPrice } from '../../rules/shopprices'
import { ecommerceService } from '../../services/ecommerceservice'
import type { ShopOrderDetails } from '../../services/shop/records'
import { alert, confirmCancel } from '../../shell/dialogs'
import { listen } from '../../shell/events'
import { changeText } from '../../shell/failures'
import { current, goBackTo, paramsOf, setTitle } from '../../shell/go'
import { loaded, once, whileOpen } from '../../shell/screen'
import { payOnce, settle } from '../../shell/settle'
import { serverText } from '../../shell/texts'
import { tellResult } from '../../ui/paymentresult'
import { isFinal, progressOf, roadOf } from './orderstatus'
import { openShop } from './shop'

/** The products of an order, with their prices on that day and the chosen variants. */
const linesOf = ({ listOrdersDetail, userOrderProductAttribute }: ShopOrderDetails) =>
  listOrdersDetail.map(({ product }) => {
    // Serves both for lines of the order and for attribute values, since both carry a `productId`.
    const ofProduct = ({ productId }: { productId?: Id }) => sameId(productId, product.productId)
    // Counts the line itself too, so 1 means that no other line has this product. With two lines
    // of product 7, `alone` is false for both, and an attribute without a cart id is then shown
    // under neither of them.
    const alone = listOrdersDetail.filter((line) => ofProduct(line.product)).length === 1
    return {
      product,
      price: orderedPrice(product),
      // an order can have two variants of a product; attributes without a line's id are clear only if there is just one
      attributes: (userOrderProductAttribute ?? []).filter((value) =>
        value.cartId && product.cartId ? sameId(value.cartId, product.cartId) : alone && ofProduct(value),
      ),
    }
  })

/**
 * Takes the lines as well as the order because the reduction is added up from the lines' prices,
 * while the other amounts are read from the order's record.
 */
function sumsOf({ orders }: ShopOrderDetails, lines: ReturnType<typeof linesOf>) {
  // Lines with `off` of 2, 0 and 3 give 5, and `discounted` becomes true; without lines the sum is
  // 0 and `discounted` is false.
  const off = lines.reduce((sum, { price }) => sum + price.off, 0)
  const { couponCode, coupon_discountUnit: unit, coupon_discountValue: value } = orders
  // A charge of 0 adds no row for delivery below, and a fee of 0 becomes undefined in the same
  // way.
  const shipping = readCharge(orders.shippingCharge)
  // Worked out from the net amount of the products and shown as a negative row, but only if the
  // order names a coupon code. The total is not calculated from these rows; it is read from the
  // order.
  const coupon = couponOff({ discountUnit: unit, discountValue: value }, orders.productNetAmount)
  return {
    sums: {
      original: readAmount(orders.baseGrandTotal),
      off,
      vat: readCharge(orders.vatTaxCharged),
      discounted: off !== 0,
    },
    more: [
      ...(shipping ? [{ label: 'Delivery Fee', amount: shipping }] : []),
      ...(couponCode ? [{ label: `Coupon ${couponCode}`, amount: -coupon }] : []),
    ],
    fee: readCharge(orders.kwFees) || undefined,
    total: readAmount(orders.grandTotal),
  }
}

/** One order: what it was, where it is, and the way to cancel it. */
export function orderdetails() {
  const { ID = '', companyid } = paramsOf('mcommorderdetails')
  const road = roadOf(current.name)
  const shop = openShop(companyid, road.inShop ? {} : { badges: [] })
  const company = shop.ID
  // Runs again when the shop's name arrives; until then the title is "My Order". Inside a shop's
  // account the title is left alone.
  if (!road.inShop) watchEffect(() => setTitle(shop.name || 'My Order'))
  const here = whileOpen()
  // An answer without `cancelReq` counts as false and takes the cancelling away. Only without an
  // answer does the value stay undefined, which `cancellable` treats differently from false.
  const cancels = loaded(async () => !!(await ecommerceService.getcancelorderstatus(company)).data?.cancelReq)
  const detail = loaded(async () => {
    const {
      orderpayment = {},
      listOrdersDetail = [],
      ...order
    } = (await ecommerceService.getorderdetails(company, ID)).data
    // Sums, progress and cancelling all read `orders` without a check, so an answer without it has
    // to fail as a whole here.
    if (!order.orders) throw new Error('an order without its record')
    // A line without a product has to go before `linesOf` reads the product's id and price.
    return { ...order, orderpayment, listOrdersDetail: listOrdersDetail.filter(({ product }) => product) }
  })
  // A settled payment or cancellation may have changed this order, so it is read again.
  listen('settled', detail.load)

  const lines = computed(() => detail.data.value && linesOf(detail.data.value))

  // Needs a loaded order: `detail.data.value` is read without a check once the user has confirmed.
  const cancelorder = payOnce(async () => {
    const question = await here(serverText('cancelOrder', 'Do you want to cancel this order?'))
    if (!(await confirmCancel('order', question))) return
    const { orders, orderpayment } = detail.data.value!
    // a cancellation without an answer may have been made, so the order is loaded again
    const look = { Ok: detail.load }
    // The same amount and name go to `settle` and to the message about the result, so both speak
    // of the same order.
    const sent = { amount: orders.grandTotal, whom: `Order ${orderpayment.transactionId ?? ''}` }
    await settle(
      () => ecommerceService.putcancelorder(ID, shopTime()),
      (outcome, stayed) =>
        tellResult(outcome, stayed, {
          ...sent,
          headings: { done: 'Order cancelled', refused: 'Order not cancelled' },
          done: { 'My Orders': () => goBackTo(road.list, { companyid: company }) },
          refused: () => look,
          unanswered: look,
        }),
      {
        sent,
        isOrder: true,
        // No field of the server's answer is looked at to decide whether the cancellation was
        // done.
        isDone: () => true,
        perhaps: 'Your order may have been cancelled all the same: please look at it before you try again.',
      },
    )
  })

  // Sends for the invoice and then only shows a message, as the invoice itself is not returned to
  // the screen.
  const generate = once(async () => {
    try {
      await here(ecommerceService.getinvoive(company, ID))
    } catch (reason) {
      // The wording depends on the reason: one text admits that the invoice may have gone out, the
      // other says that it did not. Returning here keeps the success message from following.
      return alert(changeText(reason, 'The invoice may have been sent all the same.', 'The invoice could not be sent.'))
    }
    await alert(await serverText('generateEmailInvoice', 'The invoice was sent to your e-mail address.'))
  })

  // `sums` can rely on `lines` being there, because both are computed from the same `detail` and
  // are undefined until it is loaded.
  return reactive({
    inShop: road.inShop,
    detail,
    lines,
    sums: computed(() => detail.data.value && sumsOf(detail.data.value, lines.value!)),
    progress: computed(
      () => detail.data.value && progressOf(detail.data.value.orders.status, !!detail.data.value.storeaddress),
    ),
    /** Whether the order can still be cancelled; while the shop's settings are unknown, its status alone decides */
    cancellable: computed(
      () => !!detail.data.value && !isFinal(detail.data.value.orders.status) && cancels.data.value !== false,
    ),
    cancelorder,
    generate,
  })
}
