import { pressBack } from '../../shell/back'
import { paramsOf } from '../../shell/go'
import { addressForm } from './addressform'
import { openShop } from './shop'

/** Changes one of the addresses that a shop delivers to, and leads back to their list. */
export function editaddress() {
  const { companyid, address } = paramsOf('editaddresspage')
  const { ID } = openShop(companyid)
  return address && addressForm({ ID, stored: address, saved: pressBack })
}
