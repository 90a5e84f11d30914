/*
 * Checks how transactions are fetched, counted, grouped and shown, from a single card up to whole
 * screens. The cards are tried as plain functions on rows made by hand. The screens run against a
 * sandbox town: openCounts goes to an overview and waits for its rows, a press or open leads on,
 * and openCards reads the list at the place reached. Lists are held between screens, so they are
 * forgotten before each test. Faults put into the town show what happens when replies are late or
 * fail, and the event 'settled' tells the open screens that money has moved.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import type { Sandbox } from '../sandbox/server'
import { inSeconds } from '../sandbox/town/town'
import { receivedDay } from '../src/rules/dates'
import { pressBack } from '../src/shell/back'
import { raise } from '../src/shell/events'
import { current, go } from '../src/shell/go'
import type { Sent } from '../src/shell/states'
import { alltransactions } from '../src/areas/transactions/alltransactions'
import { describe as cardOf, type CardOptions } from '../src/areas/transactions/cards'
import { counts } from '../src/areas/transactions/counts'
import { forgetLists, is, merge, type Row } from '../src/areas/transactions/lists'
import { parties } from '../src/areas/transactions/parties'
import { transactioncards } from '../src/areas/transactions/transactioncards'
import { answerDialogs, openScreen, openTown, show } from './town'

/**
 * A variable and not a constant, because the administrator's test replaces the town with one where
 * somebody else is signed in. callsTo and the helpers that add rows read it when they are called.
 */
let town: Sandbox
beforeEach(async () => {
  town = await openTown({ as: 'u1' })
  forgetLists()
})

/**
 * Polls until the function gives exactly true, so anything merely truthy has to be turned into a
 * boolean by the caller. The first check is made at once; a condition that already holds does not
 * wait for work about to begin.
 */
const settled = (test: () => unknown) => vi.waitFor(() => expect(test()).toBe(true), { timeout: 3000 })

async function openCounts(
  name: 'alltypetransactions' | 'myrecevingtransactions' | 'allcommcusttransactions' | 'allcompanytransactions',
  params: object = {},
) {
  // The state is entered before its controller runs, so that the controller finds the params in
  // place.
  await go(name, params as Sent<typeof name>)
  const opened = openScreen(counts)
  // An empty list of rows would pass the second condition by itself, which is why waiting is
  // checked as well.
  await settled(() => !opened.screen.waiting && opened.screen.rows.every(({ loading }) => !loading.on))
  // Rows that failed have no data and appear as undefined, which keeps them apart from a count of
  // 0.
  const shown = () => Object.fromEntries(opened.screen.rows.map(({ label, data }) => [label, data?.count]))
  const press = (label: string) => opened.screen.press(opened.screen.rows.find((row) => row.label === label)!)
  return { ...opened, shown, press }
}
/**
 * Does not navigate: it shows the cards of wherever the last go, press or open has led. The scope
 * stays open until the next openTown stops it.
 */
async function openCards() {
  const opened = openScreen(transactioncards)
  await settled(() => !opened.screen.list.loading)
  return opened.screen
}

