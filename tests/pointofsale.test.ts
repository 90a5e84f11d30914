import { beforeEach, describe, expect, test } from 'vitest'
import type { Fault, Sandbox } from '../sandbox/server'
import { filter } from '../src/areas/pointofsale/filter'
import { hub } from '../src/areas/pointofsale/hub'
import { list } from '../src/areas/pointofsale/list'
import { owncode } from '../src/areas/pointofsale/owncode'
import { newpassword } from '../src/areas/pointofsale/newpassword'
import { payment } from '../src/areas/pointofsale/payment'
import { refund } from '../src/areas/pointofsale/refund'
import { refunddetails } from '../src/areas/pointofsale/refunddetails'
import { refundlist } from '../src/areas/pointofsale/refundlist'
import { askBatch, type Question, type Row } from '../src/areas/pointofsale/reports'
import { signin } from '../src/areas/pointofsale/signin'
import { stateOf, type Screen, type Suffix } from '../src/areas/pointofsale/states'
import { sumsOf } from '../src/areas/pointofsale/sums'
import { tills } from '../src/areas/pointofsale/tills'
import { totals } from '../src/areas/pointofsale/totals'
import { pressBack } from '../src/shell/back'
import { openDialogs } from '../src/shell/dialogs'
import { raise } from '../src/shell/events'
import { setEmployee } from '../src/shell/employee'
import { noConnection } from '../src/shell/failures'
import { current, go, goByName, scrolled, stepBack } from '../src/shell/go'
import { preferences } from '../src/shell/preferences'
import { pause } from '../src/shell/screen'
import { underWay } from '../src/shell/settle'
import { answerDialogs, openScreen, openTown, paymentQuestion, paymentResult } from './town'

let town: Sandbox
let told: string[]

/** The same manager at Conch Corner's till, and her phone in the hands of Johnnycake House's manager or clerk. */
const sides = [
  { kind: '' as Suffix, company: 'k1', worker: '12425550105', clerk: 'u4' },
  { kind: 'premium' as Suffix, company: 'k3', worker: 'opal', clerk: 'percy' },
]
type Side = (typeof sides)[number]
let side: Side

async function work(at: Side, { asClerk = false } = {}) {
  side = at
  town = await openTown({ as: asClerk && !at.kind ? at.clerk : 'u5' })
  told = answerDialogs(true, true, true)
  const employee = town.town.employees.find(({ empId }) => empId === (asClerk ? at.clerk : at.worker))
  if (employee) {
    employee.phone = '12425550105'
    setEmployee(employee)
  }
  await go('customerdetails', { ID: at.company })
}
const open = (screen: Screen, params: object = {}) =>
  goByName(stateOf(screen, side.kind), { commcustid: side.company, publicchannelid: 'till', ...params })
const isAt = (screen: Screen) => expect.poll(() => current.name).toBe(stateOf(screen, side.kind))

/** Alma's payment at the till: $20.00 cash back with $0.59 of charges, and an amount. */
function almasPayment(more: object = {}) {
  const paid = town.town.tills.find(
    ({ commCustId, status, cashBackPayment }) => commCustId === side.company && status === 'pending' && cashBackPayment,
  )!
  return Object.assign(paid, { endUserId: 'u1', netAmount: 41.5, balAmt: 41.5, paymentAmtWithCashBack: 62.09, ...more })
}
const almasBalance = () => town.town.people[0]!.balance

async function openPayment({ transactionId }: { transactionId?: unknown }) {
  await open('posedit', { transactionid: transactionId })
  const { screen } = openScreen(payment)
  await expect.poll(() => screen.payment && !screen.resting).toBe(true)
  return screen
}
async function openRefund({ transactionId }: { transactionId?: unknown }) {
  await open('refund', { transactionid: transactionId })
  const { screen } = openScreen(refund)
  await expect.poll(() => screen.payment && !screen.resting).toBe(true)
  return screen
}
/** Answers the dialog on show once it is there. */
async function answer(value?: unknown) {
  await expect.poll(() => openDialogs.length).toBe(1)
  openDialogs[0]!.close(value)
}
/** A period that was not chosen is left out at first, and sent empty later */
const noPeriod = { startDate: null, endDate: null }
const sent = (piece: string) => town.calls.filter((call) => call.includes(piece)).length

