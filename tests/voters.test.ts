/*
 * Drives the voter screens against a sandbox server, from the list of questionnaires through the
 * search to the two pages of a voter's form. Page one files a new voter and page two adds the
 * answers to the same record, so many tests count records and requests to catch duplicates. Others
 * leave a form during a save, or take the position or the server's answer away. The helpers open
 * screens in the order in which a person would, and wait for loading to end before they hand a
 * screen over. Town and recorded dialogs are renewed before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { Sandbox } from '../sandbox/server'
import { questionnaires, votersOf } from '../sandbox/town/voters'
import { votersearch } from '../src/areas/channels/voters/votersearch'
import { voterform } from '../src/areas/channels/voters/voterform'
import { voterlistquestions } from '../src/areas/channels/voters/voterlistquestions'
import { nativeDialogs } from '../src/platform/dialogs'
import { position } from '../src/platform/position'
import { yearsSince } from '../src/rules/dates'
import { voterinfoservice, type StoredVoterRecord, type VoterFormField } from '../src/services/voterinfoservice'
import { context } from '../src/shell/context'
import { openDialogs } from '../src/shell/dialogs'
import { current, go, stepBack } from '../src/shell/go'
import type { Received, Sent } from '../src/shell/states'
import { answerDialogs, nassau, openScreen, openTown } from './town'

/**
 * The helpers below read these two when they are called, so they work with the town and the
 * messages of the running test.
 */
let town: Sandbox
let told: string[]
beforeEach(async () => {
  town = await openTown({ as: 'u1' })
  told = answerDialogs(true, true, true, true)
})

/**
 * Navigation finishes some time after the action that causes it, so a test waits for the name of
 * the screen before it opens that screen.
 */
const on = (name: string) => vi.waitFor(() => expect(current.name).toBe(name))
/**
 * Reads the records afresh at each call. Questionnaire 5 starts with three voters, which is why
 * tests expect four after a new one. Tests also alter the records it gives in place, and the
 * screens then see the altered data.
 */
const filed = (questionnaire = 5) => votersOf(town.town, questionnaire)
const calls = (method: string) => town.calls.filter((call) => call.startsWith(`${method} /kelvora/mobileappext`)).length
const namesOf = (entries: { name: string }[]) => entries.map(({ name }) => name)
/**
 * Flattens both parts of the first `submitForm` entry into one object from name to value. Global
 * comes second, so it would win if a name stood in both.
 */
const valuesOf = ({ submitForm: [{ Personal, Global }] }: StoredVoterRecord) =>
  Object.fromEntries([...Personal, ...Global].map(({ name, value }) => [name, value]))

/**
 * Opens two screens, the questionnaires and then the search. Whoever wants to go back to where
 * they were before has to step back twice.
 */
async function openSearch(questionnaire = 'Door to door') {
  await go('voterListQuestions', {
    ID: 'k41',
    privatechannelid: 'k41voters',
    LableName: 'Voters',
    CommcustName: 'Centre',
  })
  const list = openScreen(voterlistquestions).screen
  await vi.waitFor(() => expect(list.questionnaires).toBeDefined())
  await list.clickonquestionnaire(
    list.questionnaires!.find(({ questionaryName }) => questionaryName === questionnaire)!,
  )
  return shownSearch()
}
/**
 * Gives a new screen for the current route. After stepping back, a test has to call this again
 * rather than use the screen it had before.
 */
async function shownSearch() {
  const { screen } = openScreen(votersearch)
  await vi.waitFor(() => expect(screen.list.loading).toBe(false))
  return screen
}
/**
 * In the names there are two blanks between last and first name when no middle name is given, as
 * in 'Smith  Ann'.
 */
const rows = ({ list }: Awaited<ReturnType<typeof shownSearch>>) =>
  list.shown.map(({ searchLastNameFirstName }) => searchLastNameFirstName)

async function shownForm() {
  const { screen } = openScreen(voterform)
  await vi.waitFor(() => expect(screen.loading.on).toBe(false))
  // Gives the live field, so setting its value is the same as typing. An unknown name gives
  // undefined, and `answer` then fails at the assignment.
  const field = (name: string) => [...screen.form.personal, ...screen.form.questions].find((one) => one.name === name)!
  const answer = (answers: Record<string, unknown>) => {
    for (const [name, value] of Object.entries(answers)) field(name).value = value
  }
  return { screen, field, answer }
}
/**
 * The date is day, month and year, so this is 5 March 1980. The phone number is a number here and
 * not a text.
 */
