import { sameId, type Id } from '../../rules/ids'
import { newestFirst } from '../../rules/lists'
import { customerservice } from '../../services/customerservice'
import { myTransactionsService as own } from '../../services/mytransactionsservice'
import { transferCreditsService as transfers } from '../../services/transfercreditsservice'
import { user } from '../../shell/session'
import type { CardName } from './cards'
import { has, is, isNot, listOf, merge, twice, type Field, type Party, type Row } from './lists'

/** A list, and what of it could not be loaded. */
export interface History {
  rows: Row[]
  missing?: string
}

/** One kind of the user's transactions. */
export interface Kind {
  /** As the parameter `type` has it */
  types: string[]
  label: string
  card: CardName
  list: () => Promise<Row[] | History>
  /** The screen lists one row for each company or person; if absent, it lists every transaction */
  party?: Party
  /** Which transactions with a party are shown */
  listed?: (row: Row) => boolean
}

const mine = (request: (endUserId: Id) => Promise<Row[]>) => listOf(request, user()!.id)

/** The top-ups that companies made in bulk stand behind the others; when they fail the others stand alone. */
async function topUps(): Promise<History> {
  const bulk = await mine(own.getbulkTopUPTransactions).catch(() => undefined)
  const single = await mine(own.getendusertopup)
  if (!bulk) return { rows: single, missing: 'Bulk top-ups could not be loaded' }
  const made = bulk.map((row) => ({
    ...row,
    companyId: row.commCustId,
    companyName: row.commCustName ?? undefined,
    kelvoraTransnId: row.bulkTransactionId,
    transactionType: Number(row.voidAmt ?? 0) <= 0 ? 'Credit' : 'VOID',
  }))
  return { rows: [...single, ...made].filter(isNot('transactionType', 'endUserRedeeption')) }
}

const isScanAndPay = is('transactionType', 'ScanAndPay')
async function scanned(here: (row: Row) => boolean = () => true, alone?: (row: Row) => boolean) {
  const normal = await mine(own.getscanandpaytransactions)
  const premium = await mine(own.getpremiumscanandpaytransactions)
  return merge(normal.filter(here), premium.filter(here), alone)
}

const promotions = twice(own.promotionalcoupontransactions)
const company: Party = { id: 'commCustId', name: 'commCustName', none: 'Without a company' }

const kinds: Kind[] = [
  {
    types: ['Scan and Pay Transactions', 'Scan and Pay', 'Scan & Pay Transactions'],
    label: 'Scan and Pay Transactions',
    card: 'scan',
    list: () => scanned(undefined, isScanAndPay),
    party: company,
  },
  {
    types: ['Bill Payment'],
    label: 'Bill Payment Transactions',
    card: 'bill',
    list: () => mine(own.getbillpaymentTransactions),
    party: company,
  },
  {
    types: ['Donate'],
    label: 'Donate Transactions',
    card: 'donation',
    list: async () => (await mine(own.getAllTransactions)).filter(has('commCustName')),
    party: company,
  },
  {
    types: ['Event Transactions', 'Event'],
    label: 'Event Transactions',
    card: 'event',
    list: async () => (await mine(own.getalleventtransactions)).filter(is('transactionType', 'Event')),
    party: company,
  },
  {
    types: ['Kelvora'],
    label: 'Credits Bought by Card',
    card: 'purchase',
    list: () => mine(own.getCreditTransactions),
  },
  {
    types: ['TopUp'],
    label: 'TopUp Transactions',
    card: 'topUp',
    list: topUps,
    party: { ...company, id: 'companyId', name: 'companyName' },
    listed: has('kelvoraTransnId'),
  },
  {
    types: ['Promotional Coupon'],
    label: 'Promotional Coupon',
    card: 'promotion',
    list: () => mine(promotions),
  },
  {
    types: ['EndUser Redemption'],
    label: 'EndUser Redemption',
    card: 'redemption',
    list: () => mine(own.getenduserredemption),
    party: { ...company, id: 'processedCompanyId', name: 'companyName' },
  },
  {
    types: ['CreditTransfer'],
    label: 'Credits Sent',
    card: 'transfer',
    list: async () => (await mine(transfers.endusertransactions)).filter(has('receiverName')),
    party: { id: 'receiverId', name: 'receiverName' },
  },
  {
    types: ['CreditReceived', 'CreditsRecever'],
    label: 'Credits Received',
    card: 'transfer',
    list: () => mine(transfers.enduserreviertransactions),
    party: { id: 'senderId', name: 'senderName' },
  },
  {
    types: ['SandDollar Transfer'],
    label: 'Sand Dollar Sent',
    card: 'sandDollar',
    list: async () => (await mine(own.NewmSandDollarTransactions)).filter(isNot('paymentType', 'KvcToSandExchange')),
  },
  {
    types: ['SandDollar Receiver'],
    label: 'Sand Dollar Received',
    card: 'sandDollar',
    list: async () =>
      (await mine(own.NewmSandDollarreceiverTransactions)).filter(isNot('paymentType', 'SandToKVExchange')),
  },
]

