import { alert } from '../../shell/dialogs'
import { failureText } from '../../shell/failures'
import type { Outcome } from '../../shell/settle'

/** Refusals that the screens find themselves, and those of the server, have this heading. */
export const tell = (message: string) => alert(message, { title: 'Alert ', button: 'OK' })

/** Says why money did not move, or that nobody knows whether it did. */
export const tellFailed = ({ message }: Exclude<Outcome<unknown>, { is: 'done' }>) =>
  alert(message || 'This did not work. Please try again.')

/** Says why a request failed, in double quotes as the accounts have always had it. */
export const tellQuoted = (error: unknown) => alert(JSON.stringify(failureText(error)))
