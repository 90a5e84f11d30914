import { shallowReactive } from 'vue'
import { createRouter, isNavigationFailure, NavigationFailureType, type Router, type RouterHistory } from 'vue-router'
import { alert, confirm, dropDialogs } from './dialogs'
import { context } from './context'
import { log } from './log'
import { preferences } from './preferences'
import { signedIn } from './session'
import type { GoOptions, HandOver, Received, Sent, State, StateName } from './states'
import { gateFor, leaveGate } from './walletgate'

/**
 * The screen on show: its state, the parameters it was opened with, how many were opened before it, and by how many
 * steps through the history it was reached, below zero for steps back.
 */
export const current = shallowReactive({
  name: '',
  params: {} as Record<string, unknown>,
  opened: 0,
  steps: 0,
  title: '',
})

let router: Router
let table: Record<string, State> = {}
/** The hand-over of the latest change of screen, until that change is certain. */
let pending: GoOptions | undefined
/** Steps through the history that are under way. */
let steps = 0

/** A screen that was opened, at its place in the history. */
interface Place {
  address: string
  /** What the screen leaves there for a step back to it */
  kept: Record<string, object>
}
const placeOf = (address: string): Place => ({ address, kept: {} })

/** The screens that were opened one after the other, and which of them is on show. */
const trail = { places: [placeOf('')], at: 0, moved: 0 }

/** Keeps the trail with the history, which does not tell what lies behind. */
function leaveTrail(history: RouterHistory) {
  Object.assign(trail, { places: [placeOf(history.location)], at: 0, moved: 0 })
  const { push, replace } = history
  const arrive = (further: number, address: string) => {
    trail.at += trail.moved + further
    trail.moved = 0
    trail.places.splice(trail.at, further ? Infinity : 1, placeOf(address))
  }
  history.push = (to, data) => {
    arrive(1, to)
    push(to, data)
  }
  history.replace = (to, data) => {
    arrive(0, to)
    replace(to, data)
  }
}

export function setTitle(title: string) {
  current.title = title
}

/** How the screen on show was reached: past the PIN screen, or from the side menu. */
const reachedBy = ['WalletInnerpage', 'eventdetailspage', 'ClcikingthroughSide'] as const

/** These marks hold for one screen, or for one that takes its place. */
function endMarks() {
  for (const marker of reachedBy) if (preferences[marker]) preferences[marker] = ''
}

function write({ preferences: keys = {}, context: fields = {} }: HandOver) {
  Object.assign(preferences, keys)
  Object.assign(context, fields)
}

/** Texts travel in the address, lists and records in the history's own state. */
function split(params: object, pattern = '') {
  const path: Record<string, string> = {}
  const query: Record<string, string> = {}
  const lists: Record<string, string> = {}
  for (const [name, value] of Object.entries(params)) {
    if (value == null) continue
    if (typeof value === 'object') lists[name] = JSON.stringify(value)
    else if (pattern.includes(`:${name}`)) path[name] = String(value)
    else query[name] = String(value)
  }
  return { path, query, lists }
}

let sentLists: Record<string, string> = {}

function received(to: { query: object; params: object }) {
  const lists = (globalThis.history?.state as { lists?: Record<string, string> } | undefined)?.lists ?? sentLists
  const parsed = Object.fromEntries(Object.entries(lists).map(([name, text]) => [name, JSON.parse(text) as unknown]))
  return { ...parsed, ...to.query, ...Object.fromEntries(Object.entries(to.params).filter(([, value]) => value)) }
}

const nothing = { render: () => null }

