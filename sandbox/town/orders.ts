/*
 * Keeps paid orders in the town and turns them into a short entry or a full record. keepOrder
 * stores the order as it was sent; orderEntry and orderDetails later read that stored order. Both
 * look up its products at the moment of the call, so names and pictures are the town's present
 * ones, while prices and quantities stay as ordered.
 */
import { timeText } from '../../src/rules/dates.ts'
import {
  ShopOrderStatus,
  type PickupStore,
  type ShopOrder,
  type ShopOrderDetails,
  type ShopOrderEntry,
} from '../../src/services/shop/records.ts'
import { inSeconds, newId, type Town } from './town.ts'

/** An order as the app sent it, and what became of it. */
export interface TownOrder {
  id: string
  endUserId: string
  companyId: string
  order: ShopOrder
  /** Where it is picked up; none where it is delivered */
  store?: PickupStore
  status: number
  /** Epoch seconds */
  createdAt: number
}

type Placed = Pick<TownOrder, 'endUserId' | 'companyId' | 'order'> & Partial<TownOrder>

/** Remembers an order that was paid. */
export function keepOrder(town: Pick<Town, 'orders'>, placed: Placed) {
  // Spreading placed last lets a caller set its own id, status or time over the defaults. A key
  // passed as undefined replaces its default too.
  const kept: TownOrder = { id: newId('O'), status: ShopOrderStatus.pending, createdAt: inSeconds(), ...placed }
  // Added at the front, so the order kept last is read first. The caller gets the same object
  // back, so changes to it show in the list.
  town.orders.unshift(kept)
  return kept
}

/**
 * Date counts in milliseconds, createdAt in seconds.
 */
const timeOf = ({ createdAt }: TownOrder) => timeText(new Date(createdAt * 1000))
/**
 * Pairs each line with its product. An ordered product has to remain in the town: both callers
 * take the product apart and would throw on undefined.
 */
const productsOf = ({ products }: Town, { order }: TownOrder) =>
  order.productList.map((line) => ({ line, product: products.find(({ productId }) => productId === line.productId)! }))

export const orderEntry = (town: Town, kept: TownOrder): ShopOrderEntry => ({
  id: kept.id,
  createdAt: timeOf(kept),
  status: kept.status,
  grandTotal: kept.order.grandTotal,
  products: productsOf(town, kept).map(({ product: { name, defaultImage } }) => ({ name, defaultImage })),
})

export function orderDetails(town: Town, kept: TownOrder): ShopOrderDetails {
  const { id, order, store, status } = kept
  return {
    orders: {
      status,
      itemsQuantity: order.items_quantity,
      baseGrandTotal: order.baseGrandTotal,
      productNetAmount: order.productNetAmount,
      grandTotal: order.grandTotal,
      vatTaxCharged: order.vatTaxCharged,
      kwFees: order.kwFees,
      shippingType: order.shippingType,
      shippingCharge: order.shippingCharge,
      dateCreatedOn: timeOf(kept),
      couponCode: order.couponCode,
      coupon_discountUnit: order.coupon_discountUnit,
      coupon_discountValue: order.coupon_discountValue,
    },
    orderpayment: { transactionId: `S${id}`, paymentType: order.paymentType },
    orderAddress: order.user,
    storeaddress: store,
    userOrderProductAttribute: order.userOrderProductAttrs,
    listOrdersDetail: productsOf(town, kept).map(({ line, product: { name, defaultImage } }) => ({
      product: {
        productId: line.productId,
        cartId: line.cartId,
        name,
        defaultImage,
        discountUnit: line.productDiscountUnit,
        discountValue: line.productDiscount,
        userPurchasedProductCost: line.salePrice,
        userPurchasedProductQuantity: line.quantity,
      },
    })),
  }
}
