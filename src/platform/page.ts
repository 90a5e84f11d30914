/** How long the page's server may take to answer, in milliseconds */
const PATIENCE = 3000

/** The page in which the app runs */
export const page = {
  /** Calls `tell` whenever a file of the app could not be loaded. */
  onFileLost: (tell: () => void) => addEventListener('vite:preloadError', tell),
  /** Whether the page could be loaded now */
  isServed: () =>
    fetch(location.pathname, { method: 'HEAD', cache: 'no-store', signal: AbortSignal.timeout(PATIENCE) }).then(
      ({ ok }) => ok,
      () => false,
    ),
  loadAgain: () => location.reload(),
}
