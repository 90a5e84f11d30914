import { effectScope, type EffectScope } from 'vue'
import { createMemoryHistory } from 'vue-router'
import { expect, vi } from 'vitest'
import { createSandbox, NO_ANSWER } from '../sandbox/server'
import { tokenFor } from '../sandbox/town/town'
import { backRules, states } from '../src/areas'
import { nativeDialogs } from '../src/platform/dialogs'
import { position } from '../src/platform/position'
import { http } from '../src/services/http'
import { installBackRules } from '../src/shell/back'
import { context } from '../src/shell/context'
import { openDialogs, type OpenDialog } from '../src/shell/dialogs'
import { current, installStates } from '../src/shell/go'
import { loadPreferences } from '../src/shell/preferences'
import { registerPrompt } from '../src/shell/registerprompt'
import { replaceUser, setToken } from '../src/shell/session'
import type { State } from '../src/shell/states'
import type { PaymentQuestion } from '../src/ui/confirmpayment'
import type { PaymentEnd } from '../src/ui/paymentresult'

const empty = async () => ({ render: () => null })

/**
 * A fresh demo town behind the app's services, and a fresh app: nothing remembered, no screen open, and a device that
 * stands in Nassau. With `as` that person is signed in; without, the device is known to the server.
 */
export async function openTown({ as }: { as?: string } = {}) {
  for (const scope of openScopes.splice(0)) scope.stop()
  const sandbox = createSandbox()
  vi.stubGlobal('fetch', async (url: string, init?: RequestInit) => {
    const reply = await sandbox.app.request(url, init)
    if (reply.status === NO_ANSWER) throw new TypeError('fetch failed')
    return reply
  })
  for (const key of Object.keys(context)) delete context[key as keyof typeof context]
  await loadPreferences()
  http.token = ''
  http.awaitToken = undefined
  http.renewToken = undefined
  Object.assign(current, { name: '', params: {}, title: '', opened: 0 })
  openDialogs.length = 0
  installBackRules(backRules)
  // controllers are tried without their templates, and lead on to screens that are still to come
  const openable = new Map<State, State>(Object.values(states).map((state) => [state, { ...state, screen: empty }]))
  const byName = Object.entries(states).map(([name, state]) => [name, openable.get(state)!])
  installStates(Object.fromEntries(byName), createMemoryHistory(), registerPrompt)

  context.DeviceInfo = { uuid: 'test-device', platform: 'browser', version: '1', model: 'Test' }
  Object.assign(position, {
    isOn: async () => true,
    isPermitted: async () => true,
    current: async () => nassau,
    watch: (_: unknown, onFix: (fix: typeof nassau) => void) => (queueMicrotask(() => onFix(nassau)), () => {}),
  })
  if (as) {
    const person = sandbox.town.people.find(({ user }) => user.id === as)!
    replaceUser({ ...person.user })
    setToken(tokenFor(sandbox.town, as))
  }
  return sandbox
}

export const nassau = { latitude: 25.0782, longitude: -77.3431, accuracy: 8 }

/** Answers the phone's own dialogs, in order; what was asked and told is recorded. */
export function answerDialogs(...answers: boolean[]) {
  const told: string[] = []
  nativeDialogs.alert = async (message) => void told.push(message)
  nativeDialogs.confirm = async (message) => {
    told.push(message)
    return answers.shift() ?? false
  }
  return told
}

/** The question before a payment, once it is on show. */
export async function paymentQuestion() {
  await expect.poll(() => openDialogs.map(({ props }) => 'pay' in props)).toEqual([true])
  return openDialogs[0]!.props as PaymentQuestion
}

/** The result of a payment, once it is shown; `press` taps one of its buttons. */
export async function paymentResult() {
  await expect.poll(() => openDialogs.map(({ props }) => 'is' in props)).toEqual([true])
  const [{ props, close }] = openDialogs as [OpenDialog]
  return { ...(props as PaymentEnd & { buttons: string[] }), press: close }
}

const openScopes: EffectScope[] = []
/** Runs a controller as its screen would, until `close` or the next town. */
export function openScreen<T>(controller: () => T): { screen: T; close: () => void } {
  const scope = effectScope()
  openScopes.push(scope)
  return { screen: scope.run(controller)!, close: () => scope.stop() }
}

let closeShown = () => {}
/** Runs one controller at a time, as the app does: the screen that was shown before is closed. */
export function show<T>(controller: () => T): T {
  closeShown()
  const { screen, close } = openScreen(controller)
  closeShown = close
  return screen
}

/** A payment that asks for the PIN. */
export const donation = { name: 'Relief', commcustid: 'k34', publicchannelid: 'k34donations' }
