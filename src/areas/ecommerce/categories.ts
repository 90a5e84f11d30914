/*
 * Shows a shop's categories together with its banners. Opening the page also resets what earlier
 * steps have left behind: the marks for the way back and the coupon. Shelf and banners load
 * independently.
 */
import { reactive, ref } from 'vue'
import { byPosition } from '../../rules/lists'
import { followLink } from '../../links/followlink'
import { ecommerceService } from '../../services/ecommerceservice'
import type { ShopBanner } from '../../services/shop/records'
import { paramsOf } from '../../shell/go'
import { log } from '../../shell/log'
import { whereDeviceIs } from '../../shell/position'
import { whileOpen } from '../../shell/screen'
import { write } from '../../shell/write'
import { dropCoupons } from './checkout'
import { shelf } from './shelf'
import { openShop } from './shop'

/** A shop's categories: all in two levels, or those of one main category. */
export function categories() {
  const { commcustid, parent } = paramsOf('ecomcatlist')
  // `shopBack` reads both marks; old values would send later steps back to the wrong page.
  write({ preferences: { categoryAllBanner: '', CurrentState: '' } })
  const { ID } = openShop(commcustid)
  dropCoupons(ID)
  const here = whileOpen()
  /** Maps show where the device was when the categories opened. */
  const position = whereDeviceIs()
  const banners = ref<ShopBanner[]>([])
  // Banners are optional: a failure is only logged and the list stays empty. Sorting makes a copy
  // and leaves the reply as it came.
  here(ecommerceService.getmcommbanners(ID)).then(
    (all = []) => (banners.value = all.toSorted(byPosition)),
    () => log.warn('no banners of a shop'),
  )
  return reactive({
    shelf: shelf(ID, parent),
    banners,
    follow: ({ linkType, linkValue }: ShopBanner) => followLink(linkType, linkValue, { position }),
  })
}
