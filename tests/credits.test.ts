/*
 * Exercises the screens that hold, buy, send and redeem credits against a sandbox server, and
 * checks both what the user reads and what the server booked. Before each test `enter` opens a
 * town, signs somebody in and walks to the wallet; a test that needs another user calls it again
 * before opening its screen. Delays and failures are pushed to `town.faults` ahead of the request
 * they are to hit. Outcomes are then read from `told`, `openDialogs`, `current`, the recorded
 * calls and the balances of the people. Many actions are started without awaiting them, because
 * they end only after a dialog has been answered.
 */
import { beforeEach, describe, expect, onTestFinished, test } from 'vitest'
import type { Sandbox } from '../sandbox/server'
import { cardLimits } from '../sandbox/town/cards'
import { account } from '../sandbox/town/sanddollar'
import { endSignIns } from '../sandbox/town/town'
import { pressBack } from '../src/shell/back'
import { askAgain } from '../src/shell/balance'
import { context } from '../src/shell/context'
import { openDialogs } from '../src/shell/dialogs'
import { current, go, goByName, stepBack } from '../src/shell/go'
import { preferences } from '../src/shell/preferences'
import { underWay } from '../src/shell/settle'
import { mainwallet } from '../src/areas/wallet/mainwallet'
import { buycredits } from '../src/areas/wallet/buycredits'
import { promotionalCode } from '../src/areas/wallet/promotionalcode'
import { redeemcredits } from '../src/areas/wallet/redeemcredits'
import { transfercredits } from '../src/areas/wallet/transfercredits'
import { answerDialogs, openScreen, openTown, paymentResult } from './town'

/**
 * Both are replaced by every `enter`, so helpers must read them at the moment of use; a copy taken
 * before a second `enter` would belong to the previous user's town.
 */
let town: Sandbox
let told: string[]
async function enter(as = 'u1') {
  town = await openTown({ as })
  told = answerDialogs()
  preferences.STATUS = '1'
  // The wallet is reached by way of `categories`, so that there is a screen beneath it.
  await go('categories')
  await go('mainwallet')
}
beforeEach(() => enter())

const person = (id = 'u1') => town.town.people.find(({ user }) => user.id === id)!
/**
 * Counts recorded calls that contain the fragment anywhere. Calls that were refused or got no
 * answer count too, so the number tells how often something was tried, not how often it succeeded.
 */
const times = (call: string) => town.calls.filter((made) => made.includes(call)).length
/**
 * Polls for exactly one open dialog, so a second one opened on top makes the test fail instead of
 * being overlooked.
 */
const dialog = async () => {
  await expect.poll(() => openDialogs.length).toBe(1)
  return openDialogs[0]!
}
const visa = { number: '4242 4242 4242 4242', expiry: '12/90', cvc: '123', name: 'Alma Rolle' }

