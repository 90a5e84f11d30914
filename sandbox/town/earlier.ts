/*
 * Makes up a past for the demo's people as plain records, with nothing booked and no balance
 * touched. Small builders, one for each kind of payment, fill in the fields that kind uses; a
 * handwritten list and a generated one pair their rows with an age in days. At the end both are
 * sorted together, numbered and dated back from now. Nothing is random, so the same companies and
 * time give the same records and ids.
 */
import { rounded } from '../../src/rules/money.ts'
import type { AnyTransaction } from '../../src/services/history.ts'
import type { Company } from './companies.ts'
import type { Till } from './merchants.ts'

/**
 * Partial, because each kind of record fills only some of the fields.
 */
type Row = Partial<AnyTransaction>

const DAY = 86_400
/**
 * Ids that are not listed here, such as x1, get an undefined name.
 */
const names: Record<string, string> = {
  u1: 'Alma Rolle',
  u2: 'Basil Knowles',
  u3: 'Celia Ferguson',
  u4: 'Dario Moss',
  u5: 'Esther Pinder',
}

/**
 * What people did before the demo began, the latest first: also what nobody can do in the app, such as top-ups at a
 * counter. No till knows these records. Dario has thousands of them, Franklin none.
 */
export function earlierTransactions(companies: Company[], now: number): AnyTransaction[] {
  // Throws when the company does not exist, so the ids used below must all be among the companies
  // passed in.
  const nameOf = (company: string) => companies.find(({ id }) => id === company)!.name
  const at = (company: string) => ({ commCustId: company, commCustName: nameOf(company) })
  const by = (user: string) => ({ endUserId: user, endUserName: names[user] })
  // The same person as in by, but under userId, which bills and donations use in place of
  // endUserId.
  const payer = (user: string) => ({ userId: user, endUserName: names[user] })
  // The fee is two percent on top, both values rounded: 12 gives a fee of 0.24 and a total of
  // 12.24.
  const withFee = (amount: number) => [rounded(amount * 0.02), rounded(amount * 1.02)] as const

  // The extra fields are spread last and so can replace the type or the status. The fee is still
  // worked out from the amount alone.
  const scanned = (user: string, company: string, amount: number, more: Row & { type?: Till } = {}): Row => {
    const [kwFees, netAmount] = withFee(amount)
    const paid = { shareAmount: amount, kwFees, netAmount, paymentAmtWithCashBack: netAmount }
    return { type: 'scanAndPay', status: 'approved', ...by(user), ...at(company), ...paid, ...more }
  }
  // Here paymentAmount is the total with the fee, and actualBillpayment is the bill itself: 84.2
  // becomes 85.88 with a fee of 1.68.
  const bill = (user: string, company: string, amount: number, more: Row = {}): Row => {
    const [kwFees, paymentAmount] = withFee(amount)
    const paid = { actualBillpayment: amount, kwFees, paymentAmount }
    return { type: 'Bill Payment', labelName: 'Pay a bill', ...payer(user), ...at(company), ...paid, ...more }
  }
  const donation = (user: string, company: string, amount: number, labelName: string, more: Row = {}): Row => {
    const [kwFees, netAmountDonated] = withFee(amount)
    return {
      type: 'Donate',
      labelName,
      ...payer(user),
      ...at(company),
      amountDonated: amount,
      kwFees,
      netAmountDonated,
      ...more,
    }
  }
  // Names, counts and prices are parallel lists, one place for each event; these records hold a
  // single event.
  const tickets = (user: string, company: string, eventName: string, count: number, price: number): Row => ({
    transactionType: 'Event',
    ...by(user),
    ...at(company),
    eventNames: [eventName],
    totalTickets: [count],
    ticketPrice: [price],
    eventServiceCharge: 0,
    eventVATTax: 0,
    subTotal: rounded(count * price),
    kwFees: 0,
  })
  const transfer = (from: string, to: string, amount: number, more: Row = {}): Row => ({
    type: 'CreditTransfer',
    senderId: from,
    senderName: names[from],
    receiverId: to,
    receiverName: names[to],
    amount,
    netAmount: amount,
    ...more,
  })
  // The receipt number comes from the amount, so two top-ups need different amounts to have
  // different numbers.
  const topUp = (amount: number, more: Row = {}): Row => ({
    type: 'TopUp',
    endUserId: 'u1',
    companyId: 'k15',
    companyName: nameOf('k15'),
    locationName: 'Marathon Mall',
    companyUserFirstName: 'Tia',
    companyUserLastName: 'Bowe',
    kelvoraTransnId: `TU${amount}`,
    amount,
    totalAmt: amount,
    ...more,
  })
  // voidAmt is null when nothing was voided; in the second row below it equals the amount, so the
  // whole sum was voided.
  const bulk = (amount: number, voidAmt: number | null): Row => ({
    type: 'Bulk TopUp',
    endUserId: 'u1',
    ...at('k15'),
    bulkTransactionId: `BT${amount}`,
    amount,
    voidAmt,
  })
  // Either side may be a person or a company. People are tried first, and an id that is neither
  // makes nameOf throw.
  const sandDollar = (from: string, to: string, amount: number, paymentType?: AnyTransaction['paymentType']): Row => ({
    type: 'SandDollar Transfer',
    paymentType,
    senderId: from,
    senderName: names[from] ?? nameOf(from),
    receiverId: to,
    receiverName: names[to] ?? nameOf(to),
    amount,
  })

  /** With the days that have passed since */
  const few: [days: number, row: Row][] = [
    [2, scanned('u1', 'k4', 12)],
    [2, scanned('u2', 'k1', 7.5)],
    [3, scanned('u1', 'k2', 31.25, { status: 'cancelled' })],
    [4, scanned('u1', 'k4', 9, { status: 'Refunded', refundedAmount: 4.5 })],
    [5, scanned('u1', 'k4', 9, { description: 'Two lunches, one was cold' })],
    [5, scanned('u1', 'k3', 25.5, { type: 'prescanAndPay' })],
    [
      9,
      bill('u1', 'k13', 84.2, {
        cableBahamasPay: false,
        invoice_number: 'INV-2207',
        accountName: 'Alma Rolle',
        accountNumber: '220417',
      }),
    ],
    [11, bill('u1', 'k14', 39.9, { cableBahamasPay: true, epayActNum: '5521', epayPayActName: 'Alma Rolle' })],
    [12, { type: 'Kelvora', ...by('u1'), amount: 100, currency: 'usd', stripeCardId: 'C1', stripeToken: 'tok_1' }],
    [14, topUp(40)],
    [15, topUp(25, { kelvoraTransnId: undefined })],
    [16, topUp(15, { transactionType: 'endUserRedeeption' })],
    [17, bulk(50, null)],
    [18, bulk(20, 20)],
    [20, donation('u1', 'k34', 10, 'School lunches')],
    [24, donation('u1', 'k34', 15, 'Hurricane relief', { donateDescription: 'For Abaco' })],
    [25, donation('u1', 'k34', 5, 'School lunches')],
    [26, donation('u1', 'k34', 1, 'Collection', { commCustId: undefined, commCustName: null })],
    [30, transfer('u1', 'u2', 20)],
    [31, transfer('u5', 'u1', 35)],
    [32, transfer('u1', 'x1', 5, { receiverName: null })],
    [40, { type: 'Promotional Coupon', endUserId: 'u1', amount: 5 }],
    [
      45,
      { type: 'EndUser Redemption', endUserId: 'u1', amount: 30, processedCompanyId: 'k8', companyName: nameOf('k8') },
    ],
    [50, { type: 'EndUser Redemption', endUserId: 'u1', amount: 10 }],
    [55, sandDollar('k13', 'u1', 12, 'SandCustToEndTransfer')],
    [56, sandDollar('u1', 'k1', 8, 'SandEndToCustTransfer')],
    [57, sandDollar('u1', 'u2', 3)],
    [58, sandDollar('u1', 'u1', 50, 'KvcToSandExchange')],
    [200, tickets('u2', 'k43', "Last Year's Rush", 2, 5)],
    [201, tickets('u1', 'k44', 'Rake and Scrape Night', 1, 18.5)],
  ]

  const merchants = ['k1', 'k2', 'k4', 'k6', 'k17', 'k19', 'k23', 'k28']
  // Four records a day, reaching back from 1 day to 1000.75 days.
  const many = Array.from({ length: 4000 }, (_, place): [number, Row] => {
    // Amounts run from 1.00 to 60.90 in steps of ten cents: place 1 gives 4.70. As 37 and 600 have
    // no common factor, all 600 amounts occur before one repeats.
    const amount = 1 + ((place * 37) % 600) / 10
    const days = 1 + place / 4
    if (place % 40 === 7) return [days, tickets('u4', 'k43', 'Sunday Rush', 1 + (place % 3), 4.5)]
    if (place % 25 === 3) return [days, bill('u4', 'k13', amount)]
    return [days, scanned('u4', merchants[place % merchants.length]!, amount)]
  })

  // Adds up to 8/30 of a day, so rows of the same day do not fall on the same second: the first
  // two, both 2 days old, end up 48 minutes apart.
  return [...few.map(([days, row], place): [number, Row] => [days + (place % 9) / 30, row]), ...many]
    .sort(([a], [b]) => a - b)
    .map(([days, row], place) => {
      // Numbered after sorting, so E1 is the latest record.
      const id = `E${place + 1}`
      // The same id stands under three names, so that a record of any kind can be found by
      // whichever one is read.
      const numbers = { transactionId: id, paymentTransactionId: id, donationTransactionId: id }
      // now is in seconds. The row comes last, so its own fields win over the ones set here.
      return { id, ...numbers, createdDtTime: now - Math.round(days * DAY), ...row }
    })
}
