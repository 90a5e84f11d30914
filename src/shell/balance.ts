import { ref, shallowRef } from 'vue'
import { walletservice } from '../services/walletservice'
import { listen } from './events'
import { log } from './log'
import { latest } from './screen'
import { user } from './session'

/** Asks once more for a balance that could not be loaded; undefined while it is on its way or there. */
export const askAgain = shallowRef<() => unknown>()

/**
 * The credits in the user's wallet, asked for again whenever money has moved or the app was away; undefined while they
 * are not known.
 */
export function walletBalance() {
  const newest = latest()
  const balance = ref<number>()
  /** Money may have moved since the balance was read */
  let moved = false
  const ask = () => {
    askAgain.value = undefined
    return newest(walletservice.getWalletPoints(user()!.id))
      .then((held) => {
        balance.value = Number.isNaN(held) ? undefined : held
        moved = false
      })
      .catch(() => {
        // a balance that may be wrong is not shown any more
        if (moved) balance.value = undefined
        askAgain.value = ask
        log.error('no wallet balance')
      })
  }
  void ask()
  listen('settled', () => {
    moved = true
    void ask()
  })
  listen('returned', ask)
  return balance
}
