import { log } from '../../shell/log'
import type { Entries } from '../menu'
import type { OpenCompany } from '../page'

/** Runs what a tap on one of the company's channels stands for. */
export async function runEntry<K extends keyof Entries>(_page: OpenCompany, operation: K, _values: Entries[K]) {
  log.warn(`there is no entry "${operation}" yet`)
}

/** Counts a tap by the search that led to the company, on the pages that do so. Nobody waits for it. */
export function ChannelClickCount(_page: OpenCompany, _type: string, _channelId: string, _subType: string) {
  log.warn('taps are not counted yet')
}
