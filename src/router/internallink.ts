import { log } from '../shell/log'
import { goByName, isOpenable } from '../shell/go'

/** Opens a link of server data. */
export async function Internallink(link: string) {
  if (isOpenable(link)) await goByName(link)
  else log.warn('a link that opens nothing')
}
