import type { PublicChannel } from '../../src/services/records'
import type { Company } from './companies'

/** What bills, donations and tickets cost besides their amount, by the type of the channel. */
const usual: Record<string, Partial<PublicChannel>> = {
  BillPayment: { conveniencePercentage: 1.25, convenienceFixedFee: 0.25, minBillPayemntAmountStatus: 'no' },
  Donate: { conveniencePercentage: 3, convenienceFixedFee: 0, minDonateAmountStatus: 'no' },
  EventReg: { servicetax: 5, vat: 12 },
}

/** Companies that want something else. */
const own: Record<string, Partial<PublicChannel>> = {
  'Clearwater Works': { conveniencePercentage: 0.75, convenienceFixedFee: 1.1 },
  'Royal Palm Bank': {
    minBillpaymnetAmount: 10,
    minBillPayemntAmountStatus: 'yes',
    minBillPaymentValidationMsg: 'Please pay at least $10.00.',
  },
  'Turquoise Credit Union': { conveniencePercentage: 0, convenienceFixedFee: 0 },
  'Reef Keepers': {
    minDonateAmount: 5,
    minDonateAmountStatus: 'yes',
    minDonateValidationMsg: 'Please give at least $5.00.',
  },
  // takes donations at its door only
  'Animal Haven': { minDonateAmountStatus: undefined },
}

export const chargesOf = ({ name }: Company, type: string): Partial<PublicChannel> | undefined =>
  usual[type] && { ...usual[type], ...own[name] }

/** A customer's account at an outside biller. */
export interface BillerAccount {
  number: string
  holder: string
  balance: number
  disconnected: boolean
}

export const billerAccounts = (): BillerAccount[] => [
  { number: '20250101', holder: 'Alma Rolle', balance: 120.5, disconnected: false },
  { number: '20250102', holder: 'Basil Knowles', balance: 9.75, disconnected: true },
  { number: '20250103', holder: 'Celia Ferguson', balance: 1234567.89, disconnected: false },
  { number: '20250104', holder: 'Dario Moss', balance: 0, disconnected: false },
]

/** An account that somebody has paid for, which the app offers again. */
export interface SavedAccount {
  id: string
  endUserId: string
  number: string
  createdDtTime: number
}
