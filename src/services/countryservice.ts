import type { CountryEntry } from '../rules/countries'

export const countryService = {
  /** The countries file that lies beside the app's start page. */
  getCountries: async (): Promise<CountryEntry[]> => (await fetch('countries.json')).json(),
}
