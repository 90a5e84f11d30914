import { reactive, ref } from 'vue'
import { customerservice } from '../../services/customerservice'
import { RequestFailed } from '../../services/http'
import { openMessage } from '../../shell/dialogs'
import { setEmployee } from '../../shell/employee'
import { changeText, failureText } from '../../shell/failures'
import { go, paramsOf } from '../../shell/go'
import { log } from '../../shell/log'
import { once, whileOpen } from '../../shell/screen'
import { fieldErrors } from '../../ui/fielderrors'
import { leaveTill } from './back'
import { takeCompany } from './screen'

/** The sign-in of an employee for one company, on the phone that is its premium point of sale. */
export function signin() {
  const { commcustid = '', publicchannelid } = paramsOf('scanandpayloginpremium')
  const here = whileOpen()
  const form = reactive({ user: '', password: '' })
  const { errors, check } = fieldErrors(() => ({
    user: form.user.trim() ? '' : 'Enter user ID',
    password: form.password.trim() ? '' : 'Enter password',
  }))
  const picture = ref<string>()

  takeCompany(commcustid, here).then(
    ({ commCustImage }) => (picture.value = commCustImage?.filePath),
    () => log.error('no company at the sign-in'),
  )

  const login = once(async () => {
    if (!check()) return
    const empId = form.user.trim()
    const signedIn = customerservice.pemiumposmemlogin(empId, form.password, commcustid).then((employee) => {
      if (!employee?.empId) throw new Error('a sign-in without an employee')
      // the employee before is signed out now, even if the user has left the screen
      setEmployee({ ...employee, commCustId: commcustid })
    })
    try {
      await here(signedIn)
    } catch (error) {
      const html =
        error instanceof RequestFailed
          ? changeText(error, 'You may be signed in all the same: please try again.')
          : failureText(error)
      return openMessage({ title: 'Alert', html }, { firm: true })
    }
    // replaces the sign-in, so that no step back leads to it
    await go('scanandpayposlistpremium', { commcustid, publicchannelid }, { replace: true })
  })

  return reactive({ form, errors, picture, login, cancel: leaveTill })
}
