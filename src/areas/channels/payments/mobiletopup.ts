/*
 * Keeps the values of the top-up form and tests them before submit shows its message. The field
 * checks and the amount limits read the same form, and both must accept it.
 */
import { reactive } from 'vue'
import { typedAmount } from '../../../rules/money'
import { alert } from '../../../shell/dialogs'
import { paramsOf, setTitle } from '../../../shell/go'
import { once } from '../../../shell/screen'
import { user } from '../../../shell/session'
import { fieldErrors } from '../../../ui/fielderrors'
import { from, problemOf, problemOfAgain } from './payment'

/**
 * A least of 0 is not above zero, so from() falls back to 0.01 and its own message.
 */
export const limits = from(0, undefined)

/** The form for a top-up: the mobile number and the amount. */
export function mobiletopup() {
  const { Name } = paramsOf('mobiletopup')
  const form = reactive({
    Mynumber: 'MyNumbers' as 'MyNumbers' | 'OtherMobileNumber',
    other: '',
    again: '',
    amount: '',
  })
  const { errors, check } = fieldErrors(() => {
    // With MyNumbers the two number fields yield empty errors, whatever was typed in them before.
    const isOther = form.Mynumber === 'OtherMobileNumber'
    return {
      other: isOther ? problemOf(form.other, /^\d{1,10}$/, 'Up to ten digits') : '',
      again: isOther ? problemOfAgain(form.again, form.other) : '',
      amount: problemOf(form.amount),
    }
  })
  if (Name) setTitle(`${Name} Channel`)

  return reactive({
    form,
    own: user()?.mobileNum,
    errors,
    submit: once(async () => {
      if (!check() || typedAmount(form.amount, limits).problem) return
      await alert('Top-ups are not possible yet.')
    }),
  })
}
