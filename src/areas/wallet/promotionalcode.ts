/*
 * Redeems a typed code for credits: the field is checked, the trimmed code goes to the server with
 * the user's id, and the outcome decides which words and buttons are shown. `settle` runs the
 * request and hands the outcome to a callback, which reads the amount from the reply. What the
 * screen binds to is one reactive object, whose setter turns the typed text into capitals.
 */
import { computed, reactive, ref } from 'vue'
import { readAmount, rounded } from '../../rules/money'
import { fillText } from '../../rules/texts'
import { transferCreditsService } from '../../services/transfercreditsservice'
import { goBackTo } from '../../shell/go'
import { user } from '../../shell/session'
import { payOnce, settle } from '../../shell/settle'
import { serverTexts } from '../../shell/texts'
import { fieldErrors } from '../../ui/fielderrors'
import { stay, tellResult } from '../../ui/paymentresult'

/** Said if the answer does not tell how many credits the code gave */
const added = 'Your credits are in your wallet.'

/**
 * Turns a code into credits, after which the wallet opens. `refusal` names the server's text for refused codes; without
 * it, the server's answer is shown and the field emptied for another code.
 */
export function promotionalCode(refusal?: string) {
  const success = 'endUserPromoCouponSuccessMsg'
  const texts = serverTexts<string>({
    [success]: '$AMOUNT credits were added to your wallet.',
    ...(refusal && { [refusal]: '' }),
  })
  const couponcode = ref('')
  const { errors, check } = fieldErrors(() => ({ code: couponcode.value.trim() ? '' : 'Please enter a code' }))
  const redeemcoupon = payOnce(async () => {
    if (!check()) return
    const code = couponcode.value.trim()
    await settle(
      () => transferCreditsService.promotioncouponcode({ code, endUserId: user()!.id }),
      (outcome, stayed) => {
        // Other failures leave the code standing, because it may have been used and the user may
        // want to compare it.
        if (!refusal && outcome.is === 'refused') couponcode.value = ''
        const toWallet = { 'My Wallet': () => goBackTo('mainwallet') }
        const shown = { headings: { done: 'Success', refused: 'Code not accepted' }, done: toWallet }
        if (outcome.is === 'done') {
          // The first entry exists here, because `isDone` below accepts a reply only if its `data`
          // is not empty.
          const value = readAmount(outcome.reply.data[0]!.value)
          // An unreadable value becomes undefined, so the general sentence is said in place of
          // "NaN credits". A value of 12.5 is filled in as "12.50".
          const amount = Number.isNaN(value) ? undefined : rounded(value)
          const words = amount === undefined ? added : fillText(texts[success]!, { $AMOUNT: amount.toFixed(2) })
          return tellResult(outcome, stayed, { ...shown, amount, words })
        }
        const words = (refusal && outcome.is === 'refused' && texts[refusal]) || undefined
        return tellResult(outcome, stayed, { ...shown, words, unanswered: { ...toWallet, Ok: stay } })
      },
      {
        sent: {},
        // Without data the result is undefined and not false: such a reply proves neither success
        // nor refusal.
        isDone: (reply) => (reply?.data?.length ? true : undefined),
        perhaps: 'Your code may have been used all the same: please look at your wallet.',
      },
    )
  })
  return reactive({
    couponcode: computed({ get: () => couponcode.value, set: (text) => (couponcode.value = text.toUpperCase()) }),
    errors,
    redeemcoupon,
  })
}
export type PromotionalCode = ReturnType<typeof promotionalCode>
