import { computed, reactive, ref } from 'vue'
import { eventPage, flurryService } from '../../services/flurryservice'
import { context } from '../../shell/context'
import { chooseDashboardCountry, findCountry } from '../../shell/country'
import { firstScreen } from '../../shell/firstscreen'
import { go } from '../../shell/go'
import { homeKeys } from '../../shell/homekeys'
import { log } from '../../shell/log'
import { locateOnce, watchPosition } from '../../shell/position'
import { preferences } from '../../shell/preferences'
import { busyWhile, whileOpen } from '../../shell/screen'
import { restoreUser, signedIn } from '../../shell/session'
import { loadSliders } from '../../shell/sliders'
import { write } from '../../shell/write'

/** The first screen of a device without a user; a user who is signed in is sent home from here. */
export function visitorhome() {
  const here = whileOpen()
  const loading = busyWhile()
  const CanShowHome = ref(false)
  const sliderimages = computed(() => context.sliderimagess ?? [])

  // home takes the place of this screen, since a step back to it would only lead home again
  async function welcomeBack() {
    preferences.STATUS = '0'
    await go(await here(firstScreen()), {}, { replace: true })
  }

  write({ preferences: homeKeys })
  void watchPosition()
  if (!sliderimages.value.length)
    loading.during(loadSliders()).catch(() => log.error('no pictures for the start screen'))
  findCountry()
  chooseDashboardCountry()
  void locateOnce()

  restoreUser()
  flurryService.logEvent('App Opened', eventPage())
  if (signedIn()) void welcomeBack()
  else {
    flurryService.logEvent('Home-Register Screen', eventPage())
    CanShowHome.value = true
  }
  return reactive({ CanShowHome, loading, sliderimages })
}
