import type { RouterHistory } from 'vue-router'
import { context } from './context'
import { emptied, preferences } from './preferences'
import type { HandOver } from './states'
import { write } from './write'

/**
 * Marks of how a screen was reached: by which link, or from the side menu. They end with the screen that was opened
 * with them, or with one that takes its place, and a step back to it brings them again.
 */
export const noRoad = emptied([
  'FullCouponPage',
  'FullGraphiPage',
  'FullNotificationsPage',
  'AppPage',
  'AppPageCoupon',
  'SurveyAnswerPage',
  'campaignAnswerPage',
  'EnteringtoAppPageLinks',
  'ImagechannelsInnerOtherComcustId',
  'ClcikingthroughSide',
  'enterningfrommyshoppingcart',
])

/** One place in the history, and what belongs to it. */
interface Place {
  /** The state with its texts, also while a gate stands before it */
  address: string
  /** Its parameters that are lists or records, as JSON */
  lists: Record<string, string>
  /** What it was handed, with the values that stood there when it was left */
  handed: Required<HandOver>
  /** What its screen leaves there for a step back */
  kept: Record<string, object>
  /** A link on the screen behind has opened it */
  linked?: boolean
}
const placeOf = (address = ''): Place => ({
  address,
  lists: {},
  handed: { preferences: { ...noRoad }, context: {} },
  kept: {},
})

/** The places in the order in which they were opened, the index of the one reached, and the one that is on show. */
let places: Place[] = []
let at = 0
let shown = placeOf()
/** Steps that were made through the history but have not opened a screen yet. */
let moved = 0
/** How many entries a browser's history holds; it drops the oldest. */
const HELD = 50
/** How many places at the beginning have no entry in the history any more. */
let dropped = 0

export const placeOnShow = () => shown

/** Goes to the place that the steps led to; `beyond` are steps past the oldest entry that the browser still has. */
function follow(beyond = 0) {
  at += moved - beyond
  moved = 0
  // the oldest entry now belongs to a place further back, and the places between the two are gone
  dropped -= places.splice(at + 1, beyond).length
  // places from before a reload are not known
  for (; at < 0; at++) places.unshift(placeOf())
  return (places[at] ??= placeOf())
}

/** Records the places that are opened, because the history does not tell what lies behind the current one. */
export function leaveTrail(history: RouterHistory) {
  places = [(shown = placeOf(history.location))]
  at = moved = dropped = 0
  const { push, replace } = history
  const addPlace = () => {
    follow()
    places.splice(++at, Infinity, placeOf())
    if (at - dropped >= HELD) places[dropped++]!.kept = {}
  }
  history.listen((to, _from, { delta }) => {
    if (delta) return void (moved += delta)
    // an address that was typed in a browser makes a new entry, which has the position of the one before
    addPlace()
    history.state.position = Number(history.state.position) + 1
    replace(to)
  })
  history.push = (to, data) => {
    addPlace()
    push(to, data)
  }
  // a screen that replaces another keeps what that one was handed, and adds its own
  history.replace = (to, data) => {
    const place = follow(data?.beyond as number | undefined)
    places[at] = { ...place, kept: {} }
    replace(to, data)
  }
}

/** Forgets the steps under way, which were refused. */
export const forgetSteps = () => void (moved = 0)

/** Splits steps back into those that the history can make, and those beyond its oldest entry with the address there. */
export function splitSteps(steps: number) {
  const target = Math.max(0, at + moved - steps)
  if (target >= dropped) return { within: steps }
  return { within: at + moved - dropped, beyond: dropped - target, address: places[target]!.address }
}

const valuesOf = <T extends object>(source: T, keys: object) =>
  Object.fromEntries(Object.keys(keys).map((key) => [key, source[key as keyof T]]))

/**
 * Opens a screen at the place that is reached now: writes what that place was handed before and is handed now. The
 * place that is left keeps its own hand-over with the values of this moment.
 */
export function arrive({ address, lists, linked, ...handOver }: HandOver & Partial<Omit<Place, 'handed' | 'kept'>>) {
  const left = shown.handed
  Object.assign(left.preferences, valuesOf(preferences, left.preferences))
  Object.assign(left.context, valuesOf(context, left.context))
  shown = follow()
  shown.address = address ?? shown.address
  shown.lists = lists ?? shown.lists
  shown.linked ||= linked
  Object.assign(shown.handed.preferences, handOver.preferences)
  Object.assign(shown.handed.context, handOver.context)
  write(shown.handed)
  return shown
}

/** How many places are known to lie behind. */
export const placesBehind = () => at

/** How many places without a gap right behind this one fit. */
export function stepsThrough(fits: (address: string) => boolean) {
  const here = at + moved
  return here - 1 - places.slice(0, here).findLastIndex(({ address }) => !fits(address))
}

/** The index of the last place that a link has opened, up to the one on show, and of the last place behind that fits. */
const lastLinked = () => places.slice(0, at + 1).findLastIndex(({ linked }) => linked)
const lastFitting = (fits: (address: string) => boolean) =>
  places.slice(0, at).findLastIndex(({ address }) => fits(address))

/** How many steps back the nearest fitting place lies; 0 if there is none, or only beyond the screen with a link. */
export function stepsTo(fits: (address: string) => boolean) {
  const place = lastFitting(fits)
  return place < 0 || place < lastLinked() - 1 ? 0 : at - place
}

/** Whether a link has led on since the nearest fitting place. */
export const linkedAfter = (fits: (address: string) => boolean) => lastFitting(fits) < lastLinked()
