import { reactive, ref } from 'vue'
import { aboutService } from '../../services/aboutservice'
import { chooseDashboardCountry, findCountry } from '../../shell/country'
import { log } from '../../shell/log'
import { busyWhile } from '../../shell/screen'
import { loadSections } from '../../shell/sections'
import { write } from '../../shell/write'

/** The terms, with which every registration starts: with fresh tries for its code. */
export function termsconditions() {
  const TermsAndCond = ref('')
  const failed = ref(false)
  const loading = busyWhile()

  async function load() {
    failed.value = false
    try {
      TermsAndCond.value = (await loading.during(aboutService.getAllTextData('TermsAndCond'))).alertMsg
    } catch {
      log.error('no terms and conditions')
      failed.value = true
    }
  }

  write({
    preferences: { Counvalue: '0', blockCounvalue: '0' },
    context: { CategorySearch: '' },
  })
  findCountry()
  chooseDashboardCountry()
  loadSections().catch(() => log.error('no footer for the terms'))
  void load()
  return reactive({ TermsAndCond, failed, loading, load })
}
