import type { Id } from '../../rules/ids'
import type { Figure } from '../../rules/money'
import type { AnyTransaction, BillPaymentRow, DonationRow, ScannedPaymentRow, TicketPurchaseRow } from '../history'
import { type Address, ask, del, fill, get, getList, main, post, put, unread } from '../http'
import type { AmountChoice, Envelope, Picture, PublicChannel } from '../records'
import { routes } from '../routes'
import { userLocation } from '../sender'

/** The answer to a payment; a refusal is an answer too. */
export interface PaymentReply {
  success: boolean
  /** Why it was refused: "transactionLimit", "endUserCredits", "RestrictedWallet", "KYC", … */
  type?: string
  /** For the user; may hold HTML */
  message: string
  data?: { transactionId: Id }[]
}

/** Whether a payment went through; a reply can also say neither yes nor no. */
export const isPaid = ({ success, data }: Partial<PaymentReply>) =>
  typeof success === 'boolean' ? success : data?.[0]?.transactionId == null ? undefined : true

/** A company and its channel of the kind that was asked for, or null where it has none. */
export interface ScanPayMerchant {
  commCustName: string
  commCustImage?: Picture | null
  sandDollarIdentifier?: string
  publicChannel: PublicChannel | null
}

/** What people read of whom they pay, also where the company's record lacks its name */
export const payeeName = ({ commCustName }: ScanPayMerchant) => commCustName || 'this company'

/** What a merchant's code says, as JSON text in the reply. */
export interface ScanPayCode {
  merchentCode: string
  commCustId: Id
  /** "premium" for a premium merchant */
  type: string
}

/** A cause that a merchant collects for. */
export interface ContributionItem {
  id: Id
  lableName: string
  /** Its fee: a percentage, a fixed amount, and the VAT on both in percent */
  convCC: number
  convFF: number
  vat: number
  cashBackAmts: AmountChoice[]
  showTitle: 'yes' | 'no'
}

export interface Contribution {
  metaDataId: Id
  metaDataName: string
  amount: number | string
  notes: ''
}

/** An account at an outside biller that the user has paid for before. */
export interface SavedBillerAccount {
  id: Id
  actType: string
  actNum: string
  actHolderName: string
  /** Epoch seconds */
  createdDtTime: number
}

export interface BillerAccountDetails {
  /** Null when the biller has no such account */
  details: {
    name: string
    /** With a currency sign and thousands separators */
    balance: string
    disconnected: boolean
    accountNumber: string
  } | null
}

export interface CompanyEvent {
  id: Id
  eventName: string
  publicChannelId: Id
  ticketCost: Figure
  eventShortDec: string
  /** HTML */
  eventLongDec: string
  eventLocation: string
  /** How many are left */
  maxSoldTickets: number
  maxNumOfTickets: number | 'noLimit'
  /** Epoch seconds */
  eventStrtDate: number
  eventEndDate: number
}

export interface EventPurchaseItem {
  commCustId: Id
  eventId: Id
  eventName: string
  totalEventCost: number
  numberOfTickets: number | string
  /** As shown, such as "5 Jan,2017 | 7:30 PM" */
  eventStrtDate: string
  eventEndDate: string
}

export interface TicketVerificationReply {
  status: number | string
  type: string
  message: string
  /** The registrations that the ticket stands for */
  data: { id: Id }[]
}

export interface EventRegistration {
  name: string | undefined
  commCustId: Id
  amount: number
  endUserId: Id
  eventId: Id
  eventName: string
  status: 'notverified'
}

/** An amount as it was typed, shown or computed. */
type Amount = number | string

/** A payment of scan and pay: an amount with its fee, cash back, contributions, or several of them. */
export interface ScannedPaymentRequest {
  endUserId: Id
  commCustId: Id
  publicChannelId: Id
  description?: string
  /** The amount with its fee, the amount alone, and the fee */
  netAmount: number
  shareAmount: number
  kwFees: number
  cashBackPayment: boolean
  cashBackAmt: number
  cashBackKWFees: number
  cashBackVatAmt: number
  contributionModule: boolean
  contributes: Contribution[]
  /** All that leaves the wallet */
  paymentAmtWithCashBack: number
}

export interface Donation {
  userId: Id
  commCustId: Id
  publicChannelId: Id
  labelName: string
  donateDescription?: string
  /** The amount alone, its fee, and both */
  amountDonated: Amount
  kwFees: Amount
  netAmountDonated: Amount
}

export interface BillPaymentRequest {
  paymentType: 'kvCredits' | 'sandDollarPayment'
  /** The account at which the company takes Sand Dollar */
  receiverDeviceNo?: string
  paymentDate: string
  paymentTime: string
  userId: Id
  commCustId: Id
  publicChannelId: Id
  labelName: string
  paymentDescription?: string
  invoice_number?: string
  servicenumber?: string
  accountName?: string
  accountNumber?: Id
  /** The amount alone, its fee, and both */
  actualBillpayment: Amount
  kwFees: Amount
  paymentAmount: Amount
}

/** A bill of an outside biller: the account that was verified there, and the island or city that was chosen. */
export interface BillerPayment extends BillPaymentRequest {
  epayActNum: Id
  epayPayActName: string
  epayLocation: string
  epayDtTime: string
}

export interface EventPurchase {
  endUserId: Id
  commCustId: Id
  publicChannelId: Id
  eventIds: EventPurchaseItem[]
  /** The tickets alone, the charges on them, and everything */
  subTotal: Amount
  eventServiceCharge: Amount
  eventVATTax: Amount
  actualAmount: Amount
}

