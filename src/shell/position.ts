import type { Place } from '../platform/directions'
import { getCurrentScope, onScopeDispose, ref } from 'vue'
import { position, type Fix, type FixOptions } from '../platform/position'
import { GetDistance, GetDistanceWithUnits } from '../rules/distances'
import { context } from './context'
import { alert, confirm } from './dialogs'
import { listen, raise } from './events'
import { log } from './log'
import { preferences } from './preferences'
import { busyWhile, latest, pause, whileOpen } from './screen'

declare module './context' {
  interface AppContext {
    CurrentLatitude: number
    CurrentLongitude: number
    /** Present once a position is known; only its presence is tested */
    PositionValue: unknown
  }
}
declare module './events' {
  interface AppEvents {
    /** Location services have been switched on while the app was out of view */
    locationOn: undefined
  }
}
declare module './preferences' {
  interface Preferences {
    /** Non-empty once the device has ever been located; it holds no coordinates */
    CurrentPositionValues: string
  }
}

const MIN_ACCURACY_IN_METRES = 20
const MAX_POSITION_ERRORS_BEFORE_RESET = 3
const TIMED_OUT = 3
const watchOptions = { maximumAge: 60_000, timeout: 15_000, enableHighAccuracy: true }

function located({ latitude, longitude }: Fix) {
  context.CurrentLatitude = latitude
  context.CurrentLongitude = longitude
  preferences.CurrentPositionValues = 'located'
}

let stopWatch: (() => void) | undefined
/** How many errors the watch has reported since its last fix */
let errors = 0
const waiting = new Set<(fix: Fix) => void>()

function startWatch() {
  errors = 0
  stopWatch?.()
  stopWatch = position.watch(
    watchOptions,
    (fix) => {
      errors = 0
      if (fix.accuracy > MIN_ACCURACY_IN_METRES) return
      endWatch()
      located(fix)
      const callers = [...waiting]
      waiting.clear()
      for (const caller of callers) caller(fix)
    },
    ({ code }) => {
      if (++errors >= MAX_POSITION_ERRORS_BEFORE_RESET && code === TIMED_OUT) startWatch()
    },
  )
}

/** Starts a watch, also after an error: a device may report nothing more then, even once the permission is given. */
function joinWatch() {
  if (!stopWatch || errors) startWatch()
}

function endWatch() {
  stopWatch?.()
  stopWatch = undefined
}

/** Whether location services were on when the device was asked last; undefined if it did not say */
let wasOn: boolean | undefined
async function locationIsOn() {
  wasOn = await position.isOn().catch((error: unknown) => {
    log.error('The following error occurred: ', error)
    return undefined
  })
  return wasOn
}

/**
 * Calls `onFix` once with the next fix of 20 m or better, but never if location services are off. All callers share one
 * watch. Returns a function that ends the wait.
 */
export async function awaitPosition(onFix: (fix: Fix) => void): Promise<() => void> {
  const leave = () => void waiting.delete(onFix)
  if (!(await locationIsOn())) return leave
  waiting.add(onFix)
  joinWatch()
  return leave
}

const locationOff =
  'Your GPS is switched off and this will limit some functionality in the app - would you like to open the Settings page to turn it ON?'

/**
 * For a screen that opens and needs the device's position: runs the watch until a good fix arrives, or offers the
 * location settings if location is off. With `warmUp` it also asks the receiver once, with these options.
 */
export async function watchPosition({ warmUp }: { warmUp?: FixOptions } = {}) {
  listen('locationOn', joinWatch)
  const isOn = await locationIsOn()
  if (isOn) {
    if (warmUp) position.current(warmUp).catch(() => {})
    joinWatch()
  } else if (isOn === false && (await confirm(locationOff, { title: 'Open Location Settings?' })))
    await position.openSettings()
}

function take(fix: Fix) {
  context.PositionValue = fix
  located(fix)
}
/** Without a fix, one of an earlier run still counts as "located". */
function takeNone() {
  context.PositionValue = preferences.CurrentPositionValues
}

