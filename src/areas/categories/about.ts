/*
 * Logs a page event, then returns a reactive wrapper around the request for 'AboutUs'.
 */
import { reactive } from 'vue'
import { aboutService } from '../../services/aboutservice'
import { eventPage, flurryService } from '../../services/flurryservice'
import { loaded } from '../../shell/screen'

/** The server's text about the app. */
export function about() {
  // Kept outside the loader callback, so running that again logs no second event.
  flurryService.logEvent('About-Page', eventPage())
  return reactive(loaded(() => aboutService.getAllTextData('AboutUs')))
}
