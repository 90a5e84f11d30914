/*
 * Finds out who owns a mobile number and then shares a wishlist folder with that person. The two
 * form fields feed computed values, which both the error texts and the first request read. The
 * requests run in order because the second needs the id that the first returns, and `close` runs
 * only after both have succeeded.
 */
import { computed, reactive } from 'vue'
import { countrySourcelist } from '../../rules/countries'
import type { Id } from '../../rules/ids'
import { ecommerceService } from '../../services/ecommerceservice'
import type { WishlistFolder } from '../../services/shop/records'
import { alert } from '../../shell/dialogs'
import { refusalText } from '../../shell/failures'
import { once } from '../../shell/screen'
import { user } from '../../shell/session'
import { fieldErrors } from '../../ui/fielderrors'

/** Shares a wishlist with a person by mobile number, who then finds it among their own and can accept it. */
export function sharing({ companyId, folder }: { companyId: Id; folder: WishlistFolder }, close: () => void) {
  // Needs a signed-in user, since the country is preset from `me` at once.
  const me = user()!
  const form = reactive({ country: me.countryCode?.toUpperCase() ?? '', mobile: '' })

  // An empty or unknown code finds nothing, which counts as no country chosen.
  const country = computed(() => countrySourcelist.find(({ code }) => code === form.country))
  // Keeps digits only: "079 12-34" becomes "0791234", and text without a digit counts as empty.
  const mobile = computed(() => form.mobile.replace(/\D/g, ''))
  const { errors, check } = fieldErrors(() => ({
    country: country.value ? '' : 'Please choose a country',
    mobile: mobile.value ? '' : 'Please enter a mobile number',
  }))

  const share = once(async () => {
    if (!check()) return alert('Please enter all fields')
    let receiver: { id: Id; endUserName: string }
    try {
      // The check above has passed, so a country exists here; its dial code goes directly before
      // the digits.
      receiver = (await ecommerceService.wishlistfolderverify(country.value!.dial_code + mobile.value)).data
    } catch (reason) {
      return alert(refusalText(reason, "Enter mobile number & country doesn't match, please try again."))
    }
    try {
      await ecommerceService.wishlistfoldersharepost({
        companyId,
        userIdToShare: receiver.id,
        folderIdToShare: folder.id,
        folderName: folder.folderName,
        folderType: folder.folderType,
        sharedByUserId: me.id,
        sharedByUserName: me.endUserName ?? '',
        sharedByMobileNum: me.mobileNum ?? '',
      })
    } catch (reason) {
      const refused = `Folder already Shared to ${receiver.endUserName}`
      return alert(refusalText(reason, refused, 'The folder may have been shared all the same.'))
    }
    await alert('Folder shared successfully')
    close()
  })
  return reactive({ form, errors, share })
}
