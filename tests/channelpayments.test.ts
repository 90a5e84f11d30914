/*
 * Runs the payment screens of the channels against a sandbox town: a test goes to a screen, fills
 * its form, answers the dialogs and then compares balances and transactions in the town. Dialogs
 * are handled in two ways: some tests read what answerDialogs collected in `told`, others close
 * the one in openDialogs through press. Entries in town.faults delay or fail the requests whose
 * text they match. A submit that will open a dialog is started with `void`, because it goes on
 * only after the test has answered; one that should be stopped by a check is awaited.
 */
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import type { Fault, Sandbox } from '../sandbox/server'
import { billeraccount } from '../src/areas/channels/payments/billeraccount'
import { billerpayment } from '../src/areas/channels/payments/billerpayment'
import { billpayment, NEW_ACCOUNT } from '../src/areas/channels/payments/billpayment'
import { donate } from '../src/areas/channels/payments/donate'
import { mobiletopup } from '../src/areas/channels/payments/mobiletopup'
import { flurryService } from '../src/services/flurryservice'
import { context } from '../src/shell/context'
import { openDialogs } from '../src/shell/dialogs'
import { raise } from '../src/shell/events'
import { current, go, goByName, stepBack } from '../src/shell/go'
import { preferences } from '../src/shell/preferences'
import { pause } from '../src/shell/screen'
import { answerDialogs, openScreen, openTown, paymentQuestion } from './town'

/**
 * Assigned anew by signIn before each test, so helpers and table rows have to read it when they
 * run and not when they are defined.
 */
let town: Sandbox
/**
 * What the dialogs handled by answerDialogs said, in order; an empty list shows that the user was
 * told nothing.
 */
let told: string[]

/**
 * STATUS has to be '1' before the first navigation. A test further down sets it to '0' and is then
 * led to another state than the one it asked for.
 */
async function signIn(as: string) {
  town = await openTown({ as })
  told = answerDialogs(true)
  preferences.STATUS = '1'
  await go('categories')
}
beforeEach(() => signIn('u1'))

/**
 * Polls, because a navigation ends some time after the button that caused it was pressed.
 */
const at = (state: string) => expect.poll(() => current.name).toBe(state)
/**
 * Looks the person up at every call, so it gives what is left after the latest booking. The tests
 * count from 250 credits: a bill of 46.83 leaves 203.17.
 */
const balance = () => town.town.people[0]!.balance
/**
 * The channel id is the company and the offer joined, 'k13' and 'bills' giving 'k13bills'. An
 * offer that the company does not have makes an id without settings.
 */
const channel = (company: string, offer: string) => ({
  name: 'Channel',
  commcustid: company,
  publicchannelid: company + offer,
})

/** Presses a button of the dialog on show, once it is there. */
async function press(button: string) {
  // Waits for exactly one dialog, so a second one, as from a payment sent twice, makes the test
  // fail here.
  await expect.poll(() => openDialogs.length).toBe(1)
  const { props, message, close } = openDialogs[0]!
  const shown = { ...message, ...props } as { html: string; buttons?: string[] }
  // A dialog that names no buttons counts as having 'OK' alone. The check comes before `close`,
  // which would take any word, offered or not.
  expect(shown.buttons ?? ['OK']).toContain(button)
  close(button)
  return shown
}

/**
 * Visits the company first and names it in Pagefrom, since a finished payment is expected to lead
 * back there. The payee arrives with the first load, so the screen is handed over only after it is
 * known.
 */
async function openBill(company = 'k13') {
  await go('customerdetails', { ID: company })
  await go('BillPayment', channel(company, 'bills'), { preferences: { Pagefrom: 'customerdetails' } })
  const opened = openScreen(billpayment)
  await expect.poll(() => opened.screen.payment.payee).toBeTruthy()
  return opened
}
type Bill = Awaited<ReturnType<typeof openBill>>['screen']
/**
 * Fills a form that is valid as a whole; `more` is spread last and overrides single fields. With
 * `{ invoice: '' }` the rest stays good, so a refusal can only come from the invoice.
 */
