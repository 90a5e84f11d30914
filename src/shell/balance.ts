import { ref } from 'vue'
import { walletservice } from '../services/walletservice'
import { listen } from './events'
import { log } from './log'
import { latest } from './screen'
import { user } from './session'

/** The credits in the user's wallet, also after something has moved; nothing until they are known. */
export function walletBalance() {
  const newest = latest()
  const balance = ref<number>()
  const ask = () =>
    newest(walletservice.getWalletPoints(user()!.id))
      .then(({ data }) => (balance.value = data[0]))
      .catch(() => {
        // the one from before a payment is not what the wallet holds now
        balance.value = undefined
        log.error('no wallet balance')
      })
  void ask()
  listen('settled', ask)
  return balance
}
