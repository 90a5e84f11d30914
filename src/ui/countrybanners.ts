import { computed, reactive, ref, shallowRef } from 'vue'
import { ofCountry } from '../rules/countries'
import { holds } from '../rules/lists'
import { categoriesService } from '../services/categoriesservice'
import type { Banner } from '../services/records'
import { context } from '../shell/context'
import { log } from '../shell/log'
import { whileOpen } from '../shell/screen'

type BannerType = Parameters<typeof categoriesService.getMainBannerImagewithtype>[0]

/** The banners whose country contains the code, in any case, so that "Default" ones also belong to DE, AU and LT. */
function containing(banners: Banner[], code: string) {
  const of = (text: string) => banners.filter(({ country }) => holds(country, text))
  const own = code ? of(code) : []
  return own.length ? own : of('Default')
}

interface BannerChoice {
  /** Only banners of exactly this country are its own */
  exact?: true
  /** None are shown while the country is not known */
  needsCountry?: true
}

/** The banners of a screen for the device's country, chosen anew when that becomes known. */
export function countryBanners(type: BannerType, { exact, needsCountry }: BannerChoice = {}) {
  const here = whileOpen()
  const banners = shallowRef<Banner[]>([])
  const settled = ref(false)
  here(categoriesService.getMainBannerImagewithtype(type))
    .then(
      (all) => void (banners.value = all),
      () => log.warn('no banners'),
    )
    .finally(() => (settled.value = true))
  const shown = computed(() => {
    const code = context.Countrycode ?? ''
    if (!code && needsCountry) return []
    return exact ? ofCountry(banners.value, code) : containing(banners.value, code)
  })
  return reactive({ shown, settled })
}
export type CountryBanners = ReturnType<typeof countryBanners>
