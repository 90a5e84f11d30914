import { position } from '../../platform/position'
import { categoriesService } from '../../services/categoriesservice'
import { registerService } from '../../services/registerservice'
import { context } from '../../shell/context'
import { log } from '../../shell/log'
import { loadSideMenu } from '../../shell/menus'
import { locateOnce } from '../../shell/position'
import { reportDevice } from '../../shell/push'
import { refreshUser, signedIn, user } from '../../shell/session'
import { readPlace } from '../../shell/weather'

const MENU_AGAIN_AFTER = 3000
const PUSH_TOKEN_AFTER = 3000
const DEVICE_AFTER = 4100

/** Runs after a while, even if the user has left home, but only if the device has registered for push messages. */
const withPushToken = (milliseconds: number, act: (registrationId: string) => void) =>
  setTimeout(() => {
    const registrationId = context.REGISTEREDID?.registrationId
    if (signedIn() && registrationId) act(registrationId)
  }, milliseconds)

async function postPosition() {
  const fix = await locateOnce({ enableHighAccuracy: false, timeout: 5000, maximumAge: 10_000 })
  const id = user()?.id
  if (fix && id != null) await categoriesService.getCurrentPositionsbackground(fix.latitude, fix.longitude, id)
}

/** A new device may have had no token yet, so a menu that fails is asked for once more. */
const loadMenu = () =>
  loadSideMenu().catch(() => setTimeout(() => loadSideMenu().catch(() => log.warn('no side menu')), MENU_AGAIN_AFTER))

/** Updates that the home screen starts for the rest of the app on every opening. Their failures are only logged. */
export function homeduties() {
  void locateOnce().then((fix) => fix && readPlace(fix))
  position.askPermission().catch(() => log.warn('location is not permitted'))
  void loadMenu()
  if (!signedIn()) return
  refreshUser().catch(() => log.warn('the user record could not be refreshed'))
  postPosition().catch(() => log.warn('the position could not be sent'))
  withPushToken(PUSH_TOKEN_AFTER, (token) => {
    const { id, platform = context.DeviceInfo!.platform } = user()!
    void registerService.registerDevice(id, platform, token)
  })
  withPushToken(DEVICE_AFTER, reportDevice)
}
