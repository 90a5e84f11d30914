/*
 * Drives the profile screen and the identity-document screen against a simulated town that holds
 * the server's records. Before a test the town opens for user u1, `told` starts to collect dialog
 * texts, and the app goes to the profile. The tests then change the screen's own copy of the
 * record, call a save and compare up to three copies: the town's, the signed-in user's and the one
 * on show. Entries pushed to `town.faults` delay or fail matching calls, which is how lost replies
 * and overlapping saves are arranged.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import type { Sandbox } from '../sandbox/server'
import { documents } from '../src/areas/account/documents'
import { profile } from '../src/areas/account/profile'
import { camera } from '../src/platform/camera'
import { position } from '../src/platform/position'
import { pressBack } from '../src/shell/back'
import { context } from '../src/shell/context'
import { openDialogs } from '../src/shell/dialogs'
import { current, go } from '../src/shell/go'
import { preferences } from '../src/shell/preferences'
import { user } from '../src/shell/session'
import { answerDialogs, nassau, openScreen, openTown } from './town'

let town: Sandbox
let told: string[]
/**
 * A function, because the town is replaced before each test. It returns the town's live record, so
 * assigning to the result acts like a change made from another phone.
 */
const alma = () => town.town.people[0]!.user
/**
 * Waits 20 ms for work that a screen starts by itself and gives no promise for, such as loading on
 * opening.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 20))

beforeEach(async () => {
  town = await openTown({ as: 'u1' })
  // Without an argument a request for consent is not agreed to; tests that need a yes call
  // `answerDialogs(true)` later.
  told = answerDialogs()
  await go('profile')
})

async function openProfile() {
  const { screen } = openScreen(profile)
  await settled()
  // Empties the list in place, so that `town.calls` afterwards holds just what the test itself has
  // caused.
  town.calls.length = 0
  return screen
}

describe('the personal fields', () => {
  test('are saved and locked, while a half-typed address stays', async () => {
    const screen = await openProfile()
    // Compared again at the end: an unchanged value shows that saving did not open the screen
    // anew, which would lose the half-typed address.
    const opened = current.opened
    screen.edithomelocation()
    screen.CurrentUser.address = '1 West'
    screen.editprofile()
    // The trailing space is deliberate: the town, the stored user and the screen must all end up
    // with the trimmed name.
    Object.assign(screen.CurrentUser, { endUserName: 'Alma Rolle-Moss ', year: 1990 })
    await screen.saveprofile()
    expect(alma()).toMatchObject({ endUserName: 'Alma Rolle-Moss', year: 1990, radius: '100.00 Miles' })
    expect(JSON.parse(preferences.LOGGED_USER!)).toMatchObject({ endUserName: 'Alma Rolle-Moss' })
    expect([screen.editing, screen.CurrentUser.endUserName]).toEqual([false, 'Alma Rolle-Moss'])
    expect([screen.editingHome, screen.CurrentUser.address, current.opened]).toEqual([true, '1 West', opened])
  })

  test('stay as typed when the save fails, while the user keeps the old name; cancel takes them back', async () => {
    const screen = await openProfile()
    screen.editprofile()
    screen.CurrentUser.endUserName = 'Alma Moss'
    // This address is taken by another account in the town, so the save is refused with a text of
    // its own.
    screen.CurrentUser.endUserEmailAddr = 'basil@example.com'
    await screen.saveprofile()
    expect(told).toEqual(['This e-mail address belongs to another account.'])
    expect([screen.CurrentUser.endUserName, user()!.endUserName, screen.editing]).toEqual([
      'Alma Moss',
      'Alma Rolle',
      true,
    ])
    screen.cancelprofile()
    // Saving the radius after the cancel proves that the typed name and e-mail are really gone.
    // Had they stayed in the record, this save would have carried them along.
    screen.CurrentUser.radius = 'ALL'
    await screen.update()
    expect(alma()).toMatchObject({ endUserName: 'Alma Rolle', endUserEmailAddr: 'alma@example.com', radius: 'ALL' })
  })

  test('are kept by a save of something else that is sent before their own reply has come', async () => {
    const screen = await openProfile()
    screen.editprofile()
    Object.assign(screen.CurrentUser, { endUserName: 'Alma Moss', radius: 'ALL' })
    // Holds back one PUT, so the two saves overlap. If the second were built from the record as it
    // was before the first, it would put the name back to 'Alma Rolle'.
    town.faults.push({ match: 'PUT', delay: 20, times: 1 })
    await Promise.all([screen.saveprofile(), screen.update()])
    expect(alma()).toMatchObject({ endUserName: 'Alma Moss', radius: 'ALL' })
  })

  // Both ends of the range are inclusive: 1900 and the current year pass, 1899 and next year do
  // not. The upper end comes from the clock, so the rows do not age.
  test.each([
    [new Date().getFullYear(), false],
    [new Date().getFullYear() + 1, true],
    [1900, false],
    [1899, true],
  ])('a year of birth of %s is wrong: %s', async (year, wrong) => {
    const screen = await openProfile()
    screen.CurrentUser.year = year
    await screen.saveprofile()
    expect(!!screen.errors?.year).toBe(wrong)
  })
})

describe('what another phone has changed meanwhile', () => {
  // Written straight into the town's record after the screen has loaded, so the screen holds an
  // older copy. A save that sent that copy whole would undo these four fields.
  const elsewhere = { endUserEmailAddr: 'alma@example.org', address: '7 Hill Road', city: 'Freeport', gender: 'Female' }

  // `as const` keeps 'update' and 'saveprofile' as literal types, which lets `screen[save]` be
  // called as a method.
  test.each([
    ['the radius', { radius: 'ALL' }, 'update'],
    ['the name', { endUserName: 'Alma Moss' }, 'saveprofile'],
  ] as const)('stays when %s is saved here, and is on show then', async (_, change, save) => {
    const screen = await openProfile()
    Object.assign(alma(), elsewhere)
    Object.assign(screen.CurrentUser, change)
    await screen[save]()
    for (const record of [alma(), user(), screen.CurrentUser]) expect(record).toMatchObject({ ...elsewhere, ...change })
  })

  // The first change comes before editing begins and must appear in the form; the second comes
  // after and must not. The saved home is therefore '7 Hill Road', Freeport with the typed postal
  // code, not a blend with '12 Bay Street', Nassau.
  test('is where the home is edited from, and does not mix with it once that has begun', async () => {
    const screen = await openProfile()
    Object.assign(alma(), elsewhere)
    screen.edithomelocation()
    await settled()
    Object.assign(alma(), { address: '12 Bay Street', city: 'Nassau' })
    screen.CurrentUser.postalcode = 'F-42'
    await screen.savehomelocation()
    expect(alma()).toMatchObject({ ...elsewhere, postalcode: 'F-42' })
  })

  test('is not risked: a change is not sent while the record cannot be loaded', async () => {
    const screen = await openProfile()
    // Fails the loading of the record that comes before a save. The user gets one message and no
    // PUT goes out, since sending without the fresh record could overwrite another phone's change.
    town.faults.push({ match: 'u1/mobile', fail: 'offline' })
    screen.CurrentUser.endUserName = 'Alma Moss'
    await screen.saveprofile()
    expect([told.length, town.calls.join()]).toEqual([1, expect.not.stringContaining('PUT')])
  })
})

test.each(['offline', 500] as const)(
  'a change whose answer was lost (%s) is looked up, and not told as failed',
  async (fail) => {
    const screen = await openProfile()
    screen.editprofile()
    screen.CurrentUser.endUserName = 'Alma Moss '
    // With `done` the town carries the change out and just the answer is lost. The screen has to
    // look the record up, find the trimmed 'Alma Moss' there, and close the form without a
    // message.
    town.faults.push({ match: 'PUT', fail, done: true })
    await screen.saveprofile()
    expect([told, screen.editing, user()!.endUserName]).toEqual([[], false, 'Alma Moss'])
  },
)

test('a radius that was not saved goes back, with the text about the radius all the same', async () => {
  const screen = await openProfile()
  town.faults.push({ match: 'PUT', fail: 'offline' })
  screen.CurrentUser.radius = '5.00 Miles'
  await screen.update()
  await settled()
  expect(screen.CurrentUser.radius).toBe('100.00 Miles')
  // One text is about the failed save and one about the radius. Their order is left open, hence
  // the check by content.
  expect(told).toHaveLength(2)
  expect(told).toContain(town.town.texts.MessageforRadiusofInterest)
})

test('of two radiuses that are saved slowly the later one shows all the time, also on a profile opened since', async () => {
  const screen = await openProfile()
  town.faults.push({ match: 'PUT', delay: 20 })
  // Both saves start without waiting for each other, first '5.00 Miles', then 'ALL', and both PUTs
  // are slow. When the first one finishes, its answer must not bring '5.00 Miles' back on show.
  const saved = ['5.00 Miles', 'ALL'].map((radius) => {
    screen.CurrentUser.radius = radius
    return screen.update()
  })
  const { screen: next } = openScreen(profile)
  await saved[0]
  expect(screen.CurrentUser.radius).toBe('ALL')
  await saved[1]
  expect([screen.CurrentUser.radius, next.CurrentUser.radius]).toEqual(['ALL', 'ALL'])
})

describe('the home location', () => {
  const street = { address: '12 Bay Street', city: 'Nassau', position: [25, -77] as [number, number] }
  // Runs after the outer hook, so it changes the new town's record, and before a test opens the
  // profile, so the screen loads this address.
  beforeEach(() => Object.assign(alma(), street))

  test('follows the device once the user agrees; cancel keeps the address', async () => {
    const screen = await openProfile()
    await screen.changeTick(true)
    // Without consent the box stays unticked and nothing is sent.
    expect([screen.livesHere, town.calls]).toEqual([false, []])

    answerDialogs(true)
    await screen.changeTick(true)
    // Agreeing saves the device's position but leaves the address in the town alone. Just the form
    // shows it blank, which is why cancel can bring '12 Bay Street' back.
    expect(alma()).toMatchObject({ address: '12 Bay Street', position: [nassau.latitude, nassau.longitude] })
    expect(screen.CurrentUser.address).toBe('')
    screen.cancelhomelocation()
    expect([screen.livesHere, screen.editingHome, screen.CurrentUser.address]).toEqual([false, false, '12 Bay Street'])
  })

  test('is where the device is when the box is ticked, not where the screen was opened', async () => {
    const screen = await openProfile()
    let found: (fix: typeof nassau) => void = () => {}
    // Set after the profile has opened, so a position found on opening cannot serve here. The test
    // answers the request itself through `found`.
    position.current = () => new Promise((resolve) => (found = resolve))
    answerDialogs(true)
    const ticking = screen.changeTick(true)
    // Gives the dialog time to be answered and the position to be asked for; until then `found` is
    // still the empty function.
    await settled()
    expect([screen.locating.on, alma().position]).toEqual([true, street.position])
    found({ ...nassau, latitude: 26.5 })
    await ticking
    expect(alma().position).toEqual([26.5, nassau.longitude])
  })

  test('stays as it was while the device has not been located', async () => {
    // Replaced before the profile opens, so neither a single request nor the watch ever yields a
    // position. The tick is then withdrawn and the old position kept.
    Object.assign(position, { current: () => Promise.reject(new Error()), watch: () => () => {} })
    const screen = await openProfile()
    told = answerDialogs(true)
    await screen.changeTick(true)
    expect([told.length, screen.livesHere, alma().position]).toEqual([1, false, street.position])
  })

  test('can be typed anew, and stays open when it was not saved', async () => {
    const screen = await openProfile()
    screen.edithomelocation()
    screen.CurrentUser.address = '1 West Street'
    // `times: 1` fails the first save and lets the second through, without the address being typed
    // again.
    town.faults.push({ match: 'PUT', fail: 500, times: 1 })
    await screen.savehomelocation()
    expect([screen.editingHome, alma().address]).toEqual([true, '12 Bay Street'])
    await screen.savehomelocation()
    expect([screen.editingHome, alma().address, alma().city]).toEqual([false, '1 West Street', 'Nassau'])
    // the old address lay there
    expect(alma().position).toEqual([0, 0])
  })
})

// The answers are functions because the dialog they act on exists only once the test is running.
// Going back closes the dialog and leaves the user on the profile.
test.each([
  ['its button leads home', () => openDialogs[0]!.close('OK'), 'categories'],
  ['back stays on the profile', () => pressBack(), 'profile'],
])('a suspended user is told so: %s', async (_, answer, state) => {
  alma().endUserstatus = 'inActive'
  const screen = await openProfile()
  expect([screen.Userstatuss, openDialogs[0]?.message?.html]).toEqual(['Suspension', town.town.texts.endUserStatus])
  void answer()
  await settled()
  expect([current.name, openDialogs.length, preferences.ChannelEmail]).toEqual([state, 0, ''])
})

describe('identity documents', () => {
  const texts = { name: 'Alma Rolle', documentType: 'Passport', documentIdNumber: 'B1', country: 'Bahamas' }
  const filed = () => town.town.documents.find(({ endUserId }) => endUserId === 'u1')
  // Uploads are kept under the last part of their path, so 'a/b/c' is looked up as 'c'.
  const pictureOf = (path = '') => town.town.uploads.get(path.split('/').pop()!)
  let picked: Date | undefined

  beforeEach(() => {
    camera.takePicture = vi.fn(async () => 'cGljdHVyZQ==')
    // Months count from 0, so this is 7 March 2021, which the new form shows as 7/3/2021.
    picked = new Date(2021, 2, 7)
  })

  async function openDocuments({ known = false } = {}) {
    // Has to happen before the screen opens, because loading decides `hasRecord`.
    if (!known) town.town.documents = []
    const { screen } = openScreen(documents)
    await settled()
    return screen
  }
  async function pick(screen: Awaited<ReturnType<typeof openDocuments>>, field: 'documentIssueDate') {
    const choice = screen.calender(field, 'Issued on')
    // The choice ends when its dialog is closed, so awaiting `choice` before this line would hang.
    openDialogs.at(-1)!.close(picked)
    await choice
  }

  test('are handed in with photo and dates; what was not given is left out', async () => {
    const screen = await openDocuments()
    expect(screen.hasRecord).toBe(false)
    screen.kycformaa()
    Object.assign(screen.form.texts, texts)
    await pick(screen, 'documentIssueDate')
    expect(screen.form.days.documentIssueDate!.text).toBe('7/3/2021')
    await screen.takePhoto('documentImage', 'camera')
    // Spied on after the photo is taken, so that the first recorded call is the submission. The
    // request still goes through to the town.
    const sent = vi.spyOn(globalThis, 'fetch')
    await screen.submit()
    const body = JSON.parse(sent.mock.calls[0]![1]!.body as string) as object
    expect(Object.keys(body)).toEqual(
      expect.not.arrayContaining(['documentExpirationDate', 'kycSelfieImg', 'supDocumentImage']),
    )
    // The town keeps dates in seconds, while `getTime` gives milliseconds.
    expect(filed()).toMatchObject({ ...texts, documentIssueDate: picked!.getTime() / 1000 })
    expect(pictureOf(filed()!.kycImage.filePath)).toBe('cGljdHVyZQ==')
    expect(told).toEqual(['Thank you. We will look at your documents soon.'])
    await settled()
    expect([screen.open, screen.hasRecord, context.kycstatus]).toEqual(['none', true, 'pending'])
  })

  test('are not asked for anew while it is unknown whether they were handed in', async () => {
    town.faults.push({ match: 'kycInformation/u1', fail: 'offline', times: 1 })
    const screen = await openDocuments({ known: true })
    expect(screen.failed).toBe(true)
    await screen.load()
    expect([screen.failed, screen.hasRecord]).toEqual([false, true])
  })

  test('need every field or a photo, and the form survives a failure', async () => {
    const screen = await openDocuments()
    screen.kycformaa()
    screen.form.texts.name = 'Alma'
    await screen.submit()
    expect([told, filed()]).toEqual([['please enter all mandatory fields'], undefined])
    // A photo is enough where fields are missing: the same form with nothing but a name is now
    // accepted.
    await screen.takePhoto('documentImage', 'library')
    town.faults.push({ match: 'POST', fail: 500, times: 1 })
    const opened = current.opened
    await screen.submit()
    expect([screen.open, screen.form.texts.name, current.opened]).toEqual(['create', 'Alma', opened])
    await screen.submit()
    expect(filed()).toMatchObject({ name: 'Alma' })
  })

  test('rest while they are on their way, also where the screen has opened again', async () => {
    const screen = await openDocuments()
    screen.kycformaa()
    await screen.takePhoto('documentImage', 'library')
    town.faults.push({ match: 'POST', delay: 20, times: 1 })
    const sending = screen.submit()
    const { screen: next } = openScreen(documents)
    // The second screen was opened while the first was sending and is busy too, so the same
    // documents cannot be handed in twice from there.
    expect([screen.busy, next.busy]).toEqual([true, true])
    await sending
    await settled()
    expect([next.busy, next.hasRecord]).toEqual([false, true])
  })

  test('forget what was picked when the form is reset', async () => {
    const screen = await openDocuments()
    screen.kycformaa()
    await pick(screen, 'documentIssueDate')
    screen.Reset()
    // Without a photo the nearly empty form would be refused, and nothing would show whether the
    // picked date was forgotten.
    await screen.takePhoto('documentImage', 'library')
    await screen.submit()
    expect(filed()!.documentIssueDate).toBeUndefined()
  })

  test('that are known open after a notice, and keep every picture that is not replaced', async () => {
    const screen = await openDocuments({ known: true })
    // A copy, so that the fields can still be compared once the submission has changed the record.
    const before = { ...filed()! }
    await screen.kycformupdatessservice()
    // The notice was not agreed to, so the update form stays closed.
    expect([screen.open, told.length]).toEqual(['none', 1])
    told = answerDialogs(true)
    await screen.kycformupdatessservice()
    expect([screen.open, screen.form.days.documentIssueDate!.text]).toEqual(['update', '3/7/2021'])
    await screen.takePhoto('supDocumentImage', 'library')
    Object.assign(screen.form.texts, { documentIdNumber: 'B2', supdocumentType: 'others', textdocumenttype: 'Letter' })
    await screen.submit()
    expect(filed()).toMatchObject({
      documentIdNumber: 'B2',
      documentIssueDate: before.documentIssueDate,
      kycImage: before.kycImage,
      kycSelfieImage: before.kycSelfieImage,
      supcumentIssueDate: 0,
      textdocumenttype: 'Letter',
    })
    expect(pictureOf(filed()!.supplementalDocumentImg.filePath)).toBe('cGljdHVyZQ==')
  })
})
