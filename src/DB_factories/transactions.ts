/*
 * Gives each table of payments, credits and top-ups an object of ready-made calls that convert,
 * store, count, group, list, mark and clear its rows. The server's records pass through convert,
 * which maps their fields to columns, and then through add, which scales times where the table
 * asks for it and inserts the row. Queries are bound to their SQL when the module loads but run
 * only when called. Many of them filter on a fixed type text that the mapping writes, so the two
 * must stay equal. The tables declare no unique column, so the database itself does not stop a
 * record from being stored twice.
 */
import type { Id } from '../rules/ids'
import type {
  AnyTransaction,
  BillPaymentRow,
  CardPurchaseRow,
  CreditTransferRow,
  DonationRow,
  TopUpRow,
} from '../services/history'
import type { Row } from './database'
import { filters } from './filters'
import { markRead, read, tableOf, write } from './table'

/**
 * The order matches the two placeholders in the SQL: the id first, then the type. The party is a
 * company, a card buyer or another user, depending on the table.
 */
type ByParty = [partyId: Id, type: string]
interface LabelGroup {
  /**
   * Payments without a label share one group, because GROUP BY puts NULLs together.
   */
  labelName: string | null
  /**
   * Donations use count(customerId) and bills count(*). Both queries ask for one customerId, so no
   * counted row has a NULL there and the two ways agree.
   */
  labelCount: number
  type: string
  customerId: string
  customerName: string | null
}
/**
 * Where the query groups one table by customerId, the name and type are not part of the grouping.
 * SQLite takes them from one row of the group, so a company that was renamed shows just one of its
 * names.
 */
interface CompanyGroup {
  customerName: string
  transactionCount: number
  /**
   * Rows with a NULL id form a group of their own, for which count(customerId) gives 0, since
   * count skips NULLs.
   */
  customerId: string | null
  type: string
}

/**
 * Columns not named here, such as labelName and type, take the record's field of the same name. No
 * times are scaled: createdDtTime is stored as it comes.
 */
const payments = tableOf<AnyTransaction>('MyTransactions', {
  from: { customerId: 'commCustId', receivedTime: 'createdDtTime', customerName: 'commCustName' },
  alert: 'text',
})

/** What the user has donated and paid to companies. */
export const db_transactionfactory = {
  ...filters,
  _getNewTransactionObj: payments.newRow,
  convertTransaction: payments.convert,
  AddTransaction: payments.add,
  AddTransactionsDATA: payments.addAll,
  ClearTransactions: write('DELETE FROM MyTransactions'),
  GetAll: read('SELECT * FROM MyTransactions', 'json'),
  GetAllType: read<{ type: string | null; alltransactionCount: number }>(
    "SELECT type, count(*) AS alltransactionCount FROM MyTransactions WHERE type='Donate'",
    'json',
  ),
  GetAllByCustomer: read<Row, ByParty>('SELECT * FROM MyTransactions WHERE customerId=? AND type=?', 'text'),
  GetAllGroups: read<CompanyGroup>(
    `SELECT customerName, count(customerId) AS transactionCount, customerId, type
    FROM MyTransactions WHERE customerName!='' GROUP BY customerId`,
  ),
  GetAllDonateGroups: read<LabelGroup, [companyId: Id]>(
    `SELECT labelName, count(customerId) AS labelCount, type, customerId, customerName
    FROM MyTransactions WHERE type='Donate' AND customerId=? GROUP BY labelName`,
  ),
  ChangeReadStatus: markRead('MyTransactions'),
}

/**
 * The time is scaled by add, not by convert: a converted row still holds 1700000000, and adding it
 * makes that 1700000000000. As the row is changed in place, adding the same object again would
 * scale it a second time.
 */
const donations = tableOf<DonationRow>('CompanyTransactions', {
  from: {
    endusername: 'endUserName',
    customerId: 'commCustId',
    receivedTime: 'createdDtTime',
    // GetAllType and GetAllGroups select on this text. A row from _getNewTransactionObj starts
    // with an empty type, so its caller must set it to be counted.
    type: () => 'Donate',
    customerName: 'commCustName',
  },
  seconds: ['receivedTime'],
  alert: 'text',
})