describe.each(sides)('the point of sale of $company', (at) => {
  beforeEach(() => work(at))

  test('offers a manager everything, a clerk less, and leads back to the company whatever link led there', async () => {
    Object.assign(preferences, { IndivudualAllCoupon: 'favcommcust', FullCouponPage: 'entered' })
    await open('poslist')
    const managers = openScreen(hub).screen
    const own = at.kind ? 2 : 0
    await expect.poll(() => managers.entries.length).toBe(10 + own)
    await pressBack()
    await expect.poll(() => current).toMatchObject({ name: 'favouritecustomersdetails', params: { ID: at.company } })

    await work(at, { asClerk: true })
    await open('poslist')
    const clerks = openScreen(hub).screen
    await expect.poll(() => clerks.entries.length).toBe(8 + own)
    expect(clerks.entries.map(({ label }) => label)).not.toContain('Cancelled Reports')
  })

  test('processes a payment once, under the categories that were ticked', async () => {
    const paid = almasPayment()
    const screen = await openPayment(paid)
    await expect.poll(() => screen.categories.length).toBe(3)
    screen.chosen = ['Orders', 'Counter']
    town.faults.push({ match: 'Status', delay: 20 })
    void screen.process()
    void screen.process()
    expect(openDialogs[0]!.message!.html).toContain('process KVT\xa0$62.09 from Ada Cartwright?')
    await answer('OK')
    const result = await paymentResult()
    expect(result).toMatchObject({ is: 'done', amount: 62.09, whom: 'from Ada Cartwright' })
    result.press('Transactions')
    await isAt('pos')
    expect(paid).toMatchObject({ status: 'approved', categories: ['Orders', 'Counter'] })
    expect(sent('PUT')).toBe(1)
  })

  test('has managers cancel a payment, which goes back whole; clerks are told no', async () => {
    const paid = almasPayment()
    const screen = await openPayment(paid)
    await expect.poll(() => screen.manager).toBe(true)
    void screen.cancel()
    await answer('Cancel payment')
    ;(await paymentResult()).press('Transactions')
    await isAt('pos')
    expect([paid.status, almasBalance()]).toEqual(['cancelled', 312.09])

    await work(at, { asClerk: true })
    const clerks = await openPayment(almasPayment())
    void clerks.cancel()
    await answer()
    expect([sent('PUT'), current.name]).toEqual([0, stateOf('posedit', at.kind)])
    expect((await openPayment(almasPayment({ status: 'approved' }))).manager).toBe(false)
  })

  test('keeps a payment that its manager does not want to cancel', async () => {
    const paid = almasPayment()
    const screen = await openPayment(paid)
    void screen.cancel()
    await answer('Keep payment')
    await isAt('pos')
    expect([paid.status, sent('PUT')]).toEqual(['pending', 0])
  })

  test('does not take a manager for a clerk before the server has answered', async () => {
    town.faults.push({ match: side.kind ? '/premiumPOSMem/opal/' : 'validatePOSMember', delay: 150 })
    const screen = await openPayment(almasPayment())
    void screen.cancel()
    expect(screen.resting).toBe(true)
    await expect.poll(() => openDialogs[0]?.message?.buttons).toEqual(['Cancel payment', 'Keep payment'])
  })

  test('says why a payment could not be processed, and shows how it stands', async () => {
    const paid = almasPayment()
    const screen = await openPayment(paid)
    screen.chosen = ['Counter']
    paid.status = 'cancelled'
    void screen.process()
    await answer('OK')
    const result = await paymentResult()
    expect(result).toMatchObject({ is: 'refused', html: 'This payment is no longer pending.', buttons: ['Ok'] })
    await expect.poll(() => screen.payment?.status).toBe('cancelled')
    expect(screen.chosen).toEqual(['Counter'])
  })

  test.each<
    [string, { amount?: string; cashBack?: boolean }, back: number, balance: number, done: string, payment?: object]
  >([
    ['an amount', { amount: '11.50' }, 11.5, 30, 'Refund Processed'],
    ['an amount with the cash back', { amount: '11,5', cashBack: true }, 32.09, 30, 'Refund Processed'],
    ['the cash back', { cashBack: true }, 20.59, 41.5, 'CASH Back Refund Processed'],
    [
      'the cash back beside an amount that is too high',
      { amount: '41.51', cashBack: true },
      20.59,
      41.5,
      'CASH Back Refund Processed',
    ],
    [
      'the cash back of a company without a fee for it',
      { cashBack: true },
      20,
      41.5,
      'CASH Back Refund Processed',
      { cashBackKWFees: null, cashBackVatAmt: undefined },
    ],
  ])('refunds %s', async (_, chosen, back, balance, heading, payment) => {
    const paid = almasPayment({ status: 'approved', ...payment })
    const screen = await openRefund(paid)
    Object.assign(screen.form, chosen)
    void screen.submit()
    const { lines, pay } = await paymentQuestion()
    void pay()
    const result = await paymentResult()
    expect([lines[0][1], result.amount, result.heading]).toEqual([back, back, heading])
    result.press('Transactions')
    await isAt('pos')
    expect([paid.balAmt, sent('PUT')]).toEqual([balance, 1])
    expect(almasBalance()).toBeCloseTo(250 + back)
  })

  test.each(['', '0', '41.51', '1.234', '-1'])('refunds nothing for the amount "%s"', async (amount) => {
    const screen = await openRefund(almasPayment({ status: 'approved' }))
    screen.form.amount = amount
    await screen.submit()
    expect([told, sent('PUT')]).toEqual([[], 0])
  })

  // in JSON these are null
  test.each<[string, object, { amount?: string; cashBack?: boolean }]>([
    ['what is left of a payment', { balAmt: NaN }, { amount: '5' }],
    ['the cash back', { cashBackAmt: NaN }, { cashBack: true }],
  ])('refunds nothing while %s is not known', async (_, missing, chosen) => {
    const screen = await openRefund(almasPayment({ status: 'approved', ...missing }))
    Object.assign(screen.form, chosen)
    await screen.submit()
    expect([openDialogs.length, sent('PUT')]).toEqual([0, 0])
  })

  test('lists and opens payments beside one that came without its record, or without its refunds', async () => {
    const { fetch } = globalThis
    globalThis.fetch = async (url, init) => {
      const reply = await fetch(url, init)
      if (!/Limit|transType/.test(String(url))) return reply
      const [first, second, ...rest] = (await reply.json()) as Row[]
      const spoilt = [{ ...first, mainTransaction: null }, { mainTransaction: second!.mainTransaction }, ...rest]
      return Response.json(spoilt)
    }
    await open('pos')
    const { screen } = openScreen(list)
    await expect.poll(() => screen.rows.shown.length).toBe(99)
    await openPayment(screen.rows.shown[0]!.mainTransaction)
  })

  test('does not refund twice when the answer was lost, and leads to the payment with its refunds', async () => {
    const paid = almasPayment({ status: 'approved' })
    await open('posreportlistdetails', { transactionid: paid.transactionId })
    const screen = await openRefund(paid)
    Object.assign(screen.form, { amount: '41.50', cashBack: true })
    const { fetch } = globalThis
    globalThis.fetch = async (url, init) => {
      const reply = await fetch(url, init)
      if (init?.method === 'PUT') throw new TypeError('fetch failed')
      return reply
    }
    void screen.submit()
    const { pay } = await paymentQuestion()
    void pay()
    void pay()
    const result = await paymentResult()
    expect(result.html).toContain(`The payment ${String(paid.transactionId)} of Ada Cartwright may have been refunded`)
    result.press('Ok')
    await isAt('posreportlistdetails')
    await expect.poll(() => screen.resting).toBe(false)
    expect([screen.balance, screen.hasCashBack, screen.form.amount]).toEqual([0, false, '41.50'])
    await screen.submit()
    expect([sent('PUT'), almasBalance()]).toEqual([1, 312.09])
  })

  test('asks before it refunds what another till has refunded since the form opened', async () => {
    const paid = almasPayment({ status: 'approved' })
    const screen = await openRefund(paid)
    screen.form.amount = '5'
    paid.balAmt = 36.5
    await screen.submit()
    expect([told.at(-1), openDialogs.length]).toEqual([expect.stringContaining('refunded meanwhile'), 0])
    void screen.submit()
    const { lines, pay } = await paymentQuestion()
    expect(lines[0][1]).toBe(5)
    // and while the question is on show
    paid.balAmt = 31.5
    void pay()
    const { heading, html } = await paymentResult()
    expect([heading, html, sent('PUT')]).toEqual(['Payment not refunded', told.at(-1), 0])
  })

  test('refunds nothing if the payment cannot be looked at once more, and tells whoever has left', async () => {
    const { transactionId: transactionid } = almasPayment({ status: 'approved' })
    await open('refund', { transactionid })
    const { screen, close } = openScreen(refund)
    await expect.poll(() => !!screen.payment).toBe(true)
    screen.form.amount = '1'
    void screen.submit()
    const { pay } = await paymentQuestion()
    town.faults.push({ match: 'transType', delay: 100, fail: 'offline' })
    void pay()
    await go('mytickets')
    close()
    const result = await paymentResult()
    expect([result.heading, result.html, sent('PUT')]).toEqual(['Payment not refunded', noConnection, 0])
    result.press('Ok')
    await expect.poll(() => underWay.value).toBe(false)
  })

  test('tells who has left what became of a refund, and leaves them where they are', async () => {
    const screen = await openRefund(almasPayment({ status: 'approved' }))
    screen.form.amount = '1'
    town.faults.push({ match: 'WithCashback', delay: 150 })
    void screen.submit()
    void (await paymentQuestion()).pay()
    await expect.poll(() => sent('PUT')).toBe(1)
    await go('mytickets')
    const result = await paymentResult()
    expect(result.buttons).toEqual(['Ok'])
    result.press('Ok')
    expect([current.name, almasBalance()]).toEqual(['mytickets', 251])
  })

  test('lists all payments page by page, or those that a search found until a refund ends it', async () => {
    const ids = (screen: ReturnType<typeof list>) =>
      screen.rows.shown.map(({ mainTransaction }) => mainTransaction.endUserName)
    await open('pos')
    const all = openScreen(list).screen
    await expect.poll(() => all.rows.shown.length).toBe(100)
    town.faults.push({ match: 'WithLimit', fail: 500, times: 1 })
    await all.rows.next()
    await all.rows.next()
    expect(all.rows.shown).toHaveLength(200)
    scrolled().top = 900

    await all.filter!()
    const { screen } = openScreen(filter)
    Object.assign(screen.form, { by: 'endUserName', text: ' ivy ' })
    await screen.submit()
    await isAt('pos')
    const found = openScreen(list).screen
    await expect.poll(() => new Set(ids(found))).toEqual(new Set(['Ivy Cunningham-Featherstonehaugh']))
    expect(scrolled().top).toBe(0)
    scrolled().top = 300
    const [row] = found.rows.shown as [Row]
    await found.choose(row)
    const payments = town.town.tills.filter(({ mainTransactionId }) => !mainTransactionId)
    payments.find(({ transactionId }) => transactionId === row.mainTransaction.transactionId)!.status = 'cancelled'
    stepBack()
    await isAt('pos')
    const again = openScreen(list).screen
    await expect.poll(() => again.rows.shown[0]?.mainTransaction.status).toBe('cancelled')
    expect([ids(again), scrolled().top]).toEqual([ids(found), 300])

    await openRefund(almasPayment({ status: 'approved' }))
    stepBack()
    await isAt('pos')
    const plain = openScreen(list).screen
    await expect.poll(() => new Set(ids(plain)).size).toBe(10)
    expect(scrolled().top).toBe(0)
  })

  test.each<[Screen, type: string | undefined, heading: string | undefined, line: string | undefined, status?: string]>(
    [
      ['myrefundsfilter', undefined, 'Manager $can & Pay Refunds - ALL', '$can & Pay Refunds:'],
      ['myrefundsfilter', 'cashbackrefund', 'Manager CASH Back Refunds - ALL', 'CASH Back Refunds:'],
      ['poscancelledfilter', undefined, 'Cancelled Transactions - ALL', 'Total Cancelled Transactions Processed :'],
      ['poscashbackfilter', undefined, 'CASH Back Reports - ALL', 'Total CASH Back Processed:'],
      ['posrevenuefilter', undefined, 'Revenue Reports - ALL', 'Total Revenue Processed :'],
      ['poscontributemodule', 'cancelled', 'Contribution Transactions - cancelled - ALL', undefined],
      ['posreport', 'Refunds', undefined, undefined],
    ],
  )('reports: %s %s', async (name, type, heading, line) => {
    await open(name)
    const { screen } = openScreen(filter)
    await expect.poll(() => screen.members.length).toBeGreaterThan(1)
    screen.form.member = 'all'
    if (type) screen.form.type = type
    await screen.submit()
    const found = openScreen(list).screen
    await expect.poll(() => found.rows.shown.length).toBeGreaterThan(0)
    expect([found.heading, found.lines[0]?.[0]]).toEqual([heading, line])
    found.search!.text = 'nobody'
    expect([found.rows.shown.length, found.emptyText]).toEqual([0, 'No search results Found'])
    const report = current.name
    await go('profile')
    stepBack()
    await expect.poll(() => current.name).toBe(report)
    expect(openScreen(list).screen.search!.text).toBe('nobody')
  })

  test('lists refunds also without their sum, and names no sum over none', async () => {
    const { fetch } = globalThis
    globalThis.fetch = async (url, init) => {
      const reply = await fetch(url, init)
      if (!String(url).includes('ManagerReport')) return reply
      return Response.json({ ...((await reply.json()) as object), totalRefundProcessed: null })
    }
    const refundsBy = async (member: string) => {
      await open('myrefundsfilter')
      const { screen } = openScreen(filter)
      screen.form.member = member
      await screen.submit()
      const found = openScreen(list).screen
      await expect.poll(() => found.rows.page).toBe(1)
      return [found.rows.shown.length > 0, found.lines.length]
    }
    expect([await refundsBy('all'), await refundsBy(at.worker)]).toEqual([
      [true, 1],
      [false, 0],
    ])
  })

  test('asks for one report at a time', async () => {
    await open('posreport')
    const { screen } = openScreen(filter)
    await Promise.all([screen.searchAlone(), screen.submit()])
    expect(sent('transType')).toBe(1)
    await isAt('posreportlist')
  })

  test('asks for half a period to be completed, and for no member of another role', async () => {
    await open('poscancelledfilter')
    const { screen } = openScreen(filter)
    await expect
      .poll(() => screen.members.map(({ value }) => value))
      .toEqual(['all', at.worker, ...(at.kind ? [] : ['12425550123'])])
    await screen.submit()
    expect(screen.missesMember).toBe(true)
    screen.form.member = at.worker
    screen.period.end = new Date()
    await screen.submit()
    expect([screen.period.missing, sent('CancelManagerReport')]).toEqual(['start', 0])
    screen.period.start = new Date(0)
    town.faults.push({ match: 'CancelManagerReport', fail: 500, times: 1 })
    await screen.submit()
    expect([current.name, told.length, screen.form.member]).toEqual([
      stateOf('poscancelledfilter', at.kind),
      1,
      at.worker,
    ])
    await screen.submit()
    await isAt('poscancelledlist')
  })

  test('opens a batch report that failed without figures, tries again, and takes back a choice that fails', async () => {
    await open('posbatchreport')
    const { screen } = openScreen(filter)
    screen.form.member = 'all'
    town.faults.push({ match: 'BatchReport', fail: 500, times: 2 })
    await screen.submit()
    await isAt('posbatchreportgen')
    const sums = openScreen(totals).screen
    await expect.poll(() => sums.failed).toBe(true)
    expect(sums.sums).toBeUndefined()
    await sums.again()
    expect(sums.sums!.net!.result).toBeGreaterThan(0)

    town.faults.push({ match: 'BatchReport', fail: 500, times: 1 })
    await sums.chooseType('Refunds')
    expect([sums.question.type, told.length]).toEqual(['ALL', 1])
    // the report of this person is still empty
    void sums.chooseType('Refunds')
    const chosen = sums.chooseMember(at.worker)
    expect(sums.outdated).toBe(true)
    await chosen
    expect(sums.outdated).toBe(false)
    expect(sums.sums).toEqual({ lines: [['Total Scan & Pay Refunds :', 0]] })
    await sums.viewDetails()
    const details = openScreen(list).screen
    await expect.poll(() => details.rows.page).toBe(1)
    expect([details.rows.shown.length, details.emptyText]).toEqual([0, 'No Transactions Found'])
    await pressBack()
    await isAt('posbatchreportgen')
    expect(openScreen(totals).screen.question.member).toBe(at.worker)
  })

  test('takes the totals of a batch from its payments once these were looked at', async () => {
    await open('posbatchreport')
    const { screen } = openScreen(filter)
    screen.form.member = 'all'
    await screen.submit()
    const before = openScreen(totals).screen
    const { result } = before.sums!.net!
    almasPayment({ status: 'approved', updatedDate: 1 })
    await before.viewDetails()
    const details = openScreen(list).screen
    await expect.poll(() => details.rows.page).toBe(1)
    await pressBack()
    await isAt('posbatchreportgen')
    expect(openScreen(totals).screen.sums!.net!.result).toBeGreaterThan(result)
  })

  test('adds what was still under way to the totals of a batch, and shows none that may lack it', async () => {
    await open('posbatchreport')
    const { screen } = openScreen(filter)
    screen.form.member = 'all'
    await screen.submit()
    const sums = openScreen(totals).screen
    const result = () => sums.sums?.net?.result
    const before = result()!
    almasPayment({ status: 'approved', updatedDate: 1 })
    town.faults.push({ match: 'BatchReport', delay: 50, times: 1 })
    void raise('settled')
    expect(result()).toBe(before)
    await expect.poll(result).toBeGreaterThan(before)

    town.faults.push({ match: 'BatchReport', fail: 500, times: 2 })
    void raise('settled')
    await expect.poll(() => sums.failed).toBe(true)
    // another choice that fails does not bring back the old ones
    await sums.chooseType('Refunds')
    expect([sums.failed, sums.question.type, told]).toEqual([true, 'ALL', []])
    const retried = sums.again()
    expect(result()).toBeUndefined()
    await retried
    expect([sums.failed, result()! > before]).toEqual([false, true])
  })

  test('asks for the totals of a chosen type in the same way after a payment', async () => {
    await open('posbatchreport')
    const { screen } = openScreen(filter)
    screen.form.member = 'all'
    await screen.submit()
    const sums = openScreen(totals).screen
    const asked = () => town.calls.filter((call) => call.includes('BatchReport'))
    await sums.chooseType('Cashback')
    void raise('settled')
    await expect.poll(() => asked().length).toBe(3)
    expect(asked()[2]).toBe(asked()[1])
    expect(asked()[2]).toMatch(/transaction$/)
  })

  test('never goes back to the totals of before a payment, however late these arrive', async () => {
    await open('posbatchreport')
    const { screen } = openScreen(filter)
    screen.form.member = 'all'
    await screen.submit()
    const before = openScreen(totals)
    const { result } = before.screen.sums!.net!
    // the server answers at once, but its answer is on its way for long
    const { fetch } = globalThis
    let calls = 0
    globalThis.fetch = async (url, init) => {
      const reply = await fetch(url, init)
      if (String(url).includes('BatchReport') && ++calls === 1) await pause(200)
      return reply
    }
    await before.screen.viewDetails()
    before.close()
    const { screen: details, close } = openScreen(list)
    await pause(30)
    almasPayment({ status: 'approved', updatedDate: 1 })
    void raise('settled')
    await expect.poll(() => details.rows.page).toBe(1)
    await pressBack()
    await isAt('posbatchreportgen')
    close()
    const after = openScreen(totals).screen
    await pause(250)
    expect(after.sums!.net!.result).toBeGreaterThan(result)
  })

  test('adds a refund that was still under way to a report and to the refunds', async () => {
    const payment = almasPayment({ status: 'approved' })
    const screen = await openRefund(payment)
    screen.form.amount = '1'
    town.faults.push({ match: 'WithCashback', delay: 300 })
    void screen.submit()
    void (await paymentQuestion()).pay()
    await expect.poll(() => sent('PUT')).toBe(1)

    await open('myrefundsfilter')
    const asked = openScreen(filter).screen
    asked.form.member = 'all'
    await asked.submit()
    const found = openScreen(list).screen
    const all = openScreen(refundlist).screen
    await expect.poll(() => found.rows.page && all.refunds.length).toBeGreaterThan(0)
    const shown = () => [found.rows.shown.length, all.refunds.length]
    const [rows, refunds] = shown() as [number, number]
    expect(found.rows.shown[0]!.mainTransaction.transactionId).not.toBe(payment.transactionId)
    ;(await paymentResult()).press('Ok')
    await expect.poll(shown).toEqual([rows + 1, refunds + 1])
    town.faults.push({ match: '', fail: 500 })
    void raise('settled')
    await expect.poll(shown).toEqual([0, 0])
    town.faults.length = 0
    await Promise.all([found.rows.next(), all.load()])
    expect(found.rows.shown[0]!.mainTransaction.transactionId).toBe(payment.transactionId)
  })

  test.each([
    ['myrefundsfilter', 'ManagerReport', list],
    ['posbatchreport', 'BatchReport', totals],
  ] as const)(
    'asks once more for a report of %s that was on its way when a payment ended',
    async (name, call, next) => {
      await open(name)
      const { screen } = openScreen(filter)
      screen.form.member = 'all'
      const submitted = screen.submit()
      void raise('settled')
      await submitted
      openScreen<unknown>(next)
      await expect.poll(() => sent(call)).toBe(2)
    },
  )

  test('lists refunds of both kinds, and shows the one that was tapped', async () => {
    await open('posrefundlist')
    const { screen } = openScreen(refundlist)
    await expect.poll(() => screen.refunds.length).toBeGreaterThan(0)
    const cashBack = screen.refunds.find(({ kind }) => kind === 'CASH Back Refund')!
    await screen.choose(cashBack.id)
    const details = openScreen(refunddetails).screen
    await expect.poll(() => details.rows.length).toBeGreaterThan(0)
    const labels = details.rows.map(([label]) => label)
    expect(Object.fromEntries(details.rows)).toMatchObject({
      'Transaction ID': cashBack.shownId,
      'CASH Back Refunded Amount': '$20.00',
    })
    expect(labels.includes('Device MobileNumber')).toBe(!!at.kind)
  })

  test.each<[from: Screen, to: Screen]>([
    ['poseditcashback', 'poscashbacklist'],
    ['posreportlistdetails', 'poslist'],
    ['posbatchreportdetails', 'posbatchreportgen'],
    ['posqrcodepreview', 'poslist'],
  ])('leads back from %s to %s', async (from, to) => {
    await open(to)
    await open(from, { transactionid: '1', publicchannelid: 'of the payment' })
    await pressBack()
    await isAt(to)
    expect(current.params.publicchannelid).toBe('till')
  })

  test('never shows the code of another company', async () => {
    await go('customerdetails', { ID: 'k2' })
    await open('posqrcodepreview')
    const { screen } = openScreen(owncode)
    expect(screen.data).toBeUndefined()
    await expect.poll(() => screen.data?.id).toBe(at.company)
    expect(screen.data!.customerQRCode).toContain(at.company.toUpperCase())
  })
})

