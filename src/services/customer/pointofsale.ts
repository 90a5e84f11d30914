import type { Id } from '../../rules/ids'
import { context } from '../../shell/context'
import { ask, fill, get, getList, main, post, postList, put, unread } from '../http'
import type { Picture } from '../records'
import { routes } from '../routes'
import { userLocation } from '../sender'

/** The point of sale that a company offers to the signed-in member of its staff. */
export interface PosChannel {
  id: Id
  commCustId: Id
  lableName: string
  listViewImg: Picture
  categories: { id: Id; categoryName: string }[]
}

/** Any role but "clerk" is a manager. */
export interface PosMember extends PosChannel {
  member: { posId: Id; role: string }
}

export interface PremiumEmployee {
  empId: Id
  commCustId: Id
  empName: string
}

/** A payment that a company received, or a refund of one. */
export interface PosTransaction {
  id?: Id
  transactionId: Id
  /** On a refund: the payment */
  mainTransactionId?: Id
  commCustId: Id
  commCustName: string
  publicChannelId: Id
  endUserId: Id
  endUserName: string
  /** "pending", "approved", "cancelled", "Refunded" or "cashBackRefund" */
  status: string
  /** Epoch seconds */
  createdDtTime: number
  /** When it was processed or cancelled; 0 while pending */
  updatedDate: number
  netAmount: number
  /** Above 0 only with cash back */
  paymentAmtWithCashBack?: number
  /** What can still be refunded */
  balAmt?: number
  refundedAmount?: number
  cashBackPayment?: boolean
  cashBackTransId?: Id
  cashBackAmt?: number
  cashBackKWFees?: number
  cashBackVatAmt?: number
  cashBackRevPartRev?: number
  contributionModule?: boolean
  contributes?: { metaDataName: string; amount: number; kwFees: number; vatAmt: number; status: string }[]
  /** Names */
  categories?: string[]
  clerkName?: string
  cashBackClerkName?: string
  deviceRegMobNo?: string
  description?: string
  refundDescription?: string
}

interface Refunds {
  refundTransactions?: PosTransaction[]
  cashBackRefunds?: PosTransaction[]
}

export interface PosTransactionEntry extends Refunds {
  mainTransaction: PosTransaction
}

/** A sum; it may arrive as text. */
type Total = number | string

/** Reports carry their rows under one name for the normal point of sale and another for the premium one. */
type Normal = { payments: PosTransactionEntry[] }
type Premium = { premiumPayments: PosTransactionEntry[] }

export interface RefundTotals {
  totalRefundProcessed: Total
}

export interface CancelledTotal {
  totalCancelledAmount: Total
}

/** A cancelled payment brings its refunds along. */
export type CancelledPayment = PosTransaction & Refunds

export interface CashBackRefundTotals {
  totalCashBackRefundAmt: Total
  totalCashBackRefundCC: Total
  totalCashBackRefundVat: Total
}

export interface BatchReportTotals extends RefundTotals, CancelledTotal, CashBackRefundTotals {
  totalTransProcessed: Total
  totalCashBackAmt: Total
  totalCashBackCC: Total
  totalCashBackVat: Total
  totalRevPartRev: Total
  contributes?: { metaDataName: string; amount: Total; conCC: Total; vatAmt: Total }[]
}

export interface ContributionRecord {
  transactionId: Id
  endUserName: string
  metaDataName: string
  actualAmt: number
  status: string
  /** Epoch seconds */
  createdDtTime: number
  updatedDate: number
}

export type ReportKind = 'transaction' | 'refund' | 'revenue' | 'cashback' | 'cancelled'

/** Epoch seconds; nothing while no range was picked */
type Time = number | null | undefined
/** Null where something else is searched for, absent where nothing was typed */
type Searched = Id | null | undefined

interface Report {
  commCustId: Id
  member: Id
  startDate?: Time
  endDate?: Time
}

interface Search {
  commCustId: Id
  page: number
  limit: number
  transactionId?: Searched
  endUserName?: Searched
  startDate?: Time
  endDate?: Time
}

interface ReportType {
  kind: ReportKind
  /** Whether contributions alone are wanted; left out by some requests */
  contributionModule?: boolean
}

/** What a report's kind asks for besides its range and its member. */
function ofKind(kind: ReportKind, contributionModule?: boolean) {
  if (kind === 'revenue' || kind === 'cashback') return { cashBackPayment: true }
  if (kind === 'cancelled') return { cashBackPayment: false, status: 'cancelled' }
  return { cashBackPayment: false, contributionModule }
}

/** How a report names its member, who is "all", a mobile number, or on the premium side an employee's id. */
type MemberKey = 'clerkMobileNum' | 'cashBackClerkMobileNum' | 'clerkId'

const managerReport =
  <Reply>(resource: string, memberKey: MemberKey) =>
  ({ member, ...asked }: Report) =>
    ask<Reply>(main`mobileApp/${resource}`, { ...asked, [memberKey]: member })

