/*
 * Plays campaigns and surveys against the sandbox server, mostly as the user u1: a test picks one
 * from its list, answers, and follows the credits, coupons, messages and places that result.
 * `sandbox.town` holds what the server has booked and `told` the texts that dialogs have shown, so
 * both sides of an answer can be compared. Faults make calls fail or arrive late. Progress
 * outlasts the screen that made it, which is why tests close and reopen screens to see where
 * somebody goes on, and why it is forgotten before each test.
 */
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import type { Sandbox } from '../sandbox/server'
import { couponsOf } from '../sandbox/town/coupons'
import { db_surveyfactory } from '../src/DB_factories/progress'
import { answering } from '../src/areas/campaigns/answering'
import { list } from '../src/areas/campaigns/list'
import { inAppBrowser } from '../src/platform/browser'
import { followLink } from '../src/links/followlink'
import { nativeDialogs } from '../src/platform/dialogs'
import { pressBack } from '../src/shell/back'
import { walletBalance } from '../src/shell/balance'
import { context } from '../src/shell/context'
import { openDialogs } from '../src/shell/dialogs'
import { listen } from '../src/shell/events'
import { current, go, stepBack } from '../src/shell/go'
import { preferences } from '../src/shell/preferences'
import { pause } from '../src/shell/screen'
import { refreshDeviceToken, registerDeviceRecord } from '../src/shell/session'
import { answerDialogs, openScreen, openTown } from './town'

let sandbox: Sandbox
/**
 * Filled by the dialogs as they appear. A test that needs other answers replaces the array, and
 * texts told before then are gone from it.
 */
let told: string[]
/**
 * Polls until the callback returns something truthy, and throws if that takes too long. It serves
 * for work that no promise of the test covers.
 */
const until = vi.waitUntil
/**
 * Makes the next call that matches fail once with status 500. `more` can turn that into a lost
 * connection with 'offline', delay it, or repeat it through `times`.
 */
const fail = (match: string, more = {}) => sandbox.faults.push({ match, fail: 500, times: 1, ...more })
/**
 * Counts since the sandbox was opened, so a test that cares about one step takes the count before
 * it and compares.
 */
const calls = (match: string) => sandbox.calls.filter((call) => call.includes(match)).length
/**
 * The server's own figure, which may be ahead of what a screen shows.
 */
const balance = () => sandbox.town.people[0]!.balance
/** The coupons that u1 has of a company. */
const won = (company: string) => couponsOf(sandbox.town, 'u1').filter(({ commCustId }) => commCustId === company).length

// Progress is stored outside the town, so a new sandbox alone would not clear it, and a test could
// start in the middle of a survey that an earlier one had answered.
beforeEach(async () => {
  await db_surveyfactory.ForgetAll()
  sandbox = await openTown({ as: 'u1' })
  preferences.STATUS = '1'
  told = answerDialogs()
})

async function openList() {
  const { screen } = openScreen(list)
  // An empty list is an array too and ends the wait, so lists with nothing in them don't time out.
  await until(() => screen.rows || screen.failed)
  return screen
}

/** The credits, as another screen shows them meanwhile. */
async function openBalance() {
  // Stays open until the test ends, so that it has to hear of changes made by other screens. The
  // wait needs credits above 0, since a value of 0 would not end it.
  const { screen, close } = openScreen(walletBalance)
  onTestFinished(close)
  await until(() => screen.value)
  return screen
}

/** The answering screen as it opens or is stepped back to. */
async function shown() {
  const opened = openScreen(answering)
  // Opening ends in one of three ways: with a status, with `again` as the offer to retry, or with
  // a dialog such as the one for suspended people. Waiting for the status alone would hang in the
  // other two.
  await until(() => opened.screen.state.CampaignStatus || opened.screen.state.again || openDialogs.length)
  return opened
}
type Screen = Awaited<ReturnType<typeof shown>>['screen']

/** Picks a campaign, or a survey of the platform or of a company. */
async function pick(name: string, [CommcustId, CommcustName] = ['Global', 'Platform'] as [id: string, name: string]) {
  // These two names are campaigns and stand in a list of their own. Any other name is looked for
  // among the surveys of the given company, or of the platform if none is given.
  if (name === 'Taste of the islands' || name === 'Harbour lights') await go('allcampaigns')
  else await go('IndividualAllsurvey', { CommcustId, CommcustName })
  const { rows, open } = await openList()
  // A name that the list doesn't offer fails here. Opening the row navigates, and only then is the
  // answering screen started for it.
  await open(rows!.find((row) => row.name === name)!)
  return shown()
}
const conch: [string, string] = ['k1', 'Conch Corner']

