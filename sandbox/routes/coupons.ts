/*
 * Lists the coupons of one device or one person. Both routes hand the owner they found to send,
 * which filters by the type in the path or refuses.
 */
import type { Context } from 'hono'
import { deviceOf, ownerOf, refuse, type Server } from '../access.ts'
import { couponsOf } from '../town/coupons.ts'

const types: Record<string, string> = { staticCoupon: 'SC', graphicCoupon: 'GC' }

/** The coupons and the advertisements of people and of devices. */
export function couponRoutes({ town, main }: Server) {
  const send = (c: Context, owner: string | undefined) =>
    owner
      ? c.json({ data: couponsOf(town, owner).filter(({ type }) => type === types[c.req.param('list')!]) })
      : refuse(c, 'Not your coupons.', 403)

  main.get('/mobileappext/notifications/:list{staticCoupon|graphicCoupon}/:uuid/before', (c) =>
    send(c, deviceOf(town, c)?.id),
  )
  // An id in the path that differs from the one ownerOf finds becomes undefined, so the request
  // ends in the 403 of send.
  main.get('/mobileappext/notifications/:list{staticCoupon|graphicCoupon}/:endUserId', (c) => {
    const owner = c.req.param('endUserId')
    return send(c, ownerOf(town, c) === owner ? owner : undefined)
  })
}
