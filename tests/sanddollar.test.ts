/*
 * Drives the wallet's Sand Dollar screens through the app's own navigation against a sandbox town,
 * and checks both what the user is told and what the server books. Before each test a new town is
 * opened, and the shared variables for the town, the messages told and the requests sent are
 * filled anew. Tests set up accounts, fees and faults in that town, open a screen, then act on it
 * and answer its dialogs. Data that a screen loads on opening has to be in place before the screen
 * is opened. Submits are often left unawaited, because the dialog they lead to must be answered
 * while they are still running.
 */
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import type { Sandbox } from '../sandbox/server'
import { account, exchanges } from '../sandbox/town/sanddollar'
import { endSignIns, tokenFor } from '../sandbox/town/town'
import { scanner } from '../src/platform/scanner'
import { protectedStorage } from '../src/platform/storage'
import { openDialogs } from '../src/shell/dialogs'
import { raise } from '../src/shell/events'
import { current, go } from '../src/shell/go'
import { loadPreferences, preferences } from '../src/shell/preferences'
import { replaceUser, setToken } from '../src/shell/session'
import { devicepair } from '../src/areas/wallet/devicepair'
import { convert } from '../src/areas/wallet/convert'
import { naming } from '../src/areas/wallet/naming'
import { sanddollaraccount } from '../src/areas/wallet/sanddollaraccount'
import { accounttransactions } from '../src/areas/wallet/accounttransactions'
import { sendsanddollar } from '../src/areas/wallet/sendsanddollar'
import { answerDialogs, openScreen, openTown, paymentQuestion, paymentResult } from './town'

let town: Sandbox
let told: string[]
let sent: { url: string; body: Record<string, unknown> }[]
/**
 * Signs in as the given person and ends on the main wallet. A test that needs someone else calls
 * it again, which replaces the town, the messages and the recorded requests that beforeEach had
 * set up.
 */
async function enter(as = 'u1') {
  town = await openTown({ as })
  const answer = globalThis.fetch
  sent = []
  // Wraps the fetch that is in place once the town is open, so it has to come after openTown(). A
  // POST is noted before it is passed on, and so it is in the list even if the call then fails.
  vi.stubGlobal('fetch', (url: string, init?: RequestInit) => {
    if (init?.method === 'POST') sent.push({ url, body: JSON.parse(init.body as string) as Record<string, unknown> })
    return answer(url, init)
  })
  told = answerDialogs()
  preferences.STATUS = '1'
  await go('mainwallet')
}
beforeEach(() => enter())

const person = (id = 'u1') => town.town.people.find(({ user }) => user.id === id)!
/**
 * Counts the calls since the town was opened or its list was last emptied, by any part of the
 * address. A test that opens a screen twice has to allow for the earlier calls.
 */
const times = (call: string) => town.calls.filter((made) => made.includes(call)).length
const dialog = async () => {
  // Waits for exactly one open dialog. If an earlier one is still closing or a second one has
  // opened, the poll goes on and finally fails, so the dialog returned is never the wrong one of
  // two.
  await expect.poll(() => openDialogs.length).toBe(1)
  return openDialogs[0]!
}
/** Has the server reply this to calls whose address ends so. */
function answerWith(end: string, reply: unknown) {
  // Calls that match are answered here with a successful reply, even for null, and do not reach
  // the wrapper from enter(), so they are missing from the recorded requests. Others go on to the
  // fetch that was there before, which lets several of these be stacked.
  const answer = globalThis.fetch
  globalThis.fetch = async (url, init) => (String(url).endsWith(end) ? Response.json(reply) : answer(url, init))
}
/** Changes what exchanges cost, in the whole town. */
function charge(fees: object) {
  for (const exchange of exchanges) {
    // The exchanges belong to a module that all tests share, not to the town. Without the copy and
    // its return at the end of the test, a changed fee would leak into later tests.
    const before = { ...exchange }
    onTestFinished(() => void Object.assign(exchange, before))
    Object.assign(exchange, fees)
  }
}
/** Accounts that somebody has linked before. */
const link = (...balances: number[]) =>
  balances.map((balance, place) => {
    // Ids and numbers follow the position: link(20, 30) gives a1 with KVZ100001 and a2 with
    // KVZ100002. A second call in one test would start at a1 again.
    const linked = account(`a${place + 1}`, `KVZ10000${place + 1}`, { endUserId: 'u1', balance, walletId: 'w' })
    town.town.accounts.push(linked)
    return linked
  })

