/*
 * Sets up the shared payment form for a donation. The channel's record decides the limits, and the
 * form's figures are passed to the donation service without further fields of its own.
 */
import type { PublicChannel } from '../../../services/records'
import { customerservice } from '../../../services/customerservice'
import { paramsOf } from '../../../shell/go'
import { from, payment, type Limits } from './payment'

/** The limits of a donation. A channel whose status is neither "yes" nor "no" takes none. */
function limits({ minDonateAmountStatus, minDonateAmount, minDonateValidationMsg }: PublicChannel): Limits | undefined {
  if (minDonateAmountStatus !== 'yes' && minDonateAmountStatus !== 'no') return undefined
  // With "no" the least amount is 0 whatever `minDonateAmount` holds. `words` is taken out so that
  // the message for the length joins those of `from` instead of replacing them.
  const { words, ...least } = from(minDonateAmountStatus === 'yes' ? minDonateAmount : 0, minDonateValidationMsg)
  return { ...least, longest: 10, words: { ...words, length: 'The entered amount is too large!' } }
}

export function donate() {
  const { name = '', commcustid = '', publicchannelid = '' } = paramsOf('Donate')
  return payment(
    { company: commcustid, channel: publicchannelid, name },
    {
      record: customerservice.commcustdetailsbyidforscanndpay,
      limits,
      describes: true,
      endsRefused: true,
      errors: () => ({}),
      // Fee and total go out as text with two decimals, 0.5 as "0.50", while the amount is passed
      // on as it comes.
      send: ({ amount, fee, total, text, userId, commCustId, publicChannelId, labelName }) =>
        customerservice.donate({
          userId,
          commCustId,
          amountDonated: amount,
          donateDescription: text,
          labelName,
          publicChannelId,
          kwFees: fee.toFixed(2),
          netAmountDonated: total.toFixed(2),
        }),
    },
  )
}