describe('a card', () => {
  const lines = (row: Row, options?: CardOptions) =>
    cardOf(row, options).lines.map(({ label, value }) => `${label} ${value}`)
  // The amounts fit together, so that totals can be followed: 18.40 + 0.96 = 19.36 for the
  // payment, and 20.00 + 0.55 + 0.04 = 20.59 for the cash back with its charges.
  const paid = { shareAmount: 18.4, kwFees: 0.96, netAmount: 19.36, paymentAmtWithCashBack: 0 }
  const back = { cashBackPayment: true, cashBackAmt: 20, cashBackKWFees: 0.55, cashBackVatAmt: 0.04 }

  // Each case gives a row and its lines in order. The first total is 19.36 + 20.59 + 1.00 for the
  // contribution = 40.95. States are compared with their exact spelling: 'cancelled' changes the
  // label of the total, 'CANCELLED' does not. Events are numbered by place, so two of the same
  // name stay apart. A missing field usually drops its line; the administrator's complete card
  // keeps the label with nothing behind it.
  test.each<[what: string, row: Row, lines: string[], options?: CardOptions]>([
    [
      'a payment with cash back and contributions',
      {
        ...paid,
        ...back,
        transactionId: 'SP1',
        paymentAmtWithCashBack: 40.95,
        contributionModule: true,
        contributes: [{ metaDataName: 'School lunches', actualAmt: 1 }],
        description: '',
      },
      [
        'Transaction ID: SP1',
        'S&P Amount: $18.40',
        'Convenience Fee: $0.96',
        'CASH Back Amount: $20.00',
        'CASH Back Convenience Fee: $0.55',
        'CASH Back VAT Fee: $0.04',
        'School lunches: $1.00',
        'Total Amount: $40.95',
      ],
    ],
    [
      'a payment whose state is not one of the exact names',
      { ...paid, status: 'CANCELLED' },
      ['S&P Amount: $18.40', 'Convenience Fee: $0.96', 'Total S&P Amount: $19.36'],
    ],
    [
      'a cancelled payment',
      { ...paid, status: 'cancelled' },
      ['S&P Amount: $18.40', 'Convenience Fee: $0.96', 'Total Amount: $19.36'],
    ],
    [
      'cash back that was returned',
      {
        ...back,
        status: 'cashBackRefund',
        transactionType: 'ScanAndPay',
        cashBackTransId: 'CB1',
        paymentAmtWithCashBack: 39.95,
      },
      ['Transaction ID: CB1', 'Paid Amount: $39.95', 'CASH Back Refunded Amount: $20.00'],
    ],
    [
      'tickets of two events with the same name',
      { eventNames: ['Rush', 'Rush'], totalTickets: [1, 4], ticketPrice: [6.25, 11.4], subTotal: 60.66 },
      [
        'Event Names: 1)Rush 2)Rush',
        'Number of Tickets: 1)1 2)4',
        'Ticket Price: 1)$6.25 2)$11.40',
        'Total Amount: $60.66',
      ],
    ],
    [
      'a bill, whose account shows only where it is known to be at the company or elsewhere',
      { type: 'Bill Payment', paymentAmount: 5, accountNumber: '1', epayActNum: '2' },
      ['Transaction Type: Bill Payment', 'Total Amount: $5.00'],
    ],
    [
      'a bill at an outside biller',
      { paymentAmount: 5, accountNumber: '1', epayActNum: '2', cableBahamasPay: true },
      ['Total Amount: $5.00', 'Account Number: 2'],
    ],
    [
      'a bill as the administrator of the company reads it, with fields that are missing',
      { type: 'Bill Payment', transactionId: 'T1', paymentTransactionId: 'P1', actualBillpayment: 5 },
      [
        'Transaction ID: T1',
        'Company Name: ',
        'TIN: ',
        'BillPayment: $5.00',
        'Convenience Fee: ',
        'Total Amount: ',
        'Description / Notes: ',
      ],
      { kind: 'bill', complete: true, admin: true },
    ],
    [
      'credits bought by card, without what the card service knows of it',
      { id: 'K1', type: 'Kelvora', amount: 100, currency: 'usd', stripeToken: 'tok', stripeCardId: 'C1' },
      ['Transaction ID: K1', 'Amount: USD $100.00'],
    ],
    [
      'credits that became Sand Dollar',
      { type: 'SandDollar Transfer', paymentType: 'KvcToSandExchange', amount: 40, kwFees: 0.7 },
      ['Type: Credits to Sand Dollar', 'Amount: $40.00', 'Convenience Fee: $0.70'],
    ],
    [
      'a kind without a card of its own',
      { id: 'X1', type: 'Shop Order', commCustName: 'Straw Market Online', amount: 3 },
      ['Transaction ID: X1', 'Company Name: Straw Market Online', 'Transaction Type: Shop Order', 'Amount: $3.00'],
    ],
  ])('of %s', (_, row, expected, options) => expect(lines(row, options)).toEqual(expected))

  const transfer = { senderId: 'u1', senderName: 'Alma', receiverId: 'u2', receiverName: 'Ben', amount: 5 }
  const atTill = { ...paid, commCustName: 'Conch Corner', endUserName: 'Alma' }
  const topUp = { bulkTransactionId: 'BT20', commCustName: 'Coral Telecom', amount: 20 }
  // Money that left has a minus sign (the typographic one, not a hyphen), money that came in a
  // plus. Cancelled payments, card purchases and exchanges with Sand Dollar have neither. An
  // exchange into Sand Dollar adds the fee, 40 + 0.70 = 40.70, while the way back shows the bare
  // 40.00. Where the amount is unknown the card gives undefined, never a zero that would look like
  // a real sum.
  test.each<[what: string, row: Row, whom: string, amount: string | undefined, options?: CardOptions]>([
    ['a payment', atTill, 'Conch Corner', '−$19.36'],
    ['the same for the company', atTill, 'Alma', '+$19.36', { kind: 'scan', admin: true }],
    ['a cancelled payment', { ...atTill, status: 'cancelled' }, 'Conch Corner', '$19.36'],
    ['a refund', { ...atTill, status: 'Refunded', refundedAmount: 4 }, 'Conch Corner', '+$4.00'],
    ['a refund of an unknown amount', { ...atTill, status: 'Refunded' }, 'Conch Corner', undefined],
    ['credits that were sent', transfer, 'Ben', '−$5.00'],
    ['credits that were received', { ...transfer, senderId: 'u2', receiverId: 'u1' }, 'Alma', '+$5.00'],
    [
      'credits that became Sand Dollar, with the fee that the wallet paid',
      { paymentType: 'KvcToSandExchange', amount: 40, kwFees: 0.7 },
      'Credits to Sand Dollar',
      '$40.70',
    ],
    [
      'Sand Dollar that became credits',
      { paymentType: 'SandToKVExchange', amount: 40, kwFees: 0.7 },
      'Sand Dollar to credits',
      '$40.00',
    ],
    [
      'cash back that was returned with its charges',
      { ...atTill, ...back, status: 'cashBackRefund' },
      'Conch Corner',
      '+$20.59',
    ],
    [
      'credits bought by card, which cost more than they are',
      { type: 'Kelvora', amount: 35, currency: 'usd' },
      'Credits Bought by Card',
      'USD $35.00',
    ],
    ['a top-up', { ...topUp, voidAmt: null }, 'Coral Telecom', '+$20.00'],
    ['a top-up that was made void, as all kinds list it', { ...topUp, voidAmt: 20 }, 'Coral Telecom', '−$20.00'],
    [
      'a redemption among the top-ups',
      { ...topUp, transactionType: 'endUserRedeeption' },
      'EndUser Redemption',
      '−$20.00',
    ],
    ['tickets without their total', { eventNames: ['Rush'], eventVATTax: 0, commCustName: 'Gala' }, 'Gala', undefined],
    ['a payment without its amount', { type: 'Donate', commCustName: 'Relief' }, 'Relief', undefined],
    ['a cancelled order, not an order again', { type: 'Cancelled Order', amount: 28.47 }, 'Cancelled Order', '$28.47'],
  ])('begins with whom and how much: %s', async (_, row, whom, amount, options) => {
    // The direction of a transfer is seen from the person signed in: with u1 as sender it is a
    // minus, with u1 as receiver a plus.
    await openTown({ as: 'u1' })
    expect(cardOf(row, options)).toMatchObject({ whom, amount })
  })
})

