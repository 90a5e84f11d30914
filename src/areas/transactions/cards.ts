import { sameId } from '../../rules/ids'
import { amountDue, money, readAmount, readCharge, type Figure } from '../../rules/money'
import { user } from '../../shell/session'
import { has, is, type Field, type Row } from './lists'

interface Line {
  label: string
  value: (row: Row) => string | undefined
  when?: (row: Row) => boolean
  isAmount?: true
  /** The sum of the transaction, which the card shows large */
  isTotal?: true
  /** Changes to the line for a company's administrator; null hides it */
  admin?: Partial<Line> | null
}
type More = Pick<Line, 'when' | 'admin'>

const plain = (field: Field) => (row: Row) => (row[field] == null ? undefined : String(row[field]))
const text = (label: string, field: Field, more?: More): Line => ({ label, value: plain(field), ...more })
const dollars = (value: unknown) => money(value as Figure) || undefined
const amount = (label: string, field: Field, more?: More): Line => ({
  label,
  value: (row) => dollars(row[field]),
  isAmount: true,
  ...more,
})
const total = (label: string, field: Field, more?: More): Line => ({ ...amount(label, field, more), isTotal: true })
/** "1)Parade 2)Workshop"; one alone has no number before it. */
const numbered = (
  label: string,
  field: 'eventNames' | 'totalTickets' | 'ticketPrice',
  write: (value: unknown) => string = (value) => String(value ?? ''),
): Line => ({
  label,
  value({ [field]: values }) {
    if (values?.length === 1) return write(values[0])
    return values?.map((value, place) => `${place + 1})${write(value)}`).join(' ')
  },
})

const company = text('Company Name', 'commCustName')
const payee = [company, text('TIN', 'tinNumber')]
const atBiller = { when: ({ cableBahamasPay }: Row) => cableBahamasPay === true }
const atCompany = { when: ({ cableBahamasPay }: Row) => cableBahamasPay === false }
const withCashBack = { when: ({ cashBackPayment }: Row) => cashBackPayment === true }
const leftWallet = ({ paymentAmtWithCashBack = 0 }: Row) => paymentAmtWithCashBack > 0

const payment = (row: Row): Line[] => [
  text('Transaction ID', 'transactionId'),
  company,
  amount('S&P Amount', 'shareAmount'),
  amount('Convenience Fee', 'kwFees'),
  amount('CASH Back Amount', 'cashBackAmt', withCashBack),
  amount('CASH Back Convenience Fee', 'cashBackKWFees', withCashBack),
  amount('CASH Back VAT Fee', 'cashBackVatAmt', withCashBack),
  ...((row.contributionModule && row.contributes) || []).map(({ metaDataName, actualAmt }) => ({
    label: metaDataName ?? 'Contribution',
    value: () => dollars(actualAmt),
  })),
  total('Total Amount', 'paymentAmtWithCashBack', { when: leftWallet }),
  total(row.status === 'cancelled' ? 'Total Amount' : 'Total S&P Amount', 'netAmount', {
    when: (paid) => !leftWallet(paid),
  }),
  text('Description', 'description', { when: ({ description }) => !!description }),
]

/** What became of a payment at a till, by its exact state; all others are payments. */
const forms: Record<string, Pick<Card, 'way' | 'felt'> & { tag: string; lines: (row: Row) => Line[] }> = {
  cancelled: { tag: 'CANCELLED', lines: payment },
  cashBackRefund: {
    tag: 'CASH Back REFUNDED',
    way: 'in',
    felt: (row) => readAmount(row.cashBackAmt) + readCharge(row.cashBackKWFees) + readCharge(row.cashBackVatAmt),
    lines: () => [
      text('Transaction ID', 'cashBackTransId'),
      company,
      amount('Paid Amount', 'paymentAmtWithCashBack'),
      total('CASH Back Refunded Amount', 'cashBackAmt'),
    ],
  },
  Refunded: {
    tag: 'REFUNDED',
    way: 'in',
    lines: () => [
      text('Transaction ID', 'transactionId'),
      company,
      amount('Paid S&P Amount', 'netAmount'),
      total('Refunded S&P Amount', 'refundedAmount'),
    ],
  },
}
const formOf = ({ status = '' }: Row) => (Object.hasOwn(forms, status) ? forms[status] : undefined)

const conversions: Record<string, string> = {
  KvcToSandExchange: 'Credits to Sand Dollar',
  SandToKVExchange: 'Sand Dollar to credits',
  SandEndToCustTransfer: 'To a company',
  SandCustToEndTransfer: 'From a company',
}
const isConversion = is('paymentType', 'Exchange')

/** Whether credits came into the wallet or left it */
type Way = 'in' | 'out'

