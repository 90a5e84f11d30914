/*
 * Handles payments at the tills of companies: reading them with their refunds, booking refunds,
 * and making up a history to start with. Payments and refunds lie side by side in one flat list of
 * records, tied together by mainTransactionId. paymentsAt gathers them into entries, and atTill
 * fills in the amounts that a till reads but the record lacks. refundAmount and refundCashBack
 * return new records that the caller must add to the list; olderPayments uses both, so its history
 * has the same form as later refunds.
 */
import { scanAndPayCharges } from '../../src/rules/charges.ts'
import type { Id } from '../../src/rules/ids.ts'
import { groupBy } from '../../src/rules/lists.ts'
import { rounded } from '../../src/rules/money.ts'
import type { PosTransaction, PosTransactionEntry } from '../../src/services/customer/pointofsale.ts'
import type { AnyTransaction } from '../../src/services/history.ts'
import { publicChannels } from './channels.ts'
import type { Company } from './companies.ts'
import { causes, type Till } from './merchants.ts'

/** What a till adds to the record of a payment. Each refund is a record of its own, which names the payment. */
export interface TillRecord {
  publicChannelId?: Id
  /** Mobile number or id of the employee who handled it */
  clerkId?: string
  clerkName?: string
  cashBackClerkName?: string
  deviceRegMobNo?: string
  updatedDate?: number
  /**
   * What is left of the payment after refunds. Where it is missing, nothing has been refunded and
   * netAmount counts instead.
   */
  balAmt?: number
  categories?: string[]
  mainTransactionId?: Id
  refundDescription?: string
}
export type Booked = AnyTransaction & TillRecord

/** A person who works at a till, with the phone that is used there */
export interface Clerk {
  id: string
  name: string
  role: string
  phone?: string
}

/** The categories into which a till sorts its payments. */
export const categoriesOf = (company: string) =>
  ({ k1: ['Counter', 'Terrace', 'Take away'], k3: ['Counter', 'Cakes', 'Orders'] })[company] ?? ['Counter']

// --- payments as the staff's phones read them

/** The company's part of the fee for cash back */
const SHARE = 0.4
type AtTill = PosTransaction & Pick<TillRecord, 'clerkId'>

function atTill(record: Booked): AtTill {
  // A record keeps just the label and amount of a contribution. Fee and VAT are worked out again
  // from the rates of the cause with that label, one cause per call, so the label must still exist
  // among the causes.
  const contributes = (record.contributes ?? []).map(({ metaDataName, actualAmt: amount }) => {
    const rates = causes.find(({ lableName }) => lableName === metaDataName)!
    const [charged] = scanAndPayCharges({}, { given: [{ ...rates, amount }] }).contributions
    return { metaDataName, amount, kwFees: charged!.fee, vatAmt: charged!.vat, status: record.status! }
  })
  // The record is spread first so that the computed fields replace its own. With cash back fees of
  // 1.50, the company's part is 1.50 * 0.4 = 0.60; without cash back it is 0.
  return {
    ...(record as Booked & PosTransaction),
    updatedDate: record.updatedDate ?? 0,
    balAmt: record.balAmt ?? record.netAmount,
    cashBackRevPartRev: rounded((record.cashBackKWFees ?? 0) * SHARE),
    contributes,
  }
}
/**
 * The transactionId cannot tell the two apart, since a cash back refund repeats that of its
 * payment.
 */
const isRefund = ({ mainTransactionId }: Booked) => mainTransactionId !== undefined

export interface Entry extends PosTransactionEntry {
  mainTransaction: AtTill
  refundTransactions: AtTill[]
  cashBackRefunds: AtTill[]
}

