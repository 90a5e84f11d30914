/*
 * Collects the details for a price request in a form and sends them to the shop. The form starts
 * with what is known of the signed-in user, and its checks run before anything is sent. A failure
 * and a success each end in a message, and neither clears the form, so the user can correct it and
 * send again.
 */
import { computed, reactive } from 'vue'
import { countrySourcelist } from '../../rules/countries'
import { shopNow } from '../../rules/shopprices'
import { isEmail } from '../../rules/texts'
import { ecommerceService } from '../../services/ecommerceservice'
import { alert } from '../../shell/dialogs'
import { changeText } from '../../shell/failures'
import { paramsOf } from '../../shell/go'
import { once } from '../../shell/screen'
import { user } from '../../shell/session'
import { serverText } from '../../shell/texts'
import { fieldErrors } from '../../ui/fielderrors'

/** Asks a shop for the price of a product. The text stays in the form after it was sent. */
export function quoteform() {
  const { companyid = '', productid = '', Prodctname = '' } = paramsOf('mcommenquireyform')
  const me = user()!
  // Fields that the user's record lacks start empty and are then caught by the checks. The country
  // code is put in capitals to match the codes in the list.
  const form = reactive({
    name: me.endUserName ?? '',
    email: me.endUserEmailAddr ?? '',
    country: me.countryCode?.toUpperCase() ?? '',
    mobile: String(me.phnNumWithOutCode ?? ''),
    comments: '',
  })
  // Undefined if the code is not in the list, which is also what the check for the country looks
  // at.
  const country = computed(() => countrySourcelist.find(({ code }) => code === form.country))
  // Spaces around the mobile number are ignored, but it must have 4 to 14 digits: "0470123"
  // passes, while "0470 123" and "+470123" do not.
  const { errors, check } = fieldErrors(() => ({
    name: form.name.trim() ? '' : 'Please enter your name',
    email: isEmail(form.email) ? '' : 'Please enter your e-mail address',
    country: country.value ? '' : 'Please choose a country',
    mobile: /^\d{4,14}$/.test(form.mobile.trim()) ? '' : 'Please enter your mobile number, digits only',
  }))

  const RegisterUser = once(async () => {
    if (!check()) return
    const mobile = form.mobile.trim()
    try {
      // `country.value` is certain to be set here, because `check` passes only with a country from
      // the list. Its dial code goes in front of the trimmed number for `endUserPhnNo`, while
      // `phnNumWithOutCode` holds the number alone.
      await ecommerceService.productenquiry({
        companyId: companyid,
        productId: productid,
        endUserId: me.id,
        endUserName: form.name.trim(),
        endUserEmail: form.email.trim(),
        countryCode: form.country,
        phnNumWithOutCode: mobile,
        endUserPhnNo: country.value!.dial_code + mobile,
        comments: form.comments || undefined,
        createdDtTime: shopNow(),
        registrationStatus: 'After',
      })
    } catch (reason) {
      // Tells apart a request that may have arrived from one that did not, since sending again
      // could ask the shop twice.
      return alert(
        changeText(reason, 'Your request may have been sent all the same.', 'Your request could not be sent.'),
      )
    }
    await alert(await serverText('requestquotesuccessmsg', 'Your request was sent to the shop.'))
  })

  return reactive({
    Productname: Prodctname,
    form,
    errors,
    RegisterUser,
  })
}
