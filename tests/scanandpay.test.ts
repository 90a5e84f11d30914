import { beforeEach, describe, expect, test, vi } from 'vitest'
import type { Sandbox } from '../sandbox/server'
import { nativeDialogs } from '../src/platform/dialogs'
import { cameraRefused, scanner } from '../src/platform/scanner'
import { typedcode } from '../src/areas/scanandpay/typedcode'
import { paymentform } from '../src/areas/scanandpay/paymentform'
import { scan } from '../src/areas/scanandpay/scan'
import { result } from '../src/areas/scanandpay/result'
import { pressBack } from '../src/shell/back'
import { context } from '../src/shell/context'
import { openDialogs } from '../src/shell/dialogs'
import { current, go, paramsOf, stepBack } from '../src/shell/go'
import { preferences } from '../src/shell/preferences'
import { underWay } from '../src/shell/settle'
import { pin } from '../src/areas/wallet/pin'
import { answerDialogs, openScreen, openTown, paymentQuestion, paymentResult } from './town'

let town: Sandbox
let told: string[]

async function signIn(as: string) {
  town = await openTown({ as })
  told = answerDialogs()
  preferences.STATUS = '1'
  await go('categories')
}
beforeEach(() => signIn('u1'))

const at = (state: string) => expect.poll(() => current.name).toBe(state)

/** Opens the payment form of a company, as its page does. */
async function openForm(company: string, TypeofPOS = '') {
  await go('scanandpaypage', { name: 'Lunch', commcustid: company, TypeofPOS })
  const { close } = openScreen(scan)
  await at('scanandpaypayment')
  close()
  const { merchant } = paramsOf('scanandpaypayment')
  return openScreen(() => paymentform(merchant!)).screen
}
/** A step back to the payment form of a company. */
async function back(ID: string) {
  stepBack()
  await expect.poll(() => current).toMatchObject({ name: 'scanandpaypayment', steps: -1, params: { ID } })
  return paramsOf('scanandpaypayment')
}
const ending = () => openScreen(result).screen

