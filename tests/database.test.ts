/*
 * Checks the factories that keep surveys, coupons, transactions and pushed items on the device.
 * Most of them send SQL through `KRDB`, which runs statements in the order they were asked for;
 * many tests rely on this by adding rows without waiting and reading them back at once. The engine
 * is the real one, wrapped so that opening it can be made to fail. The last group works on JSON
 * text in `preferences` instead of tables.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { db_categorycustomersfactory, db_customerfactory } from '../src/DB_factories/companies'
import { db_dataprocessfactory, KRDB } from '../src/DB_factories/database'
import { openDatabase } from '../src/DB_factories/engine'
import { db_couponfactory, db_endusergcmfactory, db_notificationfactory } from '../src/DB_factories/messages'
import { db_Allglobalsurveyfactory, db_campaignfactory, db_surveyfactory } from '../src/DB_factories/progress'
import * as pushed from '../src/DB_factories/pushed'
import * as transactions from '../src/DB_factories/transactions'
import { KRAPP } from '../src/shell/constants'
import { preferences } from '../src/shell/preferences'
import { pause } from '../src/shell/screen'
import { answerDialogs, openTown } from './town'

// `openDatabase` still calls the real engine. Being a mock, it can be told to reject the next
// opening, after which it works as before.
vi.mock(import('../src/DB_factories/engine'), async (original) => {
  const engine = await original()
  return { ...engine, openDatabase: vi.fn(engine.openDatabase) }
})

beforeEach(async () => {
  await openTown({ as: 'u1' })
})

test('a database that does not open is tried twice before that is told, once, and again for the next statement', async () => {
  // Each call spoils one opening. Two in a row use up both tries, so the two waiting statements
  // are rejected together, with one message for both.
  const cutOff = () => vi.mocked(openDatabase).mockRejectedValueOnce(new Error('the download was cut off'))
  cutOff()
  cutOff()
  const told = answerDialogs()
  const [first, second] = await Promise.allSettled([db_couponfactory.GetAll(), db_couponfactory.ClearCoupons()])
  expect([first.status, second.status]).toEqual(['rejected', 'rejected'])
  expect(told).toEqual(['Unable to create Database. Please repost this error'])

  // what waits for the second try runs once, and in order
  cutOff()
  void KRDB.run('CREATE TABLE Late (place)')
  void KRDB.run('INSERT INTO Late VALUES (1)')
  await pause(100)
  void KRDB.run('INSERT INTO Late VALUES (2)')
  expect((await KRDB.run('SELECT place FROM Late')).rows).toEqual([{ place: 1 }, { place: 2 }])
  expect(told).toHaveLength(1)
})

/** A survey whose questions each lead to "Next" or "End". */
const survey = (id: string, questions = 3, questionsCredit = 2) => ({
  survey: { id, surveyName: `Survey ${id}`, questionsCredit },
  validQsIds: Array.from({ length: questions }, (_, index) => ({
    id: `${id}${index + 1}`,
    questionText: `Question ${index + 1}`,
    serveyId: id,
    survayOptions: [
      { option: 'Yes, often', value: 'Next' },
      { option: 'No \\ never', value: 'End' },
    ],
  })),
})

