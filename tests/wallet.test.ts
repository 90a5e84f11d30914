/*
 * Plays a person at the wallet's PIN screen against a sandbox town that answers in place of the
 * server. Before each test `enter` opens a fresh town, signs `u1` in and goes to `categories`; a
 * test that needs someone else calls it again. A test then asks for a screen that the PIN guards,
 * opens the PIN screen through `pinScreen`, fills its `form` and calls its methods. What came of
 * it is read from `current`, `preferences.STATUS`, the messages in `told` and the requests in
 * `town.calls`. Entries in `town.faults` make a chosen request fail, lag or lose its answer.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import type { Sandbox } from '../sandbox/server'
import { http } from '../src/services/http'
import { pressBack } from '../src/shell/back'
import { context } from '../src/shell/context'
import { openDialogs } from '../src/shell/dialogs'
import { current, go, goByName, stepBack } from '../src/shell/go'
import { preferences } from '../src/shell/preferences'
import { user } from '../src/shell/session'
import { pin } from '../src/areas/wallet/pin'
import { answerDialogs, donation, openScreen, openTown } from './town'

/**
 * Replaced by every `enter`, so helpers read it when they are called and must not keep an older
 * town.
 */
let town: Sandbox
/**
 * The messages shown so far, in order. The dialog after a wrong answer is not settled this way: it
 * waits in `openDialogs` until the test closes it.
 */
let told: string[]
/** Signs a person in, on the home screen. */
async function enter(as?: string) {
  town = await openTown({ as })
  told = answerDialogs()
  await go('categories')
}
beforeEach(() => enter('u1'))

/** The PIN screen that is open, once it has decided what to show. */
async function pinScreen() {
  const { screen } = openScreen(pin)
  // The form may still change while the screen is busy, so nothing is read or typed before this
  // has settled.
  await expect.poll(() => screen.busy.on).toBe(false)
  return screen
}
type Screen = Awaited<ReturnType<typeof pinScreen>>

/**
 * Says nothing of the outcome, since some callers expect a refusal. The default is the PIN that
 * opens the wallet of `u1`.
 */
async function type(screen: Screen, pin = '1234') {
  screen.form.Checkpwd = pin
  await screen.login()
}
/**
 * With a wrong answer this stays pending until the dialog is closed. Such callers keep the
 * promise, close the dialog and only then await it; awaiting it first would hang the test.
 */
async function answer(screen: Screen, text: string) {
  screen.form.enteredanswer = text
  await screen.forgotsubmit()
}
async function renew(screen: Screen, pin = '99') {
  Object.assign(screen.form, { password: pin, passwordConfirmation: pin })
  await screen.resetpassword()
}
/**
 * The sandbox's own record, looked up afresh on each call. Writing to it changes what the server
 * will answer, and reading it shows what the server has stored.
 */
const alma = () => town.town.people.find(({ user }) => user.id === 'u1')!

describe('what the PIN screen leads on to', () => {
  // `Donate` is the name of a screen, and `toString` is a key that plain objects inherit, so a
  // careless lookup of the type would find something for either. Both must end at `mainwallet`, as
  // no type does.
  test.each([undefined, 'Donate', 'toString'])(
    'the wallet, where it was opened by itself with the type %s',
    async (payment) => {
      await goByName('wallet', { type: payment })
      await type(await pinScreen())
      expect(current.name).toBe('mainwallet')

      // The PIN was given a moment ago, so the second visit moves on by itself, with nothing
      // typed.
      await go('categories')
      await goByName('wallet', { type: payment })
      openScreen(pin)
      await expect.poll(() => current.name).toBe('mainwallet')
    },
  )

  test('whatever was asked for, with all its parameters; scan and pay loses the name of its channel', async () => {
    const merchant = { id: 'k1', name: 'Conch Corner' }
    // `Lunch` is there to be lost: it comes out as `Scan and Pay`, while `ID` and `merchant` must
    // arrive unchanged.
    await goByName('scanandpaypayment', { ID: 'k1', name: 'Lunch', merchant })
    await type(await pinScreen())
    expect(current).toMatchObject({ name: 'scanandpaypayment', params: { name: 'Scan and Pay', ID: 'k1', merchant } })
  })
})

