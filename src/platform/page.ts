/** How long the page's server may take to answer, in milliseconds */
const PATIENCE = 3000

const ask = (address: string, options: RequestInit) =>
  fetch(address, { ...options, signal: AbortSignal.timeout(PATIENCE) })

/** The page in which the app runs */
export const page = {
  /** Calls `tell` whenever a file of the app could not be loaded. */
  onFileLost: (tell: () => void) => addEventListener('vite:preloadError', tell),
  /** Whether the page could be loaded now */
  isServed: () =>
    ask(location.pathname, { method: 'HEAD', cache: 'no-store' }).then(
      ({ ok }) => ok,
      () => false,
    ),
  /** Begins to watch the user, and returns a function that tells whether anything was pressed or typed since. */
  watchHands() {
    let used = false
    for (const press of ['pointerdown', 'keydown'])
      addEventListener(press, () => (used = true), { capture: true, once: true })
    return () => used
  },
  /**
   * Starts the app again. Scripts that were to be loaded ahead are fetched first: an iPhone remembers one that could not be,
   * and would not ask for it even then.
   */
  async loadAgain() {
    const ahead = [...document.querySelectorAll<HTMLLinkElement>('link[rel=modulepreload]')]
    await Promise.allSettled(ahead.map(({ href }) => ask(href, { cache: 'reload' })))
    location.reload()
  },
}