export const kindOf = (type = '') => kinds.find(({ types }) => types.includes(type))

/** Fetches the transactions of a kind; an unknown kind counts as a failure. */
export async function historyOf(kind: Kind | undefined): Promise<History> {
  if (!kind) throw new Error('an unknown kind of transactions')
  const list = await kind.list()
  return Array.isArray(list) ? { rows: list } : list
}

/** Joins the lists of what was sent and received. If one of them fails, the other is shown with a note. */
async function bothWays(...lists: Promise<Row[]>[]): Promise<History> {
  const replies = await Promise.allSettled(lists)
  const known = replies.flatMap((reply) => (reply.status === 'fulfilled' ? [reply.value] : []))
  if (!known.length) throw new Error('neither of two histories came')
  return { rows: known.flat(), missing: known.length < lists.length ? 'Some of these could not be loaded' : undefined }
}

/** Credit transfers as they are counted in one row, whatever the names. */
export const allCredits = () => bothWays(mine(transfers.enduserreviertransactions), mine(transfers.endusertransactions))

/** Sand Dollar as it is counted in one row: without what companies sent or received on the other side. */
export function allSandDollar() {
  const without = async (list: Promise<Row[]>, ...types: string[]) =>
    (await list).filter((row) => !types.some((type) => is('paymentType', type)(row)))
  return bothWays(
    without(mine(own.NewmSandDollarTransactions), 'KvcToSandExchange', 'SandCustToEndTransfer'),
    without(mine(own.NewmSandDollarreceiverTransactions), 'SandToKVExchange', 'SandEndToCustTransfer'),
  )
}

// --- transactions with one company

/** How a user, or an administrator, sees one kind of transactions. */
interface View {
  type: string
  list: (company: Id) => Promise<Row[]>
  /** Fetches what is counted, where that is not the list that is shown */
  counted?: (company: Id) => Promise<Row[]>
}

export interface CompanyKind {
  card: CardName
  /** A user sees their own, an administrator of the company those of everybody */
  own: View
  everybody: View
  payer: Party
  /** The newest come first. Other kinds are shown in the reverse order of the server's list */
  byTime?: true
}

const ownWhere = (field: Field, text: string) => async (commCustId: Id) =>
  (await listOf(customerservice.getcommcustindividualtransactions, user()!.id, commCustId)).filter(is(field, text))
const ownScanned = (alone?: (row: Row) => boolean) => (commCustId: Id) =>
  scanned((row) => sameId(row.commCustId, commCustId), alone)

type ForAdministrators = (mobileNum: string, commCustId: Id) => Promise<Row[]>
const allOf = (request: ForAdministrators, commCustId: Id) => listOf(request, user()!.phnNumWithOutCode!, commCustId)
const isPayment = isNot('transactionType', 'Redeem')

const payer = (id: Field): Party => ({ id, name: 'endUserName', none: 'Without a name' })

export const companyKinds: CompanyKind[] = [
  {
    card: 'bill',
    own: { type: 'Bill Payment', list: ownWhere('type', 'Bill Payment') },
    everybody: {
      type: 'Bill Payment',
      list: async (id) => (await allOf(customerservice.getCommcustBillpaymentAdmin, id)).filter(isPayment),
    },
    payer: payer('userId'),
  },
  {
    card: 'donation',
    own: { type: 'Donate', list: ownWhere('type', 'Donate') },
    everybody: {
      type: 'Donate',
      list: async (id) => (await allOf(customerservice.getCommcustDonateAdmin, id)).filter(isPayment),
    },
    payer: payer('userId'),
  },
  {
    card: 'event',
    own: { type: 'Event', list: ownWhere('transactionType', 'Event') },
    everybody: { type: 'Event Transactions', list: (id) => allOf(customerservice.getCommcustEventsAdmin, id) },
    payer: payer('endUserId'),
  },
  {
    card: 'scan',
    own: { type: 'Scan and Pay', list: ownScanned(isScanAndPay), counted: ownScanned() },
    everybody: {
      type: 'Scan & Pay Transactions',
      async list(id) {
        const normal = await allOf(customerservice.getCommcustScanandPayAdmin, id)
        return merge(normal, await allOf(customerservice.getCommcustpremiumScanandPayAdmin, id)).filter(isPayment)
      },
    },
    payer: payer('endUserId'),
    byTime: true,
  },
]

export const companyKindOf = (type = '') =>
  companyKinds.find(({ own: mineAlone, everybody }) => [mineAlone.type, everybody.type].includes(type))

/** "Event" and "Event Transactions" are both called "Event Transactions". */
export const labelOf = (type: string) => (type.endsWith('Transactions') ? type : `${type} Transactions`)

/** Cards of a company's transactions in the order in which they are shown. */
export const ordered = (rows: Row[], { byTime }: CompanyKind) =>
  byTime ? rows.toSorted(newestFirst(({ createdDtTime }) => createdDtTime)) : rows.toReversed()
