import { context } from '../shell/context'
import { get, main } from './http'
import type { DashboardSection } from './records'

export const categoriesService = {
  NewDashboardLook: (countryCode: string) => {
    const registered = context.CURRENT_USER?.id != null ? 'after' : 'before'
    return get<DashboardSection[]>(
      main`mobileApp/dashboardSections/countryCode/${countryCode}/registrationType/${registered}`,
    )
  },
}
