import { computed, reactive, ref, watch } from 'vue'
import { feeOf } from '../../rules/charges'
import type { Id } from '../../rules/ids'
import { figure, readAmount, readCharge, rounded, typedAmount } from '../../rules/money'
import { fillText } from '../../rules/texts'
import { eventPage, flurryService } from '../../services/flurryservice'
import { paymentservice } from '../../services/paymentservice'
import { walletservice } from '../../services/walletservice'
import { askForDocuments } from '../../shell/askfordocuments'
import { context } from '../../shell/context'
import { alert, confirm, openMessage } from '../../shell/dialogs'
import { changeText, isRefusal } from '../../shell/failures'
import { go } from '../../shell/go'
import { loaded, once, whileOpen } from '../../shell/screen'
import { user } from '../../shell/session'
import { payOnce, sayWaiting, settle, underWay } from '../../shell/settle'
import { withholdFromSuspended } from '../../shell/suspension'
import { serverTexts } from '../../shell/texts'
import { fieldErrors } from '../../ui/fielderrors'
import { payingCard, type SavedCard } from '../../ui/payingcard'
import { stay, tellResult } from '../../ui/paymentresult'
import { promotionalCode } from './promotionalcode'
import { userWords } from './userwords'

/** The largest and the smallest purchase, the fee, and what may be bought in all without approved documents. */
async function loadLimits() {
  const [reply] = await paymentservice.GetLimitInfo()
  return {
    most: figure(reply!.stripeTransactionLimit),
    least: readCharge(reply!.stripeTransactionMinimumLimit),
    fee: [readCharge(reply!.transactionCommission), readCharge(reply!.fixedCommissionAmount)] as const,
    cap: readCharge(reply!.dayLimit) > 0 ? readAmount(reply!.stripeMaxTransactionLimit) : undefined,
  }
}