function fill(bill: Bill, { amount = '46', ...more } = {}) {
  Object.assign(bill.account, { accountNumber: 'A1', again: 'A1', accountName: 'Alma', invoice: '7', ...more })
  bill.payment.form.amount = amount
}

describe('a bill', () => {
  test('is paid with its fee, and its account is offered for the next one', async () => {
    const { screen, close } = await openBill()
    fill(screen)
    expect(screen.payment.charges).toEqual({ fee: 0.83, total: 46.83 })
    // Cannot be awaited here: the payment stays open until press has closed its dialog on the next
    // line.
    void screen.payment.submit()
    await press('Ok')
    await at('customerdetails')
    close()
    expect([balance(), town.town.transactions]).toMatchObject([
      203.17,
      [
        {
          commCustId: 'k13',
          accountNumber: 'A1',
          invoice_number: '7',
          receiverDeviceNo: 'ISLANDLIGHTPOWER@sanddollar.example',
        },
      ],
    ])

    // as they may have been typed elsewhere
    Object.assign(town.town.transactions[0]!, { accountNumber: 'A-1', accountName: "Alma's 2nd" })
    // The saved accounts are drawn from past transactions, so the record changed above turns up as
    // account 'A-1' on a newly opened screen.
    const next = (await openBill()).screen
    // Typed before the account is chosen to show that the choice clears it: the amount goes from
    // '5' to '' and the invoice is empty too, so both are entered again below.
    next.payment.form.amount = '5'
    next.chosen = 'A-1'
    expect([next.account, next.payment.form.amount]).toMatchObject([{ accountName: "Alma's 2nd", invoice: '' }, ''])
    next.account.invoice = '8'
    next.payment.form.amount = '5'
    // The saved name "Alma's 2nd" goes through although it has a digit, while a typed name such as
    // 'Alma 2' is refused further down.
    void next.payment.submit()
    await press('Ok')
    expect(town.town.transactions).toHaveLength(2)
    // Going back to a new account empties the number, so that of the saved one is not paid by
    // mistake.
    next.chosen = NEW_ACCOUNT
    expect(next.account.accountNumber).toBe('')
    // accounts of one company are not offered at another
    expect((await openBill('k15')).screen.saved).toEqual([])
  })

  test('is there again after a way to the wallet for more credits, and empty once it was paid', async () => {
    // 5 credits do not cover the 46.83 of this bill, which is why the dialog offers the way to the
    // wallet.
    town.town.people[0]!.balance = 5
    const first = await openBill()
    fill(first.screen)
    void first.screen.payment.submit()
    await press('Go to Wallet')
    await at('mainwallet')
    // Closing the screen drops its own state, so what the next one shows after the step back must
    // have been kept outside of it.
    first.close()
    town.town.people[0]!.balance = 250
    stepBack()
    await at('BillPayment')
    const { screen } = openScreen(billpayment)
    await expect.poll(() => screen.payment.payee).toBeTruthy()
    expect([screen.account, screen.payment.form]).toMatchObject([
      { accountNumber: 'A1', invoice: '7' },
      { amount: '46' },
    ])
    // Sent without filling anything in again: the restored form has to be complete. Once it is
    // paid, the amount is empty and 250 credits have become 203.17.
    void screen.payment.submit()
    await press('Ok')
    expect([balance(), screen.payment.form.amount]).toEqual([203.17, ''])
  })

  test('whose charges have changed is paid once the new ones are on show, and counts as one visit', async () => {
    const counted = vi.spyOn(flurryService, 'logEvent')
    const { fetch } = globalThis
    const old = { conveniencePercentage: 0, convenienceFixedFee: 0 }
    vi.stubGlobal('fetch', async (url: string, init?: RequestInit) => {
      const reply = await fetch(url, init)
      if (!url.includes('publicChannels')) return reply
      // Puts the former fetch back as soon as one channel reply was changed, so the first load
      // shows no charges and the next one brings the real ones.
      vi.stubGlobal('fetch', fetch)
      return Response.json(((await reply.json()) as object[]).map((channel) => ({ ...channel, ...old })))
    })
    const { screen } = await openBill()
    fill(screen)
    expect(screen.payment.charges.total).toBe(46)
    // Holds the reload of the channel back, which leaves time to submit once more while the
    // charges are still unknown.
    town.faults.push({ match: 'publicChannels', delay: 200 })
    void screen.payment.submit()
    await press('Ok')
    // This submit falls into the reload and must end without a dialog. The payment is asked for
    // again only when the total has gone from 46 to 46.83.
    await screen.payment.submit()
    expect([openDialogs.length, screen.payment.loading.on]).toEqual([0, true])
    await expect.poll(() => screen.payment.charges.total).toBe(46.83)
    void screen.payment.submit()
    await press('Ok')
    // The settings were loaded twice, yet the visit was logged once, so a reload does not count as
    // a visit.
    expect([balance(), counted.mock.calls.length]).toEqual([203.17, 1])
  })

  // Every row spoils one thing in a form that is otherwise valid. For the changed account only
  // accountNumber becomes 'A2', while `again` stays 'A1'.
  test.each([
    ['no amount', {}, ''],
    ['nothing', {}, '0'],
    ['three decimals', {}, '1.234'],
    ['an account that was changed after it was typed again', { accountNumber: 'A2' }, '46'],
    ['a name with a digit', { accountName: 'Alma 2' }, '46'],
    ['no invoice', { invoice: '' }, '46'],
  ])('with %s is not sent', async (_, account, amount) => {
    const { screen } = await openBill()
    fill(screen, { ...account, amount })
    await screen.payment.submit()
    expect([openDialogs.length, town.town.transactions.length]).toEqual([0, 0])
  })

  test('marks every field that is still empty', async () => {
    const { payment } = (await openBill()).screen
    await payment.submit()
    // Entries of `errors` may hold empty words, so only those with a text count as marked. The
    // comparison also fixes their order, which is that of the form.
    const marked = Object.entries(payment.errors!).filter(([, words]) => words)
    expect(marked.map(([name]) => name)).toEqual(['accountNumber', 'again', 'accountName', 'invoice', 'amount'])
  })

  test('has no form without the settings of its channel, and no amount below their least one', async () => {
    // `times: 1` lets only the first request fail, so the same screen recovers through `load` and
    // then knows its least amount of 10.
    town.faults.push({ match: 'k8/publicChannels', fail: 500, times: 1 })
    await go('BillPayment', channel('k8', 'bills'))
    const { payment } = openScreen(billpayment).screen
    await expect.poll(() => payment.failed).toBe(true)
    await payment.submit()
    await payment.load()
    expect(payment.payee?.limits).toMatchObject({ least: 10, words: { least: 'Please pay at least $10.00.' } })
    // The company is found although its channel is not: the payee has a name but no limits.
    await go('BillPayment', channel('k8', 'unknown'))
    const unknown = openScreen(billpayment).screen.payment
    await expect.poll(() => unknown.payee).toMatchObject({ name: 'Royal Palm Bank', limits: undefined })
  })
})

