import { reactive, watch } from 'vue'
import { isEmail } from '../../rules/texts'
import type { EndUser } from '../../services/records'
import { registerService } from '../../services/registerservice'
import { context } from '../../shell/context'
import { alert } from '../../shell/dialogs'
import { failureText, isRefusal } from '../../shell/failures'
import { go, goBackTo } from '../../shell/go'
import { homeState } from '../../shell/home'
import { preferences } from '../../shell/preferences'
import { busyWhile, once, whileOpen } from '../../shell/screen'
import { signedIn } from '../../shell/session'
import { fieldErrors } from '../../ui/fielderrors'
import { registrationRoad } from './otp'

declare module '../../shell/context' {
  interface AppContext {
    /** The form as it was sent for a code, until one is accepted */
    Registration: EndUser | undefined
  }
}

/** The error of a year of birth; the field may stay empty. */
export function birthYearProblem(year?: string | number) {
  const thisYear = new Date().getFullYear()
  return !year || (Number(year) >= 1900 && Number(year) <= thisYear)
    ? ''
    : `Please enter a year from 1900 to ${thisYear}`
}

/** The form with which a visitor asks for a code; its record is a user only once that code was accepted. */
export function registration() {
  const here = whileOpen()
  const sending = busyWhile()
  const User = reactive<EndUser>({ radius: '100.00 Miles', ...context.Registration })
  const { errors, check } = fieldErrors(() => ({
    endUserName: User.endUserName?.trim() ? '' : 'Please enter your name',
    countryCode: User.countryCode ? '' : 'Please choose your country',
    mobileNum: /^\+?[\d\s()-]{6,20}$/.test(User.mobileNum ?? '') ? '' : 'Please enter your mobile number',
    endUserEmailAddr: isEmail(User.endUserEmailAddr) ? '' : 'Please enter your e-mail address',
    year: birthYearProblem(User.year),
  }))

  const RegisterUser = once(async () => {
    // after a registration, the wallet asks for the PIN again
    preferences.STATUS = '0'
    if (!check()) return errors.value?.year && alert('You entered wrong year, please check once')

    const pending: EndUser = {
      ...User,
      endUserName: User.endUserName?.trim(),
      endUserEmailAddr: User.endUserEmailAddr?.trim(),
      uuid: context.DeviceInfo?.uuid,
      mostPopularCategoriesFlag: context.ChangemostPopularCategoriesStatusNoregister,
      platformNotificationsFlag: context.PushNotificationflagNoregister,
      endUser_channel_view_type: context.Endusergridviewflag,
    }
    const { mobileNum = '', countryCode = '', endUserEmailAddr = '', endUserName = '' } = pending
    try {
      const asked = registerService.registerWithOTP(mobileNum, countryCode, endUserEmailAddr, endUserName)
      const { data } = await here(sending.during(asked))
      pending.mobileNum = data?.[0]?.mobileNum ?? mobileNum
      // written, not handed over by `go`: a step back to the code screen would undo later changes of the user
      context.CURRENT_USER = pending
      context.Registration = { ...User }
      await go('otp')
    } catch (error) {
      if (isRefusal(error)) {
        context.CURRENT_USER = undefined
        delete preferences.LOGGED_USER
      }
      await alert(failureText(error))
    }
  })

  // Sending the form again would sign out a registered user, who is led home instead. In a browser there are two ways to get
  // here: a step forward from home, which then lies behind this screen, and a step back from the code while the server still
  // checks it, which leads here before the user is registered.
  if (signedIn()) goBackTo(homeState(), {}, {}, registrationRoad)
  else watch(signedIn, () => go(homeState(), {}, { replace: registrationRoad }))

  return reactive({ User, errors, sending, RegisterUser })
}