describe('the way to a merchant', () => {
  const scanning = async (read: () => Promise<string>) => {
    scanner.scan = read
    town.calls.length = 0
    await go('scanandpay', { name: 'Scan & Pay' })
    return openScreen(scan)
  }

  test.each([
    ['a merchant', 'kelvora:SPK1', 'Conch Corner', false],
    ['a premium merchant', 'kelvora:PSPK3', 'Johnnycake House', true],
  ])('the code of %s leads to its form', async (_, code, name, premium) => {
    await scanning(async () => code)
    await at('scanandpaypayment')
    expect(current.params).toMatchObject({ name: 'Scan and Pay', merchant: { name, premium } })
  })

  test('a cancelled scan leads home and asks the server nothing about a code', async () => {
    await scanning(async () => '')
    await at('categories')
    expect(town.calls.join()).not.toContain('merchantCode')
  })

  const unread = async () => {
    town.faults.push({ match: 'decode', fail: 500 })
    return 'kelvora:SPK1'
  }
  test.each<[string, () => Promise<string>, string, string?]>([
    ['a code of something else', async () => 'https://example.com', 'scanandpay'],
    ['a server that has not looked at the code', unread, 'scanandpay', 'The server has a problem.'],
    ['no camera', () => Promise.reject(new Error('no camera')), 'categories', 'The camera cannot be used.'],
    ['a refused camera', () => Promise.reject(cameraRefused), 'categories', 'Kelvora may not use the camera.'],
  ])(
    '%s leads to the field for a typed code; back scans again where that can help',
    async (_, read, behind, words = town.town.texts.invalidqrmessage!) => {
      await scanning(read)
      await at('scanandpaypayment')
      expect([current.params.ID, told]).toEqual(['merchancode', [expect.stringContaining(words)]])
      stepBack()
      await at(behind)
    },
  )

  test('a look-up that fails can be tried again; a company without the channel stays closed', async () => {
    town.faults.push({ match: 'k1/paymentChannel', fail: 500, times: 1 })
    await go('scanandpaypage', { name: 'Lunch', commcustid: 'k1', TypeofPOS: '' })
    const { screen } = openScreen(scan)
    await expect.poll(() => screen.again).toBeTruthy()
    await screen.again!()
    expect(current.name).toBe('scanandpaypayment')

    await go('scanandpaypage', { name: 'Lunch', commcustid: 'k5', TypeofPOS: '' })
    const closed = openScreen(scan).screen
    await expect.poll(() => closed.closed).toBe(town.town.texts.scanandpaydisable)
    expect([current.name, told]).toEqual(['scanandpaypage', [closed.closed]])
  })

  test('a late look-up of a screen that was left opens nothing', async () => {
    town.faults.push({ match: 'k1/paymentChannel', delay: 30 })
    await go('scanandpaypage', { name: 'Lunch', commcustid: 'k1', TypeofPOS: '' })
    openScreen(scan).close()
    await openForm('k2')
    await new Promise((resolve) => setTimeout(resolve, 50))
    expect(current.params).toMatchObject({ ID: 'k2', merchant: { name: 'Goat Pepper Grill' } })
  })

  test('a form that asks for the PIN again still pays its merchant, whichever company was opened since', async () => {
    await openForm('k3', 'premium')
    const form = paramsOf('scanandpaypayment')
    await openForm('k2')
    preferences.STATUS = '0'
    await go('scanandpaypayment', { ID: form.ID!, name: form.name!, merchant: form.merchant })
    const { screen } = openScreen(pin)
    screen.form.Checkpwd = '1234'
    await screen.login()
    expect(current).toMatchObject({
      name: 'scanandpaypayment',
      params: { merchant: { name: 'Johnnycake House', premium: true } },
    })
  })

  test('a typed code may be in small letters; a refused one is emptied, one without an answer stays', async () => {
    await go('scanandpaypayment', { ID: 'merchancode', name: 'Scan and Pay' })
    const { screen } = openScreen(() => typedcode('Scan and Pay'))
    const enter = (code: string) => {
      screen.merchantcode = code
      return screen.proceedtopayment()
    }
    for (const wrong of ['PSP K3', '"K3"', '']) {
      await enter(wrong)
      expect([screen.errors?.code, told]).toEqual(['Please enter the code of a merchant', []])
    }
    await enter('nobody')
    expect([screen.merchantcode, told]).toEqual(['', ['There is no merchant with this code.']])
    town.faults.push({ match: 'validate', fail: 'offline', times: 1 })
    await enter('pspk3')
    expect(screen.merchantcode).toBe('pspk3')
    await enter(' pspk3 ')
    expect(current.params).toMatchObject({ ID: 'k3', merchant: { premium: true } })
  })
})

