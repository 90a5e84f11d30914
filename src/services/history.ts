import type { Id } from '../rules/ids'

/*
 * The rows of the transaction histories, one type for each list. Times are epoch seconds; amounts are in credits unless
 * `currency` says otherwise.
 */

interface HistoryRow {
  id: Id
  createdDtTime: number
  transactionType?: string
  type?: string
}

/** What a user paid to a company. Rows for the company's administrator name who paid. */
interface CompanyPayment extends HistoryRow {
  transactionId?: Id
  commCustId: Id
  commCustName?: string | null
  /** The company's tax number */
  tinNumber?: string
  /** Convenience fee */
  kwFees: number
  endUserName?: string
}

export interface ScannedPaymentRow extends CompanyPayment {
  endUserId?: Id
  status?: string
  description?: string
  /** The amount alone, and with its fee */
  shareAmount: number
  netAmount: number
  cashBackPayment?: boolean
  cashBackAmt?: number
  cashBackKWFees?: number
  cashBackVatAmt?: number
  cashBackTransId?: Id
  contributionModule?: boolean
  contributes?: { metaDataName: string; actualAmt: number }[]
  /** All that left the wallet */
  paymentAmtWithCashBack: number
  refundedAmount?: number
}

export interface BillPaymentRow extends CompanyPayment {
  paymentTransactionId?: Id
  userId?: Id
  labelName?: string
  paymentDescription?: string
  /** The amount alone, and with its fee */
  actualBillpayment: number
  paymentAmount: number
  invoice_number?: string
  servicenumber?: string
  accountName?: string
  accountNumber?: string
  /** Paid to an outside biller, with the account there */
  cableBahamasPay?: boolean
  epayActNum?: string
  epayPayActName?: string
}

export interface DonationRow extends CompanyPayment {
  donationTransactionId?: Id
  userId?: Id
  labelName?: string
  donateDescription?: string
  /** The amount alone, and with its fee */
  amountDonated: number
  netAmountDonated: number
}

export interface TicketPurchaseRow extends CompanyPayment {
  endUserId?: Id
  eventNames: string[]
  /** In the order of the names */
  totalTickets: number[]
  ticketPrice: number[]
  eventServiceCharge: number
  eventVATTax: number
  subTotal: number
}

/** A top-up of the wallet at a company, or by an outside system. */
export interface TopUpRow extends Omit<HistoryRow, 'createdDtTime'> {
  kelvoraTransnId?: Id
  createdTransnDtTime: number
  updatedTransnDtTime?: number
  manualSystemName?: string
  amount: number
  amountDebited?: number
  totalAmt?: number
  voidAmount?: number
  convenienceFee?: number
  companyId?: Id
  companyName?: string
  locationId?: Id
  locationName?: string
  companyUserId?: Id
  companyUserFirstName?: string
  companyUserLastName?: string
  purchaseId?: Id
  purchaseName?: string
}

/** One of many top-ups that a company made at once. */
export interface BulkTopUpRow extends HistoryRow {
  bulkTransactionId: Id
  commCustId: Id
  commCustName: string | null
  amount: number
  /** Above 0 once it was taken back */
  voidAmt?: number | null
}

export interface RedemptionRow extends HistoryRow {
  amount: number
  /** Where the credits were redeemed at a company */
  processedCompanyId?: Id
  companyName?: string
}

/** Credits that a promotional code gave. */
export interface PromotionRow extends HistoryRow {
  amount: number
}

/** Credits bought by card. */
export interface CardPurchaseRow extends Omit<HistoryRow, 'createdDtTime'> {
  transactionDtTime: number
  endUserId: Id
  endUserName?: string
  amount: number
  currency: string
  stripeCardId?: string
  stripeToken?: string
}

/** Credits from one user to another. */
export interface CreditTransferRow extends Omit<HistoryRow, 'createdDtTime'> {
  createdDateTime: number
  senderId: Id
  senderName?: string
  receiverId: Id
  /** Null where the receiver is no user */
  receiverName?: string | null
  amount: number
  transactionCommission?: number
  netAmount?: number
}

export interface SandDollarRow extends HistoryRow {
  amount: number
  /** Between credits and Sand Dollar, or between a user and a company; nothing between users */
  paymentType?: 'KvcToSandExchange' | 'SandToKVExchange' | 'SandEndToCustTransfer' | 'SandCustToEndTransfer'
}

/** A row of a list that holds several kinds. */
export type AnyTransaction = Pick<HistoryRow, 'id' | 'createdDtTime'> &
  Partial<
    ScannedPaymentRow &
      BillPaymentRow &
      DonationRow &
      TicketPurchaseRow &
      TopUpRow &
      BulkTopUpRow &
      RedemptionRow &
      CardPurchaseRow &
      CreditTransferRow &
      SandDollarRow
  >
