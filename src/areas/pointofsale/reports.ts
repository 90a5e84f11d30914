import { sameId, type Id } from '../../rules/ids'
import { readAmount, readCharge, type Figure } from '../../rules/money'
import type {
  BatchReportTotals,
  CancelledPayment,
  ContributionRecord,
  PosTransaction,
  ReportKind,
} from '../../services/customer/pointofsale'
import { context } from '../../shell/context'
import { listen } from '../../shell/events'
import type { Screen } from './states'
import type { Till } from './tills'

declare module '../../shell/context' {
  interface AppContext {
    /** The report on show at a point of sale, or what a search for payments found there */
    PosReport: PosReport | undefined
  }
}

// --- what is asked, and what comes back

/** The choices on a report's filter: all that the server is asked, also for further pages. */
export interface Question {
  /** "all", or the id of a member; undefined until one was chosen */
  member?: string
  memberName?: string
  /** Epoch seconds; absent while no period was chosen */
  start?: number
  end?: number
  /** The period as it is shown */
  from?: string
  to?: string
  /** One of the report's choices */
  type: string
  /** The text to search for, in the field that is searched; the other one is null */
  transactionId?: string | null
  endUserName?: string | null
  /** True after SEARCH, which ignores period and type */
  searchOnly?: boolean
  /** What has caused a batch report, if not SUBMIT: another member, another type, or opening its payments */
  occasion?: 'member' | 'type' | 'details'
}

/** A payment with its refunds, or a contribution, which has none. */
export interface Row {
  mainTransaction: Pick<PosTransaction, 'transactionId' | 'endUserName' | 'status' | 'createdDtTime' | 'updatedDate'> &
    Partial<PosTransaction> &
    Partial<Pick<ContributionRecord, 'metaDataName' | 'actualAmt'>>
  refundTransactions?: PosTransaction[]
  cashBackRefunds?: PosTransaction[]
}

export interface Reply {
  /** How many payments had ended when it was asked for; absent in replies that are not kept */
  after?: number
  rows: Row[]
  totals: Partial<BatchReportTotals>
}

export interface PosReport {
  company: Id
  /** The filter that the report began with */
  filter: Screen
  kind: Till['kind']
  question: Question
  /** Undefined after a failure, and once it is old */
  reply?: Reply
}

/** Payments that have ended since the app began */
let ended = 0
listen('settled', () => ended++)

/** A reply that still holds: one that was asked for before a payment has ended may lack it, or its refund. */
export const upToDate = (reply?: Reply) => (reply?.after === ended ? reply : undefined)

type Reported = Partial<BatchReportTotals> &
  Partial<Record<'payments' | 'premiumPayments', Row[]>> &
  Partial<Record<'cancelledPayments' | 'premiumCancelPayments', CancelledPayment[]>>

/** Reads the rows of a reply; the two points of sale have different names for them. */
async function replyOf(asked: Promise<Reported>): Promise<Reply> {
  const after = ended
  const totals = await asked
  const cancelled = totals.cancelledPayments ?? totals.premiumCancelPayments
  const payments = totals.payments ?? totals.premiumPayments ?? []
  return { after, totals, rows: cancelled?.map((payment) => ({ ...payment, mainTransaction: payment })) ?? payments }
}
const withoutTotals = async (rows: Promise<Row[]>): Promise<Reply> => ({
  after: ended,
  totals: {},
  rows: await rows,
})

// --- which payments are shown, and in which order

const latest = (refunds: PosTransaction[] = []) =>
  refunds.length ? Math.max(...refunds.map(({ createdDtTime }) => createdDtTime ?? 0)) : undefined
export const processed = ({ mainTransaction }: Row) => mainTransaction.updatedDate || undefined
export const refunded = ({ refundTransactions }: Row) => latest(refundTransactions)
export const cashBackRefunded = ({ cashBackRefunds }: Row) => latest(cashBackRefunds)

const handled = ({ mainTransaction: { status } }: Row) => status !== 'pending'
const accepted = (row: Row) => handled(row) && row.mainTransaction.status !== 'cancelled'
const gaveCashBack = (row: Row) => accepted(row) && row.mainTransaction.cashBackPayment === true
const earned = (row: Row) => gaveCashBack(row) && row.mainTransaction.cashBackRevPartRev! > 0