/** What a company was given, and by whom. */
export const db_companytransactionfactory = {
  ...filters,
  _getNewTransactionObj: donations.newRow,
  convertTransaction: donations.convert,
  AddTransaction: donations.add,
  AddCompanyTransactionsDATA: donations.addAll,
  ClearCompanyTransactions: write('DELETE FROM CompanyTransactions'),
  GetAll: read('SELECT * FROM CompanyTransactions', 'json'),
  GetAllType: read<{ type: string | null; alltransactionCount: number; customerName: string | null }>(
    "SELECT type, count(*) AS alltransactionCount, customerName FROM CompanyTransactions WHERE type='Donate'",
    'json',
  ),
  GetAllByCustomer: read<Row, ByParty>('SELECT * FROM CompanyTransactions WHERE customerId=? AND type=?', 'text'),
  GetAllGroups: read<CompanyGroup>(
    `SELECT c.*, count(*) AS transactionCount, n.type
    FROM Customer c JOIN CompanyTransactions n ON n.customerId=c.customerId WHERE n.type='Donate' GROUP BY c.customerId`,
  ),
  ChangeReadStatus: markRead('CompanyTransactions'),
}

/**
 * The party in GetAllByCustomer is the buyer here, matched by endUserId. The fixed type is the one
 * that GetAllType counts.
 */
const purchases = tableOf<CardPurchaseRow>('CreditTransactions', {
  from: { type: () => 'Kelvora' },
  seconds: ['transactionDtTime'],
  alert: 'text',
})

/** Credits that the user has bought by card. */
export const db_creditdebittransactionsfactory = {
  ...filters,
  _getNewcreditTransactionObj: purchases.newRow,
  convertTransaction: purchases.convert,
  AddcreditTransaction: purchases.add,
  AddTransactionsDATA: purchases.addAll,
  ClearTransactions: write('DELETE FROM CreditTransactions'),
  GetAll: read('SELECT * FROM CreditTransactions', 'json'),
  GetAllType: read<{ type: string | null; endUserName: string | null; credittransactionCount: number }>(
    "SELECT type, endUserName, count(*) AS credittransactionCount FROM CreditTransactions WHERE type='Kelvora'",
    'json',
  ),
  GetAllGroups: read('SELECT * FROM CreditTransactions'),
  GetAllByCustomer: read<Row, ByParty>('SELECT * FROM CreditTransactions WHERE endUserId=? AND type=?', 'text'),
  ChangeReadStatus: markRead('CreditTransactions'),
}

/** Credits between users, listed by the other one. */
function creditTransfers(
  table: 'CreditsTransferTransactions' | 'CreditsRecevingTransactions',
  type: string,
  other: 'sender' | 'receiver',
) {
  // Each converted row of a table gets the same type, so GetAllType can count the whole table
  // without a condition. createdDateTime is stored unscaled.
  const transfers = tableOf<Partial<CreditTransferRow>>(table, { from: { type: () => type }, alert: 'text' })
  // Table and column names cannot be bound as values, so they are put into the SQL text; the
  // parameter types limit them to known names. With "receiver" the queries use receiverId and
  // receiverName. The id and type that a caller passes are bound.
  return {
    ...filters,
    _getNewTransactionObj: transfers.newRow,
    convertcreditsTransaction: transfers.convert,
    AddCreditsTransaction: transfers.add,
    AddcreditsTransactionsDATA: transfers.addAll,
    ClearCreditTransactions: write(`DELETE FROM ${table}`),
    GetAll: read(`SELECT * FROM ${table}`, 'json'),
    GetAllType: read<{ type: string | null; alltransactionCount: number }>(
      `SELECT type, count(*) AS alltransactionCount FROM ${table}`,
      'json',
    ),
    GetAllByCustomer: read<Row, ByParty>(`SELECT * FROM ${table} WHERE ${other}Id=? AND type=?`, 'text'),
    GetAllGroups: read(
      `SELECT ${other}Name, count(${other}Id) AS transactionCount, ${other}Id, type
      FROM ${table} GROUP BY ${other}Id`,
    ),
    ChangeReadStatus: markRead(table),
  }
}

/**
 * Credits that the user has sent, grouped by who received them.
 */
export const db_enduserCredtstransferfactory = creditTransfers(
  'CreditsTransferTransactions',
  'CreditsTransfer',
  'receiver',
)
/**
 * Credits that the user has received, grouped by who sent them. Callers of GetAllByCustomer must
 * pass the type exactly as it is spelt here, since that is what the rows hold.
 */
export const db_enduserCredtsrecevingtransferfactory = creditTransfers(
  'CreditsRecevingTransactions',
  'CreditsRecever',
  'sender',
)

/**
 * Only the invoice number has a different spelling in the record; servicenumber, accountName and
 * the rest are taken under their column names. The time is stored as it comes.
 */