describe('the PIN', () => {
  test('is created with three questions, then asked for, and only then opens the wallet', async () => {
    await enter('u3')
    await go('Donate', donation)
    const screen = await pinScreen()
    expect([current.title, screen.form.questions.length]).toEqual(['Create Wallet PIN', 3])

    // A single space is enough of an answer: the same entries are accepted further down, so the
    // refusals that follow are due to the PIN alone.
    for (const entry of screen.form.questions) Object.assign(entry, { question: entry.choices[0], answer: ' ' })
    // Nothing typed; dots alone, though both fields agree; and two PINs that differ by a trailing
    // space, which shows that the comparison does not trim.
    for (const [pin, repeated] of [
      ['', ''],
      ['..', '..'],
      ['1/2', '1/2 '],
    ]) {
      Object.assign(screen.form, { password: pin, passwordConfirmation: repeated })
      await screen.submit()
    }
    expect(town.calls.join()).not.toContain('/wallets')

    screen.form.passwordConfirmation = '1/2'
    // The fault is used up by one request, so the first submit fails and the second, with the same
    // form, goes through. In between the user must still count as having no PIN.
    town.faults.push({ match: '/wallets', fail: 500, times: 1 })
    await screen.submit()
    expect([current.title, user()?.walletPwdReq, screen.form.problem]).toEqual([
      'Create Wallet PIN',
      true,
      'The server has a problem. Please try again.',
    ])
    await screen.submit()
    expect(told).toEqual(['Your wallet PIN is created successfully'])
    expect([current.title, user()?.walletPwdReq]).toEqual(['Enter Wallet PIN', false])

    // An empty PIN is reported beside its field, not in a dialog, so the count of messages stays
    // at 1.
    await type(screen, '')
    expect([screen.errors?.Checkpwd, told.length]).toEqual(['Please enter your PIN', 1])
    await type(screen, '12')
    expect([told.at(-1), screen.form.Checkpwd, current.name, preferences.STATUS]).toEqual([
      'Please enter the correct PIN',
      '',
      'wallet',
      undefined,
    ])
    // The slash has to reach the server intact on creation and on login. Success opens `Donate`,
    // asked for before the PIN existed.
    await type(screen, '1/2')
    expect([current.name, preferences.STATUS]).toEqual(['Donate', '1'])
  })

  test.each([
    [500, 'The server has a problem. Please try again.'],
    [400, 'Please enter the correct PIN'],
  ])('is called wrong only by a server that has looked at it, not by status %i', async (fail, words) => {
    await go('wallet')
    const screen = await pinScreen()
    // The PIN typed is the right one, so the words depend on the status alone: 400 is a verdict on
    // the PIN, 500 is not.
    town.faults.push({ match: 'checkWalletPwd', fail, times: 1 })
    await type(screen)
    expect(told).toEqual([words])
  })

  // Each comes with status 200, and some are truthy once parsed, such as `1`, `{}` and the string
  // `"true"`. None is the JSON value `true`, so the wallet has to stay closed.
  test.each(['', 'null', '1', '"true"', '{}', '<p>true</p>'])('is not accepted by the reply %o', async (reply) => {
    await go('wallet')
    const screen = await pinScreen()
    // Replaced only after the screen has settled, because its opening requests need the town's
    // real answers.
    vi.stubGlobal('fetch', async () => new Response(reply))
    await type(screen)
    expect([told.length, current.name, preferences.STATUS]).toEqual([1, 'wallet', undefined])
  })
})

describe('a forgotten PIN', () => {
  test('is changed after the last stored question; the payment opens, the wallet stays closed', async () => {
    await go('Donate', donation)
    const screen = await pinScreen()
    await screen.reset()
    await answer(screen, '')
    expect(told).toEqual(['Please enter the answer'])
    await answer(screen, 'Sandilands')

    // A space passes the check for an empty answer and is judged as a wrong one, which opens a
    // dialog instead of a message.
    const wrong = answer(screen, ' ')
    await expect.poll(() => openDialogs.length).toBe(1)
    // Going back neither closes this dialog nor leaves the screen; it merely gets outlined.
    await pressBack()
    expect([openDialogs[0]?.outlined, current.name]).toEqual([true, 'wallet'])
    openDialogs[0]!.close('Cancel')
    await wrong
    expect([screen.question, screen.form.enteredanswer]).toEqual(['In which town were you born?', ' '])

    await answer(screen, 'Nassau')
    expect(current.title).toBe('Reset Wallet PIN')
    await renew(screen)
    expect([told.at(-1), alma().pin]).toEqual(['Your Wallet PIN has been changed', '99'])
    // Changing the PIN lets this one payment through without setting `STATUS`, which is why asking
    // for `Donate` again below ends at the PIN screen.
    expect([current.name, preferences.STATUS]).toEqual(['Donate', undefined])
    await go('categories')
    await go('Donate', donation)
    expect(current.name).toBe('wallet')
  })

  test.each(['mainwallet', 'transfercredits'])('is asked for at once before %s', async (state) => {
    await goByName(state)
    const screen = await pinScreen()
    await screen.reset()
    await answer(screen, 'Sandilands')
    await answer(screen, 'Nassau')
    await renew(screen)
    // Unlike a payment, these screens do not open on the strength of the answers; the new PIN has
    // to be typed first.
    expect(current.name).toBe('wallet')
    await type(await pinScreen(), '99')
    expect(current.name).toBe(state)
    // One step back reaches `categories`, so the PIN screen must not remain in the history behind
    // the screen it opened.
    await pressBack()
    await expect.poll(() => current.name).toBe('categories')
  })

  test('gives way to a new one with new questions', async () => {
    await go('wallet')
    const screen = await pinScreen()
    await screen.reset()
    await answer(screen, 'Sandilands')
    await answer(screen, 'Nassau')
    await screen.createnewpassword()
    expect([current.title, user()?.walletPwdReq]).toEqual(['Create Wallet PIN', true])
    // All three entries carry the same question, so the server ends up with one, holding the
    // answer given last.
    for (const entry of screen.form.questions)
      Object.assign(entry, { question: 'The same one?', answer: entry.choices[0] })
    Object.assign(screen.form, { password: '5', passwordConfirmation: '5' })
    await screen.submit()
    expect(alma()).toMatchObject({ pin: '5', questions: [{ answer: screen.form.questions[2]!.answer }] })

    await screen.reset()
    expect(screen.question).toBe('The same one?')
  })
})

