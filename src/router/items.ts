import type { DashboardItem } from '../services/records'
import { go } from '../shell/go'
import { clearHighlight } from '../shell/menus'
import { openExternal } from './external'
import { menuLinks } from './hosts'
import { Internallink } from './internallink'

/** Opens what an item that the server lays out stands for: the page behind it if it has one, else its link. */
export async function followItem(item: DashboardItem, host = menuLinks, event = item.lableName) {
  if (item.havingSubItems) {
    await go('tabitemslistpage', { tabid: item.id, label: item.lableName })
    return
  }
  if (item.linkType === 'external') {
    if (host.highlights) clearHighlight()
    await openExternal(item.linkValue, { event })
  }
  if (item.linkType === 'internal') await Internallink(item.linkValue, host, item)
}
