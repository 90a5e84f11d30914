import { watch } from 'vue'
import { readDevice } from '../platform/device'
import { lifecycle } from '../platform/lifecycle'
import { speech } from '../platform/speech'
import { flurryService } from '../services/flurryservice'
import { AppVersion } from '../settings'
import { pressBack } from './back'
import { context } from './context'
import { chooseDashboardCountry, findCountry } from './country'
import { alert } from './dialogs'
import { listen, raise } from './events'
import { openFirstScreen } from './firstscreen'
import { current, go } from './go'
import { homeState } from './home'
import { log, silenceConsole } from './log'
import { awaitPosition, locateAgain, locateOnce } from './position'
import { listenForMessages, PushNotificationFunction } from './push'
import { loadSections } from './sections'
import { enterDeviceInTime, refreshUserToken, restoreUser, signedIn } from './session'
import { loadSliders } from './sliders'
import { readPlace } from './weather'

declare module './events' {
  interface AppEvents {
    /** The app is in view again after a while: what is on show may be old */
    returned: undefined
  }
}

const LONG = 60_000

/** People leave the app open for days. What depends on the time and the place is renewed when they come back. */
async function comeBack(away: number) {
  const long = away > LONG
  if (long) raise('returned')
  const fix = await locateAgain(long)
  if (fix) await readPlace(fix)
}

const renewAll = () => void comeBack(Infinity)
/** A phone may wake before its network: what was asked for in vain is then asked for once more. */
const askLater = () => lifecycle.onNetworkBack(renewAll)

async function checkNetwork() {
  if (await lifecycle.isOnline()) return
  await alert('Kelvora requires a WiFi or data connection, please exit the app or restart your device.', {
    button: 'Exit',
  })
  await lifecycle.exit()
}

/** Runs once a launch, when the preferences are there. What the first screen does not need comes after it. */
export async function deviceReady() {
  context.DeviceInfo = await readDevice()
  void lifecycle.fitNavigationBar()
  void lifecycle.onBackButton(() => void pressBack())
  lifecycle.onReturn((away) => void comeBack(away))
  listen('returned', askLater)
  listen('locationOn', askLater)
  // no screen lies behind one that a push message has opened first, nor at an address that somebody has mistyped
  watch(
    () => current.opened,
    (opened) => !current.name && opened > 1 && go(homeState(), {}, { replace: true }),
  )
  void checkNetwork()
  restoreUser()

  silenceConsole()
  chooseDashboardCountry()
  flurryService.init(AppVersion)

  loadSliders().catch(() => log.error('no pictures for the start screen'))
  if (signedIn())
    refreshUserToken()
      .then(() => loadSections())
      .catch(() => log.error('no dashboard for the user'))
  else enterDeviceInTime()
  await openFirstScreen(listenForMessages())

  PushNotificationFunction()
  void awaitPosition((fix) => void readPlace(fix))
  findCountry()
  speech.askPermission().catch(() => {})
  void locateOnce().then(async (fix) => {
    if (fix) context.DataAvailableweather = await readPlace(fix)
  })
}
