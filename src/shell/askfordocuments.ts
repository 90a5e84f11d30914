import { openMessage } from './dialogs'
import { go } from './go'

const profile = 'Go to My Profile'

/** Tells, in the server's words, what needs approved identity documents; one of its buttons leads to them. */
export async function askForDocuments(html: string) {
  const answer = await openMessage({ title: 'Alert', html, buttons: [profile, 'CANCEL'] }, { firm: true })
  if (answer === profile) await go('profile')
}