describe('a survey in progress', () => {
  const db = db_Allglobalsurveyfactory
  beforeEach(() => db.ForgetAll())
  // The ids of the questions still to be asked, or undefined if the survey is not stored.
  const left = async (id = 'a') =>
    (await db.GetCurrentCampaign(id))?.triviaQuestionssurvey.map(({ questionId }) => questionId)

  test('is there whole as soon as it has been picked', async () => {
    // Not awaited: the read that follows must already find the survey with its questions.
    db.GCM_AddSurvey(survey('a'))
    const stored = (await db.GetCurrentCampaign('a'))!
    expect(stored).toMatchObject({ surveyId: 'a', name: 'Survey a', questionCredits: 2, status: 0 })
    // Despite their names, `isAnswered` holds the place of a question, counted from 1, and `seqId`
    // how many questions there were when the survey was stored.
    expect(stored.triviaQuestionssurvey.map(({ isAnswered, seqId }) => [isAnswered, seqId])).toEqual([
      [1, 3],
      [2, 3],
      [3, 3],
    ])
    expect(stored.triviaQuestionssurvey[0]).toMatchObject({ options: ['Yes, often', 'No \\ never'] })
    const { options, setting } = (await db.GetQuestiondataWithrespecttoID('a', 'a1'))!
    const { MakeOptions } = db_dataprocessfactory
    // An option may contain a comma or a backslash. If 'Yes, often' were split at its comma, index
    // 1 would no longer be the second option, nor match its setting 'End'.
    expect([MakeOptions(options)[1], MakeOptions(setting)[1]]).toEqual(['No \\ never', 'End'])
  })

  test('shrinks with each answer and jump until it ends', async () => {
    db.GCM_AddSurvey(survey('a', 6))
    const { uniqueId } = (await db.GetCurrentCampaign('a'))!
    await db.GetQuestiondataWithrespecttoID('a', 'a1')
    await db.RemoveQuestion('a', 'a1')
    // 'Next' still hands out the question that was just asked, although its row has been removed.
    expect(await db.GetQuestiondataWithrespecttoID('a', 'Next')).toMatchObject({ questionId: 'a1', isAnswered: 1 })
    // This deletes, in spite of its name: places from the first number up to, but not including,
    // the second. From 2 to 5 that is `a2`, `a3` and `a4`; from 5 to 5 it is nothing. The first
    // number may come as text.
    expect(await db.Getinbetweenquestions('a', '2', 5)).toMatchObject({ changes: 3 })
    expect(await db.Getinbetweenquestions('a', 5, 5)).toMatchObject({ changes: 0 })
    expect(await left()).toEqual(['a5', 'a6'])
    await db.RemoveCampaign(uniqueId)
    expect([await db.HasCampaigns('a'), await db.GetCurrentCampaign('a')]).toEqual([false, null])
    expect(await db.GettriviaQuestionssurveyByCampaignUniqueID(uniqueId)).toEqual([])
  })

  test('waits while others are picked, and loses no question to them', async () => {
    db.GCM_AddSurvey(survey('a'))
    expect(await db.HasCurrentCampaign('a')).toBe(false)
    await db.RemoveQuestion('a', 'a1')
    db_surveyfactory.GCM_AddSurvey([survey('c')])
    db.GCM_AddSurvey(survey('b'))
    // Places 1 and 2 are removed for `b` alone. `a2` has place 2 as well and has to stay.
    await db.Getinbetweenquestions('b', 1, 3)
    await db.ClearCampaigns('c')
    expect([await left('b'), await left('c'), await left()]).toEqual([['b3'], undefined, ['a2', 'a3']])
    // The answer is false for `b`, the survey picked last, and true for `a`, which waits behind
    // it.
    expect([await db.HasCurrentCampaign('a'), await db.HasCurrentCampaign('b')]).toEqual([true, false])
  })

  test('goes on where it was left when it is picked again, for its new price and without what is no longer asked', async () => {
    db.GCM_AddSurvey(survey('a', 5))
    // Nothing was answered yet, so this pick replaces the first one and the count becomes 4. After
    // `a1` is answered, the third pick keeps the progress: `a1` does not return, `a4` is dropped
    // because it is no longer asked, and the price becomes 0.5.
    db.GCM_AddSurvey(survey('a', 4))
    await db.RemoveQuestion('a', 'a1')
    db.GCM_AddSurvey(survey('a', 3, 0.5))
    expect([await left(), (await db.GetCurrentCampaign('a'))!.questionCredits]).toEqual([['a2', 'a3'], 0.5])
    // The rows that stay keep their numbers: they are still 2 and 3 of 4, though the last pick
    // brought three questions.
    const { rows } = await KRDB.run("SELECT isAnswered, seqId FROM SurveyQuestion WHERE surveyId='a'")
    expect(rows).toEqual([
      { isAnswered: 2, seqId: 4 },
      { isAnswered: 3, seqId: 4 },
    ])
  })

  test('leaves nothing of an earlier time where it could not be stored again', async () => {
    db.GCM_AddSurvey(survey('a'))
    // Lets the first question in and stops the second. In SQLite, ABORT undoes just the failing
    // statement, so whatever was stored before it has to be removed by the factory. Neither the
    // earlier survey nor half of the new one may be left.
    await KRDB.run(`CREATE TRIGGER full BEFORE INSERT ON SurveyQuestion WHEN new.isAnswered=2
      BEGIN SELECT RAISE(ABORT, 'disk full'); END`)
    db.GCM_AddSurvey(survey('a'))
    expect(await db.GetCurrentCampaign('a')).toBeNull()
    await KRDB.run('DROP TRIGGER full')
  })
})

