/*
 * Registers the signed-in user for an event after they have typed its ticket price themselves. The
 * typed amount is compared with the price from the page's parameters, then the payment is settled
 * and the server's message is kept in the form. That message also marks the registration as
 * finished, so `submit` does nothing afterwards.
 */
import { computed, reactive } from 'vue'
import { readAmount, typedAmount } from '../../../rules/money'
import { customerservice } from '../../../services/customerservice'
import { alert } from '../../../shell/dialogs'
import { paramsOf, setTitle } from '../../../shell/go'
import { user } from '../../../shell/session'
import { payOnce, settle } from '../../../shell/settle'
import { fieldErrors } from '../../../ui/fielderrors'
import { refusedWays, stay, tellResult } from '../../../ui/paymentresult'

/** Registers the user for one event, at the price of its ticket. */
export function eventform() {
  const { commCustId = '', eventId = '', eventName = '', ticketCost = '' } = paramsOf('eventregistrationform')
  // The page needs a signed-in user: the next lines read fields of `me` without a check.
  const me = user()!
  setTitle(eventName)
  const form = reactive({ countryCode: me.countryCode, amount: '', message: undefined as string | undefined })
  /** True once the user was registered, even if the server's reply has no text: each visit registers only once. */
  const registered = computed(() => form.message !== undefined)
  const amount = computed(() => typedAmount(form.amount).value)

  const { errors, check } = fieldErrors(() => ({ amount: amount.value === undefined ? 'Please enter an amount' : '' }))
  const submit = payOnce(async () => {
    const { value } = amount
    if (registered.value || !check() || value === undefined) return
    const price = readAmount(ticketCost)
    // NaN differs from every number, so without this line an unreadable price would be blamed on
    // the typed amount.
    if (Number.isNaN(price)) return alert('The price of the ticket could not be loaded.')
    // Only the exact price passes: for a ticket of 25, both 20 and 30 are turned away.
    if (value !== price) return alert('Please enter valid amount')
    // An empty event name stays an empty string here, instead of leaving a bare "for ".
    const sent = { amount: value, whom: eventName && `for ${eventName}` }
    await settle(
      () =>
        customerservice.getFormdata({
          name: me.endUserName,
          commCustId,
          amount: value,
          endUserId: me.id,
          eventId,
          eventName,
          status: 'notverified',
        }),
      (result, stayed) => {
        if (result.is === 'done') form.message = result.reply.message
        return tellResult(result, stayed, {
          ...sent,
          done: { Ok: stay },
          refused: (type) => refusedWays(type),
        })
      },
      {
        sent,
        // Gives three answers: false if `success` is false, true if there is a text and `success`
        // is anything else, and undefined if the text is lacking, which leaves the outcome open.
        isDone: ({ success, message }) => success !== false && (typeof message === 'string' ? true : undefined),
      },
    )
  })

  return reactive({ form, errors, me, amount, registered, submit })
}