const bills = tableOf<BillPaymentRow>('BillPayments', {
  from: {
    customerId: 'commCustId',
    receivedTime: 'createdDtTime',
    // GetAllDonateGroups compares with this text, including its space.
    type: () => 'Bill Payment',
    customerName: 'commCustName',
    invoicenumber: 'invoice_number',
  },
  alert: 'text',
})

/** Bills that the user has paid. */
export const db_billpaymenttransactionfactory = {
  _getNewTransactionObj: bills.newRow,
  convertTransaction: bills.convert,
  AddTransaction: bills.add,
  AddBillpaymentTransactionsDATA: bills.addAll,
  ClearTopupTransactions: write('DELETE FROM BillPayments'),
  GetAll: read('SELECT * FROM BillPayments', 'json'),
  GetAllType: read<{ type: string | null; allbillpaymentsCount: number }>(
    "SELECT type, count(*) AS allbillpaymentsCount FROM BillPayments WHERE customerName!=''",
    'json',
  ),
  GetAllByCustomer: read<Row, ByParty>('SELECT * FROM BillPayments WHERE customerId=? AND type=?', 'text'),
  GetAllGroups: read<CompanyGroup>(
    `SELECT customerName, count(customerId) AS transactionCount, customerId, type
    FROM BillPayments WHERE customerName!='' GROUP BY customerId`,
  ),
  GetAllDonateGroups: read<LabelGroup, [companyId: Id]>(
    `SELECT labelName, count(*) AS labelCount, type, customerId, customerName
    FROM BillPayments WHERE customerId=? AND type='Bill Payment' GROUP BY labelName`,
  ),
  ChangeReadStatus: markRead('BillPayments'),
}

/**
 * As a source it leaves the currency column empty, whatever currency the record names.
 */
const nothing = () => ''
/**
 * Only a null or undefined id gets the fixed name; an id of 0 or an empty text keeps the record's
 * own. SQL's = does not match NULL, so a row without an id cannot be found by GetAllByCustomer,
 * but it can by GetAllByCustomerName.
 */
const companyNameOf = ({ companyId, companyName }: Partial<TopUpRow>) =>
  companyId == null ? 'Test Company' : companyName
/**
 * Both are scaled from seconds when a row is added. An empty text becomes 0.
 */
const topUpTimes = ['createdTransnDtTime', 'updatedTransnDtTime']

/**
 * The type is given twice because convert fills every column from its source and so overwrites
 * what fresh has set. The fresh value serves rows that a caller builds from
 * _getNewTopUpTransactionObj.
 */
const topUps = tableOf<Partial<TopUpRow>>('TopUpTransactions', {
  from: { type: () => 'TopUp', currency: nothing, companyName: companyNameOf },
  seconds: topUpTimes,
  fresh: { type: 'TopUp' },
  alert: 'unopened',
})
/**
 * Already contains WHERE, so queries add their own conditions with AND. A NULL transactionType
 * does not pass != either and hides the row, while an empty text passes.
 */
const ownTopUps = "FROM TopUpTransactions WHERE transactionType!='endUserRedeeption'"

/** Top-ups of the user's wallet at companies. Redemptions may be among the rows, but not in the lists. */
export const db_topuptransactionfactory = {
  ...filters,
  _getNewTopUpTransactionObj: topUps.newRow,
  convertTopUpTransaction: topUps.convert,
  AddTopUpTransaction: topUps.add,
  AddTopupTransactionsDATA: topUps.addAll,
  ClearTopupTransactions: write('DELETE FROM TopUpTransactions'),
  GetAll: read(`SELECT * ${ownTopUps}`, 'json'),
  GetAllType: read<{ type: string | null; topupCount: number }>(
    `SELECT type, count(*) AS topupCount ${ownTopUps} AND type='TopUp' AND kelvoraTransnId!=''`,
    'json',
  ),
  GetAllGroups: read(
    `SELECT companyName, count(companyId) AS topupCount, companyId, type, kelvoraTransnId
    ${ownTopUps} AND kelvoraTransnId!='' GROUP BY companyId`,
  ),
  GetAllByCustomer: read<Row, ByParty>(`SELECT * ${ownTopUps} AND companyId=? AND type=?`, 'text'),
  GetAllByCustomerName: read<Row, [companyName: string, type: string]>(
    `SELECT * ${ownTopUps} AND companyName=? AND type=?`,
    'text',
  ),
  ChangeReadStatus: markRead('TopUpTransactions'),
}

