import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { typedAmount } from '../../rules/money'
import { transferCreditsService, type MoneyResult } from '../../services/transfercreditsservice'
import { walletBalance } from '../../shell/balance'
import { context } from '../../shell/context'
import { alert } from '../../shell/dialogs'
import { once, whileOpen } from '../../shell/screen'
import { refreshUser, user } from '../../shell/session'
import { sayWaiting, settle, underWay } from '../../shell/settle'
import { log } from '../../shell/log'
import { withholdFromSuspended } from '../../shell/suspension'
import { serverTexts } from '../../shell/texts'

/** Refusals after which another amount may do, and those after which none will. */
const tryAnother: MoneyResult['type'][] = ['transactionLimit', 'endUserCredits']
const final: MoneyResult['type'][] = ['KYC', 'RestrictedWallet']

/** Credits are redeemed at the server's word, which says how many and why not. */
export function redeemcredits() {
  const here = whileOpen()
  const suspended = context.Userstatus === 'inActive'
  const texts = serverTexts({ redemptionretrictmessage: 'Your wallet is restricted and cannot redeem credits.' })
  const userAmount = ref('')
  const amount = computed(() => typedAmount(userAmount.value))
  const ButtonDisabled = ref(true)
  watch(userAmount, (text) => (ButtonDisabled.value = !text), { flush: 'sync' })
  /** The answer of the server, and whether the field is closed after it */
  const result = shallowRef<{ done: boolean; message: string; restricted?: boolean }>()
  const Afterfill = ref(false)

  const redeemCredits = once(async () => {
    const { value } = amount.value
    if (!value) return
    if (underWay.value) return sayWaiting()
    ButtonDisabled.value = true
    await settle(
      () => transferCreditsService.redeemCreditsProcess({ enduserId: user()!.id, amount: value }),
      async (outcome, stayed) => {
        const reply: MoneyResult = outcome.is === 'done' ? outcome.reply : {}
        const done = Number(reply.status) === 200
        const message =
          (outcome.is === 'done' ? reply.message : outcome.message) ||
          (done ? 'Your credits were redeemed.' : 'This did not work. Please try again.')
        if (!stayed()) return alert(message)
        result.value = { done, message, restricted: reply.type === 'RestrictedWallet' }
        // after a failure, and where less may do, the amount has to be changed first
        if (outcome.is !== 'done' || tryAnother.includes(reply.type)) return
        Afterfill.value = true
        ButtonDisabled.value = done || final.includes(reply.type)
      },
      // a refusal is an answer like any other
      { isDone: (reply) => (reply?.status || reply?.type || reply?.message ? true : undefined) },
    )
  })

  if (suspended) void withholdFromSuspended(here)
  refreshUser().catch(() => log.error('the user record could not be refreshed'))

  return reactive({
    suspended,
    texts,
    Wallet: walletBalance(),
    userAmount,
    amount,
    ButtonDisabled,
    Afterfill,
    result,
    focusingdata: () => (result.value = undefined),
    redeemCredits,
  })
}
