import { demo } from '../settings'
import { onDemoEvent } from './demo'
import { onIos, onPhone } from './native'
import { questionInTurn } from './permission'

export interface Fix {
  latitude: number
  longitude: number
  /** Metres */
  accuracy: number
}
export interface FixOptions {
  maximumAge?: number
  timeout?: number
  enableHighAccuracy?: boolean
}
/** 1: not permitted, 2: no position to be had, 3: took too long */
export interface FixError {
  code: number
  message: string
}

export interface PositionService {
  isOn(): Promise<boolean>
  /** Whether a position can be had without a question to the user. */
  isPermitted(): Promise<boolean>
  askPermission(): Promise<void>
  /** The device's own page on which location is switched on. */
  openSettings(): Promise<void>
  current(options?: FixOptions): Promise<Fix>
  /** Reports until the returned function is called. */
  watch(options: FixOptions, onFix: (fix: Fix) => void, onError: (error: FixError) => void): () => void
}

const TOO_LATE = 3

/** Error codes of the plug-in, with the `FixError` code that each stands for */
const phoneErrors: Record<string, number> = {
  'OS-PLUG-GLOC-0003': 1,
  'OS-PLUG-GLOC-0008': 1,
  'OS-PLUG-GLOC-0010': TOO_LATE,
}
interface PhoneError {
  code?: string
  message?: string
}
const isGiven = ({ coarseLocation }: { coarseLocation: string }) => coarseLocation === 'granted'
const notPermitted: PhoneError = { code: 'OS-PLUG-GLOC-0003', message: 'location is not permitted' }

/** What the user has permitted. The plug-in refuses this question while location services are switched off. */
const permissions = async () => (await import('@capacitor/geolocation')).Geolocation.checkPermissions()

/**
 * The plug-in, once the user has been asked for the permission, and the options that go with the answer. Fails while
 * location is off: at each call for a position, the plug-in would open the system's own question then.
 */
async function permitted(options: FixOptions = {}) {
  const { Geolocation, given } = await questionInTurn('position', async (turn) => {
    const { Geolocation } = await import('@capacitor/geolocation')
    const known = await Geolocation.checkPermissions()
    if (isGiven(known)) return { Geolocation, given: known }
    await turn
    return { Geolocation, given: await Geolocation.requestPermissions() }
  })
  if (!isGiven(given)) throw notPermitted
  // a user who allows only a rough position is not asked for the exact one each time
  const exact = given.location === 'granted'
  return { Geolocation, fitting: { ...options, enableHighAccuracy: exact && options.enableHighAccuracy } }
}

/** Reports until a position takes too long, which ends the watch; on iOS that of any other call ends it too. */
function watchOnce(options: FixOptions, onFix: (fix: Fix) => void, onError: (error: FixError) => void) {
  const fail = ({ code = '', message = 'no position' }: PhoneError = {}) =>
    onError({ code: phoneErrors[code] ?? 2, message })
  const started = permitted(options).then(async ({ Geolocation, fitting }) => {
    const id = await Geolocation.watchPosition(fitting, (place, error?: PhoneError) =>
      place ? onFix(place.coords) : fail(error),
    )
    return () => Geolocation.clearWatch({ id })
  })
  started.catch(fail)
  return () => started.then((stop) => stop()).catch(() => {})
}

const phone: PositionService = {
  isOn: () =>
    permissions().then(
      () => true,
      () => false,
    ),
  isPermitted: () => permissions().then(isGiven),
  async askPermission() {
    await permitted()
  },
  async openSettings() {
    const { AndroidSettings, IOSSettings, NativeSettings } = await import('capacitor-native-settings')
    // iOS lets an app open no page but its own
    await NativeSettings.open({ optionAndroid: AndroidSettings.Location, optionIOS: IOSSettings.App })
  },
  async current(options) {
    const { Geolocation, fitting } = await permitted(options)
    return (await Geolocation.getCurrentPosition(fitting)).coords
  },
  watch(options, onFix, onError) {
    let stopped = false
    let stop: () => Promise<unknown>
    const begin = () => {
      stop = watchOnce(options, onFix, async (error) => {
        onError(error)
        if (error.code !== TOO_LATE) return
        // Android may still hold the old watch; on iOS this could end the wait of other calls
        if (!onIos) await stop()
        if (!stopped) begin()
      })
    }
    begin()
    return () => {
      stopped = true
      void stop()
    }
  },
}

const browser: PositionService = {
  isOn: async () => 'geolocation' in navigator,
  isPermitted: async () => (await navigator.permissions.query({ name: 'geolocation' })).state === 'granted',
  // a browser asks by itself
  askPermission: async () => {},
  openSettings: async () => {},
  current: (options) =>
    new Promise((resolve, reject) =>
      navigator.geolocation.getCurrentPosition(({ coords }) => resolve(coords), reject, options),
    ),
  watch(options, onFix, onError) {
    const id = navigator.geolocation.watchPosition(({ coords }) => onFix(coords), onError, options)
    return () => navigator.geolocation.clearWatch(id)
  },
}

/** In the demo the device stands in Nassau, until the control page moves it. */
let standing: Fix = { latitude: 25.0782, longitude: -77.3431, accuracy: 8 }
const watchers = new Set<(fix: Fix) => void>()
const standIn: PositionService = {
  isOn: async () => true,
  isPermitted: async () => true,
  askPermission: async () => {},
  openSettings: async () => {},
  current: async () => standing,
  watch(_, onFix) {
    watchers.add(onFix)
    queueMicrotask(() => watchers.has(onFix) && onFix(standing))
    return () => watchers.delete(onFix)
  },
}
if (demo && !onPhone)
  onDemoEvent('position', (fix) => {
    standing = fix
    for (const report of [...watchers]) report(fix)
  })

export const position: PositionService = {
  ...(onPhone ? phone : demo ? standIn : browser),
}
