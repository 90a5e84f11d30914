import { getCurrentScope, onScopeDispose } from 'vue'

/**
 * App-wide events by name. Declared beside the code that raises them:
 * `declare module './events' { interface AppEvents { … } }`.
 */
export interface AppEvents {}

const listeners = new Map<keyof AppEvents, Set<() => unknown>>()

/** Resolves once everything that listeners have begun has ended. */
export const raise = (name: keyof AppEvents) =>
  Promise.all([...(listeners.get(name) ?? [])].map((listener) => listener()))

/** Listens until the returned function is called or, inside a screen, until the screen closes. */
export function listen(name: keyof AppEvents, listener: () => unknown) {
  const all = listeners.get(name) ?? new Set()
  // two screens may bring the same function, and only one of them closes
  const own = () => listener()
  listeners.set(name, all.add(own))
  const stop = () => void all.delete(own)
  if (getCurrentScope()) onScopeDispose(stop)
  return stop
}
