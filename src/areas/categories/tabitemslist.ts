import { reactive } from 'vue'
import { followLink } from '../../links/followlink'
import { byPosition } from '../../rules/lists'
import { categoriesService, type TabItem } from '../../services/categoriesservice'
import { paramsOf, setTitle } from '../../shell/go'
import { whereDeviceIs } from '../../shell/position'
import { busyWhile, loaded } from '../../shell/screen'
import { dashboardCountry } from '../../shell/sections'

/** Title of the page that was opened last: a link to another such page brings no title, and keeps this one */
let lastLabel = ''

/** The page behind a dashboard item: companies and links that belong together. */
export function tabitemslist() {
  const { tabid = '', label = lastLabel } = paramsOf('tabitemslistpage')
  const following = busyWhile()
  /** Maps show where the device was when the page opened. */
  const position = whereDeviceIs()

  lastLabel = label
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