test.each<[type: string, occasion: Question['occasion'], asks: string, normal: object, premium?: object]>([
  ['ALL', undefined, 'transaction', {}, { contributionModule: false }],
  ['Contribution Transactions', undefined, 'transaction', {}, { contributionModule: true }],
  ['Contribution Transactions', 'type', 'transaction', { ...noPeriod, contributionModule: true }],
  ['Refunds', undefined, 'refund', {}],
  ['Refunds', 'member', 'refund', noPeriod, { ...noPeriod, contributionModule: false }],
  ['Revenue', 'member', 'revenue', { ...noPeriod, cashBackPayment: true }],
  ['Revenue', 'type', 'transaction', noPeriod],
  ['Revenue', 'details', 'cashback', { ...noPeriod, cashBackPayment: true }],
  ['Cancelled Transactions', 'type', 'cancelled', { ...noPeriod, status: 'cancelled' }],
])('a batch report of %s (%s) asks for "%s"', async (type, occasion, asks, normal, premium = normal) => {
  const asked: unknown[] = []
  globalThis.fetch = async (url, init) => {
    asked.push([String(url).split('/').at(-1), JSON.parse(init!.body as string)])
    return new Response('{}')
  }
  for (const till of [tills[''], tills.premium]) await askBatch(till, 'k1', { type, member: 'all', occasion })
  const always = { clerkName: null, transactionId: null, cashBackPayment: false }
  expect(asked).toEqual([
    [asks, { ...always, clerkMobileNum: 'all', ...normal }],
    [asks, { ...always, clerkId: 'all', ...premium }],
  ])
})