describe('conversion', () => {
  async function form(type: string, amount: string, id?: string) {
    await go('kvtosdconv', { type, id })
    const { form } = openScreen(convert).screen
    // One balance call is expected for each linked account. The short pause after it lets the
    // replies reach the form, since a call is counted before its answer has been taken in.
    await expect.poll(() => times('/walletBalance/')).toBe(town.town.accounts.filter((one) => one.endUserId).length)
    await new Promise((resolve) => setTimeout(resolve, 5))
    form.amount = amount
    return form
  }

  test('credits become Sand Dollar: what is confirmed is what is sent and booked', async () => {
    const [only] = link(0)
    const screen = await form('kvtosd', '40')
    void screen.submit()
    const { lines, to, pay } = await paymentQuestion()
    expect([to, lines]).toEqual([
      'KVZ100001',
      expect.arrayContaining([
        ['Total', 40.7],
        ['Amount', 40],
        ['Fee', 0.7],
      ]),
    ])
    void pay()
    await expect.poll(() => openDialogs.length).toBe(1)
    const { press, ...result } = await paymentResult()
    expect(result).toMatchObject({ is: 'done', amount: 40.7, whom: 'to KVZ100001', html: '$40.00 was transferred.' })
    expect(sent.at(-1)!.body).toMatchObject({ amtToExchg: 40, kwFees: '0.70', cardId: 'a1', receiverDeviceNo: 'Da1' })
    // The credits start at 250, so 250 - 40.70 leaves 209.30. The fee is paid on top: the account
    // receives the full 40.
    expect([person().balance, only!.balance]).toEqual([209.3, 40])
    press('My Wallet')
    await expect.poll(() => current.name).toBe('mainwallet')
  })

  test('of several accounts the one that was tapped last pays; nothing is charged where there is no fee', async () => {
    const [, second] = link(20, 30)
    // A reply of null means that there is no fee, which is why 30 can be paid from an account that
    // holds exactly 30. An object without the fee figures is treated differently, as a later test
    // shows.
    answerWith('commCustId/global', null)
    const screen = await form('sdtokv', '30', 'a1')
    // The form was opened with a1, so this shows that a tap outweighs the account the form was
    // opened with.
    screen.choose('a2')
    void screen.submit()
    await (await paymentQuestion()).pay()
    expect(sent[0]!.body).toMatchObject({ kwFees: 0, cardId: 'a2', senderDeviceNo: second!.deviceNo })
  })

  test('once the account that was tapped is gone, none takes its place unasked', async () => {
    const [first] = link(20, 30)
    const screen = await form('sdtokv', '10')
    screen.choose('a1')
    // The account leaves its owner on the server while the form still lists it. The payment
    // question therefore still opens, and only the attempt to pay brings the list up to date.
    first!.endUserId = undefined
    void screen.submit()
    void (await paymentQuestion()).pay()
    ;(await paymentResult()).press('Ok')
    await expect.poll(() => screen.accounts.data?.length).toBe(1)
    // One account is left by now, which would otherwise be used without asking. As the user had
    // tapped another one, the form asks for a choice instead of paying from an account that nobody
    // picked.
    await screen.submit()
    expect(told).toEqual(['Please select at least one account.'])
    // one that the form was opened with was not tapped
    town.calls.length = 0
    // form() waits until the balance calls equal the linked accounts, here one. The calls made
    // earlier in this test would already exceed that, so the list had to be emptied first.
    expect((await form('sdtokv', '10', 'a1')).account?.id).toBe('a2')
  })

  // The last two rows sit at the edge that the fee creates. Converting 40 costs 40.70, one cent
  // more than 40.69. And 246.73 is below the 250 in credits, but no longer once the fee is added.
  test.each<[string, string, number[], string, string]>([
    ['u1', 'kvtosd', [], '', 'You need to add any one card before you transfer'],
    ['u1', 'kvtosd', [5], '0', 'Please enter an amount greater than zero.'],
    ['u1', 'sdtokv', [5, 5], '1', 'Please select at least one account.'],
    ['u1', 'sdtokv', [40.69], '40', 'The amount is larger than your balance allows.'],
    ['u1', 'kvtosd', [0], '246.73', 'The amount is larger than your balance allows.'],
  ])('%s, %s with accounts of %o: "%s" is refused', async (_, type, balances, amount, words) => {
    link(...balances)
    await (await form(type, amount)).submit()
    expect([told, openDialogs.length]).toEqual([[words], 0])
  })

  // The limit is 500 and includes the fee: 459.30 + 40.70 = 500.00 still passes, while 459.31 +
  // 40.70 = 500.01 does not.
  test.each([
    [459.3, true],
    [459.31, false],
  ])('with %d moved already, 40.70 more without approved documents: %s', async (debit, passes) => {
    person().user.kycStatus = 'pending'
    person().sandDollarMoved = { credit: 0, debit }
    link(0)
    void (await form('kvtosd', '40')).submit()
    // Both outcomes open a dialog. The one that carries a message is the refusal, the one without
    // is the payment question.
    expect(!(await dialog()).message).toBe(passes)
  })

  test('a tap waits for a late balance, and after a lost answer the balances are those of now', async () => {
    const [only] = link(50)
    // The screen is opened by hand here, since form() would wait for the balances and the tap
    // could not come before them.
    await go('kvtosdconv', { type: 'sdtokv' })
    town.faults.push({ match: '/walletBalance/', delay: 100, times: 1 })
    const { form } = openScreen(convert).screen
    form.amount = '40'
    void form.submit()
    const { pay } = await paymentQuestion()
    // Stands for a payment that the server booked although its answer is lost: 50 - 40.70 = 9.30.
    // The form has to read the balance again and must report the outcome as unanswered, neither
    // done nor failed.
    only!.balance = 9.3
    town.faults.push({ match: 'convertSDCToKVC', fail: 'offline' })
    void pay()
    await expect.poll(() => form.balances.map(({ balance }) => balance)).toEqual([9.3])
    expect(await paymentResult()).toMatchObject({ is: 'unanswered', amount: 40.7, unit: 'SD' })
  })

  // A reply whose figure is null is an error and stops the conversion. If it were read as 0, a
  // balance would look empty or a used-up limit would look untouched.
  test.each([
    ['/walletBalance/a1', { balance: null }, 'Your balance'],
    ['kycLimitCount/u1', { credit: 0, debit: null }, 'How much you may move'],
  ])('a figure that is missing in the reply to %s is not taken for nothing', async (match, reply, what) => {
    person().user.kycStatus = 'pending'
    link(60)
    answerWith(match, reply)
    await go('kvtosdconv', { type: 'sdtokv' })
    const { form } = openScreen(convert).screen
    form.amount = '40'
    await form.submit()
    expect([told, openDialogs.length]).toEqual([[`${what} could not be loaded. Please try again.`], 0])
  })

  test.each([
    ['sandollarcards', 'Your Sand Dollar accounts'],
    ['/walletBalance/', 'Your balance'],
  ])('without an answer to %s nothing is sent, and the next tap asks once more', async (match, what) => {
    link(60)
    // Without a number of times this fault stays until the list of faults is emptied below. The
    // second tap must then load the data itself, as nothing else on the screen asks for it again.
    town.faults.push({ match, fail: 500 })
    await go('kvtosdconv', { type: 'sdtokv' })
    const { form } = openScreen(convert).screen
    form.amount = '40'
    await form.submit()
    expect(told).toEqual([`${what} could not be loaded. Please try again.`])
    town.faults.length = 0
    void form.submit()
    expect(await dialog()).toBeTruthy()
  })

  // Null for the whole reply on what was moved counts as nothing moved, unlike a null inside it.
  // With no fee the account can be emptied: 40 - 40 = 0, and the credits rise from 250 to 290.
  test.each([null, ''])('a fee of %o is none, as is what was moved so far where the server says null', async (none) => {
    person().user.kycStatus = 'pending'
    answerWith('kycLimitCount/u1', null)
    charge({ convCommision: none, convFixedFee: none })
    const [only] = link(40)
    void (await form('sdtokv', '40')).submit()
    await (await paymentQuestion()).pay()
    expect([only!.balance, person().balance]).toEqual([0, 290])
  })

  test('credits go to an account for which the server names no balance yet', async () => {
    // The cast gets null past the number type. A missing balance matters only for the account that
    // pays, so one that receives must stay on offer.
    const [, fresh] = link(5, null as never)
    const screen = await form('kvtosd', '40')
    expect(screen.balances.map(({ id }) => id)).toContain('a2')
    screen.choose('a2')
    void screen.submit()
    await (await paymentQuestion()).pay()
    expect(fresh!.balance).toBe(40)
  })

  test('a fee that has changed is on show before anything can be converted again', async () => {
    link(0)
    const screen = await form('kvtosd', '40')
    void screen.submit()
    const { pay } = await paymentQuestion()
    // The fee changes after the question has been shown, so the amount that was confirmed no
    // longer holds. The delay on the next fee reply makes the moment visible in which no total is
    // known.
    charge({ convFixedFee: 1 })
    town.faults.push({ match: 'commCustId/global', delay: 50 })
    void pay()
    const { html, press } = await paymentResult()
    expect([html, screen.total]).toEqual(['The fee has changed. Please start again.', undefined])
    press('Ok')
    // The first submit runs until its result has been dismissed. The next tap is made only after
    // that, so that it counts as a tap of its own.
    await expect.poll(() => screen.submit.busy).toBe(false)
    await screen.submit()
    expect(openDialogs).toEqual([])
    // The fixed part rises from 0.20 to 1, so 40 + 0.50 + 1 = 41.50. Only a tap made after this
    // figure is on show leads to a question, and 250 - 41.50 leaves 208.50.
    await expect.poll(() => screen.total).toBe(41.5)
    void screen.submit()
    await (await paymentQuestion()).pay()
    expect(person().balance).toBe(208.5)
  })

  test.each([
    ['commCustId/global', { message: 'not now' }],
    ['currency/KVTOSAND', { kvTokenVal: null, sandDollorTokenVal: 1 }],
  ])('nothing is converted while the reply to %s leaves open what it costs', async (call, reply) => {
    link(60)
    answerWith(call, reply)
    const screen = await form('sdtokv', '40')
    await screen.submit()
    // NaN marks a total that cannot be worked out, as opposed to undefined while the fee is still
    // loading. Either must keep the payment question from opening.
    expect([screen.total, openDialogs.length]).toEqual([NaN, 0])
  })
})

