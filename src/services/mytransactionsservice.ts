import type { Id } from '../rules/ids'
import { get, main, type Address } from './http'
import type { TransactionRecord } from './records'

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

const rows = (address: Address) => get<TransactionRecord[]>(address)

/** The user's history, one list for each kind of transaction. */
export const myTransactionsService = {
  getAllTransactions: (endUserId: Id) => rows(main`mobileappext/myTransaction/userId/${endUserId}`),
  getCreditTransactions: (endUserId: Id) => rows(main`mobileApp/payments/stripes/${endUserId}`),
  getTopUPTransactions: (endUserId: Id) => rows(main`mobileApp/payments/topUp/${endUserId}`),
  getendusertopup: (endUserId: Id) => rows(main`mobileApp/topups/endUserId/${endUserId}`),
  getbulkTopUPTransactions: (endUserId: Id) => rows(main`mobileApp/bulkTopUp/endUserId/${endUserId}`),
  getenduserredemption: (endUserId: Id) => rows(main`mobileApp/endUserRedemption/endUserId/${endUserId}`),
  promotionalcoupontransactions: (endUserId: Id) =>
    rows(main`mobileApp/promotionalCouponTransactions/endUserId/${endUserId}`),
  kvcExchangedTransactions: (endUserId: Id) => rows(main`mobileApp/kvcExchangedTransactions/endUserId/${endUserId}`),
  NewmSandDollarTransactions: (endUserId: Id) => rows(main`mobileappext/sandDollarInternalTransactions/${endUserId}`),
  NewmSandDollarreceiverTransactions: (endUserId: Id) =>
    rows(main`mobileappext/sandDollarReceivedTransactions/${endUserId}`),
  getscanandpaytransactions: (endUserId: Id) => rows(main`mobileApp/scannedPayments/endUserId/${endUserId}`),
  getpremiumscanandpaytransactions: (endUserId: Id) =>
    rows(main`mobileApp/premiumScannedPayments/endUserId/${endUserId}`),
  getbillpaymentTransactions: (endUserId: Id) => rows(main`mobileappext/myPaymentTransaction/userId/${endUserId}`),
  getalleventtransactions: (endUserId: Id) => rows(main`mobileApp/commCustEvents/eventTransaction/${endUserId}/mobile`),
  geteventtransactions: (endUserId: Id) =>
    get<EventTicket[]>(main`mobileappext/commCustEvents/endUserEvents/${endUserId}`),

  getredeemTransactions: (endUserId: Id) => rows(main`mobileApp/payments/topUp/${endUserId}`),
  getthirdpartyTransactions: (endUserId: Id) => rows(main`mobileappext/endUser/manualMoney/${endUserId}`),
  getCompanyTransactions: (number: number) => rows(main`mobileappext/donate/company/transactions/${number}`),
}
