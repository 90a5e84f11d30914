import { ref } from 'vue'
import { walletservice } from '../services/walletservice'
import { listen } from './events'
import { log } from './log'
import { latest } from './screen'
import { user } from './session'

/** The credits in the user's wallet, asked for again whenever money has moved; undefined while they are not known. */
export function walletBalance() {
  const newest = latest()
  const balance = ref<number>()
  const ask = () =>
    newest(walletservice.getWalletPoints(user()!.id))
      .then(({ data }) => (balance.value = data[0]))
      .catch(() => {
        // a balance from before a payment may be wrong, so it is not shown any more
        balance.value = undefined
        log.error('no wallet balance')
      })
  void ask()
  listen('settled', ask)
  return balance
}
