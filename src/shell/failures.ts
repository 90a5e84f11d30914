import { RequestFailed } from '../services/http'

export const noConnection = 'There is no connection to the server. Please check your network and try again.'

/** Statuses of a gateway that got no answer from the server. Those from 520 on mean the same. */
const gaveUp = [408, 502, 504]

/** True when the server itself did not answer: no reply arrived, or one of a gateway between the app and the server. */
export const unanswered = (error: unknown) =>
  error instanceof RequestFailed && (error.status < 400 || gaveUp.includes(error.status) || error.status >= 520)

/**
 * True when the server has refused: it names a reason, or a fault of the request. One that broke down, with whatever
 * message, or did not answer, may still have done what it was asked for.
 */
export const isRefusal = (error: unknown): error is RequestFailed =>
  error instanceof RequestFailed && !unanswered(error) && (error.status < 500 || !!error.data?.type)

/** True when the server has refused what it was asked for itself, and not only because the sign-in had ended. */
export const isJudged = (error: unknown): error is RequestFailed =>
  isRefusal(error) && ![401, 403].includes(error.status)

/** The server's own words, if it has answered with any. */
export const serverWords = (error: unknown) =>
  error instanceof RequestFailed && !unanswered(error) ? error.data?.message : undefined

/** What to tell the user of a failed call: the server's own words if it gave any. */
export const failureText = (error: unknown, otherwise = 'This did not work. Please try again.') =>
  unanswered(error) ? noConnection : serverWords(error) || otherwise

/** What to say of something that may have been done: what the server said to it, if anything, and then `perhaps`. */
export const uncertain = (words: unknown, perhaps: string) =>
  `${words && typeof words === 'string' ? words.replace(/[^.!?>]$/, '$&.') : 'No answer arrived.'} ${perhaps}`

/**
 * What to tell the user of a failed call that changes something: the reason for which it was refused, else that it may
 * have been done all the same, which `perhaps` says.
 */
export const changeText = (error: unknown, perhaps: string, otherwise?: string) =>
  isRefusal(error) ? failureText(error, otherwise) : uncertain(serverWords(error), perhaps)

/**
 * What to tell the user of a call that the server refuses for a single reason: `refused`. A server that did not answer,
 * broke down, or asks for a new sign-in has not given that reason; if the call changes something, `perhaps` says that it
 * may have been done.
 */
export function refusalText(error: unknown, refused: string, perhaps?: string) {
  if (isJudged(error) && error.status < 500) return refused
  return perhaps ? changeText(error, perhaps) : failureText(error)
}