describe('a new PIN whose answer was lost', () => {
  // Shown when the outcome of a request is unknown but the server's record says that there is a
  // PIN.
  const maybe = 'Your wallet has a PIN. If you have just chosen a new one, it may hold already.'
  function fillIn({ form }: Screen) {
    for (const entry of form.questions) Object.assign(entry, { question: entry.choices[0], answer: 'x' })
    Object.assign(form, { password: '77', passwordConfirmation: '77' })
  }

  test('is asked for where it was created', async () => {
    await enter('u3')
    await go('Donate', donation)
    const screen = await pinScreen()
    fillIn(screen)
    // With `done` the town carries the request out and only the answer is lost. The PIN `77`
    // therefore holds, as the login below proves.
    town.faults.push({ match: '/wallets', fail: 'offline', done: true, times: 1 })
    await screen.submit()
    await expect.poll(() => screen.form).toMatchObject({ PasswordDiv: 'loginpage', problem: maybe })
    await type(screen, '77')
    expect(current.name).toBe('Donate')
  })

  test('that never reached the server leaves the form as it was filled in', async () => {
    await enter('u3')
    await go('wallet')
    const screen = await pinScreen()
    fillIn(screen)
    town.faults.push({ match: '/wallets', fail: 'offline', times: 1 })
    // Emptied so that a later `u3/mobile` can only be the screen looking up the user's record
    // after the failed submit.
    town.calls.length = 0
    await screen.submit()
    await expect.poll(() => town.calls.join()).toContain('u3/mobile')
    // That nothing changes cannot be polled for: the form already looks as expected. The pause
    // gives the screen time to act on the record it has just asked for.
    await new Promise((resolve) => setTimeout(resolve, 10))
    expect(screen.form).toMatchObject({ PasswordDiv: 'createpassword', password: '77' })
  })

  // Takes `u1` through both stored questions, up to the panel where a new PIN is chosen.
  async function forgotten() {
    await go('wallet')
    const screen = await pinScreen()
    await screen.reset()
    await answer(screen, 'Sandilands')
    await answer(screen, 'Nassau')
    return screen
  }

  test.each([
    ['offline', maybe],
    [500, `The server has a problem. Please try again. ${maybe}`],
  ] as const)('is asked for where an old one was changed: %s', async (fail, problem) => {
    const screen = await forgotten()
    // Carried out although it fails, so `99` is stored. Without `times` the fault stays in force
    // for any repeat.
    town.faults.push({ match: 'resetWalletPwd', fail, done: true })
    await renew(screen)
    await expect.poll(() => screen.form).toMatchObject({ PasswordDiv: 'loginpage', problem })
    await type(screen, '99')
    expect(current.name).toBe('mainwallet')
  })

  test.each([true, undefined] as const)(
    'can be created after a broken answer, if the server knows of it: %s',
    async (done) => {
      const screen = await forgotten()
      // With `done` the server has noted the wish for a new PIN, and its record alone brings up
      // the panel. Otherwise the old panel stays, and a second tap works because the fault is
      // spent.
      town.faults.push({ match: 'walletOptFlag', fail: 500, done, times: 1 })
      town.calls.length = 0
      await screen.createnewpassword()
      await expect.poll(() => town.calls.join()).toContain('u1/mobile')
      const panel = done ? 'createpassword' : 'resetpassword'
      await expect.poll(() => screen.form.PasswordDiv).toBe(panel)
      if (!done) await screen.createnewpassword()
      expect(screen.form.PasswordDiv).toBe('createpassword')
    },
  )

  test('is asked for on a screen that was opened while it was still on its way', async () => {
    await enter('u3')
    await go('wallet')
    const first = openScreen(pin)
    await expect.poll(() => first.screen.busy.on).toBe(false)
    fillIn(first.screen)
    town.faults.push({ match: '/wallets', delay: 30 })
    // Not awaited: the second screen has to open within the 30 ms in which the server does not
    // know of the PIN yet. It begins with the form for creating one and must change by itself once
    // the request is through.
    void first.screen.submit()
    first.close()
    const { form } = openScreen(pin).screen
    expect(form.PasswordDiv).toBe('createpassword')
    await expect.poll(() => form).toMatchObject({ PasswordDiv: 'loginpage', problem: maybe })
  })
})

