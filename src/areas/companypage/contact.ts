import { contact } from '../../platform/contact'
import type { CommCust } from '../../services/customer/company'
import { openPicker } from '../../shell/dialogs'
import { signedIn } from '../../shell/session'
import ChoiceList from '../../ui/ChoiceList.vue'
import { logTap, type OpenCompany } from './page'

/** The field that holds the number or address of each kind of contact; a chat has none. */
const fields = { Phone: 'phoneNumber', sms: 'smsNumber', chat: 'type', Email: 'emailId' } as const
export type ContactKind = keyof typeof fields

/** The contacts of one kind that a company offers. */
export const contactsOf = (company: CommCust | undefined, kind: ContactKind) =>
  (company?.commuChannels ?? []).flatMap((channel) => {
    const address = channel[fields[kind]]
    const offered = channel.type?.toLowerCase() === kind.toLowerCase() && channel.status === 'yes'
    return offered && address ? [{ name: channel.name, address }] : []
  })

/** The kinds of contact that a company offers, in the order of their buttons. */
export function contactKinds(company: CommCust | undefined): ContactKind[] {
  const kinds = (Object.keys(fields) as ContactKind[]).filter((kind) => contactsOf(company, kind).length)
  return kinds.join() === 'sms,chat,Email' ? ['chat', 'sms', 'Email'] : kinds
}

/** Lets the user choose one of the company's numbers or addresses, and calls or writes there. */
export async function ChannelEmailCall(page: OpenCompany, kind: 'Phone' | 'Email') {
  const contacts = contactsOf(page.Customer, kind)
  logTap(page, ` -${kind}`)
  const title = kind === 'Phone' ? 'Select the location you want to call?' : 'Select email address.'
  const choices = contacts.map(({ name }, place) => ({ text: name, value: String(place) }))
  const { contactsFromEnd: fromEnd } = page.variant
  const chosen = await openPicker<string>(ChoiceList, { title, choices, fromEnd }, { firm: true })
  if (chosen === undefined) return
  const { name, address } = contacts[Number(chosen)]!
  if (kind === 'Phone') contact.call(address)
  else contact.mail(address, name)
  const close = kind === 'Email' && page.variant.name === 'customerdetails' && signedIn()
  logTap(page, ` -${close ? '' : ' '}${kind} - ${address}`)
}
