import { main, post, put, unread } from './http'
import type { EndUser, Envelope } from './records'

export const otpservice = {
  /** The user's record with `otpNum`; the reply says whether a code is still required, and brings the token. */
  verifyOTP: (pendingUser: EndUser) => put<Envelope<EndUser>>(main`mobileappext/endUser/validateOtp`, pendingUser),
  wrongattempts: (otpReceiverEndUserMobileNum: string, otpReceiverEndUserEmailAddr: string) =>
    post<void>(
      main`mobileappext/illegalOTPAtempt`,
      { otpReceiverEndUserMobileNum, otpReceiverEndUserEmailAddr },
      unread,
    ),
}
