import type { CountryEntry } from '../rules/countries'
import { getOutside } from './http'

export const countryService = {
  /** The countries file that lies beside the app's start page. */
  getCountries: () => getOutside<CountryEntry[]>('countries.json'),
}
