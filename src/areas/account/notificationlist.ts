import { sameId, type Id } from '../../rules/ids'
import { couponservice, type NotificationItem } from '../../services/couponservice'
import { recipient } from '../../shell/session'

/** The notifications that were loaded last, and for whom; they are shown while newer ones are loading */
let known: { recipient: Id; items: NotificationItem[] } | undefined

export function knownNotifications() {
  return known && sameId(known.recipient, recipient()) ? known.items : []
}

export async function loadNotifications() {
  const asked = recipient()
  const items = await couponservice.getAllNotificationsData(asked)
  known = { recipient: asked, items }
  return items
}

export function forgetNotification(id: Id) {
  if (known) known.items = known.items.filter((item) => !sameId(item.id, id))
}