test('a campaign keeps the numbers of its questions asks one for each, and is played to its end', async () => {
  const db = db_campaignfactory
  const question = (id: string, seqNum: number) => ({
    id,
    questionText: 'Which?',
    seqNum,
    options: ['A', 'B', 'C'],
    correctAnswer: 'B',
  })
  const campaign = { id: 'k', campaignName: 'Trivia', questionsCredit: 1 }
  // `q7` and `q8` share the number 7, and just the first of them is kept. Here `seqId` is the
  // number that the question brought along and `isAnswered` starts at 0, unlike in surveys, where
  // they hold the count and the place.
  db.GCM_AddCampaign({ campaign, validQsIds: [question('q4', 4), question('q7', 7), question('q8', 7)] } as never)
  await db.RemoveQuestion('k', 'q4')
  const stored = (await db.GetCurrentCampaign('k'))!
  expect(stored).toMatchObject({ campaignId: 'k', questionCredits: 1 })
  expect(stored.triviaQuestions).toMatchObject([
    { questionId: 'q7', seqId: 7, options: ['A', 'B', 'C'], answer: 'B', isAnswered: 0 },
  ])
  await db.RemoveCampaign(stored.uniqueId)
  expect(await db.HasCampaigns('k')).toBe(false)
})

describe('the tables', () => {
  const { db_topuptransactionfactory: topUps, db_redeemtransactionfactory: redemptions } = transactions
  const company = { commCustId: 'k1', commCustName: 'Conch Corner' }

  // Each row gives the function that adds, the one that lists, a record as the server sends it and
  // the row expected from it. The functions are passed on their own, so they must work without
  // `this`. Times of coupons and notifications change from seconds to milliseconds: 2.9 is cut to
  // 2 and stored as '2000', and null becomes '0'. Donations keep 12.5 as it came. A company that
  // is lacking is stored as 'Test Company', and a distance of 'null' as 0.
  test.each([
    [
      'coupons, in milliseconds',
      db_couponfactory.AddCouponDATA,
      db_couponfactory.GetAll,
      { ...company, couponId: 'c', type: 'SC', couponURL: 'u', expiryDtTime: 2.9, receivedDtTime: null },
      { id: 'c', customerId: 'k1', type: 'SC', endDate: '2000', recievedDate: '0', readStatus: 0 },
    ],
    [
      'notifications, under the name of the app',
      db_notificationfactory.AddNotificationsDATA,
      db_notificationfactory.GetAll,
      { ...company, id: 1, type: 'SN', message: 'Hi', title: 'Other', createdDateTime: 1420102710 },
      { id: '1', title: 'Kelvora', receivedTime: '1420102710000', customerName: 'Conch Corner' },
    ],
    [
      'donations, with their time as it came',
      transactions.db_transactionfactory.AddTransactionsDATA,
      transactions.db_transactionfactory.GetAll,
      { ...company, id: 'd', type: 'Donate', createdDtTime: 12.5, amountDonated: 5 },
      { customerId: 'k1', receivedTime: '12.5', amountDonated: 5, labelName: null },
    ],
    [
      'bills, whatever type they name',
      transactions.db_billpaymenttransactionfactory.AddBillpaymentTransactionsDATA,
      transactions.db_billpaymenttransactionfactory.GetAll,
      { ...company, id: 'b', type: 'Other', invoice_number: '12' },
      { type: 'Bill Payment', invoicenumber: 12 },
    ],
    [
      'top-ups without a company',
      topUps.AddTopupTransactionsDATA,
      topUps.GetAll,
      { id: 't', transactionType: 'x', currency: 'USD' },
      { type: 'TopUp', companyName: 'Test Company', companyId: null, currency: '', createdTransnDtTime: null },
    ],
    [
      'top-ups of an outside system',
      transactions.db_thirdpartytopuptransactionfactory.AddThirdpartyTopupTransactionsDATA,
      transactions.db_thirdpartytopuptransactionfactory.GetAll,
      { id: 't', manualSystemTransnId: 'm', totalAmount: 7 },
      { type: 'ThirdPartyTopUp', kelvoraTransnId: 'm', totalAmt: 7 },
    ],
    [
      'companies, with their addresses',
      db_customerfactory.AddCustomerstoDB,
      () => db_customerfactory.Getcategorycustomer('2'),
      {
        id: 'k1',
        categoryList: [{ id: 2 }],
        distance: 'null',
        endUserFav: true,
        commCustAddress: [{ addrName: 'Bay St' }],
      },
      {
        customerId: 'k1',
        distance: 0,
        endUserFav: 'true',
        commCustAddress: '[{"addrName":"Bay St"}]',
        commCustIcon: '',
      },
    ],
  ])('take in %s', async (_, addAll, list, record, row) => {
    addAll([record as never])
    expect(await list()).toEqual([expect.objectContaining(row)])
  })

  test('a list that is cleared and filled without waiting holds the new rows, in order', async () => {
    const db = transactions.db_enduserCredtstransferfactory
    db.AddcreditsTransactionsDATA([{ id: 1 }])
    // Clearing is not awaited. Were it to run late, it would take the new rows along; were it
    // skipped, row 1 would still be there. Ids come back as text and in the order of insertion,
    // not sorted.
    void db.ClearCreditTransactions()
    db.AddcreditsTransactionsDATA([{ id: 3 }, { id: 2 }])
    expect((await db.GetAll()).map(({ id }) => id)).toEqual(['3', '2'])
    expect(await db.GetAllType()).toEqual([{ type: 'CreditsTransfer', alltransactionCount: 2 }])
    await db.ClearCreditTransactions()
    // An empty table still yields one row, with a count of 0 and no type, so callers cannot go by
    // the length of the list.
    expect(await db.GetAllType()).toEqual([{ type: null, alltransactionCount: 0 }])
  })

  test('companies that are known keep their row', async () => {
    const db = db_categorycustomersfactory
    await db.AddCustomer({ customerId: 'k1', commCustName: 'Old', readStatus: 0 })
    // For a known company this does not update anything, whatever the name says: `k1` keeps 'Old',
    // and just `k2` is added.
    db.AddOrUpdateCustomers([
      { id: 'k1', commCustName: 'New' },
      { id: 'k2', commCustName: 'Two' },
    ])
    // Polls because the call above is not awaited, and its rows may come in after a read that was
    // asked for straight away.
    await vi.waitFor(async () => expect(await db.GetAll()).toHaveLength(2))
    expect((await db.GetAll()).map(({ commCustName }) => commCustName)).toEqual(['Old', 'Two'])
    // Deletes the company and gives back an empty list, not the row that was removed.
    expect(await db.GetRemoveCustomer('k1')).toEqual([])
    expect(await db.GetAll()).toHaveLength(1)
  })

  test('coupons are told apart by their kind', async () => {
    await db_couponfactory.ClearCoupons()
    const coupon = (couponId: string, type: string) => ({ ...company, couponId, type }) as never
    db_couponfactory.AddCouponDATA([coupon('1', 'SC'), coupon('2', 'GC')])
    // Stored as 'CS' even though the record says 'GC'.
    db_couponfactory.AddCampaignCoupon(coupon('3', 'GC'))
    expect(await db_couponfactory.GetAllGroups()).toMatchObject([{ customerId: 'k1', couponCount: 2 }])
    await db_couponfactory.ClearCoupons()
    // Clearing spares two kinds. The campaign coupon is still listed, and coupon 2 still exists as
    // well, as the next lines show, but `GetAll` leaves out 'GC'.
    expect(await db_couponfactory.GetAll()).toMatchObject([{ type: 'CS' }])
    await db_couponfactory.ChangeReadStatus(2, 1)
    expect(await db_couponfactory.getCouponByCoupID(2)).toMatchObject({ type: 'GC', readStatus: 1 })
    expect(await db_couponfactory.deleteGraphicCoupon(2)).toBeUndefined()
    expect(await db_couponfactory.getCouponByCoupID(2)).toBeUndefined()
  })

  test('redemptions are listed by company, whatever type is asked for', async () => {
    redemptions.AddTopupTransactionsDATA([
      { id: 1, transactionType: 'endUserRedeeption', companyId: 'k1', companyName: '' },
      { id: 2, transactionType: 'endUserRedeeption' },
    ])
    // The second argument does not filter: a redemption is found under 'Bill Payment' too. An
    // empty company name is kept as it is; only a missing one becomes 'Test Company', and that
    // group counts 0 although it has a row.
    expect(await redemptions.GetAllByCustomer('k1', 'Bill Payment')).toMatchObject([{ id: '1', companyName: '' }])
    expect(await redemptions.GetAllGroups()).toMatchObject([
      { companyName: 'Test Company', topupCount: 0 },
      { companyId: 'k1', topupCount: 1 },
    ])
  })

  test('the sound of notifications is changed where it is set', async () => {
    // This changes the stored status and does not read it. Without a row there is nothing to
    // change, and none is created; the row has to be added first.
    expect(await db_endusergcmfactory.GetUpgateStatusAll(0)).toEqual([])
    expect(await db_endusergcmfactory.GetAll()).toEqual([])
    await db_endusergcmfactory.AddGcmSoundstatusDATA(1)
    await db_endusergcmfactory.GetUpgateStatusAll(0)
    expect(await db_endusergcmfactory.GetAll()).toEqual([{ status: 0 }])
  })

  test('only some failures are shown to the user; all reach the caller', async () => {
    const told = answerDialogs()
    // With its table renamed, every statement on notifications fails. The name is restored before
    // the checks, so that a failing check does not leave the table missing.
    await KRDB.run('ALTER TABLE Notification RENAME TO gone')
    const db = db_notificationfactory
    const calls = [db.GetAllGroups(), db.GetAll(), db.GetAllByCustomer('k1')]
    const outcomes = await Promise.allSettled(calls)
    await KRDB.run('ALTER TABLE gone RENAME TO Notification')
    expect(outcomes.map(({ status }) => status)).toEqual(['rejected', 'rejected', 'rejected'])
    // Three calls are rejected but two messages appear, one that begins with a brace and one in
    // plain words. The order of the calls above therefore matters.
    expect(told).toEqual([expect.stringMatching(/^\{.*no such table/), expect.stringMatching(/^[^{].*no such table/)])
  })
})

describe('lists of pushed items', () => {
  const keys = KRAPP.ENUMS
  const item = (additionalData: object) => ({ additionalData })

  // '{}' is valid JSON but no list, so it needs the same care as text that cannot be parsed.
  test.each([undefined, 'null', '{}', 'no JSON'])('are empty when the device holds %s', (text) => {
    preferences[keys.CAMPAIGN_NOTIFICATIONS] = text
    expect([pushed.campaignFactory.getAll(), pushed.campaignFactory.pickNextCampaign()]).toEqual([[], undefined])
  })

  test('hand out campaigns one by one, each until its questions are answered', () => {
    const db = pushed.campaignFactory
    const campaign = (campaignId: number) => item({ campaignId, triviaQuestions: [{ id: 1 }, { id: 2 }] })
    preferences[keys.CAMPAIGN_NOTIFICATIONS] = JSON.stringify([campaign(1), campaign(2), campaign(12)])
    expect(db.pickNextCampaign()).toEqual(campaign(1))
    // The id is given as text while the stored one is a number, and it is compared whole: 12
    // stays. Campaign 1 is missing from the list because picking it has already taken it out.
    db.removeCampaign('2')
    expect(db.getAll()).toEqual([campaign(12)])
    db.removeQuestionFromCampaign('1')
    expect(db.getCurrentCampaign()?.additionalData.triviaQuestions).toEqual([{ id: 2 }])
    // Removing the last question ends the current campaign; no separate call is needed.
    db.removeQuestionFromCampaign(2)
    expect(db.getCurrentCampaign()).toBeUndefined()
  })

  test('find coupons by company, message and expiry', () => {
    const db = pushed.staticCouponNotificationsFactory
    const coupon = (notId: number, data: object) =>
      item({ notId, type: 'GC', commCustId: 7, commCustName: 'C', ...data })
    // Cut to whole seconds, so a coupon that expires at `now` has run out by the time it is
    // checked. The second one has a minute left, and its expiry is text to show that this is
    // accepted too.
    const now = Math.trunc(Date.now() / 1000)
    const coupons = [coupon(1, { couponExpiry: now }), coupon(2, { couponExpiry: String(now + 60), commCustId: 77 })]
    preferences[keys.GRAPHIC_COUPONS_NOTIFICATIONS] = JSON.stringify(coupons)
    expect(db.getAllActiveGraphicCoupons()).toEqual([coupons[1]])
    // Company 7 must not match 77. The coupon found has expired, so this search does not look at
    // the expiry.
    expect(db.getByCustomerGraphic('7')).toEqual([coupons[0]])
    expect(db.getGraphicCouponByCouponNotID('2')).toEqual(coupons[1])
  })
})
