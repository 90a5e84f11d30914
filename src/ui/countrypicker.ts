import { computed, defineAsyncComponent, ref } from 'vue'
import type { CountryEntry } from '../rules/countries'
import { aboutService } from '../services/aboutservice'
import { confirm, openPicker } from '../shell/dialogs'
import { failureText } from '../shell/failures'
import { busyWhile, once, whileOpen } from '../shell/screen'

/** What one picker does differently from the others. */
export interface CountryChoice<T> {
  countries: CountryEntry[]
  /** Name of the country chosen so far */
  selected?: string
  /** Key of the server's text that asks whether the choice counts */
  question: string
  /** Takes over a choice that was confirmed; the picker closes with what it gives, and stays open when it fails. */
  apply: (country: CountryEntry) => Promise<T> | T
}

const CountryPicker = defineAsyncComponent(() => import('./CountryPicker.vue'))

/** Lets the user choose a country. Resolves with what `apply` gave; undefined when the picker was just closed. */
export const pickCountry = <T>(choice: CountryChoice<T>) => openPicker<T>(CountryPicker, { choice }, { firm: true })

export function countryPicker<T>({ countries, question, apply }: CountryChoice<T>, close: (result: T) => void) {
  const term = ref('')
  const problem = ref('')
  const loading = busyWhile()
  const here = whileOpen()
  const holds = (text: string) => text.toLowerCase().includes(term.value.toLowerCase())

  return {
    term,
    problem,
    loading,
    shown: computed(() => countries.filter(({ name, code }) => holds(name) || holds(code))),
    /** Taps on other rows do nothing until this choice is settled. */
    getCountrycode: once(async (country: CountryEntry) => {
      problem.value = ''
      try {
        const { alertMsg } = await here(loading.during(aboutService.getAllTextData(question)))
        if (await confirm(alertMsg)) close(await loading.during(Promise.resolve(apply(country))))
      } catch (error) {
        problem.value = failureText(error, 'This country could not be loaded. Please try again.')
      }
    }),
  }
}