/**
 * Counts the requests whose recorded call contains the piece, over the whole test unless the town
 * is replaced.
 */
const callsTo = (piece: string) => town.calls.filter((call) => call.includes(piece)).length

describe('my transactions', () => {
  test('are counted by kind; transfers again by their direction, where those to nobody are left out', async () => {
    // A Sand Dollar transfer that u1 sent and that names no receiver, dated long ago so that it
    // cannot fall into the current week.
    town.town.earlier.push({
      id: 'S1',
      createdDtTime: 1,
      type: 'SandDollar Transfer',
      senderId: 'u1',
      paymentType: 'SandCustToEndTransfer',
    })
    const { screen, shown, press } = await openCounts('alltypetransactions')
    // the kinds below it count all their years
    expect(screen.rows[0]!.data!.period).toBe('Current Week')
    // The first row covers a week and the others do not, so it can be smaller than the sum of the
    // rest: 5 here, the same as scan and pay alone.
    expect(shown()).toEqual({
      'All Transactions': 5,
      'Scan and Pay Transactions': 5,
      'Bill Payment Transactions': 2,
      'Donate Transactions': 3,
      'Event Transactions': 1,
      'Credits Bought by Card': 1,
      'TopUp Transactions': 4,
      'Credit Transactions': 3,
      'Promotional Coupon': 1,
      'EndUser Redemption': 2,
      'Sand Dollar Transactions': 3,
    })
    await press('Sand Dollar Transactions')
    // The press has put the kind into current.params, and passing these on opens the directions of
    // just that kind. The two directions need not add up to the count before: 3 and 1 stand
    // against 3 for Sand Dollar, 1 and 1 against 3 for credits.
    const sandDollar = await openCounts('myrecevingtransactions', current.params)
    expect(sandDollar.shown()).toEqual({ 'Sand Dollar Sent': 3, 'Sand Dollar Received': 1 })
    const credits = await openCounts('myrecevingtransactions', { type: 'Credit Transactions' })
    expect(credits.shown()).toEqual({ 'Credits Sent': 1, 'Credits Received': 1 })
  })

  test('of a kind have one row for each company, which leads to those with it', async () => {
    await go('mytransactions', { type: 'EndUser Redemption' })
    const { screen } = openScreen(parties)
    await settled(() => !!screen.data)
    // Rows that name no company are gathered under a label of their own instead of being lost, and
    // that entry can be opened like the others.
    expect(screen.data!.senders).toMatchObject([{ name: 'Royal Palm Bank' }, { name: 'Without a company', count: 1 }])
    await screen.open(screen.data!.senders[1]!)
    expect((await openCards()).list.shown).toMatchObject([{ amount: 10 }])

    await go('mytransactions', { type: 'TopUp' })
    const topUps = openScreen(parties).screen
    await settled(() => !!topUps.data)
    // All four top-ups belong to k15, so there is one entry; the list behind it is shorter than
    // this count.
    expect(topUps.data!.senders).toMatchObject([{ id: 'k15', count: 4 }])
    await topUps.open(topUps.data!.senders[0]!)
    // transactions without a number are counted, but not shown
    expect((await openCards()).list.shown.map(({ amount, transactionType }) => [amount, transactionType])).toEqual([
      [40, undefined],
      [50, 'Credit'],
      [20, 'VOID'],
    ])
  })

  test('stand with the name of the other person, also where there is no more than that, or not even a name', async () => {
    // Has no senderId on purpose: the name is all there is to group by. An empty name still makes
    // an entry of its own, and opening one must show only the rows with that name.
    const received = { createdDtTime: 1, type: 'CreditTransfer', receiverId: 'u1', amount: 5 }
    town.town.earlier = ['Grandma', '', 'Uncle Ned'].map((senderName, id) => ({ id, senderName, ...received }))
    await go('mytransactions', { type: 'CreditReceived' })
    const { screen } = openScreen(parties)
    await settled(() => !!screen.data)
    expect(screen.data!.senders.map(({ name }) => name)).toEqual(['Grandma', 'Without a name', 'Uncle Ned'])
    await screen.open(screen.data!.senders[2]!)
    expect((await openCards()).list.shown.map(({ senderName }) => senderName)).toEqual(['Uncle Ned'])
  })

  test('that are opened before their reply wait for it; those that failed are asked for again', async () => {
    // The bill payments come late and the card purchases fail once, so the next request for those
    // would succeed.
    town.faults.push({ match: 'myPaymentTransaction', delay: 60 }, { match: 'stripes', fail: 500, times: 1 })
    await go('alltypetransactions')
    // Not waited for: this screen only sets the requests going, and the one opened next finds them
    // under way.
    openScreen(counts)
    await go('mytransactions', { type: 'Bill Payment' })
    const { screen } = openScreen(parties)
    expect([screen.loading.on, screen.data]).toEqual([true, undefined])
    await settled(() => !!screen.data)
    // One call in all shows that the second screen joined the pending request instead of sending
    // its own.
    expect([screen.data!.senders.length, callsTo('myPaymentTransaction')]).toEqual([2, 1])
    await go('mytransactions', { type: 'Kelvora' })
    // The failure was not kept as if it were an empty list; opening the kind asks the server
    // again.
    expect((await openCards()).list.shown).toHaveLength(1)
  })

  test('that could not be loaded say so, and never that there are none', async () => {
    town.faults.push({ match: 'promotional', fail: 500 }, { match: 'bulkTopUp', fail: 'offline' })
    const { screen, shown, press } = await openCounts('alltypetransactions')
    const codes = screen.rows.find(({ label }) => label === 'Promotional Coupon')!
    // A row that failed must not count as empty, or the screen would tell the user that there are
    // no such transactions.
    expect([codes.failed, screen.isEmpty(codes), callsTo('promotional')]).toEqual([true, false, 2])
    // top-ups stand without those made in bulk, and with what was redeemed
    expect(screen.rows.find(({ label }) => label === 'TopUp Transactions')!.data).toEqual({
      count: 3,
      missing: 'Bulk top-ups could not be loaded',
    })
    town.faults.length = 0
    // A press on a failed row loads it again instead of leading on. settled looks at once, so this
    // relies on press switching loading on before it returns.
    press('Promotional Coupon')
    await settled(() => !codes.loading.on)
    expect(shown()['Promotional Coupon']).toBe(1)
  })

  test('lead from the overview to one way of transfers also while the other could not be loaded', async () => {
    town.faults.push({ match: 'recieverTransanctions', fail: 500 })
    const { screen, press } = await openCounts('alltypetransactions')
    const credits = screen.rows.find(({ label }) => label === 'Credit Transactions')!
    // The overview still counts the two that did load, out of three, and says that some are
    // missing. Having data, the row can lead on, unlike one that failed entirely.
    expect(credits.data).toEqual({ count: 2, missing: 'Some of these could not be loaded' })
    await press('Credit Transactions')
    expect((await openCounts('myrecevingtransactions', current.params)).shown()).toEqual({
      'Credits Sent': 1,
      'Credits Received': undefined,
    })
  })

  test('are asked for again once money has moved', async () => {
    await go('mytransactions', { type: 'Kelvora' })
    const { list } = await openCards()
    // Added on the server after the list was loaded, so the open screen cannot know of it until
    // the event makes it ask again.
    town.town.transactions.unshift({ id: 'new', createdDtTime: inSeconds(), type: 'Kelvora', endUserId: 'u1' })
    raise('settled')
    await settled(() => list.shown.length === 2)
    await go('mytransactions', { type: 'Kelvora' })
    // Two requests in all: the first load and the one after the event. The second visit takes the
    // renewed list without another.
    expect([(await openCards()).list.shown.length, callsTo('stripes')]).toEqual([2, 2])
  })
})

