import { countrySourcelist } from '../rules/countries'
import { countryLookups } from '../services/outside'
import { context } from './context'
import { preferences } from './preferences'

declare module './context' {
  interface AppContext {
    /** Country whose weather and companies are shown */
    weatherCountryCode: string
  }
}

/** Finds the device's country by its internet address; a look-up that fails changes nothing. */
export function findCountry() {
  for (const look of countryLookups)
    look().then(
      (code) => {
        if (!code) return
        context.Countrycode = code
        context.weatherCountryCode = code
        preferences.currentcountycode = code
      },
      () => {},
    )
}

/** The country of the home dashboard: the one that the user picked, else the device's. */
export function chooseDashboardCountry() {
  const code = preferences.settabsCountrycode || context.Countrycode
  context.Countrycodefornewlook = code
  context.countryName = countrySourcelist.find((country) => country.code === code)?.name ?? context.countryName
}
