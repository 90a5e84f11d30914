import type { Id } from '../rules/ids'
import { fill, get } from './http'
import { routes } from './routes'

export const chatservice = {
  /** `status` is true while the company has blocked the user's conversation. */
  getblockstatusofcommcust: (commCustId: Id, endUserId: Id) =>
    get<{ data: { status: boolean } }>(fill(routes.getblockstatusofcommcust, { commCustId, endUserId })),
  /** How many messages the user has not read. */
  getcommcutchatcountcount: (endUserId: Id, commCustId: Id) =>
    get<{ data: number }>(fill(routes.getcommcutchatcountcount, { endUserId, commCustId })),
}
