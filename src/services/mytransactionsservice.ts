import type { Id } from '../rules/ids'
import type {
  AnyTransaction,
  BillPaymentRow,
  BulkTopUpRow,
  CardPurchaseRow,
  PromotionRow,
  RedemptionRow,
  SandDollarRow,
  ScannedPaymentRow,
  TicketPurchaseRow,
  TopUpRow,
} from './history'
import { get, main } from './http'

export interface EventTicket {
  id: Id
  eventId: Id
  eventName: string
  commCustId: Id
  commCustName: string
  title: string
  /** Epoch seconds */
  createdDtTime: number
  /** The picture of the ticket's code */
  qrImage: { filePath: string }
}

/** The user's history, one list for each kind of transaction. */
export const myTransactionsService = {
  getAllTransactions: (endUserId: Id) => get<AnyTransaction[]>(main`mobileappext/myTransaction/userId/${endUserId}`),
  getCreditTransactions: (endUserId: Id) => get<CardPurchaseRow[]>(main`mobileApp/payments/stripes/${endUserId}`),
  getTopUPTransactions: (endUserId: Id) => get<TopUpRow[]>(main`mobileApp/payments/topUp/${endUserId}`),
  getendusertopup: (endUserId: Id) => get<TopUpRow[]>(main`mobileApp/topups/endUserId/${endUserId}`),
  getbulkTopUPTransactions: (endUserId: Id) => get<BulkTopUpRow[]>(main`mobileApp/bulkTopUp/endUserId/${endUserId}`),
  getenduserredemption: (endUserId: Id) =>
    get<RedemptionRow[]>(main`mobileApp/endUserRedemption/endUserId/${endUserId}`),
  promotionalcoupontransactions: (endUserId: Id) =>
    get<PromotionRow[]>(main`mobileApp/promotionalCouponTransactions/endUserId/${endUserId}`),
  kvcExchangedTransactions: (endUserId: Id) =>
    get<SandDollarRow[]>(main`mobileApp/kvcExchangedTransactions/endUserId/${endUserId}`),
  NewmSandDollarTransactions: (endUserId: Id) =>
    get<SandDollarRow[]>(main`mobileappext/sandDollarInternalTransactions/${endUserId}`),
  NewmSandDollarreceiverTransactions: (endUserId: Id) =>
    get<SandDollarRow[]>(main`mobileappext/sandDollarReceivedTransactions/${endUserId}`),
  getscanandpaytransactions: (endUserId: Id) =>
    get<ScannedPaymentRow[]>(main`mobileApp/scannedPayments/endUserId/${endUserId}`),
  getpremiumscanandpaytransactions: (endUserId: Id) =>
    get<ScannedPaymentRow[]>(main`mobileApp/premiumScannedPayments/endUserId/${endUserId}`),
  getbillpaymentTransactions: (endUserId: Id) =>
    get<BillPaymentRow[]>(main`mobileappext/myPaymentTransaction/userId/${endUserId}`),
  getalleventtransactions: (endUserId: Id) =>
    get<TicketPurchaseRow[]>(main`mobileApp/commCustEvents/eventTransaction/${endUserId}/mobile`),
  geteventtransactions: (endUserId: Id) =>
    get<EventTicket[]>(main`mobileappext/commCustEvents/endUserEvents/${endUserId}`),

  getredeemTransactions: (endUserId: Id) => get<TopUpRow[]>(main`mobileApp/payments/topUp/${endUserId}`),
  getthirdpartyTransactions: (endUserId: Id) => get<TopUpRow[]>(main`mobileappext/endUser/manualMoney/${endUserId}`),
  getCompanyTransactions: (number: number) =>
    get<AnyTransaction[]>(main`mobileappext/donate/company/transactions/${number}`),
}