/**
 * Resolves when the check is through. Tests that want to leave while the answer is still on its
 * way call it without awaiting it.
 */
async function answer({ state, CheckAnswer }: Screen, text: string) {
  state.SelectedAnswer = text
  await CheckAnswer()
}

describe('the lists', () => {
  // The two rows for k1 differ in the name alone: 'Platform' brings the surveys of the platform,
  // and another name those of the company.
  test.each([
    ['allcampaigns', {}, ['Giving and sharing', 'Harbour lights', 'Summer quiz', 'Taste of the islands']],
    ['mysurveys', {}, ['Platform Polls/Surveys 2', 'Conch Corner 1', 'Island Light & Power 1']],
    ['IndividualAllsurvey', { CommcustId: 'k1', CommcustName: 'Platform' }, ['Getting around Nassau', 'How you pay']],
    ['IndividualAllsurvey', { CommcustId: 'k1', CommcustName: 'any' }, ['Your visit to Conch Corner']],
    ['IndividualAllsurvey', { CommcustId: 'k2', CommcustName: 'Goat Pepper Grill' }, []],
  ] as const)('%s %o has what can be answered', async (state, params, rows) => {
    await go(state as 'IndividualAllsurvey', params as never)
    const screen = await openList()
    // Joins name and count, as in 'Conch Corner 1'; rows without a count would keep a blank at the
    // end, which is trimmed.
    expect(screen.rows!.map(({ name, count }) => [name, count].join(' ').trim())).toEqual(rows)
    expect(screen.nothing).toBe(rows.length ? '' : 'There are no surveys for you right now.')
  })

  test.each([
    ['company', 'k1survey', [], ['Your visit to Conch Corner']],
    ['platform', '15', ['How you pay'], ['How you pay', 'Getting around Nassau']],
  ] as const)(
    'of a message of the %s, whatever its name, get the survey that the server opens a moment later',
    async (pushed, opening, first, then) => {
      const { surveys } = sandbox.town
      // Holds the pushed survey back on the server, while `surveys` keeps the full array to be
      // restored later.
      sandbox.town.surveys = surveys.filter(({ id }) => id !== opening)
      await go('IndividualAllsurvey', { CommcustId: 'k1', CommcustName: 'Platform', pushed })
      // The clock is replaced before the list opens, so that the timer for its next request runs
      // on the fake one.
      vi.useFakeTimers()
      const { screen } = openScreen(list)
      const names = () => screen.rows!.map(({ name }) => name)
      // The list asks again between 1900 and 2100 milliseconds after it was opened. Just before
      // that it shows what there is and `early` is true; the survey is put back, and 200
      // milliseconds later it has arrived and `early` is false.
      await vi.advanceTimersByTimeAsync(1900)
      expect([names(), screen.early]).toEqual([first, true])
      sandbox.town.surveys = surveys
      await vi.advanceTimersByTimeAsync(200)
      vi.useRealTimers()
      expect([names(), screen.early]).toEqual([then, false])
    },
  )
})

