import type { DashboardItem } from '../services/records'
import { go } from '../shell/go'
import { followLink } from './followlink'
import type { LinkHost } from './hosts'

/** Opens what an item of the dashboard or a menu stands for: its page of further items if it has one, else its link. */
export async function followItem(item: DashboardItem, host?: LinkHost) {
  if (item.havingSubItems) await go('tabitemslistpage', { tabid: item.id, label: item.lableName })
  else await followLink(item.linkType, item.linkValue, { ...host, item })
}