const contributions =
  (module: 'ScanAndPay' | 'PremiumScanPay', memberKey: MemberKey) =>
  ({ member, ...asked }: Report & { status: 'approved' | 'cancelled' }) =>
    postList<ContributionRecord>(main`mobileappext/contributions/commCustId/${asked.commCustId}`, {
      ...asked,
      [memberKey]: member,
      module,
    })

const batchReport =
  <Rows>(resource: string, memberKey: MemberKey) =>
  ({ commCustId, member, kind, contributionModule, ...period }: Report & ReportType) =>
    ask<BatchReportTotals & Rows>(main`mobileApp/${resource}/commCustId/${commCustId}/transType/${kind}`, {
      ...period,
      clerkName: null,
      transactionId: null,
      [memberKey]: member,
      ...ofKind(kind, contributionModule),
    })

const paymentPages = (resource: string) => (commCustId: Id, page: number, limit: number) =>
  getList<PosTransactionEntry>(
    main`mobileApp/${resource}/commCustId/${commCustId}?page=${page}&limit=${limit}&order=desc&orderBy=createdDtTime`,
  )

const paymentSearch =
  (resource: string) =>
  ({ commCustId, page, limit, ...sought }: Search) =>
    postList<PosTransactionEntry>(
      main`mobileApp/${resource}/commCustId/${commCustId}/transType/transaction?page=${page}&limit=${limit}&order=desc&orderBy=createdDtTime`,
      { ...sought, clerkName: null, endUserMobileNum: null },
    )

/** Refunds have a list and an order of their own; all other kinds share one, unlike in the batch report. */
const filteredReport =
  (resource: string, memberKey: MemberKey) =>
  ({ commCustId, page, limit, member, kind, contributionModule, ...sought }: Search & ReportType & { member?: Id }) => {
    const [list, orderBy] = kind === 'refund' ? ['refund', 'createdDtTime'] : ['transaction', 'updatedDate']
    return postList<PosTransactionEntry>(
      main`mobileApp/${resource}/commCustId/${commCustId}/transType/${list}?page=${page}&limit=${limit}&order=desc&orderBy=${orderBy}`,
      {
        ...sought,
        clerkName: null,
        endUserMobileNum: null,
        [memberKey]: member,
        ...ofKind(kind, kind === 'refund' ? undefined : contributionModule),
      },
    )
  }

/** Who acts on a premium point of sale; on a normal one it is the app's user. */
interface Employee {
  clerkId: Id
  clerkName: string
}

interface Processing {
  transactionId: Id
  /** Names */
  categories: string[]
}

/** Gives back an amount of a payment, its cash back, or both. What is not given back has empty texts. */
export interface Refund {
  /** The payer */
  endUserId: Id
  commCustId: Id
  publicChannelId: Id
  /** The payment, and how much of it; `scannedPayment` or `premiumPayment` says whether it is given back at all */
  transactionId: Id
  refundedAmount: number | string
  cashBackTransId: Id
  cashBackPayment: boolean
  description?: string
}

/** The app user's own number: on a premium point of sale the phone on which the employee works. */
const ownNumber = () => context.CURRENT_USER?.mobileNum
const clerk = () => ({ clerkMobileNum: ownNumber(), clerkName: context.CURRENT_USER?.endUserName })

