import { demo } from '../settings'
import { onDemoEvent } from './demo'
import { onIos, onPhone } from './native'
import { askInTurn } from './permission'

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
  askPermission(): Promise<void>
  /** The device's own page on which location is switched on. */
  openSettings(): Promise<void>
  current(options?: FixOptions): Promise<Fix>
  /** Reports until the returned function is called. */
  watch(options: FixOptions, onFix: (fix: Fix) => void, onError: (error: FixError) => void): () => void
}

const ignore = () => {}
const notPermitted: FixError = { code: 1, message: 'location is not permitted' }
const TOO_LATE = 3

/** Error codes of the plug-in, with the `FixError` code that each stands for */
const phoneErrors: Record<string, number> = {
  'OS-PLUG-GLOC-0003': 1,
  'OS-PLUG-GLOC-0008': 1,
  'OS-PLUG-GLOC-0010': TOO_LATE,
}

/** The plug-in, once the user has been asked for the permission, and the options that go with the answer. */
async function permitted(options: FixOptions = {}) {
  const { Geolocation } = await import('@capacitor/geolocation')
  const ask = async () => {
    const known = await Geolocation.checkPermissions()
    return known.coarseLocation === 'granted' ? known : askInTurn(Geolocation)
  }
  // while location is switched off the plug-in cannot ask; the call for the position then fails by itself
  const given = await ask().catch(() => undefined)
  if (given && given.coarseLocation !== 'granted') throw notPermitted
  // a user who allows only a rough position is not asked for the exact one each time
  const exact = !given || given.location === 'granted'
  return { Geolocation, fitting: { ...options, enableHighAccuracy: exact && options.enableHighAccuracy } }
}

const phone: PositionService = {
  async isOn() {
    const { Geolocation } = await import('@capacitor/geolocation')
    // the plug-in refuses this question while location services are switched off
    return Geolocation.checkPermissions().then(
      () => true,
      () => false,
    )
  },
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
    const started = permitted(options).then(async ({ Geolocation, fitting }) => {
      const id = await Geolocation.watchPosition(fitting, (place, error?: { code?: string; message: string }) => {
        if (place) onFix(place.coords)
        else onError({ code: phoneErrors[error?.code ?? ''] ?? 2, message: error?.message ?? 'no position' })
      })
      return () => Geolocation.clearWatch({ id })
    })
    started.catch(onError)
    return () => void started.then((stop) => stop(), ignore)
  },
}

/** On iOS one call that takes too long ends every watch, so each of them begins anew. */
const iphone: PositionService = {
  ...phone,
  watch(options, onFix, onError) {
    let stop = ignore
    let stopped = false
    const begin = () => {
      stop = phone.watch(options, onFix, (error) => {
        if (error.code === TOO_LATE && !stopped) begin()
        onError(error)
      })
    }
    begin()
    return () => {
      stopped = true
      stop()
    }
  },
}

const browser: PositionService = {
  isOn: async () => 'geolocation' in navigator,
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
  ...(onIos ? iphone : onPhone ? phone : demo ? standIn : browser),
}