/** Makes the states of the app openable. */
export function installStates(states: Record<string, State>, history: RouterHistory) {
  table = states
  leaveTrail(history)
  // a step through the history overtakes a change that is still under way, and with it what that one hands over
  history.listen((_to, _from, { delta }) => {
    pending = undefined
    sentLists = {}
    steps = delta
    trail.moved += delta
  })
  const routes = Object.entries(states).flatMap(([name, { screen, path = `/${name}` }]) =>
    screen ? [{ name, path, component: screen }] : [],
  )
  router = createRouter({
    history,
    routes: [{ name: 'nowhere', path: '/:unknown(.*)*', component: nothing }, ...routes],
  })

  router.beforeEach((to, from) => {
    const target = table[String(to.name)]
    if (!target) return true
    if (target.user && !signedIn()) {
      void registerPrompt(target.user === true ? undefined : target.user)
      return false
    }
    const gate = target.wallet && gateFor(target.wallet)
    if (!gate) return true
    // one PIN screen is enough on the way back, and none comes behind a payment that was stepped back to
    const replace = !!steps || from.name === gate
    return { name: gate, query: { ...to.query, type: target.wallet }, ...(replace && { replace }) }
  })

  router.afterEach((to, _from, failure) => {
    // a refused step is taken back, but one that was overtaken has been made
    if (failure && !isNavigationFailure(failure, NavigationFailureType.cancelled)) trail.moved = 0
    if (failure) return
    trail.at += trail.moved
    trail.moved = 0
    // of what was opened before the app was loaded again, only the address is left
    for (; trail.at < 0; trail.at++) trail.places.unshift(placeOf(''))
    trail.places[trail.at] ??= placeOf(to.fullPath)
    const name = to.name === 'nowhere' ? '' : String(to.name)
    leaveGate(table[name])
    if (!pending?.replace) endMarks()
    write(pending ?? {})
    pending = undefined
    dropDialogs()
    Object.assign(current, {
      name,
      params: received(to),
      title: table[name]?.title ?? '',
      opened: current.opened + 1,
      steps,
    })
    steps = 0
  })

  router.onError((reason) => {
    log.error('a screen could not be loaded', reason)
    void alert('This screen could not be loaded. Please check your connection and try again.')
  })
  return router
}

async function open(name: string, params: object, options: GoOptions): Promise<boolean> {
  if (!table[name]?.screen) {
    log.warn(`there is no screen "${name}" yet`)
    return false
  }
  const { path, query, lists } = split(params, table[name].path)
  const target = { name, params: path, query }
  // the same screen once more is built afresh, but is no further step in the history
  const replace = options.replace || router.resolve(target).fullPath === router.currentRoute.value.fullPath
  const mine: GoOptions = { ...options, replace }
  pending = mine
  sentLists = lists
  steps = 0
  const failure = await router.push({ ...target, replace, force: true, state: { lists } }).catch(() => true)
  if (pending === mine) pending = undefined
  return !failure && current.name === name
}

/**
 * Opens a state afresh. Of two changes in a row the later one wins. `preferences` and `context` are handed over only
 * if the state really opens. Resolves with whether it did.
 */
export const go = <K extends StateName>(
  name: K,
  ...[params, options]: {} extends Sent<K>
    ? [params?: Sent<K>, options?: GoOptions]
    : [params: Sent<K>, options?: GoOptions]
) => open(name, params ?? {}, options ?? {})

/** Asks a visitor to register; the first button leads to the terms with which registration starts. */
export async function registerPrompt(text = 'Please register to view the Page', onDecline?: () => void) {
  if (await confirm(text)) await go('termsconditions')
  else onDecline?.()
}

/** Opens a state that the server names; an unknown name opens nothing. */
export const goByName = (name: string, params: Record<string, unknown> = {}, options: GoOptions = {}) =>
  open(name, params, options)

/** True when the app has a screen of this name. */
export const isOpenable = (name: string): name is StateName => !!table[name]?.screen

/** Steps back through the history. */
export function stepBack(steps = 1) {
  router.go(-steps)
}

/**
 * Leads back to a state: to where it was opened with these parameters, under whichever of its names, if it lies
 * behind, so that the next step back goes on from there; else it takes the place of the screen on show.
 */
export function goBackTo<K extends StateName>(
  name: K,
  ...[params]: {} extends Sent<K> ? [params?: Sent<K>] : [Sent<K>]
) {
  const wanted = Object.entries(params ?? {}).filter(([, value]) => value != null)
  const place = trail.places.slice(0, trail.at).findLastIndex(({ address }) => {
    const { name: found, query, params: inPath } = router.resolve(address || '/')
    return (
      table[String(found)] === table[name] &&
      wanted.every(([key, value]) => String(value) === (inPath[key] ?? query[key] ?? ''))
    )
  })
  if (place < 0) return void open(name, params ?? {}, { replace: true })
  stepBack(trail.at - place)
}

/**
 * A record that a step back to this screen finds as it was left; a screen that is opened afresh gets a fresh one. Call
 * it at the top of a controller and change the record in place: `const view = kept('view', () => ({ text: '', pages: 1 }))`.
 */
export const kept = <T extends object>(name: string, fresh: () => T) =>
  (trail.places[trail.at]!.kept[name] ??= fresh()) as T

/** The parameters that the screen now opening was given. */
export const paramsOf = <K extends StateName>(_name: K) => current.params as Received<K>