/** The payments at a company's till with their refunds, the latest first. */
export function paymentsAt(transactions: Booked[], company: string, till: Till): Entry[] {
  // Nothing is sorted here: entries keep the order of the list passed in, which therefore has to
  // be the latest first.
  const all = transactions.filter(({ commCustId, type }) => commCustId === company && type === till)
  const refunds = groupBy(all.filter(isRefund), ({ mainTransactionId }) => mainTransactionId)
  return all
    .filter((record) => !isRefund(record))
    .map((record) => {
      // Looked up by text, as an Id need not be a string. A payment without refunds gets two empty
      // lists.
      const own = (refunds.get(String(record.transactionId)) ?? []).map(atTill)
      return {
        mainTransaction: atTill(record),
        refundTransactions: own.filter(({ status }) => status === 'Refunded'),
        cashBackRefunds: own.filter(({ status }) => status === 'cashBackRefund'),
      }
    })
}

// --- what happens to a payment

export const cashBackOf = ({ cashBackAmt = 0, cashBackKWFees = 0, cashBackVatAmt = 0 }: Booked) =>
  rounded(cashBackAmt + cashBackKWFees + cashBackVatAmt)

/**
 * Copies who paid whom and through which channel, but no amounts or state, so that each kind of
 * refund states its own.
 */
const shared = ({ type, commCustId, commCustName, publicChannelId, endUserId, endUserName }: Booked) => ({
  type,
  commCustId,
  commCustName,
  publicChannelId,
  endUserId,
  endUserName,
})

/** The record of an amount that goes back; only that lowers what is left of the payment. */
export function refundAmount(payment: Booked, amount: number, clerk: Clerk, transactionId: string, words?: string) {
  // Changes the payment itself before the record is built, so both show the same remainder.
  // Refunding 10 of 40 leaves 30, and a further 5 leaves 25, because the second refund starts from
  // balAmt.
  payment.balAmt = rounded((payment.balAmt ?? payment.netAmount!) - amount)
  return {
    ...shared(payment),
    id: transactionId,
    transactionId,
    mainTransactionId: payment.transactionId,
    status: 'Refunded' as const,
    refundedAmount: amount,
    netAmount: payment.netAmount,
    balAmt: payment.balAmt,
    refundDescription: words,
    clerkId: clerk.id,
    clerkName: clerk.name,
    deviceRegMobNo: clerk.phone,
  }
}

/** The record of cash back that is returned, with its charges. */
export const refundCashBack = (payment: Booked, clerk: Clerk, id: string, description?: string) => ({
  ...shared(payment),
  id,
  transactionId: payment.transactionId,
  mainTransactionId: payment.transactionId,
  status: 'cashBackRefund' as const,
  cashBackTransId: payment.cashBackTransId,
  cashBackAmt: payment.cashBackAmt,
  cashBackKWFees: payment.cashBackKWFees,
  cashBackVatAmt: payment.cashBackVatAmt,
  paymentAmtWithCashBack: cashBackOf(payment),
  description,
  clerkId: clerk.id,
  clerkName: clerk.name,
  cashBackClerkName: clerk.name,
  deviceRegMobNo: clerk.phone,
})

// --- what the tills of the town took before

const HOUR = 3600
const payers = [
  'Ada Cartwright',
  'Bram Sweeting',
  'Cleo Thurston',
  'Desmond Lightbourn',
  'Edna Albury',
  'Felix Adderley',
  'Gwen Saunders',
  'Hollis Pyfrom',
  'Ivy Cunningham-Featherstonehaugh',
  'Jonah Wells',
]

/** The staff who handled the earlier payments: a manager who has left, and today's clerk. */
const crews: { company: string; till: Till; manager: Clerk; clerk: Clerk }[] = [
  {
    company: 'k1',
    till: 'scanAndPay',
    manager: { id: '12425559001', name: 'Marva Strachan', role: 'manager' },
    clerk: { id: '12425550104', name: 'Dario Moss', role: 'clerk' },
  },
  {
    company: 'k3',
    till: 'prescanAndPay',
    manager: { id: 'odile', name: 'Odile Gibson', role: 'manager', phone: '12425550105' },
    clerk: { id: 'percy', name: 'Percy Bain', role: 'clerk', phone: '12425550105' },
  },
]

