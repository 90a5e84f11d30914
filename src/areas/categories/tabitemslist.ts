import { reactive } from 'vue'
import { followLink } from '../../links/followlink'
import { byPosition } from '../../rules/lists'
import { categoriesService, type TabItem } from '../../services/categoriesservice'
import { context } from '../../shell/context'
import { paramsOf, setTitle } from '../../shell/go'
import { whereDeviceIs } from '../../shell/position'
import { busyWhile, loaded } from '../../shell/screen'
import { dashboardCountry } from '../../shell/sections'

declare module '../../shell/context' {
  interface AppContext {
    /** Title of the last page behind a dashboard item; a link to another such page names none, and keeps it */
    Labelnamevalue: string
  }
}

/** The page behind a dashboard item: companies and links that belong together. */
export function tabitemslist() {
  const { tabid = '', label = context.Labelnamevalue } = paramsOf('tabitemslistpage')
  const following = busyWhile()
  /** Maps show where the device was when the page opened. */
  const position = whereDeviceIs()

  context.Labelnamevalue = label
  setTitle(label || 'Kelvora')

  const { data, ...list } = loaded(async () =>
    (await categoriesService.NewlookinternalTabitems(tabid, dashboardCountry())).toSorted(byPosition),
  )

  return reactive({
    ...list,
    selectedtabsdata: data,
    following,
    clickedonsectionitem: (item: TabItem) =>
      followLink(item.linkType, item.linkValue, { busy: following, position, item }),
  })
}
