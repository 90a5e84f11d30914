import { computed, reactive, ref } from 'vue'
import type { Id } from '../../rules/ids'
import { ecommerceService } from '../../services/ecommerceservice'
import { alert } from '../../shell/dialogs'
import { noConnection, unanswered } from '../../shell/failures'
import { kept, paramsOf } from '../../shell/go'
import { loaded, once, whileOpen } from '../../shell/screen'
import { user } from '../../shell/session'
import { newCard } from '../../ui/newcard'
import { orderBasis } from './orderbasis'
import { backToShop, goOn } from './shop'

const invalidCard = 'Please enter valid Card Details'

/** Whether an order is paid with credits or by card, which must be good for that. */
export function payment() {
  const basis = orderBasis(paramsOf('ecommpaymentpage').companyId)
  const { ID } = basis
  const me = user()!
  const here = whileOpen()
  const view = reactive(kept('payment', () => ({ type: '', withCard: false })))
  const card = newCard()
  const withNew = ref(false)
  const chosen = ref<Id>()
  const cards = loaded(async () => (await ecommerceService.GetAllCardsEcommerce(me.id)).data)

  const toOrder = () => goOn('placingorderpage', { Companyid: ID, paymenttype: view.type })
  const isNew = computed(() => withNew.value || !cards.data.value?.length)

  return reactive({
    basis,
    view,
    cards,
    card,
    chosen,
    withNew,
    isNew,
    promotioncouponpage: () => goOn('promotionpage', { CompanyId: ID }),
    async placedelivery() {
      if (!view.type) return alert('Please select payment type')
      if (view.type === 'stripe') return void (view.withCard = true)
      if (basis.balance === undefined) return alert('Your wallet could not be asked yet. Please try again.')
      if (basis.missing) return alert("You don't have sufficient balance in your wallet")
      await toOrder()
    },
    /** Back to the choice */
    async cancel() {
      await alert('Your transaction cancelled')
      view.withCard = false
    },
    pay: once(async () => {
      if (isNew.value ? !card.check() : !chosen.value) return alert(invalidCard)
      try {
        const reference = isNew.value ? (await here(card.token())).id : String(chosen.value)
        await here(ecommerceService.stripecardvalidationEcommerce(me.id, reference))
      } catch (reason) {
        const refused = isNew.value ? invalidCard : 'Preferred Card valid expired,Please use new card'
        return alert(unanswered(reason) ? noConnection : refused)
      }
      await toOrder()
    }),
    backToShop,
  })
}
