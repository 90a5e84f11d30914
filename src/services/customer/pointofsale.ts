import type { Id } from '../../rules/ids'
import { context } from '../../shell/context'
import { get, main, post, put, unread } from '../http'
import type { Picture } from '../records'
import { addressOf, routes } from '../routes'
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

export interface CashBackRefundTotals {
  totalCashBackRefundAmt: Total
  totalCashBackRefundCC: Total
  totalCashBackRefundVat: Total
}

export interface BatchReportTotals extends RefundTotals, CashBackRefundTotals {
  totalTransProcessed: Total
  totalCancelledAmount: Total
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

/** What a report's kind asks for besides its range and its member. */
function ofKind(kind: ReportKind, contributionModule?: boolean) {
  if (kind === 'revenue' || kind === 'cashback') return { cashBackPayment: true }
  if (kind === 'cancelled') return { cashBackPayment: false, status: 'cancelled' }
  return { cashBackPayment: false, contributionModule }
}

type Search = [transactionId: Id | null, startDate: Time, endDate: Time, endUserName: string | null]

const search = (...[transactionId, startDate, endDate, endUserName]: Search) => ({
  startDate,
  endDate,
  clerkName: null,
  transactionId,
  endUserMobileNum: null,
  endUserName,
})

type FilteredReport = [
  commCustId: Id,
  page: number,
  limit: number,
  ...searched: Search,
  kind: ReportKind,
  contributionModule?: boolean,
]

/** Only refunds have a list and an order of their own here; the batch report has a route for each kind. */
function filteredReport(
  resource: 'scanandpaypayments' | 'premiumScanPay',
  member: { clerkMobileNum: string } | { clerkId: Id },
  ...[commCustId, page, limit, transactionId, startDate, endDate, endUserName, kind, contributionModule]: FilteredReport
) {
  const [list, orderBy] = kind === 'refund' ? ['refund', 'createdDtTime'] : ['transaction', 'updatedDate']
  return post<PosTransactionEntry[]>(
    main`mobileApp/${resource}/commCustId/${commCustId}/transType/${list}?page=${page}&limit=${limit}&order=desc&orderBy=${orderBy}`,
    {
      ...search(transactionId, startDate, endDate, endUserName),
      ...member,
      ...ofKind(kind, kind === 'refund' ? undefined : contributionModule),
    },
  )
}

/** The app user's own number: on a premium point of sale the phone on which the employee works. */
const ownNumber = () => context.CURRENT_USER?.mobileNum
const clerk = () => ({ clerkMobileNum: ownNumber(), clerkName: context.CURRENT_USER?.endUserName })

/**
 * The point of sale of a company's staff. Each call has a premium twin, where an employee signs in on somebody's phone.
 * A member is "all", a mobile number, or on the premium side an employee's id.
 */
export const pointOfSale = {
  // who may use it; a failure means nobody
  postscanandpayposmemberchecking: (commCustId: Id, mobNumber: string) =>
    post<PosMember>(main`mobileApp/validatePOSMember`, { mobNumber, commCustId }),
  postscanandpaypremiumposmemberchecking: (commCustId: Id, mobNumber: string) =>
    post<PosChannel>(main`mobileApp/validatePOSDevice`, { mobNumber, commCustId }),
  getallposmemberslist: (commCustId: Id, posId: Id) =>
    get<{ mobNumber: string; endUserName: string; role: string }[]>(
      addressOf(routes.getallposmemberslist, { commCustId, posId }),
    ),
  getallposmemberslistpremium: (commCustId: Id, posId: Id) =>
    get<{ empId: Id; empName: string; role: string; position: number }[]>(
      addressOf(routes.getallposmemberslistpremium, { commCustId, posId }),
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
    get<PremiumEmployee[]>(addressOf(routes.loginuserdetailspremium, { mobileNum, commCustId })),
  getpremiumempidget: (empId: Id, commCustId: Id) =>
    get<{ role: string; onlineStatus: boolean; status: string; empName: string }>(
      addressOf(routes.getpremiumempidget, { empId, commCustId }),
    ),

  // payments received
  postransactiongetbyid: (commCustId: Id) =>
    get<PosTransaction[]>(addressOf(routes.postransactiongetbyid, { commCustId })),
  postransactiongetbyidpremium: (commCustId: Id) =>
    get<PosTransaction[]>(addressOf(routes.postransactiongetbyidpremium, { commCustId })),
  postransactiongetbyidwithlimit: (commCustId: Id, page: number, limit: number) =>
    get<PosTransactionEntry[]>(
      main`mobileApp/scannedPaymentRefundsWithLimit/commCustId/${commCustId}?page=${page}&limit=${limit}&order=desc&orderBy=createdDtTime`,
    ),
  postransactiongetbyidwithlimitpremium: (commCustId: Id, page: number, limit: number) =>
    get<PosTransactionEntry[]>(
      main`mobileApp/refundPremiumScannedPaymentWithLimit/commCustId/${commCustId}?page=${page}&limit=${limit}&order=desc&orderBy=createdDtTime`,
    ),
  searchfiltertransaction: (commCustId: Id, page: number, limit: number, ...searched: Search) =>
    post<PosTransactionEntry[]>(
      main`mobileApp/scanandpaypayments/commCustId/${commCustId}/transType/transaction?page=${page}&limit=${limit}&order=desc&orderBy=createdDtTime`,
      search(...searched),
    ),
  searchfiltertransactionpremium: (commCustId: Id, page: number, limit: number, ...searched: Search) =>
    post<PosTransactionEntry[]>(
      main`mobileApp/premiumScanPay/commCustId/${commCustId}/transType/transaction?page=${page}&limit=${limit}&order=desc&orderBy=createdDtTime`,
      search(...searched),
    ),
  scanandpayrefundlist: (commCustId: Id) =>
    get<PosTransaction[]>(addressOf(routes.scanandpayrefundlist, { commCustId })),
  scanandpayrefundlistpremium: (commCustId: Id) =>
    get<PosTransaction[]>(addressOf(routes.scanandpayrefundlistpremium, { commCustId })),

  // processing, cancelling and refunding one
  putfortransactioneditpos: (transactionId: Id, categories: string[]) =>
    put<void>(main`mobileApp/updateScanAndPayStatus`, { transactionId, ...clerk(), categories }, unread),
  putfortransactioneditpospremium: (transactionId: Id, clerkId: Id, clerkName: string, categories: string[]) =>
    put<void>(
      main`mobileApp/updatePremiumPaymentStatus`,
      { transactionId, clerkId, clerkName, categories, deviceRegMobNo: ownNumber() },
      unread,
    ),
  cancelledpaymentscanandpay: (
    endUserId: Id,
    commCustId: Id,
    publicChannelId: Id,
    clerkMobileNum: string,
    clerkName: string,
    transactionId: Id,
  ) =>
    put<void>(
      main`mobileApp/cancelScannedPayment`,
      {
        endUserId,
        commCustId,
        publicChannelId,
        userLocation: userLocation(),
        clerkMobileNum,
        clerkName,
        transactionId,
      },
      unread,
    ),
  cancelledpaymentscanandpaypremium: (
    _endUserId: Id,
    commCustId: Id,
    _publicChannelId: Id,
    clerkId: Id,
    clerkName: string,
    transactionId: Id,
  ) =>
    put<void>(
      main`mobileApp/cancelPremiumScannedPayment`,
      {
        commCustId,
        clerkId,
        clerkName,
        userLocation: userLocation(),
        deviceRegMobNo: ownNumber(),
        transactionId,
      },
      unread,
    ),
  /** Refunds the payment, its cash back or both; what is not refunded has empty texts and a false flag. */
  scanandpaycashbakcrefund: (
    endUserId: Id,
    commCustId: Id,
    publicChannelId: Id,
    cashBackTransId: Id,
    description: string,
    transactionId: Id,
    refundedAmount: number | string,
    scannedPayment: boolean,
    cashBackPayment: boolean,
  ) =>
    put<void>(
      main`mobileApp/refundScannedPaymentWithCashback`,
      {
        endUserId,
        commCustId,
        publicChannelId,
        transactionId,
        refundedAmount,
        userLocation: userLocation(),
        ...clerk(),
        cashBackTransId,
        description,
        scannedPayment,
        cashBackPayment,
      },
      unread,
    ),
  scanandpaycashbakcrefundpremium: (
    endUserId: Id,
    commCustId: Id,
    publicChannelId: Id,
    cashBackTransId: Id,
    description: string,
    clerkId: Id,
    clerkName: string,
    transactionId: Id,
    refundedAmount: number | string,
    premiumPayment: boolean,
    cashBackPayment: boolean,
  ) =>
    put<void>(
      main`mobileApp/refundPremiumScanPaymentWithCashback`,
      {
        endUserId,
        commCustId,
        publicChannelId,
        transactionId,
        refundedAmount,
        userLocation: userLocation(),
        clerkId,
        clerkName,
        cashBackTransId,
        description,
        premiumPayment,
        cashBackPayment,
        deviceRegMobNo: ownNumber(),
      },
      unread,
    ),

  // a manager's reports
  getmyrefundslist: (commCustId: Id, clerkMobileNum: string, startDate?: Time, endDate?: Time) =>
    post<RefundTotals & Normal>(main`mobileApp/scannedPaymentsManagerReport`, {
      commCustId,
      clerkMobileNum,
      startDate,
      endDate,
    }),
  getmyrefundslistpremium: (commCustId: Id, clerkId: Id, startDate?: Time, endDate?: Time) =>
    post<RefundTotals & Premium>(main`mobileApp/premiumScanPayManagerReport`, {
      commCustId,
      clerkId,
      startDate,
      endDate,
    }),
  getmycashbackrefundslist: (commCustId: Id, cashBackClerkMobileNum: string, startDate?: Time, endDate?: Time) =>
    post<CashBackRefundTotals & Normal>(main`mobileApp/scannedPayCashBackManagerReport`, {
      commCustId,
      cashBackClerkMobileNum,
      startDate,
      endDate,
    }),
  getmycashbackrefundslistpremium: (commCustId: Id, clerkId: Id, startDate?: Time, endDate?: Time) =>
    post<CashBackRefundTotals & Premium>(main`mobileApp/premiumCashBackManagerReport`, {
      commCustId,
      clerkId,
      startDate,
      endDate,
    }),
  getcancelledlist: (commCustId: Id, clerkMobileNum: string, startDate?: Time, endDate?: Time) =>
    post<{ totalCancelledAmount: Total; cancelledPayments: (PosTransaction & Refunds)[] }>(
      main`mobileApp/scanPayCancelManagerReport`,
      { commCustId, clerkMobileNum, startDate, endDate },
    ),
  getcancelledlistpremium: (commCustId: Id, clerkId: Id, startDate?: Time, endDate?: Time) =>
    post<{ totalCancelledAmount: Total; premiumCancelPayments: (PosTransaction & Refunds)[] }>(
      main`mobileApp/premiumCancelManagerReport`,
      { commCustId, clerkId, startDate, endDate },
    ),
  getcontriutelist: (
    commCustId: Id,
    clerkMobileNum: string,
    startDate?: Time,
    endDate?: Time,
    status: 'approved' | 'cancelled' = 'approved',
  ) =>
    post<ContributionRecord[]>(main`mobileappext/contributions/commCustId/${commCustId}`, {
      commCustId,
      clerkMobileNum,
      startDate,
      endDate,
      module: 'ScanAndPay',
      status,
    }),
  getcontriutelistpremium: (
    commCustId: Id,
    clerkId: Id,
    startDate?: Time,
    endDate?: Time,
    status: 'approved' | 'cancelled' = 'approved',
  ) =>
    post<ContributionRecord[]>(main`mobileappext/contributions/commCustId/${commCustId}`, {
      commCustId,
      clerkId,
      startDate,
      endDate,
      module: 'PremiumScanPay',
      status,
    }),
  batchreportsearch: (
    commCustId: Id,
    transactionId: Id | null,
    startDate: Time,
    endDate: Time,
    clerkMobileNum: string,
    kind: ReportKind,
    contributionModule?: boolean,
  ) =>
    post<BatchReportTotals & Normal>(
      main`mobileApp/scannedPaymentsBatchReport/commCustId/${commCustId}/transType/${kind}`,
      { startDate, endDate, clerkName: null, transactionId, clerkMobileNum, ...ofKind(kind, contributionModule) },
    ),
  batchreportsearchpremium: (
    commCustId: Id,
    transactionId: Id | null,
    startDate: Time,
    endDate: Time,
    clerkId: Id,
    kind: ReportKind,
    contributionModule?: boolean,
  ) =>
    post<BatchReportTotals & Premium>(
      main`mobileApp/premiumScanPayBatchReport/commCustId/${commCustId}/transType/${kind}`,
      { startDate, endDate, clerkName: null, transactionId, clerkId, ...ofKind(kind, contributionModule) },
    ),
  reportsearchfiltertransaction: (clerkMobileNum: string, ...report: FilteredReport) =>
    filteredReport('scanandpaypayments', { clerkMobileNum }, ...report),
  reportsearchfiltertransactionpremium: (clerkId: Id, ...report: FilteredReport) =>
    filteredReport('premiumScanPay', { clerkId }, ...report),
}
