import { shopTime } from '../../rules/dates'
import { sameId, type Id } from '../../rules/ids'
import { money, readAmount } from '../../rules/money'
import { linePrice, lineSums, orderTotal, type ShopFees } from '../../rules/shopprices'
import type { CartLine, DeliverySetting, OrderUser, ShopCoupon, ShopOrder } from '../../services/shop/records'
import type { Checkout } from './checkout'

interface Ordered {
  lines: CartLine[]
  /** The time for which the lines were priced */
  now: number
  fees: ShopFees
  /** The coupon whose discount counts */
  coupon?: ShopCoupon
  bought?: Checkout['bought']
  user: OrderUser
  /** None where the order is picked up at a store */
  delivery?: DeliverySetting
  store?: Id
  companyName: string
}

/** The order of all lines in stock, with the sums that the screen shows. */
export function shopOrder({
  lines: all,
  now,
  fees,
  coupon,
  bought,
  user,
  delivery,
  store,
  companyName,
}: Ordered): ShopOrder {
  const lines = all.filter(({ productQuantity }) => productQuantity > 0)
  const sums = lineSums(lines.map((line) => linePrice(line, now)))
  const shippingCharge = delivery ? readAmount(delivery.value) : 0
  const { net, subtotal, fee, total } = orderTotal(sums, fees, shippingCharge, coupon)
  // the line of "Buy Now" may have been removed from the cart
  const atOnce = bought && lines.some(({ cartId }) => sameId(cartId, bought.cartId)) ? bought : undefined
  return {
    user,
    stripeDTO: null,
    paymentType: 'endusercredits',
    grandTotal: total,
    companyName,
    items_quantity: lines.length,
    productList: lines.map(({ productId, quantity, cartId, salePrice, instructionBox, ...line }) => {
      const { discount } = linePrice({ salePrice, quantity, ...line }, now)
      return {
        productId,
        quantity,
        cartId,
        salePrice,
        productDiscountUnit: discount?.discountUnit ?? null,
        productDiscount: discount?.discountValue ?? 0,
        instructionBox,
      }
    }),
    userOrderProductAttrs: atOnce?.attributes ?? lines.flatMap((line) => line.userCartProductAttributes ?? []),
    couponCode: coupon?.couponCode ?? null,
    coupon_discountUnit: coupon?.discountUnit ?? null,
    coupon_discountValue: coupon?.discountValue ?? 0,
    baseGrandTotal: money(sums.original),
    checkOutFrom: atOnce ? 'buynow' : 'cart',
    productNetAmount: net,
    createdDateTime: shopTime(),
    shippingType: delivery?.type ?? null,
    shippingCharge,
    pickUpStoreId: store ?? 0,
    vatTaxCharged: sums.vat,
    ...(fee !== undefined && { kwFees: fee }),
    subtotal,
  }
}
