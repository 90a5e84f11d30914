import { computed, reactive, ref, watch } from 'vue'
import { typedAmount } from '../../rules/money'
import { transferCreditsService, type MoneyResult } from '../../services/transfercreditsservice'
import { walletBalance } from '../../shell/balance'
import { context } from '../../shell/context'
import { goBackTo } from '../../shell/go'
import { whileOpen } from '../../shell/screen'
import { refreshUser, user } from '../../shell/session'
import { payOnce, settle } from '../../shell/settle'
import { log } from '../../shell/log'
import { withholdFromSuspended } from '../../shell/suspension'
import { serverTexts } from '../../shell/texts'
import { fieldErrors } from '../../ui/fielderrors'
import { creditWays, stay, tellResult } from '../../ui/paymentresult'

/** Refusals after which another amount may do, and those after which none will */
const tryAnother: MoneyResult['type'][] = ['transactionLimit', 'endUserCredits']
const final: MoneyResult['type'][] = ['KYC', 'RestrictedWallet']

/** Redeems credits; the server decides whether the amount can be redeemed. */
export function redeemcredits() {
  const here = whileOpen()
  const suspended = context.Userstatus === 'inActive'
  const texts = serverTexts({ redemptionretrictmessage: 'Your wallet is restricted and cannot redeem credits.' })
  const userAmount = ref('')
  const amount = computed(() => typedAmount(userAmount.value))
  /** True after an amount was not redeemed, until it is changed */
  const unchanged = ref(false)
  watch(userAmount, () => (unchanged.value = false), { flush: 'sync' })
  const { errors, check } = fieldErrors(() => {
    if (!amount.value.value) return { amount: 'Please enter an amount' }
    return { amount: unchanged.value ? 'Please enter another amount' : '' }
  })
  /** True once the server's answer leaves nothing more to try */
  const locked = ref(false)

  const redeemCredits = payOnce(async () => {
    const { value } = amount.value
    if (!check() || !value) return
    await settle(
      () => transferCreditsService.redeemCreditsProcess({ enduserId: user()!.id, amount: value }),
      (answer, stayed) => {
        const { status, type, message = '' }: MoneyResult = answer.is === 'done' ? answer.reply : {}
        const done = Number(status) === 200
        locked.value = done || final.includes(type)
        // where another amount may succeed, or this one may have been redeemed, it has to be changed first; any other
        // refusal, as after a sign-in that has ended, says nothing of the amount
        unchanged.value = answer.is === 'done' ? tryAnother.includes(type) : answer.is !== 'refused'
        const restricted = type === 'RestrictedWallet'
        return tellResult(answer.is === 'done' && !done ? { is: 'refused', type, message } : answer, stayed, {
          amount: done ? undefined : value,
          headings: { done: 'Credits redeemed', refused: 'Credits not redeemed' },
          words: restricted ? `${message}<p>${texts.redemptionretrictmessage}</p>` : undefined,
          done: { 'My Wallet': () => goBackTo('mainwallet') },
          refused: () => ({ ...(restricted && creditWays(type)), Ok: stay }),
        })
      },
      // refusals count as done here, because the reply says why, and is read above
      {
        sent: { amount: value },
        isDone: (reply) => (reply?.status || reply?.type ? true : undefined),
      },
    )
  })

  if (suspended) void withholdFromSuspended(here)
  refreshUser().catch(() => log.error('the user record could not be refreshed'))

  return reactive({
    suspended,
    Wallet: walletBalance(),
    userAmount,
    amount,
    errors,
    locked,
    redeemCredits,
  })
}
