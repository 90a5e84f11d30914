import { timeText } from '../../src/rules/dates'
import {
  ShopOrderStatus,
  type PickupStore,
  type ShopOrder,
  type ShopOrderDetails,
  type ShopOrderEntry,
} from '../../src/services/shop/records'
import type { Person } from './people'
import type { TownProduct } from './products'
import { inSeconds, newId, type Town } from './town'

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
  const kept: TownOrder = { id: newId('O'), status: ShopOrderStatus.pending, createdAt: inSeconds(), ...placed }
  town.orders.unshift(kept)
  return kept
}

const timeOf = ({ createdAt }: TownOrder) => timeText(new Date(createdAt * 1000))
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

// --- from before the demo began --------------------------------------------------------------------------------

const DAY = 86_400
const store: PickupStore = { id: 's1', storeName: 'Main store', address: 'Bay Street, Nassau' }

function earlier(person: Person, bought: TownProduct[], place: number, pickup: boolean): ShopOrder {
  const { id, endUserName, mobileNum, endUserEmailAddr } = person.user
  const total = bought.reduce((sum, { salePrice }) => sum + salePrice, 0)
  const shippingCharge = pickup ? 0 : 3.75
  const user = { userId: id, userName: endUserName!, email: endUserEmailAddr!, phone: mobileNum, fax: 'NA' as const }
  const home = {
    address: `House ${place + 1},Shirley Street`,
    city: 'Nassau',
    state: '',
    country: 'BS',
    status: 'active',
  }
  return {
    user: pickup ? user : { ...user, ...home },
    paymentType: 'endusercredits',
    companyName: bought[0]!.commCustName,
    items_quantity: bought.length,
    productList: bought.map(({ productId, salePrice }, at) => ({
      productId,
      salePrice,
      quantity: 1,
      cartId: `earlier${place}-${at}`,
    })),
    userOrderProductAttrs: bought.flatMap(({ attributes: [first] }, at) =>
      first ? [{ ...first, cartId: `earlier${place}-${at}` }] : [],
    ),
    couponCode: null,
    coupon_discountUnit: null,
    coupon_discountValue: 0,
    baseGrandTotal: total.toFixed(2),
    checkOutFrom: 'cart',
    productNetAmount: total,
    createdDateTime: '',
    shippingType: pickup ? null : 'standard',
    shippingCharge,
    pickUpStoreId: pickup ? store.id : 0,
    vatTaxCharged: 0,
    subtotal: total + shippingCharge,
    grandTotal: total + shippingCharge,
  }
}

/** Status and way of what was ordered, the latest first; whoever has ordered more begins anew. */
const stages: [status: keyof typeof ShopOrderStatus, pickup?: 'pickup'][] = [
  ['pending'],
  ['readyForPickup', 'pickup'],
  ['shipped'],
  ['confirmed', 'pickup'],
  ['delivered'],
  ['cancelled'],
  ['delivered', 'pickup'],
]
const buyers = [
  { id: 'u1', shop: 'k28', orders: 7 },
  { id: 'u1', shop: 'k30', orders: 2 },
  { id: 'u8', shop: 'k28', orders: 45 },
  { id: 'u8', shop: 'k30', orders: 3 },
]

/** The latest first, some days apart. */
export const earlierOrders = (people: Person[], products: TownProduct[], now: number): TownOrder[] =>
  buyers.flatMap(({ id, shop, orders }) => {
    const person = people.find(({ user }) => user.id === id)!
    const offered = products.filter(({ companyId, salePrice }) => companyId === shop && salePrice > 0)
    return Array.from({ length: orders }, (_, place): TownOrder => {
      const [status, pickup] = stages[place % stages.length]!
      const bought = offered.slice(place % offered.length).slice(0, (place % 3) + 1)
      return {
        id: `O${id}${shop}n${orders - place}`,
        endUserId: id,
        companyId: shop,
        order: earlier(person, bought, place, !!pickup),
        store: pickup && store,
        status: ShopOrderStatus[status],
        createdAt: now - (place * 3 + 2) * DAY,
      }
    })
  })
