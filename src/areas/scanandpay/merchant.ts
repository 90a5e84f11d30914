import { ref } from 'vue'
import type { Id } from '../../rules/ids'
import { payeeName, type ScanPayMerchant } from '../../services/customer/payments'
import { customerservice } from '../../services/customerservice'
import type { PublicChannel } from '../../services/records'
import { alert } from '../../shell/dialogs'
import { go } from '../../shell/go'
import { goHome } from '../../shell/home'
import { busyWhile, latest } from '../../shell/screen'
import { serverText } from '../../shell/texts'

/** A company that can be paid, as the look-up has found it. It stays the same until the payment has ended. */
export interface Merchant {
  readonly id: Id
  /** Paid through the premium point of sale */
  readonly premium: boolean
  readonly name: string
  readonly picture?: string
  readonly channel: Readonly<PublicChannel>
}

const merchantOf = (id: Id, premium: boolean, reply: ScanPayMerchant): Merchant | undefined =>
  reply.publicChannel
    ? {
        id,
        premium,
        name: payeeName(reply),
        picture: reply.commCustImage?.filePath,
        channel: reply.publicChannel,
      }
    : undefined

export const noMerchant = 'No Results Found'

interface SearchSettings {
  /** Title of the payment form */
  title: string
  /** The form takes the place of the screen that looks the merchant up */
  replace: boolean
  /** Leads home where the merchant cannot be paid this way */
  leaves: boolean
}

/** Finds a merchant and opens the payment form for it. */
export function merchantSearch({ title, replace, leaves }: SearchSettings) {
  const here = latest()
  const busy = busyWhile()
  /** Asks once more after a failure */
  const again = ref<() => unknown>()
  /** Why the merchant cannot be paid, shown if this screen stays open */
  const closed = ref('')
  const disabled = serverText('scanandpaydisable', 'Scan and Pay is not available here at the moment.')

  async function openPayment(id: Id, premium: boolean) {
    again.value = undefined
    const asked = premium
      ? customerservice.commcustdetailsbyidforscanndpaypremium(id, 'prescanAndPay')
      : customerservice.commcustdetailsbyidforscanndpay(id)
    let merchant: Merchant | undefined
    try {
      merchant = merchantOf(id, premium, await here(busy.during(asked)))
    } catch {
      again.value = () => openPayment(id, premium)
      return
    }
    if (merchant) {
      await go('scanandpaypayment', { ID: id, name: title, TypeofPOS: premium ? 'premium' : '', merchant }, { replace })
      return
    }
    const words = await here(disabled)
    await here(alert(words, { title: noMerchant }))
    if (leaves) await goHome()
    else closed.value = words
  }
  return { busy, again, closed, openPayment }
}