/** Asks for the device's position once, whatever its accuracy. */
export async function locateOnce(options?: FixOptions): Promise<Fix | undefined> {
  try {
    const fix = await position.current(options)
    take(fix)
    return fix
  } catch {
    takeNone()
    return undefined
  }
}

/** Follows the device, whatever the accuracy, until the screen closes. */
export function followPosition() {
  let stop = () => {}
  const begin = () => {
    stop()
    stop = position.watch({ enableHighAccuracy: true }, take, takeNone)
  }
  begin()
  listen('locationOn', begin)
  if (getCurrentScope()) onScopeDispose(() => stop())
}

/** How long a screen waits for the position after a return to the app, in milliseconds */
const PATIENCE = 3000
let returning: Promise<unknown> = Promise.resolve()

/**
 * For an app that comes back into view: locates the device if location has been switched on meanwhile, or after a
 * `long` time, for which nobody is asked for a permission. Resolves without a fix where nothing changes.
 */
export function locateAgain(long: boolean) {
  async function locate() {
    const wasOff = wasOn === false
    if (!(await locationIsOn())) return undefined
    if (wasOff) raise('locationOn')
    else if (!long || !(await position.isPermitted().catch(() => false))) return undefined
    return locateOnce({ timeout: 10_000, maximumAge: watchOptions.maximumAge })
  }
  const fix = locate()
  returning = Promise.race([fix, pause(PATIENCE)])
  return fix
}

/** Where the device is, after a moment in which a return to the app may still be locating it. */
export const whereDeviceIsNow = () => returning.then(whereDeviceIs)

let asked = false

/** How far places are from the device. */
export const distancefactory = {
  /** The origin of the last `GetDistanceFromMe` */
  PresentLat: 0,
  PresentLong: 0,
  /** Statute miles from the device; 0 while its position is unknown. */
  GetDistanceFromMe(latitude: number, longitude: number) {
    if (!asked) {
      asked = true
      context.PositionValue ??= preferences.CurrentPositionValues
      void locateOnce()
    }
    const known = context.PositionValue && context.CurrentLatitude != null && context.CurrentLongitude != null
    this.PresentLat = known ? context.CurrentLatitude! : 0
    this.PresentLong = known ? context.CurrentLongitude! : 0
    return GetDistance(this.PresentLat, this.PresentLong, latitude, longitude)
  },
  GetDistance,
  GetDistanceWithUnits,
}

/** Where the device is, as far as that is known; else 0 and 0. */
export const whereDeviceIs = (): Place => [context.CurrentLatitude ?? 0, context.CurrentLongitude ?? 0]

export const notLocated = 'Your phone has not been located yet. Please try again later.'

/**
 * For a form that can store the device's position as the user's home. The device is located when the user wants that,
 * since the form may have been open for a while. `notice` says if there was no position the last time.
 */
export function homePlace() {
  const newest = latest()
  const here = whileOpen()
  const locating = busyWhile()
  const notice = ref('')
  async function locate() {
    const fix = await newest(locateOnce({ timeout: 10_000, enableHighAccuracy: true }))
    notice.value = fix ? '' : 'Your position is not available.'
    return fix
  }
  void locate()
  /**
   * Asks the user whether to store the device's place as home (`ticked`) or to remove the stored one. Resolves with the
   * new place, which is 0 and 0 once removed; undefined if nothing changes.
   */
  async function change(ticked: boolean, questions: { take: string; leave: string }): Promise<Place | undefined> {
    if (!ticked) return (await here(confirm(questions.leave))) ? [0, 0] : undefined
    const fix = await locating.during(locate())
    const place: Place = fix ? [fix.latitude, fix.longitude] : whereDeviceIs()
    if (!place.some(Boolean)) {
      await alert(notLocated)
      return undefined
    }
    const older = fix ? '' : ' Your phone cannot be located now: an older place, the last that is known, would be used.'
    return (await here(confirm(questions.take + older))) ? place : undefined
  }
  return { locating, notice, change }
}