/** How a list shows its rows. */
export interface View {
  draws?: (row: Row) => boolean
  /**
   * The time by which rows are sorted, newest first, those without one at the top; undefined keeps the server's order
   */
  by?: (row: Row) => number | undefined
  /** The dates of refunds on a card: 0 none, 1 refunds, 2 cash-back refunds too */
  dates: 0 | 1 | 2
}

interface ReportType extends View {
  /** The name on the filters; other screens show the key */
  label: string
  /** The word for this type in the titles of reports */
  word: string
  asks: ReportKind
  /** What the company must offer for this type to be listed */
  needs?: Needs
}
export type Needs = 'cashBack' | 'contributions'

export const types = {
  ALL: { label: 'Full Report', word: 'Transactions', asks: 'transaction', draws: handled, by: processed, dates: 1 },
  'Contribution Transactions': {
    label: 'Contribution Transactions',
    word: 'Contribution Transactions',
    asks: 'transaction',
    needs: 'contributions',
    draws: (row) => accepted(row) && row.mainTransaction.contributionModule === true,
    by: processed,
    dates: 1,
  },
  Refunds: {
    label: 'Refunds Report',
    word: 'Refunds',
    asks: 'refund',
    draws: (row) => handled(row) && refunded(row) !== undefined,
    by: refunded,
    dates: 1,
  },
  Revenue: {
    label: 'Revenue Report',
    word: 'Cashback',
    asks: 'revenue',
    needs: 'cashBack',
    draws: earned,
    by: cashBackRefunded,
    dates: 2,
  },
  Cashback: {
    label: 'Cash Back Report',
    word: 'Cashback',
    asks: 'cashback',
    needs: 'cashBack',
    draws: gaveCashBack,
    by: cashBackRefunded,
    dates: 2,
  },
  'Cancelled Transactions': {
    label: 'Cancelled Transactions Report',
    word: 'Cancelled Transactions',
    asks: 'cancelled',
    draws: ({ mainTransaction }) => mainTransaction.status === 'cancelled',
    by: processed,
    dates: 1,
  },
} satisfies Record<string, ReportType>
export type TypeName = keyof typeof types
export const typeOf = ({ type }: Question): ReportType => types[type as TypeName]
const wantsContributions = ({ type }: Question) => type === 'Contribution Transactions'

/** The member and the period of a report. */
const ofMember = (commCustId: Id, { member = 'all', start, end }: Question) => ({
  commCustId,
  member,
  startDate: start,
  endDate: end,
})

// --- the batch report, which is asked for from four places

export function askBatch(till: Till, company: Id, question: Question) {
  const { type, occasion = 'submit' } = question
  const { asks, needs } = typeOf(question)
  const ofCashBack = { submit: asks, member: asks, type: 'transaction', details: 'cashback' } as const
  const kind = needs === 'cashBack' ? ofCashBack[occasion] : asks
  const tells =
    occasion === 'type'
      ? type === 'Contribution Transactions'
      : till.tellsContributions && !(occasion === 'submit' && kind === 'refund')
  // without a chosen period, SUBMIT leaves the dates out, and later calls send null
  const asked = ofMember(company, question)
  const { startDate = null, endDate = null } = asked
  const period = occasion === 'submit' ? {} : { startDate, endDate }
  const contributionModule = tells ? wantsContributions(question) : undefined
  return replyOf(till.batch({ ...asked, ...period, kind, contributionModule }))
}

// --- the reports

type Line = [label: string, amount: Figure]
interface Choices {
  label?: string
  needs?: Needs
  options: { value: string; label: string; needs?: Needs }[]
}

