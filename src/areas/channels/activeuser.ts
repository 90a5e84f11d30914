import { context } from '../../shell/context'
import { whileOpen } from '../../shell/screen'
import { tellSuspended } from '../../shell/suspension'

/**
 * Resolves for an active user. All others, also if their status is unknown, are told that their account is suspended,
 * and led away. Call it at the top of a controller, where the status is read.
 */
export function activeUser(leave: () => unknown) {
  const here = whileOpen()
  if (context.Userstatus === 'active') return Promise.resolve()
  void tellSuspended(here).then(leave)
  return new Promise<void>(() => {})
}
