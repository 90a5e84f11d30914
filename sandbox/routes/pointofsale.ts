/*
 * Runs the tills of companies: it signs staff in, lists and totals payments and refunds, and
 * processes, cancels or refunds single payments. The tills scanAndPay and prescanAndPay share
 * their code: serve registers the reading routes for one till, and process, cancel and refund
 * build a handler for one. clerkOf decides who works at a till, by a person's rights or by an
 * employee's sign-in on a premium phone. Reports go from entries through reported to totalsOf and
 * rowsOf. Changes are made on the booked records themselves, so the next report shows them.
 */
import type { Context } from 'hono'
import { rounded } from '../../src/rules/money.ts'
import type {
  BatchReportTotals,
  ContributionRecord,
  PosChannel,
  PosMember,
  Refund,
} from '../../src/services/customer/pointofsale.ts'
import { routes } from '../../src/services/routes.ts'
import { ownerOf, refuse, type Server } from '../access.ts'
import { book, move, type Move } from '../town/ledger.ts'
import type { Till } from '../town/merchants.ts'
import type { Person, Right } from '../town/people.ts'
import { picture } from '../town/pictures.ts'
import {
  cashBackOf,
  categoriesOf,
  paymentsAt,
  refundAmount,
  refundCashBack,
  type Clerk,
  type Entry,
} from '../town/pointofsale.ts'
import { inSeconds, newId } from '../town/town.ts'

/** The filters of a report or a search; an absent, null, 0 or empty value filters nothing. */
interface Asked {
  /**
   * Counts only if the path names no company.
   */
  commCustId?: string
  startDate?: number | null
  endDate?: number | null
  /**
   * This field, the next and clerkId are three ways to name a member. isBy takes the first that is
   * not empty, with clerkId in front, and the value 'all' stands for everybody.
   */
  clerkMobileNum?: string
  cashBackClerkMobileNum?: string
  clerkId?: string
  /**
   * A piece is enough here and for endUserName, in capitals or small letters.
   */
  transactionId?: string | null
  endUserName?: string | null
  /**
   * The mere presence of this key, even with the value false, makes the search route answer as a
   * report.
   */
  cashBackPayment?: boolean
  contributionModule?: boolean
  /**
   * The list of contributions compares this strictly with the status of the payment, while rowsOf
   * skips it when it is empty.
   */
  status?: string
  module?: string
}

/**
 * An absent amount counts as 0, and rounding is done once, on the finished total: 1.5, undefined
 * and 2 give 3.5.
 */
const sum = <T>(items: T[], amountOf: (item: T) => number | undefined) =>
  rounded(items.reduce((total, item) => total + (amountOf(item) ?? 0), 0))
/**
 * Without a piece everything matches; the piece 'ann' is found in 'Joanna'.
 */
const has = (text: unknown, piece?: string | null) => !piece || String(text).toLowerCase().includes(piece.toLowerCase())

