import { computed, reactive } from 'vue'
import { sameId, type Id } from '../../rules/ids'
import { companyPageOf } from '../../shell/companypages'
import { context } from '../../shell/context'
import { findCountry } from '../../shell/country'
import { alert } from '../../shell/dialogs'
import { go, goBackTo, kept, paramsOf } from '../../shell/go'
import { loadFrame } from '../../shell/menus'
import { locateOnce, whereDeviceIs } from '../../shell/position'
import type { PushCoupon } from '../../shell/push'
import { loaded } from '../../shell/screen'
import { linkOf } from '../../ui/linkof'
import { kindOnShow, received, sentBy, type Coupon } from './kinds'

/** A coupon in the full view, which a list or a push message has opened. */
export interface Slide {
  picture: string
  alt: string
  link: ReturnType<typeof linkOf>
  scratch?: boolean
  cover?: string
  /** The company whose page the button opens; a coupon of the platform may have none */
  company: { id?: Id; name?: string; closed?: boolean }
}

type Told = Pick<Coupon, 'commCustId' | 'commCustName' | 'couponURL' | 'paCommCustId' | 'paCommCustName' | 'Status'>

const slideOf = (coupon: Told & Parameters<typeof linkOf>[0], alt = coupon.commCustName): Slide => ({
  picture: coupon.couponURL,
  alt,
  link: linkOf(coupon),
  company:
    coupon.commCustId === 'all'
      ? { id: coupon.paCommCustId, name: coupon.paCommCustName, closed: coupon.Status }
      : { id: coupon.commCustId, name: coupon.commCustName },
})

const pushed = ({ customerId = '', customerName = '', couponURL = '', ...message }: PushCoupon): Slide => ({
  ...slideOf({ ...message, commCustId: customerId, commCustName: customerName, couponURL }),
  scratch: message.scratch === 'yes',
  cover: message.coverCouponImg,
})

/**
 * The full view of one sender's coupons or advertisements, beginning with the one that was tapped, or of the one in a
 * push message.
 */
export function fullview() {
  const kind = kindOnShow()
  const { ID, custName, Index, HideBtn, ...keys } = paramsOf('custfullcoupon')
  const message = Index === undefined ? context[kind.pushed] : undefined
  const page = companyPageOf(kind.page) ?? 'advancecustomerdetails'
  /** The list to which links and company pages lead back */
  const marks = { CouponCommcustId: ID ?? '', CouponCommcustName: custName ?? '' }
  const position = whereDeviceIs()

  // a step back finds the same coupon, even if others have arrived since
  const view = kept('view', () => ({ list: context[kind.list], place: undefined as number | undefined }))
  const { data, ...list } = loaded(async () => {
    if (message) return [pushed(message)]
    view.list ??= await received(kind)
    const coupons = sentBy(ID, view.list, kind)
    const tapped = coupons.findIndex((coupon) =>
      Object.entries(kind.keysOf(coupon)).every(([key, value]) => sameId(value, keys[key as keyof typeof keys])),
    )
    view.place ??= tapped < 0 ? Number(Index ?? 0) : tapped
    return coupons.map((coupon) => slideOf({ ...coupon, type: kind.type }, coupon.title))
  })

  async function openCompany({ company }: Slide) {
    if (!company.id) return alert(kind.noPage)
    await go(page, { ID: company.id }, { preferences: { ...marks, ...kind.pageMark } })
  }

  void locateOnce({ enableHighAccuracy: true })
  findCountry()
  loadFrame(kind.senders)
  return reactive({
    ...list,
    slides: data,
    view,
    none: computed(() => data.value?.length === 0 && kind.none),
    /** The marks for the way back from links, and the place where maps are centred */
    host: { marks, position },
    hidesCompany: !!message && !!HideBtn,
    openCompany,
    close: () => goBackTo(kind.grid, { ID: ID ?? '' }, { custName: custName ?? '' }),
  })
}
