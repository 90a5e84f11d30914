import { watch } from 'vue'
import { timeText } from '../rules/dates'
import { current, go } from '../shell/go'
import { tellOnce, type KeptPayment } from '../shell/sent'
import { stay, tellResult, type Ways } from './paymentresult'

/** Resolves once there is a screen: a push message that has started the app may still be opening it. */
const screenOnShow = () =>
  new Promise<void>((resolve) => {
    const look = () => current.name && resolve()
    watch(() => current.name, look, { immediate: true })
  })

/** The buttons below, where the transactions would not say what became of it */
function waysOf({ atTill, isOrder }: KeptPayment): Ways | undefined {
  if (isOrder) return { 'My Orders': () => go('orderslistpage'), Ok: stay }
  return atTill ? { Ok: stay } : undefined
}

/** Tells of payments whose answer nobody has seen, one after the other. */
export async function tellLost(payments: KeptPayment[]) {
  await screenOnShow()
  for (const lost of payments) {
    const { sent, when, noAnswer } = lost
    const message = `${noAnswer}<p>Sent on ${timeText(new Date(when))}</p>`
    const unanswered = waysOf(lost)
    await tellOnce(lost, () => tellResult({ is: 'unanswered', message }, () => true, { ...sent, done: {}, unanswered }))
  }
}