const allSums = {
  totalTransProcessed: 100,
  totalCashBackAmt: '5',
  totalCashBackCC: 0.25,
  totalCashBackVat: 0.03,
  totalRefundProcessed: 20,
  totalCashBackRefundAmt: 5.28,
  totalCashBackRefundCC: 0.25,
  totalCashBackRefundVat: 0.03,
  totalCancelledAmount: 10,
}
test.each<[string, Parameters<typeof sumsOf>[0]['totals'], boolean, object]>([
  ['with cash back', allSums, true, { gross: 105.28, returned: 35.28, net: 70 }],
  ['without any refund or fee', { totalTransProcessed: '100' }, true, { gross: 100, returned: 0, net: 100 }],
  [
    'without the total of its payments',
    { ...allSums, totalTransProcessed: '' },
    true,
    { gross: NaN, returned: 35.28, net: NaN },
  ],
  [
    'without',
    {
      totalTransProcessed: 100,
      totalRefundProcessed: 5,
      totalCancelledAmount: 20,
      // its fee counts, though nothing is listed for it
      contributes: [{ metaDataName: 'Reef', amount: 0, conCC: 9.5, vatAmt: '0.5' }],
    },
    false,
    { gross: 100, returned: 10, net: 85 },
  ],
])('the totals of a batch report, %s', (_, given, cashBack, expected) => {
  const { lines, net } = sumsOf({ totals: given, rows: [{} as Row] }, 'ALL', cashBack)
  const cents = (value: number) => Math.round(value * 100) / 100
  expect({ gross: cents(lines[0]![1]), returned: cents(net!.terms[1]![1]), net: cents(net!.result) }).toEqual(expected)
})

