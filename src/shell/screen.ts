import { computed, getCurrentScope, onScopeDispose, reactive, ref, shallowRef } from 'vue'
import { log } from './log'

/**
 * Keeps replies with the screen that asked: `await here(call)` goes on only while the screen is open. Call it at the
 * top of a controller.
 */
export function whileOpen() {
  let open = true
  if (getCurrentScope()) onScopeDispose(() => (open = false))
  return <T>(reply: Promise<T>): Promise<T> =>
    new Promise((resolve, reject) => {
      reply.then(
        (value) => open && resolve(value),
        (reason: unknown) => open && reject(reason as Error),
      )
    })
}

/** The same for something that can be asked anew: only the reply to the latest question goes on. */
export function latest() {
  const here = whileOpen()
  let asked = 0
  return <T>(reply: Promise<T>): Promise<T> => {
    const mine = ++asked
    return new Promise((resolve, reject) => {
      here(reply).then(
        (value) => mine === asked && resolve(value),
        (reason: unknown) => mine === asked && reject(reason as Error),
      )
    })
  }
}

/** A busy indicator that ends with the calls it stands for, however they end. */
export function busyWhile() {
  const calls = ref(0)
  return reactive({
    on: computed(() => calls.value > 0),
    async during<T>(call: Promise<T>): Promise<T> {
      calls.value++
      try {
        return await call
      } finally {
        calls.value--
      }
    },
  })
}

/** Runs actions one after the other, in the order in which they were asked for. */
export function inTurn() {
  let last: Promise<unknown> = Promise.resolve()
  return <T>(action: () => Promise<T>): Promise<T> => {
    const done = last.then(action)
    last = done.catch(() => {})
    return done
  }
}

/** The app-wide indicator, shown over every screen. */
export const spinner = busyWhile()

/** Lets an action run once until it has ended; taps in between do nothing. */
export function once<A extends unknown[]>(action: (...values: A) => Promise<unknown>) {
  const busy = ref(false)
  const run = async (...values: A) => {
    if (busy.value) return
    busy.value = true
    try {
      await action(...values)
    } finally {
      busy.value = false
    }
  }
  return Object.assign(run, { busy })
}

/**
 * What a screen cannot do without: asked for as it opens, and again by `load` after a failure, which `LoadFailed`
 * tells. Of two requests only the later one counts.
 */
export function loaded<T>(ask: () => Promise<T>) {
  const here = latest()
  const loading = busyWhile()
  const failed = ref(false)
  const data = shallowRef<T>()
  async function request() {
    failed.value = false
    try {
      data.value = await here(loading.during(ask()))
    } catch {
      log.error('a screen could not load its content')
      failed.value = true
    }
  }
  let last = request()
  const load = () => (last = request())
  /** What a tap needs: resolves with the request that is under way, and after a failure asks again. */
  const ready = () => (failed.value ? load() : last)
  return { data, loading, failed, load, ready }
}

export const pause = (milliseconds: number) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds))
