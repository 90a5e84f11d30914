import { sameId, type Id } from '../../rules/ids'
import type {
  BatchReportTotals,
  CancelledPayment,
  ContributionRecord,
  PosTransaction,
  ReportKind,
} from '../../services/customer/pointofsale'
import { context } from '../../shell/context'
import type { Screen } from './states'
import type { Till } from './tills'

declare module '../../shell/context' {
  interface AppContext {
    /** The report on show at a point of sale, or what a search for payments found there */
    PosReport: PosReport | undefined
  }
}

// --- what is asked, and what comes back

/** What was chosen on a report's filter. What the server is asked, and told again for further pages, is all here. */
export interface Question {
  /** "all", or the id of a member; undefined until one was chosen */
  member?: string
  memberName?: string
  /** Epoch seconds; absent while no period was chosen */
  start?: number
  end?: number
  /** The same as it is shown */
  from?: string
  to?: string
  /** One of the report's choices */
  type: string
  /** A text to search for, and where; null where it is the other one */
  transactionId?: string | null
  endUserName?: string | null
  /** SEARCH asks without regard to period and type */
  searchOnly?: boolean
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
  rows: Row[]
  totals: Partial<BatchReportTotals>
}

export interface PosReport {
  company: Id
  /** The filter that it came from */
  filter: Screen
  kind: Till['kind']
  question: Question
  /** Nothing after a failure */
  reply?: Reply
}

type Reported = Partial<BatchReportTotals> &
  Partial<Record<'payments' | 'premiumPayments', Row[]>> &
  Partial<Record<'cancelledPayments' | 'premiumCancelPayments', CancelledPayment[]>>

/** Points of sale name the rows of their replies differently. */
async function replyOf(asked: Promise<Reported>): Promise<Reply> {
  const totals = await asked
  const cancelled = totals.cancelledPayments ?? totals.premiumCancelPayments
  const payments = totals.payments ?? totals.premiumPayments ?? []
  return { totals, rows: cancelled?.map((payment) => ({ ...payment, mainTransaction: payment })) ?? payments }
}
const withoutTotals = async (rows: Promise<Row[]>): Promise<Reply> => ({ totals: {}, rows: await rows })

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
  /** The time that orders them, newest first and those without one before all; else they stay as they came */
  by?: (row: Row) => number | undefined
  /** How many kinds of refunds a card dates: none, refunds, cash-back refunds too */
  dates: 0 | 1 | 2
}

interface ReportType extends View {
  /** On the filters; elsewhere its name says it */
  label: string
  /** In the title of what the reports found */
  word: string
  asks: ReportKind
  /** What the company must offer */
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

/** What a call of the batch report follows: SUBMIT, another member, another type, or the look at its payments. */
export type Occasion = 'submit' | 'member' | 'type' | 'details'

export function askBatch(till: Till, company: Id, question: Question, occasion: Occasion) {
  const { type } = question
  const { asks, needs } = typeOf(question)
  const ofCashBack = { submit: asks, member: asks, type: 'transaction', details: 'cashback' } as const
  const kind = needs === 'cashBack' ? ofCashBack[occasion] : asks
  const tells =
    occasion === 'type'
      ? type === 'Contribution Transactions'
      : till.tellsContributions && !(occasion === 'submit' && kind === 'refund')
  // a period that was not chosen is left out at first, and empty later
  const asked = ofMember(company, question)
  const { startDate = null, endDate = null } = asked
  const period = occasion === 'submit' ? {} : { startDate, endDate }
  const contributionModule = tells ? wantsContributions(question) : undefined
  return replyOf(till.batch({ ...asked, ...period, kind, contributionModule }))
}

// --- the reports

type Line = [label: string, amount: unknown]
interface Choices {
  label?: string
  needs?: Needs
  options: { value: string; label: string; needs?: Needs }[]
}

interface Report {
  /** What SUBMIT opens, and the list with the payments, if that is another screen */
  opens: Screen
  list?: Screen
  payment?: Screen
  /** Whom it can be asked for; a prompt with a "*" wants an answer */
  members?: 'Select Member' | 'Select Member*' | 'Select Manager*'
  /** The period has days alone */
  days?: true
  /** Has a text to search for; with "alone" also a button that asks for nothing else */
  searches?: 'with the rest' | 'alone'
  choices?: Choices
  /** The list opens after a failure too, and offers another try there */
  opensAnyway?: true
  /** Records on a page; without it the report comes whole */
  limit?: number
  ask: (till: Till, company: Id, question: Question, page: number) => Promise<Reply>
  /** In the title bar, or above the rows where it names the member */
  title?: (question: Question) => string
  heading?: (question: Question) => string
  view: (question: Question) => View
  /** Rows are there only while this is above zero */
  total?: (totals: Partial<BatchReportTotals>, question: Question) => unknown
  /** The lines above the rows, of which the first is such a total */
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
const less = (amount: unknown, ...parts: unknown[]) =>
  parts.reduce<number>((rest, part) => rest - Number(part), Number(amount))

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
    ask: (till, company, question) => askBatch(till, company, question, 'submit'),
    total: ({ totalRefundProcessed }, { type }) => (type === 'Refunds' ? totalRefundProcessed : undefined),
    view: (question) => ({
      ...typeOf(question),
      // payments with cash-back refunds alone belong to this one too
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
            ['Convenience Fees Refunds:', totalCashBackRefundCC],
            ['VAT Refunds:', totalCashBackRefundVat],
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
      ['Convenience Fee Processed:', totalCashBackCC],
      ['Convenience VAT Processed:', totalCashBackVat],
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

/** The report that a screen shows the payments or the totals of. */
export const reportOf = (screen: Screen) =>
  (Object.keys(reports) as Screen[])
    .map((filter) => ({ filter, ...reports[filter]! }))
    .find(({ opens, list }) => [opens, list].includes(screen))!

/** What a report found, for the screen that shows it: nothing where it belongs to another company or report. */
export function heldReport(till: Till, company: Id, filter: Screen) {
  const held = context.PosReport
  return held && held.kind === till.kind && held.filter === filter && sameId(held.company, company) ? held : undefined
}

/** Whether the company on show has what a choice needs. */
export const offered = ({ needs }: { needs?: Needs }) =>
  !needs ||
  { cashBack: context.ScanandpayCashbackstatus, contributions: context.ScanandpayContributestatus }[needs] === true
