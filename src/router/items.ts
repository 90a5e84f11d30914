import type { DashboardItem } from '../services/records'
import { openExternal } from './external'
import { menuLinks } from './hosts'
import { Internallink } from './internallink'

/** Follows the link of an item that the server lays out. */
export async function followItem(item: DashboardItem, host = menuLinks, event = item.lableName) {
  if (item.linkType === 'external') await openExternal(item.linkValue, { event })
  if (item.linkType === 'internal') await Internallink(item.linkValue, host, item)
}
