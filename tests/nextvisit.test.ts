/*
 * Checks that a change whose saving is still under way when its screen is left is neither lost nor
 * overwritten on the next visit. Each case in `cases` names the call to slow down, a first and a
 * next visit, a way to read the outcome and the expected value; one test body runs them all. The
 * helpers open a screen and begin an action without waiting for it to be saved. They also point
 * the shared `shown` at the newest screen, so the outcome is read from the last visit.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { Sandbox } from '../sandbox/server'
import { documents } from '../src/areas/account/documents'
import { profile } from '../src/areas/account/profile'
import { settings } from '../src/areas/account/settings'
import { myhomescreen } from '../src/areas/categories/myhomescreen'
import { addresses } from '../src/areas/ecommerce/addresses'
import { editaddress } from '../src/areas/ecommerce/editaddress'
import { folder } from '../src/areas/ecommerce/folder'
import { folders } from '../src/areas/ecommerce/folders'
import { go } from '../src/shell/go'
import { answerDialogs, openTown, show } from './town'

const companyid = 'k28'
let town: Sandbox
/**
 * A function, because the town is replaced before each test and a stored user would belong to an
 * old one.
 */
const alma = () => town.town.people[0]!.user

/** What the screen on show has */
let shown: () => unknown
async function home() {
  await go('Homecategories')
  const screen = show(myhomescreen)
  // Replaced on each visit and read late, so a case sees the tiles of the second screen, not those
  // of the first.
  shown = () => screen.tiles.map(({ categoryName }) => categoryName)
  await vi.waitUntil(() => screen.data)
  const named = (name: string) => screen.data!.find(({ categoryName }) => categoryName === name)!
  return {
    pick: (name: string) => screen.filteredItems1(named(name)),
    look: (name: string) => screen.CategoryOnClick(named(name)),
  }
}
async function set(label: string) {
  await go('settings')
  const screen = show(settings)
  // The promise is dropped on purpose: waiting would finish the save before the next visit begins.
  void screen.Change(screen.offered.find((item) => item.label === label)!)
}
/**
 * The two visits change different fields. The second save must not bring back the old name, even
 * though the first was still on its way when the profile opened again.
 */
async function edit(fields: object) {
  await go('profile')
  const screen = show(profile)
  screen.editprofile()
  Object.assign(screen.CurrentUser, fields)
  void screen.saveprofile()
}
async function openDocuments() {
  await go('profile')
  const screen = show(documents)
  // The record counts only once loading is over, so a half-loaded screen is not taken for a
  // result.
  shown = () => !screen.loading.on && screen.hasRecord
  await vi.waitUntil(() => !screen.loading.on)
  return screen
}
/**
 * Returns before the list has come. A visit that needs an entry of it has to wait for `data`
 * itself.
 */
async function openAddresses() {
  await go('mcommaddresslist', { companyid })
  const { list } = show(addresses)
  shown = () => list.data?.map(({ userName }) => userName)
  return list
}
async function openFolders() {
  await go('wishlistfolder', { companyid })
  const screen = show(folders)
  shown = () => screen.folders?.map(({ folderName }) => folderName)
  await vi.waitUntil(() => screen.folders)
  return screen
}
async function openFolder() {
  // The id is read from the town at the time of the call, so the folder must have been put there
  // beforehand.
  await go('wishlist', { companyid, folder: town.town.folders[0]!.id })
  const screen = show(folder)
  shown = () => screen.loads && screen.wishes.length
  await vi.waitUntil(() => screen.loads)
  return screen
}

/**
 * A visit resolves once its action has begun, not when it is saved; the cases rely on that gap.
 */
