import { RequestFailed } from '../services/http'

export const noConnection = 'There is no connection to the server. Please check your network and try again.'

/** Said by gateways that waited in vain for the server; theirs are all from 520 on as well. */
const gaveUp = [408, 502, 504]

/** True when no answer of the server arrived, or one of something between the app and its server, such as a gateway. */
export const unanswered = (error: unknown) =>
  error instanceof RequestFailed && (error.status < 400 || gaveUp.includes(error.status) || error.status >= 520)

/**
 * True when the server has said no. One that broke down without a word, or did not answer, may have done what it was
 * asked for all the same.
 */
export const isRefusal = (error: unknown): error is RequestFailed =>
  error instanceof RequestFailed &&
  !unanswered(error) &&
  (error.status < 500 || !!(error.data?.type || error.data?.message))

/** What to tell the user of a failed call: the server's own words if it gave any. */
export const failureText = (error: unknown, otherwise = 'This did not work. Please try again.') =>
  unanswered(error) ? noConnection : (error instanceof RequestFailed && error.data?.message) || otherwise

/** The same where a refusal has one reason. A server that did not answer, or broke down, has not refused. */
export const refusalText = (error: unknown, refused: string) =>
  error instanceof RequestFailed && !unanswered(error) && error.status < 500 ? refused : failureText(error)
