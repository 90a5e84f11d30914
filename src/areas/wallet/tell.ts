import { alert } from '../../shell/dialogs'
import { failureText } from '../../shell/failures'

/** Refusals that the screens find themselves, and those of the server, have this heading. */
export const tell = (message: string) => alert(message, { title: 'Alert ', button: 'OK' })

/** Says why a request failed, in double quotes as the accounts have always had it. */
export const tellQuoted = (error: unknown) => alert(JSON.stringify(failureText(error)))
