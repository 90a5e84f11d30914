import { computed, reactive, shallowReactive } from 'vue'
import { followLink } from '../../links/followlink'
import type { WeatherBanner } from '../../services/customer/companies'
import { customerservice } from '../../services/customerservice'
import { eventPage, flurryService } from '../../services/flurryservice'
import { context } from '../../shell/context'
import { log } from '../../shell/log'
import { followPosition, locateOnce, watchPosition } from '../../shell/position'
import { loaded, pause, whileOpen } from '../../shell/screen'
import { readPlace } from '../../shell/weather'

/** Milliseconds after which the start-up has found the country, if it can be found */
const COUNTRY_WAIT = 2000

/** A country without banners of its own has those of all others. */
async function bannersOf(country: string, place: 'top' | 'bottom'): Promise<WeatherBanner[]> {
  const { data } = await customerservice.getWeatherBannerImages(country, place)
  return data?.length || country === 'Default' ? (data ?? []) : bannersOf('Default', place)
}

/** The weather where the device is, and how it will be. A reading that is there already stands until a newer one comes. */
export function weatherreport() {
  const here = whileOpen()
  const banners = shallowReactive({ top: [] as WeatherBanner[], bottom: [] as WeatherBanner[] })

  async function loadBanners() {
    if (!context.weatherCountryCode) await here(pause(COUNTRY_WAIT))
    for (const place of ['top', 'bottom'] as const)
      here(bannersOf(context.weatherCountryCode || 'Default', place)).then(
        (found) => (banners[place] = found),
        () => log.warn('no banners for the weather'),
      )
  }

  flurryService.logEvent('Weather-Page', eventPage())
  void watchPosition()
  followPosition()
  void loadBanners()
  async function read() {
    const fix = await locateOnce({ enableHighAccuracy: true })
    if (!fix || !(await readPlace(fix))) throw new Error('no weather')
    // without a forecast, the next visit waits for one
    context.DataAvailableweather = !!context.weatherdata?.length
  }
  const reading = loaded(async () => {
    const newer = read()
    if (!context.DataAvailableweather) return newer
    newer.catch(() => log.warn('the weather on show may be old'))
  })

  return reactive({
    ...reading,
    banners,
    /** The temperature in the chosen unit, which other screens share. */
    temperature: computed(() => (context.tempaC ? context.tempC : context.tempF)),
    showIn: (unit: 'F' | 'C') => (context.tempaC = unit === 'C'),
    /** A banner without a type leads nowhere. */
    bestDealClicked({ linkedType, bannerLink }: WeatherBanner) {
      if (linkedType) return followLink(linkedType, bannerLink)
    },
  })
}
