import type { Id } from '../rules/ids'
import { outside } from '../settings'
import { context } from '../shell/context'
import { del, get, getList, main, post, unread } from './http'
import { userLocation } from './sender'

/** A saved card; its number stays with the card processor. */
export interface PaymentCard {
  id: Id
  cardHolderName: string
  /** Last four digits of the number */
  last4: string
}

/** What may be bought by card, and what it costs. */
export interface CardLimits {
  /** Largest and smallest amount of one purchase */
  stripeTransactionLimit: number
  stripeTransactionMinimumLimit: number
  /** Fee in percent, and fixed fee */
  transactionCommission: number
  fixedCommissionAmount: number
  /** Above 0 while the purchases of a user without approved identity are capped, at the next */
  dayLimit: number
  stripeMaxTransactionLimit: number
}

/** A linked Sand Dollar account. */
export interface SandDollarAccount {
  /** The card id of every request about the account */
  id: Id
  actNum: string
  identifier?: string | null
  walletId?: string | null
  deviceNo: string
  /** Created from this app, or linked by a code */
  actMode: 'parent' | 'sub'
  canSetupCustomName?: boolean
  qrCode?: string | null
  qrLink?: string
  createdDtTime: number
}

/** The account behind an account number: a user's, or without `endUserId` a merchant's. */
export interface OnboardedAccount {
  /** Its card id */
  id: Id
  deviceNo: string
  endUserId: Id | null
  commCustId: Id | null
}

export interface OnboardedWallet {
  /** The new account's card id */
  id: Id
  walletId: string
  activationCode: { activationCode: string }
}

/** How much a new account may hold. */
export interface WalletLimit {
  id: Id
  name: string
  limit: number
}

/** A movement on an account. */
export interface SandDollarTransaction {
  id: Id
  amt: number
  /** Whether the account paid or was paid */
  direction: 'out' | 'in'
  /** The other side's name or identifier */
  party: string
  createdDtTime: number
}

/** The signed-in user, as bodies name them. */
const endUser = () => {
  const { id, endUserName, mobileNum } = context.CURRENT_USER ?? {}
  return { endUserId: id, endUserName, endUserMobileNum: mobileNum }
}

const model = 'Kelvora Device Pairing'

/** From one Sand Dollar account to another: both ends by card, device and owner. */
export interface SandDollarTransfer {
  senderCardId: Id
  senderDeviceNo: string
  senderId: Id
  receiverCardId: Id
  receiverDeviceNo: string
  receiverId: Id
  amt: number | string
}
const transferBetweenAccounts =
  (to: 'userSandDollarPayment' | 'userToMerchantSandDollarPayment') => (transfer: SandDollarTransfer) =>
    post<void>(main`mobileappext/${to}`, { ...transfer, userLocation: userLocation() }, unread)