const person = { firstname: 'Ann', lastname: 'Smith', mobilenumber: 2425550143, date: '5/3/1980', gender: 'Female' }
/**
 * The least that the second page accepts: both questions are required, and a question with boxes
 * needs at least one that is ticked.
 */
const answers = { registered: 'Yes', concerns: { Roads: true } }

/** A new voter's form with its first page filled in. */
async function newVoter() {
  await (await openSearch()).voternewform()
  const form = await shownForm()
  form.answer(person)
  return form
}
/** The stored record of a voter, opened from the list. */
async function openVoter(place = 0) {
  // `place` counts in the order of the stored records. The list is sorted by name, so the row is
  // looked up by its id.
  const search = await openSearch()
  const id = filed()[place]!.id
  await search.voterdetails(search.list.records.find((row) => row.id === id)!)
  return shownForm()
}

test('a voter is filed with the first page, and gets the answers with the second', async () => {
  const sent = vi.spyOn(voterinfoservice, 'PVMNewUpdatedataform')
  const { screen, answer, field } = await newVoter()
  // An optional field that is left empty is filed with its name and label but without a value, as
  // checked below.
  answer({ aliasname: '' })
  await screen.next()
  // The first page alone has filed the voter: three records became four with one POST, and the
  // form has moved on to page 2.
  expect([screen.form.page, filed().length, calls('POST')]).toEqual([2, 4, 1])
  const { submitForm } = filed().at(-1)!
  expect(namesOf(submitForm[0].Personal)).toEqual([
    ...['GPS', 'emailaddress', 'gender', 'date', 'mobilenumber', 'aliasname', 'lastname', 'middilename', 'firstname'],
  ])
  expect(submitForm[0].Personal.find(({ name }) => name === 'aliasname')).toEqual({
    name: 'aliasname',
    label: 'Alias Name ',
  })

  await screen.next()
  expect(screen.missing.map(({ name }) => name)).toEqual(['registered', 'concerns'])
  // An unticked box is no answer: 'registered' is settled, but 'concerns' stays missing and
  // nothing is sent.
  answer({ registered: 'Yes', concerns: { Roads: false } })
  await screen.next()
  expect([screen.missing.length, calls('PUT')]).toEqual([1, 0])
  answer({ concerns: { Roads: true, Other: true } })
  field('concerns').Othervalue = 'Street lights'
  // Two presses at the same time stand for an impatient double tap. The single PUT counted below
  // shows that the second press sends nothing of its own.
  await Promise.all([screen.next(), screen.next()])
  await on('votersearch')

  const [{ submitForm: body }] = sent.mock.calls[0]!
  expect(namesOf(body[0].Personal)).toEqual(namesOf(submitForm[0].Personal))
  expect(namesOf(body[0].Global)).toEqual(questionnaires.k41voters![0]!.questionData.map(({ name }) => name))
  expect([told, calls('PUT'), filed().length]).toEqual([['Ann Smith is on file.'], 1, 4])
  // A place that nobody filled in is stored as [0, 0].
  expect(valuesOf(filed().at(-1)!)).toMatchObject({ ...person, GPS: [0, 0], concerns: { Roads: true, Other: true } })
  expect(rows(await shownSearch())).toContain('Smith  Ann')
})

test('the first page can be corrected: there is one voter, with what was typed last', async () => {
  const { screen, answer } = await newVoter()
  // The double press must file one voter. Going back and pressing again then has to change that
  // voter, so the count stays at four and the later surname wins.
  await Promise.all([screen.next(), screen.next()])
  screen.previous()
  answer({ lastname: 'Smythe' })
  await screen.next()
  answer(answers)
  await screen.next()
  expect(filed()).toHaveLength(4)
  expect(valuesOf(filed().at(-1)!)).toMatchObject({ lastname: 'Smythe', registered: 'Yes' })
})

