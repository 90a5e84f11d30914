import type { AwardedCoupon } from '../../src/services/campaignservice.ts'
import { money } from '../../src/rules/money.ts'
import { linkFields, receiveCoupon } from './coupons.ts'
import { book } from './ledger.ts'
import { poster } from './pictures.ts'
import type { Prize, TownQuestion } from './questions.ts'
import { inSeconds, newId, type Town } from './town.ts'

/** A question that a person or a device has answered, or skipped on the way. */
export interface TownAnswer {
  owner: string
  question: string
  coupon?: AwardedCoupon
  /** The coupon is among those of its winner */
  recorded?: boolean
}

/** The questions that somebody has neither answered nor skipped. */
export const openQuestions = (town: Town, owner: string, questions: TownQuestion[]) =>
  questions.filter(({ id }) => !town.answers.some((answer) => answer.owner === owner && answer.question === id))

function award(town: Town, owner: string, { companyId, title, linkType, link, type = 'SC', scratch }: Prize) {
  const coupon: AwardedCoupon = {
    couponId: newId('w'),
    endUserId: owner,
    commCustId: companyId ?? 'all',
    commCustName: town.companies.find(({ id }) => id === companyId)?.name ?? 'Platform Coupons',
    couponExpiry: inSeconds(30 * 86_400),
    couponURL: poster(title),
    coverCouponURL: poster('Scratch here'),
    type,
    ...linkFields(type, linkType, link),
    scratchFunctionality: scratch ? 'yes' : 'no',
  }
  return coupon
}

/**
 * Takes an answer, or says why not. It costs its credits once, however often it is sent, and brings the same coupon
 * every time. `closed` tells why nobody can answer any more.
 */
export function takeAnswer(
  town: Town,
  owner: string,
  { question, answer, price, closed }: { question?: TownQuestion; answer: string; price: number; closed?: string },
): { data: AwardedCoupon[] } | string {
  if (!question?.options.some(({ option }) => option === answer)) return 'There is no such answer.'
  const earlier = town.answers.find((given) => given.owner === owner && given.question === question.id)
  if (earlier) return { data: earlier.coupon ? [earlier.coupon] : [] }
  if (closed) return closed
  const person = town.people.find(({ user }) => user.id === owner)
  const record = { type: 'Answer', amount: price, endUserName: person?.user.endUserName }
  if (person && !book(town, [[person, -price]], record)) return `Your wallet holds only KVT ${money(person.balance)}.`
  const coupon = question.prize && award(town, owner, question.prize)
  town.answers.push({ owner, question: question.id, coupon })
  return { data: coupon ? [coupon] : [] }
}

/** Puts a won coupon into the lists of its winner, once; false when nobody of that name has won it. */
export function recordCoupon(town: Town, owner: string | undefined, { couponId }: Partial<AwardedCoupon>) {
  const won = town.answers.find((answer) => answer.owner === owner && answer.coupon?.couponId === couponId)
  if (!won?.coupon) return false
  if (!won.recorded) receiveCoupon(town, won.owner, { ...won.coupon, receivedDtTime: inSeconds() })
  won.recorded = true
  return true
}
