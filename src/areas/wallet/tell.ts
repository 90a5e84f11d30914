import { alert } from '../../shell/dialogs'
import { changeText, failureText } from '../../shell/failures'

/** Tells why something cannot be done. */
export const tell = (message: string) => alert(message, { title: 'Alert ', button: 'OK' })

/**
 * Says why a request failed, in double quotes as the accounts have always had it; `perhaps` says what may have been done
 * all the same.
 */
export const tellQuoted = (error: unknown, perhaps?: string) =>
  alert(JSON.stringify(perhaps ? changeText(error, perhaps) : failureText(error)))

export const tellNoAccounts = () => tell('Your Sand Dollar accounts could not be loaded. Please try again.')