/** Credits are bought with a card that was saved before, or with a new one, which is saved and then charged. */
export function buycredits() {
  const me = user()!
  const here = whileOpen()
  const suspended = context.Userstatus === 'inActive'
  const words = userWords()
  const bought = loaded(async () => figure(await paymentservice.gettotaltripeamouts(me.id, 'all')))
  const limits = loaded(loadLimits)
  const texts = serverTexts({
    StripeInfoMessage: '',
    stripeminamtvalalert: 'Please buy credits for at least $AMTLMT.',
    stripemaxamtvalalert: 'You can buy credits for up to $AMTLMT.',
    formfiledsinvalidalert: 'Please complete the marked fields.',
    stripekycstatus: 'Buying that many credits needs approved identity documents.',
    walletdeletealertmessage: 'Do you want to delete the card that ends in $END?',
  })
  const withLimit = (text: string, limit?: number) =>
    limit === undefined ? '' : fillText(text, { $AMTLMT: limit.toFixed(2) })
  const least = computed(() => withLimit(texts.stripeminamtvalalert, limits.data.value?.least || undefined))
  const most = computed(() => withLimit(texts.stripemaxamtvalalert, limits.data.value?.most))

  // --- the amount, and what is left of it
  const amount = ref('')
  const typed = computed(() => typedAmount(amount.value))
  const fee = computed(() => {
    const { value } = typed.value
    return value && limits.data.value ? rounded(feeOf(value, ...limits.data.value.fee)) : undefined
  })

  const { errors, check } = fieldErrors(() => ({ amount: typed.value.value ? '' : 'Please enter an amount' }))
  const left = computed(() => (fee.value === undefined ? undefined : rounded(typed.value.value! - fee.value)))
  /** What the form shows of the limits */
  const terms = () => JSON.stringify({ ...limits.data.value, cap: undefined })

  // --- the card
  const cards = payingCard(async () => {
    const saved = suspended ? [] : ((await paymentservice.GetAllCards(me.id)) ?? [])
    return saved.map(({ id, last4 = '••••', cardHolderName: holder }) => ({ id, last4, holder }))
  })
  const { fresh } = cards
  /** The new card once it is saved, until its fields change: another try does not save it again. */
  let savedAs: Id | undefined
  watch(fresh.card, () => (savedAs = undefined), { flush: 'sync' })
  async function saveNew() {
    const { name, cvc } = fresh.card
    const token = await here(fresh.token())
    return (await here(paymentservice.newcardadding(token.id, name, cvc))).id
  }

  const deletecard = once(async ({ id, last4 }: SavedCard) => {
    if (!(await here(confirm(fillText(texts.walletdeletealertmessage, { $END: last4 }))))) return
    try {
      await here(walletservice.Deletewalletcardservice(id, me.id))
    } catch (error) {
      void cards.load()
      return alert(changeText(error, 'The card may have been deleted all the same.'))
    }
    await go('paymentform')
  })

  // --- buying
  let cancelled = false
  const pay = payOnce(async () => {
    cancelled = false
    const { value } = typed.value
    // both are checked, so that each marks its missing fields
    const isWhole = [check(), cards.check()].every(Boolean)
    if (!isWhole || !value) {
      // while the saved cards load, no field of a card is on show that could be marked
      const waits = value && cards.loading.on
      return alert(waits ? 'Your saved cards are still loading. Please try again.' : texts.formfiledsinvalidalert)
    }
    // the list of saved cards may change before the charge
    let source = cards.isNew ? undefined : cards.chosen

    // the limits may have changed since they were loaded, and the server goes by those of now
    const seen = terms()
    await here(Promise.all([limits.load(), bought.ready(), words.ready()]))
    if (cancelled) return
    const allowed = limits.data.value
    if (limits.failed.value || !allowed)
      return alert('The limits for buying credits could not be loaded. Please try again.')
    if (terms() !== seen) return alert('The card fee or the limits have changed. Please look at them, then buy.')
    if (value > allowed.most) return alert(most.value)
    if (value < allowed.least) return alert(least.value)
    if (!(left.value! > 0)) return alert('The card fee would take all of this amount.')
    const all = rounded((bought.data.value ?? NaN) + value)
    if (allowed.cap !== undefined && !words.approved && !(allowed.cap >= all)) {
      const isCertain = words.known && allowed.cap < all
      return isCertain
        ? askForDocuments(texts.stripekycstatus)
        : alert('How much you may still buy could not be loaded. Please try again.')
    }

    if (!source) {
      try {
        savedAs ??= await saveNew()
      } catch (error) {
        if (!isRefusal(error)) void cards.load()
        return alert(changeText(error, 'Your card may have been saved all the same.'))
      }
      source = { id: savedAs, last4: '', holder: fresh.card.name }
    }
    if (cancelled) return
    const credits = left.value
    const sent = { amount: value, unit: 'USD' }
    await settle(
      () => paymentservice.stripePayment(source!.id, value, source!.holder ?? ''),
      async (outcome, stayed) => {
        const done = outcome.is === 'done'
        // another phone may have deleted the card
        if (outcome.is === 'refused' && !cards.isNew) {
          cards.choose(source!.id)
          void cards.load()
        }
        // a user who has left the form stays on the new screen
        if (done && stayed() && (await go('thankyou', { bought: { credits } }, { replace: true }))) return
        await tellResult(outcome, stayed, {
          ...(done ? { amount: credits } : sent),
          headings: { done: 'Thank you!' },
          words: done ? 'Your credits are in your wallet.' : undefined,
          done: { Ok: stay },
        })
      },
      { sent, isDone: () => true },
    )
  })

  /** Cancels the purchase, unless the payment is already under way. */
  async function cancel() {
    if (underWay.value) return sayWaiting()
    cancelled = true
    const again = 'Start again'
    const answer = await openMessage({ html: 'Your transaction is cancelled', buttons: ['OK', again] })
    if (answer === again) await go('paymentform')
  }

  flurryService.logEvent('Payment Page', eventPage())
  if (suspended) void withholdFromSuspended(here)

  return reactive({
    suspended,
    texts,
    least,
    most,
    limits,
    amount,
    typed,
    errors,
    fee,
    left,
    cards,
    deletecard,
    pay,
    cancel,
    code: promotionalCode('endUserPromoCouponFailureMsg'),
  })
}
