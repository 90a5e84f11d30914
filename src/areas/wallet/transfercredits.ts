/*
 * Sends credits to another user in two steps: `validatinguser` looks up a mobile number, and
 * `TransferCredits` pays the receiver it found. The link between them is `receiver`, which is set
 * by a successful look-up and forgotten as soon as the number or the country changes. A watcher
 * sees to that, and also clears the amount and drops look-ups still under way. The payment
 * therefore takes its number from `receiver` and not from the form.
 */
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { sameId } from '../../rules/ids'
import { typedAmount } from '../../rules/money'
import { eventPage, flurryService } from '../../services/flurryservice'
import { transferCreditsService } from '../../services/transfercreditsservice'
import { walletservice } from '../../services/walletservice'
import { walletBalance } from '../../shell/balance'
import { context } from '../../shell/context'
import { openMessage } from '../../shell/dialogs'
import { failureText } from '../../shell/failures'
import { go, goBackTo, kept } from '../../shell/go'
import { busyWhile, latest, whileOpen } from '../../shell/screen'
import { user } from '../../shell/session'
import { payOnce, settle } from '../../shell/settle'
import { withholdFromSuspended } from '../../shell/suspension'
import { serverTexts } from '../../shell/texts'
import { fieldErrors } from '../../ui/fielderrors'
import { refusedWays, tellResult } from '../../ui/paymentresult'
import { restriction } from './entrance'
import { tell } from './tell'
import { userWords } from './userwords'

/** The receiver whom the server has found. The credits go there, even if the fields have changed since. */
interface Receiver {
  readonly mobileNum: string
  readonly countryCode: string
  /**
   * Empty until the second request of the look-up has answered, and it stays empty if that fails.
   */
  name: string
}

/** Credits go to another user, who is looked up by mobile number before anything can be sent. */
export function transfercredits() {
  // Read once at the start, so a user must be signed in before the screen opens.
  const me = user()!
  const here = whileOpen()
  const newest = latest()
  const suspended = context.Userstatus === 'inActive'
  const words = userWords()
  const restricted = restriction()
  const texts = serverTexts({
    creditransferwalletrestrictmessage: 'Your wallet is restricted and cannot transfer credits.',
  })
  // a user who buys credits in between finds the form filled in
  const form = reactive(
    kept('transfer', () => ({ countryCode: me.countryCode ?? '', userMobileNumber: '', userAmount: '' })),
  )

  // --- the receiver
  const receiver = shallowRef<Receiver>()
  const numberProblem = ref('')
  // Held in a ref because the indicator as a whole is replaced when the number changes; a slow
  // look-up of the old number then no longer keeps the screen busy.
  const looking = shallowRef(busyWhile())
  function forget() {
    receiver.value = undefined
    numberProblem.value = ''
  }
  // Runs during the change itself because of the sync flush. With a later flush, a tap straight
  // after the change could still find the old receiver.
  watch(
    () => [form.countryCode, form.userMobileNumber],
    () => {
      // Also happens after a successful payment, because emptying the number there counts as a
      // change.
      forget()
      // an amount that was typed for one person must not go to another
      form.userAmount = ''
      // drops a look-up of the old number that is still under way, and waits for it no more
      void newest(Promise.resolve())
      // The old look-up goes on counting in the old indicator, which nobody watches any more.
      looking.value = busyWhile()
    },
    { flush: 'sync' },
  )

  const wanted = fieldErrors(() => ({
    countryCode: form.countryCode ? '' : 'Please choose a country',
    userMobileNumber: form.userMobileNumber.trim() ? '' : 'Please enter a mobile number',
  }))

  // Checks the fields, then the user's own wallet, then the number. The receiver is accepted after
  // the number is confirmed, and the name follows by a separate request.
  async function validatinguser() {
    if (!wanted.check()) return
    const free = await looking.value.during(restricted.isFree())
    // Undefined means that the state of the wallet is unknown, and false that it is restricted.
    // This has to be tested first, as undefined would pass for a restriction below.
    if (free === undefined) return tell('Your wallet could not be loaded. Please try again.')
    if (!free) {
      const merchants = 'Available Merchants'
      const message = { html: texts.creditransferwalletrestrictmessage, buttons: ['OK', merchants] }
      if ((await openMessage(message)) === merchants) await go('restrictedompanieslist')
      return
    }
    // Copied once, so that the request and the accepted receiver hold the same number and country.
    const { countryCode, userMobileNumber: mobileNum } = form
    forget()
    const asked = transferCreditsService.validatingenduser(mobileNum, countryCode)
    try {
      const reply = await newest(looking.value.during(asked))
      // Compares the number in the reply, not the typed one, and does so before the reply's
      // verdict on the number is read.
      if (sameId(reply.mobileNum, me.mobileNum)) {
        await tell(
          'You are transferring credits to your own number. Please check the number and re-enter for transferring credits',
        )
        await go('transfercredits')
      } else if (!reply.validMobileNum) numberProblem.value = reply.errorMsg || 'This number is not known.'
      else {
        const accepted: Receiver = { mobileNum, countryCode, name: '' }
        // Set before the name is asked for: if that request fails, the `catch` finds a receiver
        // and reports no problem, and the credits can still be sent.
        receiver.value = accepted
        // If the number changes during this request, `newest` drops the answer, so the forgotten
        // receiver does not come back with a name.
        const { endUserName = '' } = await newest(looking.value.during(walletservice.getregisterdata(reply.endUserId!)))
        // A new object, because a shallow ref notices a replaced value but not a changed `name`
        // inside it.
        receiver.value = { ...accepted, name: endUserName }
      }
    } catch (error) {
      // if only the name could not be loaded, the number is shown instead
      if (!receiver.value) numberProblem.value = failureText(error)
    }
  }

  // --- the transfer
  const amount = computed(() => typedAmount(form.userAmount))
  // No amount and an amount of 0 are both falsy, and get the same message.
  const { errors, check } = fieldErrors(() => ({ amount: amount.value.value ? '' : 'Please enter an amount' }))
  const TransferCredits = payOnce(async () => {
    const { value } = amount.value
    // The receiver is tested first, so without one nothing is said about the amount.
    if (!receiver.value || !check() || !value) return
    // Taken out before the request, because emptying the form after success makes the watcher
    // forget the receiver.
    const { mobileNum, countryCode, name } = receiver.value
    // Reads "to Anna" if the name is known, and otherwise "to" with the number.
    const sent = { amount: value, whom: `to ${name || mobileNum}` }
    await settle(
      () => transferCreditsService.transferCreditsProcess({ id: me.id, countryCode, mobileNum, amount: value }),
      (outcome, stayed) => {
        // emptied, so that a second tap cannot send the same payment again
        if (outcome.is === 'done') Object.assign(form, { userMobileNumber: '', userAmount: '' })
        return tellResult(outcome, stayed, {
          ...sent,
          headings: { done: 'Credits sent', refused: 'Credits not sent' },
          done: {
            'My Wallet': () => goBackTo('mainwallet'),
            History: () => go('alltypetransactions'),
            'Send more': () => go('transfercredits'),
          },
          refused: (type) => refusedWays(type),
        })
      },
      { sent, isDone: (reply) => reply?.success },
    )
  })

  flurryService.logEvent('My Credits Transfer', eventPage())
  if (suspended) void withholdFromSuspended(here)

  return reactive({
    suspended,
    words,
    form,
    missing: wanted.errors,
    errors,
    looking,
    numberProblem,
    receiver,
    validatinguser,
    amount,
    TransferCredits,
    Wallet: walletBalance(),
  })
}
