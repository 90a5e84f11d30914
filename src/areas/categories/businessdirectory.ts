import { computed, reactive, ref, shallowRef } from 'vue'
import { countrySourcelist } from '../../rules/countries'
import { byText } from '../../rules/lists'
import { categoriesService } from '../../services/categoriesservice'
import type { Category } from '../../services/records'
import { context } from '../../shell/context'
import { log } from '../../shell/log'
import { kept } from '../../shell/go'
import { loadSideMenu } from '../../shell/menus'
import { preferences } from '../../shell/preferences'
import { loaded } from '../../shell/screen'
import { refreshUser, registerDeviceRecord, signedIn } from '../../shell/session'
import { write } from '../../shell/write'
import { countryBanners } from '../../ui/countrybanners'
import { pickCountry } from '../../ui/countrypicker'
import { categorysearch } from './categorysearch'
import { CategoryOnClick } from './opencategory'

declare module '../../shell/preferences' {
  interface Preferences {
    /** The country whose companies the lists show; all, while none was picked */
    setCountrycode: string
    setCountryName: string
  }
}

/** The categories as they came last: a later opening shows them at once */
const known = shallowRef<Category[]>()

const everywhere = 'All Countries'
const countries = [{ name: everywhere, code: '' }, ...countrySourcelist]

const holds = (category: Category, text: string) =>
  Object.values(category).some((value) =>
    String(value ?? '')
      .toLowerCase()
      .includes(text.toLowerCase()),
  )

/** Fetches the user's or the device's record and the side menu anew, which other screens use. */
function refreshPeople() {
  if (signedIn()) return refreshUser()
  const registrationId = context.REGISTEREDID?.registrationId
  return Promise.all([loadSideMenu(), registrationId && registerDeviceRecord(registrationId)])
}

/** Every category of companies, and the country whose companies the lists show. */
export function businessdirectory() {
  const view = reactive(kept('view', () => ({ asGrid: true })))
  const countryName = ref(preferences.setCountryName ?? everywhere)
  const search = categorysearch({
    typed: 'From Search Button Global search - Business Directory',
    spoken: 'Voice(Mike)-search - Business Directory',
  })

  write({ context: { vcommCustName: '', Countrycode: preferences.currentcountycode } })
  Promise.resolve(refreshPeople()).catch(() => log.warn('user or device could not be refreshed'))

  const list = loaded(async () => {
    known.value = await categoriesService.getAllCategories()
  })
  // on a device with a microphone the text does not filter the categories: it is only searched for
  const filter = computed(() => (search.speech.offered === false ? search.text : ''))
  const categories = computed(() =>
    (known.value ?? [])
      .filter((category) => holds(category, filter.value))
      .toSorted(byText(({ categoryName }) => categoryName)),
  )

  return reactive({
    ...list,
    search,
    banners: countryBanners('businessDirectory'),
    view,
    categories,
    noMatch: computed(() => !!known.value?.length && !categories.value.length && !search.searched),
    title: computed(() => `Business Directory-${countryName.value}`),
    CategoryOnClick,
    async ClickGlobeIcon() {
      const chosen = await pickCountry({
        countries,
        selected: countryName.value,
        question: 'CountryfilterMessage',
        apply({ name, code }) {
          write({ preferences: { setCountrycode: code || 'all', setCountryName: name } })
          return name
        },
      })
      if (chosen) countryName.value = chosen
    },
  })
}