interface Report {
  /** The screen that SUBMIT opens, and the list of payments if that is another screen */
  opens: Screen
  list?: Screen
  payment?: Screen
  /** The prompt of the choice of members; with a "*" one must be chosen */
  members?: 'Select Member' | 'Select Member*' | 'Select Manager*'
  /** The period has days without times */
  days?: true
  /** Has a search field; "alone" adds a button that searches without the other choices */
  searches?: 'with the rest' | 'alone'
  choices?: Choices
  /** The list opens after a failure too, and offers another try there */
  opensAnyway?: true
  /** Records on a page; without it the report comes whole */
  limit?: number
  ask: (till: Till, company: Id, question: Question, page: number) => Promise<Reply>
  /** The text in the title bar, or above the rows if it names the member */
  title?: (question: Question) => string
  heading?: (question: Question) => string
  view: (question: Question) => View
  /** Rows are shown only if this total is above zero */
  total?: (totals: Partial<BatchReportTotals>, question: Question) => Figure
  /** The lines above the rows; the first one serves as `total` */
  banner?: (totals: Partial<BatchReportTotals>, question: Question) => Line[]
  empty: string
}

const kindsOfReport: Choices = {
  options: Object.entries(types as Record<string, ReportType>).map(([value, { label, needs }]) => ({
    value,
    label,
    needs,
  })),
}
const forMember =
  (words: string) =>
  ({ memberName }: Question) =>
    `${words} - ${memberName}`
const less = (amount: Figure, ...charges: Figure[]) =>
  charges.reduce<number>((rest, charge) => rest - readCharge(charge), readAmount(amount))

