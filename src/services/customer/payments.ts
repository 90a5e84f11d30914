import type { Id } from '../../rules/ids'
import { context } from '../../shell/context'
import { del, fill, get, main, post, put, unread, type Address } from '../http'
import type { AmountChoice, Envelope, Picture, PublicChannel, TransactionRecord } from '../records'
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

/** A company and its channel of the kind that was asked for, or null where it has none. */
export interface ScanPayMerchant {
  commCustName: string
  commCustImage?: Picture | null
  sandDollarIdentifier?: string
  publicChannel: PublicChannel | null
}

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
  ticketCost: number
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

/** `flag` names the merchant's kind; it is true where something was paid besides cash back and contributions. */
const scanAndPay =
  (address: Address, flag: 'scannedPayment' | 'premiumPayment') =>
  (
    cashBackKWFees: number,
    cashBackVatAmt: number,
    paymentAmtWithCashBack: number,
    cashBackAmt: number,
    cashBackPayment: boolean,
    endUserId: Id,
    commCustId: Id,
    netAmount: number,
    shareAmount: number,
    kwFees: number,
    publicChannelId: Id,
    description: string | undefined,
    channelMobileNum: string | undefined,
    clerkMobileNum: string | undefined,
    contributionModule: boolean,
    contributes: Contribution[],
  ) =>
    post<PaymentReply>(address, {
      cashBackPayment,
      cashBackAmt,
      cashBackKWFees,
      cashBackVatAmt,
      paymentAmtWithCashBack,
      endUserId,
      commCustId,
      publicChannelId,
      description,
      channelMobileNum,
      clerkMobileNum,
      ...(netAmount ? { netAmount, shareAmount, kwFees } : { netAmount: 0, shareAmount: 0, kwFees: 0 }),
      [flag]: !!netAmount,
      // left out before the first fix
      userLocation: context.CurrentLatitude == null ? undefined : userLocation(),
      contributionModule,
      contributes,
    })

/** The position is the app's own, and of the two channel ids that callers give the last one counts. */
const billPayment = (
  _latitude: number | undefined,
  _longitude: number | undefined,
  paymentDate: string,
  paymentTime: string,
  userId: Id,
  commCustId: Id,
  _channelId: Id,
  paymentAmount: Amount,
  paymentDescription: string | undefined,
  labelName: string,
  invoice_number: string | undefined,
  servicenumber: string | undefined,
  accountName: string,
  accountNumber: Id,
  actualBillpayment: Amount,
  kwFees: Amount,
  publicChannelId: Id,
  paymentType: 'kvCredits',
  receiverDeviceNo: string | undefined,
) => ({
  paymentType,
  receiverDeviceNo,
  paymentDate,
  paymentTime,
  userId,
  commCustId,
  publicChannelId,
  paymentAmount,
  paymentDescription,
  labelName,
  invoice_number,
  servicenumber,
  accountName,
  accountNumber,
  actualBillpayment,
  kwFees,
  userLocation: userLocation(),
})
type BillPayment = Parameters<typeof billPayment>
type Bill = BillPayment extends [...infer Bill, unknown, unknown] ? Bill : never

