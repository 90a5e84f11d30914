import type { Id } from '../rules/ids'
import type { CreditTransferRow, RedemptionRow } from './history'
import { get, getList, main, post } from './http'
import type { Envelope } from './records'
import { userLocation } from './sender'

export interface ReceiverCheck {
  mobileNum: string
  /** False: nobody has that number, and `errorMsg` says so */
  validMobileNum: boolean
  errorMsg?: string
  endUserId?: Id
}

/** The answer to a transfer or a redemption; a refusal is an answer too. */
export interface MoneyResult {
  success?: boolean
  /** 200 once it is done */
  status?: number
  /** Why it was refused */
  type?: 'transactionLimit' | 'endUserCredits' | 'KYC' | 'RestrictedWallet'
  message?: string
}

export interface ConversionResult {
  /** The amount that was received */
  amtExchanged: number
}

/** What an exchange costs: a percentage and a fixed amount. */
export interface ExchangeFees {
  /** Credits to Sand Dollar, or Sand Dollar from person to person */
  currency: 'KVTOSAND' | 'SANDENDTOEND'
  convFixedFee: number
  convCommision: number
}

/** An amount as it was typed or computed. */
type Amount = number | string

interface Exchange {
  endUserId: Id
  amtToExchg: Amount
  kwFees: Amount
  /** The Sand Dollar account */
  cardId: Id
}

export const transferCreditsService = {
  validatingenduser: (mobileNum: string, countryCode: string) =>
    get<ReceiverCheck>(main`mobileappext/endUser/validate/${mobileNum}/countryCode/${countryCode}`),
  /** The id is the sender's, the number the receiver's. */
  transferCreditsProcess: ({
    id,
    countryCode,
    mobileNum,
    amount,
  }: {
    id: Id
    countryCode: string
    mobileNum: string
    amount: Amount
  }) =>
    post<MoneyResult>(
      main`mobileappext/endUser/${mobileNum}/countryCode/${countryCode}/endUserTransanctions/${amount}`,
      { id, userLocation: userLocation() },
    ),
  redeemCreditsProcess: (redemption: { enduserId: Id; amount: Amount }) =>
    post<MoneyResult>(main`mobileApp/endUser/endUserRedeemtion`, { ...redemption, userLocation: userLocation() }),
  promotioncouponcode: (use: { code: string; endUserId: Id }) =>
    post<Envelope<{ value: number }> & { status?: number }>(main`mobileApp/usePromotionalCode`, {
      ...use,
      userLocation: userLocation(),
    }),

  // credits to Sand Dollar and back
  kvtosandconv: (exchange: Exchange & { receiverDeviceNo: string }) =>
    post<ConversionResult>(main`mobileApp/convertKVCToSDC`, { ...exchange, userLocation: userLocation() }),
  sdtokv: (exchange: Exchange & { senderDeviceNo: string }) =>
    post<ConversionResult>(main`mobileApp/convertSDCToKVC`, { ...exchange, userLocation: userLocation() }),
  excangeSettings: () => getList<ExchangeFees>(main`mobileApp/exchangeSettings/commCustId/global`),

  // credit transfers of the user: sent, received
  endusertransactions: (endUserId: Id) =>
    getList<CreditTransferRow>(main`mobileappext/endUser/endUserTransanctions/${endUserId}`),
  enduserreviertransactions: (endUserId: Id) =>
    getList<CreditTransferRow>(main`mobileappext/endUser/recieverTransanctions/${endUserId}`),

  enduserredeemtransactions: (endUserId: Id) =>
    getList<RedemptionRow>(main`mobileappext/endUser/endUserRedeemtion/${endUserId}`),
  register: (record: object) => post(main`endUser`, record),
}
