/*
 * Makes up shop orders from before the demo for the buyers listed below. For each buyer and shop
 * it counts places from the latest order back; the place decides the status, the products, the
 * address and the age. earlier then builds the order itself from the person and the products, and
 * the outer record adds owner, store, status and time.
 */
import { ShopOrderStatus, type PickupStore, type ShopOrder } from '../../src/services/shop/records.ts'
import type { TownOrder } from './orders.ts'
import type { Person } from './people.ts'
import type { TownProduct } from './products.ts'

const DAY = 86_400
const store: PickupStore = { id: 's1', storeName: 'Main store', address: 'Bay Street, Nassau' }

/**
 * Expects at least one product, since the company's name is read from the first.
 */
function earlier(person: Person, bought: TownProduct[], place: number, pickup: boolean): ShopOrder {
  const { id, endUserName, mobileNum, endUserEmailAddr } = person.user
  const total = bought.reduce((sum, { salePrice }) => sum + salePrice, 0)
  // A flat charge for delivery, nothing for pickup. Goods of 20 that are shipped give a
  // baseGrandTotal of 20.00 as text and a grandTotal of 23.75.
  const shippingCharge = pickup ? 0 : 3.75
  const user = { userId: id, userName: endUserName!, email: endUserEmailAddr!, phone: mobileNum, fax: 'NA' as const }
  const home = {
    address: `House ${place + 1},Shirley Street`,
    city: 'Nassau',
    state: '',
    country: 'BS',
    status: 'active',
  }
  // The cartId ties a product to its chosen attribute, so both lists must build it in the same
  // way. Of each product the first attribute is taken, and a product without attributes adds no
  // line.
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

/** Status and way of a person's earlier orders, the latest first. The list is repeated for people with more orders. */
const stages: [status: keyof typeof ShopOrderStatus, pickup?: 'pickup'][] = [
  ['pending'],
  ['readyForPickup', 'pickup'],
  ['shipped'],
  ['confirmed', 'pickup'],
  ['delivered'],
  ['cancelled'],
  ['delivered', 'pickup'],
]
/**
 * Seven orders show each stage once; 45 run through the stages six times and then take the first
 * three again.
 */
const buyers = [
  { id: 'u1', shop: 'k28', orders: 7 },
  { id: 'u1', shop: 'k30', orders: 2 },
  { id: 'u8', shop: 'k28', orders: 45 },
  { id: 'u8', shop: 'k30', orders: 3 },
]

/** What people have ordered before the demo began: the latest first, some days apart. */
export const earlierOrders = (people: Person[], products: TownProduct[], now: number): TownOrder[] =>
  buyers.flatMap(({ id, shop, orders }) => {
    const person = people.find(({ user }) => user.id === id)!
    // The shop needs at least one product with a price above 0; without one, nothing is bought and
    // earlier fails.
    const offered = products.filter(({ companyId, salePrice }) => companyId === shop && salePrice > 0)
    return Array.from({ length: orders }, (_, place): TownOrder => {
      const [status, pickup] = stages[place % stages.length]!
      // Takes one to three products from a moving start, without wrapping round. With five
      // products, place 4 asks for two but gets just the last one. The remainder keeps the start
      // inside the list, so there is at least one.
      const bought = offered.slice(place % offered.length).slice(0, (place % 3) + 1)
      // Numbers fall as age grows: of seven orders the latest ends in n7 and is 2 days old, the
      // next in n6 and is 5 days old.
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
