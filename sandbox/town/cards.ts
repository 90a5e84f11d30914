import type { CardLimits, PaymentCard } from '../../src/services/paymentservice'

/** A card that somebody has saved, and what was bought with it. */
export interface SavedCard extends PaymentCard {
  id: string
  endUserId: string
  bought: number
  /** Its purchases still count */
  deleted?: true
  expired?: true
}

/** Cards that were saved before the demo began. */
export const cards = (): SavedCard[] => [
  { id: 'C1', endUserId: 'u40', cardHolderName: 'Quincy Albury', last4: '4242', bought: 0 },
  { id: 'C2', endUserId: 'u40', cardHolderName: 'Quincy Albury', last4: '0069', bought: 0, expired: true },
]

/** What may be bought by card, and what it costs. */
export const cardLimits: CardLimits = {
  stripeTransactionLimit: 1000,
  stripeTransactionMinimumLimit: 5,
  transactionCommission: 2.9,
  fixedCommissionAmount: 0.3,
  dayLimit: 30,
  stripeMaxTransactionLimit: 300,
}

/** Codes that give credits, once to everybody. */
export const promotions = [
  { code: 'WELCOME10', value: 10 },
  { code: 'JUNKANOO', value: 26.5 },
]

/** The most credits that can be redeemed at once. */
export const redemptionLimit = 100
