import { reactive } from 'vue'
import { cardToken, type TypedCard } from '../services/outside'
import { fieldErrors } from './fielderrors'

const digitsOf = (text: string) => text.replace(/\D/g, '')

/** In groups of four, as the number stands on the card. */
export const cardNumber = (text: string) =>
  digitsOf(text)
    .slice(0, 19)
    .replace(/\d{4}(?=\d)/g, '$& ')

/** "MM/YY", also from "7/27" and from the long year that a browser fills in. */
export function cardExpiry(text: string) {
  const digits = digitsOf(text).replace(/^([2-9])/, '0$1')
  const [month, year] = [digits.slice(0, 2), digits.slice(2)]
  return year ? `${month}/${year.length === 4 ? year.slice(2) : year.slice(0, 2)}` : month
}

/** Checks a card's number by its last digit, which is computed from all others. */
function isCardNumber(text: string) {
  const digits = [...digitsOf(text)].map(Number).reverse()
  const sum = digits.reduce((all, digit, place) => all + (place % 2 ? (digit * 2) % 9 || digit : digit), 0)
  return digits.length >= 12 && sum % 10 === 0
}

/** A card is good until its month has ended. */
function isOver(expiry: string, today = new Date()) {
  const [month = NaN, year = NaN] = expiry.split('/').map(Number)
  return !(month >= 1 && month <= 12 && new Date(2000 + year, month) > today)
}

/** A new card, as `CardFields` has it typed. */
export function newCard() {
  const card = reactive<TypedCard>({ number: '', expiry: '', cvc: '', name: '' })
  const { errors, check } = fieldErrors(() => ({
    number: isCardNumber(card.number) ? '' : 'Please enter the number of the card',
    expiry: isOver(card.expiry) ? 'Please enter a month that is not over' : '',
    cvc: /^\d{3,4}$/.test(card.cvc) ? '' : 'Please enter the security code',
    name: card.name.trim() ? '' : 'Please enter the name on the card',
  }))
  return reactive({
    card,
    errors,
    check,
    /** Has the card processor turn the card into a token; a refusal brings its reason as the message. */
    token: () => cardToken(card),
  })
}
export type NewCard = ReturnType<typeof newCard>
