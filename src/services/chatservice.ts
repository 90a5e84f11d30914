import type { Id } from '../rules/ids'
import { get } from './http'
import { addressOf, routes } from './routes'

export const chatservice = {
  /** `status` is true while the company has blocked the user's conversation. */
  getblockstatusofcommcust: (commCustId: Id, endUserId: Id) =>
    get<{ data: { status: boolean } }>(addressOf(routes.getblockstatusofcommcust, { commCustId, endUserId })),
  /** How many messages the user has not read. */
  getcommcutchatcountcount: (endUserId: Id, commCustId: Id) =>
    get<{ data: number }>(addressOf(routes.getcommcutchatcountcount, { endUserId, commCustId })),
}
