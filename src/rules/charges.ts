import { rounded } from './money.ts'

/**
 * A percentage of an amount and a fixed part: the fee of every payment, and with a percentage alone a tax on it. The
 * order of the operations decides the last cent.
 */
export const feeOf = (amount: number, percentage = 0, fixed = 0) => (amount * percentage) / 100 + fixed

// A rate that is missing is unknown, not free: then the fee and the total are no numbers, and nothing can be paid.

/** The fee and the total of a bill or a donation; both are sent as they are shown. */
export function paymentCharges(
  {
    conveniencePercentage = NaN,
    convenienceFixedFee = NaN,
  }: Pick<ScanAndPayRates, 'conveniencePercentage' | 'convenienceFixedFee'>,
  amount: number,
) {
  const fee = rounded(feeOf(amount, conveniencePercentage, convenienceFixedFee))
  return { fee, total: rounded(amount + fee) }
}

/** What tickets come to: service charge and VAT, both in percent, are taken on the sum of their costs. */
export function ticketCharges({ servicetax = NaN, vat = NaN }: { servicetax?: number; vat?: number }, costs: number[]) {
  const sum = costs.reduce((all, cost) => all + cost, 0)
  const [subTotal, service, tax] = [sum, feeOf(sum, servicetax), feeOf(sum, vat)].map(rounded) as [
    number,
    number,
    number,
  ]
  return { subTotal, service, tax, total: rounded(subTotal + service + tax) }
}

/** An amount with its fee, where the percentage is divided first. */
const withFee = (amount: number, percentage = 0, fixed = 0) => amount * (percentage / 100) + fixed + amount

/** What a company's scan-and-pay channel charges: percentages and amounts in credits. */
export interface ScanAndPayRates {
  conveniencePercentage?: number
  convenienceFixedFee?: number
  cashBackCC?: number
  cashBackCFF?: number
  cashBackVat?: number
}

/** An amount for one of the causes that the company collects for, and what its channel charges for it. */
export interface GivenAmount {
  amount: number
  convCC?: number
  convFF?: number
  vat?: number
}

function cashBackCharges(amount: number, { cashBackCC = NaN, cashBackCFF = NaN, cashBackVat = NaN }: ScanAndPayRates) {
  if (!(amount > 0)) return { amount: 0, fee: 0, vat: 0, total: 0 }
  const fee = rounded(feeOf(amount, cashBackCC, cashBackCFF))
  const vat = rounded(feeOf(fee, cashBackVat))
  return { amount, fee, vat, total: withFee(amount, cashBackCC, cashBackCFF) + vat }
}

function contributionCharges({ amount, convCC = NaN, convFF = NaN, vat = NaN }: GivenAmount, isOnly: boolean) {
  if (!(amount > 0)) return { fee: 0, vat: 0, total: 0, booked: 0 }
  const fee = feeOf(amount, convCC, convFF)
  const tax = feeOf(fee, vat)
  const total = amount + fee + tax
  // several contributions are summed as the server books them, which can be a cent less than shown
  return { fee, vat: tax, total, booked: isOnly ? rounded(total) : Number(total.toFixed(2)) }
}

/** Every charge of a scan-and-pay payment. What is sent is rounded as it is shown. */
export function scanAndPayCharges(
  rates: ScanAndPayRates,
  { amount = 0, cashBack = 0, given = [] }: { amount?: number; cashBack?: number; given?: GivenAmount[] },
) {
  const { conveniencePercentage = NaN, convenienceFixedFee = NaN } = rates
  const paid = amount > 0
  const amountWithFee = paid ? rounded(withFee(amount, conveniencePercentage, convenienceFixedFee)) : 0
  const back = cashBackCharges(cashBack, rates)
  const contributions = given.map((item) => contributionCharges(item, given.length === 1))
  const contributed = contributions.reduce((sum, { booked }) => sum + booked, 0)
  return {
    amount: paid ? amount : 0,
    fee: paid ? rounded(feeOf(amount, conveniencePercentage, convenienceFixedFee)) : 0,
    amountWithFee,
    cashBack: back,
    contributions,
    contributed,
    total: rounded(amountWithFee + back.total + contributed),
  }
}
export type ScanAndPayCharges = ReturnType<typeof scanAndPayCharges>
