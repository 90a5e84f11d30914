/*
 * Offers the app to others, either through one chosen way or through the platform's own choice of
 * apps. Both paths first fetch the wording for a type from the server and then hand it to the
 * sharing module, and a failure at either step ends in an alert with its text.
 */
import { reactive } from 'vue'
import { share as sharing, type SharingApp } from '../../platform/share'
import { aboutService } from '../../services/aboutservice'
import { eventPage, flurryService } from '../../services/flurryservice'
import { alert } from '../../shell/dialogs'
import { failureText } from '../../shell/failures'
import { busyWhile, whileOpen } from '../../shell/screen'

/**
 * With one argument the name fills both gaps; `missing('SMS Message', 'SMS')` names "SMS Message"
 * as the app and "SMS" as the way.
 */
const missing = (app: string, via = app) => `You need to have ${app} app installed to  share via ${via}`

/** The ways to send a text, each with the message for a phone that cannot open it. */
export const ways: { app: SharingApp; label: string; icon: string; missing: string }[] = [
  { app: 'facebook', label: 'Facebook', icon: 'friends-o', missing: missing('Facebook') },
  { app: 'whatsapp', label: 'WhatsApp', icon: 'phone-circle-o', missing: missing('WhatsApp') },
  { app: 'twitter', label: 'Tweet', icon: 'chat-o', missing: missing('Twitter') },
  { app: 'email', label: 'Email', icon: 'envelop-o', missing: missing('Email') },
  { app: 'linkedin', label: 'LinkedIn', icon: 'manager-o', missing: missing('LinkedIn') },
  { app: 'sms', label: 'Message', icon: 'comment-o', missing: missing('SMS Message', 'SMS') },
]

/** Recommending the app to others, in the server's words for each way. */
export function share() {
  const here = whileOpen()
  const busy = busyWhile()
  const textOf = (type: SharingApp) => here(busy.during(aboutService.getAllshareData(type)))
  const tellFailure = (error: unknown) => alert(failureText(error))

  flurryService.logEvent('Share-Page', eventPage())

  return reactive({
    busy,
    async shareVia({ app, missing }: (typeof ways)[number]) {
      try {
        const { subject, messageBody, messageText } = await textOf(app)
        // Only email takes a subject and the `messageBody`; all other ways get `messageText`
        // alone.
        const sent = app === 'email' ? { text: messageBody, subject } : { text: messageText }
        // A falsy result means that the app could not be opened, which is told apart from a thrown
        // error handled below.
        if (!(await here(sharing.to(app, sent)))) await alert(missing)
      } catch (error) {
        await tellFailure(error)
      }
    },
    async shareAnywhere() {
      try {
        // The subject comes from the email wording and the text from the SMS one, so two requests
        // run in turn. Rethrowing after the log entry lets the outer catch still tell the user.
        const { subject } = await textOf('email').catch((error: unknown) => {
          flurryService.logError('Share-Page', eventPage(failureText(error)))
          throw error
        })
        const { messageText } = await textOf('sms')
        await sharing.text(messageText, subject)
      } catch (error) {
        await tellFailure(error)
      }
    },
  })
}
