import { current, go, preload } from './go'
import { homeState } from './home'
import { log } from './log'
import { pause } from './screen'
import { refreshUser, signedIn } from './session'

/** True while a push message is opening a screen; the first screen then stays away. */
let taken = false

/** How long the first screen waits for the server's record of the user; then the stored one decides. */
const RECORD_WAIT = 3000

/** The home of a user who is signed in, by a fresh record if that comes in time; else the start screen. */
export async function firstScreen() {
  if (!signedIn()) return 'home'
  void preload(homeState())
  const refreshed = refreshUser().then(homeState, () => {
    log.error('the user record could not be refreshed')
    return 'categories' as const
  })
  return Promise.race([refreshed, pause(RECORD_WAIT).then(homeState)])
}

/** Opens the first screen once `ready` has resolved, unless a push message has opened another one. */
export async function openFirstScreen(ready?: Promise<unknown>) {
  const [name] = await Promise.all([firstScreen(), ready])
  // replaces the empty start page, so that a step back in a browser leaves the app
  if (!taken && !current.name) await go(name, {}, { replace: true })
}

/** Opens the screen of a tapped push message in place of the first screen, which opens only if that fails. */
export async function openInPlaceOfFirst(open: () => Promise<boolean>) {
  taken = true
  const opened = await open()
  taken = false
  if (!opened && !current.name) await openFirstScreen()
}
