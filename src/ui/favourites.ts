import { closeKeyboard } from '../platform/keyboard'
import type { Id } from '../rules/ids'
import { customerservice } from '../services/customerservice'
import { alert, confirm } from '../shell/dialogs'
import { current } from '../shell/go'
import { registerPrompt } from '../shell/registerprompt'
import { user } from '../shell/session'

export interface Favourable {
  id: Id
  /** A missing one counts as no favourite. */
  endUserFav?: boolean
}

/** The indicator that a screen may show while the server is asked, such as `spinner.during`. */
type During = (call: Promise<void>) => Promise<void>

async function MakeAsFavarote(company: Favourable, endUserId: Id, during: During) {
  const { opened } = current
  await during(customerservice.makeAsFavarote(endUserId, [company.id]))
  company.endUserFav = true
  if (current.opened === opened)
    await alert('Thank you for making us your fav.. stay tune you will get notifications', {
      title: 'Congratulations',
      button: 'Ok',
    })
  return 'Favourited' as const
}

async function MakeAsUnFavarote(company: Favourable, endUserId: Id, during: During) {
  if (!(await confirm('Are you sure you want to Un-Favourite?'))) return
  await during(customerservice.makeAsUnFavarote(endUserId, [company.id]))
  company.endUserFav = false
  return 'UnFavourited' as const
}

/** The companies whose heart was tapped and whose change has not ended yet: a further tap does nothing. */
const tapped = new Set<string>()

/**
 * A tap on a company's heart: makes it a favourite or, after a question, no longer one. The record changes once the
 * server has said yes. Resolves with what became of it; a declined question and a failed call change nothing.
 */
export async function toggleFavourite(company: Favourable, during: During = (call) => call) {
  closeKeyboard()
  const endUserId = user()?.id
  if (endUserId == null) return void registerPrompt('Please register to select as a favorite')
  const key = String(company.id)
  if (tapped.has(key)) return undefined
  tapped.add(key)
  const change = company.endUserFav ? MakeAsUnFavarote : MakeAsFavarote
  return change(company, endUserId, during)
    .catch(() => undefined)
    .finally(() => tapped.delete(key))
}
