import { position, type Fix } from '../platform/position'
import { GetDistance, GetDistanceWithUnits } from '../rules/distances'
import { context } from './context'
import { log } from './log'
import { preferences } from './preferences'

declare module './context' {
  interface AppContext {
    CurrentLatitude: number
    CurrentLongitude: number
    /** Present once a position is known; only its presence is tested */
    PositionValue: unknown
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
const waiting = new Set<(fix: Fix) => void>()

function startWatch() {
  let errors = 0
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

function endWatch() {
  stopWatch?.()
  stopWatch = undefined
}

/**
 * Calls once with the next fix of 20 m or better. The app has one watch: whoever needs a position joins it or starts
 * it again. Nothing happens while location services are off. Returns how to leave it.
 */
export async function awaitPosition(onFix: (fix: Fix) => void): Promise<() => void> {
  const leave = () => void waiting.delete(onFix)
  try {
    if (!(await position.isOn())) return leave
  } catch (error) {
    log.error('The following error occurred: ', error)
    return leave
  }
  waiting.add(onFix)
  if (!stopWatch) startWatch()
  return leave
}

/** Asks once, whatever the accuracy. Without an answer an earlier run's fix still counts as "located". */
export async function locateOnce(): Promise<Fix | undefined> {
  try {
    const fix = await position.current()
    context.PositionValue = fix
    located(fix)
    return fix
  } catch {
    context.PositionValue = preferences.CurrentPositionValues
    return undefined
  }
}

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
