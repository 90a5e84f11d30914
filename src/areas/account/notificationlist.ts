import { sameId, type Id } from '../../rules/ids'
import { couponservice, type NotificationItem } from '../../services/couponservice'
import { context } from '../../shell/context'
import { recipient } from '../../shell/session'

declare module '../../shell/context' {
  interface AppContext {
    /** What came last, and for whom; it is shown until something newer is there */
    NotificationsDATA: { recipient: Id; items: NotificationItem[] }
  }
}

export function knownNotifications() {
  const known = context.NotificationsDATA
  return known && sameId(known.recipient, recipient()) ? known.items : []
}

export async function loadNotifications() {
  const asked = recipient()
  const items = await couponservice.getAllNotificationsData(asked)
  context.NotificationsDATA = { recipient: asked, items }
  return items
}

export function forgetNotification(id: Id) {
  const known = context.NotificationsDATA
  if (known) known.items = known.items.filter((item) => !sameId(item.id, id))
}