describe('paying', () => {
  test('an amount with cash back: form, confirmation, request and result say the same', async () => {
    const screen = await openForm('k1')
    screen.form.userAmount = '100'
    screen.form.cashBack.chosen = 20
    expect(screen.charges).toMatchObject({ amountWithFee: 103, cashBack: { total: 20.59 }, total: 123.59 })
    void screen.paymentsubmit()
    const { lines, pay } = await paymentQuestion()
    expect(lines[0]).toEqual(['Total :', 123.59])
    await pay()
    expect(town.town.transactions).toMatchObject([
      {
        netAmount: 103,
        shareAmount: 100,
        kwFees: 3,
        cashBackPayment: true,
        cashBackAmt: 20,
        cashBackKWFees: 0.55,
        cashBackVatAmt: 0.04,
        paymentAmtWithCashBack: 123.59,
        contributionModule: false,
        scannedPayment: true,
        userLocation: [null, null],
      },
    ])
    expect(town.town.people[0]!.balance).toBe(126.41)
    expect(current).toMatchObject({ name: 'scanandpaysuccfailpage', params: { status: 'success' } })
    expect(ending().outcome).toMatchObject({
      Amountwithconv: 123.59,
      transactionId: town.town.transactions[0]!.transactionId,
      merchant: { name: 'Conch Corner' },
    })
  })

  test('contributions are paid on top of everything else, to a premium merchant too', async () => {
    Object.assign(context, { CurrentLatitude: 25, CurrentLongitude: -77 })
    town.faults.push({ match: 'contributionItems', fail: 500, times: 1 })
    const screen = await openForm('k1')
    await expect.poll(() => screen.causes.failed).toBe(true)
    await screen.causes.load()
    Object.assign(screen.form, { userAmount: '10', userText: 'Lunch', Selectedvalues: true })
    screen.form.CashbackMetadata[1]!.chosen = 'Other'
    void screen.paymentsubmit()
    await (await paymentQuestion()).pay()
    // 10.75 with its fee, and the first cause's preset credit with fee and tax
    expect(town.town.transactions).toMatchObject([
      {
        paymentAmtWithCashBack: 11.8,
        contributionModule: true,
        contributes: [
          { metaDataName: 'School lunches', actualAmt: 1 },
          { metaDataName: 'Reef Keepers', actualAmt: 0 },
        ],
        description: 'Lunch',
        userLocation: [25, -77],
      },
    ])
  })

  test('a contribution waits for its causes, and asks for them again, but not for ever', async () => {
    const missing = expect.stringContaining('untick "Charity') as string
    town.faults.push({ match: 'contributionItems', fail: 500, times: 3 })
    const screen = await openForm('k1')
    Object.assign(screen.form, { userAmount: '10', Selectedvalues: true })
    await screen.paymentsubmit()
    expect([told, openDialogs.length]).toEqual([[missing], 0])
    void screen.paymentsubmit()
    expect((await paymentQuestion()).lines).toContainEqual(['Charity Contribution : (School lunches)', 1.05])

    town.faults.push({ match: 'contributionItems', delay: 60_000 })
    const slow = await openForm('k1')
    Object.assign(slow.form, { userAmount: '10', Selectedvalues: true })
    vi.useFakeTimers()
    const ended = slow.paymentsubmit()
    await vi.advanceTimersByTimeAsync(10_000)
    await ended
    vi.useRealTimers()
    expect([told, openDialogs.length]).toEqual([[missing, missing], 0])

    void slow.paymentsubmit()
    slow.form.Selectedvalues = false
    expect((await paymentQuestion()).lines).toEqual([['S&P Amount :', 10.75]])
  })

  test('a cause without a name is asked about without one', async () => {
    const screen = await openForm('k1')
    Object.assign(screen.form, { userAmount: '10', Selectedvalues: true })
    await screen.causes.load()
    screen.form.CashbackMetadata[0]!.lableName = undefined!
    void screen.paymentsubmit()
    expect((await paymentQuestion()).lines).toContainEqual(['Charity Contribution :', 1.05])
  })

  test('a payment that was cancelled while it waited asks nothing any more', async () => {
    town.faults.push({ match: 'contributionItems', delay: 20 })
    const screen = await openForm('k1')
    Object.assign(screen.form, { userAmount: '10', Selectedvalues: true })
    let ok = () => {}
    nativeDialogs.alert = () => new Promise((resolve) => (ok = resolve))
    const ended = screen.paymentsubmit()
    void screen.cancelled()
    await ended
    expect(openDialogs).toEqual([])
    ok()
  })

  test.each<[string, object, string[]]>([
    ['nothing', { userAmount: '' }, ['Please enter an amount to pay.']],
    [
      'three decimals beside cash back',
      { userAmount: '1.234', cashBack: { chosen: 20, typed: '' } },
      ['Please enter valid amount'],
    ],
    ['less than the merchant takes', { userAmount: '4.99' }, ['Please enter valid amount']],
    ['half a credit of cash back', { userAmount: '5', cashBack: { chosen: 'Other', typed: '0.5' } }, []],
  ])('%s is not paid', async (_, typed, words) => {
    const terms = { minDonateAmount: '5', minDonateAmountStatus: 'yes' }
    const screen = await openForm('k1')
    const { merchant } = paramsOf('scanandpaypayment')
    const strict = openScreen(() => paymentform({ ...merchant!, channel: { ...merchant!.channel, ...terms } })).screen
    Object.assign(strict.form, typed)
    await strict.paymentsubmit()
    expect([told, openDialogs.length]).toEqual([words, 0])
    expect(screen.paymentsubmit.busy).toBe(false)
  })

  test('a restricted wallet gets no cash back, neither in the totals nor in the payment', async () => {
    await signIn('u4')
    const screen = await openForm('k1')
    Object.assign(screen.form, { userAmount: '10', cashBack: { chosen: 20, typed: '' } })
    void screen.paymentsubmit()
    expect((await paymentQuestion()).lines).toEqual([['S&P Amount :', 10.75]])
    expect(screen.charges.total).toBe(10.75)
  })

  test.each([
    ['up to the limit', 79.41, 'pending', true],
    ['above the limit', 79.42, 'pending', false],
    ['above the limit, with approved documents', 79.42, 'approved', true],
  ])('cash back %s', async (_, cashBackTaken, kycStatus, passes) => {
    Object.assign(town.town.people[0]!, { cashBackTaken })
    town.town.people[0]!.user.kycStatus = kycStatus
    town.faults.push({ match: 'cashBackLimit', delay: 20 })
    const screen = await openForm('k1')
    screen.form.cashBack.chosen = 20
    void screen.paymentsubmit()
    await expect.poll(() => openDialogs.length).toBe(1)
    expect(!openDialogs[0]!.message).toBe(passes)
  })

  test('cash back whose limit may be reached waits for what was taken so far; a further tap asks for it again', async () => {
    town.town.people[0]!.user.kycStatus = 'pending'
    town.faults.push({ match: 'cashBackTaken', fail: 500, times: 1 })
    const screen = await openForm('k1')
    screen.form.cashBack.chosen = 20
    await screen.paymentsubmit()
    expect([told, openDialogs.length]).toEqual([[expect.stringContaining('could not be loaded')], 0])
    void screen.paymentsubmit()
    expect((await paymentQuestion()).lines).toContainEqual(['CASH Back :', 20.59])
  })

  test('a payment without cash back does not wait for the limit', async () => {
    town.faults.push({ match: 'cashBackLimit', delay: 5000 })
    const screen = await openForm('k1')
    screen.form.userAmount = '10'
    void screen.paymentsubmit()
    expect((await paymentQuestion()).lines).toEqual([['S&P Amount :', 10.75]])
  })
})

