import { countrySourcelist, type CountryEntry } from '../rules/countries'
import { countryLookups } from '../services/outside'
import { context } from './context'
import { log } from './log'
import { preferences } from './preferences'
import { recent } from './recent'
import { dashboardCountry, loadSections } from './sections'

declare module './context' {
  interface AppContext {
    /** Country whose weather and companies are shown */
    weatherCountryCode: string
  }
}
declare module './preferences' {
  interface Preferences {
    /** The country that the user chose for the dashboard */
    settabsCountrycode: string
  }
}

/** The country of the home dashboard: the one that the user picked, else the device's. */
export function chooseDashboardCountry() {
  context.Countrycodefornewlook = preferences.settabsCountrycode || context.Countrycode
  const shown = dashboardCountry()
  context.countryName = countrySourcelist.find(({ code }) => code === shown)?.name ?? context.countryName
}

/** The user picked a country for the dashboard; it stays picked when the app starts again. */
export function pickDashboardCountry({ code }: CountryEntry) {
  preferences.settabsCountrycode = code
  context.weatherCountryCode = code
  chooseDashboardCountry()
}

function found(code: string | undefined) {
  if (!code) return
  const guess = context.Countrycodefornewlook ? undefined : dashboardCountry()
  context.Countrycode = code
  context.weatherCountryCode = code
  preferences.currentcountycode = code
  if (!guess) return
  chooseDashboardCountry()
  if (guess !== code) loadSections().catch(() => log.warn('no dashboard for the country that was found'))
}

const lookups = countryLookups.map((look) => recent(look))

/** Finds the device's country by its internet address; a look-up that fails changes nothing. */
export function findCountry() {
  for (const look of lookups) look().then(found, () => {})
}