describe('transactions of every kind', () => {
  async function openAll() {
    await go('mytransactions', { type: 'ALL' })
    // Uses show rather than openScreen, so the previous screen is closed and only one reacts to
    // 'settled' at a time.
    const screen = show(alltransactions)
    await settled(() => !screen.list.loading)
    return screen
  }

  test('are those of the shortest period with any, by day and the newest first', async () => {
    // All three lie more than 13 and less than 27 days back, so the periods of 6 and 13 days come
    // back empty and the third one is the first with rows. They are out of order on purpose: 20,
    // 21.5 and 21 days must come out as 0, 2, 1.
    town.town.earlier = [20, 21.5, 21].map((days, place) => ({
      id: place,
      createdDtTime: inSeconds(-days * 86_400),
      endUserId: 'u1',
    }))
    // Collects the start date of each request for these lists, which shows the periods tried in
    // turn. The sandbox's fetch still does the work underneath.
    const starts: unknown[] = []
    const { fetch } = globalThis
    vi.stubGlobal('fetch', (url: string, init: RequestInit) => {
      if (url.includes('endUserTransactions'))
        starts.push((JSON.parse(String(init.body)) as { startDate: unknown }).startDate)
      return fetch(url, init)
    })
    // period is a plain string read at this moment, so it remains the one found by startup of the
    // screen even after the longest is chosen; list is an object and keeps following.
    const { period, list, dayOf, selectedvalues } = await openAll()
    await selectedvalues('18250')
    const midnight = new Date().setHours(0, 0, 0, 0) / 1000
    // Periods begin at local midnight, not at the present time of day, so 6 days back covers seven
    // calendar days with today.
    const daysBack = (days: number) => midnight - days * 86_400
    // The comparison is strict about types: the first and the last start are sent as numbers, the
    // two between them as strings.
    expect(starts).toEqual([daysBack(6), String(daysBack(13)), String(daysBack(27)), 1_420_102_710])
    expect(period).toBe('27')
    expect(list.shown.map(({ id }) => id)).toEqual([0, 2, 1])
    // Half past midnight local time must still fall on March 7; months count from 0, so 2 is
    // March.
    expect(dayOf({ createdDtTime: new Date(2016, 2, 7, 0, 30).getTime() / 1000 })).toBe('March 7, 2016')
  })

  test('include what was paid just now, although the clock of the phone is slow', async () => {
    // Stamped 300 s ahead of the phone's clock. A period that ended at the phone's own present
    // would leave this row out.
    town.town.earlier = [{ id: 'now', createdDtTime: inSeconds(300), endUserId: 'u1' }]
    expect((await openAll()).list.shown).toMatchObject([{ id: 'now' }])
  })

  test('stay with their period: of two choices the later one counts, and one that failed is taken back', async () => {
    const screen = await openAll()
    // Does what the select on the screen does: the period is changed first, then the handler runs
    // with the same value. If loading fails, the period has to be put back by the handler.
    const choose = (count: string) => {
      screen.period = count
      return screen.selectedvalues(count)
    }
    town.faults.push({ match: 'endUserTransactions', delay: 60, times: 1 })
    // Only this first request is slowed down, by 60 ms, so its reply comes after that of the later
    // choice. Waiting 80 ms gives it time to arrive, and it must then change nothing.
    void choose('18250')
    await choose('27')
    const month = screen.list.shown.length
    await new Promise((resolve) => setTimeout(resolve, 80))
    expect([screen.period, screen.list.shown.length]).toEqual(['27', month])

    const told = answerDialogs()
    town.faults.push({ match: 'endUserTransactions', fail: 500, times: 1 })
    await choose('13')
    // The failure is told once, and both the period and the rows are those from before the choice.
    expect([screen.period, screen.list.shown.length, told.length]).toEqual(['27', month, 1])
    // Opened as a new screen, which must start with the chosen 27 days instead of looking for the
    // shortest period again.
    const again = await openAll()
    expect(again.period).toBe('27')
    // nor does a payment that ends lead back to the shortest one
    town.town.transactions.unshift({ id: 'new', createdDtTime: inSeconds(), type: 'Kelvora', endUserId: 'u1' })
    raise('settled')
    await settled(() => again.list.shown[0]?.id === 'new')
    expect([again.period, again.list.shown.length]).toEqual(['27', month + 1])

    // one that ends while a choice is under way which then fails shows in the list from before
    town.town.transactions.unshift({ id: 'newer', createdDtTime: inSeconds(), type: 'Kelvora', endUserId: 'u1' })
    // The next two matching requests fail, each after 20 ms, so the event falls into the middle of
    // the failing choice. The list still has to end with 27 days and both new rows, month + 2.
    town.faults.push({ match: 'endUserTransactions', fail: 500, delay: 20, times: 2 })
    again.period = '13'
    void again.selectedvalues('13')
    raise('settled')
    await settled(() => again.list.shown[0]?.id === 'newer')
    expect([again.period, again.list.shown.length]).toEqual(['27', month + 2])
  })
})