type OutsideTopUp = TopUpRow & { manualSystemTransnId?: Id; totalAmount?: number }
/**
 * The outside system takes the place of the company: GetAllThirdpartyGroups groups by
 * manualSystemName and returns it as companyName, and GetAllthirdCustomerName looks rows up by it.
 */
const outsideTopUps = tableOf<OutsideTopUp>('ThirdTopUpTransactions', {
  from: {
    // Replaces any type in the record, and GetAllType counts by it.
    type: () => 'ThirdPartyTopUp',
    kelvoraTransnId: 'manualSystemTransnId',
    currency: nothing,
    totalAmt: 'totalAmount',
  },
  seconds: topUpTimes,
  fresh: { type: 'TopUp' },
  alert: 'unopened',
})

/** Top-ups that an outside system has recorded. */
export const db_thirdpartytopuptransactionfactory = {
  ...filters,
  _getNewTopUpTransactionObj: outsideTopUps.newRow,
  convertTopUpTransaction: outsideTopUps.convert,
  AddThirdTopUpTransaction: outsideTopUps.add,
  AddThirdpartyTopupTransactionsDATA: outsideTopUps.addAll,
  ClearThirdPartyTopupTransactions: write('DELETE FROM ThirdTopUpTransactions'),
  GetAll: read('SELECT * FROM ThirdTopUpTransactions', 'json'),
  GetAllType: read<{ type: string | null; topupCount: number }>(
    "SELECT type, count(*) AS topupCount FROM ThirdTopUpTransactions WHERE type='ThirdPartyTopUp'",
    'json',
  ),
  GetAllThirdpartyGroups: read<{ companyName: string; topupthirdCount: number; type: string }>(
    `SELECT manualSystemName AS companyName, count(manualSystemName) AS topupthirdCount, type
    FROM ThirdTopUpTransactions WHERE manualSystemName!='' GROUP BY manualSystemName`,
  ),
  GetAllthirdCustomerName: read<Row, [systemName: string]>(
    'SELECT * FROM ThirdTopUpTransactions WHERE manualSystemName=?',
    'text',
  ),
  ChangeReadStatus: markRead('ThirdTopUpTransactions'),
}

/**
 * The type comes from the record's transactionType, which is also kept in its own column. A row
 * built by hand starts with an empty type and is missing from the counts and groups until it is
 * set.
 */
const redemptions = tableOf<Partial<TopUpRow>>('RedeemTransactions', {
  from: { type: 'transactionType', currency: nothing, companyName: companyNameOf },
  seconds: topUpTimes,
  alert: 'unopened',
})
/**
 * This is the spelling that ownTopUps excludes, so both must change together. GetAllType has no
 * GROUP BY and therefore gives one row even without redemptions, with a count of 0 and a NULL
 * type.
 */
const redeemed = "FROM RedeemTransactions WHERE type='endUserRedeeption'"
/**
 * Takes the id alone, because read binds every argument it gets and this SQL has one placeholder.
 * GetAllByCustomer drops its type argument for that reason.
 */
const redeemedAt = read<Row, [companyId: Id]>(`SELECT * ${redeemed} AND companyId=?`, 'text')

/** Credits that the user has redeemed at companies. */
export const db_redeemtransactionfactory = {
  _getNewTopUpTransactionObj: redemptions.newRow,
  convertTopUpTransaction: redemptions.convert,
  AddTopUpTransaction: redemptions.add,
  AddTopupTransactionsDATA: redemptions.addAll,
  ClearTopupTransactions: write('DELETE FROM RedeemTransactions'),
  GetAll: read('SELECT * FROM RedeemTransactions', 'json'),
  GetAllType: read<{ type: string | null; topupCount: number }>(
    `SELECT type, count(*) AS topupCount ${redeemed}`,
    'json',
  ),
  GetAllGroups: read<{ companyName: string; topupCount: number; companyId: string | null; type: string }>(
    `SELECT companyName, count(companyId) AS topupCount, companyId, type ${redeemed} GROUP BY companyId`,
  ),
  /** The type does not matter: all rows here are redemptions. */
  GetAllByCustomer: (companyId: Id, _type?: string) => redeemedAt(companyId),
  GetAllByCustomerName: read<Row, [companyName: string, type: string]>(
    'SELECT * FROM RedeemTransactions WHERE companyName=? AND type=?',
    'text',
  ),
  ChangeReadStatus: markRead('RedeemTransactions'),
}