describe('sending Sand Dollar', () => {
  async function form() {
    await go('sdtosd')
    const { screen } = openScreen(sendsanddollar)
    await expect.poll(() => times('/walletBalance/')).toBe(town.town.accounts.filter((one) => one.endUserId).length)
    await new Promise((resolve) => setTimeout(resolve, 5))
    return screen
  }

  test('to a merchant, whose account number was given last', async () => {
    const [only] = link(40)
    const screen = await form()
    // The first number is answered after the second. The wait of 50 ms further down outlasts this
    // delay of 30 ms, so the late reply has arrived and would have replaced the receiver if it
    // were not ignored.
    town.faults.push({ match: 'SDM100002', delay: 30 })
    screen.accountNumber = 'SDM100002'
    void screen.validateacnno()
    screen.accountNumber = 'SDM100001 '
    await screen.validateacnno()
    await new Promise((resolve) => setTimeout(resolve, 50))
    screen.form.amount = '14'
    expect([screen.form.fee, screen.form.total]).toEqual([0.16, 14.16])
    void screen.form.submit()
    const { press, html } = await paymentResult()
    expect(sent.at(-1)).toMatchObject({
      url: expect.stringContaining('userToMerchantSandDollarPayment') as string,
      body: { receiverId: 'k1', amt: 14 },
    })
    // The sender pays 14 + 0.16 = 14.16 and keeps 40 - 14.16 = 25.84, while the merchant is
    // credited with 14.
    expect([only!.balance, html]).toEqual([25.84, 'Transferred Successfully'])
    expect(town.town.accounts.find(({ commCustId }) => commCustId === 'k1')!.balance).toBe(14)
    press('Sand Dollar Accounts')
    await expect.poll(() => current.name).toBe('sanddollaraccount')
  })

  test('a fee that has changed is on show before anything is sent, since the server is not told what was shown', async () => {
    const [only] = link(40)
    const screen = await form()
    screen.accountNumber = 'SDM100001'
    await screen.validateacnno()
    screen.form.amount = '14'
    charge({ convFixedFee: 1 })
    await screen.form.submit()
    // The first tap only brings the new fee. Nothing may have been booked, hence the check that
    // the balance is still 40.
    expect([told, only!.balance]).toEqual([['What this costs may have changed. Please look at it, then go on.'], 40])
    // Here the fixed part goes from 0.05 to 1, so 14 + 0.11 + 1 = 15.11, and 40 - 15.11 leaves
    // 24.89.
    await expect.poll(() => screen.form.total).toBe(15.11)
    void screen.form.submit()
    expect([(await paymentResult()).amount, only!.balance]).toEqual([15.11, 24.89])
  })

  test('a typed name and a scanned code are held to the same tests as an account', async () => {
    link(10)
    person().user.kycStatus = 'pending'
    // What came in counts towards the limit as well: with 500 as credit and nothing as debit,
    // sending 1 is already too much.
    person().sandDollarMoved = { credit: 500, debit: 0 }
    const screen = await form()
    scanner.scan = async () => 'https://nzia:qr/REEF KEEPERS@elsewhere.example'
    await screen.SDQRScan()
    // The marker is taken out even though it stands in the middle of the scanned text, and the
    // blank in the name goes too. The rest, including the foreign domain, is kept.
    expect(screen.receiver!.shown).toBe('https://REEFKEEPERS@elsewhere.example')
    screen.form.amount = '9'
    screen.customName = 'CONCHCORNER '
    await screen.takeCustomName()
    // Choosing another receiver empties the amount, so that a sum meant for one cannot go to the
    // next.
    expect(screen.form.amount).toBe('')
    for (const amount of ['0', '11']) {
      screen.form.amount = amount
      await screen.form.submit()
    }
    expect(told).toEqual([
      'Please enter proper amount and select atleast one SD Account',
      'The amount is larger than your balance allows.',
    ])
    screen.form.amount = '1'
    void screen.form.submit()
    const { message, close } = await dialog()
    expect(message!.html).toBe(town.town.texts.sanddollarkycstatus)
    close('CANCEL')
    person().sandDollarMoved = undefined
    person().user.kycStatus = 'approved'
    const free = await form()
    // A bare name is put in capitals and gets the usual domain. A name that brings its own domain
    // is sent as it was typed.
    for (const [typed, receiverIdentifier] of [
      ['conchcorner', 'CONCHCORNER@sanddollar.example'],
      ['basil@names.sanddollar.example', 'basil@names.sanddollar.example'],
    ]) {
      free.customName = typed!
      await free.takeCustomName()
      free.form.amount = '1'
      void free.form.submit()
      const { press } = await paymentResult()
      expect(sent.at(-1)!.body).toMatchObject({ receiverIdentifier, amt: 1 })
      press('Ok')
      await expect.poll(() => free.form.submit.busy).toBe(false)
    }
  })

  test('an unknown number, one’s own account and a code of something else are refused', async () => {
    link(10)
    const screen = await form()
    screen.accountNumber = 'X'
    await screen.validateacnno()
    // A number that is not found opens the way to enter a name instead.
    expect(screen.naming).toBe(true)
    scanner.scan = async () => ''
    await screen.SDQRScan()
    screen.accountNumber = 'KVZ100001'
    await screen.validateacnno()
    await screen.form.submit()
    expect(told).toEqual([
      'No records found for this Account Number',
      town.town.texts.Invalidsdqrscan,
      'You are transferring to your selected account only please check your Account Number',
    ])
  })
})

