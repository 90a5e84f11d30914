/**
 * Holds the columns of the tables as plain texts and derives the SQL that creates them. The same
 * texts, split by columnsOf, tell tableOf which columns to fill, so a name changed here must also
 * change in the queries and field mappings. A column's type depends on its name alone and is the
 * same in whichever table it appears.
 */
const favourite = 'customerId commCustName commCustIcon commCustImage commCustAddress distance endUserFav readStatus'
/**
 * Gives "customerId categoryId commCustName" and so on, with the rest in the same order.
 */
const company = favourite.replace('customerId', 'customerId categoryId')
const creditTransfer =
  'id senderId senderName receiverId receiverName type amount transactionCommission netAmount createdDateTime readStatus'
/**
 * Keep "companyId amountDebited" together with a single space: ThirdTopUpTransactions swaps
 * exactly that text, and replace changes nothing if it is not found.
 */
const topUp = `id type kelvoraTransnId manualSystemName amount currency createdTransnDtTime updatedTransnDtTime totalAmt
  voidAmount convenienceFee transactionType companyId amountDebited locationId companyUserId companyName locationName
  companyUserFirstName companyUserLastName purchaseId purchaseName readStatus`

/** Every table with its columns in their order. */
const tables = {
  Customers: company,
  NewCustomers: company,
  FavCustomers: favourite,
  NewFavCustomers: favourite,
  CategoryCustomers: favourite,
  Notification: 'id title message receivedTime customerId customerName type readStatus',
  MyTransactions: 'id customerId amountDonated labelName receivedTime type customerName donateDescription readStatus',
  BillPayments: `id customerId paymentAmount labelName receivedTime type customerName paymentDescription invoicenumber
    servicenumber accountName accountNumber readStatus`,
  TopUpTransactions: topUp,
  ThirdTopUpTransactions: topUp.replace('companyId amountDebited', 'amountDebited companyId'),
  CreditTransactions:
    'id type endUserId stripeToken stripeCardId amount currency endUserName transactionDtTime readStatus',
  CreditsTransferTransactions: creditTransfer,
  CreditsRecevingTransactions: creditTransfer,
  RedeemTransactions: topUp,
  CompanyTransactions:
    'id endusername customerId amountDonated receivedTime type customerName donateDescription readStatus',
  Customer: 'customerId customerName',
  Category: `id categoryName categoryDesc bannerLink type bannerImagePath fileSize fileName fileType fileReName filePath
    readStatus`,
  Coupon: 'id customerId customerName type couponURL recievedDate endDate readStatus',
  Campaign: 'uniqueId campaignId name startDate endDate status receivedDate questionCredits',
  TriviaQuestion: 'campaignUniqueId questionId question seqId options answer couponId isAnswered',
  Survey: 'uniqueId surveyId name startDate endDate status receivedDate questionCredits',
  SurveyQuestion: 'surveyUniqueId questionId question seqId options setting surveyId isAnswered',
  EndUserGCMStaus: 'status',
}

export type Table = keyof typeof tables

/**
 * Splits at any run of white space, so lists may span lines. A space at either end would add a
 * column without a name.
 */
export const columnsOf = (table: Table) => tables[table].split(/\s+/)

/**
 * readStatus must have a value, which is why tableOf starts it at 0.
 */
const types: Record<string, string> = { uniqueId: 'TEXT NOT NULL', readStatus: 'NUMERIC NOT NULL' }
/**
 * INTEGER is only a preference in SQLite: the text "12" is stored as 12, while 2.5 keeps its
 * fraction.
 */
const numbers = `distance amount amountDonated paymentAmount totalAmt voidAmount netAmount invoicenumber servicenumber
  accountNumber receiverId questionCredits seqId isAnswered status`
for (const column of numbers.split(/\s+/)) types[column] = 'INTEGER'

/** The statements that create the tables. One that exists keeps the columns that it has. */
export const createTables = Object.keys(tables).map((table) => {
  // Customer, for example, gets (customerId TEXT, customerName TEXT), and EndUserGCMStaus gets
  // (status INTEGER).
  const columns = columnsOf(table as Table).map((column) => `${column} ${types[column] ?? 'TEXT'}`)
  return `CREATE TABLE IF NOT EXISTS ${table} (${columns.join(', ')})`
})