describe('an employee', () => {
  const till = { commcustid: 'k3', publicchannelid: 'k3pos' }
  beforeEach(async () => {
    await work(sides[1]!)
    setEmployee()
    for (const employee of town.town.employees) employee.phone = undefined
  })

  test('signs in for one company, whose screens ask for it, and signs out again', async () => {
    await go('scanandpaypospremium', till)
    expect(current).toMatchObject({ name: 'scanandpayloginpremium', params: till })
    const { screen } = openScreen(signin)
    Object.assign(screen.form, { user: ' opal ', password: 'wrong' })
    const refused = screen.login()
    await answer()
    await refused
    expect(preferences.EMPIDVALUE).toBe('')
    screen.form.password = 'Cake4you!'
    await screen.login()
    expect(current).toMatchObject({ name: 'scanandpayposlistpremium', params: till })
    await go('scanandpayposlistpremium', { commcustid: 'k30', publicchannelid: '' })
    expect(current.name).toBe('scanandpayloginpremium')
    stepBack()
    await expect.poll(() => current.name).toBe('scanandpayposlistpremium')

    await openScreen(hub).screen.logOut()
    await expect.poll(() => current).toMatchObject({ name: 'customerdetails', params: { ID: 'k3' } })
    stepBack(-1)
    await expect.poll(() => current.name).toBe('scanandpayloginpremium')
  })

  test.each<[string, Partial<Fault>, string]>([
    [
      'was lost',
      { fail: 'offline', done: true },
      'No answer arrived. You may be signed in all the same: please try again.',
    ],
    ['refuses them', {}, 'User ID or password is <b>not correct</b>.'],
  ])('whose answer %s is told so', async (_, fault, words) => {
    await go('scanandpaypospremium', till)
    const { screen } = openScreen(signin)
    town.faults.push({ match: 'validatePosMem', ...fault })
    Object.assign(screen.form, { user: 'opal', password: fault.done ? 'Cake4you!' : 'wrong' })
    void screen.login()
    await expect.poll(() => openDialogs[0]?.message?.html).toBe(words)
  })

  test('who leaves while the server signs them in works here all the same', async () => {
    await go('scanandpaypospremium', till)
    const { screen, close } = openScreen(signin)
    Object.assign(screen.form, { user: 'opal', password: 'Cake4you!' })
    void screen.login()
    close()
    await expect.poll(() => preferences.EMPIDVALUE).toBe('opal')
    expect(current.name).toBe('scanandpayloginpremium')
  })

  /** Opal has signed in here, and her menu is on show. */
  async function atWork() {
    const [opal] = town.town.employees
    opal!.phone = '12425550105'
    setEmployee(opal)
    await go('scanandpayposlistpremium', till)
    const { screen } = openScreen(hub)
    await expect.poll(() => screen.entries.length).toBe(12)
    return { opal: opal!, screen }
  }

  test('can leave a phone on which the server has signed them out before', async () => {
    const { opal, screen } = await atWork()
    opal.phone = undefined
    await screen.logOut()
    expect([told.length, preferences.EMPIDVALUE]).toEqual([1, ''])
  })

  test('finds the whole menu at once, by name, also while the server is slow or has failed', async () => {
    await atWork()
    expect(current.title).toBe('Scan and Pay POS Details - Opal Sands')
    town.faults.push({ match: 'premiumPOSMem/opal', fail: 500 })
    await go('scanandpayposlistpremium', till)
    const { screen } = openScreen(hub)
    expect(screen.entries).toHaveLength(12)
    await pause(50)
    expect([screen.entries.length, current.name]).toEqual([12, 'scanandpayposlistpremium'])
  })

  test('who has signed in on another phone signs in here again', async () => {
    const { opal } = await atWork()
    opal.phone = '12425550124'
    await go('scanandpayposlistpremium', till)
    openScreen(hub)
    await expect.poll(() => current).toMatchObject({ name: 'scanandpayloginpremium', params: till })
    expect(preferences.EMPIDVALUE).toBe('')
  })

  test('who signs in for another company works there, though a sign-out before is answered only then', async () => {
    const [opal, , quincy] = town.town.employees
    opal!.phone = '12425550105'
    setEmployee(opal)
    await go('scanandpayposlistpremium', till)
    town.faults.push({ match: 'logout', delay: 100 })
    void openScreen(hub).screen.logOut()
    await expect.poll(() => sent('logout')).toBe(1)
    setEmployee(quincy)
    await expect.poll(() => opal!.phone).toBeUndefined()
    await pause(50)
    expect([preferences.EMPIDVALUE, preferences.EMPID]).toEqual(['quincy', 'k30'])
  })

  test('who has confirmed a refund is named by it, also if another one works here before it is sent', async () => {
    const { opal } = await atWork()
    const paid = almasPayment({ status: 'approved' })
    const screen = await openRefund(paid)
    screen.form.amount = '1'
    void screen.submit()
    const { pay } = await paymentQuestion()
    town.faults.push({ match: 'transType', delay: 50 })
    void pay()
    setEmployee({ ...opal, empId: 'percy' })
    expect([(await paymentResult()).heading, paid.balAmt]).toEqual(['Refund Processed', 40.5])
  })

  test('takes a new password; where only the sign-out fails, only that is tried again', async () => {
    const [opal] = town.town.employees
    Object.assign(opal!, { phone: '12425550105' })
    setEmployee(opal)
    await go('scanandpayresetpinpremium', till)
    const { screen } = openScreen(newpassword)
    for (const password of ['', 'Short1!', 'Nospecial1_', 'nocapital-1']) {
      Object.assign(screen.form, { password, again: password })
      await screen.create()
      expect(screen.problems.password).not.toBe('')
    }
    expect(told).toEqual([])
    Object.assign(screen.form, { password: 'Hyphen-1', again: 'Hyphen-1' })
    town.faults.push({ match: 'logout', fail: 500, times: 1 })
    await screen.create()
    expect([opal!.password, screen.changed, preferences.EMPIDVALUE]).toEqual(['Hyphen-1', true, 'opal'])
    await screen.create()
    expect([sent('updatePremiumPOSMemPwd'), preferences.EMPIDVALUE, current.name]).toEqual([
      1,
      '',
      'scanandpayloginpremium',
    ])
  })
})
