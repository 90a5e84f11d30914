import { computed, reactive, ref } from 'vue'
import { rounded } from '../../rules/money'
import { fillText } from '../../rules/texts'
import { transferCreditsService } from '../../services/transfercreditsservice'
import { alert } from '../../shell/dialogs'
import { goBackTo } from '../../shell/go'
import { once } from '../../shell/screen'
import { user } from '../../shell/session'
import { settle } from '../../shell/settle'
import { serverTexts } from '../../shell/texts'

/**
 * Turns a code into credits, after which the wallet opens. A refusal is told in the server's answer, or in its text of
 * the name `refusal`; without one of those the field is emptied for another code.
 */
export function promotionalCode(refusal?: string) {
  const success = 'endUserPromoCouponSuccessMsg'
  const texts = serverTexts<string>({
    [success]: '$AMOUNT credits were added to your wallet.',
    ...(refusal && { [refusal]: '' }),
  })
  const couponcode = ref('')
  const redeemcoupon = once(async () => {
    const code = couponcode.value
    if (!code) return
    await settle(
      () => transferCreditsService.promotioncouponcode({ code, endUserId: user()!.id }),
      async (outcome, stayed) => {
        if (outcome.is === 'done') {
          const value = rounded(Number(outcome.reply.data[0]!.value)).toFixed(2)
          await alert(fillText(texts[success]!, { $AMOUNT: value }), { title: 'Success', button: 'OK' })
          if (stayed()) goBackTo('mainwallet')
          return
        }
        const words = outcome.message || 'This code was not accepted.'
        await alert((refusal && outcome.is === 'refused' && texts[refusal]) || words)
        if (!refusal && outcome.is === 'refused') couponcode.value = ''
      },
      {
        isDone: (reply) => (reply?.data?.length ? true : undefined),
        noAnswer: 'No answer arrived. Your code may have been used all the same: please look at your wallet.',
      },
    )
  })
  return reactive({
    couponcode: computed({ get: () => couponcode.value, set: (text) => (couponcode.value = text.toUpperCase()) }),
    redeemcoupon,
  })
}
export type PromotionalCode = ReturnType<typeof promotionalCode>
