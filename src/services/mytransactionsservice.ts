/*
 * Fetches a user's past transactions from the main server, one request for each list. The `main`
 * tag builds the path around the id, and `getList` is told by its type argument which row shape
 * the caller will read. That type is gone at run time, so nothing here checks that a path and its
 * row type belong together. The calls share no state and need no order.
 */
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
import { getList, main } from './http'

/**
 * A ticket the user holds, as `geteventtransactions` lists it. It is a row of its own, apart from
 * the purchase rows in `./history`.
 */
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
  getAllTransactions: (endUserId: Id) => getList<AnyTransaction>(main`mobileappext/myTransaction/userId/${endUserId}`),
  getCreditTransactions: (endUserId: Id) => getList<CardPurchaseRow>(main`mobileApp/payments/stripes/${endUserId}`),
  getTopUPTransactions: (endUserId: Id) => getList<TopUpRow>(main`mobileApp/payments/topUp/${endUserId}`),
  // Same row type as `getTopUPTransactions` but read from another path, so the two are not
  // interchangeable.
  getendusertopup: (endUserId: Id) => getList<TopUpRow>(main`mobileApp/topups/endUserId/${endUserId}`),
  getbulkTopUPTransactions: (endUserId: Id) => getList<BulkTopUpRow>(main`mobileApp/bulkTopUp/endUserId/${endUserId}`),
  getenduserredemption: (endUserId: Id) =>
    getList<RedemptionRow>(main`mobileApp/endUserRedemption/endUserId/${endUserId}`),
  promotionalcoupontransactions: (endUserId: Id) =>
    getList<PromotionRow>(main`mobileApp/promotionalCouponTransactions/endUserId/${endUserId}`),
  kvcExchangedTransactions: (endUserId: Id) =>
    getList<SandDollarRow>(main`mobileApp/kvcExchangedTransactions/endUserId/${endUserId}`),
  NewmSandDollarTransactions: (endUserId: Id) =>
    getList<SandDollarRow>(main`mobileappext/sandDollarInternalTransactions/${endUserId}`),
  // The received side; `NewmSandDollarTransactions` reads a separate list with the same row type,
  // so the direction must be remembered from the call.
  NewmSandDollarreceiverTransactions: (endUserId: Id) =>
    getList<SandDollarRow>(main`mobileappext/sandDollarReceivedTransactions/${endUserId}`),
  getscanandpaytransactions: (endUserId: Id) =>
    getList<ScannedPaymentRow>(main`mobileApp/scannedPayments/endUserId/${endUserId}`),
  getpremiumscanandpaytransactions: (endUserId: Id) =>
    getList<ScannedPaymentRow>(main`mobileApp/premiumScannedPayments/endUserId/${endUserId}`),
  getbillpaymentTransactions: (endUserId: Id) =>
    getList<BillPaymentRow>(main`mobileappext/myPaymentTransaction/userId/${endUserId}`),
  getalleventtransactions: (endUserId: Id) =>
    getList<TicketPurchaseRow>(main`mobileApp/commCustEvents/eventTransaction/${endUserId}/mobile`),
  // Gives the tickets with their code pictures, while `getalleventtransactions` gives the purchase
  // rows.
  geteventtransactions: (endUserId: Id) =>
    getList<EventTicket>(main`mobileappext/commCustEvents/endUserEvents/${endUserId}`),

  getredeemTransactions: (endUserId: Id) => getList<TopUpRow>(main`mobileApp/payments/topUp/${endUserId}`),
  getthirdpartyTransactions: (endUserId: Id) => getList<TopUpRow>(main`mobileappext/endUser/manualMoney/${endUserId}`),
  // The only call here that takes a plain number instead of an `endUserId`.
  getCompanyTransactions: (number: number) =>
    getList<AnyTransaction>(main`mobileappext/donate/company/transactions/${number}`),
}