export const paymentservice = {
  // cards and card purchases
  newcardadding: (stripTokenId: string, cardHolderName: string, cvc: string) =>
    post<{ id: Id }>(main`mobileappext/addStripeCard`, {
      ...endUser(),
      stripTokenId,
      cardHolderName,
      cvc,
      userLocation: userLocation(),
    }),
  /** Buys credits; the server takes its fee from them. */
  stripePayment: (stripeCardId: Id, amount: number, endUserName: string) =>
    post<void>(
      main`mobileappext/stripePayment`,
      {
        endUserId: context.CURRENT_USER?.id,
        stripeCardId,
        amount,
        endUserName,
        endUserMobileNum: context.CURRENT_USER?.mobileNum,
        currency: 'usd',
        userLocation: userLocation(),
      },
      unread,
    ),
  GetAllCards: (endUserId: Id) => getList<PaymentCard>(main`mobileappext/userStripeCard/endUserId/${endUserId}`),
  GetLimitInfo: () => getList<CardLimits>(main`mobileApp/endUser/stripeLimit`),
  /** What was bought by card so far, as far as it counts against the cap. */
  gettotaltripeamouts: (endUserId: Id, cardId: Id | 'all') =>
    get<number>(main`mobileappext/stripeTransWRTRestriction/endUserId/${endUserId}/cardId/${cardId}`, { otherwise: 0 }),
  getCarddetails: (endUserId: Id) => get<void>(main`mobileappext/payments/stripe/${endUserId}`, unread),
  getstripestatus: (data: object) => post<void>(main`mobileappext/payments/stripe`, data, unread),

  // Sand Dollar: new accounts and pairing
  /** How many accounts a user may hold. */
  SDaccountcreatelimit: () => get<{ limit: number }>(main`mobileappext/sandollar/kycSettings/sandActCreationLimit`),
  getmetadata: () => get<{ districts: string[] }>(main`mobileappext/sanddollarmetadata`),
  getwalletlimit: () => getList<WalletLimit>(main`mobileappext/sandDollarWalletLimits`),
  pairaccount: (accountNo: string, district: string | undefined, walletLimitId: Id | undefined) =>
    post<OnboardedWallet>(main`mobileappext/onBoardSandDollarAccount`, {
      accountNo,
      metadata: { district },
      walletLimitId,
      category: 'PERSONAL',
      userLocation: userLocation(),
    }),
  sanddollarauthcode: (authCode: string, walletId: string, actNum: string, actMode: 'parent' | 'sub') =>
    post<{ data: { id: Id; actNum?: string }[] }>(
      main`mobileappext/pairWithAuthCode`,
      {
        authCode,
        actType: 'personal',
        model,
        ...endUser(),
        walletId,
        actNum,
        userLocation: userLocation(),
        actMode,
      },
      // a code counts once, so it may be sent twice
      { reads: true },
    ),
  pairdevice: (pin: string, otp: string, qrCode: string | undefined, _identifier?: string) =>
    post<void>(main`mobileappext/devicePairing`, { pin, otp, qrCode, model, ...endUser() }, unread),
  /** The identifier brings its domain. */
  pairdeviceidentifier: (id: Id, identifier: string, identifierExists?: string | null) =>
    post<void>(main`mobileappext/createIdentifier`, { identifier, id, identifierExists }, unread),
  pairdeviceidentifier1: (id: Id, name: string, walletId: string | null | undefined) =>
    post<void>(
      main`mobileappext/createIdentifier`,
      { identifier: `${name}@${outside.sandDollarDomain}`, id, walletId },
      unread,
    ),

  // Sand Dollar: accounts and transfers
  getsanddollaraccounts: () =>
    getList<SandDollarAccount>(main`mobileappext/sandollarcards/endUserId/${context.CURRENT_USER?.id}`),
  getsanddollaraccountwalletbal: (cardId: Id) => get<{ balance: number }>(main`mobileappext/walletBalance/${cardId}`),
  getsanddollaraccdel: (cardId: Id) => del<void>(main`mobileappext/removePairedDevice/${cardId}`, unread),
  /** The period as ISO texts in UTC. */
  getsanddollarcardtransactions: (startDate: string, endDate: string, limit: number, cardId: Id) =>
    getList<SandDollarTransaction>(
      main`mobileappext/transactions/startDate/${startDate}/endDate/${endDate}/${limit}/${cardId}`,
    ),
  /** An empty reply is an answer too: no account has the number. */
  getvalidatesdaccno: (accountNumber: string) =>
    get<OnboardedAccount | null | undefined>(main`mobileappext/searchOnbaordedUser/${accountNumber}`, unread),
  sdtosdtransferpost: transferBetweenAccounts('userSandDollarPayment'),
  sdtocommercialcusttransferpost: transferBetweenAccounts('userToMerchantSandDollarPayment'),
  sdtoanotherorgsd: (
    transfer: Pick<SandDollarTransfer, 'senderCardId' | 'senderDeviceNo' | 'senderId' | 'amt'> & {
      receiverIdentifier: string
    },
  ) => post<void>(main`mobileappext/createSandQRPayment`, { ...transfer, userLocation: userLocation() }, unread),
}
