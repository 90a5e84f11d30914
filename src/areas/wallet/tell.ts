import { alert } from '../../shell/dialogs'
import { failureText } from '../../shell/failures'

/** Tells why something cannot be done. */
export const tell = (message: string) => alert(message, { title: 'Alert ', button: 'OK' })

/** Says why a request failed, in double quotes as the accounts have always had it. */
export const tellQuoted = (error: unknown) => alert(JSON.stringify(failureText(error)))