describe('the wallet', () => {
  // Waits for the offers, the words and the restriction, but not for `Wallet`: one test lets the
  // request for the credits fail, and would never get past this point if the figure were required
  // here.
  const open = async () => {
    const { screen } = openScreen(mainwallet)
    await expect.poll(() => [screen.offers, screen.words.Userstatuss, screen.restricted].every(Boolean)).toBe(true)
    return screen
  }

  test('shows what it holds, and that again after something has moved', async () => {
    const screen = await open()
    await expect.poll(() => screen.Wallet).toBe(250)
    // The wallet screen stays open while the code is redeemed on another one, so 250 can become
    // 260 only if the redemption makes the open wallet load its figure again. The blanks and small
    // letters around and in the code must not matter.
    const code = openScreen(() => promotionalCode()).screen
    code.couponcode = ' welcome10 '
    await code.redeemcoupon()
    await expect.poll(() => screen.Wallet).toBe(260)
  })

  test('what it holds can be asked for again after a failure', async () => {
    town.faults.push({ match: 'endUserCredits', fail: 500, times: 1 })
    const screen = await open()
    await expect.poll(() => !!askAgain.value).toBe(true)
    // Not awaited on purpose: the next line looks at the state in between. The offer to ask again
    // is withdrawn at once, while the figure is still unknown, and 250 arrives later.
    void askAgain.value!()
    expect([screen.Wallet, askAgain.value]).toEqual([undefined, undefined])
    await expect.poll(() => screen.Wallet).toBe(250)
  })

  // The columns are the list of enabled users, the status of the second of two settings, and the
  // outcome. An empty first entry opens the offer to everybody, even if a later entry names `u2`.
  // Once the first entry names somebody, the user may stand in a later one. Ids are compared
  // whole, so `u11` does not let `u1` in. Of two settings the last decides.
  test.each<[string, object[], unknown, boolean]>([
    ['nobody is named', [], 'active', true],
    ['the first entry names nobody', [{ endUsers: [] }, { endUsers: [{ id: 'u2' }] }], 'active', true],
    ['others are named', [{ endUsers: [{ id: 'u11' }] }], 'active', false],
    ['the user is named', [{ endUsers: [{ id: 'u2' }] }, { endUsers: [{ id: 'u1' }] }], 'active', true],
    ['it is switched off last', [], 'inactive', false],
  ])('Sand Dollar is offered where %s: %#', async (_, enabled, status, offered) => {
    // The previous `fetch` still answers whatever is not replaced here, so the other requests of
    // the wallet reach the town. The swap has to come before `open`, which starts loading.
    const answer = globalThis.fetch
    const settings = ['active', status].map((entry) => ({ type: 'sandDollarAccount', status: entry }))
    globalThis.fetch = async (url, init) => {
      if (String(url).includes('sandDollarEnabledUsers')) return Response.json(enabled)
      return String(url).includes('TransactionsSettings') ? Response.json(settings) : answer(url, init)
    }
    expect((await open()).offers!.sandDollar).toBe(offered)
  })

  test.each([
    ['u1', undefined, 'kvtosdconv'],
    ['u4', 'Your wallet is restricted and cannot convert credits.', 'mainwallet'],
  ])('a tap of %s waits for late replies, and takes none that failed for a no', async (id, refusal, state) => {
    await enter(id)
    town.town.accounts.push(account('a1', 'KVZ100001', { endUserId: id }))
    // The failed restriction status must be read neither as "restricted" nor as "not restricted",
    // and the delayed cards not as "no account". So the first tap just reports that loading
    // failed. By the second tap the fault is used up and the real answers decide: `u1` goes on,
    // `u4` is refused.
    town.faults.push({ match: 'restrictedWalletStatus', fail: 500, times: 1 }, { match: 'sandollarcards', delay: 50 })
    const { screen } = openScreen(mainwallet)
    await screen.kvtosd()
    await screen.kvtosd()
    expect(told).toEqual(['Your wallet could not be loaded. Please try again.', ...(refusal ? [refusal] : [])])
    expect(current.name).toBe(state)
  })

  test('an account that was linked after the wallet had opened is found when it is needed', async () => {
    const { screen } = openScreen(mainwallet)
    await screen.kvtosd()
    expect(told).toEqual([town.town.texts.noSandDollarAccountKVTtoSD])
    // The first tap has already received the answer that there is no account. The second one gets
    // through only if that answer is not kept but asked for anew; `told` still holds the single
    // message of the first tap.
    town.town.accounts.push(account('a1', 'KVZ100001', { endUserId: 'u1' }))
    await screen.kvtosd()
    expect(current.name).toBe('kvtosdconv')
  })

  // Documents matter only while the review is pending: without them "pending" reads as not handed
  // in. An approved review stays approved even when no documents are listed.
  test.each([
    ['pending', 'there', 'Pending'],
    ['pending', 'missing', 'Not handed in'],
    ['approved', 'missing', 'Approved'],
  ])('with a review that is %s, documents that are %s read "%s"', async (kycStatus, documents, words) => {
    person().user.kycStatus = kycStatus
    if (documents === 'missing') town.town.documents = []
    const screen = await open()
    await expect.poll(() => screen.documents).toBe(words)
  })

  // What was moved in and out is added up: 400 + 100 = 500 still passes, 400 + 100.01 = 500.01
  // does not. An empty string must not be taken for 0, which would pass as well below the limit;
  // it holds the user back instead.
  test.each([
    [{ credit: 400, debit: 100 }, 'sanddollaraccount'],
    [{ credit: 400, debit: 100.01 }, 'mainwallet'],
    [{ credit: '', debit: 0 }, 'mainwallet'],
  ])('without approved documents %o leads to %s', async (moved, state) => {
    await enter('u6')
    Object.assign(person('u6'), { sandDollarMoved: moved })
    const screen = await open()
    await expect.poll(() => times('kycLimitCount')).toBe(1)
    // The call is recorded when it is made, so its answer still needs a moment to reach the screen
    // before the tap.
    await new Promise((resolve) => setTimeout(resolve, 5))
    // Not awaited, because in two of the cases a dialog is left open and the tap waits behind it.
    void screen.sanddollaraccount()
    await expect.poll(() => [current.name, openDialogs.length]).toEqual([state, state === 'mainwallet' ? 1 : 0])
  })

  test('closing it asks for the PIN, here and on every step back onto its screens', async () => {
    // Puts `paymentform` beneath the wallet, so that the step back at the end lands on a screen
    // that belongs to the wallet.
    await go('paymentform')
    await go('mainwallet')
    const screen = await open()
    await screen.closeWallet()
    await expect.poll(() => person().walletPinStatus).toBe(true)
    expect([screen.closed, preferences.STATUS]).toEqual([false, '1'])
    // Until here the question was answered without consent, which left the wallet open and
    // `STATUS` at '1'. From now on questions are confirmed.
    told = answerDialogs(true)
    await screen.closeWallet()
    await expect.poll(() => current.name).toBe('wallet')
    stepBack()
    // `current.asked` holds the screen that was wanted when another one is shown in its place. The
    // step back aims at `paymentform`, but the closed wallet puts the PIN in front of it.
    await expect.poll(() => current.asked?.name).toBe('paymentform')
  })

  test('a suspended user reads so and is led home', async () => {
    await enter('u30')
    await open()
    const { message, close } = await dialog()
    expect(message!.html).toBe(town.town.texts.endUserStatus)
    close('OK')
    await expect.poll(() => current.name).toBe('categories')
  })

  test('shows the message that opened it once', async () => {
    await go('wallet', {}, { context: { notificationMessage: 'You have won' } })
    await go('mainwallet', {}, { replace: true })
    const { screen, close } = openScreen(mainwallet)
    expect(screen.message).toBe('You have won')
    // A newer message arrives while the screen is still open. Closing may take away the message
    // the screen has shown, but clearing whatever is there at that moment would lose the newer
    // one.
    context.notificationMessage = 'Something newer'
    close()
    expect(context.notificationMessage).toBe('Something newer')
  })

  test('back from its screens is one step, whatever the shop has left', async () => {
    // A value left behind by the shop, which must not influence where back leads.
    preferences.EnteringfromSearch = 'entered'
    for (const state of ['paymentform', 'redemmprocess', 'sanddollaraccount', 'sandtransactions', 'transfercredits']) {
      await goByName(state)
      await pressBack()
      await expect.poll(() => current.name).toBe(state === 'sandtransactions' ? 'sanddollaraccount' : 'mainwallet')
      // Starts every round from the wallet, since `sandtransactions` goes back to
      // `sanddollaraccount` and not to it.
      await go('mainwallet')
    }
  })
})