describe('what became of it', () => {
  // Leaves a donation of 35.50 ready to send. Its fee is 1.07, so 36.57 are booked and 250 credits
  // become 213.43.
  async function openDonation() {
    await go('customerdetails', { ID: 'k34' })
    await go('Donate', channel('k34', 'donations'), { preferences: { Pagefrom: 'customerdetails' } })
    const opened = openScreen(donate)
    await expect.poll(() => opened.screen.payee).toBeTruthy()
    Object.assign(opened.screen.form, { amount: '35.50', text: 'For the children' })
    return opened
  }

  test('a double tap gives once', async () => {
    const { screen } = await openDonation()
    // The delay keeps the first request under way while the second tap arrives; without it the two
    // might simply follow each other.
    town.faults.push({ match: 'donate', delay: 30 })
    void screen.submit()
    void screen.submit()
    await press('Ok')
    expect(town.town.transactions).toMatchObject([{ amountDonated: 35.5, kwFees: 1.07, netAmountDonated: 36.57 }])
    expect(balance()).toBe(213.43)
  })

  test('without an answer it may have gone through, and the form works again', async () => {
    const { screen } = await openDonation()
    // This fault books nothing in the town, but the app cannot tell a lost request from a lost
    // answer and has to say that the gift may have gone through.
    town.faults.push({ match: 'donate', fail: 'offline', times: 1 })
    const sent = screen.submit()
    expect((await press('Ok')).html).toContain('may have gone through')
    // The first submission has to be over before the next one starts, or that would count as a
    // double tap and be dropped.
    await sent
    expect(current.name).toBe('Donate')
    void screen.submit()
    await press('Ok')
    expect(town.town.transactions).toHaveLength(1)
  })

  // The arrangements are functions because the table is built before any test has its town. They
  // run after the form has loaded, so the refusal comes with the submit.
  test.each([
    ['too little', () => (town.town.people[0]!.balance = 5), 'Go to Wallet', 'mainwallet'],
    ['too little', () => (town.town.people[0]!.balance = 5), 'Cancel', 'customerdetails'],
    ['another reason', () => void town.faults.push({ match: 'donate', fail: 403 }), 'Ok', 'customerdetails'],
    [
      'restricted credits',
      () => (town.town.people[0]!.restricted = true),
      'Available Merchants',
      'restrictedompanieslist',
    ],
  ])('refused for %s it leads on: %s', async (_, arrange, button, state) => {
    const { screen } = await openDonation()
    arrange()
    void screen.submit()
    await press(button)
    await at(state)
    expect(town.town.transactions).toEqual([])
  })

  test('somebody who has left the form is told and stays where they are', async () => {
    const { screen, close } = await openDonation()
    town.faults.push({ match: 'donate', delay: 30 })
    void screen.submit()
    close()
    await go('Donate', channel('k35', 'donations'))
    // 'Ok' must be the only button: one that leads on would take the user away from the form of
    // k35, which is open by now.
    expect((await press('Ok')).buttons).toEqual(['Ok'])
    expect(current.params.commcustid).toBe('k35')
    expect(town.town.transactions).toMatchObject([{ commCustId: 'k34' }])
  })

  test.each(['inActive', undefined])('a user who is "%s" gets no form, and is led to the company', async (status) => {
    await go('customerdetails', { ID: 'k34' })
    await go('Donate', channel('k34', 'donations'), { preferences: { Pagefrom: 'customerdetails' } })
    // Set after the navigation and before the screen opens, so the screen itself has to notice the
    // status.
    context.Userstatus = status
    // Forgets the calls made on the way here, so the last check sees only what the opened screen
    // asked for.
    town.calls.length = 0
    openScreen(donate)
    expect((await press('OK')).html).toBe(town.town.texts.endUserStatus)
    await at('customerdetails')
    expect(town.calls.join()).not.toContain('publicChannels')
  })
})