/** The reports of a point of sale, by the filter that each begins with. */
export const reports: { [Filter in Screen]?: Report } = {
  postransactionfilter: {
    opens: 'pos',
    payment: 'posedit',
    days: true,
    searches: 'with the rest',
    opensAnyway: true,
    limit: 100,
    ask: (till, commCustId, { transactionId, endUserName, start: startDate, end: endDate }, page) =>
      withoutTotals(till.search({ commCustId, page, limit: 100, transactionId, endUserName, startDate, endDate })),
    title: ({ from }) => (from ? 'Transactions by Date' : 'Transactions'),
    view: () => ({ dates: 2 }),
    empty: 'No Transactions Found',
  },
  posbatchreport: {
    opens: 'posbatchreportgen',
    list: 'posbatchreportdetails',
    payment: 'poseditbatch',
    members: 'Select Member*',
    choices: kindsOfReport,
    opensAnyway: true,
    ask: askBatch,
    total: ({ totalRefundProcessed }, { type }) => (type === 'Refunds' ? totalRefundProcessed : undefined),
    view: (question) => ({
      ...typeOf(question),
      // payments that have only cash-back refunds are listed too
      ...(question.type === 'Refunds' && {
        draws: (row) => handled(row) && (refunded(row) ?? cashBackRefunded(row)) !== undefined,
      }),
    }),
    empty: 'No Transactions Found',
  },
  posreport: {
    opens: 'posreportlist',
    payment: 'posreportlistdetails',
    members: 'Select Member',
    searches: 'alone',
    choices: kindsOfReport,
    opensAnyway: true,
    limit: 1000,
    ask(till, commCustId, question, page) {
      const { member, transactionId, endUserName, start, end, searchOnly } = question
      const sought = { commCustId, member, page, limit: 1000, transactionId, endUserName, kind: typeOf(question).asks }
      return withoutTotals(
        till.report(
          searchOnly
            ? { ...sought, startDate: 0, endDate: 0 }
            : { ...sought, startDate: start, endDate: end, contributionModule: wantsContributions(question) },
        ),
      )
    },
    title: (question) => `Reports - ${typeOf(question).word}`,
    view: typeOf,
    empty: 'No Transactions Found',
  },
  myrefundsfilter: {
    opens: 'myrefundsdatalist',
    payment: 'poseditmyrefunds',
    members: 'Select Manager*',
    choices: {
      label: 'Refunds :',
      needs: 'cashBack',
      options: [
        { value: 'scanandpayrefund', label: '$can & Pay Refund' },
        { value: 'cashbackrefund', label: 'CASH Back Refund' },
      ],
    },
    ask: (till, company, question) =>
      replyOf(
        (question.type === 'cashbackrefund' ? till.managerCashBack : till.managerRefunds)(ofMember(company, question)),
      ),
    heading: (question) =>
      forMember(question.type === 'cashbackrefund' ? 'Manager CASH Back Refunds' : 'Manager $can & Pay Refunds')(
        question,
      ),
    view: () => ({ by: refunded, dates: 2 }),
    banner: (
      { totalRefundProcessed, totalCashBackRefundAmt, totalCashBackRefundCC, totalCashBackRefundVat },
      { type },
    ) =>
      type === 'cashbackrefund'
        ? [
            ['CASH Back Refunds:', less(totalCashBackRefundAmt, totalCashBackRefundCC, totalCashBackRefundVat)],
            ['Convenience Fees Refunds:', readCharge(totalCashBackRefundCC)],
            ['VAT Refunds:', readCharge(totalCashBackRefundVat)],
          ]
        : [['$can & Pay Refunds:', totalRefundProcessed]],
    empty: 'No Refunds Found',
  },
  poscancelledfilter: {
    opens: 'poscancelledlist',
    payment: 'poseditcancelled',
    members: 'Select Manager*',
    ask: (till, company, question) => replyOf(till.cancelled(ofMember(company, question))),
    heading: forMember('Cancelled Transactions'),
    view: () => ({ by: processed, dates: 0 }),
    banner: ({ totalCancelledAmount }) => [['Total Cancelled Transactions Processed :', totalCancelledAmount]],
    empty: 'No Cancelled Transactions Found',
  },
  poscashbackfilter: {
    opens: 'poscashbacklist',
    payment: 'poseditcashback',
    members: 'Select Member*',
    ask: (till, company, question) => replyOf(till.batch({ ...ofMember(company, question), kind: 'cashback' })),
    heading: forMember('CASH Back Reports'),
    view: () => ({ draws: gaveCashBack, by: processed, dates: 2 }),
    banner: ({ totalCashBackAmt, totalCashBackCC, totalCashBackVat }) => [
      ['Total CASH Back Processed:', totalCashBackAmt],
      ['Convenience Fee Processed:', readCharge(totalCashBackCC)],
      ['Convenience VAT Processed:', readCharge(totalCashBackVat)],
    ],
    empty: 'No CASH Back Reports Found',
  },
  posrevenuefilter: {
    opens: 'posrevenuelist',
    payment: 'poseditrevenue',
    members: 'Select Member*',
    ask: (till, company, question) => replyOf(till.batch({ ...ofMember(company, question), kind: 'revenue' })),
    heading: forMember('Revenue Reports'),
    view: () => ({ draws: earned, by: processed, dates: 2 }),
    banner: ({ totalRevPartRev }) => [['Total Revenue Processed :', totalRevPartRev]],
    empty: 'No Revenue Reports Found',
  },
  poscontributemodule: {
    opens: 'poscontributemodulelist',
    members: 'Select Member*',
    choices: {
      label: 'Transaction Type :',
      options: [
        { value: 'approved', label: 'Approved' },
        { value: 'cancelled', label: 'Cancelled' },
      ],
    },
    ask: (till, company, question) =>
      withoutTotals(
        till
          .contributions({ ...ofMember(company, question), status: question.type as 'approved' | 'cancelled' })
          .then((records) => records.map((mainTransaction) => ({ mainTransaction }))),
      ),
    heading: (question) => forMember(`Contribution Transactions - ${question.type}`)(question),
    view: () => ({ by: ({ mainTransaction }) => mainTransaction.createdDtTime, dates: 0 }),
    empty: 'No Contribution Transactions Found',
  },
}

/** The report whose payments or totals a screen shows. */
export const reportOf = (screen: Screen) =>
  (Object.keys(reports) as Screen[])
    .map((filter) => ({ filter, ...reports[filter]! }))
    .find(({ opens, list }) => [opens, list].includes(screen))!

/** The loaded report of this company and filter; undefined if another one was loaded last. */
export function heldReport(till: Till, company: Id, filter: Screen) {
  const held = context.PosReport
  if (held?.kind !== till.kind || held.filter !== filter || !sameId(held.company, company)) return undefined
  held.reply = upToDate(held.reply)
  return held
}

/** Whether the company on show has what a choice needs. */
export const offered = ({ needs }: { needs?: Needs }) =>
  !needs ||
  { cashBack: context.ScanandpayCashbackstatus, contributions: context.ScanandpayContributestatus }[needs] === true