describe('buying credits by card', () => {
  // Waits for the limits as well as the saved cards, because paying depends on both. Tests in
  // which one of them fails or is late open the screen themselves, as this poll would not end for
  // them.
  async function form(amount: string) {
    await go('paymentform')
    const { screen, close } = openScreen(buycredits)
    await expect.poll(() => !!screen.limits.data && !!screen.cards.data).toBe(true)
    screen.amount = amount
    return { screen, close }
  }
  async function withNewCard(amount: string) {
    const { screen } = await form(amount)
    screen.cards.withNew = true
    Object.assign(screen.cards.fresh.card, visa)
    return screen
  }

  test('a new card is saved once, charged, and offered the next time; the fee comes off the credits', async () => {
    const screen = await withNewCard('35')
    // The figures agree with a fee of 2.9 percent plus 0.30: 35 × 0.029 + 0.30 = 1.315, rounded to
    // 1.32, which leaves 33.68 credits.
    expect([screen.fee, screen.left]).toEqual([1.32, 33.68])
    // The card has been saved by the time the charge is refused. The second `pay` must go on with
    // that saved card, which is why `addStripeCard` is counted once although `pay` ran twice. The
    // balance becomes 250 + 33.68 = 283.68.
    town.faults.push({ match: 'stripePayment', fail: 402, times: 1 })
    const failed = screen.pay()
    const { is, press } = await paymentResult()
    press('Ok')
    await failed
    expect([is, current.name]).toEqual(['refused', 'paymentform'])
    await screen.pay()
    expect([times('addStripeCard'), person().balance, current]).toMatchObject([
      1,
      283.68,
      { name: 'thankyou', params: { bought: { credits: 33.68 } } },
    ])
    await pressBack()
    await expect.poll(() => current.name).toBe('mainwallet')

    const again = (await form('10')).screen
    expect(again.cards.isNew).toBe(false)
    await again.pay()
    // For 10 the fee is 0.29 + 0.30 = 0.59, so 9.41 credits are added to 283.68.
    expect(person().balance).toBe(293.09)

    told = answerDialogs(true)
    await (await form('')).screen.deletecard(again.cards.data![0]!)
    expect(told).toEqual(['Do you want to delete the card that ends in 4242?'])
    expect((await form('')).screen.cards.isNew).toBe(true)
  })

  test('a card that was deleted on another phone goes, and none takes its place unasked', async () => {
    const saved = { endUserId: person().user.id, cardHolderName: 'A', bought: 0 }
    town.town.cards.push({ ...saved, id: 'c1', last4: '1111' }, { ...saved, id: 'c2', last4: '2222' })
    const { screen } = await form('35')
    screen.cards.choose('c1')
    town.town.cards.find(({ id }) => id === 'c1')!.deleted = true
    // Both faults have no `times`, so they last for the whole test. The list of cards, after 50
    // ms, arrives before the limits, after 100 ms, and thus falls into the preparation of the
    // second payment. That payment must still go out for `c1` and be refused, not switch to `c2`
    // on the way.
    town.faults.push({ match: 'userStripeCard', delay: 50 }, { match: 'stripeLimit', delay: 100 })
    // the second time the list of those that are left comes while the payment is prepared
    for (let time = 0; time < 2; time++) {
      const refused = screen.pay()
      ;(await paymentResult()).press('Ok')
      await refused
    }
    await expect.poll(() => screen.cards.data?.map(({ id }) => id)).toEqual(['c2'])
    await screen.pay()
    // `c2` is now the only card left, yet it is not taken by itself: the third `pay` ends at the
    // marked field and the number of charges stays at two.
    expect([screen.cards.errors?.chosen, times('stripePayment')]).toEqual(['Please choose a card', 2])
  })

  test.each(['the saving of it has no answer', 'they are asked for again'])(
    'a new card is charged though the saved ones are listed only after that: %s',
    async (reason) => {
      town.town.cards.push({ id: 'c1', endUserId: 'u1', cardHolderName: 'A', last4: '1111', bought: 0 })
      town.faults.push({ match: 'userStripeCard', fail: 500, times: 1 })
      await go('paymentform')
      const { screen } = openScreen(buycredits)
      await expect.poll(() => screen.cards.failed).toBe(true)
      screen.amount = '35'
      Object.assign(screen.cards.fresh.card, visa)
      if (reason.startsWith('they')) void screen.cards.load()
      else {
        // The town answers nothing to the request to save the card, so the form cannot know
        // whether it was stored. `ready` waits for the list of saved cards before the next try.
        town.faults.push({ match: 'addStripeCard', fail: 'offline', times: 1 })
        await screen.pay()
        await screen.cards.ready()
      }
      await screen.pay()
      // Looks at the two cards added last. If the new card had been stored twice, both would end
      // in 4242 and `1111` would have dropped out of the pair.
      const bought = () => town.town.cards.slice(-2).map(({ last4, bought }) => [last4, bought])
      expect(bought()).toEqual([
        ['1111', 0],
        ['4242', 35],
      ])
      // "Use a saved card" takes the only one
      screen.cards.withNew = false
      await screen.pay()
      expect(bought()[0]).toEqual(['1111', 35])
    },
  )

  test('each field that lacks something is marked, and so are several cards of which none was chosen', async () => {
    const saved = { endUserId: person().user.id, cardHolderName: 'A', bought: 0 }
    town.town.cards.push({ ...saved, id: 'c1', last4: '1111' }, { ...saved, id: 'c2', last4: '2222' })
    const { screen } = await form('')
    // The amount and the card are checked together, so one missing field does not hide the other,
    // and a single message covers both.
    await screen.pay()
    expect([screen.errors?.amount, screen.cards.errors?.chosen]).toEqual([
      'Please enter an amount',
      'Please choose a card',
    ])
    expect(told).toEqual([town.town.texts.formfiledsinvalidalert])
  })

  // Waiting is advised only if nothing else is wrong: an empty amount is told first. A list that
  // failed is not waited for either; the empty fields of a new card are marked instead.
  test.each([
    ['35', 'load', 'Your saved cards are still loading. Please try again.'],
    ['', 'load', 'Please complete the marked fields.'],
    ['35', 'have failed', 'Please complete the marked fields.'],
  ])('of "%s" while the saved cards %s tells what is missing', async (amount, state, words) => {
    const loads = state === 'load'
    town.faults.push({ match: 'userStripeCard', ...(loads ? { delay: 500 } : { fail: 500 }) })
    await go('paymentform')
    const { screen } = openScreen(buycredits)
    await expect.poll(() => screen.cards.loading.on).toBe(loads)
    screen.amount = amount
    await screen.pay()
    expect(told).toEqual([words])
  })

  // One cent outside the range on either side is refused with the limit in the message, while an
  // empty amount or a third decimal counts as a field that is not filled in. All of this is
  // decided before a card is saved.
  test.each([
    ['1000.01', 'You can buy credits for up to 1000.00.'],
    ['4.99', 'Please buy credits for at least 5.00.'],
    ['', 'Please complete the marked fields.'],
    ['5.001', 'Please complete the marked fields.'],
  ])('"%s" is not bought', async (amount, words) => {
    await (await withNewCard(amount)).pay()
    expect([told, times('addStripeCard')]).toEqual([[words], 0])
  })

  // What was bought by card before counts towards the limit for `u6`: 90 + 210 = 300 passes, 90 +
  // 210.01 = 300.01 brings up a dialog. The same sum is charged for `u1`.
  test.each([
    ['u6', '210', 1],
    ['u6', '210.01', 0],
    ['u1', '210.01', 1],
  ])('with 90 bought already, %s buys %s more: %i', async (as, amount, charged) => {
    await enter(as)
    town.town.cards.push({ id: 'c1', endUserId: as, cardHolderName: 'A', last4: '1111', bought: 90 })
    void (await withNewCard(amount)).pay()
    await expect.poll(() => (charged ? times('stripePayment') : openDialogs.length)).toBe(1)
    expect(times('stripePayment')).toBe(charged)
  })

  test.each(['stripeTransWRTRestriction', 'endUser/u6/mobile'])(
    'without an answer to %s nobody is asked for documents',
    async (match) => {
      await enter('u6')
      town.faults.push({ match, fail: 500 })
      // With 310 `u6` is above the 300 that pass without documents, so both answers matter. If
      // either is lacking, the failure is told; the user is neither asked for documents nor
      // allowed to go on.
      await (await withNewCard('310')).pay()
      expect([told, openDialogs.length]).toEqual([[expect.stringContaining('could not be loaded')], 0])
    },
  )

  /** Changes what may be bought by card, and what it costs, in the whole town. */
  function limit(figures: object) {
    // `cardLimits` is one object shared by the whole run, so it is changed in place and put back
    // even if the test fails. Two calls in one test are undone correctly, because vitest runs
    // these hooks last first and each copy was taken before its own change.
    const before = { ...cardLimits }
    onTestFinished(() => void Object.assign(cardLimits, before))
    Object.assign(cardLimits, figures)
  }
  const look = 'The card fee or the limits have changed. Please look at them, then buy.'

  test('nothing is charged before the fee and the limits of now were on show', async () => {
    const screen = await withNewCard('35')
    limit({ transactionCommission: 10 })
    // The form already shows the old fee. The first `pay` cannot load the present figures and
    // stops; the second loads them, finds them changed and shows them; the third charges. With 10
    // percent the fee is 3.50 + 0.30 = 3.80, which leaves 31.20.
    town.faults.push({ match: 'stripeLimit', fail: 500, times: 1 })
    await screen.pay()
    await screen.pay()
    expect(told).toEqual([expect.stringContaining('could not be loaded'), look])
    expect([screen.left, times('addStripeCard')]).toEqual([31.2, 0])
    await screen.pay()
    expect([person().balance, current.params]).toEqual([281.2, { bought: { credits: 31.2 } }])
  })

  test.each([null, ''])('a fee and a smallest amount of %o are none', async (none) => {
    limit({ transactionCommission: none, fixedCommissionAmount: none, stripeTransactionMinimumLimit: none })
    // An amount of 0.05 passes only if no smallest amount is in force, and adds exactly 0.05 only
    // if no part of the fee is left.
    const screen = await withNewCard('0.05')
    expect([screen.least, screen.fee]).toEqual(['', 0])
    await screen.pay()
    expect(person().balance).toBe(250.05)
  })

  test('without a largest amount, or where the fee takes all, nothing is charged', async () => {
    // Without a smallest amount 0.30 gets as far as the fee, whose fixed part of 0.30 alone uses
    // it up. A missing largest amount, in contrast, is not read as "no limit" but as figures that
    // could not be loaded.
    limit({ stripeTransactionMinimumLimit: null })
    await (await withNewCard('0.3')).pay()
    limit({ stripeTransactionLimit: null })
    const { screen } = openScreen(buycredits)
    Object.assign(screen, { amount: '35' })
    Object.assign(screen.cards.fresh.card, visa)
    await screen.pay()
    expect(told).toEqual([expect.stringContaining('take all'), expect.stringContaining('could not be loaded')])
    expect(times('addStripeCard')).toBe(0)
  })

  test('two taps, a cancel and a form that is opened anew pay once; whoever leaves reads the outcome', async () => {
    const screen = await withNewCard('35')
    // The charge stays unanswered for half a second and then breaks off, so nobody knows whether
    // it was booked. The outcome therefore has to say that it may have gone through, and must not
    // invite paying again.
    town.faults.push({ match: 'stripePayment', delay: 500, fail: 'offline' })
    void screen.pay()
    void screen.pay()
    await expect.poll(() => underWay.value).toBe(true)
    const waits = { html: expect.stringContaining('still waiting') as string }
    void screen.cancel()
    expect(openDialogs).toMatchObject([{ message: waits }])
    await go('categories')
    // `underWay` is shared between forms, so a form opened anew is held back by the payment of the
    // one before it.
    const other = await withNewCard('20')
    void other.pay()
    expect((await dialog()).message).toMatchObject(waits)
    await expect.poll(() => underWay.value).toBe(false)
    expect([times('stripePayment'), (await paymentResult()).html]).toEqual([
      1,
      expect.stringContaining('may have gone through'),
    ])
  })

  test('whoever has left reads that the credits were bought, and stays there', async () => {
    town.faults.push({ match: 'stripePayment', delay: 200 })
    void (await withNewCard('35')).pay()
    await expect.poll(() => underWay.value).toBe(true)
    await go('categories')
    const { press, ...result } = await paymentResult()
    // The result follows the user to another screen. It offers nothing but "Ok", which must not
    // lead away from there, and it names the 33.68 credits received, not the 35 paid.
    expect(result).toMatchObject({ is: 'done', amount: 33.68, buttons: ['Ok'] })
    press('Ok')
    expect([current.name, person().balance]).toEqual(['categories', 283.68])
  })

  test('who cancels or leaves before the charge pays nothing', async () => {
    // Stretches the time between saving the card and charging it, as this is the last moment at
    // which the payment can still be stopped.
    town.faults.push({ match: 'addStripeCard', delay: 150 })
    const screen = await withNewCard('35')
    const paying = screen.pay()
    await expect.poll(() => times('addStripeCard')).toBe(1)
    void screen.cancel()
    ;(await dialog()).close('OK')
    await paying
    const { screen: left, close } = await form('35')
    // The first round did save its card, so the form would offer that one. Choosing a new card
    // makes the second round pass through the slow saving again.
    left.cards.withNew = true
    Object.assign(left.cards.fresh.card, visa)
    void left.pay()
    await expect.poll(() => times('addStripeCard')).toBe(2)
    close()
    // Longer than the delay of 150 ms, so that a charge following the saved card would have been
    // counted by now.
    await new Promise((resolve) => setTimeout(resolve, 200))
    expect([times('addStripeCard'), times('stripePayment')]).toEqual([2, 0])
  })
})

