/*
 * Lets people buy credits with a stored card, send them to each other, redeem them and claim
 * promotional codes. A route that moves credits finds the person through personOf, checks its
 * limits, and only then passes the moves and one record to book. Requests for a foreign account
 * are refused with a status, while transfers and redemptions report wallet problems as a
 * MoneyResult in an ordinary reply. The cards in town.cards also carry what was bought with them,
 * which the buying limit is measured by.
 */
import { feeOf } from '../../src/rules/charges.ts'
import { money, rounded } from '../../src/rules/money.ts'
import type { MoneyResult } from '../../src/services/transfercreditsservice.ts'
import { personOf, refuse, type Server } from '../access.ts'
import { cardLimits, promotions, redemptionLimit } from '../town/cards.ts'
import { book } from '../town/ledger.ts'
import type { Person } from '../town/people.ts'
import { inSeconds, newId } from '../town/town.ts'

const notYours = 'Not your account.'
/**
 * Holds neither success nor status: the transfer route puts success: false beside it, and the
 * redemption route sends it as it is.
 */
const tooFew = ({ balance }: Person): MoneyResult => ({
  type: 'endUserCredits',
  message: `Your wallet holds only KVT ${money(balance)}.`,
})

/** Credits that are bought by card, sent, redeemed, or gained with a code. */
export function creditRoutes({ town, main }: Server) {
  // cards
  const cardsOf = (endUserId: string) => town.cards.filter((card) => card.endUserId === endUserId)
  // Adds up removed cards too, so that deleting a card gives back none of the buying limit. Cards
  // with 40 and 25.5 bought give 65.5, and a person without cards gets 0.
  const boughtBy = (endUserId: string) => rounded(cardsOf(endUserId).reduce((sum, { bought }) => sum + bought, 0))

  main.get('/mobileApp/endUser/stripeLimit', (c) => c.json([cardLimits]))
  main.get('/mobileappext/stripeTransWRTRestriction/endUserId/:endUserId/cardId/:cardId', (c) => {
    const person = personOf(town, c)
    return person ? c.json(boughtBy(person.user.id)) : refuse(c, notYours, 403)
  })
  main.get('/mobileappext/userStripeCard/endUserId/:endUserId', (c) => {
    const person = personOf(town, c)
    // Stays undefined for a person who was not found, which leads to the 403. An empty list is
    // truthy, so somebody without cards gets [] instead of a refusal.
    const shown = person && cardsOf(person.user.id).filter(({ deleted }) => !deleted)
    return shown
      ? c.json(shown.map(({ id, cardHolderName, last4 }) => ({ id, cardHolderName, last4 })))
      : refuse(c, notYours, 403)
  })
  main.post('/mobileappext/addStripeCard', async (c) => {
    const { endUserId, stripTokenId, cardHolderName } = await c.req.json<Record<string, string>>()
    if (!personOf(town, c, endUserId)) return refuse(c, notYours, 403)
    if (!stripTokenId?.startsWith('tok_') || !cardHolderName) return refuse(c, 'This card is not valid.')
    // The last four characters of the token serve as the digits shown for the card: tok_x4242
    // gives 4242.
    const card = { id: newId('C'), endUserId: endUserId!, cardHolderName, last4: stripTokenId.slice(-4), bought: 0 }
    town.cards.push(card)
    return c.json({ id: card.id })
  })
  main.delete('/mobileappext/stripeCard/:cardId', (c) => {
    const card = town.cards.find(({ id }) => id === c.req.param('cardId'))
    if (!card || !personOf(town, c, card.endUserId)) return refuse(c, 'Not your card.', 403)
    // The card is only marked. The list and the payment route skip it from now on, but boughtBy
    // still needs its sum.
    card.deleted = true
    return c.body(null, 204)
  })
  main.post('/mobileappext/stripePayment', async (c) => {
    const { endUserId, stripeCardId, amount } = await c.req.json<Record<string, string> & { amount: number }>()
    const person = personOf(town, c, endUserId)
    const card = cardsOf(endUserId!).find(({ id, deleted }) => id === stripeCardId && !deleted)
    if (!person || !card) return refuse(c, 'Not your card.', 403)
    if (card.expired) return refuse(c, 'This card has expired.')
    const { transactionCommission, fixedCommissionAmount } = cardLimits
    const { stripeTransactionLimit, stripeTransactionMinimumLimit, stripeMaxTransactionLimit } = cardLimits
    // Written as a negated range so that a missing amount or NaN, for which both comparisons are
    // false, is refused as well. Both limits themselves are allowed.
    if (!(amount >= stripeTransactionMinimumLimit && amount <= stripeTransactionLimit))
      return refuse(c, 'This amount cannot be bought.')
    // The limit is about all cards together and includes this purchase. If it were 500, a person
    // with 480 bought could not add 30 without approved documents; with them the limit is not
    // applied.
    const all = rounded(boughtBy(person.user.id) + amount)
    if (person.user.kycStatus !== 'approved' && all > stripeMaxTransactionLimit)
      return refuse(c, 'Without approved documents you cannot buy that much.', 403)
    card.bought = rounded(card.bought + amount)
    // The fee comes out of the amount, not on top of it. With a fee of 3.2 on 100, the wallet
    // gains 96.8 while the card's bought sum has grown by the full 100.
    const credits = rounded(amount - rounded(feeOf(amount, transactionCommission, fixedCommissionAmount)))
    const { endUserName } = person.user
    book(town, [[person, credits]], {
      type: 'Kelvora',
      endUserId: person.user.id,
      endUserName,
      amount,
      currency: 'usd',
      stripeCardId: card.id,
      transactionDtTime: inSeconds(),
    })
    return c.body(null, 204)
  })

  // to another person
  const byNumber = (mobileNum: string, countryCode: string) =>
    town.people.find(
      ({ user }) =>
        user.countryCode === countryCode &&
        [user.mobileNum, user.phnNumWithOutCode].includes(mobileNum.replace(/\D/g, '')),
    )
  main.get('/mobileappext/endUser/validate/:mobileNum/countryCode/:countryCode', (c) => {
    const { mobileNum, countryCode } = c.req.param()
    // byNumber compares digits only, with or without the country code in front, so 555-0100 is
    // looked up as 5550100. The country code itself has to match exactly.
    const receiver = byNumber(mobileNum, countryCode)
    return c.json(
      receiver
        ? { mobileNum: receiver.user.mobileNum, validMobileNum: true, endUserId: receiver.user.id }
        : { mobileNum, validMobileNum: false, errorMsg: 'Nobody with this number uses Kelvora.' },
    )
  })
  main.post('/mobileappext/endUser/:mobileNum/countryCode/:countryCode/endUserTransanctions/:amount', async (c) => {
    const { mobileNum, countryCode, amount: typed } = c.req.param()
    const { id } = await c.req.json<{ id: string }>()
    const sender = personOf(town, c, id)
    const receiver = byNumber(mobileNum, countryCode)
    // Text that is no number becomes NaN, which fails the test amount > 0 below, just as zero and
    // negative amounts do.
    const amount = Number(typed)
    if (!sender) return refuse(c, notYours, 403)
    const reply = (answer: MoneyResult) => c.json(answer)
    if (!receiver || receiver === sender || !(amount > 0))
      return reply({ success: false, message: 'Credits cannot be sent there.' })
    if (sender.restricted)
      return reply({ success: false, type: 'RestrictedWallet', message: 'Your credits are restricted.' })
    // The two moves cancel each other out: sending 5 takes 5 from one wallet and adds 5 to the
    // other. They go into one call of book with one record, which both people's histories read.
    const moves: [Person, number][] = [
      [sender, -amount],
      [receiver, amount],
    ]
    const booked = book(town, moves, {
      type: 'CreditTransfer',
      senderId: sender.user.id,
      senderName: sender.user.endUserName,
      receiverId: receiver.user.id,
      receiverName: receiver.user.endUserName,
      amount,
      netAmount: amount,
      createdDateTime: inSeconds(),
    })
    if (!booked) return reply({ success: false, ...tooFew(sender) })
    return reply({
      success: true,
      message: `KVT ${money(amount)} went to <b>${receiver.user.endUserName}</b>.`,
    })
  })

  main.post('/mobileApp/endUser/endUserRedeemtion', async (c) => {
    const { enduserId, amount: typed } = await c.req.json<{ enduserId: string; amount: number | string }>()
    const person = personOf(town, c, enduserId)
    const amount = Number(typed)
    if (!person) return refuse(c, notYours, 403)
    const reply = (answer: MoneyResult) => c.json(answer)
    if (person.restricted) return reply({ type: 'RestrictedWallet', message: 'Your credits are restricted.' })
    if (person.user.kycStatus !== 'approved')
      return reply({ type: 'KYC', message: 'Redeeming credits needs approved identity documents.' })
    // The limit itself can still be redeemed; zero, negative amounts and NaN get the same answer
    // as too large ones.
    if (!(amount > 0 && amount <= redemptionLimit))
      return reply({ type: 'transactionLimit', message: `You can redeem up to ${money(redemptionLimit)} at once.` })
    const booked = book(town, [[person, -amount]], { type: 'EndUser Redemption', endUserId: enduserId, amount })
    return reply(booked ? { status: 200, message: `KVT ${money(amount)} were redeemed.` } : tooFew(person))
  })

  main.post('/mobileApp/usePromotionalCode', async (c) => {
    const { code, endUserId } = await c.req.json<{ code: string; endUserId: string }>()
    const person = personOf(town, c, endUserId)
    const promotion = promotions.find((known) => known.code === code)
    if (!person) return refuse(c, notYours, 403)
    if (!promotion) return refuse(c, 'There is no such code.', 404)
    // The list is created on the person at the first code, so the push below reaches the stored
    // person and not a copy.
    const used = (person.usedCodes ??= [])
    // Nothing is awaited between this test and the push, so two requests with the same code cannot
    // both get past it.
    if (used.includes(code)) return refuse(c, 'You have used this code already.', 409)
    used.push(code)
    book(town, [[person, promotion.value]], { type: 'Promotional Coupon', endUserId, amount: promotion.value })
    return c.json({ status: 200, message: 'Thank you!', data: [{ value: promotion.value }] })
  })
}