/** Paying a company, and what it was paid. The screens have checked amounts and PIN; the server checks again. */
export const payments = {
  // scan and pay
  /** `data` of the reply is the JSON text of a `ScanPayCode`. */
  scanandpaydecypition: (code: string) => post<{ data: string }>(fill(routes.scanandpaydecypition, {}), { code }),
  /** The first entry of the reply is the merchant's company id. */
  merchantcodevalidation: (merchantCode: string) =>
    get<Envelope<Id>>(fill(routes.merchantcodevalidation, { merchantCode })),
  commcustdetailsbyidforscanndpay: (commCustId: Id) =>
    get<ScanPayMerchant>(fill(routes.commcustdetailsbyidforscanndpay, { commCustId })),
  commcustdetailsbyidforscanndpaypremium: (commCustId: Id, type: 'prescanAndPay' | 'BillPayment') =>
    get<ScanPayMerchant>(fill(routes.commcustdetailsbyidforscanndpaypremium, { commCustId, type })),
  getcashbackmetadata: (commCustId: Id) => get<ContributionItem[]>(fill(routes.getcashbackmetadata, { commCustId })),
  /** The limit is on while `daysLimit` is above 0. */
  totalcashbacklimit: () => get<{ daysLimit: number; maxAmt: number }[]>(fill(routes.totalcashbacklimit, {})),
  toatlcashackrestrictionamt: (endUserId: Id, kind: 'all') =>
    get<number>(fill(routes.toatlcashackrestrictionamt, { endUserId, kind })),
  scanandpaypost: scanAndPay(main`mobileApp/createScannedPayment`, 'scannedPayment'),
  premiumscanandpaypost: scanAndPay(main`mobileApp/premiumScanPayment`, 'premiumPayment'),

  // donations
  donate: (
    kwFees: Amount,
    netAmountDonated: Amount,
    userId: Id,
    commCustId: Id,
    amountDonated: Amount,
    donateDescription: string | undefined,
    labelName: string,
    publicChannelId: Id,
  ) =>
    post<PaymentReply>(main`mobileApp/donate`, {
      userId,
      commCustId,
      amountDonated,
      donateDescription,
      labelName,
      publicChannelId,
      kwFees,
      netAmountDonated,
      userLocation: userLocation(),
    }),

  // bills
  billpayments: (receiverDeviceNo: string | undefined, paymentType: 'kvCredits', ...bill: Bill) =>
    post<PaymentReply>(main`mobileApp/billpayments`, billPayment(...bill, paymentType, receiverDeviceNo)),
  billpaymentsthirdparty: (
    epayDtTime: string,
    epayActNum: Id,
    epayPayActName: string,
    epayLocation: string,
    ...payment: BillPayment
  ) => {
    const bill = billPayment(...payment)
    return post<PaymentReply>(main`mobileApp/billpayments`, {
      ...bill,
      paymentAmount: Number(bill.paymentAmount),
      actualBillpayment: Number(bill.actualBillpayment),
      kwFees: Number(bill.kwFees),
      epayActNum,
      epayPayActName,
      epayLocation,
      cableBahamasPay: true,
      epayDtTime,
    })
  },
  Allbillpaymentsaccounts: (endUserId: Id) =>
    get<SavedBillerAccount[]>(fill(routes.Allbillpaymentsaccounts, { endUserId })),
  epaycablebahamasverify: (commCustId: Id, accountNumber: Id) =>
    get<BillerAccountDetails>(fill(routes.epaycablebahamasverify, { commCustId, accountNumber })),
  /** Takes the saved record's id, not the account's number. */
  epaycablebahamasaccountdelete: (id: Id) => del<void>(fill(routes.epaycablebahamasaccountdelete, { id }), unread),

  // events and their tickets
  getCommcustEvents: (commCustId: Id) => get<CompanyEvent[]>(main`mobileappext/commCustEvents/${commCustId}/status`),
  getPurchaseevents: (
    actualAmount: Amount,
    latitude: number | undefined,
    longitude: number | undefined,
    eventIds: EventPurchaseItem[],
    endUserId: Id,
    subTotal: Amount,
    publicChannelId: Id,
    commCustId: Id,
    eventServiceCharge: Amount,
    eventVATTax: Amount,
  ) =>
    post<PaymentReply>(main`mobileappext/commCustEvents/endUserQrcode/purchase`, {
      eventIds,
      endUserId,
      subTotal,
      publicChannelId,
      commCustId,
      eventServiceCharge,
      eventVATTax,
      userLocation: [latitude, longitude],
      actualAmount,
      kwFees: 0,
    }),
  getbarcodepost: (endUserId: Id, qrCode: string, commCustId: Id, eventId: Id) =>
    post<TicketVerificationReply>(main`mobileappext/commCustEvents/qrCodeVerification`, {
      endUserId,
      qrCode,
      commCustId,
      eventId,
    }),
  getbarcodeput: (id: Id, status: 'verified' | 'Expired') =>
    put<void>(main`mobileappext/commCustEvents/${id}/updateStatus/endUserReg`, { status }, unread),
  getFormdata: (form: EventRegistration) => post<{ message: string }>(main`mobileappext/commCustEvents`, form),

  // a company's transactions, for its administrator; and the user's own with it
  getCommcustEventsAdmin: (mobileNum: string, commCustId: Id) =>
    get<TransactionRecord[]>(main`mobileappext/commCustEvents/companyTransactions/${mobileNum}/${commCustId}`),
  getCommcustDonateAdmin: (mobileNum: string, commCustId: Id) =>
    get<TransactionRecord[]>(main`mobileappext/donate/companyTransactions/${mobileNum}/${commCustId}`),
  getCommcustScanandPayAdmin: (mobileNum: string, commCustId: Id) =>
    get<TransactionRecord[]>(main`mobileApp/scannedPayments/mobileNum/${mobileNum}/commCustId/${commCustId}`),
  getCommcustpremiumScanandPayAdmin: (mobileNum: string, commCustId: Id) =>
    get<TransactionRecord[]>(main`mobileApp/premiumPayments/mobileNum/${mobileNum}/commCustId/${commCustId}`),
  getCommcustBillpaymentAdmin: (mobileNum: string, commCustId: Id) =>
    get<TransactionRecord[]>(main`mobileappext/billpayments/companyTransactions/${mobileNum}/${commCustId}`),
  getcommcustindividualtransactions: (endUserId: Id, commCustId: Id) =>
    get<TransactionRecord[]>(main`mobileappext/donate/${commCustId}/${endUserId}/getAllTrasactions`),
}
