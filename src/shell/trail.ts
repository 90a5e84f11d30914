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

/** The places that were opened one after the other, which of them is reached, and whose screen is on show. */
let places: Place[] = []
let at = 0
let shown = placeOf()
/** Steps that were made through the history but have not opened a screen yet. */
let moved = 0
/** Browsers hold so many entries of their history, and drop the oldest. */
const HELD = 50
/** How many places at the beginning have no entry any more. */
let dropped = 0

export const placeOnShow = () => shown

/** Takes over the steps that were made, of which so many led on from the oldest entry. */
function follow(beyond = 0) {
  at += moved - beyond
  moved = 0
  // that entry is now the one of a place further back, and what lay between the two is gone
  dropped -= places.splice(at + 1, beyond).length
  // of what was opened before the app was loaded again, nothing is known
  for (; at < 0; at++) places.unshift(placeOf())
  return (places[at] ??= placeOf())
}

/** Keeps the trail with the history, which does not tell what lies behind. */
export function leaveTrail(history: RouterHistory) {
  places = [(shown = placeOf(history.location))]
  at = moved = dropped = 0
  const { push, replace } = history
  const further = () => {
    follow()
    places.splice(++at, Infinity, placeOf())
    if (at - dropped >= HELD) places[dropped++]!.kept = {}
  }
  history.listen((to, _from, { delta }) => {
    if (delta) return void (moved += delta)
    // an address that was typed in a browser is no step, but an entry with the number of the one before
    further()
    history.state.position = Number(history.state.position) + 1
    replace(to)
  })
  history.push = (to, data) => {
    further()
    push(to, data)
  }
  // what takes a screen's place adds its own to what that one was handed
  history.replace = (to, data) => {
    const place = follow(data?.beyond as number | undefined)
    places[at] = { ...place, kept: {} }
    replace(to, data)
  }
}

/** The steps under way were refused, and are taken back. */
export const forgetSteps = () => void (moved = 0)

/** So many steps back: how many of them the history can make, and the place that the others lead on to, if any. */
export function splitSteps(steps: number) {
  const target = Math.max(0, at + moved - steps)
  if (target >= dropped) return { within: steps }
  return { within: at + moved - dropped, beyond: dropped - target, address: places[target]!.address }
}

const valuesOf = <T extends object>(source: T, keys: object) =>
  Object.fromEntries(Object.keys(keys).map((key) => [key, source[key as keyof T]]))

/**
 * A screen opens at the place that is reached now, with what that place was handed before and is handed now. The
 * screen that closes leaves its own hand-over as it has become.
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

/** Steps back to the nearest place behind whose address fits; 0 when none does, up to the one with the latest link. */
export function stepsTo(fits: (address: string) => boolean) {
  const link = places.slice(0, at + 1).findLastIndex(({ linked }) => linked)
  const place = places.slice(0, at).findLastIndex(({ address }) => fits(address))
  return place < 0 || place < link - 1 ? 0 : at - place
}
