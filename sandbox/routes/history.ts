/*
 * Turns the town's records into the lists of payments, transfers and top-ups that people and
 * company administrators see. Rows are picked by find and reshaped by shown. The builders own and
 * ofCompany return route handlers that first check who is asking, then apply a test for the kind
 * of transaction. A person's lists keep the order of the records, while withCompany turns it
 * round.
 */
import type { Context } from 'hono'
import type { AnyTransaction } from '../../src/services/history.ts'
import { ownerOf, personOf, refuse, type Server } from '../access.ts'

/**
 * The names under which a list may carry the time of a record; createdDtTime is the one that the
 * records are filtered by.
 */
type Time = 'createdDtTime' | 'createdTransnDtTime' | 'transactionDtTime' | 'createdDateTime'

/** The lists of what people paid, sent and received, for themselves and for the companies that they paid. */
export function historyRoutes({ town, main }: Server) {
  const isType =
    (...types: string[]) =>
    ({ type }: AnyTransaction) =>
      types.includes(type ?? '')
  const isTicket = ({ transactionType }: AnyTransaction) => transactionType === 'Event'
  // Gives till payments a transactionType, which is spelled with a capital S for scanAndPay but
  // unchanged for prescanAndPay.
  const tillNames: Record<string, string> = { scanAndPay: 'ScanAndPay', prescanAndPay: 'prescanAndPay' }

  /** A record as the lists have it; some call its time by a name of their own. */
  function shown({ createdDtTime, ...record }: AnyTransaction, time: Time = 'createdDtTime') {
    // The order of the spreads matters: a record that has a field named like time keeps its own
    // value, while the later lines overwrite what the record says. A status of Refunded without a
    // refundedAmount becomes approved. The tinNumber is made from the company's id without its
    // first character, so C42 gives 100-000042.
    const till = tillNames[record.type ?? '']
    return {
      [time]: createdDtTime,
      ...record,
      ...(till && { transactionType: till }),
      // a refund is a record of its own, beside the payment
      ...(record.status === 'Refunded' && record.refundedAmount === undefined && { status: 'approved' }),
      ...(record.commCustId && { tinNumber: `100-${String(record.commCustId).slice(1).padStart(6, '0')}` }),
    }
  }
  // Current records come before the earlier ones. withCompany reverses this to begin with the
  // oldest, so newer records have to stay in front.
  const find = (test: (row: AnyTransaction) => unknown) => [...town.transactions, ...town.earlier].filter(test)
  /** Lists of one company begin with the oldest. */
  const withCompany = (id: string, test: (row: AnyTransaction) => boolean) =>
    find((row) => row.commCustId === id && test(row))
      .map((row) => shown(row))
      .toReversed()

  // a person's own
  const paidBy = (id: string) => (row: AnyTransaction) => (row.endUserId ?? row.userId) === id
  const sentBy = (id: string) => (row: AnyTransaction) => row.senderId === id
  const receivedBy = (id: string) => (row: AnyTransaction) => row.receiverId === id
  const own =
    (of: (id: string) => (row: AnyTransaction) => boolean, test: (row: AnyTransaction) => boolean, time?: Time) =>
    (c: Context) => {
      const person = personOf(town, c)
      if (!person) return refuse(c, 'Not your transactions.', 403)
      // Both tests must hold: the kind of transaction, and the person's part in it as payer,
      // sender or receiver.
      return c.json(find((row) => test(row) && of(person.user.id)(row)).map((row) => shown(row, time)))
    }
  // paidBy looks at endUserId and uses userId only where the former is missing, so records with
  // either name are found.
  main.get('/mobileApp/scannedPayments/endUserId/:endUserId', own(paidBy, isType('scanAndPay')))
  main.get('/mobileApp/premiumScannedPayments/endUserId/:endUserId', own(paidBy, isType('prescanAndPay')))
  main.get('/mobileappext/myPaymentTransaction/userId/:endUserId', own(paidBy, isType('Bill Payment')))
  main.get('/mobileappext/myTransaction/userId/:endUserId', own(paidBy, isType('Donate')))
  main.get('/mobileApp/commCustEvents/eventTransaction/:endUserId/mobile', own(paidBy, isTicket))
  // The third argument renames the time for this list; without it the field stays createdDtTime.
  main.get('/mobileApp/payments/stripes/:endUserId', own(paidBy, isType('Kelvora'), 'transactionDtTime'))
  main.get('/mobileApp/topups/endUserId/:endUserId', own(paidBy, isType('TopUp'), 'createdTransnDtTime'))
  main.get('/mobileApp/bulkTopUp/endUserId/:endUserId', own(paidBy, isType('Bulk TopUp')))
  main.get('/mobileApp/promotionalCouponTransactions/endUserId/:endUserId', own(paidBy, isType('Promotional Coupon')))
  main.get('/mobileApp/endUserRedemption/endUserId/:endUserId', own(paidBy, isType('EndUser Redemption')))
  const isTransfer = isType('CreditTransfer')
  // A transfer is a single record. It appears in this list for the sender and in the next one for
  // the receiver.
  main.get('/mobileappext/endUser/endUserTransanctions/:endUserId', own(sentBy, isTransfer, 'createdDateTime'))
  main.get('/mobileappext/endUser/recieverTransanctions/:endUserId', own(receivedBy, isTransfer, 'createdDateTime'))
  // a conversion stands on one side only
  const sand = (other: AnyTransaction['paymentType']) => (row: AnyTransaction) =>
    row.type === 'SandDollar Transfer' && row.paymentType !== other
  // The sender's list leaves out SandToKVExchange and the receiver's list KvcToSandExchange, so a
  // conversion with the same person on both sides is shown once. Rows with another paymentType or
  // none can appear in both lists.
  main.get('/mobileappext/sandDollarInternalTransactions/:endUserId', own(sentBy, sand('SandToKVExchange')))
  main.get('/mobileappext/sandDollarReceivedTransactions/:endUserId', own(receivedBy, sand('KvcToSandExchange')))

  main.post('/mobileApp/endUserTransactions/endUserId/:endUserId', async (c) => {
    const person = personOf(town, c)
    if (!person) return refuse(c, 'Not your transactions.', 403)
    const { startDate, endDate } = await c.req.json<{ startDate: number | string; endDate: number }>()
    // Pages count from 0: page 1 with a limit of 10 gives the rows 10 to 19.
    const [page, limit] = [Number(c.req.query('page')), Number(c.req.query('limit'))]
    const { id } = person.user
    // Joins all three parts a person can have in a record, and a row that matches several of them
    // still appears once. Both dates are included in the range.
    const rows = find(
      (row) =>
        (paidBy(id)(row) || sentBy(id)(row) || receivedBy(id)(row)) &&
        row.createdDtTime >= Number(startDate) &&
        row.createdDtTime <= endDate,
    )
    return c.json(rows.slice(page * limit, (page + 1) * limit).map((row) => shown(row)))
  })
  main.get('/mobileappext/donate/:commCustId/:endUserId/getAllTrasactions', (c) => {
    const person = personOf(town, c)
    if (!person) return refuse(c, 'Not your transactions.', 403)
    // Of what this person paid to the company, only tickets, bills and donations are listed, not
    // payments at the till.
    const isKind = (row: AnyTransaction) => isTicket(row) || isType('Bill Payment', 'Donate')(row)
    return c.json(withCompany(c.req.param('commCustId'), (row) => isKind(row) && paidBy(person.user.id)(row)))
  })

  // a company's, for its administrators
  const ofCompany = (test: (row: AnyTransaction) => boolean) => (c: Context) => {
    const { number, commCustId } = c.req.param() as { number: string; commCustId: string }
    const person = town.people.find(({ user }) => user.id === ownerOf(town, c))
    // The number in the path must be that of the person asking, who must also be an administrator
    // of this very company. A person who was not found has no number to match and is refused here
    // too.
    if (person?.user.phnNumWithOutCode !== number || !person.rights[commCustId]?.includes('administrator'))
      return refuse(c, 'You are no administrator here.', 403)
    // Not narrowed to one payer: the administrator sees the records of everybody who paid the
    // company.
    return c.json(withCompany(commCustId, test))
  }
  main.get('/mobileappext/commCustEvents/companyTransactions/:number/:commCustId', ofCompany(isTicket))
  main.get('/mobileappext/donate/companyTransactions/:number/:commCustId', ofCompany(isType('Donate')))
  main.get('/mobileappext/billpayments/companyTransactions/:number/:commCustId', ofCompany(isType('Bill Payment')))
  main.get('/mobileApp/scannedPayments/mobileNum/:number/commCustId/:commCustId', ofCompany(isType('scanAndPay')))
  main.get('/mobileApp/premiumPayments/mobileNum/:number/commCustId/:commCustId', ofCompany(isType('prescanAndPay')))
}
