import { speech } from '../platform/speech'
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
