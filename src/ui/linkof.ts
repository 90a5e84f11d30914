/** The two pairs of fields in which coupons (SC) and advertisements (GC) hold their links. */
interface Linked {
  type: 'SC' | 'GC'
  staticNotificationLinkType?: string
  staticNotificationLink?: string
  graphicNotificationLinkType?: string
  graphicNotificationLink?: string
}

export interface PictureLink {
  type: string | undefined
  value: string | undefined
}

/** Where a tap on a coupon or an advertisement leads; nothing if it takes none. */
export function linkOf(coupon: Linked): PictureLink | undefined {
  const link =
    coupon.type === 'GC'
      ? { type: coupon.graphicNotificationLinkType, value: coupon.graphicNotificationLink }
      : { type: coupon.staticNotificationLinkType, value: coupon.staticNotificationLink }
  return link.type === 'none' ? undefined : link
}