describe('an account at an outside biller', () => {
  // `typed` checks the number and, if the account is known, moves on to the payment, whose screen
  // openForm then opens.
  async function openBiller(number: string) {
    await go('customerdetails', { ID: 'k14' })
    await go('BillPaymentthirdpartyAccountverify', channel('k14', 'billsElsewhere'), {
      preferences: { Pagefrom: 'customerdetails' },
    })
    const verify = openScreen(billeraccount)
    verify.screen.accountnumber = number
    await verify.screen.typed()
    verify.close()
    return openForm()
  }
  async function openForm() {
    const { screen, close } = openScreen(billerpayment)
    // The form reacts to 'settled' as long as it is open, so it is closed even when a check fails
    // halfway.
    onTestFinished(close)
    await expect.poll(() => screen!.payment.payee).toBeTruthy()
    return screen!
  }
  /** Answers the question before the payment, as two quick taps do. */
  async function proceed() {
    const { pay } = await paymentQuestion()
    void pay()
    void pay()
    // Done when a single dialog with buttons of its own is left: the question has gone and the
    // result can be pressed.
    await expect.poll(() => openDialogs.map(({ props }) => 'buttons' in props)).toEqual([true])
  }

  test('is paid once, up to its balance, and then saved', async () => {
    const { payment, options } = await openBiller('20250101')
    // One cent above the 120.50 that are due, so no question may come up. The 27.80 typed next are
    // within the balance.
    payment.form.amount = '120.51'
    options.island = 'Exuma'
    await payment.submit()
    expect(openDialogs).toEqual([])
    payment.form.amount = '27.80'
    void payment.submit()
    void payment.submit()
    await proceed()
    await press('Ok')
    await at('customerdetails')
    expect(town.town.transactions).toMatchObject([
      {
        paymentAmount: 29.11,
        kwFees: 1.31,
        epayActNum: '20250101',
        epayPayActName: 'Alma Rolle',
        epayLocation: 'Exuma',
        cableBahamasPay: true,
      },
    ])
    // The 27.80 and a fee of 1.31 make 29.11, which leaves 220.89 of 250 credits. The biller gets
    // only the 27.80, so 120.50 become 92.70.
    expect([balance(), town.town.billerAccounts[0]!.balance]).toEqual([220.89, 92.7])

    await go('BillPaymentthirdpartyAccountverify', channel('k14', 'billsElsewhere'))
    const { screen } = openScreen(billeraccount)
    await expect.poll(() => screen.accounts).toMatchObject([{ actNum: '20250101', actHolderName: 'Alma Rolle' }])
    await screen.deleteacnumber(screen.accounts![0]!)
    expect([told, town.town.savedAccounts]).toEqual([['Are you sure you want to Remove Account Number ?'], []])
  })

  test('that was disconnected is paid in full; Sand Dollar leaves the credits alone', async () => {
    // Links a Sand Dollar account to u1, so that two balances exist and the test can tell which of
    // them was charged.
    const linked = town.town.accounts.find(({ activationCode }) => activationCode)!
    Object.assign(linked, { endUserId: 'u1', balance: 60 })
    const { payment, options } = await openBiller('20250102')
    // No amount was typed: the form of a disconnected account comes filled in with all that is
    // due, here 9.75, and the fee of 1.17 makes 10.92.
    expect(payment.charges).toEqual({ fee: 1.17, total: 10.92 })
    Object.assign(options, { island: 'Abaco', trantype: 'sandDollarPayment' })
    void payment.submit()
    await proceed()
    expect(await press('Ok')).toMatchObject({ unit: 'SD', amount: 10.92 })
    expect([balance(), linked.balance]).toEqual([250, 49.08])
  })

  test('shows what is due once money has moved; what was typed stays', async () => {
    const { billerAccounts, accounts } = town.town
    const screen = await openBiller('20250101')
    const asked = () => town.calls.filter((call) => call.includes('verify')).length
    // the check was made a moment ago
    expect([screen.balance, asked()]).toEqual([120.5, 1])
    Object.assign(screen.payment.form, { amount: '100', text: 'May' })
    screen.options.island = 'Exuma'
    // an earlier answer that comes late counts no more
    const { fetch } = globalThis
    // Fetches at once but hands each check over 100 ms later, so the reply still carries the old
    // balance when it arrives.
    vi.stubGlobal('fetch', async (url: string, init?: RequestInit) => {
      const reply = await fetch(url, init)
      if (url.includes('verify')) await pause(100)
      return reply
    })
    void raise('settled')
    await expect.poll(asked).toBe(2)
    vi.stubGlobal('fetch', fetch)
    billerAccounts[0]!.balance = 92.7
    Object.assign(
      accounts.find(({ activationCode }) => activationCode)!,
      { endUserId: 'u1', balance: 7 },
    )
    void raise('settled')
    await expect.poll(() => [screen.balance, screen.sandDollars, screen.payment.loading.on]).toEqual([92.7, 7, false])
    // Longer than the delay above, so the late reply has come in by now and would have put 120.50
    // back if it still counted.
    await pause(150)
    expect([screen.balance, screen.payment.form]).toEqual([92.7, { amount: '100', text: 'May' }])
    // The 100 that stayed in the form are now above the 92.70 due, so the submit is stopped.
    // Exactly 92.70 is accepted and leaves 0.
    await screen.payment.submit()
    expect(openDialogs).toEqual([])
    screen.payment.form.amount = '92.70'
    void screen.payment.submit()
    await proceed()
    await press('Ok')
    expect(billerAccounts[0]!.balance).toBe(0)
  })

  test('that could not be asked about takes no payment until it was', async () => {
    const screen = await openBiller('20250102')
    const { payment } = screen
    screen.options.island = 'Abaco'
    town.faults.push({ match: 'verify', fail: 'offline', delay: 50, times: 1 })
    town.faults.push({ match: 'u1/mobile', fail: 500, times: 1 })
    town.town.billerAccounts[1]!.balance = 20
    void raise('settled')
    // Sent while the check is still running, and sent again below after it has failed; neither may
    // open the question.
    await payment.submit()
    await expect.poll(() => payment.failed).toBe(true)
    await payment.submit()
    // The Sand Dollars are undefined while their request has failed, which differs from the 0
    // after the reload: unknown is not the same as none.
    expect([openDialogs, screen.sandDollars]).toEqual([[], undefined])
    await payment.load()
    expect([payment.form.amount, screen.sandDollars]).toEqual(['20.00', 0])
    void payment.submit()
    // the question that is on show pays what it says
    const { lines } = await paymentQuestion()
    // The form underneath follows to 15.00, while the open question keeps the 20 it was asked
    // with. The balance then returns to 20, so that this sum is due again when it is sent.
    town.town.billerAccounts[1]!.balance = 15
    await raise('settled')
    await expect.poll(() => payment.form.amount).toBe('15.00')
    town.town.billerAccounts[1]!.balance = 20
    await proceed()
    await press('Ok')
    expect(town.town.transactions).toMatchObject([{ actualBillpayment: 20, paymentAmount: lines[0][1] }])
  })

  test.each([
    ['a step back', () => {}],
    ['a step back past the PIN', () => (preferences.STATUS = '0')],
  ])('is asked about again after %s', async (_, arrange) => {
    await openBiller('20250102')
    await go('mainwallet')
    // The account is settled while the user is elsewhere, so a form that had kept its first check
    // would still show an amount.
    Object.assign(town.town.billerAccounts[1]!, { balance: 0, disconnected: false })
    arrange()
    stepBack()
    await expect.poll(() => current.name).not.toBe('mainwallet')
    // With STATUS '0' the step back ends at another state, which keeps the wanted one in `asked`.
    // The test goes on to it with `replace`, so the state in between leaves no entry.
    if (current.asked) {
      preferences.STATUS = '1'
      await goByName(current.asked.name, current.asked.params, { replace: true })
    }
    const { balance, payment } = await openForm()
    expect([balance, payment.form.amount]).toEqual([0, ''])
  })

  test.each<[string, Fault['fail'], string]>([
    ['unknown', undefined, 'invalidaccount'],
    ['not checked', 'offline', 'no connection'],
  ])('that is %s opens nothing and can be typed again', async (_, fail, words) => {
    if (fail) town.faults.push({ match: 'verify', fail })
    await go('BillPaymentthirdpartyAccountverify', channel('k14', 'billsElsewhere'))
    const { screen } = openScreen(billeraccount)
    // Seven digits are not worth a request yet; the eight typed below are, and only then is there
    // an answer to show.
    screen.accountnumber = '1234567'
    await screen.typed()
    expect(town.calls.join()).not.toContain('verify')
    screen.accountnumber = '00000009'
    void screen.typed()
    // `words` is either a key of the town's texts or a piece of the message itself.
    expect((await press('OK')).html).toContain(town.town.texts[words] ?? words)
    expect([current.name, screen.accountnumber]).toEqual(['BillPaymentthirdpartyAccountverify', '00000009'])
  })
})

test('a top-up checks the numbers, then says that it is not possible yet', async () => {
  await go('mobiletopup')
  const { screen } = openScreen(mobiletopup)
  // The two numbers differ in their last digit, so the first submit ends without a dialog; once
  // they agree, the notice appears.
  Object.assign(screen.form, { Mynumber: 'OtherMobileNumber', other: '5550102', again: '5550103', amount: '10' })
  await screen.submit()
  expect(told).toEqual([])
  screen.form.again = '5550102'
  await screen.submit()
  expect(told).toEqual(['Top-ups are not possible yet.'])
})
