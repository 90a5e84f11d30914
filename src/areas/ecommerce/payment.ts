/*
 * Lets the user choose how to pay for an order and goes on to the order screen only after checking
 * that way. Credits are checked against the balance in `basis`; the choice of a card first opens
 * the card form, and `pay` then has the card validated by the server. Both paths end in `toOrder`,
 * which hands over the chosen type.
 */
import { reactive } from 'vue'
import { ecommerceService } from '../../services/ecommerceservice'
import { alert } from '../../shell/dialogs'
import { noConnection, unanswered } from '../../shell/failures'
import { kept, paramsOf } from '../../shell/go'
import { once, whileOpen } from '../../shell/screen'
import { user } from '../../shell/session'
import { fieldErrors } from '../../ui/fielderrors'
import { payingCard } from '../../ui/payingcard'
import { orderBasis } from './orderbasis'
import { backToShop, goOn } from './shop'

const invalidCard = 'Please enter valid Card Details'

/** The choice between credits and a card for an order, with a check that the payment is possible. */
export function payment() {
  const basis = orderBasis(paramsOf('ecommpaymentpage').companyId)
  const { ID } = basis
  const me = user()!
  const here = whileOpen()
  // Kept under a name for this screen, so the chosen type and the open card form can be found
  // again on return.
  const view = reactive(kept('payment', () => ({ type: '', withCard: false })))
  const { errors, check } = fieldErrors(() => ({ type: view.type ? '' : 'Please select payment type' }))
  const cards = payingCard(async () => {
    const saved = (await ecommerceService.GetAllCardsEcommerce(me.id)).data ?? []
    // If the server leaves out `last4`, the last four characters of the id stand in: an id ending
    // in "9x7Q" is shown with "9x7Q".
    return saved.map(({ stripeCardId: id, last4 = id.slice(-4) }) => ({ id, last4 }))
  })

  const toOrder = () => goOn('placingorderpage', { Companyid: ID, paymenttype: view.type })

  return reactive({
    basis,
    view,
    errors,
    cards,
    promotioncouponpage: () => goOn('promotionpage', { CompanyId: ID }),
    async placedelivery() {
      if (!check()) return alert('Please select payment type')
      // A card is not ready to use yet, so this only shows the card form; `pay` goes on from
      // there.
      if (view.type === 'stripe') return void (view.withCard = true)
      // An undefined balance means not known yet, which must not be reported as too little money.
      if (basis.balance === undefined) return alert('Your wallet could not be asked yet. Please try again.')
      if (basis.missing) return alert("You don't have sufficient balance in your wallet")
      await toOrder()
    },
    /** Back to the choice */
    async cancel() {
      await alert('Your transaction cancelled')
      // The chosen type stays as it was; only the card form closes.
      view.withCard = false
    },
    pay: once(async () => {
      if (!cards.check()) return alert(invalidCard)
      try {
        // A new card is first turned into a token and the token's id is sent; a saved card is sent
        // by its own id. `cards.check()` has to pass before, since `chosen` is read without a
        // check.
        const reference = cards.isNew ? (await here(cards.fresh.token())).id : String(cards.chosen!.id)
        await here(ecommerceService.stripecardvalidationEcommerce(me.id, reference))
      } catch (reason) {
        // Chosen by the kind of card, but shown only if the server did answer; without an answer
        // the message is about the connection.
        const refused = cards.isNew ? invalidCard : 'Preferred Card valid expired,Please use new card'
        return alert(unanswered(reason) ? noConnection : refused)
      }
      await toOrder()
    }),
    backToShop,
  })
}
