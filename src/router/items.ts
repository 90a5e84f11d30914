import type { DashboardItem } from '../services/records'
import { externalLinknew } from '../shell/root'
import { Internallink } from './internallink'

/** Follows the link of an item that the server lays out. */
export function followItem(item: DashboardItem) {
  if (item.linkType === 'external') return externalLinknew(item.linkValue, item.lableName)
  if (item.linkType === 'internal') return Internallink(item.linkValue)
}
