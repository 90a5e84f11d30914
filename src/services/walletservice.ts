import type { Id } from '../rules/ids'
import { readAmount } from '../rules/money'
import type { AnyTransaction } from './history'
import { del, get, getList, main, post, postList, put, unread } from './http'
import type { EndUser, Envelope } from './records'

/** Question texts and their answers, in the order of the questions. */
export type Answers = Record<string, string>

/** The texts to pick one security question each from. */
export interface QuestionSets {
  firstQuesSet: string[]
  secondQuesSet: string[]
  thirdQuesSet: string[]
}

/** The questions of a user who forgot the PIN. */
export interface WalletQuestions {
  questions: string[]
  /** True while the wallet asks for the PIN */
  walletPinStatus: boolean
}

/** True while the wallet pays only where restricted credits are taken, and the words about it. */
export interface RestrictedWallet {
  data: [boolean]
  message: string
}

export interface ExchangeSetting {
  /** The value of one credit */
  kvTokenVal: number
  /** The value of one Sand Dollar */
  sandDollorTokenVal: number
}

interface Picture {
  /** Empty without a picture */
  filePath: string
}

/** An identity document and its supplement as the server keeps them. Dates are epoch seconds. */
export interface KycRecord {
  id: Id
  name: string
  documentType: string
  documentIdNumber: string
  documentIssueDate: number
  documentExpirationDate: number
  country: string
  kycImage: Picture
  kycSelfieImage: Picture
  supplementalDocumentImg: Picture
  supdocumentType: string
  supDocname: string
  supdocumentIdNumber: string
  /** May hold the text "null" */
  textdocumenttype: string
  /** 0 for none, like the next */
  supcumentIssueDate: number
  supdocumentExpirationDate: number
  supcountry: string
}

export const walletservice = {
  // PIN and security questions
  PasswordDataService: (endUserId: Id, wallet: { setwallet: string; qnsAns: [Answers] }) =>
    post<void>(main`mobileappext/wallet/${endUserId}/wallets`, wallet, unread),
  /** Only `true` opens the wallet. */
  checkpwd: (endUserId: Id, pin: string) => get<boolean>(main`mobileappext/wallet/${endUserId}/checkWalletPwd/${pin}`),
  /** The questions are the keys of the last map. Answers that come along are dropped at once. */
  forgotpassword: async (endUserId: Id): Promise<WalletQuestions> => {
    const { qnsAns, walletPinStatus } = await get<{ qnsAns?: Answers[]; walletPinStatus: boolean }>(
      main`mobileappext/wallet/${endUserId}/getWalletQues`,
    )
    return { questions: Object.keys(qnsAns?.at(-1) ?? {}), walletPinStatus }
  },
  /** Only `true` is a right answer. */
  validateQuestions: (endUserId: Id, answer: { qnsAns: [Answers] }) =>
    post<boolean>(main`mobileappext/wallet/${endUserId}/validateWalletAns`, answer),
  Walletresetflag: (endUserId: Id, walletPwdReq: boolean) =>
    put<void>(main`mobileappext/wallet/walletOptFlag`, { endUserId, walletPwdReq }, unread),
  GetAllQuestions: () => getList<QuestionSets>(main`mobileappext/wallet/questions`),
  ResetNewpassword: (endUserId: Id, pin: string) =>
    put<void>(main`mobileappext/wallet/${endUserId}/resetWalletPwd/${pin}`, undefined, unread),
  walletpinstatus: (endUserId: Id, walletPinStatus: boolean) =>
    put<void>(main`mobileappext/wallet/walletStatus`, { endUserId, walletPinStatus }, unread),

  // balance, limits and settings
  /** The credits in the wallet; no number where the reply names none. */
  getWalletPoints: async (endUserId: Id) =>
    readAmount((await get<Envelope<number>>(main`mobileappext/endUserCredits/${endUserId}`)).data[0]),
  getrestrictedwalletstatus: (endUserId: Id) =>
    get<RestrictedWallet>(main`mobileappext/restrictedWalletStatus/endUserId/${endUserId}`),
  /** The users who are offered Sand Dollar; an empty list restricts nobody. */
  sanddollarenable: () => getList<{ endUsers: { id: Id }[] }>(main`mobileappext/sandDollarEnabledUsers`),
  /** How much a user whose identity is not approved may move. */
  getsanddollarkycsetting: () => get<{ limit: number | string }>(main`mobileappext/sandollar/kycSettings/kycLimit`),
  /** How much the user has moved so far. */
  getsanddollarkyclimit: (endUserId: Id) =>
    get<{ credit: number | string; debit: number | string }>(main`mobileappext/kycLimitCount/${endUserId}`, {
      otherwise: { credit: 0, debit: 0 },
    }),
  getexchangesettings: (currency: 'KVTOSAND') =>
    get<ExchangeSetting>(main`mobileApp/exchangeSettings/commCustId/global/currency/${currency}`),

  // the user's record and documents
  getregisterdata: (endUserId: Id) => get<EndUser>(main`mobileappext/endUser/${endUserId}/mobile`),
  KYCRecords: (endUserId: Id) => get<Envelope<KycRecord>>(main`mobileApp/endUser/kycInformation/${endUserId}`),
  /** What to tell the user before the documents are filed again; an empty message asks nothing. */
  KYCstatusapproved: (endUserId: Id, kycStatus: string) =>
    get<{ message: string; type: string }>(main`mobileappext/endUser/kycInformation/${endUserId}/${kycStatus}`),
  SupRecords: (endUserId: Id) => get<Envelope<unknown>>(main`mobileApp/supplementalInformation/${endUserId}`),
  KYCRecordss: () => get<void>(main`mobileappext/endUser/kycInformation`, unread),
  SUPstatusapproved: (endUserId: Id, supplementalStatus: string) =>
    get<void>(main`mobileApp/supplementalInformation/${endUserId}/${supplementalStatus}`, unread),

  // card and history
  Deletewalletcardservice: (cardId: Id, _endUserId: Id) => del<void>(main`mobileappext/stripeCard/${cardId}`, unread),
  /** The newest rows of a period, given in epoch seconds. */
  GetAlltransactionsbyweek: (endUserId: Id, startDate: number | string, endDate: number, page: number) =>
    postList<AnyTransaction>(
      main`mobileApp/endUserTransactions/endUserId/${endUserId}?page=${page}&limit=30000&order=desc&orderBy=createdDateTime`,
      { startDate, endDate },
    ),
}
