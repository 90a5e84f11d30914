import { RequestFailed } from '../services/http'

export const noConnection = 'There is no connection to the server. Please check your network and try again.'

/** Statuses of a gateway that got no answer from the server. Those from 520 on mean the same. */
const gaveUp = [408, 502, 504]

/** True when the server itself did not answer: no reply arrived, or one of a gateway between the app and the server. */
export const unanswered = (error: unknown) =>
  error instanceof RequestFailed && (error.status < 400 || gaveUp.includes(error.status) || error.status >= 520)

/**
 * True when the server has refused. A server that failed without a message, or did not answer, may still have done what
 * it was asked for.
 */
export const isRefusal = (error: unknown): error is RequestFailed =>
  error instanceof RequestFailed &&
  !unanswered(error) &&
  (error.status < 500 || !!(error.data?.type || error.data?.message))

/** What to tell the user of a failed call: the server's own words if it gave any. */
export const failureText = (error: unknown, otherwise = 'This did not work. Please try again.') =>
  unanswered(error) ? noConnection : (error instanceof RequestFailed && error.data?.message) || otherwise

/**
 * What to tell the user of a call that the server refuses for a single reason: `refused`. A server that did not answer,
 * or broke down, has not refused.
 */
export const refusalText = (error: unknown, refused: string) =>
  error instanceof RequestFailed && !unanswered(error) && error.status < 500 ? refused : failureText(error)