/** The points of sale: who works there, the payments that came in, and the reports on them. */
export function pointOfSaleRoutes({ town, main }: Server) {
  const owner = (c: Context) => town.people.find(({ user }) => user.id === ownerOf(town, c))
  // One of the given rights is enough. An unknown person, or a company where the person has no
  // rights, gives false.
  const may = (person: Person | undefined, company: string, ...any: Right[]) =>
    any.some((right) => person?.rights[company]?.includes(right))

  // The array is new at each call but the records in it are shared, so a change to a payment found
  // here is a change to the town.
  const booked = () => [...town.transactions, ...town.tills]

  // --- who works here

  const channel = (commCustId: string, lableName: string): PosChannel => ({
    id: `${commCustId}pos`,
    commCustId,
    lableName,
    listViewImg: { filePath: picture('Scan and Pay') },
    categories: categoriesOf(commCustId).map((categoryName) => ({ id: commCustId + categoryName, categoryName })),
  })
  main.post('/mobileApp/validatePOSMember', async (c) => {
    const { mobNumber, commCustId } = await c.req.json<{ mobNumber: string; commCustId: string }>()
    const person = owner(c)
    // The sent number must be that of the user who asks, who also needs a right at this very
    // company.
    if (person?.user.mobileNum !== mobNumber || !may(person, commCustId, 'manager', 'clerk'))
      return refuse(c, 'You are no member of this point of sale.', 403)
    // Manager is asked first, so someone with both rights is reported as a manager.
    const role = may(person, commCustId, 'manager') ? 'manager' : 'clerk'
    const member = { posId: `${commCustId}pos`, role }
    return c.json({ ...channel(commCustId, 'Point of Sale'), member } satisfies PosMember)
  })
  main.post('/mobileApp/validatePOSDevice', async (c) => {
    const { mobNumber, commCustId } = await c.req.json<{ mobNumber: string; commCustId: string }>()
    const person = owner(c)
    // The premium right admits the phone, not a member of staff; an employee then signs in on it
    // through validatePosMem.
    if (person?.user.mobileNum !== mobNumber || !may(person, commCustId, 'premium'))
      return refuse(c, 'This phone is no premium point of sale.', 403)
    return c.json(channel(commCustId, 'Premium Point of Sale'))
  })

  // An empId counts only together with its company, so two companies can use the same one.
  const employee = (empId: string | undefined, company: string | undefined) =>
    town.employees.find((one) => one.empId === empId && one.commCustId === company)
  const signedInHere = (c: Context, empId: string | undefined, company: string | undefined) => {
    const found = employee(empId, company)
    // A signed-out employee has no phone. Without the first test, that undefined would equal the
    // undefined number of an unknown user and count as signed in.
    return found?.phone && found.phone === owner(c)?.user.mobileNum ? found : undefined
  }
  main.post('/mobileApp/validatePosMem', async (c) => {
    const { empId, pwd, commCustId } = await c.req.json<Record<'empId' | 'pwd' | 'commCustId', string>>()
    const phone = owner(c)
    if (!may(phone, commCustId, 'premium')) return refuse(c, 'This phone is no premium point of sale.', 403)
    const found = employee(empId, commCustId)
    // An unknown employee has no password to compare, so the answer is the same as for a wrong
    // one.
    if (found?.password !== pwd) return refuse(c, 'User ID or password is <b>not correct</b>.', 401)
    // Asked after the password, so the status is told to someone who knows it.
    if (found.status !== 'active') return refuse(c, 'You no longer work here.', 403)
    // only one employee can be signed in on a phone
    for (const other of town.employees) if (other.phone === phone!.user.mobileNum) other.phone = undefined
    // This field is the whole sign-in. It holds one number, so signing in on a second phone signs
    // the employee out of the first.
    found.phone = phone!.user.mobileNum
    return c.json({ empId, empName: found.empName })
  })
  main.put('/mobileApp/updatePremiumPOSMemPwd', async (c) => {
    const { empId, pwd, commCustId } = await c.req.json<Record<'empId' | 'pwd' | 'commCustId', string>>()
    const found = signedInHere(c, empId, commCustId)
    if (!found) return refuse(c, 'Nobody is signed in here.', 403)
    found.password = pwd
    return c.body(null, 204)
  })
  main.put('/mobileApp/premiumPOSMem/logout', async (c) => {
    const { empId, commCustId } = await c.req.json<{ empId: string; commCustId: string }>()
    const found = signedInHere(c, empId, commCustId)
    if (!found) return refuse(c, 'Nobody is signed in here.', 403)
    // From here on clerkOf no longer finds the employee, and the premium till refuses requests
    // from this phone until the next sign-in.
    found.phone = undefined
    return c.body(null, 204)
  })
  main.get(routes.loginuserdetailspremium, (c) => {
    const { mobileNum } = c.req.param()
    if (owner(c)?.user.mobileNum !== mobileNum) return refuse(c, 'Not your phone.', 403)
    const here = town.employees.filter(({ phone }) => phone === mobileNum)
    return c.json(here.map(({ empId, commCustId, empName }) => ({ empId, commCustId, empName })))
  })
  main.get(routes.getpremiumempidget, (c) => {
    const { empId, commCustId } = c.req.param()
    const found = employee(empId, commCustId)
    if (!found) return refuse(c, 'There is no such employee.', 404)
    const { role, status, empName } = found
    // True if the employee is signed in on the phone that asks; a sign-in on another phone gives
    // false.
    return c.json({ role, status, empName, onlineStatus: !!signedInHere(c, empId, commCustId) })
  })

  /** The one who asks, if they work at this till of the company. */
  function clerkOf(c: Context, till: Till, company = ''): Clerk | undefined {
    const person = owner(c)
    const phone = person?.user.mobileNum
    // At this till the clerk is the person and the id is their phone number; at the other it is
    // the employee's empId. change compares this id with the request, and process and cancel store
    // it as clerkId.
    if (till === 'scanAndPay')
      return may(person, company, 'manager', 'clerk')
        ? { id: phone!, name: person!.user.endUserName!, role: may(person, company, 'manager') ? 'manager' : 'clerk' }
        : undefined
    // The test for a phone keeps a user without a number from matching employees who are signed
    // out.
    const found = town.employees.find((one) => one.commCustId === company && !!phone && one.phone === phone)
    // A sign-in is not enough by itself: once the person loses the premium right, the till is
    // closed to them even while an employee is signed in.
    return found && may(person, company, 'premium')
      ? { id: found.empId, name: found.empName, role: found.role, phone }
      : undefined
  }
  const stranger = (c: Context) => refuse(c, 'You do not work at this point of sale.', 403)

  main.get(routes.getallposmemberslist, (c) => {
    const { commCustId } = c.req.param()
    if (!clerkOf(c, 'scanAndPay', commCustId)) return stranger(c)
    const members = town.people.filter((person) => may(person, commCustId, 'manager', 'clerk'))
    return c.json(
      members.map((person) => ({
        mobNumber: person.user.mobileNum,
        endUserName: person.user.endUserName,
        role: may(person, commCustId, 'manager') ? 'Manager' : 'clerk',
      })),
    )
  })
  main.get(routes.getallposmemberslistpremium, (c) => {
    const { commCustId } = c.req.param()
    if (!clerkOf(c, 'prescanAndPay', commCustId)) return stranger(c)
    const members = town.employees.filter((one) => one.commCustId === commCustId)
    // Positions begin at 2: the first employee gets 2, the third 4.
    return c.json(members.map(({ empId, empName, role }, place) => ({ empId, empName, role, position: place + 2 })))
  })

  // --- what one till serves; the other has the same under names of its own

  function serve(
    till: Till,
    names: Record<'payments' | 'refunds' | 'pages' | 'search' | 'batch', string>,
    rows: string,
  ) {
    // Collected anew for each request, so payments and refunds booked meanwhile are included.
    const entries = (company: string) => paymentsAt(booked(), company, till)
    /** Answers staff of the company that a request names, and nobody else. */
    const forStaff =
      (answer: (c: Context, company: string, asked: Asked) => unknown) =>
      async (c: Context): Promise<Response> => {
        // A GET has no body to parse, so its filters stay empty.
        const asked = c.req.method === 'POST' ? await c.req.json<Asked>() : {}
        // The company in the path goes before the one in the body. The same value is checked
        // against the clerk's rights and handed to the answer, so nobody can be checked for one
        // company and served another.
        const company = c.req.param('commCustId') ?? asked.commCustId ?? ''
        return clerkOf(c, till, company) ? c.json(answer(c, company, asked) as object) : stranger(c)
      }
    const pageOf = <T>(c: Context, all: T[]) => {
      const [page, limit] = [Number(c.req.query('page')), Number(c.req.query('limit'))]
      // Pages count from 0: page 2 with a limit of 10 takes items 20 to 29. A missing page or
      // limit becomes NaN, which slice reads as 0, so the result is empty.
      return all.slice(page * limit, (page + 1) * limit)
    }

    // A flat list in which the cash back refunds of a payment stand before the payment itself;
    // other refunds are left to the next route.
    main.get(
      names.payments,
      forStaff((_, company) =>
        entries(company).flatMap(({ mainTransaction, cashBackRefunds }) => [...cashBackRefunds, mainTransaction]),
      ),
    )
    main.get(
      names.refunds,
      forStaff((_, company) =>
        entries(company).flatMap(({ refundTransactions, cashBackRefunds }) => [
          ...refundTransactions,
          ...cashBackRefunds,
        ]),
      ),
    )
    main.get(
      `/mobileApp/${names.pages}/commCustId/:commCustId`,
      forStaff((c, company) => pageOf(c, entries(company))),
    )

    const isBy = ({ clerkId, clerkMobileNum, cashBackClerkMobileNum }: Asked) => {
      // The operator passes over empty strings too, so a blank clerkId does not hide a phone
      // number in the next field.
      const member = clerkId || clerkMobileNum || cashBackClerkMobileNum || 'all'
      // A payment that nobody has handled carries no clerkId and is therefore found under 'all'
      // alone.
      return (record: { clerkId?: string }) => member === 'all' || record.clerkId === member
    }
    // Both ends belong to the period. A missing start or end, or a 0, leaves that side open.
    const isIn =
      ({ startDate, endDate }: Asked) =>
      (time: number) =>
        time >= (startDate || 0) && time <= (endDate || Infinity)

    /** What a report is about: payments that were handled, and refunds, each by whom and when it was done. */
    function reported(company: string, asked: Asked) {
      // A payment is dated by updatedDate once it has been handled and by createdDtTime until
      // then.
      const [by, during] = [isBy(asked), isIn(asked)]
      const all = entries(company)
      // A refund is judged by its own clerk and time, not by those of the payment. A payment from
      // last week that is refunded today belongs to today's refunds.
      const mine = (refund: Entry['refundTransactions'][number]) => by(refund) && during(refund.createdDtTime)
      // refunded and returned hold whole entries with at least one matching refund, whereas
      // refunds and cashBackRefunds hold the matching records alone. If one of three refunds lies
      // in the period, the row shows all three but the totals count one.
      return {
        all,
        payments: all.filter(
          ({ mainTransaction: { updatedDate, createdDtTime, ...payment } }) =>
            by(payment) && during(updatedDate || createdDtTime),
        ),
        refunded: all.filter(({ refundTransactions }) => refundTransactions.some(mine)),
        returned: all.filter(({ cashBackRefunds }) => cashBackRefunds.some(mine)),
        refunds: all.flatMap(({ refundTransactions }) => refundTransactions).filter(mine),
        cashBackRefunds: all.flatMap(({ cashBackRefunds }) => cashBackRefunds).filter(mine),
      }
    }
    type Reported = ReturnType<typeof reported>

    // Works on the payments chosen by member and time. The filters for cash back, contributions
    // and status act in rowsOf, so they change the rows but not these totals.
    function totalsOf({ payments, refunds, cashBackRefunds }: Reported): BatchReportTotals {
      // cancelled payments count as taken too, since their total is subtracted
      const handled = payments.map(({ mainTransaction }) => mainTransaction).filter(({ updatedDate }) => updatedDate)
      const given = handled.flatMap(({ contributes = [] }) => contributes)
      // Contributions are grouped by name, in the order in which the names first occur: parts of 2
      // and 3 under one name become a single line of 5. totalCashBackRefundVat is sent as text
      // with two decimals, the other totals as numbers.
      return {
        totalTransProcessed: sum(handled, ({ netAmount }) => netAmount),
        totalRefundProcessed: sum(refunds, ({ refundedAmount }) => refundedAmount),
        totalCancelledAmount: sum(
          handled.filter(({ status }) => status === 'cancelled'),
          ({ paymentAmtWithCashBack }) => paymentAmtWithCashBack,
        ),
        totalCashBackAmt: sum(handled, ({ cashBackAmt }) => cashBackAmt),
        totalCashBackCC: sum(handled, ({ cashBackKWFees }) => cashBackKWFees),
        totalCashBackVat: sum(handled, ({ cashBackVatAmt }) => cashBackVatAmt),
        totalCashBackRefundAmt: sum(cashBackRefunds, ({ paymentAmtWithCashBack }) => paymentAmtWithCashBack),
        totalCashBackRefundCC: sum(cashBackRefunds, ({ cashBackKWFees }) => cashBackKWFees),
        totalCashBackRefundVat: sum(cashBackRefunds, ({ cashBackVatAmt }) => cashBackVatAmt).toFixed(2),
        totalRevPartRev: sum(handled, ({ cashBackRevPartRev }) => cashBackRevPartRev),
        contributes: [...new Set(given.map(({ metaDataName }) => metaDataName))].map((metaDataName) => {
          const parts = given.filter((part) => part.metaDataName === metaDataName)
          return {
            metaDataName,
            amount: sum(parts, ({ amount }) => amount),
            conCC: sum(parts, ({ kwFees }) => kwFees),
            vatAmt: sum(parts, ({ vatAmt }) => vatAmt),
          }
        }),
      }
    }

    /** The payments of the type that was asked for. */
    function rowsOf({ payments, refunded, returned }: Reported, type: string | undefined, asked: Asked): Entry[] {
      // A payment with both kinds of refund is in both lists. The set drops the repeat, which
      // works because both lists hold the same objects.
      if (type === 'refund') return [...new Set([...refunded, ...returned])]
      const { cashBackPayment, contributionModule, status } = asked
      // A filter that is not set lets everything pass, and those that are set must all hold.
      return payments.filter(
        ({ mainTransaction }) =>
          (!cashBackPayment || mainTransaction.cashBackPayment) &&
          (!contributionModule || mainTransaction.contributionModule) &&
          (!status || mainTransaction.status === status),
      )
    }

    main.post(
      `/mobileApp/${names.search}/commCustId/:commCustId/transType/:type`,
      forStaff((c, company, asked) => {
        // Applied before the paging in both branches, so pages are cut from the matches and not
        // from the full list.
        const found = (list: Entry[]) =>
          list.filter(
            ({ mainTransaction: { transactionId, endUserName } }) =>
              has(transactionId, asked.transactionId) && has(endUserName, asked.endUserName),
          )
        // reports name a member, or none; a search for payments goes by the time at which they were made
        if ('cashBackPayment' in asked)
          return pageOf(c, found(rowsOf(reported(company, asked), c.req.param('type'), asked)))
        // This branch looks at the time, the transaction id and the name; the type in the path and
        // the member play no part.
        const during = isIn(asked)
        return pageOf(
          c,
          found(entries(company)).filter(({ mainTransaction }) => during(mainTransaction.createdDtTime)),
        )
      }),
    )
    // Sends totals and rows in one object, with the rows under the key that serve was given.
    // Unlike the search, it returns them without paging.
    main.post(
      `/mobileApp/${names.batch}/commCustId/:commCustId/transType/:type`,
      forStaff((c, company, asked) => {
        const report = reported(company, asked)
        return { ...totalsOf(report), [rows]: rowsOf(report, c.req.param('type'), asked) }
      }),
    )

    // For reports whose path carries no company; forStaff then takes it from the body.
    const managers = (answer: (report: Reported) => object) =>
      forStaff((_, company, asked) => answer(reported(company, asked)))
    // These handlers are returned, not registered, because their paths are bound below, and the
    // one for contributions has to be picked while a request is being served.
    return {
      refunds: managers((report) => ({ ...totalsOf(report), [rows]: report.refunded })),
      cashBack: managers((report) => ({ ...totalsOf(report), [rows]: report.returned })),
      // Sets the status itself instead of using the one in the request. Each row is flattened: the
      // fields of the payment stand beside its lists of refunds, with no mainTransaction around
      // them.
      cancelled: (name: string) =>
        managers((report) => ({
          ...totalsOf(report),
          [name]: rowsOf(report, 'transaction', { status: 'cancelled' }).map(({ mainTransaction, ...refunds }) => ({
            ...mainTransaction,
            ...refunds,
          })),
        })),
      contributions: forStaff((_, company, asked): ContributionRecord[] =>
        reported(company, asked).payments.flatMap(({ mainTransaction: payment }) =>
          (payment.contributes ?? [])
            .filter(({ amount }) => amount > 0 && payment.status === asked.status)
            .map(({ metaDataName, amount, status }) => ({
              transactionId: payment.transactionId,
              endUserName: payment.endUserName,
              metaDataName,
              actualAmt: amount,
              status,
              createdDtTime: payment.createdDtTime,
              updatedDate: payment.updatedDate,
            })),
        ),
      ),
    }
  }

  // The call registers this till's routes at once; what it returns are the handlers for the
  // remaining reports.
  const normal = serve(
    'scanAndPay',
    {
      payments: routes.postransactiongetbyid,
      refunds: routes.scanandpayrefundlist,
      pages: 'scannedPaymentRefundsWithLimit',
      search: 'scanandpaypayments',
      batch: 'scannedPaymentsBatchReport',
    },
    'payments',
  )
  main.post('/mobileApp/scannedPaymentsManagerReport', normal.refunds)
  main.post('/mobileApp/scannedPayCashBackManagerReport', normal.cashBack)
  main.post('/mobileApp/scanPayCancelManagerReport', normal.cancelled('cancelledPayments'))
  const premium = serve(
    'prescanAndPay',
    {
      payments: routes.postransactiongetbyidpremium,
      refunds: routes.scanandpayrefundlistpremium,
      pages: 'refundPremiumScannedPaymentWithLimit',
      search: 'premiumScanPay',
      batch: 'premiumScanPayBatchReport',
    },
    'premiumPayments',
  )
  main.post('/mobileApp/premiumScanPayManagerReport', premium.refunds)
  main.post('/mobileApp/premiumCashBackManagerReport', premium.cashBack)
  main.post('/mobileApp/premiumCancelManagerReport', premium.cancelled('premiumCancelPayments'))
  main.post('/mobileappext/contributions/commCustId/:commCustId', async (c) => {
    // The body is read here and once more in contributions, which works because Hono keeps a body
    // that it has read.
    const { module } = await c.req.json<Asked>()
    // Any other module, or none, means the normal till.
    return (module === 'PremiumScanPay' ? premium : normal).contributions(c)
  })

  // --- processing, cancelling and refunding

  interface Change {
    /**
     * Compared as text, so a number and a string with the same digits find the same payment.
     */
    transactionId: string
    commCustId?: string
    /**
     * Must name the clerk who asks: a premium employee by empId here, or a person by phone number
     * in clerkMobileNum, which counts if clerkId is absent.
     */
    clerkId?: string
    clerkMobileNum?: string
    /**
     * Stored by process; cancelling and refunding do not read it.
     */
    categories?: string[]
  }
  /** The payment that a request is to change, and who does it; else why not. */
  async function change<Sent extends Change>(
    c: Context,
    till: Till,
    forManagers: boolean,
    idOf = ({ transactionId }: Sent) => transactionId,
  ) {
    const sent = await c.req.json<Sent>()
    // Records that point to a main transaction are passed over, as are payments of the other till.
    const payment = booked().find(
      (one) => one.type === till && !one.mainTransactionId && String(one.transactionId) === String(idOf(sent)),
    )
    // The company is taken from the payment, not from the request, so the rights are checked where
    // the payment belongs. An unknown payment leaves clerk undefined and is refused as if a
    // stranger had asked.
    const clerk = payment && clerkOf(c, till, String(payment.commCustId))
    if (!clerk || (sent.clerkId ?? sent.clerkMobileNum) !== clerk.id) return { refused: stranger(c) }
    // The role clerk is turned away, and any other role passes.
    if (forManagers && clerk.role === 'clerk') return { refused: refuse(c, 'Only a manager can do this.', 403) }
    return { sent, payment, clerk }
  }
  // If the id belongs to no person the list is empty, and no wallet is credited.
  const payerOf = (id: unknown, credits: number): Move[] =>
    town.people.filter(({ user }) => user.id === id).map((person) => [person, credits])

  const process = (till: Till) => async (c: Context) => {
    const { refused, sent, payment, clerk } = await change(c, till, false)
    if (refused) return refused
    // A payment leaves the pending state once, so repeating the request gives 409.
    if (payment.status !== 'pending') return refuse(c, 'This payment is no longer pending.', 409)
    const { id: clerkId, name: clerkName } = clerk
    // No credits move at this step. Setting updatedDate marks the payment as handled, and from
    // then on totalsOf counts it.
    Object.assign(payment, {
      status: 'approved',
      updatedDate: inSeconds(),
      categories: sent.categories,
      clerkId,
      clerkName,
    })
    return c.body(null, 204)
  }
  const cancel = (till: Till) => async (c: Context) => {
    const { refused, payment, clerk } = await change(c, till, true)
    if (refused) return refused
    if (payment.status !== 'pending') return refuse(c, 'This payment is no longer pending.', 409)
    const { id: clerkId, name: clerkName } = clerk
    // The payer gets back the whole sum, cash back included. This moves credits without handing
    // the ledger a new record; the cancellation shows in the payment itself.
    move(payerOf(payment.endUserId, payment.paymentAmtWithCashBack!))
    // updatedDate is set here too, so the payment counts as taken in the totals, where its amount
    // appears among the cancelled ones.
    Object.assign(payment, { status: 'cancelled', updatedDate: inSeconds(), balAmt: 0, clerkId, clerkName })
    return c.body(null, 204)
  }
  const refund = (till: Till) => async (c: Context) => {
    // The request may name the payment by its transactionId or, if that is empty, by
    // cashBackTransId, which is traced to the transactionId of the same record.
    const { refused, sent, payment, clerk } = await change<
      Refund & Change & { scannedPayment?: boolean; premiumPayment?: boolean }
    >(
      c,
      till,
      true,
      ({ transactionId, cashBackTransId }) =>
        transactionId || String(booked().find((one) => one.cashBackTransId === cashBackTransId)?.transactionId),
    )
    if (refused) return refused
    // The amount counts only if the request is marked as a refund of the payment. Marked so,
    // '5.00' gives 5; a request for the cash back alone gives 0.
    const amount = (sent.scannedPayment ?? sent.premiumPayment) ? Number(sent.refundedAmount) : 0
    const { cashBackRefunds } = paymentsAt(booked(), String(payment.commCustId), till).find(
      ({ mainTransaction }) => mainTransaction.transactionId === payment.transactionId,
    )!
    if (payment.status !== 'approved') return refuse(c, 'Only processed payments can be refunded.', 409)
    // An amount of 0 is accepted if the cash back is to be returned, so a request has to ask for
    // at least one of the two.
    if (!(amount > 0) && !sent.cashBackPayment) return refuse(c, 'There is nothing to refund.')
    // Where no balance is recorded, the net amount is the limit. With a net amount of 50 and a
    // balance of 20, a refund of 20 passes and one of 25 is refused.
    if (amount > (payment.balAmt ?? payment.netAmount!)) return refuse(c, 'This is more than the balance.', 409)
    // Cash back goes back whole and once: the payment must have included it, and no earlier refund
    // of it may exist.
    if (sent.cashBackPayment && (!payment.cashBackPayment || cashBackRefunds.length))
      return refuse(c, 'The cash back was refunded before.', 409)
    // The amount and the cash back are booked as separate records with ids of their own, so one
    // request can produce two.
    if (amount) {
      const record = refundAmount(payment, amount, clerk, newId('RF'), sent.description)
      book(town, payerOf(payment.endUserId, amount), record)
    }
    if (sent.cashBackPayment)
      book(
        town,
        payerOf(payment.endUserId, cashBackOf(payment)),
        refundCashBack(payment, clerk, newId('CBR'), sent.description),
      )
    // cashBackRefunds was read before this request booked anything, so cash back returned just now
    // has to be told from the request.
    const returned = !payment.cashBackPayment || !!cashBackRefunds.length || sent.cashBackPayment
    // Both parts must be back. A payment with a balance of 0 but its cash back outstanding stays
    // approved; otherwise the status check above would refuse the later refund of the cash back.
    if (payment.balAmt === 0 && returned) payment.status = 'Refunded'
    return c.body(null, 204)
  }
  // Each path fixes its till, and change finds payments of that type alone, so a premium payment
  // cannot be handled through a route of the normal till.
  main.put('/mobileApp/updateScanAndPayStatus', process('scanAndPay'))
  main.put('/mobileApp/updatePremiumPaymentStatus', process('prescanAndPay'))
  main.put('/mobileApp/cancelScannedPayment', cancel('scanAndPay'))
  main.put('/mobileApp/cancelPremiumScannedPayment', cancel('prescanAndPay'))
  main.put('/mobileApp/refundScannedPaymentWithCashback', refund('scanAndPay'))
  main.put('/mobileApp/refundPremiumScanPaymentWithCashback', refund('prescanAndPay'))
}
