import { getCurrentScope, onScopeDispose } from 'vue'
import { speech } from '../platform/speech'
import { dismissDialogs, openMessage } from './dialogs'
import { raise } from './events'
import { go } from './go'
import { log } from './log'
import { clearHighlight } from './menus'
import { write } from './write'

declare module './context' {
  interface AppContext {
    CategorySearchss: string
    searchclicked: boolean
    /** What was searched for in the search field of the frame */
    searchtermvalue: string | null
    Searchdatafrom: string
  }
}
declare module './preferences' {
  interface Preferences {
    CategorySearch: string
  }
}
declare module './events' {
  interface AppEvents {
    /** The search results shall search for this text */
    VoicesearchCtrlupdate: string
  }
}

/** Spoken search from the frame's search field. */
export async function startspeach() {
  const spoken = await speech.listen('en-US', 'Try saying Category / Company name').catch((error: unknown) => {
    log.error('nothing was heard', error)
  })
  if (!spoken) return
  const term = spoken[0] ?? ''
  write({ context: { CategorySearchss: term, searchclicked: false, searchtermvalue: term || null } })
  if (!term) return
  clearHighlight()
  const handOver = { vcommCustName: term, Searchdatafrom: 'Voice(Mike)-search' }
  if (await go('Voicesearch', {}, { preferences: { CategorySearch: term }, context: handOver }))
    // the results screen exists by then and listens
    setTimeout(() => raise('VoicesearchCtrlupdate', term), 100)
}

export interface AlertSettings {
  title?: string
  /** A tap beside the alert does not close it */
  firm?: boolean
  /** Other dialogs stay open when it closes */
  alone?: boolean
  /** Runs once the alert has closed, by its button or otherwise */
  afterwards?: () => void
}
let alertSettings: AlertSettings = {}

/** The screen on show may dress the app-wide alert, for as long as it is open. */
export function dressAlert(settings: AlertSettings) {
  alertSettings = settings
  if (getCurrentScope())
    onScopeDispose(() => {
      if (alertSettings === settings) alertSettings = {}
    })
}

/** The app-wide alert: one text of the server, about surveys, registration or favourites. */
export async function surveylaetsmessage(text: string) {
  const { title, firm, alone, afterwards } = alertSettings
  clearHighlight()
  await openMessage({ title, html: text, buttons: ['OK'] }, { firm })
  if (!alone) dismissDialogs()
  afterwards?.()
}
