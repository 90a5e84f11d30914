import type { Id } from '../rules/ids'
import { get, main } from './http'
import type { EndUser } from './records'

export const walletservice = {
  getregisterdata: (endUserId: Id) => get<EndUser>(main`mobileappext/endUser/${endUserId}/mobile`),
}