describe('sending credits', () => {
  async function form() {
    await go('transfercredits')
    const { screen } = openScreen(transfercredits)
    await expect.poll(() => times('restrictedWalletStatus')).toBeGreaterThan(0)
    // The poll sees the request being made; this pause lets its answer arrive, so that the form
    // knows whether the wallet is restricted.
    await new Promise((resolve) => setTimeout(resolve, 5))
    return screen
  }

  test('they go to whom the server accepted last, whichever answer comes first', async () => {
    const screen = await form()
    // The look-up of the first number takes longer than that of the second. After the wait of 60
    // ms the late answer is in, and it must not replace the receiver found for the number now in
    // the field.
    town.faults.push({ match: 'validate/5550103', delay: 40 })
    screen.form.userMobileNumber = '5550103'
    void screen.validatinguser()
    screen.form.userMobileNumber = '5550102'
    await screen.validatinguser()
    await new Promise((resolve) => setTimeout(resolve, 60))
    expect(screen.receiver).toMatchObject({ mobileNum: '5550102', name: 'Basil Knowles' })
    screen.form.userAmount = '12,50'
    void screen.TransferCredits()
    const { press, ...result } = await paymentResult()
    expect(result).toMatchObject({ heading: 'Credits sent', amount: 12.5, whom: 'to Basil Knowles' })
    // A comma is accepted as the decimal sign: 250 − 12.50 = 237.50. The receiver is cleared after
    // the transfer, so another tap cannot send the same credits again.
    expect([person().balance, person('u2').balance, person('u3').balance]).toEqual([237.5, 25, 250])
    expect(screen.receiver).toBeUndefined()
    press('History')
    await expect.poll(() => current.name).toBe('alltypetransactions')
  })

  test('a changed number is looked up again; an unknown one and one’s own are refused', async () => {
    const screen = await form()
    screen.form.userMobileNumber = '5550102'
    await screen.validatinguser()
    screen.form.userAmount = '80'
    screen.form.userMobileNumber = '5559999'
    // Checked right after the number was changed and before any look-up: the old receiver and the
    // amount meant for them are already gone.
    expect([screen.receiver, screen.form.userAmount]).toEqual([undefined, ''])
    await screen.validatinguser()
    expect(screen.numberProblem).toBe('Nobody with this number uses Kelvora.')
    screen.form.userMobileNumber = '5550101'
    await screen.validatinguser()
    expect([told.length, current.name]).toEqual([1, 'transfercredits'])
  })

  test('are for everybody who is not suspended, whatever else the state of the account', async () => {
    person().user.endUserstatus = 'pending'
    const screen = await form()
    // Before the state of the account is known, `suspended` could be false merely for want of an
    // answer.
    await expect.poll(() => screen.words.known).toBe(true)
    expect([screen.suspended, screen.words.Userstatuss]).toEqual([false, ''])
  })

  test('a refusal of the server leaves the form as it is', async () => {
    const screen = await form()
    screen.form.userMobileNumber = '5550102'
    await screen.validatinguser()
    screen.form.userAmount = '251'
    void screen.TransferCredits()
    const { press, ...result } = await paymentResult()
    expect(result).toMatchObject({ heading: 'Credits not sent', html: 'Your wallet holds only KVT $250.00.' })
    press('Cancel')
    expect([screen.form.userAmount, screen.receiver?.name]).toEqual(['251', 'Basil Knowles'])
  })

  test('a restricted wallet leads to the merchants that take its credits', async () => {
    await enter('u4')
    const screen = await form()
    screen.form.userMobileNumber = '5550102'
    void screen.validatinguser()
    ;(await dialog()).close('Available Merchants')
    await expect.poll(() => current.name).toBe('restrictedompanieslist')
    // The restriction is told before the number is looked up, so no request for it goes out.
    expect(times('/validate/')).toBe(0)
  })
})

