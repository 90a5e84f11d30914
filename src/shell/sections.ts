import { byPosition, placeIn } from '../rules/lists'
import { categoriesService } from '../services/categoriesservice'
import type { DashboardItem, DashboardSection } from '../services/records'
import { context } from './context'
import { preferences } from './preferences'
import { busyWhile } from './screen'
import { write } from './write'

declare module './context' {
  interface AppContext {
    /** Country of the home dashboard, and its name */
    Countrycodefornewlook: string | undefined
    countryName: string | undefined
    /** Country of the device's internet address */
    Countrycode: string
    newlookdashboard: DashboardSection[]
    FooterdatafromsectionData: DashboardItem[]
    Footercircluarsection: DashboardItem[]
  }
}

/** Takes over what the server lays out for a country: sections, footer and circular menu. */
export function applySections(laidOut: DashboardSection[]) {
  const sections = laidOut.filter(({ itemsData }) => itemsData)
  const itemsOf = (type: DashboardSection['sectionType']) =>
    sections.filter(({ sectionType }) => sectionType === type).flatMap(({ itemsData }) => itemsData)
  const footer = itemsOf('dasboardFooter')
  const circle = itemsOf('dasboardCircularMenu')
  // the items are the sections' own records, so that a highlight shows in both
  for (const item of [...footer, ...circle])
    Object.assign(item, { position: placeIn(item.position), Clickedtab: false })
  write({
    context: {
      newlookdashboard: sections,
      FooterdatafromsectionData: footer,
      Footercircluarsection: circle.sort(byPosition),
    },
  })
}

/** The country whose dashboard is shown: the chosen one, else the device's last known, else The Bahamas. */
export const dashboardCountry = () => context.Countrycodefornewlook || preferences.currentcountycode || 'BS'

let asked = 0
let shown = 0
let wanted = ''

/** On while sections are being loaded, by any screen */
export const loadingSections = busyWhile()

/**
 * Loads the sections of a country. Those of another country are removed at once; those of the same country stay until
 * the reply, and after a failure. A reply that a later one has overtaken is dropped.
 */
export async function loadSections(country = dashboardCountry()) {
  const mine = ++asked
  if (country !== wanted) context.newlookdashboard = undefined
  wanted = country
  const sections = await loadingSections.during(categoriesService.NewDashboardLook(country))
  if (mine < shown || country !== wanted) return
  shown = mine
  applySections(sections)
}
