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
import { log } from './log'
import { signedIn } from './session'
import type { GoOptions, Received, Sent, State, StateName } from './states'
import { arrive, forgetSteps, leaveTrail, noRoad, placeOnShow, splitSteps, stepsTo } from './trail'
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
/** What the latest change of screen brings along, until that change is certain. */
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
  // a step through the history overtakes a change that is still under way, and with it what that one hands over
  history.listen((to, _from, { delta }) => {
    pending = undefined
    steps = delta
    // in a browser it may lead to a screen that was opened before the app was loaded again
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
    // the gate stands at the place of what it guards
    return gate ? { ...gate, name: routed(gate.name), ...(steps && { replace: true }) } : true
  })

  router.afterEach((to, _from, failure) => {
    // a refused step is taken back, but one that was overtaken has been made
    if (failure && !isNavigationFailure(failure, NavigationFailureType.cancelled)) forgetSteps()
    if (failure) return
    const name = to.name === 'nowhere' ? '' : String(to.name)
    leaveGate(table[name])
    const gated = to.redirectedFrom
    const place = arrive({
      ...pending,
      // a step leads to what its place is for, though a gate may still stand there
      address: steps ? undefined : (gated ?? to).fullPath,
      // whoever passes a gate does not come from the link any more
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
  const target = { name: routed(name), params: path, query }
  // the same screen once more is built afresh, but is no further step in the history
  const replace =
    options.replace ||
    router.resolve(target).fullPath === placeOnShow().address ||
    // nor is the wallet once more, which its PIN screen leads on to
    (name === 'wallet' && current.name === 'mainwallet')
  const mine = { ...options, lists }
  pending = mine
  steps = 0
  const failure = await router.push({ ...target, replace, force: true }).catch(() => true)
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

/** Loads the code of a screen that is likely to open soon. */
export function preload(name: StateName) {
  table[name]?.screen?.().catch(() => log.warn(`the code of "${name}" could not be loaded yet`))
}

/** Steps back through the history. What that has dropped is opened afresh, in place of the oldest entry. */
export function stepBack(count = 1) {
  const { within, beyond, address } = splitSteps(count)
  const reopen = () => {
    steps = -count
    void router.replace({ ...router.resolve(address!), force: true, state: { beyond } })
  }
  if (!within) return reopen()
  if (beyond) {
    const arrived = router.options.history.listen(() => {
      arrived()
      // overtakes the screen of the oldest entry
      queueMicrotask(reopen)
    })
  }
  router.go(-within)
}

/**
 * Leads back to a state: to where it was opened with these parameters, under whichever of its names, if it lies
 * behind, so that the next step back goes on from there; else it takes the place of the screen on show. `besides` are
 * parameters that do not tell one place from another, as names do not where an id is given.
 */
export function goBackTo<K extends StateName, P extends Partial<Sent<K>> = {}>(
  name: K,
  params?: P,
  ...[besides]: {} extends Omit<Sent<K>, keyof P> ? [besides?: Omit<Sent<K>, keyof P>] : [Omit<Sent<K>, keyof P>]
) {
  const wanted = Object.entries(params ?? {}).filter(([, value]) => value != null)
  const steps = stepsTo((address) => {
    const { name: found, query, params: inPath } = router.resolve(address || '/')
    return (
      table[String(found)] === table[name] &&
      wanted.every(([key, value]) => String(value) === (inPath[key] ?? query[key] ?? ''))
    )
  })
  if (steps) stepBack(steps)
  else void open(name, { ...params, ...besides }, { replace: true })
}

/**
 * A record that a step back to this screen finds as it was left; a screen that is opened afresh gets a fresh one. Call
 * it at the top of a controller and change the record in place: `const view = kept('view', () => ({ text: '', pages: 1 }))`.
 */
export const kept = <T extends object>(name: string, fresh: () => T) => (placeOnShow().kept[name] ??= fresh()) as T

/** The parameters that the screen now opening was given. */
export const paramsOf = <K extends StateName>(_name: K) => current.params as Received<K>