/** A few hundred older payments in every state, the latest first. */
export const olderPayments = (companies: Company[], now: number): Booked[] =>
  crews
    .flatMap(({ company: id, till, manager, clerk }) => {
      // Both companies of the crews must be in the list and have a channel of their till's type;
      // otherwise this throws.
      const company = companies.find((one) => one.id === id)!
      const channel = publicChannels(company).find(({ type }) => type === till)!
      return Array.from({ length: 300 }, (_, place) => {
        // The newest payment is 14 hours old, and each next one about 7 hours older. The shift of
        // up to 50 minutes varies the times without changing their order.
        const createdDtTime = now - (place + 2) * 7 * HOUR - (place % 11) * 300
        const given = causes.map((cause, at) => ({ ...cause, amount: place % 5 === 1 && at === 0 ? 5 : 0 }))
        // Spreads the amounts between 5 and 95 without chance, so that each start gives the same
        // ones: place 3 gives 5 + 111 % 90 + 0.75 = 26.75. Every fourth payment takes 20 in cash
        // back.
        const due = scanAndPayCharges(channel, {
          amount: 5 + ((place * 37) % 90) + (place % 4) / 4,
          cashBack: place % 4 === 0 ? 20 : 0,
          given,
        })
        // Places 0 to 2 are pending; 5, 14, 23 and so on are cancelled; the rest are approved.
        const state = place < 3 ? 'pending' : place % 9 === 5 ? 'cancelled' : 'approved'
        const by = state === 'cancelled' || place % 3 ? manager : clerk
        const payment: Booked = {
          id: `${id}old${place}`,
          transactionId: `SP${id}old${place}`,
          type: till,
          status: state,
          balAmt: state === 'cancelled' ? 0 : due.amountWithFee,
          createdDtTime,
          commCustId: id,
          commCustName: company.name,
          publicChannelId: channel.id,
          endUserId: `payer${place % payers.length}`,
          endUserName: payers[place % payers.length]!,
          description: place % 6 ? undefined : 'Thank you for the music!',
          shareAmount: due.amount,
          kwFees: due.fee,
          netAmount: due.amountWithFee,
          cashBackPayment: due.cashBack.amount > 0,
          cashBackAmt: due.cashBack.amount,
          cashBackKWFees: due.cashBack.fee,
          cashBackVatAmt: due.cashBack.vat,
          cashBackTransId: due.cashBack.amount ? `CB${id}old${place}` : undefined,
          contributionModule: due.contributed > 0,
          contributes: due.contributed
            ? given.map(({ lableName, amount }) => ({ metaDataName: lableName, actualAmt: amount }))
            : [],
          paymentAmtWithCashBack: due.total,
          ...(state !== 'pending' && {
            updatedDate: createdDtTime + HOUR / 2,
            clerkId: by.id,
            clerkName: by.name,
            categories: state === 'approved' ? categoriesOf(id).slice(0, place % 3) : undefined,
          }),
        }
        // Refunds happen an hour after their payment. Even the newest payment is older than that,
        // so none lies in the future.
        const later = { createdDtTime: createdDtTime + HOUR }
        const refunds: Booked[] = []
        // Even places are refunded in full, odd ones by a quarter: place 18 goes down to 0, place
        // 11 keeps three quarters.
        if (state === 'approved' && place % 7 === 4) {
          const all = place % 2 === 0
          const amount = all ? payment.netAmount! : rounded(payment.netAmount! / 4)
          refunds.push({ ...refundAmount(payment, amount, manager, `RF${id}old${place}`, 'Wrong order'), ...later })
          // Cash back is refunded separately, so a payment with cash back stays approved even when
          // its whole amount has gone back, as at place 4.
          if (all && !payment.cashBackPayment) payment.status = 'Refunded'
        }
        // Tests state, not payment.status, which the lines above may have changed. Place 8 is the
        // first to match; place 116 gets both kinds of refund.
        if (state === 'approved' && payment.cashBackPayment && place % 3 === 2)
          refunds.push({ ...refundCashBack(payment, manager, `CBR${id}old${place}`), ...later })
        // The payment goes in after refundAmount has lowered its balance. The sort at the end then
        // puts refunds before their payments and mixes the two companies by time.
        return [payment, ...refunds]
      }).flat()
    })
    .sort((a, b) => b.createdDtTime - a.createdDtTime)
