import { reactive, shallowReactive, toRef } from 'vue'
import type { Id } from '../../rules/ids'
import { paymentservice } from '../../services/paymentservice'
import { alert } from '../../shell/dialogs'
import { failureText } from '../../shell/failures'
import { kept } from '../../shell/go'
import { loaded, once, whileOpen } from '../../shell/screen'
import { tellQuoted } from './tell'

/** A new account as the server has opened it; it is the user's once its code was used. */
interface Opened {
  readonly label: string
  readonly walletId: string
  readonly code: string
}

/** What a new account can be. */
export function accountchoices() {
  const tiers = loaded(paymentservice.getwalletlimit)
  const districts = loaded(async () => (await paymentservice.getmetadata()).districts)
  return reactive({ tiers, districts })
}

/** Opens Sand Dollar accounts for the user, each under a number that is drawn here. */
export function newaccount(linked: (id: Id) => unknown) {
  const here = whileOpen()
  const choice = reactive({ metadata: undefined as string | undefined, walletlimitid: undefined as Id | undefined })
  // its code is told once: it is there until it was used, also for a step back to the screen that asked for it
  const waiting = shallowReactive(kept('newaccount', () => ({ opened: undefined as Opened | undefined })))

  const pairnewaccount = once(async () => {
    const label = `KVZ${Math.floor(100_000 + Math.random() * 900_000)}`
    const opening = paymentservice
      .pairaccount(label, choice.metadata, choice.walletlimitid)
      .then(({ walletId, activationCode: { activationCode: code } }) => {
        waiting.opened = { label, walletId, code }
      })
    try {
      await here(opening)
    } catch (error) {
      await alert(failureText(error))
    }
  })

  const createidentifer1 = once(async () => {
    const { code, walletId, label } = waiting.opened!
    const linking = paymentservice.sanddollarauthcode(code, walletId, label, 'parent').then(({ data }) => {
      waiting.opened = undefined
      return data[0]!.id
    })
    try {
      const id = await here(linking)
      // others can pay it by its number from now on; if that fails, the next visit does it
      paymentservice.pairdeviceidentifier1(id, label, undefined).catch(() => {})
      await linked(id)
    } catch (error) {
      await tellQuoted(error)
    }
  })
  return reactive({ choice, opened: toRef(waiting, 'opened'), pairnewaccount, createidentifer1 })
}
export type NewAccount = ReturnType<typeof newaccount>