describe('accounts', () => {
  async function open() {
    await go('sanddollaraccount')
    const { screen } = openScreen(sanddollaraccount)
    await expect.poll(() => !!screen.accounts.data).toBe(true)
    return screen
  }

  test('a new one gets its number as its name, then one of its own, and leads on to its first credits', async () => {
    const screen = await open()
    expect(screen.panel).toBe('link')
    await screen.addNewCard()
    expect(screen.panel).toBe('create')
    const { fresh } = screen
    Object.assign(fresh.choice, { metadata: 'Abaco', walletlimitid: 'tier1' })
    await fresh.openNew()
    const { label } = fresh.opened!
    // The number is the prefix and six digits, the first of them not zero. It serves as the label
    // until a name is chosen.
    expect(label).toMatch(/^KVZ[1-9]\d{5}$/)
    void fresh.linkOpened()
    ;(await dialog()).close('Give it a name')
    const opened = town.town.accounts.at(-1)!
    await expect.poll(() => [screen.panel, screen.added?.id]).toEqual(['name', opened.id])
    // The number is registered as the name without the user doing anything, so the account can be
    // reached even if the naming step is left out.
    await expect.poll(() => opened.identifier).toBe(`${label}@sanddollar.example`)

    const named = vi.fn()
    const name = openScreen(() => naming(opened.id, named)).screen
    name.name = 'alma'
    await name.createIdentifier()
    expect([opened.identifier, named.mock.calls.length]).toEqual(['alma@names.sanddollar.example', 1])
    // the next visit leaves the name alone
    await open()
    // One call registered the number, the other the chosen name. A third would mean that opening
    // the screen again had put the number back over the name.
    expect(times('createIdentifier')).toBe(2)

    void screen.named()
    ;(await dialog()).close('Add credits')
    await expect.poll(() => current).toMatchObject({ name: 'kvtosdconv', params: { type: 'kvtosd', id: opened.id } })
  })

  // Leaves an account that was opened but not linked: its label and code are held by the screen,
  // and the code has still to be used.
  async function opened() {
    const screen = await open()
    await screen.addNewCard()
    Object.assign(screen.fresh.choice, { metadata: 'Abaco', walletlimitid: 'tier1' })
    await screen.fresh.openNew()
    return screen
  }

  test('one that was just opened waits for its code to be used, whatever is opened meanwhile', async () => {
    const screen = await open()
    await screen.addNewCard()
    Object.assign(screen.fresh.choice, { metadata: 'Abaco', walletlimitid: 'tier1' })
    town.faults.push({ match: 'onBoardSandDollarAccount', delay: 300 })
    void screen.fresh.openNew()
    await go('mainwallet')
    // The opening under way outlives the screen that began it. Asking again from the new visit has
    // to join it, as a second request would create a second account.
    const again = await open()
    // the first one is still under way
    await again.fresh.openNew()
    await expect.poll(() => again.fresh.opened?.code).toBeTruthy()
    expect(times('onBoardSandDollarAccount')).toBe(1)
    // Two linked accounts reach the limit, yet the creation panel still opens, because the account
    // that waits for its code comes first.
    link(0, 0)
    await again.addNewCard()
    expect(again.panel).toBe('create')

    // the code is used, but nobody hears of it
    town.faults.push({ match: 'pairWithAuthCode', fail: 'offline' })
    const { label } = again.fresh.opened!
    await again.fresh.linkOpened()
    expect(again.fresh.opened).toBeTruthy()
    // Sets by hand what the server would have done with the code. Once the reloaded list contains
    // the account with that number, the waiting one is dropped.
    town.town.accounts.find(({ actNum }) => actNum === label)!.endUserId = 'u1'
    await again.showList()
    expect(again.fresh.opened).toBeUndefined()
  })

  test('one that was just opened is there after another start of the app, for whoever opened it', async () => {
    onTestFinished(() => void vi.restoreAllMocks())
    const store: Record<string, string> = {}
    vi.spyOn(protectedStorage, 'set').mockImplementation(async (key, value) => void (store[key] = value))
    vi.spyOn(protectedStorage, 'load').mockImplementation(async () => store)
    const { code } = (await opened()).fresh.opened!
    // Imitates a new start: preferences are read back from the store, then somebody signs in. The
    // other person comes first, to show that their visit neither reveals the code nor deletes it
    // for its owner.
    const startAs = async (id: string) => {
      await loadPreferences()
      replaceUser(person(id).user)
      setToken(tokenFor(town.town, id))
      preferences.STATUS = '1'
      return (await open()).fresh.opened?.code
    }
    expect([await startAs('u2'), await startAs('u1')]).toEqual([undefined, code])
  })

  test.each(['offline', 500] as const)(
    'one that was activated while the answer was lost (%s) is there',
    async (fail) => {
      const { fresh } = await opened()
      // With done the server carries out the call although its answer is lost. The list of
      // accounts fails as well, so the app cannot find out yet and has to keep the code.
      town.faults.push({ match: 'pairWithAuthCode', fail, done: true, times: 1 })
      town.faults.push({ match: 'sandollarcards', fail: 'offline', times: 1 })
      await fresh.linkOpened()
      expect([told.length, openDialogs.length, !!fresh.opened]).toEqual([1, 0, true])
      // the code is refused now, since it was used
      void fresh.linkOpened()
      // The refusal alone would look like a failure. The account is found in the list this time,
      // so it is reported as a success.
      expect((await dialog()).message!.html).toBe(town.town.texts.sanddollaractcreatesucc)
      expect(fresh.opened).toBeUndefined()
    },
  )

  test('one whose activation ends after the screen was left and opened again is on its list', async () => {
    const { fresh } = await opened()
    town.faults.push({ match: 'pairWithAuthCode', delay: 100 })
    void fresh.linkOpened()
    await go('mainwallet')
    const again = await open()
    await again.addNewCard()
    expect(again.panel).toBe('create')
    // The pairing was started by the earlier visit, but its end must move the screen that is open
    // now from the creation panel to the list.
    await expect.poll(() => [again.panel, again.accounts.data?.length]).toEqual(['list', 1])
  })

  test('one whose code is used after the sign-in has ended is linked, and a busy server refuses no code', async () => {
    const { fresh } = await opened()
    // Each fault is used up by one attempt. Neither says anything about the code itself, so the
    // user is told and the code is kept.
    for (const fail of [429, 503]) town.faults.push({ match: 'pairWithAuthCode', fail, times: 1 })
    await fresh.linkOpened()
    await fresh.linkOpened()
    endSignIns(town.town)
    // the new token fails to come until the accounts are asked for
    for (const match of ['checkTokenStatus', 'generateToken']) town.faults.push({ match, fail: 500, times: 1 })
    await fresh.linkOpened()
    // Three attempts, three messages: busy twice, then no new token. None of them is a refusal, so
    // no dialog offers to give the code up.
    expect([told.length, openDialogs.length, !!fresh.opened]).toEqual([3, 0, true])
    endSignIns(town.town)
    void fresh.linkOpened()
    expect((await dialog()).message!.html).toBe(town.town.texts.sanddollaractcreatesucc)
  })

  test('one whose code is refused can be given up for another', async () => {
    const screen = await opened()
    // Takes the account away from the server, so that its code is refused and no list can show it
    // as linked.
    town.town.accounts.pop()
    void screen.fresh.linkOpened()
    ;(await dialog()).close('Keep this one')
    await expect.poll(() => openDialogs.length).toBe(0)
    expect(screen.fresh.opened).toBeTruthy()
    void screen.fresh.linkOpened()
    ;(await dialog()).close('Open another account')
    // The limit is asked for a second time, since giving up the old account starts the creation
    // afresh.
    await expect
      .poll(() => [screen.fresh.opened, screen.panel, times('sandActCreationLimit')])
      .toEqual([undefined, 'create', 2])
  })

  test('a restricted wallet is not led into a conversion', async () => {
    await enter('u4')
    const screen = await open()
    void screen.tellLinked('a1', false)
    ;(await dialog()).close('Add credits')
    await expect.poll(() => told).toEqual([town.town.texts.kvttosdrestictedmessage])
    // The screen stays where it was: the restriction is told before any navigation, not on the
    // conversion form.
    expect([current.name, screen.panel]).toEqual(['sanddollaraccount', 'name'])
  })

  test('an existing one is linked by a scanned code, shows its balance when asked, and is removed', async () => {
    const screen = await open()
    scanner.scan = async () => 'nzia:activate/REEF 2580'
    void screen.qrcodescanner()
    ;(await dialog()).close('Give it a name')
    await expect.poll(() => screen.panel).toBe('name')
    await screen.named()
    const [linked] = screen.accounts.data!
    // No balance has been asked for so far; that happens only when the user wants to see it.
    expect([screen.panel, linked!.actNum, times('walletBalance')]).toEqual(['list', 'SDP200001', 0])
    await screen.getwalletbal(linked!)
    expect(screen.balances.get(linked!.id)).toBe(60)
    const asked = screen.getwalletbal(linked!)
    // the first reply is from before a payment
    void raise('settled')
    await asked
    expect([screen.balances.get(linked!.id), times('walletBalance')]).toEqual([60, 3])
    await screen.deletecard(linked!)
    expect(told).toEqual([expect.stringContaining('It holds $60.00.')])
    // Until here the confirmation was declined, so the account with its $60.00 stayed. From now on
    // questions are answered with yes.
    told = answerDialogs(true)
    await screen.deletecard(linked!)
    expect([screen.accounts.data, screen.panel]).toEqual([[], 'link'])
    scanner.scan = async () => 'wrong'
    await screen.qrcodescanner()
    expect(told.at(-1)).toBe('This code is not known, or was used already.')
  })

  test('the limit counts accounts with a wallet; where it cannot be had nobody is held up', async () => {
    link(0, 0)
    const screen = await open()
    void screen.addNewCard()
    const { message, close } = await dialog()
    expect(message!.html).toBe('You can link up to 2 Sand Dollar accounts.')
    close('CANCEL')
    await expect.poll(() => openDialogs.length).toBe(0)
    // Without an answer on the limit the creation goes ahead, although two accounts are linked,
    // which was refused a moment ago.
    town.faults.push({ match: 'sandActCreationLimit', fail: 500 })
    await screen.addNewCard()
    expect(screen.panel).toBe('create')
  })

  test('a phone is paired with the code that was scanned, or typed with blanks at its ends', async () => {
    await go('sanddollaraccount')
    // A code consisting of a blank counts as missing and gives an error on that field. Blanks
    // around a real code are cut off before it is used.
    await go('devicepair', {}, { context: { SQR: ' ' } })
    const { screen } = openScreen(devicepair)
    Object.assign(screen.form, { PIN: '1', Otp: '2' })
    await screen.pairdevice()
    expect(screen.errors?.Qrimage).toBe('Please scan or enter the code')
    screen.form.Qrimage = ' nzia:activate/PALM1379 '
    await screen.pairdevice()
    await expect.poll(() => current.name).toBe('sanddollaraccount')
    expect(town.town.accounts.find(({ actNum }) => actNum === 'SDP200002')!.endUserId).toBe('u1')
  })
})

