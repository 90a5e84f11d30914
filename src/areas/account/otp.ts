import { computed, reactive, ref } from 'vue'
import { db_surveyfactory } from '../../DB_factories/progress'
import { lifecycle } from '../../platform/lifecycle'
import { sameId } from '../../rules/ids'
import { flurryService } from '../../services/flurryservice'
import { otpservice } from '../../services/otpservice'
import type { EndUser } from '../../services/records'
import { registerService } from '../../services/registerservice'
import { AppVersion } from '../../settings'
import { context } from '../../shell/context'
import { alert } from '../../shell/dialogs'
import { changeText, isRefusal, serverWords } from '../../shell/failures'
import { current, go } from '../../shell/go'
import { homeState } from '../../shell/home'
import { log } from '../../shell/log'
import { preferences } from '../../shell/preferences'
import { reportDevice } from '../../shell/push'
import { busyWhile, once } from '../../shell/screen'
import { loadSections } from '../../shell/sections'
import { acceptUser, signedIn, user } from '../../shell/session'
import type { StateName } from '../../shell/states'
import { serverText, serverTexts } from '../../shell/texts'
import { fieldErrors } from '../../ui/fielderrors'

declare module '../../shell/preferences' {
  interface Preferences {
    /** Wrong registration codes, and how often they closed the code screen */
    Counvalue: string
    blockCounvalue: string
  }
}

const TRIES = 3
const LOCKS = 3
const LOCK_LENGTH = 15 * 60_000

const perhapsRight = 'If this is the code that we sent you, please try it once more.'

/** Home takes the place of the whole registration, so that a step back leads to what was there before it. */
export const registrationRoad: StateName[] = ['termsconditions', 'registration', 'otp']

/** The countdown of a lock runs on when its screen has closed; the next screen starts without it. */
let countdown: ReturnType<typeof setInterval> | undefined

const count = (key: 'Counvalue' | 'blockCounvalue') => Number(preferences[key] ?? 0)
const asWritten = (time: number) => {
  const seconds = Math.floor(time / 1000)
  return `${String(Math.floor(seconds / 60)).padStart(2, '0')}:${String(seconds % 60).padStart(2, '0')}`
}

/** Updates that follow an accepted code, while the home screen is already open. */
function reportNewUser() {
  const { id, platform } = user()!
  const pushToken = context.REGISTEREDID?.registrationId ?? null
  const device = context.DeviceInfo!
  const stillThere = () => user()?.id === id
  registerService
    .registerDevice(id, platform ?? device.platform, pushToken)
    .catch(() => log.error('the device of the new user could not be registered'))
  setTimeout(() => {
    if (!stillThere()) return
    reportDevice(pushToken)
    void registerService.BatchJoBFromMobile(id, device.platform)
    void registerService.BatchJoBFromMobileForSurvey(id, device.platform, device.uuid)
    void registerService.BatchJoBFromMobileWithrespectCommcustID(id, device.platform)
  }, 2000)
  setTimeout(() => {
    if (!stillThere()) return
    void registerService.BatchJoBFromMobileForSurveyCommcust(id)
    void registerService.batchjobforAdvanceNotifications(id)
  }, 4000)
}

/** Signs a person in by the code that the server sent; three wrong ones close the entry for a while. */
export function otp() {
  const pending = context.CURRENT_USER ?? {}
  const sending = busyWhile()
  const OTPCode = ref('')
  const { errors, check } = fieldErrors(() => ({ code: /^\d+$/.test(OTPCode.value) ? '' : 'Please enter the code' }))
  const AlertMessage = ref('')
  const texts = serverTexts({
    validateotpstoppinginterval: 'Too many wrong codes. Please wait 15 minutes and try again.',
    validateotpblockmessage: 'Too many wrong codes. Please contact customer service.',
  })
  /** Milliseconds that the entry stays closed */
  const remaining = ref(0)
  const blocked = ref(false)
  const locking = ref(false)
  const closed = computed(() => locking.value || blocked.value)
  let tries = count('Counvalue')
  let locks = count('blockCounvalue')

  const report = () => otpservice.wrongattempts(pending.mobileNum ?? '', pending.endUserEmailAddr ?? '')

  async function lock() {
    locking.value = true
    await alert(texts.validateotpstoppinginterval)
    void report()
    context.TimerOn = true
    const deadline = Date.now() + LOCK_LENGTH
    remaining.value = LOCK_LENGTH
    clearInterval(countdown)
    countdown = setInterval(() => {
      remaining.value = Math.max(0, deadline - Date.now())
      if (remaining.value) return
      clearInterval(countdown)
      tries = 0
      context.TimerOn = false
      locking.value = false
    }, 1000)
    preferences.blockCounvalue = String(++locks)
  }

  async function block() {
    blocked.value = true
    context.TimerOn = true
    void report()
    preferences.blockCounvalue = String(++locks)
    await alert(texts.validateotpblockmessage)
    await lifecycle.exit()
  }

  async function accept(record: EndUser) {
    if (!sameId(user()?.id, record.id)) void db_surveyfactory.ForgetAll()
    acceptUser(record)
    context.Registration = undefined
    // the user is registered even if the screen was left meanwhile; menus and footer still show what visitors get
    if (current.name === 'otp') await go('categories', {}, { replace: registrationRoad })
    else loadSections().catch(() => log.error('no dashboard for the new user'))
    reportNewUser()
  }

  const Verify = once(async () => {
    if (closed.value || !check()) return
    pending.otpNum = OTPCode.value
    preferences.Counvalue = String(tries)
    if (tries >= TRIES) {
      OTPCode.value = ''
      return locks >= LOCKS ? block() : lock()
    }
    let record: EndUser | undefined
    try {
      record = (await sending.during(otpservice.verifyOTP(pending))).data?.[0]
      flurryService.init(AppVersion)
    } catch (error) {
      if (!isRefusal(error)) {
        // some servers refuse a wrong code by breaking down with a message
        if (serverWords(error)) tries++
        return alert(changeText(error, perhapsRight))
      }
    }
    if (record?.otpRequired === false && record.id != null) return accept(record)
    tries++
    OTPCode.value = ''
    await alert('Please enter the correct OTP')
  })

  // a step back can lead here after the registration, when nobody is left to register
  if (!context.CURRENT_USER || signedIn()) void go(homeState(), {}, { replace: registrationRoad })
  clearInterval(countdown)
  context.TimerOn = false
  void serverText('AppRegistrationSuccessMessage', 'Please enter the code that we sent you.').then(
    (text) => (AlertMessage.value = text),
  )

  return reactive({
    OTPCode,
    errors,
    AlertMessage,
    number: pending.mobileNum,
    texts,
    closed,
    sending,
    blocked,
    countdown: computed(() => (remaining.value ? asWritten(remaining.value) : '')),
    Verify,
  })
}
