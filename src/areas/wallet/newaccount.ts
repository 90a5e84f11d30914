import { reactive, shallowRef } from 'vue'
import type { Id } from '../../rules/ids'
import { paymentservice } from '../../services/paymentservice'
import { alert } from '../../shell/dialogs'
import { failureText } from '../../shell/failures'
import { loaded, once, whileOpen } from '../../shell/screen'
import { tellQuoted } from './tell'

/** A new account as the server has opened it; it is the user's once its code was used. */
interface Opened {
  readonly label: string
  readonly walletId: string
  readonly code: string
}

/** Opens a Sand Dollar account for the user, under a number that is drawn here. */
export function newaccount(linked: (id: Id) => unknown) {
  const here = whileOpen()
  const tiers = loaded(paymentservice.getwalletlimit)
  const districts = loaded(async () => (await paymentservice.getmetadata()).districts)
  const choice = reactive({ metadata: undefined as string | undefined, walletlimitid: undefined as Id | undefined })
  const opened = shallowRef<Opened>()

  const pairnewaccount = once(async () => {
    const label = `KVZ${Math.floor(100_000 + Math.random() * 900_000)}`
    try {
      const reply = await here(paymentservice.pairaccount(label, choice.metadata, choice.walletlimitid))
      opened.value = { label, walletId: reply.walletId, code: reply.activationCode.activationCode }
    } catch (error) {
      await alert(failureText(error))
    }
  })

  const createidentifer1 = once(async () => {
    const { code, walletId, label } = opened.value!
    try {
      const { data } = await here(paymentservice.sanddollarauthcode(code, walletId, label, 'parent'))
      const { id } = data[0]!
      // others can pay it by its number from now on; if that fails, the next visit does it
      paymentservice.pairdeviceidentifier1(id, label, undefined).catch(() => {})
      await linked(id)
    } catch (error) {
      await tellQuoted(error)
    }
  })
  return reactive({ tiers, districts, choice, opened, pairnewaccount, createidentifer1 })
}
