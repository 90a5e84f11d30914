import { reactive } from 'vue'
import { paramsOf } from '../../shell/go'
import { dropCoupons } from './checkout'
import { shelf } from './shelf'
import { goOn, openShop } from './shop'

/** What the user has in one shop: orders, wishlists, addresses and coupons; and the way to its products. */
export function account() {
  const { ID: companyid } = openShop(paramsOf('mcommprofile').companyid)
  dropCoupons(companyid)
  return reactive({
    shelf: shelf(companyid),
    entries: [
      { title: 'My Orders', icon: 'orders-o', open: () => goOn('mcommorderlist', { companyid }) },
      { title: 'My Wishlists', icon: 'bookmark-o', open: () => goOn('wishlistfolder', { companyid }) },
      { title: 'My Addresses', icon: 'location-o', open: () => goOn('mcommaddresslist', { companyid }) },
      { title: 'My Coupons', icon: 'coupon-o', open: () => goOn('mcommpromotionalcouponslist', { companyid }) },
    ],
  })
}
