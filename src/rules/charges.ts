import { readCharge, rounded, type Figure } from './money.ts'

/**
 * A percentage of an amount and a fixed part: the fee of every payment, and with a percentage alone a tax on it. The
 * order of the operations decides the last cent.
 */
export const feeOf = (amount: number, percentage?: Figure, fixed?: Figure) =>
  (amount * readCharge(percentage)) / 100 + readCharge(fixed)

/** Whether a fee or a tax is taken: each counts above 0 only. */
export const isCharged = (...charges: Figure[]) => charges.some((charge) => readCharge(charge) > 0)

/** The fee and the total of a bill or a donation; both are sent as they are shown. */
export function paymentCharges(
  {
    conveniencePercentage,
    convenienceFixedFee,
  }: Pick<ScanAndPayRates, 'conveniencePercentage' | 'convenienceFixedFee'>,
  amount: number,
) {
  const fee = rounded(feeOf(amount, conveniencePercentage, convenienceFixedFee))
  return { fee, total: rounded(amount + fee) }
}

/** What tickets come to: service charge and VAT, both in percent, are taken on the sum of their costs. */
export function ticketCharges({ servicetax, vat }: { servicetax?: Figure; vat?: Figure }, costs: number[]) {
  const sum = costs.reduce((all, cost) => all + cost, 0)
  const [subTotal, service, tax] = [sum, feeOf(sum, servicetax), feeOf(sum, vat)].map(rounded) as [
    number,
    number,
    number,
  ]
  return { subTotal, service, tax, total: rounded(subTotal + service + tax) }
}

/** An amount with its fee, where the percentage is divided first. */
const withFee = (amount: number, percentage: Figure, fixed: Figure) =>
  amount * (readCharge(percentage) / 100) + readCharge(fixed) + amount

/** What a company's scan-and-pay channel charges: percentages and amounts in credits. */
export interface ScanAndPayRates {
  conveniencePercentage?: Figure
  convenienceFixedFee?: Figure
  cashBackCC?: Figure
  cashBackCFF?: Figure
  cashBackVat?: Figure
}

/** An amount for one of the causes that the company collects for, and what its channel charges for it. */
export interface GivenAmount {
  amount: number
  convCC?: Figure
  convFF?: Figure
  vat?: Figure
}

function cashBackCharges(amount: number, { cashBackCC, cashBackCFF, cashBackVat }: ScanAndPayRates) {
  if (!(amount > 0)) return { amount: 0, fee: 0, vat: 0, total: 0 }
  const fee = rounded(feeOf(amount, cashBackCC, cashBackCFF))
  const vat = rounded(feeOf(fee, cashBackVat))
  return { amount, fee, vat, total: withFee(amount, cashBackCC, cashBackCFF) + vat }
}

function contributionCharges({ amount, convCC, convFF, vat }: GivenAmount, isOnly: boolean) {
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
  const { conveniencePercentage, convenienceFixedFee } = rates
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
