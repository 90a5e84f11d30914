import { log } from '../shell/log'

/** Writes a failure to the log as well: the caller may not look at the reply. */
export function logged<T>(reply: Promise<T>, words = 'login timeout error..') {
  reply.catch(() => log.error(words))
  return reply
}