/** Whether the user sent the money or received it */
const isSent = ({ senderId }: Row) => sameId(senderId, user()?.id)
const sentOrReceived = (row: Row) => (isSent(row) ? 'out' : 'in')
const otherPerson = (row: Row) => (isSent(row) ? row.receiverName : row.senderName)

/** Whether a top-up was made void, which only its amount tells in the list of all kinds, or is a redemption. */
const tookBack = ({ transactionType = '', voidAmt }: Row) =>
  ['VOID', 'endUserRedeeption'].includes(transactionType) || readCharge(voidAmt) > 0

interface Card {
  /** Names a row among those of other kinds */
  title: string
  /** Undefined where the row does not tell, or where the amount is not one of credits */
  way?: Way | ((row: Row) => Way | undefined)
  /** What the wallet felt of it, where that is not the total below */
  felt?: (row: Row) => number
  /** The company or the person, where that is not the company that was paid */
  whom?: (row: Row) => string | null | undefined
  fits: ((row: Row) => boolean)[]
  lines: Line[] | ((row: Row) => Line[])
}

/** What a card says of each kind of transaction. A row whose kind is not known is the first that fits. */
export const cards = {
  event: {
    title: 'Event Tickets',
    way: 'out',
    fits: [has('eventNames'), is('transactionType', 'Event')],
    lines: [
      text('Transaction ID', 'transactionId'),
      ...payee,
      numbered('Event Names', 'eventNames'),
      numbered('Number of Tickets', 'totalTickets'),
      numbered('Ticket Price', 'ticketPrice', (price) => money(price as Figure)),
      amount('Service Charge', 'eventServiceCharge'),
      amount('VAT Tax', 'eventVATTax'),
      total('Total Amount', 'subTotal'),
    ],
  },
  bill: {
    title: 'Bill Payment',
    way: 'out',
    fits: [has('paymentAmount'), is('type', 'Bill Payment')],
    lines: [
      text('Transaction ID', 'paymentTransactionId', { admin: { value: plain('transactionId') } }),
      ...payee,
      text('Transaction Type', 'type', { admin: null }),
      amount('Bill Payment', 'actualBillpayment', { admin: { label: 'BillPayment' } }),
      amount('Convenience Fee', 'kwFees'),
      total('Total Amount', 'paymentAmount'),
      text('Invoice', 'invoice_number', atCompany),
      text('Account Name', 'accountName', atCompany),
      text('Account Number', 'accountNumber', atCompany),
      text('Account Number', 'epayActNum', atBiller),
      text('Account Name', 'epayPayActName', atBiller),
      text('Description / Notes', 'paymentDescription'),
    ],
  },
  donation: {
    title: 'Donation',
    way: 'out',
    fits: [has('amountDonated'), is('type', 'Donate')],
    lines: [
      text('Transaction ID', 'donationTransactionId', { admin: { value: plain('transactionId') } }),
      ...payee,
      amount('Donated Amount', 'amountDonated'),
      amount('Convenience Fee', 'kwFees'),
      total('Total Amount Donated', 'netAmountDonated'),
      text('Description', 'donateDescription'),
      text('Channel Name', 'labelName'),
    ],
  },
  scan: {
    title: 'Scan and Pay',
    way: 'out',
    fits: [has('shareAmount'), is('transactionType', 'ScanAndPay')],
    lines: payment,
  },
  sandDollar: {
    title: 'Sand Dollar',
    way: (row) => (isConversion(row) ? undefined : sentOrReceived(row)),
    // credits are exchanged for Sand Dollar with a fee, which the wallet pays on top
    felt: ({ amount: exchanged, kwFees, paymentType }) =>
      readAmount(exchanged) + (paymentType === 'KvcToSandExchange' ? readCharge(kwFees) : 0),
    whom: (row) => (isConversion(row) ? conversions[row.paymentType!] : otherPerson(row)),
    fits: [has('paymentType'), is('type', 'SandDollar')],
    lines: [
      text('Transaction ID', 'id'),
      text('From', 'senderName'),
      text('To', 'receiverName'),
      { label: 'Type', value: ({ paymentType = '' }) => conversions[paymentType] },
      total('Amount', 'amount'),
      amount('Convenience Fee', 'kwFees'),
    ],
  },
  transfer: {
    title: 'Credit Transfer',
    way: sentOrReceived,
    whom: otherPerson,
    fits: [has('receiverId'), has('senderId')],
    lines: [
      text('Transaction ID', 'id'),
      text('From', 'senderName'),
      text('To', 'receiverName'),
      amount('Amount', 'amount'),
      amount('Commission', 'transactionCommission'),
      total('Net Amount', 'netAmount'),
    ],
  },
  purchase: {
    title: 'Credits Bought by Card',
    fits: [has('currency'), is('type', 'Kelvora')],
    lines: [
      text('Transaction ID', 'id'),
      text('Name', 'endUserName'),
      // what the card was charged, not what came into the wallet
      {
        ...total('Amount', 'amount'),
        value: ({ amount: charged, currency }) => money(charged) && amountDue(charged, currency?.toUpperCase()),
      },
    ],
  },
  redemption: {
    title: 'EndUser Redemption',
    way: 'out',
    whom: ({ companyName }) => companyName,
    // some stand among the top-ups
    fits: [has('processedCompanyId'), is('type', 'Redemption'), is('transactionType', 'endUserRedeeption')],
    lines: [text('Transaction ID', 'id'), text('Company Name', 'companyName')],
  },
  topUp: {
    title: 'Top-up',
    way: (row) => (tookBack(row) ? 'out' : 'in'),
    whom: (row) => row.companyName ?? row.commCustName,
    fits: [has('kelvoraTransnId'), has('bulkTransactionId'), is('type', 'TopUp')],
    lines: [
      { label: 'Transaction ID', value: (row) => plain('kelvoraTransnId')(row) ?? plain('bulkTransactionId')(row) },
      { label: 'Company Name', value: (row) => row.companyName ?? row.commCustName ?? undefined },
      text('Location', 'locationName'),
      {
        label: 'Served by',
        value: ({ companyUserFirstName = '', companyUserLastName = '' }) =>
          `${companyUserFirstName} ${companyUserLastName}`.trim(),
      },
      text('System', 'manualSystemName'),
      text('Purchase', 'purchaseName'),
      text('Transaction Type', 'transactionType'),
      amount('Amount', 'amount'),
      amount('Convenience Fee', 'convenienceFee'),
      amount('Amount Debited', 'amountDebited'),
      amount('Voided Amount', 'voidAmount'),
      amount('Voided Amount', 'voidAmt'),
      total('Total Amount', 'totalAmt'),
    ],
  },
  promotion: {
    title: 'Promotional Coupon',
    way: 'in',
    fits: [is('type', 'Promotional')],
    lines: [text('Transaction ID', 'id')],
  },
  other: {
    title: 'Transaction',
    fits: [() => true],
    lines: [text('Transaction ID', 'id'), company, text('Transaction Type', 'type')],
  },
} satisfies Record<string, Card>
export type CardName = keyof typeof cards