describe('a campaign', () => {
  test('pays for each answer once, tells right from wrong, and wins a card either way', async () => {
    const { screen } = await pick('Taste of the islands')
    expect(screen.state).toMatchObject({ CampaignStatus: 'WelcomNote', price: 4.25 })
    await screen.StartExam()
    // With no answer selected this tells the person to choose one and sends nothing, so it adds to
    // `told` but not to the calls.
    await screen.CheckAnswer()
    screen.state.SelectedAnswer = 'Its smell'
    // Two taps at once must be sent and paid for once. After this question and the next, the
    // server has had two calls, and 250 less twice 4.25 leaves 241.5.
    await Promise.all([screen.CheckAnswer(), screen.CheckAnswer()])
    expect(screen.picture).toMatchObject({ scratch: true, alt: 'Goat Pepper Grill', link: { type: 'internal' } })
    await screen.ShowNextQuestion()
    await answer(screen, 'Tamarind')
    expect([told, balance(), calls('validateAnswer')]).toEqual([
      ['Please choose an answer', expect.stringMatching(/is correct/), expect.stringMatching(/not correct/)],
      241.5,
      2,
    ])

    // without credits, the closing text is still shown
    fail('validateAnswer')
    await screen.ShowNextQuestion()
    // The credits run out while the last question is open, and its answer fails as well. The
    // campaign must still reach its closing text instead of asking for credits.
    sandbox.town.people[0]!.balance = 0
    await answer(screen, 'Johnnycake')
    expect(told.at(-1)).toMatch(/problem.*Your answer may have been counted and paid for all the same/)
    expect(screen.state.CampaignStatus).toBe('CampaignCompleted')
    expect(screen.state.message).toMatch(
      /<b>3<\/b> questions a day, 8 more days|<b>3<\/b> questions a day, 9 more days/,
    )
    // Coupons are recorded apart from the answers and may arrive later, so the count is waited
    // for.
    await until(() => won('k2') === 5)
  })

  test('goes on with the next question after an answer that may have been paid for, also for who came back too early', async () => {
    const { screen, close } = await pick('Taste of the islands')
    await screen.StartExam()
    // The connection is lost after 300 milliseconds, and the screen is closed before that. The
    // reopened one has to wait for this outcome, or it would show the first question again and
    // risk a second payment.
    fail('validateAnswer', { fail: 'offline', delay: 300 })
    void answer(screen, 'Its smell')
    close()
    const back = await shown()
    expect(told).toEqual([expect.stringContaining('counted and paid for all the same')])
    expect(back.screen.state.CurrentQuestion?.question).toBe('What is switcha made of?')
    back.close()
    // the server still has that question, and offers it when the campaign is picked again
    const { screen: anew } = await pick('Taste of the islands')
    expect(anew.state.questions).toHaveLength(3)
  })

  test.each([
    ['stays', () => {}],
    ['has left', (close: () => void) => close()],
  ])(
    'whose answer was lost and booked late is in the balance once its message has closed, for who %s',
    async (_, meanwhile) => {
      const { screen, close } = await pick('Taste of the islands')
      await screen.StartExam()
      const held = await openBalance()
      let read: (() => void) | undefined
      // Keeps the message open until the test calls `read`, so the moment before it is closed can
      // be examined.
      nativeDialogs.alert = () => new Promise<void>((resolve) => (read = resolve))
      fail('validateAnswer', { fail: 'offline', delay: 50 })
      void answer(screen, 'Its smell')
      meanwhile(close)
      // the other calls that a lost answer brings have their replies
      await until(() => read && calls('endUserCredits') > 2)
      // The server books the lost answer only now: 250 less 4.25 is 245.75.
      sandbox.town.people[0]!.balance = 245.75
      await pause(50)
      // The screen still has the old figure while the message is open. Closing the message is what
      // brings the new one, also when the answering screen is gone by then.
      expect(held.value).toBe(250)
      read!()
      await until(() => held.value === 245.75)
    },
  )

  test('goes on with the next question after a link, and a new pick begins with its own welcome', async () => {
    const { screen, close } = await pick('Taste of the islands')
    await screen.StartExam()
    // the coupon is recorded even if its link was followed at once
    fail('endUserCampaignCoupons')
    await answer(screen, 'Its smell')
    const { link } = screen.picture!
    await followLink(link!.type, link!.value)
    close()
    expect(current).toMatchObject({ name: 'customerdetails', params: { ID: 'k2' } })
    await until(() => won('k2') === 4)
    pressBack()
    await until(() => current.name === 'campaigns')
    const tokens = calls('checkTokenStatus')
    const back = await shown()
    expect(back.screen.state.CurrentQuestion?.question).toBe('What is switcha made of?')
    // Stepping back goes on from what the app has kept, without checking the token once more.
    expect(calls('checkTokenStatus')).toBe(tokens)
    back.close()
    const other = await pick('Harbour lights')
    expect(other.screen.state.CampaignStatus).toBe('WelcomNote')
  })

  test('asks for credits in a dialog that leads to the wallet and from there to the question, or to the campaigns', async () => {
    // One cent short of the 90.00 that the campaign asks for; further down exactly 90 is enough.
    sandbox.town.people[0]!.balance = 89.99
    const { screen, close } = await pick('Harbour lights')
    // Not awaited, because it waits for the dialog that the test has yet to answer.
    void screen.StartExam()
    await until(() => openDialogs.length)
    expect([preferences.Nocredits, openDialogs[0]!.message!.html]).toEqual(['Clicking', expect.stringMatching('90.00')])
    openDialogs[0]!.close('Go to Wallet')
    await until(() => current.name === 'mainwallet')
    close()
    sandbox.town.people[0]!.balance = 90
    pressBack()
    await until(() => current.name === 'campaigns')
    const again = await shown()
    // The start was asked for before the wallet was visited, so the way back leads to the question
    // and not to the welcome.
    expect(again.screen.state.CampaignStatus).toBe('ShowQuestion')

    sandbox.town.people[0]!.balance = 1
    void again.screen.StartExam()
    await until(() => openDialogs.length)
    openDialogs[0]!.close('Cancel')
    await until(() => current.name === 'allcampaigns')
    // Cancelling steps back to the list that was already there, and in the whole test no answer
    // was sent.
    expect([current.steps, calls('validateAnswer')]).toEqual([-1, 0])
  })

  test('is closed to suspended people', async () => {
    // Set before the pick, since the dialog has to come up as the campaign opens.
    context.Userstatus = 'inActive'
    await pick('Taste of the islands')
    openDialogs[0]!.close('OK')
    await expect.poll(() => [current.name, current.steps]).toEqual(['allcampaigns', -1])
  })
})

