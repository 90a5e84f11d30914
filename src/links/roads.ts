import type { Id } from '../rules/ids'
import { categoriesService } from '../services/categoriesservice'
import { log } from '../shell/log'
import type { HandOver, Sent, StateName } from '../shell/states'
import type { LinkHost } from './hosts'

/** One link that is being followed. */
export interface Tap {
  host: LinkHost
  /** Somebody is signed in */
  registered: boolean
  /** False once the user has tapped something else in its place, or left the screen */
  wanted: boolean
  /** The state that it opens, once that is known */
  leadsTo?: string
}

export interface Destination extends HandOver {
  state: string
  params: object
}

/** Where a link leads, or what the user is told or asked instead; nothing when it leads nowhere. */
export type Outcome = Destination | (() => unknown) | undefined

export const to = <K extends StateName>(state: K, params: Sent<K>, handOver: HandOver = {}): Destination => ({
  state,
  params,
  ...handOver,
})

/** The reply to a call that a link can do without: undefined if the call fails. */
export const ifAnswered = <T>(reply: Promise<T>) =>
  reply.catch(() => {
    log.warn('a look-up for a link failed')
    return undefined
  })

export const companyName = async (id: Id) => (await ifAnswered(categoriesService.CommcustIdForName(id)))?.message
