import { reactive, ref } from 'vue'
import { followLink } from '../../links/followlink'
import { byPosition } from '../../rules/lists'
import { categoriesService, type TabItem } from '../../services/categoriesservice'
import { context } from '../../shell/context'
import { paramsOf, setTitle } from '../../shell/go'
import { whereDeviceIs } from '../../shell/position'
import { busyWhile, whileOpen } from '../../shell/screen'
import { dashboardCountry } from '../../shell/sections'

declare module '../../shell/context' {
  interface AppContext {
    /** Title of the last page behind a dashboard item; a link to another such page names none, and keeps it */
    Labelnamevalue: string
  }
}

/** The page behind a dashboard item: companies and links that belong together. */
export function tabitemslist() {
  const here = whileOpen()
  const { tabid = '', label = context.Labelnamevalue } = paramsOf('tabitemslistpage')
  const loading = busyWhile()
  const following = busyWhile()
  const selectedtabsdata = ref<TabItem[]>()
  const failed = ref(false)
  /** Maps show where the device was when the page opened. */
  const position = whereDeviceIs()

  context.Labelnamevalue = label
  setTitle(label || 'Kelvora')

  async function load() {
    failed.value = false
    const asked = categoriesService.NewlookinternalTabitems(tabid, dashboardCountry())
    try {
      selectedtabsdata.value = (await here(loading.during(asked))).toSorted(byPosition)
    } catch {
      failed.value = true
    }
  }
  void load()

  return reactive({
    loading,
    following,
    selectedtabsdata,
    failed,
    load,
    clickedonsectionitem: (item: TabItem) =>
      followLink(item.linkType, item.linkValue, { busy: following, position, item }),
  })
}