type Visit = () => Promise<unknown>
/** The call that is slow, what is begun on a first visit and done on the next, and what there is in the end. */
const cases: Record<string, [slow: string, first: Visit, next: Visit, left: () => unknown, expected: unknown]> = {
  'a picked category': [
    'POST /kelvora/api/v1.0/mobileappext/WebCategories/endUserSelected',
    async () => void (await home()).pick('Banks'),
    async () => void (await home()).pick('Hotels'),
    () => town.town.picks.get('u1'),
    ['c2', 'c5'],
  ],
  'a picked category, on show': [
    'POST /kelvora/api/v1.0/mobileappext/WebCategories/endUserSelected',
    async () => void (await home()).pick('Banks'),
    home,
    () => shown(),
    ['Banks'],
  ],
  'a viewed category': [
    'POST /kelvora/api/v1.0/mobileappext/WebCategories/endUserRecently',
    async () => void (await home()).look('Banks'),
    async () => void (await home()).look('Hotels'),
    () => town.town.views.get('u1')?.map(({ categoryId }) => categoryId),
    ['c5', 'c2'],
  ],
  'a setting': [
    'campaignOptFlag',
    () => set('Campaigns'),
    () => set('Surveys'),
    () => [alma().endUserCampaignOptFlag, alma().endUserSurveyOptFlag],
    [false, false],
  ],
  'a name': [
    'PUT',
    () => edit({ endUserName: 'Alma Moss' }),
    () => edit({ year: 1990 }),
    () => [alma().endUserName, alma().year],
    ['Alma Moss', 1990],
  ],
  'a document': [
    'POST /kelvora/api/v1.0/mobileApp/endUser/kyc',
    async () => {
      // Emptied first, so that a record on the next visit can only come from this submission.
      town.town.documents = []
      const screen = await openDocuments()
      screen.kycformaa()
      screen.form.photos.documentImage = 'data:image/jpeg;base64,cGljdHVyZQ=='
      void screen.submit()
    },
    openDocuments,
    () => shown(),
    true,
  ],
  'an address': [
    'PUT',
    async () => {
      // Gives the address to u1, the user the town is opened for, before the list is asked for.
      Object.assign(town.town.addresses[0]!, { endUserId: 'u1' })
      const list = await openAddresses()
      await vi.waitUntil(() => list.data)
      // The edit screen is handed the address itself, which is why the list had to be loaded
      // first.
      await go('mcommaddressedit', { companyid, addressID: 'A1', address: list.data![0]! })
      const screen = show(editaddress)!
      screen.form.userName = 'Alma Moss'
      void screen.save()
    },
    openAddresses,
    () => shown(),
    ['Alma Moss'],
  ],
  'a new wishlist': [
    'createWishlistFolder',
    async () => {
      const screen = await openFolders()
      screen.form.name = 'Beach'
      void screen.create()
    },
    openFolders,
    () => shown(),
    ['Beach'],
  ],
  'a wish that is taken away': [
    'DELETE',
    async () => {
      const wishes = [{ wishListId: 'w1', productId: 'k28p3', quantity: 3, attributes: [] }]
      const own = { userId: 'u1', companyId: companyid, folderType: 'Family', createdBy: 'own', status: 'approved' }
      // The folder holds a single wish, so taking it away must leave 0.
      town.town.folders = [{ ...own, id: 'f1', folderName: 'Gifts', wishes }]
      const screen = await openFolder()
      void screen.deletewishlistitem(screen.wishes[0]!)
    },
    openFolder,
    () => shown(),
    0,
  ],
}

beforeEach(async () => {
  town = await openTown({ as: 'u1' })
  answerDialogs(true, true)
})

test.each(Object.entries(cases))(
  'what is still being saved when its screen closes is there on the next visit: %s',
  async (_, [match, first, next, left, expected]) => {
    // Only the first matching call is slowed, so a save of the second visit could overtake it by
    // up to 150 ms.
    town.faults.push({ match, delay: 150, times: 1 })
    await first()
    // Waits until the slow call has used up its entry. If the next visit began earlier, its own
    // call could be the one that is delayed.
    await vi.waitUntil(() => town.faults[0]!.times === 0)
    await next()
    await expect.poll(left).toEqual(expected)
    // the slow call may come last
    await new Promise((resolve) => setTimeout(resolve, 200))
    // Checked again after 200 ms, longer than the delay, so a late first save that overwrote the
    // newer state would show. For the picked categories, c2 and c5 must both still be there, in
    // that order.
    expect(left()).toEqual(expected)
  },
)
