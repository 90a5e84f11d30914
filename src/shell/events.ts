import { getCurrentScope, onScopeDispose } from 'vue'

/**
 * App-wide events by name, each with one value. Declared beside the code that raises them:
 * `declare module './events' { interface AppEvents { … } }`.
 */
export interface AppEvents {}

const listeners = new Map<string, Set<(value: never) => void>>()

export function raise<K extends keyof AppEvents>(name: K, value: AppEvents[K]) {
  for (const listener of [...(listeners.get(name) ?? [])]) listener(value as never)
}

/** Listens until the returned function is called or, inside a screen, until the screen closes. */
export function listen<K extends keyof AppEvents>(name: K, listener: (value: AppEvents[K]) => void) {
  const all = listeners.get(name) ?? new Set()
  listeners.set(name, all.add(listener as (value: never) => void))
  const stop = () => void all.delete(listener as (value: never) => void)
  if (getCurrentScope()) onScopeDispose(stop)
  return stop
}