describe('before a campaign', () => {
  test('the record of the server decides', async () => {
    // The phone holds the wallet for open while the server wants a new PIN, and the server wins.
    // Once its record agrees, the same `STATUS` leads to `campaigns` with nothing typed.
    preferences.STATUS = '1'
    alma().user.walletPwdReq = true
    await go('passwordcampaigns')
    await pinScreen()
    expect(current.title).toBe('Create Wallet PIN')

    alma().user.walletPwdReq = false
    await go('passwordcampaigns')
    await pinScreen()
    await expect.poll(() => current.name).toBe('campaigns')
  })

  test('a check that failed opens no dialog, and a wrong answer starts over', async () => {
    await go('campaigns')
    const screen = await pinScreen()
    town.faults.push({ match: 'checkWalletPwd', fail: 500, times: 1 })
    await type(screen)
    expect([told, current.name]).toEqual([[], 'passwordcampaigns'])

    // Copied as a number, because `current` changes in place. A wrong answer opens the same screen
    // anew, so the count rises by one; at the plain wallet the question would stay.
    const { opened } = current
    await screen.reset()
    const wrong = answer(screen, 'x')
    await expect.poll(() => openDialogs.length).toBe(1)
    openDialogs[0]!.close('Cancel')
    await wrong
    expect(current).toMatchObject({ name: 'passwordcampaigns', opened: opened + 1 })
  })
})

describe('two companies in turn', () => {
  // The company goes into the name, the customer id and the category, so that a payment mixing
  // parts of two companies shows up in `paid`.
  const donate = (company: string) =>
    go('Donate', { ...donation, name: company, commcustid: company }, { context: { CategoryId: company } })
  const paid = () => [current.name, current.params.name, context.CategoryId]

  test.each(['open', 'closed'])('two steps back the first one is paid again; the wallet was %s', async (wallet) => {
    for (const company of ['k34', 'k35']) {
      // Set again for each company, since the PIN typed for `k34` opens the wallet and `k35` would
      // not ask for it.
      preferences.STATUS = wallet === 'open' ? '1' : '0'
      await donate(company)
      if (wallet === 'closed') await type(await pinScreen())
      expect(paid()).toEqual(['Donate', company, company])
      if (company === 'k34') await go('categories')
    }
    await pressBack()
    await expect.poll(() => current.name).toBe('categories')
    // The second step has to restore the category of `k34` along with its parameters, as `k35` has
    // overwritten it meanwhile.
    stepBack()
    await expect.poll(paid).toEqual(['Donate', 'k34', 'k34'])
  })

  test('a PIN that was not given for the first one leads there still', async () => {
    await donate('k34')
    await go('categories')
    await donate('k35')
    await type(await pinScreen())
    // Lands on the PIN screen left unanswered for `k34`. The PIN typed for `k35` has opened the
    // wallet since, so the screen leads on without asking.
    stepBack(2)
    await expect.poll(() => current.asked?.params.name).toBe('k34')
    openScreen(pin)
    await expect.poll(paid).toEqual(['Donate', 'k34', 'k34'])
  })
})

test('a payment that is stepped back to after the wallet was closed asks for the PIN', async () => {
  preferences.STATUS = '1'
  await go('Donate', donation)
  await go('mytickets')
  preferences.STATUS = '0'
  stepBack()
  // The payment was open when it was left; stepping back must check the wallet again and keep what
  // was asked for in `asked`.
  await expect.poll(() => current).toMatchObject({ asked: { name: 'Donate', params: { name: 'Relief' } } })
  await type(await pinScreen())
  await pressBack()
  await expect.poll(() => current.name).toBe('categories')
})

test('without a user the PIN screen opens and asks the server for nothing of a user', async () => {
  await enter()
  await go('wallet')
  const screen = await pinScreen()
  expect(screen.visitor).toBe(true)
  // A token shows that the visitor's requests are under way; checking the calls before that could
  // pass for want of any.
  await expect.poll(() => http.token).toBeTruthy()
  expect(town.calls.join()).not.toContain('endUser/undefined')
})