const cardOf = (row: Row): Card => Object.values(cards).find(({ fits }) => fits.some((test) => test(row)))!

/** Fields that may hold the amount of a row whose kind names none */
const amounts: Field[] = ['amount', 'netAmount', 'totalAmt', 'paymentAmtWithCashBack', 'subTotal']

export interface CardOptions {
  /** The kind of all rows; without it each row tells its own */
  kind?: CardName
  /** Shows lines whose field is missing, too */
  complete?: boolean
  admin?: boolean
}

const SIGNS = { in: '+', out: '−' }

/** The content of a row's card. For the company's administrator a user's payment is money that came in. */
export function describe(row: Row, { kind, complete, admin }: CardOptions = {}) {
  const card: Card = kind ? cards[kind] : cardOf(row)
  const form = card === cards.scan ? formOf(row) : undefined
  const all = form?.lines ?? card.lines
  const lines = (typeof all === 'function' ? all(row) : all)
    .filter(({ admin: own }) => !admin || own !== null)
    .map((line) => (admin ? { ...line, ...line.admin } : line))
    .filter(({ when, value }) => (!when || when(row)) && (complete || value(row)))
  if (!lines.some(({ isAmount }) => isAmount)) {
    const field = amounts.find((name) => row[name] != null)
    if (field) lines.push(total('Amount', field))
  }

  const { way, felt } = form ?? card
  const moved = typeof way === 'function' ? way(row) : way
  const isIn = moved && (moved === 'in') !== !!admin
  // The large amount is what the wallet felt, or else the line marked as the total: any other line may be a fee. Where there
  // is neither, `row.amount` stands in, but not for scan and pay, whose refunds hold there what was once paid.
  const sum = felt ? dollars(felt(row)) : lines.find(({ isTotal, value }) => isTotal && value(row))?.value(row)
  const amount = sum ?? (form ? undefined : dollars(row.amount))
  const whom = admin ? row.endUserName : card.whom ? card.whom(row) : row.commCustName
  const title = (card === cards.other && row.type) || card.title
  return {
    whom: whom || title,
    kind: title,
    tag: form?.tag,
    /** "−$12.50" */
    amount: amount && (moved ? SIGNS[isIn ? 'in' : 'out'] : '') + amount,
    isIn,
    lines: lines.map(({ label, value, isTotal }) => ({ label: `${label}:`, value: value(row) ?? '', isTotal })),
  }
}
