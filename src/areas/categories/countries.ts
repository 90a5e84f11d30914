import { countrySourcelist, type CountryEntry } from '../../rules/countries'
import { eventPage, flurryService } from '../../services/flurryservice'
import { context } from '../../shell/context'
import { pickDashboardCountry } from '../../shell/country'
import { loadSections } from '../../shell/sections'
import { pickCountry } from '../../ui/countrypicker'

const dashboardChoice = () => ({
  countries: countrySourcelist,
  selected: context.countryName,
  question: 'tabsCountryFilter',
})

/** Has the user pick the country of the home screen, and opens that afresh. Resolves with whether one was picked. */
export const chooseCountry = () =>
  pickCountry({
    ...dashboardChoice(),
    apply(country: CountryEntry) {
      const event = `From Dasboard - Clicked on Globe Icon(Country filter)${context.countryName ?? ''}`
      flurryService.logEvent(event, eventPage())
      pickDashboardCountry(country)
      return true
    },
  })

/** Picks the country from the side menu. Footer, menus and dashboard change, and the screen stays. */
export const chooseAppCountry = () =>
  pickCountry({
    ...dashboardChoice(),
    apply(country: CountryEntry) {
      pickDashboardCountry(country)
      return loadSections(country.code)
    },
  })
