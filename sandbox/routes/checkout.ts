/*
 * Takes a shop's cart to a placed order. The page first asks for ways of delivery, addresses,
 * coupons and cards, each tied to the caller's token, and then sends an order that refers to them
 * by id. The create route trusts none of the sent amounts: it looks everything up again, works out
 * the price itself and refuses on any difference. Only after the last check does it charge the
 * wallet, lower the stock, empty the cart and keep the order.
 */
import type { Context } from 'hono'
import { rounded } from '../../src/rules/money.ts'
import type { DeliveryAddress, ShopOrder } from '../../src/services/shop/records.ts'
import { ownerOf, personOf, refuse, type Server } from '../access.ts'
import { deliverySettings, dueFor, pickupStores, shopCoupons, shopWays } from '../town/checkout.ts'
import { book, walletRefusal } from '../town/ledger.ts'
import { keepOrder } from '../town/orders.ts'
import { cartOf, shopStatus } from '../town/shops.ts'
import { newId } from '../town/town.ts'

const notYours = 'Not your account.'

/** What stands between a shop's cart and the order: delivery, addresses, coupons and cards; and the order itself. */
export function checkoutRoutes({ town, shop }: Server) {
  // delivery
  shop.get('/mobileAppEcommerce/deliveryType/companyId/:id', (c) => c.json({ data: shopWays(c.req.param('id')) }))
  shop.get('/mobileAppEcommerce/shipmentmode/commCustId/:id', (c) => {
    const subSettings = deliverySettings[c.req.param('id')]
    // For a shop without settings data is undefined, and JSON leaves it out, so the answer is an
    // empty object.
    return c.json({ data: subSettings && { shipmentMode: 'fixed', subSettings } })
  })
  shop.get('/mobileAppEcommerce/customerpickupaddr/commCustId/:id', (c) =>
    c.json(pickupStores[c.req.param('id')] ?? []),
  )

  // addresses
  const address = '/mobileAppEcommerce/deliveryAddress'
  // The address routes and the order find an address through this one test: it must be active and
  // owned by the caller. A disabled or foreign address looks the same as one that does not exist.
  const addressOf = (c: Context, id: unknown) =>
    town.addresses.find((one) => one.id === id && one.status === 'active' && one.endUserId === ownerOf(town, c))
  // Inside this function address means the sent record without its location, not the path above.
  // An empty text field fails, and so does a coordinate that is no number: "25.05" passes, while
  // "north" becomes NaN.
  const isWhole = ({ location, ...address }: DeliveryAddress) =>
    (['street1', 'street2', 'city', 'zip', 'country', 'phone', 'userName', 'endUserEmail'] as const).every(
      (field) => address[field],
    ) && location.map(Number).every(Number.isFinite)
  shop.get(`${address}/commCustId/:id/endUserId/:endUserId`, (c) => {
    const { id, endUserId } = c.req.param()
    // Passing each id through addressOf leaves out disabled addresses and those of other people.
    return personOf(town, c)
      ? c.json({ data: town.addresses.filter((one) => one.commCustId === id && addressOf(c, one.id)) })
      : refuse(c, `${notYours} ${endUserId}`, 403)
  })
  shop.post(address, async (c) => {
    const sent = await c.req.json<DeliveryAddress>()
    if (!personOf(town, c, String(sent.endUserId))) return refuse(c, notYours, 403)
    if (!isWhole(sent)) return refuse(c, 'Something is missing in this address.')
    // The new id comes after the spread, so an id in the request has no effect.
    const saved = { ...sent, id: newId('A') }
    town.addresses.push(saved)
    return c.json({ data: saved })
  })
  shop.put(address, async (c) => {
    if (!ownerOf(town, c)) return refuse(c, notYours, 403)
    const sent = await c.req.json<DeliveryAddress>()
    const found = addressOf(c, sent.id)
    if (!found) return refuse(c, 'This is not your address.', 404)
    if (!isWhole(sent)) return refuse(c, 'Something is missing in this address.')
    // The stored object is changed in place. The three ids are put back last, so an edit cannot
    // move an address to another person or shop.
    Object.assign(found, sent, { id: found.id, endUserId: found.endUserId, commCustId: found.commCustId })
    return c.json({ message: 'saved' })
  })
  shop.delete('/mobileAppEcommerce/disableDeliveryAddress/:addressId', (c) => {
    if (!ownerOf(town, c)) return refuse(c, notYours, 403)
    const found = addressOf(c, c.req.param('addressId'))
    if (!found) return refuse(c, 'This is not your address.', 404)
    // The record stays in the list, but addressOf no longer finds it, so a second delete answers
    // 404.
    found.status = 'disabled'
    return c.json({ message: 'deleted' })
  })

  // coupons
  const couponsFor = (endUserId: string, companyId: string) =>
    (shopCoupons[companyId] ?? []).filter(
      ({ couponCode }) =>
        !town.orders.some(
          (one) => one.endUserId === endUserId && one.companyId === companyId && one.order.couponCode === couponCode,
        ),
    )
  shop.get('/mobileAppEcommerce/companyCoupons/:id/:endUserId/unUsedCoupons', (c) => {
    const { id, endUserId } = c.req.param()
    // Whether a coupon is used is not stored on it. It follows from town.orders: one order by this
    // person at this company with the same code removes it from the list.
    return personOf(town, c) ? c.json({ data: couponsFor(endUserId, id) }) : refuse(c, notYours, 403)
  })
  shop.get('/mobileAppEcommerce/companyId/:id/userId/:endUserId/couponCode/:code', (c) => {
    const { id, endUserId, code } = c.req.param()
    if (!personOf(town, c)) return refuse(c, notYours, 403)
    // The typed code is put in capitals, so "save5" finds SAVE5. This relies on the shop's codes
    // being written in capitals.
    const found = couponsFor(endUserId, id).filter(({ couponCode }) => couponCode === code.toUpperCase())
    return found.length
      ? c.json({ data: found })
      : refuse(c, 'This code is not valid, or you have used it before.', 404)
  })
  shop.post('/mobileAppEcommerce/companyCoupons/:couponId/:id/couponCodeValidation', async (c) => {
    const { couponCode, userId } = await c.req.json<{ couponCode: string; userId: string }>()
    const { couponId, id } = c.req.param()
    if (!personOf(town, c, userId)) return refuse(c, notYours, 403)
    // The id and the code must match the same unused coupon, and the code is compared exactly as
    // sent. An unknown coupon is also answered as used.
    const found = couponsFor(userId, id).some((one) => one.id === couponId && one.couponCode === couponCode)
    return c.json({ data: found ? 'valid' : 'used' })
  })

  // cards: those of the wallet
  const cardsOf = (endUserId: string) => town.cards.filter((card) => card.endUserId === endUserId && !card.deleted)
  shop.get('/mobileAppEcommerce/orderDetails/:endUserId/stripeCardsDetails', (c) =>
    personOf(town, c)
      ? c.json({ data: cardsOf(c.req.param('endUserId')).map(({ id, last4 }) => ({ stripeCardId: id, last4 })) })
      : refuse(c, notYours, 403),
  )
  shop.post('/mobileAppEcommerce/orders/validateStripeCard/userId/:endUserId', async (c) => {
    const { stripeCardId } = await c.req.json<{ stripeCardId: string }>()
    if (!personOf(town, c)) return refuse(c, notYours, 403)
    const saved = cardsOf(c.req.param('endUserId')).find(({ id }) => id === stripeCardId)
    // A saved card is good unless it has expired. An id that is not among the saved cards must
    // look like a new Stripe token, which begins with tok_; a deleted card falls in this second
    // group.
    const isGood = saved ? !saved.expired : stripeCardId.startsWith('tok_')
    return isGood ? c.json({ message: 'valid' }) : refuse(c, 'This card is not valid.')
  })

  // the order
  shop.post('/mobileAppEcommerce/orders/:id/create', async (c) => {
    const companyId = c.req.param('id')
    // Nothing is awaited after this line, so no other request can change the cart, stock or wallet
    // between the checks and the booking. An await added further down would end that.
    const order = await c.req.json<ShopOrder>()
    const no = (message: string, type = 'orderRefused') => c.json({ type, message }, 409)
    const person = personOf(town, c, String(order.user.userId))
    const company = town.companies.find(({ id }) => id === companyId)
    if (!person || !company) return refuse(c, notYours, 403)
    if (!shopStatus(companyId).storeOpened) return no('This shop is closed at the moment.')

    const endUserId = person.user.id
    const cart = cartOf(town, endUserId, companyId)
    // Only the quantity is taken from the order; name, price and stock come from the cart kept by
    // the server.
    const lines = order.productList.flatMap(({ cartId, quantity }) =>
      cart.filter((line) => line.cartId === cartId).map((line) => ({ ...line, quantity })),
    )
    // An id that is not in the cart yields no line, so the lengths differ. The first test catches
    // an order without products, where both lengths are 0.
    if (!lines.length || lines.length !== order.productList.length) return no('Something is not in your cart any more.')
    // The condition is written as a negation so that a missing or unreadable quantity fails too,
    // as comparisons with it are false. With 3 in stock, 1 to 3 pass, while 0, 4 and undefined are
    // refused.
    const short = lines.find(({ quantity, productQuantity }) => !(quantity > 0 && quantity <= productQuantity))
    if (short) return no(`There is not enough left of "${short.name}".`)

    const ways = shopWays(companyId)
    // A shop without settings of its own is treated as having one way, standard, at no charge.
    const setting = (deliverySettings[companyId] ?? [{ type: 'standard', value: 0 }]).find(
      ({ type }) => type === order.shippingType,
    )
    // The address must also have been saved for this shop, since addressOf checks only the person.
    const isShipped =
      ways.shipToAddress &&
      setting &&
      addressOf(c, order.user.addressId)?.commCustId === companyId &&
      !order.pickUpStoreId
    // Delivery and pickup exclude each other. With both a shippingType and a pickUpStoreId,
    // isShipped is false and store is undefined, so the order is refused below.
    const store = order.shippingType ? undefined : pickupStores[companyId]?.find(({ id }) => id === order.pickUpStoreId)
    if (!isShipped && !store) return no('This shop cannot bring your order there.')

    const coupon = couponsFor(endUserId, companyId).find(({ couponCode }) => couponCode === order.couponCode)
    // An order without a code goes on without a coupon; a code that finds none stops the order
    // instead of silently costing more.
    if (order.couponCode && !coupon) return no('Your coupon is not valid any more.')
    const due = dueFor(companyId, lines, Number(isShipped ? setting.value : 0), coupon)
    // The comparison is strict, so an amount of another type counts as a change just as a
    // different amount does.
    const isPricedRight =
      due.total === order.grandTotal && due.subtotal === order.subtotal && due.net === order.productNetAmount
    if (!isPricedRight || due.fee !== order.kwFees) return no('The prices have changed. Please start again.')

    const total = rounded(due.total)
    // This is the last point at which the order can be refused. Everything below changes the town,
    // so a new check belongs above it.
    const refused = walletRefusal(person, company, total)
    if (refused) return c.json(refused, 409)
    // The amount is negative for the person because it leaves the wallet, while the record of the
    // order shows it as positive.
    book(town, [[person, -total]], {
      type: 'Shop Order',
      endUserId,
      commCustId: companyId,
      commCustName: company.name,
      amount: total,
    })
    for (const { productId, quantity } of lines)
      town.products.find((product) => product.productId === productId)!.quantity -= quantity
    // Only the ordered lines go; whatever else lies in this or another cart stays there.
    town.carts = town.carts.filter(({ cartId }) => !lines.some((line) => line.cartId === cartId))
    keepOrder(town, { endUserId, companyId, order, store })
    return c.json({ message: 'placed' })
  })
}