test('whoever is led away from a form goes on with the same voter, also while it is being saved', async () => {
  const { screen } = await newVoter()
  // Keeps the POST under way for 60 milliseconds, long enough to leave the form and come back
  // before the server has answered.
  town.faults.push({ match: 'POST', delay: 60, times: 1 })
  const saving = screen.next()
  await go('profile')
  stepBack()
  await on('voterformdetails')
  const again = await shownForm()
  // Pressed while the first save may still be running, and not awaited. The reopened form has to
  // join that save instead of filing a second voter, and then stands on page 2 as well.
  void again.screen.next()
  await saving
  expect([again.screen.form.page, filed().length]).toEqual([2, 4])
  again.answer(answers)
  await again.screen.next()
  expect([filed().length, valuesOf(filed().at(-1)!).registered]).toEqual([4, 'Yes'])
})

/** Keeps new voters from reaching the server until the returned function is called. */
function holdNew() {
  // Takes the present `fetch` before replacing it, since the replacement passes requests on to it.
  // Requests other than POST go straight through, so lists still load while a new voter is held.
  const { fetch } = globalThis
  let letGo = () => {}
  // The function given to a Promise runs at once, so `letGo` is already the real resolver when it
  // is returned.
  const held = new Promise<void>((resolve) => (letGo = resolve))
  globalThis.fetch = async (url, init) => {
    if (init?.method === 'POST') await held
    return fetch(url, init)
  }
  return letGo
}

test('whoever has left a form finds the new voter on the list by the time they are told', async () => {
  const { screen } = await newVoter()
  const letGo = holdNew()
  const saving = screen.next()
  stepBack()
  await on('votersearch')
  const search = await shownSearch()
  const before = rows(search).length
  let onShow: string[] = []
  // Notes the rows at the very moment the message appears. This pins the order: the list has to be
  // reloaded before people are told, not shortly after.
  nativeDialogs.alert = async () => void (onShow = rows(search))
  letGo()
  await saving
  expect([before, onShow]).toEqual([3, expect.arrayContaining(['Smith  Ann'])])
})

test('whoever has left a form hears what became of it, and is led nowhere', async () => {
  const { screen, answer } = await newVoter()
  const letGo = holdNew()
  const saving = screen.next()
  stepBack()
  await on('votersearch')
  // and may be about to file the same person again
  await (await shownSearch()).voternewform()
  letGo()
  await saving
  // `splice(0)` empties the recorded messages, so the count at the end begins at zero and covers
  // the second page alone.
  expect(told.splice(0)).toEqual([expect.stringContaining('is on the list now')])
  answer(answers)
  // The delay leaves time to go to the profile while the answers are being sent. One message must
  // come, and the profile must stay open.
  town.faults.push({ match: 'PUT', delay: 50 })
  const sending = screen.next()
  await go('profile')
  await sending
  expect([told.length, current.name]).toEqual([1, 'profile'])
})

test('the home is where the device is when the box is ticked, or after a failure the last place that is known', async () => {
  const { screen, field } = await newVoter()
  const tick = async (ticked = true) => {
    await screen.sameasGPS(field('GPS'), ticked)
    // Takes the last dialog off the record, so a question cannot be mistaken for that of the next
    // tick.
    return [field('GPS').value, screen.notice, told.pop()]
  }
  const question = 'Are you sure you want to use Current GPS location as Home location?'
  position.current = async () => ({ ...nassau, latitude: 25.0611, longitude: -77.3502 })
  expect(await tick()).toEqual([[25.0611, -77.3502], '', question])
  // Unticking the box puts the place back to [0, 0], the value of a place without an answer.
  expect((await tick(false))[0]).toEqual([0, 0])

  // With the device refusing, the place found a moment ago is used again; the notice and the
  // question both have to make clear that it is not a fresh one.
  position.current = () => Promise.reject(new Error('no position'))
  const missing = 'Your position is not available.'
  expect(await tick()).toEqual([[25.0611, -77.3502], missing, expect.stringMatching(/^Are you sure .* an older place/)])
  // Takes away the last known place too. The field is cleared as well, so that a leftover value
  // cannot pass for a new one; it has to stay undefined.
  context.CurrentLatitude = context.CurrentLongitude = undefined
  field('GPS').value = undefined
  expect(await tick()).toEqual([undefined, missing, expect.stringContaining('not been located')])
})

test("a company's own question for a place does not speak of the home", async () => {
  const { screen, field } = await openVoter()
  // A stored voter opens for reading, so editing has to be switched on before a place can be
  // answered.
  screen.editpage()
  await screen.sameasGPS(field('station'), true)
  expect(told).toEqual([
    'Are you sure you want to answer "Where is your polling station?" with your current GPS location?',
  ])
})

