import { contact } from '../../../platform/contact'
import { textOf } from '../../../platform/markup'
import { share } from '../../../platform/share'
import type { Id } from '../../../rules/ids'
import { to } from '../../../links/roads'
import { chatservice } from '../../../services/chatservice'
import { customerservice } from '../../../services/customerservice'
import { eventPage, flurryService } from '../../../services/flurryservice'
import { context } from '../../../shell/context'
import { alert, openMessage } from '../../../shell/dialogs'
import { failureText } from '../../../shell/failures'
import { current } from '../../../shell/go'
import { registerPrompt } from '../../../shell/registerprompt'
import { user } from '../../../shell/session'
import { plain } from '../../../ui/plain'
import { contactsOf } from '../contact'
import { logTap, type OpenCompany } from '../page'
import { back, type Opening } from './opening'

/** Pages that show the unread messages of the company's group chat; they are counted again after the chat was used. */
const counting = [
  'favouritecustomersdetails',
  'advancecustomerdetails',
  'advancecustomerdetailsDashboard',
  'restrictadvancecustomerdetails',
]
let poll: ReturnType<typeof setInterval> | undefined

/** Counts the unread messages of the company on show. */
async function countMessages() {
  const { name, opened, params } = current
  const me = user()
  if (!me || !counting.includes(name)) return
  const reply = await chatservice.getcommcutchatcountcount(me.id, String(params.ID)).catch(() => undefined)
  if (reply && current.opened === opened) context.countofchat = reply.data
}

/**
 * Opens the chat with the company. Some pages offer it only to users with the company as a favourite, others to all
 * whom it has not blocked.
 */
export async function chat(page: OpenCompany): Promise<Opening | void> {
  const { CustomerID, Customer, variant, here, busy } = page
  const me = user()
  if (!me) return registerPrompt('Please register to Chat')
  const params = { ID: CustomerID, Name: Customer.commCustName }

  if (!variant.favouritesChat) {
    const asked = chatservice.getblockstatusofcommcust(CustomerID, me.id).catch(() => undefined)
    const blocked = (await here(busy.during(asked)))?.data?.status
    return blocked ? alert('your conversation has been blocked') : to('commcustchat', params)
  }
  if (Customer.endUserFav === false) {
    const html = `Please Favorite ${plain(Customer.commCustName)} to access Chat functionalities.`
    if ((await openMessage({ html, buttons: ['Yes', 'No'] }, { firm: true })) === 'Yes') await favour(page, me.id)
    return
  }
  clearInterval(poll)
  poll = setInterval(countMessages, 4000)
  return { ...to('chatgroupppage', params), marks: back }
}

/** Makes the company a favourite of the user, and tells when that fails. */
export async function favour({ CustomerID, Customer, busy, here }: OpenCompany, endUserId: Id) {
  const asked = busy.during(customerservice.makeAsFavarote(endUserId, [CustomerID]))
  const favoured = asked.then(() => void (Customer.endUserFav = true))
  await here(favoured).catch((error: unknown) => alert(failureText(error)))
}

/** Writes a text message to the company. */
export function chattele({ origin, Customer }: OpenCompany) {
  const { address } = contactsOf(Customer, 'sms')[0]!
  flurryService.logEvent(`${origin}- SMS channel`, eventPage(address, Customer.commCustName))
  contact.text(address)
}

/** Shares a text of the company. */
export async function shareChannel(page: OpenCompany, name: string, id: Id) {
  logTap(page, ` - shareChannel-${name}`)
  try {
    const { informationText } = await page.here(page.busy.during(customerservice.GETPublichChanneldata(id)))
    await share.text(textOf(informationText ?? ''))
  } catch (error) {
    await alert(failureText(error))
  }
}