describe('one payment at a time', () => {
  test('a double tap, a dismissed confirmation and another form pay once; whoever has left is told, and stays there', async () => {
    const screen = await openForm('k1')
    screen.form.userAmount = '100'
    void screen.paymentsubmit()
    const { pay } = await paymentQuestion()
    town.faults.push({ match: 'createScannedPayment', delay: 400 })
    const paid = pay()
    openDialogs[0]!.close()
    void pay()
    const waits = { html: expect.stringContaining('still waiting') as string }
    expect(openDialogs).toMatchObject([{ message: waits }])

    const other = await openForm('k2')
    other.form.userAmount = '5'
    void other.paymentsubmit()
    expect(openDialogs).toMatchObject([{ message: waits }])
    await go('mytickets')
    await paid
    expect(town.town.transactions).toHaveLength(1)
    expect(town.town.people[0]!.balance).toBe(147)
    expect(await paymentResult()).toMatchObject({ is: 'done', amount: 103, whom: 'to Conch Corner' })
    expect(current.name).toBe('mytickets')
  })

  test('a step back finds the form as it was left, and empty once it has paid', async () => {
    const filled = { userAmount: '10', userText: 'Lunch', cashBack: { chosen: 20, typed: '' } }
    const left = await openForm('k1')
    Object.assign(left.form, filled)
    const other = await openForm('k2')
    expect(other.form).toMatchObject({ userText: '' })

    const { merchant } = await back('k1')
    const found = openScreen(() => paymentform(merchant!)).screen
    expect(found.form).toMatchObject(filled)
    void found.paymentsubmit()
    const { pay } = await paymentQuestion()
    town.faults.push({ match: 'createScannedPayment', delay: 50 })
    const paid = pay()
    await go('mytickets')
    ;(await paymentResult()).press()
    await paid
    await back('k1')
    expect(openScreen(() => paymentform(merchant!)).screen.form).toMatchObject({ userText: '', userAmount: '0' })
  })

  test('a refusal that says what is missing leads back to the form as it was; any other one to a new look-up', async () => {
    const screen = await openForm('k1')
    await expect.poll(() => screen.form.CashbackMetadata.length).toBe(2)
    const filled = { userAmount: '10', userText: 'Lunch', Selectedvalues: true }
    Object.assign(screen.form, filled)
    screen.form.CashbackMetadata[0]!.chosen = 5
    const { total } = screen.charges
    const refuse = async (form: typeof screen) => {
      void form.paymentsubmit()
      await (await paymentQuestion()).pay()
      expect(current).toMatchObject({ name: 'scanandpaysuccfailpage', params: { status: 'fail' } })
    }
    town.town.people[0]!.balance = 1
    await refuse(screen)
    void pressBack()
    await at('scanandpaypayment')
    const again = openScreen(() => paymentform(paramsOf('scanandpaypayment').merchant!)).screen
    expect(again.form).toMatchObject(filled)
    await expect.poll(() => again.charges.total).toBe(total)

    town.faults.push({ match: 'createScanned', fail: 409, times: 1 })
    await refuse(again)
    void pressBack()
    await at('categories')
  })

  test('what changes in the form while it waits for the cash-back limit is what is confirmed', async () => {
    town.faults.push({ match: 'cashBackLimit', delay: 50 })
    const screen = await openForm('k1')
    Object.assign(screen.form, { userAmount: '10', cashBack: { chosen: 20, typed: '' } })
    void screen.paymentsubmit()
    expect(screen.paymentsubmit.busy).toBe(true)
    screen.form.userAmount = '30'
    expect((await paymentQuestion()).lines).toContainEqual(['S&P Amount :', 31.25])
  })

  test.each<[string, string, () => void, object]>([
    ['for want of credits', 'k1', () => (town.town.people[0]!.balance = 5), { status: 'fail', Type: 'endUserCredits' }],
    [
      'for a restricted wallet',
      'k2',
      () => (town.town.people[0]!.restricted = true),
      { status: 'fail', Type: 'RestrictedWallet' },
    ],
    ['by an error', 'k1', () => town.faults.push({ match: 'createScanned', fail: 500 }), { status: 'uncertain' }],
    ['by a gateway', 'k1', () => town.faults.push({ match: 'createScanned', fail: 504 }), { status: 'unanswered' }],
    [
      'without an answer',
      'k1',
      () => town.faults.push({ match: 'createScanned', fail: 'offline' }),
      { status: 'unanswered' },
    ],
  ])('a payment refused %s is told, and another one is possible', async (_, company, arrange, params) => {
    const screen = await openForm(company)
    screen.form.userAmount = '10'
    void screen.paymentsubmit()
    const { pay } = await paymentQuestion()
    arrange()
    await pay()
    expect(current).toMatchObject({ name: 'scanandpaysuccfailpage', params })
    expect(ending()).toMatchObject({
      outcome: { succscanmessage: expect.stringMatching(/./) as string },
      needsCredits: current.params.Type === 'endUserCredits',
    })
    expect([underWay.value, town.town.transactions.length]).toEqual([false, 0])
  })
})
