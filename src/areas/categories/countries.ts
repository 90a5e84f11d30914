import { countrySourcelist, ofCountry, type CountryEntry } from '../../rules/countries'
import { categoriesService, type DashboardTab } from '../../services/categoriesservice'
import { eventPage, flurryService } from '../../services/flurryservice'
import { context } from '../../shell/context'
import { pickDashboardCountry } from '../../shell/country'
import { loadSections } from '../../shell/sections'
import { user } from '../../shell/session'
import { pickCountry } from '../../ui/countrypicker'

declare module '../../shell/context' {
  interface AppContext {
    /** The tabs of the country that was picked on the home screen */
    DynamicTabsData: DashboardTab[]
  }
}

const dashboardChoice = () => ({
  countries: countrySourcelist,
  selected: context.countryName,
  question: 'tabsCountryFilter',
})

const signs = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz'
const randomText = () => Array.from({ length: 5 }, () => signs[Math.floor(Math.random() * signs.length)]).join('')

/** The tabs of a country; each shares the name of its progress bar with its entries. */
async function loadTabs(code: string) {
  const owner = user()
  const popular = owner ? owner.mostPopularCategoriesFlag : context.ChangemostPopularCategoriesStatusNoregister
  const tabs = await categoriesService.DynamicMobileDashboard(
    context.DeviceInfo!.uuid,
    code,
    popular === true,
    owner?.id,
  )
  return tabs.map((tab) => {
    const marks = { ProgressDiv: 'progressdiv', ProgressInternal: randomText() }
    const tabDetails = tab.tabButton.tabDetails.map((detail) => ({ ...detail, ...marks }))
    return {
      ...tab,
      ...marks,
      position: parseFloat(String(tab.position)),
      tabButton: { ...tab.tabButton, tabDetails },
    }
  })
}

/** The country of the home screen. Resolves with whether one was picked, also if the user did not wait for the rest. */
export async function chooseCountry() {
  let picked = false
  await pickCountry({
    ...dashboardChoice(),
    async apply(country: CountryEntry) {
      const event = `From Dasboard - Clicked on Globe Icon(Country filter)${context.countryName ?? ''}`
      flurryService.logEvent(event, eventPage())
      pickDashboardCountry(country)
      picked = true
      const tabs = await loadTabs(country.code)
      context.DynamicTabsData = tabs
      const Homebuttons = await categoriesService.Defaultelongatedbutton(country.code)
      const MainBannerImage = ofCountry(await categoriesService.getMainBannerImage(), country.code)
      return { MainBannerImage, CountryName: country.name, TabsInsideData: tabs, Homebuttons, DynamicTabs: tabs }
    },
  })
  return picked
}

/** The same from the side menu, on any screen: footer, menus and dashboard change where the user is. */
export const chooseAppCountry = () =>
  pickCountry({
    ...dashboardChoice(),
    async apply(country: CountryEntry) {
      pickDashboardCountry(country)
      await loadSections(country.code)
      return {
        showingcirculeico: context.ShowingCircularButton,
        Circularsectiondata: context.Footercircluarsection,
        FooterData: context.FooterdatafromsectionData,
        CountryName: country.name,
        TabsInsideData: context.FinalDynamiccarosulcat,
        DynamicTabs: context.newlookdashboard,
      }
    },
  })
