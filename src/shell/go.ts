import { shallowReactive } from 'vue'
import {
  createRouter,
  isNavigationFailure,
  NavigationFailureType,
  type RouteLocation,
  type Router,
  type RouterHistory,
} from 'vue-router'
import { alert, dropDialogs } from './dialogs'
import { worksFor } from './employee'
import { raise } from './events'
import { log } from './log'
import { signedIn } from './session'
import type { GoOptions, Received, Sent, State, StateName } from './states'
import {
  arrive,
  forgetSteps,
  leaveTrail,
  linkedAfter,
  noRoad,
  placeOnShow,
  splitSteps,
  stepsThrough,
  stepsTo,
} from './trail'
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
  /** Without the footer bar */
  bare: false,
  /** Behind the wallet's PIN */
  pays: false,
  /** What a tap on the title does */
  pressTitle: undefined as (() => unknown) | undefined,
  /** The state that was asked for, while the screen on show is a gate that stands before it */
  asked: undefined as { name: string; params: Record<string, unknown> } | undefined,
})

let router: Router
let table: Record<string, State> = {}
/** What the latest change of screen hands over, until that change is certain. */
let pending: (GoOptions & { lists: Record<string, string> }) | undefined
/** Steps through the history that are under way. */
let steps = 0

/** Names the screen on show in the title bar; with `press` the title is a button. */
export function setTitle(title: string, press?: () => unknown) {
  Object.assign(current, { title, pressTitle: press })
}

/** Texts travel in the address, lists and records stay with the place in the history. */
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

function received(to: Pick<RouteLocation, 'query' | 'params'>, lists: Record<string, string>): Record<string, unknown> {
  const parsed = Object.fromEntries(Object.entries(lists).map(([name, text]) => [name, JSON.parse(text) as unknown]))
  return { ...parsed, ...to.query, ...Object.fromEntries(Object.entries(to.params).filter(([, value]) => value)) }
}

/** The name of the state that an address opens */
const stateAt = (address: string) => router.resolve(address || '/').name as StateName

const nothing = { render: () => null }

/** A state becomes a route when it is first led to: all of them at once would hold up the start of the app. */
function routed(name: string) {
  const { screen, path = `/${name}` } = table[name] ?? {}
  if (screen && !router.hasRoute(name)) router.addRoute({ name, path, component: screen })
  return name
}

/** The screen that must come before a state, if one must: the wallet's PIN, or an employee's sign-in. */
function gateBefore({ wallet, employee }: State, { query }: RouteLocation) {
  const pin = wallet && gateFor(wallet)
  if (pin) return { name: pin, query: { type: wallet } }
  const { commcustid, publicchannelid } = query as Record<string, string | undefined>
  if (employee && !worksFor(commcustid))
    return { name: 'scanandpayloginpremium', query: { commcustid, publicchannelid } }
  return undefined
}

/** Makes the states of the app openable; `askToRegister` gets the words of a state that refuses a visitor. */
export function installStates(
  states: Record<string, State>,
  history: RouterHistory,
  askToRegister: (text?: string) => unknown,
) {
  table = states
  leaveTrail(history)
  // a step through the history cancels a change that is still under way, so nothing of that is handed over
  history.listen((to, _from, { delta }) => {
    pending = undefined
    steps = delta
    // in a browser the step may lead to a screen from before a reload, which has no route yet
    routed(to.split(/[/?]/)[1]!)
  })
  router = createRouter({ history, routes: [{ name: 'nowhere', path: '/:unknown(.*)*', component: nothing }] })

  router.beforeEach((to) => {
    const target = table[String(to.name)]
    if (!target) return true
    if (target.user && !signedIn()) {
      void askToRegister(target.user === true ? undefined : target.user)
      return false
    }
    const gate = gateBefore(target, to)
    // after a step through the history, the gate takes the entry of the screen that it guards
    return gate ? { ...gate, name: routed(gate.name), ...(steps && { replace: true }) } : true
  })

  router.afterEach((to, _from, failure) => {
    // the router takes back a step that was refused, but not one that a further change has overtaken
    if (failure && steps && !isNavigationFailure(failure, NavigationFailureType.cancelled)) forgetSteps()
    if (failure) return
    const name = to.name === 'nowhere' ? '' : String(to.name)
    leaveGate(table[name])
    const gated = to.redirectedFrom
    const place = arrive({
      ...pending,
      // after a step the place keeps the address that it was opened for, although a gate may stand there
      address: steps ? undefined : (gated ?? to).fullPath,
      // the marks of a link that led to a gate do not hold after it
      preferences: { ...pending?.preferences, ...(gated && noRoad) },
    })
    const wanted = router.resolve(place.address || to)
    const asked = wanted.name === to.name ? undefined : wanted
    pending = undefined
    dropDialogs()
    Object.assign(current, {
      name,
      params: received(to, asked ? {} : place.lists),
      asked: asked && { name: String(asked.name), params: received(asked, place.lists) },
      title: table[name]?.title ?? '',
      bare: !!table[name]?.bare,
      pays: !!table[name]?.wallet,
      pressTitle: undefined,
      opened: current.opened + 1,
      steps,
    })
    steps = 0
  })

  router.onError((reason) => {
    log.error('a screen could not be loaded', reason)
    void alert('This screen could not be loaded. Please check your connection and try again.').then(() =>
      raise('notOpened'),
    )
  })
  return router
}

