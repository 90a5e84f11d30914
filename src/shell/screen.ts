import { computed, getCurrentScope, onScopeDispose, reactive, ref, shallowRef, watch } from 'vue'
import { dialogsFromNow } from './dialogs'
import { log } from './log'

// Call these at the top of a controller: they end with its screen.

/** For a reply that shows something or leads on: `await here(call)` goes on only while the screen is open. */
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

/** For what the device does for a screen, such as reading a code: it ends when the screen closes. */
export function untilClosed() {
  const closing = new AbortController()
  if (getCurrentScope()) onScopeDispose(() => closing.abort())
  return closing.signal
}

/** Like `whileOpen`, for a request that may be made again, as in a search: only the reply to the latest one goes on. */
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

/** For a busy indicator: it is `on` while any call that is made `during` it is under way. */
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

/** How long `settled` waits for changes that are under way, in milliseconds */
const PATIENCE = 10_000

/**
 * For changes that build on one another: they run one by one, in the order in which they were asked for. Call this
 * outside the controller, because the screen may open again while changes of its last visit are still under way.
 */
export function inTurn() {
  let last: Promise<unknown> = Promise.resolve()
  const underWay = busyWhile()
  return reactive({
    /** While anything that was sent has no answer */
    busy: computed(() => underWay.on),
    change<T>(action: () => Promise<T>): Promise<T> {
      const done = last.then(action)
      last = done.catch(() => {})
      return underWay.during(done)
    },
    /** Resolves with whether everything that was sent until now has its answer; false comes after a while. */
    settled: () => Promise.race([last.then(() => true), pause(PATIENCE).then(() => false)]),
  })
}

/** The app-wide indicator, shown over every screen. */
export const spinner = busyWhile()

/**
 * For the action of a button: further taps do nothing until it has ended. `busy` is true meanwhile, except while a
 * dialog that it has opened waits for the user.
 */
export function once<A extends unknown[]>(action: (...values: A) => Promise<unknown>) {
  const running = ref(false)
  let asks = () => false
  const run = async (...values: A) => {
    if (running.value) return
    asks = dialogsFromNow()
    running.value = true
    try {
      await action(...values)
    } finally {
      running.value = false
    }
  }
  return Object.defineProperty(run, 'busy', { get: () => running.value && !asks() }) as typeof run & {
    readonly busy: boolean
  }
}

/**
 * For the data that a screen shows: asked for as the screen opens, and again by `load`; the latest request counts. It
 * waits for `changes` of that data that are under way; if these take too long, it is repeated when they are done.
 */
export function loaded<T>(ask: () => Promise<T>, changes?: ReturnType<typeof inTurn>) {
  const open = whileOpen()
  const here = latest()
  const loading = reactive({ on: false })
  const failed = ref(false)
  const data = shallowRef<T>()
  let settled: Promise<void>
  let settle: () => void
  let early = false
  async function request() {
    try {
      if (changes) early = !(await here(changes.settled()))
      data.value = await here(ask())
    } catch (reason) {
      log.failure('a screen could not load its content', reason)
      failed.value = true
    }
    loading.on = false
    settle()
  }
  /** Resolves once the latest request has settled, be it this one or a later one. */
  function load() {
    if (!loading.on) settled = new Promise((resolve) => (settle = resolve))
    loading.on = true
    failed.value = false
    void request()
    return settled
  }
  /** For a tap that needs the data: waits for a request that is under way, and asks again after a failure. */
  const ready = () => (failed.value ? load() : settled)
  /**
   * Asks once more after so many milliseconds, when the server may have learnt of a push message or a new device. The
   * old data stays on show until the reply is there, or for good if the request fails.
   */
  async function again(milliseconds: number) {
    await open(pause(milliseconds))
    await open(settled)
    const newer = await open(ask().catch(() => undefined))
    if (!newer || loading.on) return
    data.value = newer
    failed.value = false
  }
  if (changes)
    watch(
      () => changes.busy,
      (busy) => !busy && early && load(),
    )
  void load()
  return { data, loading, failed, load, ready, again }
}

export const pause = (milliseconds: number) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds))