describe('transactions of an account', () => {
  // Gives the account 130 movements of the same age, of which the first load fetches 100. A
  // negative age puts them ahead of the phone's clock, here by up to 20 minutes.
  async function open(secondsAgo = 60) {
    const [only] = link(40)
    only!.movements = Array.from({ length: 130 }, (_, place) => ({
      id: place,
      amt: 1,
      direction: 'out',
      party: 'Conch Corner',
      createdDtTime: Math.floor(Date.now() / 1000) - secondsAgo,
    }))
    await go('sandtransactions', { AccId: 'a1', AccNo: 'KVZ100001' })
    const { screen } = openScreen(accounttransactions)
    await expect.poll(() => screen.sdtransactions?.length).toBe(100)
    return screen
  }

  test('a phone whose clock is slow shows what moved just now; an end that was chosen counts as chosen', async () => {
    const screen = await open(-1200)
    screen.period.start = new Date(2020, 1, 1)
    await screen.submit()
    expect(screen.sdtransactions).toHaveLength(100)
    // The same moment as an end that the user chose is taken literally and shuts out the rows that
    // lie ahead of it. While the end was untouched, they were included.
    screen.period.end = new Date()
    await screen.submit()
    expect(screen.sdtransactions).toEqual([])
  })

  test('every touch loads more while there may be more, one further down twice as many', async () => {
    const screen = await open()
    // A touch at the top brings ten more, from 100 to 110. The one further down reaches all 130
    // rows.
    screen.touched(0, 500)
    await expect.poll(() => screen.sdtransactions?.length).toBe(110)
    screen.touched(50, 500)
    await expect.poll(() => screen.sdtransactions?.length).toBe(130)
    // another period begins with 100
    await screen.submit()
    expect(screen.sdtransactions).toHaveLength(100)
    screen.touched(50, 500)
    await expect.poll(() => screen.sdtransactions?.length).toBe(130)
    screen.touched(50, 500)
    // The second count covers the whole test, including the load in open() and the one that
    // submit() made for the new period.
    expect([times('/140/a1'), times('transactions/startDate')]).toEqual([1, 6])
  })

  test('once money has moved, the period on show is asked for again as far as it was loaded; old rows deny nothing', async () => {
    const screen = await open()
    screen.touched(0, 500)
    await expect.poll(() => screen.sdtransactions?.length).toBe(110)
    // Changed but not submitted. The reload must keep to the period on show; with this start the
    // rows from a minute ago would vanish and the length of 110 would not hold.
    screen.period.start = new Date()
    town.town.accounts
      .find(({ id }) => id === 'a1')!
      .movements.unshift({
        id: 'new',
        amt: 5,
        direction: 'out',
        party: 'Alma Rolle',
        createdDtTime: Math.floor(Date.now() / 1000),
      })
    void raise('settled')
    await expect.poll(() => screen.sdtransactions?.[0]!.id).toBe('new')
    expect(screen.sdtransactions).toHaveLength(110)
    town.faults.push({ match: 'transactions/startDate', fail: 500 })
    void raise('settled')
    // After a failed reload the old rows are taken away, since they no longer match what was
    // moved. No message appears, as the user did not ask for this load.
    await expect.poll(() => [screen.loading.on, screen.sdtransactions]).toEqual([false, undefined])
    expect(told).toEqual([])
  })

  test('rows never stand under another period, neither after a late reply nor after a failure', async () => {
    const screen = await open()
    town.faults.push({ match: '/110/a1', delay: 30 })
    screen.touched(0, 500)
    // The rows are 60 seconds old and this period begins one second ago, so it is empty. The
    // delayed reply with 110 rows belongs to the former period and must not fill it.
    screen.period.start = new Date(Date.now() - 1000)
    await screen.submit()
    await new Promise((resolve) => setTimeout(resolve, 50))
    expect(screen.sdtransactions).toEqual([])

    screen.period.start = new Date(2020, 1, 1)
    town.faults.push({ match: 'transactions/startDate', fail: 500, times: 1 })
    await screen.submit()
    // Undefined means not loaded, while an empty list means that nothing moved. A failure must not
    // be shown as the latter.
    expect([screen.sdtransactions, told]).toEqual([undefined, ['"The server has a problem. Please try again."']])
  })

  test('an emptied period asks for its ends one by one', async () => {
    const screen = await open()
    screen.cancelled()
    await screen.submit()
    expect(screen.period.missing).toBe('start')
    screen.period.start = new Date()
    await screen.submit()
    // The one request is from opening the screen. With either end missing, submit() names the
    // first gap and sends nothing.
    expect([screen.period.missing, times('/100/a1')]).toEqual(['end', 1])
  })
})
