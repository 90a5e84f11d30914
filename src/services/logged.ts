import { log } from '../shell/log'

/** Writes a failed request to the log. Its caller sees the failure too, but may not look at the reply at all. */
export function logged<T>(reply: Promise<T>, words = 'a request has failed') {
  reply.catch(() => log.error(words))
  return reply
}