describe('a survey', () => {
  // Gives a text such as '2 of 6': `isAnswered` holds the position of the question here, and
  // `seqId` the number of questions.
  const question = ({ state }: Screen) => [state.CurrentQuestion?.isAnswered, state.CurrentQuestion?.seqId].join(' of ')

  test('jumps, reports what it skipped, and ends with its last question', async () => {
    const { screen } = await pick('Your visit to Conch Corner', conch)
    await screen.StartExam()
    await answer(screen, 'Now and then')
    await answer(screen, 'From friends')
    // This answer leads from the third question to the sixth and passes over two.
    await answer(screen, 'No, never')
    expect([screen.Buttontext, screen.picture]).toMatchObject(['Save & Show Next Question', { scratch: true }])
    await screen.ShowNextQuestion()
    expect(question(screen)).toBe('6 of 6')
    await answer(screen, 'No')
    expect(screen.state).toMatchObject({ CampaignStatus: 'CampaignCompleted', message: 'Thank you for your answers!' })
    // The end is reported after the closing text has appeared, so the server may know of it a
    // little later.
    await until(() => sandbox.town.surveys.find(({ id }) => id === 'k1survey')!.answeredBy.length)
    // Four questions were answered and two passed over, and all six are on record.
    expect([balance(), sandbox.town.answers.length, calls('surevyQuestionsSkimping'), calls('sureveyEnd')]).toEqual([
      247, 6, 4, 3,
    ])
  })

  test('that is left while an answer waits loses neither its place nor the coupon, nor do others', async () => {
    const first = await pick('Getting around Nassau')
    await first.screen.StartExam()
    // The answer succeeds but takes 300 milliseconds, long enough to close its screen and pick two
    // surveys meanwhile.
    sandbox.faults.push({ match: 'validateAnswer', delay: 300, times: 1 })
    void answer(first.screen, 'On foot')
    first.close()
    const held = await openBalance()
    const other = await pick('Your visit to Conch Corner', conch)
    // the list still offers what is being answered
    const again = pick('Getting around Nassau')
    await other.screen.StartExam()
    expect(question(other.screen)).toBe('1 of 6')
    const { screen } = await again
    await screen.StartExam()
    expect(screen.state.CurrentQuestion?.question).toBe('Where do you go most?')
    await until(() => won('k1') === 6)
    // One answer was booked for 0.50, so 249.5 is left. A question asked twice would show as a
    // second answer or a lower balance.
    expect([balance(), sandbox.town.answers.length]).toEqual([249.5, 1])
    // The screen that sent the answer is long closed, yet the open balance has to hear of it.
    await until(() => held.value === 249.5)
  })

  test.each([
    ['picked anew', () => pick('Getting around Nassau')],
    ['still on show', shown],
  ])('that is %s after a restart asks for no answer twice, and counts all questions', async (_, restart) => {
    const { screen, close } = await pick('Getting around Nassau')
    await screen.StartExam()
    await answer(screen, 'On foot')
    await screen.ShowNextQuestion()
    // the app ends when the answer is booked, before it has heard of that
    const reach = fetch
    // The request reaches the server and is booked there, but for an answer the reply is held back
    // for good, as if the app had ended in between.
    vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
      const reply = await reach(url, init)
      return url.includes('validateAnswer') ? new Promise(() => {}) : reply
    })
    void answer(screen, 'Downtown')
    await until(() => sandbox.town.answers.length === 2)
    close()
    // Drops what the app holds in memory, as a restart does, while the stored progress stays.
    delete context.SettledQuestions
    delete context.Allsurveydata

    const again = await restart()
    // Two of three questions are answered on the server. The last one must come as '3 of 3', not
    // as the first of one that remains, and the balance is 250 less twice 0.50.
    expect([again.screen.state.CampaignStatus, question(again.screen), balance()]).toEqual([
      'ShowQuestion',
      '3 of 3',
      249,
    ])
  })

  test('goes on from the same place once the server tells the balance', async () => {
    const { screen } = await pick('Your visit to Conch Corner', conch)
    await screen.StartExam()
    // The first failure comes with the answer and the second with the first retry, so `again` has
    // to be offered twice before it succeeds.
    fail('endUserCredits', { times: 2 })
    await answer(screen, 'Now and then')
    await screen.state.again!()
    expect(screen.state.again).toBeDefined()
    await screen.state.again!()
    // Trying again asks for the balance alone; the answer was sent once and is on record once.
    expect([question(screen), screen.state.again, sandbox.town.answers.length]).toEqual(['2 of 6', undefined, 1])
  })

  test('keeps a question whose answer failed; a coupon that was not recorded is sent once more', async () => {
    const { screen } = await pick('Getting around Nassau')
    await screen.StartExam()
    // A survey stays on a question whose answer failed, where a campaign moves on to the next one.
    fail('validateAnswer')
    await answer(screen, 'On foot')
    expect([told, question(screen)]).toEqual([[expect.stringContaining('counted and paid for all the same')], '1 of 3'])
    fail('validateAnswer', { fail: 'offline' })
    await answer(screen, 'On foot')
    expect([told.pop(), question(screen)]).toEqual([
      expect.stringContaining('counted and paid for all the same'),
      '1 of 3',
    ])
    const { fetch } = globalThis
    // A third kind of failure: the reply arrives but has nothing in it, and gets a message of its
    // own.
    vi.stubGlobal('fetch', async () => Response.json(null))
    await answer(screen, 'On foot')
    vi.stubGlobal('fetch', fetch)
    expect([told.pop(), question(screen)]).toEqual([expect.stringContaining('No answer arrived.'), '1 of 3'])
    fail('endUserSurveyCoupons')
    await answer(screen, 'On foot')
    // The coupon isn't recorded yet; moving on to the next question sends it again and makes it
    // six.
    expect(won('k1')).toBe(5)
    await screen.ShowNextQuestion()
    await until(() => won('k1') === 6)

    // Now the second attempt fails too, and the person is told.
    fail('endUserSurveyCoupons', { times: 2 })
    await answer(screen, 'Downtown')
    await screen.ShowNextQuestion()
    await until(() => told.length > 1)
    // The message of the first failed answer was never taken out of `told`, so the one about the
    // coupon comes second.
    expect([told[1], question(screen)]).toEqual(['Your coupon may not have been saved.', '3 of 3'])
  })

  test('in a channel goes on by its branch after a failure, and is left for the page it was opened from', async () => {
    await go('aroundnewcommcustdetails', { ID: 'k1' }, { preferences: { IndivudualAllCoupon: 'aroundcommcust' } })
    await go('serveychannel', { ID: 'k1', channelid: 'k1surveys', surveyId: 'k1survey' })
    const { screen } = await shown()
    await screen.StartExam()
    await answer(screen, 'Now and then')
    await answer(screen, 'From friends')
    fail('validateAnswer')
    const reports = calls('surevyQuestionsSkimping')
    await answer(screen, 'No, never')
    // The branch is taken although the answer failed: the person lands on the sixth question, and
    // the passed questions are reported once.
    expect([question(screen), calls('surevyQuestionsSkimping') - reports]).toEqual(['6 of 6', 1])
    // Two answers and two skipped questions make four; the failed answer is not among them.
    await until(() => sandbox.town.answers.length === 4)
    // a coupon's link has led elsewhere since
    preferences.IndivudualCommcustId = 'k24'
    told = answerDialogs(true)
    // the question is there at once, and once, however slow the network is
    sandbox.faults.push({ match: '/', delay: 5000 })
    pressBack()
    pressBack()
    // Checked right after the two presses without waiting, so the question can't depend on a
    // reply, and the second press must not ask again.
    expect(told).toEqual(['Do you want to leave this survey?'])
    await until(() => current.name === 'aroundnewcommcustdetails')
    expect(current.params.ID).toBe('k1')
  })

  test('that is linked from another one begins with its own welcome; the other goes on where it was left', async () => {
    const { screen, close } = await pick('How you pay')
    await screen.StartExam()
    await answer(screen, 'On foot')
    await followLink('internal', "IndividualAllsurvey-({'c':'Global','s':'15'})")
    close()
    // The linked survey must not take over the progress of the one it was opened from, hence its
    // welcome.
    const linked = await shown()
    expect([current.title, linked.screen.state.CampaignStatus]).toEqual(['Getting around Nassau', 'WelcomNote'])
    linked.close()
    pressBack()
    // Waits for the ID of the survey, which tells the one left from the one linked.
    await until(() => current.params.surveyId === '5')
    expect(question((await shown()).screen)).toBe('2 of 2')
  })

  test('that was left with the coupon of its last question ends when it is picked again, with no credits too', async () => {
    const { screen, close } = await pick('Getting around Nassau')
    await screen.StartExam()
    for (const text of ['On foot', 'Downtown', 'Yes']) {
      // In the first round nothing has been answered yet, and the call has to leave the first
      // question in place.
      await screen.ShowNextQuestion()
      await answer(screen, text)
    }
    expect(screen.state.CampaignStatus).toBe('ShowCoupon')
    close()
    // Ending costs nothing, so having no credits must not bring up the dialog about the wallet.
    sandbox.town.people[0]!.balance = 0
    const { state } = (await pick('Getting around Nassau')).screen
    expect([state.CampaignStatus, state.message]).toEqual(['CampaignCompleted', 'Thank you for your answers!'])
    // The end had not been reported when the survey was left; picking it again makes up for that.
    await until(() => sandbox.town.surveys.find(({ id }) => id === '15')!.answeredBy.length)
  })

  test('with nothing left says so, in the words that came last', async () => {
    await go('globalsurvey', { CommcustId: 'Global', surveyId: 'gone' })
    expect((await shown()).screen.state.message).toBe('There are no surveys for you right now.')
    // Opening this survey brings its own text, and the missing one then repeats that instead of
    // the general sentence.
    await pick('How you pay')
    await go('globalsurvey', { CommcustId: 'Global', surveyId: 'gone' })
    expect((await shown()).screen.state.message).toMatch('no wrong answers')
  })
})

