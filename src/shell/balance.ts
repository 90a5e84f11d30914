import { ref } from 'vue'
import { walletservice } from '../services/walletservice'
import { log } from './log'
import { user } from './session'

/** The credits in the user's wallet; nothing until they are known. */
export function walletBalance() {
  const balance = ref<number>()
  walletservice
    .getWalletPoints(user()!.id)
    .then(({ data }) => (balance.value = data[0]))
    .catch(() => log.error('no wallet balance'))
  return balance
}
