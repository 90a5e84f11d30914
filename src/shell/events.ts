import { getCurrentScope, onScopeDispose } from 'vue'

/**
 * App-wide events by name. Declared beside the code that raises them:
 * `declare module './events' { interface AppEvents { … } }`.
 */
export interface AppEvents {}

const listeners = new Map<keyof AppEvents, Set<() => unknown>>()

export function raise(name: keyof AppEvents) {
  for (const listener of [...(listeners.get(name) ?? [])]) listener()
}

/** Listens until the returned function is called or, inside a screen, until the screen closes. */
export function listen(name: keyof AppEvents, listener: () => unknown) {
  const all = listeners.get(name) ?? new Set()
  listeners.set(name, all.add(listener))
  const stop = () => void all.delete(listener)
  if (getCurrentScope()) onScopeDispose(stop)
  return stop
}
