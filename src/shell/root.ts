import { getCurrentScope, onScopeDispose } from 'vue'
import { inAppBrowser } from '../platform/browser'
import { speech } from '../platform/speech'
import { eventPage, flurryService } from '../services/flurryservice'
import { outside } from '../settings'
import { context } from './context'
import { dismissDialogs, openMessage } from './dialogs'
import { raise } from './events'
import { go } from './go'
import { log } from './log'
import { clearHighlight } from './menus'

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
  Object.assign(context, { CategorySearchss: term, searchclicked: false, searchtermvalue: term || null })
  if (!term) return
  clearHighlight()
  const handOver = { vcommCustName: term, Searchdatafrom: 'Voice(Mike)-search' }
  if (await go('Voicesearch', {}, { preferences: { CategorySearch: term }, context: handOver }))
    // the results screen exists by then and listens
    setTimeout(() => raise('VoicesearchCtrlupdate', term), 100)
}

export interface AlertSettings {
  title?: string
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
  const { title, afterwards } = alertSettings
  clearHighlight()
  await openMessage({ title, html: text, buttons: ['OK'] })
  dismissDialogs()
  afterwards?.()
}

/** A web address may lack its scheme only where it names none: "javascript:" and its like are refused. */
const opensPage = (link: string) => link.includes('http') && !/^\s*(?!https?:)[a-z][a-z0-9+.-]*:/i.test(link)

/** Opens a web link; a text that is none opens a map of where the user is. */
export function externalLinknew(link: string, event?: string) {
  if (event) flurryService.logEvent(event, eventPage(link))
  if (opensPage(link)) return inAppBrowser.open(link)
  if (link.includes('http')) return log.warn('a link of another kind was refused')
  const place = `${context.CurrentLatitude ?? 0}+${context.CurrentLongitude ?? 0}`
  return inAppBrowser.open(`${outside.mapPage}maps?layer=t/z=12/data=!5m1!1e1&t=m&q=loc:${place}`)
}
