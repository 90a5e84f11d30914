import { reactive, ref } from 'vue'
import type { Id } from '../../rules/ids'
import { paymentservice } from '../../services/paymentservice'
import { outside } from '../../settings'
import { once, whileOpen } from '../../shell/screen'
import { tellQuoted } from './tell'

/** Gives a Sand Dollar account a name of the user's own, under which others can pay it. */
export function naming(id: Id, done: () => void) {
  const here = whileOpen()
  const name = ref('')
  const createidentifer = once(async () => {
    const text = name.value.trim()
    if (!text) return
    try {
      await here(paymentservice.pairdeviceidentifier(id, `${text}@${outside.sandDollarNameDomain}`))
    } catch (error) {
      return tellQuoted(error)
    }
    done()
  })
  return reactive({ name, domain: outside.sandDollarNameDomain, createidentifer })
}
