import type { Id } from '../../rules/ids'
import type { PosChannel, PosTransaction, Refund } from '../../services/customer/pointofsale'
import { customerservice } from '../../services/customerservice'
import { context } from '../../shell/context'
import { preferences } from '../../shell/preferences'
import { user } from '../../shell/session'
import { write } from '../../shell/write'
import type { Suffix } from './states'

declare module '../../shell/preferences' {
  interface Preferences {
    /** "entered" while the list of a premium point of sale shows what a search found */
    PremiumEnteredfromFilter: string
  }
}

/** A member of the staff, as reports list them for the choice. */
export interface Member {
  id: string
  name: string
  role: string
  position?: number
}
/** What the server says of the person at work */
interface Working {
  role?: string
  /** False where the employee is signed in on another phone, or nowhere */
  onlineStatus?: boolean
}
type Categories = PosChannel['categories'] | undefined
type Refunded = Refund & { amount: boolean }
type Processed = Parameters<typeof customerservice.putfortransactioneditpos>[0]
type Cancelled = Parameters<typeof customerservice.cancelledpaymentscanandpay>[0]

const ownNumber = () => user()?.mobileNum ?? ''
const employee = () => ({ clerkId: preferences.EMPIDVALUE!, clerkName: preferences.EmpNameValue! })

/** The normal point of sale, where staff members work with their own mobile number. */
const normal = {
  kind: '',
  /** True if employees sign in and out; then the entries are shown at once */
  hasSignIn: false,
  /** The preference that is "entered" while the list of payments shows the result of a search */
  mark: 'EnteredfromFilter',
  worker: () => ({ id: user()?.id, name: '' }),
  /** The record and the channel of the person at work, which may come in one reply or in two */
  staff(company: Id) {
    const asked = customerservice.postscanandpayposmemberchecking(company, ownNumber())
    return {
      member: asked.then(({ member }): Working => member),
      channel: asked.then(({ member, categories }) => ({ posId: member?.posId, categories })),
    }
  },
  channel: () => ({ posId: context.POSID, categories: context.POSprivatecategories }),
  hold: (posId: Id | undefined, categories: Categories) =>
    write({ context: { POSID: posId, POSprivatecategories: categories } }),
  members: async (company: Id, posId: Id): Promise<Member[]> =>
    (await customerservice.getallposmemberslist(company, posId)).map(({ mobNumber, endUserName, role }) => ({
      id: mobNumber,
      name: endUserName,
      role,
    })),

  payments: customerservice.postransactiongetbyid,
  page: customerservice.postransactiongetbyidwithlimit,
  search: customerservice.searchfiltertransaction,
  process: (payment: Processed) => customerservice.putfortransactioneditpos(payment),
  cancel: (payment: Cancelled) => customerservice.cancelledpaymentscanandpay(payment),
  /** Returns what sends the refund. `amount` is false if only the cash back is refunded. */
  refund:
    ({ amount, ...refund }: Refunded) =>
    () =>
      customerservice.scanandpaycashbakcrefund({ ...refund, scannedPayment: amount }),
  refunds: customerservice.scanandpayrefundlist,
  cashBackClerk: ({ cashBackClerkName }: PosTransaction) => cashBackClerkName,
  /** Refunds name the phone on which they were made */
  showsPhone: false,

  /**
   * True if calls for the batch report say whether contributions are wanted; else only the call after a change of type
   * does.
   */
  tellsContributions: false,
  batch: customerservice.batchreportsearch,
  report: customerservice.reportsearchfiltertransaction,
  managerRefunds: customerservice.getmyrefundslist,
  managerCashBack: customerservice.getmycashbackrefundslist,
  cancelled: customerservice.getcancelledlist,
  contributions: customerservice.getcontriutelist,
} as const

/** The premium point of sale, where employees sign in on the phone of an app user. */
const premium = {
  kind: 'premium',
  hasSignIn: true,
  mark: 'PremiumEnteredfromFilter',
  worker: () => ({ id: preferences.EMPIDVALUE, name: preferences.EmpNameValue ?? '' }),
  staff: (company: Id) => ({
    member: customerservice.getpremiumempidget(employee().clerkId, company),
    channel: customerservice
      .postscanandpaypremiumposmemberchecking(company, ownNumber())
      .then(({ id: posId, categories }) => ({ posId, categories })),
  }),
  channel: () => ({ posId: context.PrePOSID, categories: context.PremPOSprivatecategories }),
  hold: (posId: Id | undefined, categories: Categories) =>
    write({ context: { PrePOSID: posId, PremPOSprivatecategories: categories } }),
  members: async (company: Id, posId: Id): Promise<Member[]> =>
    (await customerservice.getallposmemberslistpremium(company, posId)).map(({ empId, empName, ...more }) => ({
      id: String(empId),
      name: empName,
      ...more,
    })),

  payments: customerservice.postransactiongetbyidpremium,
  page: customerservice.postransactiongetbyidwithlimitpremium,
  search: customerservice.searchfiltertransactionpremium,
  process: (payment: Processed) => customerservice.putfortransactioneditpospremium({ ...payment, ...employee() }),
  cancel: ({ commCustId, transactionId }: Cancelled) =>
    customerservice.cancelledpaymentscanandpaypremium({ commCustId, transactionId, ...employee() }),
  refund({ amount, ...refund }: Refunded) {
    // another employee may have signed in before it is sent
    const sent = { ...refund, ...employee(), premiumPayment: amount }
    return () => customerservice.scanandpaycashbakcrefundpremium(sent)
  },
  refunds: customerservice.scanandpayrefundlistpremium,
  cashBackClerk: ({ clerkName }: PosTransaction) => clerkName,
  showsPhone: true,

  tellsContributions: true,
  batch: customerservice.batchreportsearchpremium,
  report: customerservice.reportsearchfiltertransactionpremium,
  managerRefunds: customerservice.getmyrefundslistpremium,
  managerCashBack: customerservice.getmycashbackrefundslistpremium,
  cancelled: customerservice.getcancelledlistpremium,
  contributions: customerservice.getcontriutelistpremium,
} as const

/** The two points of sale, with all their differences. */
export const tills = { '': normal, premium }
export type Till = (typeof tills)[Suffix]