// A refusal that another amount could avoid leaves the form open: 100.01 is above the limit of
// 100, and `u2` holds fewer than the 20 credits asked for. Success, a restricted wallet and
// missing documents lock it.
test.each<[string, string, string, boolean]>([
  ['what is redeemed ends the form', 'u1', '100', true],
  ['above the limit another amount may do', 'u1', '100.01', false],
  ['for want of credits another amount may do', 'u2', '20', false],
  ['a restricted wallet ends the form', 'u4', '10', true],
  ['missing documents end the form', 'u6', '10', true],
])('redeeming: %s', async (_, as, amount, locked) => {
  await enter(as)
  const { screen } = openScreen(redeemcredits)
  await screen.redeemCredits()
  expect(screen.errors?.amount).toBe('Please enter an amount')
  screen.userAmount = amount
  const redeemed = screen.redeemCredits()
  const result = await paymentResult()
  expect(screen.locked).toBe(locked)
  // how much was redeemed is in the server's words
  expect([result.is, result.amount]).toEqual(_.startsWith('what') ? ['done', undefined] : ['refused', Number(amount)])
  if (locked) return
  result.press('Ok')
  await redeemed
  // The same amount would be refused again, so the form asks for another one without sending a
  // second request.
  await screen.redeemCredits()
  expect([screen.errors?.amount, times('endUserRedeemtion')]).toEqual(['Please enter another amount', 1])
})