// A number counts seconds since 1970: 1,700,000,000 falls on 14 November 2023, whereas read as
// milliseconds it would be in January 1970. A text is shown as it stands, and a missing date as
// nothing.
test.each([
  [1_700_000_000, /^Nov 14, 2023 /],
  ['9 March 2026', /^9 March 2026$/],
  [undefined, /^$/],
])('a record can be read whatever its date is: %s', async (createdDtTime, shown) => {
  Object.assign(filed()[0]!, { createdDtTime })
  const { made = '' } = (await openVoter()).screen
  expect(made).toMatch(shown)
})

test('a stored voter is read first, and changed as a whole in the name of whoever changes it', async () => {
  // A copy, because the comparison below needs the values from before the change even if the
  // stored record is altered in place.
  const before = structuredClone(filed()[2]!)
  const { screen, answer } = await openVoter(2)
  expect([screen.form.editing, screen.form.stored!.designatedEndUserName]).toEqual([false, 'Odette Strachan'])
  // While reading, this merely turns to the second page. After `editpage` a single further press
  // therefore submits the whole record.
  await screen.next()
  screen.editpage()
  answer({ registered: 'No' })
  await screen.next()
  const after = filed()[2]!
  // Everything but the changed answer is kept, and the place that had no answer is now stored as
  // [0, 0].
  expect(valuesOf(after)).toEqual({ ...valuesOf(before), registered: 'No', station: [0, 0] })
  expect([after.submitForm[0].Personal[0]!.name, after.submitForm[0].Personal.find(({ age }) => age)!.age]).toEqual([
    'GPS',
    46,
  ])
  // The date of creation stays, while the name on the record passes from Odette Strachan to the
  // person who is signed in.
  expect([after.createdDtTime, after.designatedEndUserName]).toEqual([before.createdDtTime, 'Alma Rolle'])
  await on('votersearch')
})

test('a change to which the server says nothing is told as saved', async () => {
  // An empty object stands in the place of the server's reply, so the screen has nothing in it to
  // confirm the change and must still report it as saved.
  vi.spyOn(voterinfoservice, 'PVMUpdatedataform').mockResolvedValueOnce({})
  const { screen } = await openVoter(2)
  screen.editpage()
  await screen.next()
  await screen.next()
  expect(told).toEqual(['The voter is saved.'])
  await on('votersearch')
})

test('an open record has its own questions after another questionnaire was opened', async () => {
  const { screen } = await openVoter()
  await screen.next()
  const before = valuesOf(filed()[0]!)
  await openSearch('Voters of New Providence')
  // Two steps, because `openSearch` has put the questionnaires and the search on top of the open
  // record.
  stepBack(2)
  await on('votereditform')
  const again = await shownForm()
  again.screen.next()
  again.screen.editpage()
  await again.screen.next()
  // Had the questions of the other questionnaire been used, saving would have lost these answers.
  // `toMatchObject` allows for fields that saving adds.
  expect(valuesOf(filed()[0]!)).toMatchObject(before)
})

test('a form without its questionnaire offers nothing to submit', async () => {
  await openVoter()
  const params = current.params as Received<'votereditform'>
  // Reopens the same record with no questions at all, and then with those of a different
  // questionnaire; neither may offer a form to submit.
  for (const FormOBJ of [[], questionnaires.k39voters!]) {
    await go('votereditform', { ...params, FormOBJ } as Sent<'votereditform'>)
    expect((await shownForm()).screen.hasQuestions).toBe(false)
  }
})