// The filter applies only while the second list is empty. It takes 'ScanAndPay' and
// 'prescanAndPay' but not a row without a type, which gives 0 and 1. With a premium row present,
// that one comes first and all the normal rows follow unfiltered.
test('normal payments without premium ones beside them are those of scan and pay alone', () => {
  const normal = ['ScanAndPay', 'prescanAndPay', undefined].map((transactionType, id) => ({ id, transactionType }))
  const ids = (rows: Row[]) => rows.map(({ id }) => id)
  const isScanAndPay = is('transactionType', 'ScanAndPay')
  expect(ids(merge(normal, [], isScanAndPay))).toEqual([0, 1])
  expect(ids(merge(normal, [{ id: 'P' }], isScanAndPay))).toEqual(['P', 0, 1, 2])
})

describe('transactions with a company', () => {
  const conchCorner = { ID: 'k1', Name: 'Conch Corner' }
  // The id doubles as the time, so the expected order can be read from the ids: 30 is newer than
  // 20.
  const pay = (id: string, commCustId: string, more: Row = {}) =>
    town.town.transactions.push({
      id,
      createdDtTime: Number(id),
      type: 'scanAndPay',
      endUserId: 'u1',
      commCustId,
      ...more,
    })

  test('are the user’s own there, the newest payment first', async () => {
    pay('10', 'k1')
    pay('30', 'k1')
    pay('20', 'k1', { type: 'prescanAndPay' })
    // The id k10 begins with k1. It must not be counted, so companies have to be compared by the
    // whole id.
    pay('40', 'k10')
    const { shown, press } = await openCounts('allcommcusttransactions', conchCorner)
    expect(shown()).toEqual({ 'Scan and Pay Transactions': 3 })
    await press('Scan and Pay Transactions')
    // Opened twice, because the rows are held between visits: sorting or reversing the held list
    // in place would turn the order round the second time.
    for (const visit of [1, 2])
      expect([visit, (await openCards()).list.shown.map(({ id }) => id)]).toEqual([visit, ['30', '20', '10']])
  })

  test('are said to be none only when every reply is there', async () => {
    // One of the replies fails a single time. The company has no transactions at all, but until
    // the failed row is pressed and loaded again that is not known, so nothing has to stay false.
    town.faults.push({ match: 'getAllTrasactions', fail: 500, times: 1 })
    const { screen } = await openCounts('allcommcusttransactions', { ID: 'k52', Name: 'Sea Grape Academy' })
    expect([screen.nothing, screen.rows.length]).toEqual([false, 3])
    screen.press(screen.rows[0]!)
    await settled(() => screen.nothing)
  })

  test('are for its administrator those of everybody, without what was redeemed', async () => {
    // Signs in the administrator of the company and replaces the shared town, so that the rows
    // below go into the one the app now talks to.
    town = await openTown({ as: 'u5' })
    town.town.earlier = []
    // The first letter of the id serves as the user's id, so b1, b2 and b3 are one payer. Rows are
    // put in at the front, and with equal times their place decides the order: b2 before b1.
    const payer = (id: string, endUserName: string, more: Row = {}) =>
      town.town.transactions.unshift({
        id,
        createdDtTime: 1,
        type: 'Donate',
        commCustId: 'k1',
        userId: id[0],
        endUserName,
        ...more,
      })
    payer('b1', 'Basil')
    payer('a1', 'alma')
    payer('b2', 'Basil')
    payer('b3', 'Basil', { transactionType: 'REDEEMED' })
    const { shown, press } = await openCounts('allcompanytransactions', conchCorner)
    // Four rows were added and three count, because the one marked REDEEMED is left out.
    expect(shown()).toEqual({ 'Donate Transactions': 3 })
    await press('Donate Transactions')
    const { screen } = openScreen(parties)
    await settled(() => !!screen.data)
    // Names are sorted without regard to capitals; by character code 'Basil' would come before
    // 'alma'.
    expect(screen.data!.senders.map(({ name, count }) => `${name} ${count}`)).toEqual(['alma 1', 'Basil 2'])
    await screen.open(screen.data!.senders[1]!)
    const { list, card } = await openCards()
    expect(list.shown.map(({ id }) => id)).toEqual(['b2', 'b1'])
    // the title names the payer
    expect(card(list.shown[0]!).whom).toBe(receivedDay(1))
    await pressBack()
    // Back goes from the cards past the list of payers' entries opened by hand to the company's
    // screen, and the state is polled since it may change after the press.
    await settled(() => current.name === 'companytransactions')
  })

  test('are nobody else’s business', async () => {
    const { screen } = await openCounts('allcompanytransactions', conchCorner)
    // u1 does not administer this company, so the rows end as failed, not as counts of 0 that
    // would pass for an answer.
    expect(screen.rows.every(({ failed }) => failed)).toBe(true)
  })
})
