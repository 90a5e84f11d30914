/*
 * Lets users page through their shop orders, see the details and cancel. Orders live in
 * town.orders, and ownOrder ties an order id to the user who asks. Cancelling touches the order's
 * status, the payer's wallet and the stock of products, and it runs its checks before the first of
 * these changes.
 */
import type { Context } from 'hono'
import { rounded } from '../../src/rules/money.ts'
import { ShopOrderStatus, type OrderedProduct } from '../../src/services/shop/records.ts'
import { ownerOf, personOf, refuse, type Server } from '../access.ts'
import { book } from '../town/ledger.ts'
import { orderDetails, orderEntry } from '../town/orders.ts'

/** These shops do not let their customers cancel. */
const final = ['k30']
const cancellable: number[] = [ShopOrderStatus.pending, ShopOrderStatus.confirmed, ShopOrderStatus.readyForPickup]

/** What people have ordered in the shops. */
export function orderRoutes({ town, shop }: Server) {
  // Gives undefined for an unknown order and for somebody else's alike, so callers refuse both in
  // one step.
  const ownOrder = (c: Context) =>
    town.orders.find(({ id, endUserId }) => id === c.req.param('orderId') && endUserId === ownerOf(town, c))

  shop.get('/mobileAppEcommerce/companyId/:companyId/userId/:endUserId/ordersWithLimit', (c) => {
    if (!personOf(town, c)) return refuse(c, 'Not your orders.', 403)
    const { companyId, endUserId } = c.req.param()
    const [page, limit] = [Number(c.req.query('page')), Number(c.req.query('limit'))]
    const all = town.orders.filter((one) => one.companyId === companyId && one.endUserId === endUserId)
    // Pages count from 0: page 1 with a limit of 10 takes orders 10 to 19, and a page past the end
    // is empty.
    return c.json({ data: all.slice(page * limit, (page + 1) * limit).map((one) => orderEntry(town, one)) })
  })
  shop.get('/mobileAppEcommerce/orderDetails/:endUserId/orderedProducts', (c) => {
    if (!personOf(town, c)) return refuse(c, 'Not your orders.', 403)
    const all = town.orders.filter(({ endUserId }) => endUserId === c.req.param('endUserId'))
    // One entry for each product line, so an order with three lines names its company three times.
    const data = all.flatMap(({ companyId, order }): OrderedProduct[] =>
      order.productList.map(() => ({ companyId, companyName: order.companyName })),
    )
    return c.json({ data })
  })
  // Order ids begin with a capital O here, so the path ending in orderedProducts, with its small
  // o, does not match.
  shop.get('/mobileAppEcommerce/orderDetails/:companyId/:orderId{O.+}', (c) => {
    const order = ownOrder(c)
    // Without an order the left side is undefined and differs from the parameter, so one
    // comparison covers a missing order and a wrong company.
    if (order?.companyId !== c.req.param('companyId')) return refuse(c, 'Not your order.', 403)
    return c.json({ data: orderDetails(town, order) })
  })
  shop.get('/mobileAppEcommerce/customerSettings/customerId/:companyId', (c) =>
    c.json({ data: { cancelReq: !final.includes(c.req.param('companyId')) } }),
  )
  shop.get('/mobileAppEcommerce/:companyId/:orderId/generateInvoice', (c) =>
    ownOrder(c) ? c.json({ message: 'sent' }) : refuse(c, 'Not your order.', 403),
  )

  // what was paid comes back, and what was ordered can be bought again
  shop.put('/mobileAppEcommerce/orders/:orderId/4/:createdAt/cancelOrder', (c) => {
    const order = ownOrder(c)
    const person = order && personOf(town, c, order.endUserId)
    if (!person) return refuse(c, 'Not your order.', 403)
    // Tested before the list of cancellable states, which lacks cancelled too and would give the
    // message that the order has left the shop.
    if (order.status === ShopOrderStatus.cancelled) return refuse(c, 'This order was cancelled already.', 409)
    if (final.includes(order.companyId)) return refuse(c, 'This shop takes no orders back.', 409)
    if (!cancellable.includes(order.status)) return refuse(c, 'This order has left the shop already.', 409)
    order.status = ShopOrderStatus.cancelled
    const amount = rounded(order.order.grandTotal)
    book(town, [[person, amount]], {
      type: 'Cancelled Order',
      endUserId: order.endUserId,
      commCustId: order.companyId,
      commCustName: order.order.companyName,
      amount,
    })
    // Relies on the ordered products still being listed in town.products.
    for (const { productId, quantity } of order.order.productList)
      town.products.find((product) => product.productId === productId)!.quantity += quantity
    return c.json({ message: 'Your credits are back in your wallet.' })
  })
}
