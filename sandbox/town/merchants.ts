import type { ContributionItem } from '../../src/services/customer/payments'
import type { AmountChoice, PublicChannel } from '../../src/services/records'
import type { Company } from './companies'

/** The two ways to pay a company at its till, and how its codes begin. */
export const tills = {
  scanAndPay: { offer: 'scanAndPay', prefix: 'SP' },
  prescanAndPay: { offer: 'premiumScanAndPay', prefix: 'PSP' },
} as const
export type Till = keyof typeof tills

const buttons = (...amounts: (number | 'Other')[]): AmountChoice[] =>
  amounts.map((amount, place) => ({
    amount,
    defaultAmt: place === 0,
    status: 'active',
    position: place + 1,
    bgColor: '#e4f0f7',
    bgTxtColor: '#0b5680',
  }))

const cashBack: Partial<PublicChannel> = {
  cashBackRequired: true,
  cashBackCC: 1.5,
  cashBackCFF: 0.25,
  cashBackVat: 7.5,
  cashBackAmts: buttons(0, 20, 50, 100, 'Other'),
}

/** What paying a company costs and offers; the others charge two percent. */
const terms: Record<string, Partial<PublicChannel>> = {
  'Conch Corner': { conveniencePercentage: 2.5, convenienceFixedFee: 0.5, ...cashBack, contributionModule: true },
  'Goat Pepper Grill': { conveniencePercentage: 0, convenienceFixedFee: 0 },
  'Johnnycake House': {
    minDonateAmount: '5',
    minDonateAmountStatus: 'yes',
    minDonateValidationMsg: 'Please pay at least $5.00.',
    ...cashBack,
    contributionModule: true,
  },
  'Mangrove Market': cashBack,
}

export const termsOf = ({ name, email }: Company): Partial<PublicChannel> => ({
  conveniencePercentage: 2,
  convenienceFixedFee: 0,
  cashBackRequired: false,
  contributionModule: false,
  minDonateAmountStatus: 'no',
  channelEmails: [email],
  ...terms[name],
})

/** What customers can give to when they pay. */
export const causes: ContributionItem[] = [
  {
    id: 'cause1',
    lableName: 'School lunches',
    convCC: 5,
    convFF: 0,
    vat: 10,
    showTitle: 'yes',
    cashBackAmts: buttons(1, 5, 'Other'),
  },
  {
    id: 'cause2',
    lableName: 'Reef Keepers',
    convCC: 0,
    convFF: 0,
    vat: 0,
    showTitle: 'yes',
    cashBackAmts: buttons(0, 2, 'Other'),
  },
]

/** How much cash people without approved documents may take along, with its charges. */
export const cashBackLimit = { daysLimit: 30, maxAmt: 100 }

/** The code that a merchant's customers type, and what the printed one says. */
export const merchantCode = ({ id }: Company, till: Till) => tills[till].prefix + id.toUpperCase()
export const printedCode = (company: Company, till: Till) => `kelvora:${merchantCode(company, till)}`

export const merchantsOf = (companies: Company[]) =>
  companies.flatMap((company) =>
    (Object.keys(tills) as Till[])
      .filter((till) => company.offers.includes(tills[till].offer))
      .map((till) => ({ company, till, code: merchantCode(company, till) })),
  )
