/*
 * Loads what the signed-in user has ordered and groups it by shop, so that choosing a shop opens
 * the list of orders there.
 */
import { computed, reactive } from 'vue'
import { countedBy, type Sender } from '../../rules/lists'
import { ecommerceService } from '../../services/ecommerceservice'
import { listen } from '../../shell/events'
import { go } from '../../shell/go'
import { loaded } from '../../shell/screen'
import { user } from '../../shell/session'

/** The shops in which the user has ordered something. */
export function orders() {
  // Needs a signed-in user. An answer without data becomes an empty list, which the screen can
  // tell from one that is not loaded yet.
  const list = loaded(async () => (await ecommerceService.getallproductslistbyenduserid(user()!.id)).data ?? [])
  // an order may have been placed
  listen('settled', list.load)
  return reactive({
    list,
    shops: computed(
      () =>
        list.data.value &&
        countedBy(list.data.value, ({ companyId, companyName }) => ({ id: companyId, name: companyName })),
    ),
    open: ({ id }: Sender) => go('orderbycomapnypage', { companyid: id }),
  })
}