/** The point of sale of a company's staff. Its premium twin is for employees who sign in on an app user's phone. */
export const pointOfSale = {
  // who may use it; a failure means nobody
  postscanandpayposmemberchecking: (commCustId: Id, mobNumber: string) =>
    ask<PosMember>(main`mobileApp/validatePOSMember`, { mobNumber, commCustId }),
  postscanandpaypremiumposmemberchecking: (commCustId: Id, mobNumber: string) =>
    ask<PosChannel>(main`mobileApp/validatePOSDevice`, { mobNumber, commCustId }),
  getallposmemberslist: (commCustId: Id, posId: Id) =>
    getList<{ mobNumber: string; endUserName: string; role: string }>(
      fill(routes.getallposmemberslist, { commCustId, posId }),
    ),
  getallposmemberslistpremium: (commCustId: Id, posId: Id) =>
    getList<{ empId: Id; empName: string; role: string; position: number }>(
      fill(routes.getallposmemberslistpremium, { commCustId, posId }),
    ),

  // premium employees
  pemiumposmemlogin: (empId: string, pwd: string, commCustId: Id) =>
    post<Pick<PremiumEmployee, 'empId' | 'empName'>>(main`mobileApp/validatePosMem`, {
      empId,
      pwd,
      commCustId,
      deviceLoggedIn: ownNumber(),
    }),
  premiumscanandpayreset: (empId: Id, commCustId: Id, pwd: string) =>
    put<void>(main`mobileApp/updatePremiumPOSMemPwd`, { empId, commCustId, pwd, deviceLoggedIn: ownNumber() }, unread),
  premiumposlogout: (commCustId: Id, empId: Id) =>
    put<void>(main`mobileApp/premiumPOSMem/logout`, { empId, commCustId, onlinestatus: false }, unread),
  /** Who is signed in on the phone with that number; nobody is an empty list. */
  loginuserdetailspremium: (mobileNum: string, commCustId: Id) =>
    getList<PremiumEmployee>(fill(routes.loginuserdetailspremium, { mobileNum, commCustId })),
  getpremiumempidget: (empId: Id, commCustId: Id) =>
    get<{ role: string; onlineStatus: boolean; status: string; empName: string }>(
      fill(routes.getpremiumempidget, { empId, commCustId }),
    ),

  // payments received
  postransactiongetbyid: (commCustId: Id) =>
    getList<PosTransaction>(fill(routes.postransactiongetbyid, { commCustId })),
  postransactiongetbyidpremium: (commCustId: Id) =>
    getList<PosTransaction>(fill(routes.postransactiongetbyidpremium, { commCustId })),
  postransactiongetbyidwithlimit: paymentPages('scannedPaymentRefundsWithLimit'),
  postransactiongetbyidwithlimitpremium: paymentPages('refundPremiumScannedPaymentWithLimit'),
  searchfiltertransaction: paymentSearch('scanandpaypayments'),
  searchfiltertransactionpremium: paymentSearch('premiumScanPay'),
  scanandpayrefundlist: (commCustId: Id) => getList<PosTransaction>(fill(routes.scanandpayrefundlist, { commCustId })),
  scanandpayrefundlistpremium: (commCustId: Id) =>
    getList<PosTransaction>(fill(routes.scanandpayrefundlistpremium, { commCustId })),

  // processing, cancelling and refunding one
  putfortransactioneditpos: (payment: Processing) =>
    put<void>(main`mobileApp/updateScanAndPayStatus`, { ...payment, ...clerk() }, unread),
  putfortransactioneditpospremium: (payment: Processing & Employee) =>
    put<void>(main`mobileApp/updatePremiumPaymentStatus`, { ...payment, deviceRegMobNo: ownNumber() }, unread),
  cancelledpaymentscanandpay: (payment: { commCustId: Id; publicChannelId: Id; transactionId: Id }) =>
    put<void>(
      main`mobileApp/cancelScannedPayment`,
      { ...payment, endUserId: context.CURRENT_USER?.id, ...clerk(), userLocation: userLocation() },
      unread,
    ),
  cancelledpaymentscanandpaypremium: (payment: { commCustId: Id; transactionId: Id } & Employee) =>
    put<void>(
      main`mobileApp/cancelPremiumScannedPayment`,
      { ...payment, deviceRegMobNo: ownNumber(), userLocation: userLocation() },
      unread,
    ),
  scanandpaycashbakcrefund: (refund: Refund & { scannedPayment: boolean }) =>
    put<void>(
      main`mobileApp/refundScannedPaymentWithCashback`,
      { ...refund, ...clerk(), userLocation: userLocation() },
      unread,
    ),
  scanandpaycashbakcrefundpremium: (refund: Refund & Employee & { premiumPayment: boolean }) =>
    put<void>(
      main`mobileApp/refundPremiumScanPaymentWithCashback`,
      { ...refund, deviceRegMobNo: ownNumber(), userLocation: userLocation() },
      unread,
    ),

  // a manager's reports
  getmyrefundslist: managerReport<RefundTotals & Normal>('scannedPaymentsManagerReport', 'clerkMobileNum'),
  getmyrefundslistpremium: managerReport<RefundTotals & Premium>('premiumScanPayManagerReport', 'clerkId'),
  getmycashbackrefundslist: managerReport<CashBackRefundTotals & Normal>(
    'scannedPayCashBackManagerReport',
    'cashBackClerkMobileNum',
  ),
  getmycashbackrefundslistpremium: managerReport<CashBackRefundTotals & Premium>(
    'premiumCashBackManagerReport',
    'clerkId',
  ),
  getcancelledlist: managerReport<CancelledTotal & { cancelledPayments: CancelledPayment[] }>(
    'scanPayCancelManagerReport',
    'clerkMobileNum',
  ),
  getcancelledlistpremium: managerReport<CancelledTotal & { premiumCancelPayments: CancelledPayment[] }>(
    'premiumCancelManagerReport',
    'clerkId',
  ),
  getcontriutelist: contributions('ScanAndPay', 'clerkMobileNum'),
  getcontriutelistpremium: contributions('PremiumScanPay', 'clerkId'),
  batchreportsearch: batchReport<Normal>('scannedPaymentsBatchReport', 'clerkMobileNum'),
  batchreportsearchpremium: batchReport<Premium>('premiumScanPayBatchReport', 'clerkId'),
  reportsearchfiltertransaction: filteredReport('scanandpaypayments', 'clerkMobileNum'),
  reportsearchfiltertransactionpremium: filteredReport('premiumScanPay', 'clerkId'),
}
