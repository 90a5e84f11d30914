/*
 * Checks a typed code in the form first, then with the server, whose reply gives the id for the
 * merchant search. That search opens the payment form in place of this screen.
 */
import { computed, reactive, ref } from 'vue'
import { customerservice } from '../../services/customerservice'
import { alert } from '../../shell/dialogs'
import { failureText, unanswered } from '../../shell/failures'
import { once, whileOpen } from '../../shell/screen'
import { fieldErrors } from '../../ui/fielderrors'
import { merchantSearch } from './merchant'
import { isPremiumCode } from './paymentcodes'

/** The merchant's code, typed where it could not be scanned. */
export function typedcode(title: string) {
  const merchantcode = ref('')
  // " psp12 " becomes "PSP12"; the test for a premium code heeds upper and lower case.
  const code = computed(() => merchantcode.value.trim().toUpperCase())
  const here = whileOpen()
  const search = merchantSearch({ title, replace: true, leaves: true })

  const { errors, check } = fieldErrors(() => ({
    // printable signs without blanks, and neither '"' nor "~"
    code: /^[!#-}]+$/.test(code.value) ? '' : 'Please enter the code of a merchant',
  }))

  const proceedtopayment = once(async () => {
    if (!check()) return
    // Held fast, since the field may change during the wait and the premium test must see the code
    // that was validated.
    const asked = code.value
    try {
      const { data } = await here(search.busy.during(customerservice.merchantcodevalidation(asked)))
      await search.openPayment(data[0]!, isPremiumCode(asked))
    } catch (error) {
      await here(alert(failureText(error)))
      // Without an answer the code may still be right, so it stays for another try.
      if (!unanswered(error)) merchantcode.value = ''
    }
  })

  return reactive({
    ...search,
    merchantcode,
    errors,
    proceedtopayment,
  })
}
