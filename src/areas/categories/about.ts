import { reactive } from 'vue'
import { aboutService } from '../../services/aboutservice'
import { eventPage, flurryService } from '../../services/flurryservice'
import { context } from '../../shell/context'
import { loaded } from '../../shell/screen'

/** What the server says of the app. */
export function about() {
  context.CategorySearch = ''
  flurryService.logEvent('About-Page', eventPage())
  return reactive(loaded(() => aboutService.getAllTextData('AboutUs')))
}
