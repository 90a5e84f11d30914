import { page } from '../platform/page'
import { confirm, nativeOpen, openDialogs } from './dialogs'
import { listen } from './events'
import { current } from './go'
import { pause } from './screen'
import { underWay } from './settle'

declare module './events' {
  interface AppEvents {
    /** The user has read that a screen, a link or a dialog could not be opened */
    notOpened: undefined
  }
}

/** Milliseconds after which a message has left the page: a dialog that opens earlier would take taps at once */
const GONE = 600
const question = 'Kelvora has to start again to open this. What you have typed here would be lost. Start again now?'

/**
 * Offers to start the app again where no further try can help: an iPhone never asks again for a script that it could not
 * load, and an update of the app takes away those of an open page.
 */
export function offerRestarts() {
  let fileLost = false
  page.onFileLost(() => (fileLost = true))
  listen('notOpened', async () => {
    const { opened } = current
    const isUsed = page.watchHands()
    const mayAsk = () =>
      !underWay.value && !openDialogs.length && !nativeOpen.value && !isUsed() && current.opened === opened
    if (!fileLost || !mayAsk()) return
    // the question must not come under a finger that taps or types on, which would answer it unread
    const [isServed] = await Promise.all([page.isServed(), pause(GONE)])
    if (isServed && mayAsk() && (await confirm(question))) await page.loadAgain()
  })
}