/** `flag` names the merchant's kind; it is true where something was paid besides cash back and contributions. */
const scanAndPay = (address: Address, flag: 'scannedPayment' | 'premiumPayment') => (payment: ScannedPaymentRequest) =>
  post<PaymentReply>(address, {
    ...payment,
    ...(!payment.netAmount && { netAmount: 0, shareAmount: 0, kwFees: 0 }),
    [flag]: !!payment.netAmount,
    userLocation: userLocation(),
  })

const payBill = (bill: BillPaymentRequest & { cableBahamasPay?: true }) =>
  post<PaymentReply>(main`mobileApp/billpayments`, { ...bill, userLocation: userLocation() })

/** Paying a company, and what it was paid. The screens have checked amounts and PIN; the server checks again. */
export const payments = {
  // scan and pay
  /** `data` of the reply is the JSON text of a `ScanPayCode`. */
  scanandpaydecypition: (code: string) => ask<{ data: string }>(fill(routes.scanandpaydecypition, {}), { code }),
  /** The first entry of the reply is the merchant's company id. */
  merchantcodevalidation: (merchantCode: string) =>
    get<Envelope<Id>>(fill(routes.merchantcodevalidation, { merchantCode })),
  commcustdetailsbyidforscanndpay: (commCustId: Id) =>
    get<ScanPayMerchant>(fill(routes.commcustdetailsbyidforscanndpay, { commCustId })),
  commcustdetailsbyidforscanndpaypremium: (commCustId: Id, type: 'prescanAndPay' | 'BillPayment') =>
    get<ScanPayMerchant>(fill(routes.commcustdetailsbyidforscanndpaypremium, { commCustId, type })),
  getcashbackmetadata: (commCustId: Id) => getList<ContributionItem>(fill(routes.getcashbackmetadata, { commCustId })),
  /** The limit is on while `daysLimit` is above 0. */
  totalcashbacklimit: () => getList<{ daysLimit: number; maxAmt: number }>(fill(routes.totalcashbacklimit, {})),
  toatlcashackrestrictionamt: (endUserId: Id, kind: 'all') =>
    get<number>(fill(routes.toatlcashackrestrictionamt, { endUserId, kind }), { otherwise: 0 }),
  scanandpaypost: scanAndPay(main`mobileApp/createScannedPayment`, 'scannedPayment'),
  premiumscanandpaypost: scanAndPay(main`mobileApp/premiumScanPayment`, 'premiumPayment'),

  // donations
  donate: (donation: Donation) =>
    post<PaymentReply>(main`mobileApp/donate`, { ...donation, userLocation: userLocation() }),

  // bills
  billpayments: payBill,
  billpaymentsthirdparty: (bill: BillerPayment) =>
    payBill({
      ...bill,
      paymentAmount: Number(bill.paymentAmount),
      actualBillpayment: Number(bill.actualBillpayment),
      kwFees: Number(bill.kwFees),
      cableBahamasPay: true,
    }),
  Allbillpaymentsaccounts: (endUserId: Id) =>
    getList<SavedBillerAccount>(fill(routes.Allbillpaymentsaccounts, { endUserId })),
  epaycablebahamasverify: (commCustId: Id, accountNumber: Id) =>
    get<BillerAccountDetails>(fill(routes.epaycablebahamasverify, { commCustId, accountNumber })),
  /** Takes the saved record's id, not the account's number. */
  epaycablebahamasaccountdelete: (id: Id) => del<void>(fill(routes.epaycablebahamasaccountdelete, { id }), unread),

  // events and their tickets
  getCommcustEvents: (commCustId: Id) => getList<CompanyEvent>(main`mobileappext/commCustEvents/${commCustId}/status`),
  getPurchaseevents: (purchase: EventPurchase) =>
    post<PaymentReply>(main`mobileappext/commCustEvents/endUserQrcode/purchase`, {
      ...purchase,
      kwFees: 0,
      userLocation: userLocation(),
    }),
  getbarcodepost: (endUserId: Id, qrCode: string, commCustId: Id, eventId: Id) =>
    ask<TicketVerificationReply>(main`mobileappext/commCustEvents/qrCodeVerification`, {
      endUserId,
      qrCode,
      commCustId,
      eventId,
    }),
  getbarcodeput: (id: Id, status: 'verified' | 'Expired') =>
    put<void>(main`mobileappext/commCustEvents/${id}/updateStatus/endUserReg`, { status }, unread),
  getFormdata: (form: EventRegistration) =>
    post<{ success?: boolean; message: string }>(main`mobileappext/commCustEvents`, form),

  // a company's transactions, for its administrator; and the user's own with it
  getCommcustEventsAdmin: (mobileNum: string, commCustId: Id) =>
    getList<TicketPurchaseRow>(main`mobileappext/commCustEvents/companyTransactions/${mobileNum}/${commCustId}`),
  getCommcustDonateAdmin: (mobileNum: string, commCustId: Id) =>
    getList<DonationRow>(main`mobileappext/donate/companyTransactions/${mobileNum}/${commCustId}`),
  getCommcustScanandPayAdmin: (mobileNum: string, commCustId: Id) =>
    getList<ScannedPaymentRow>(main`mobileApp/scannedPayments/mobileNum/${mobileNum}/commCustId/${commCustId}`),
  getCommcustpremiumScanandPayAdmin: (mobileNum: string, commCustId: Id) =>
    getList<ScannedPaymentRow>(main`mobileApp/premiumPayments/mobileNum/${mobileNum}/commCustId/${commCustId}`),
  getCommcustBillpaymentAdmin: (mobileNum: string, commCustId: Id) =>
    getList<BillPaymentRow>(main`mobileappext/billpayments/companyTransactions/${mobileNum}/${commCustId}`),
  getcommcustindividualtransactions: (endUserId: Id, commCustId: Id) =>
    getList<AnyTransaction>(main`mobileappext/donate/${commCustId}/${endUserId}/getAllTrasactions`),
}