test.each<[string, () => unknown]>([
  ['the sign-in had ended', () => endSignIns(town.town)],
  [
    'the server was closed for the night',
    () => {
      const { fetch } = globalThis
      globalThis.fetch = async () => {
        // Puts the old `fetch` back before answering, so that exactly one request meets the closed
        // server. The refusal stands in the body alone; the HTTP status of the response is 200.
        globalThis.fetch = fetch
        return Response.json({ status: 503, message: 'Please come back tomorrow.' })
      }
    },
  ],
])('the same amount is redeemed at the second try if only %s', async (_, fail) => {
  const { screen } = openScreen(redeemcredits)
  // Lets the screen make its own request first; otherwise that one could use up the single failure
  // meant for the redemption.
  await expect.poll(() => times('/mobile')).toBeGreaterThan(0)
  screen.userAmount = '20'
  fail()
  const refused = screen.redeemCredits()
  const { is, press } = await paymentResult()
  press('Ok')
  await refused
  expect(screen.locked).toBe(false)
  void screen.redeemCredits()
  expect([is, (await paymentResult()).is, person().balance]).toEqual(['refused', 'done', 230])
})

test('a promotional code counts once; its refusal is told in the words of the screen', async () => {
  await go('promotionalCouponCode')
  // The code is typed in small letters each time, so the capitals expected further down show that
  // the field itself converts it.
  const redeem = async (code: ReturnType<typeof promotionalCode>, button: string) => {
    code.couponcode = 'junkanoo'
    void code.redeemcoupon()
    const { press, html } = await paymentResult()
    press(button)
    return html
  }
  const { screen } = openScreen(() => promotionalCode())
  expect(await redeem(screen, 'My Wallet')).toBe('26.50 credits were added to your wallet.')
  await expect.poll(() => current.name).toBe('mainwallet')

  expect([await redeem(screen, 'Ok'), screen.couponcode]).toEqual(['You have used this code already.', ''])
  // The argument names the text to show for a refusal in place of the server's words. This variant
  // also keeps the code in the field, where the plain one empties it. Neither refusal changes the
  // balance: 250 + 26.50 = 276.50.
  const beside = openScreen(() => promotionalCode('endUserPromoCouponFailureMsg')).screen
  expect([await redeem(beside, 'Ok'), beside.couponcode]).toEqual([
    town.town.texts.endUserPromoCouponFailureMsg,
    'JUNKANOO',
  ])
  expect(person().balance).toBe(276.5)
})
