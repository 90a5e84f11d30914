/*
 * Requests the text of the terms and starts the country and footer steps beside it, awaiting none
 * of them.
 */
import { reactive } from 'vue'
import { aboutService } from '../../services/aboutservice'
import { chooseDashboardCountry, findCountry } from '../../shell/country'
import { log } from '../../shell/log'
import { loaded } from '../../shell/screen'
import { loadSections } from '../../shell/sections'
import { write } from '../../shell/write'

/** The terms. Every registration starts here, and gets new tries for its code. */
export function termsconditions() {
  const terms = loaded(() => aboutService.getAllTextData('TermsAndCond'))

  write({ preferences: { Counvalue: '0', blockCounvalue: '0' } })
  findCountry()
  chooseDashboardCountry()
  // A failure is only logged, so the terms stay readable without their footer.
  loadSections().catch(() => log.error('no footer for the terms'))
  return reactive(terms)
}
