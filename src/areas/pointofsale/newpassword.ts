/*
 * Takes a new password typed twice, has the server set it, then signs the employee out and goes to
 * the login screen. The form drives both the error texts and the list of hints, while `create`
 * runs the steps in order. The `changed` flag splits that run in two: until it is set, a failure
 * means starting again with the checks and the question; afterwards only the sign-out is repeated.
 */
import { computed, reactive, ref } from 'vue'
import { customerservice } from '../../services/customerservice'
import { alert, confirm } from '../../shell/dialogs'
import { changeText, failureText } from '../../shell/failures'
import { go, paramsOf } from '../../shell/go'
import { preferences } from '../../shell/preferences'
import { busyWhile, once, whileOpen } from '../../shell/screen'
import { leaveFor } from './back'
import { signOut } from './signout'

/** The rules for a password. Any special character but "_" counts, although the hints name only a few. */
const fits = /^(?=.*[A-Z])(?=.*[a-z])(?=.*\d)(?=.*[^\w\s]).{8,}$/s
const hints = [
  { text: 'A Lowercase Letter', met: /[a-z]/ },
  { text: 'A Capital (Uppercase) Letter', met: /[A-Z]/ },
  { text: 'A Number', met: /\d/ },
  { text: 'A Special Character', met: /[!@#$%^&*]/ },
  { text: 'Minimum 8 Characters', met: /.{8}/s },
]

const perhapsNew = 'Your new password may hold already: please use it when you sign in next, or try again.'

/** Where an employee of a premium point of sale takes a new password, and signs in with it. */
export function newpassword() {
  const { commcustid = '', publicchannelid } = paramsOf('scanandpayresetpinpremium')
  const empId = preferences.EMPIDVALUE!
  const here = whileOpen()
  const busy = busyWhile()
  const form = reactive({ password: '', again: '' })
  /** True once the password is changed; only the sign-out may still fail */
  const changed = ref(false)
  const tried = ref(false)
  /** The errors of the fields */
  const problems = computed(() => {
    // A mismatch shows while the user is still typing, but an empty field is reported only after
    // the first try. With "Ab1" above and "Ab" below, the second field says "Password Mismatch."
    // at once; with both empty, only the first field ever complains, since the two are equal.
    const { password, again } = form
    const weak = password ? 'Your password lacks something that is named below' : 'Please enter a password'
    return {
      password: tried.value && !fits.test(password) ? weak : '',
      again: again === password ? '' : again ? 'Password Mismatch.' : tried.value ? 'Please enter it once more' : '',
    }
  })

  const create = once(async () => {
    tried.value = true
    // Once the password is changed, a further press skips the checks, the question and the change,
    // and goes straight to the sign-out.
    if (!changed.value && Object.values(problems.value).some(Boolean)) return
    if (!changed.value && !(await here(confirm('Are you sure you want to reset password?')))) return
    try {
      if (!changed.value) {
        await busy.during(customerservice.premiumscanandpayreset(empId, commcustid, form.password))
        changed.value = true
        await here(alert('Your Password has been changed', { title: 'Success ', button: 'OK' }))
      }
      await busy.during(signOut(commcustid, empId))
    } catch (error) {
      // Before the change is known to have worked, the text must allow for a password that was set
      // although the call failed; after it, only the sign-out can be at fault.
      return here(alert(changed.value ? failureText(error) : changeText(error, perhapsNew)))
    }
    await here(Promise.resolve())
    await go('scanandpayloginpremium', { commcustid, publicchannelid }, { replace: true })
  })

  const cancel = once(async () => {
    if (await here(confirm('Are you sure you want to Cancel'))) leaveFor('poslist', 'premium')
  })

  return reactive({
    form,
    busy,
    changed,
    hints: computed(() => hints.map(({ text, met }) => ({ text, met: met.test(form.password) }))),
    tried,
    problems,
    create,
    cancel,
  })
}