test('a device without a user answers for nothing, and registers for what is open to users only', async () => {
  // Opened without a user, in place of the town that was set up before the test. The device then
  // gets a record and a token of its own to make its calls with.
  sandbox = await openTown()
  await refreshDeviceToken((await registerDeviceRecord(null)).id)
  // Keeps a real browser from opening and records the address that the coupon's link leads to.
  const opened = vi.spyOn(inAppBrowser, 'open').mockResolvedValue()
  const { screen } = await pick('Getting around Nassau')
  expect(screen.state.price).toBe(0)
  const moved = vi.fn()
  onTestFinished(listen('settled', moved))
  await screen.StartExam()
  await answer(screen, 'By jitney')
  // For a device the price is 0, so an answer moves no credits: nothing is announced as settled,
  // and the balance isn't asked for at all.
  expect(moved).not.toHaveBeenCalled()
  await followLink(screen.picture!.link!.type, screen.picture!.link!.value)
  expect([opened.mock.calls[0], calls('beforeReg'), calls('endUserCredits')]).toEqual([['https://example.com'], 1, 0])

  await go('IndividualAllsurvey', { CommcustId: 'Global', CommcustName: 'Platform' })
  const { rows, open } = await openList()
  // Not awaited until the dialog is closed, since opening a survey for users waits for its answer
  // and then leads to the registration.
  const tapped = open(rows!.find(({ name }) => name === 'How you pay')!)
  await until(() => openDialogs.length)
  openDialogs[0]!.close('OK')
  await tapped
  expect(current.name).toBe('termsconditions')
  stepBack()
})