test('voters stand below their first letters, and are found by range, words and digits', async () => {
  // Copies a stored record and replaces its form, so that name and number are the parts that
  // matter. The number may be of any type.
  const voter = (id: string, lastname: string, mobilenumber: unknown) => ({
    ...filed()[0]!,
    id,
    submitForm: [
      {
        Personal: Object.entries({ lastname, firstname: 'Ann', mobilenumber }).map(([name, value]) => ({
          name,
          label: '',
          value,
        })),
        Global: [],
      },
    ],
  })
  // Covers lower and upper case, a name that begins with a digit, numbers stored as text, number,
  // null or empty text, and a record without a form.
  const list = [
    voter('a', 'smith', '242-555-0143'),
    voter('b', 'Smith', 2425550199),
    voter('c', '3rd Way', null),
    voter('d', 'Rolle', ''),
    { ...filed()[0]!, id: 'e', submitForm: undefined },
  ]
  town.town.voters.set('5', list as unknown as StoredVoterRecord[])
  const search = await openSearch()
  expect(rows(search)).toEqual(['', '3rd Way  Ann', 'Rolle  Ann', 'smith  Ann', 'Smith  Ann'])
  // The heading is the first character as it was typed, so 's' and 'S' stand apart; a voter
  // without a name has an empty one.
  expect(search.list.shown.map(search.headingOf)).toEqual(['', '3', 'R', 's', 'S'])
  // Leaves out the nameless voter and '3rd Way', and puts the S names before Rolle.
  search.activateLetter('r-z')
  expect(rows(search)).toEqual(['smith  Ann', 'Smith  Ann', 'Rolle  Ann'])
  // The order of the words and their case do not matter: 'ann smith' finds 'smith  Ann'.
  search.search('ann smith')
  expect(rows(search)).toEqual(['smith  Ann', 'Smith  Ann'])
  search.searchBy('number')
  // Fits the end of 242-555-0143 but not 2425550199, which is stored as a number.
  search.search('5-0143')
  expect(rows(search)).toEqual(['smith  Ann'])

  await search.voterdetails(search.list.shown[0]!)
  stepBack()
  await on('votersearch')
  const again = await shownSearch()
  expect(rows(again)).toEqual(['smith  Ann'])
  // Looking at a voter and coming back keeps the search, whereas starting a new voter clears it,
  // so five rows are back.
  await again.voternewform()
  stepBack()
  await on('votersearch')
  expect(rows(await shownSearch())).toHaveLength(5)
})

test('the list is there with its voters or says that it failed, and hands on the questions as they are now', async () => {
  town.faults.push({ match: 'privateChannelVoterInformation/k41', fail: 500, times: 1 })
  const search = await openSearch()
  expect([search.list.failed, search.list.shown.length]).toEqual([true, 0])

  const fresh: VoterFormField = { type: 'text', name: 'fresh', label: 'New' }
  const { questionData } = questionnaires.k41voters![0]!
  // Added after the search screen was opened, so the form can show it only if the questions are
  // fetched again.
  questionData.push(fresh)
  await search.list.next()
  await search.voternewform()
  expect((await shownForm()).field('fresh')).toBeDefined()
  // The questionnaires are shared by the tests of this module, so the extra question has to go
  // again.
  questionData.pop()

  // When the fresh questions cannot be fetched, the form has to make do with those already known
  // and still offer something to submit.
  town.faults.push({ match: 'questionnairy', fail: 500, times: 1 })
  stepBack()
  await on('votersearch')
  await (await shownSearch()).voternewform()
  expect((await shownForm()).screen.hasQuestions).toBe(true)
})

// The age counts completed years: on 28 February 2021 somebody born on 29 February 2000 is still
// 20. A birth in the future gives -1 and is not raised to 0.
test.each([
  ['2000-02-29', '2021-02-28', 20],
  ['1996-06-11', '2026-06-10', 29],
  ['2026-06-10', '2026-06-10', 0],
  ['2027-01-01', '2026-06-10', -1],
])('somebody born on %s is on %s of the age %d', (born, today, age) => {
  // A text with a time but no zone is read as local time, while a bare date would be read as UTC
  // and could fall on the day before. Noon also keeps clear of the change of day.
  const day = (text: string) => new Date(`${text}T12:00`)
  expect(yearsSince(day(born), day(today))).toBe(age)
})

test('a date of birth is picked with its age', async () => {
  const { screen, field } = await newVoter()
  // Not awaited yet, because it waits for the date dialog, which the test closes two lines further
  // on with the chosen day.
  const picking = screen.calender(field('date'))
  const today = new Date()
  openDialogs[0]!.close(new Date(today.getFullYear() - 30, today.getMonth(), today.getDate()))
  await picking
  // Day and month carry no leading zeros, and `getMonth` counts from 0, hence the + 1. Today is
  // exactly the thirtieth birthday, so the age is already 30.
  expect(field('date')).toMatchObject({
    value: `${today.getDate()}/${today.getMonth() + 1}/${today.getFullYear() - 30}`,
    age: 30,
  })
})