/**
 * Steps back through the history, and goes on before the screen there opens, so that another one can take its place.
 * `beyond` is how many more steps would be needed if the browser still had all entries.
 */
async function stepUnseen(count: number) {
  const { within, beyond, address } = splitSteps(count)
  if (within)
    await new Promise<void>((resolve) => {
      const arrived = router.options.history.listen(() => {
        arrived()
        resolve()
      })
      router.go(-within)
    })
  return { beyond, address }
}

/** Whether there is a screen for a state, which the server may have named. */
export function hasScreen(name: string) {
  if (!table[name]?.screen) log.warn(`there is no screen "${name}" yet`)
  return !!table[name]?.screen
}

async function open(name: string, params: object, options: GoOptions): Promise<boolean> {
  if (!hasScreen(name)) return false
  const { path, query, lists } = split(params, table[name]!.path)
  const target = { name: routed(name), params: path, query }
  // the same screen with the same parameters is built afresh, but gets no further entry in the history
  const replace =
    !!options.replace ||
    router.resolve(target).fullPath === placeOnShow().address ||
    // the PIN screen takes the wallet's place, since the wallet opens again after it
    (name === 'wallet' && current.name === 'mainwallet')
  const road = Array.isArray(options.replace) ? options.replace : []
  const ended = stepsThrough((address) => road.includes(stateAt(address)))
  const { beyond }: { beyond?: number } = ended ? await stepUnseen(ended) : {}
  const mine = { ...options, lists }
  pending = mine
  steps = 0
  const failure = await router.push({ ...target, replace, force: true, state: { beyond } }).catch(() => true)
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

/** Opens a state that the server names; an unknown name opens nothing. */
export const goByName = (name: string, params: Record<string, unknown> = {}, options: GoOptions = {}) =>
  open(name, params, options)

/** Loads the code of a screen that is to open soon, and that of the wallet's PIN if it comes first. */
export async function preload(name: string) {
  const { wallet } = table[name] ?? {}
  const screens = [name, (wallet && gateFor(wallet)) ?? '']
  const load = (state: string) =>
    table[state]?.screen?.().catch(() => log.warn(`the code of "${state}" could not be loaded yet`))
  await Promise.all(screens.map(load))
}

/** Steps back through the history. A screen whose entry the browser has dropped opens afresh in place of the oldest. */
export async function stepBack(count = 1) {
  if (!splitSteps(count).beyond) return router.go(-count)
  const { beyond, address } = await stepUnseen(count)
  steps = -count
  await router.replace({ ...router.resolve(address!), force: true, state: { beyond } })
}

/**
 * Leads back to a state. If it lies behind with these parameters, under any of its names, the app steps back to it, and
 * the next step back goes on from there; else it takes the place of the current screen, or of a whole road as `replace`
 * of `go` does. `besides` are parameters that do not tell one place from another, such as a name beside an id.
 */
export function goBackTo<K extends StateName, P extends Partial<Sent<K>> = {}>(
  name: K,
  params?: P,
  ...[besides, replace]: {} extends Omit<Sent<K>, keyof P>
    ? [besides?: Omit<Sent<K>, keyof P>, replace?: StateName[]]
    : [besides: Omit<Sent<K>, keyof P>, replace?: StateName[]]
) {
  const wanted = Object.entries(params ?? {}).filter(([, value]) => value != null)
  const steps = stepsTo((address) => {
    const { name: found, query, params: inPath } = router.resolve(address || '/')
    return (
      table[String(found)] === table[name] &&
      wanted.every(([key, value]) => String(value) === (inPath[key] ?? query[key] ?? ''))
    )
  })
  if (steps) void stepBack(steps)
  else void open(name, { ...params, ...besides }, { replace: replace ?? true })
}

/** Whether the way from the last visit of a state to the current screen went through a link. */
export const linkedSince = (name: StateName) => linkedAfter((address) => stateAt(address) === name)

/**
 * A record that is still there after a step back to this screen; a screen that is opened afresh gets a fresh one. Call
 * it at the top of a controller and change the record in place: `const view = kept('view', () => ({ text: '', pages: 1 }))`.
 */
export const kept = <T extends object>(name: string, fresh: () => T) => (placeOnShow().kept[name] ??= fresh()) as T

/** How far the screen is scrolled, for a step back to it, and in which of its lists */
export const scrolled = () => kept('scrolled', () => ({ top: 0, list: '' }))

/** For a screen that shows now this list and now that: one that was not on show there last begins at its top. */
export function showsList(list: string) {
  if (scrolled().list !== list) Object.assign(scrolled(), { top: 0, list })
}

/** The parameters that the screen now opening was given. */
export const paramsOf = <K extends StateName>(_name: K) => current.params as Received<K>
