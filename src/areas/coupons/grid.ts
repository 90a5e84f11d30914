import { computed, reactive } from 'vue'
import { go, paramsOf } from '../../shell/go'
import { preferences } from '../../shell/preferences'
import { loaded } from '../../shell/screen'
import { signedIn } from '../../shell/session'
import { kindOnShow, received, sentBy, type Coupon } from './kinds'

/** The coupons, or the advertisements, of one sender. */
export function grid() {
  const kind = kindOnShow()
  const { ID, custName, AppBtFlag } = paramsOf('custcoupons')

  const { data, again, ...list } = loaded(() => received(kind))
  // asks again later, since the server may not know a new device yet
  if (!signedIn()) void again(3000)
  const coupons = computed(() => data.value && sentBy(ID, data.value, kind))

  const open = (coupon: Coupon, place: number) =>
    go(
      kind.fullView,
      { ...kind.keysOf(coupon), Index: place, ID, custName, HideBtn: AppBtFlag },
      { preferences: { [kind.page]: preferences[kind.page] }, context: { [kind.list]: data.value } },
    )

  // ends the mark of a link: the user is back at the list with the link
  preferences[kind.linkMark] = ''
  return reactive({
    ...list,
    title: kind.title(custName ?? '').trim(),
    coupons,
    none: computed(() => coupons.value?.length === 0 && kind.none),
    open,
  })
}
