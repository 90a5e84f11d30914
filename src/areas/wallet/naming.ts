/*
 * Checks a typed name, pairs it with the account `id` as an identifier, and calls `done` only once
 * that request has succeeded.
 */
import { reactive, ref } from 'vue'
import type { Id } from '../../rules/ids'
import { paymentservice } from '../../services/paymentservice'
import { outside } from '../../settings'
import { once, whileOpen } from '../../shell/screen'
import { fieldErrors } from '../../ui/fielderrors'
import { tellQuoted } from './tell'

/** Gives a Sand Dollar account a name of the user's own, under which others can pay it. */
export function naming(id: Id, done: () => void) {
  const here = whileOpen()
  const name = ref('')
  const { errors, check } = fieldErrors(() => {
    const text = name.value.trim()
    // The name becomes the part before the @ of the identifier, so it may hold no other: " shop "
    // passes as "shop", "my shop" does not.
    return { name: !text ? 'Please enter a name' : /[@\s]/.test(text) ? 'Please leave out blanks and @' : '' }
  })
  const createIdentifier = once(async () => {
    if (!check()) return
    // The check trims only its own copy, so the outer blanks are still in `name`.
    const text = name.value.trim()
    try {
      await here(paymentservice.pairdeviceidentifier(id, `${text}@${outside.sandDollarNameDomain}`))
    } catch (error) {
      // Returns before `done`, with the typed name kept for another try.
      return tellQuoted(error, 'The account may have this name all the same.')
    }
    done()
  })
  return reactive({ name, errors, domain: outside.sandDollarNameDomain, createIdentifier })
}
