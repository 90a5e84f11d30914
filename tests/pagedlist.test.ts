/*
 * Checks how `pagedList` fetches, ends, empties and renews its rows, and what is logged when a
 * request fails. The requests are plain functions that make rows with `rows`, so a test decides
 * how full a page is and when a reply fails. `open` starts a list with a word, `next` adds a page
 * as a touch of the list's end would, and `again` renews the pages that are there.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { RequestFailed } from '../src/services/http'
import { loaded } from '../src/shell/screen'
import { pagedList } from '../src/ui/pagedlist'
import { openTown } from './town'

beforeEach(() => openTown())
const rows = (count: number) => Array.from({ length: count }, (_, id) => ({ id }))

// The request ignores the page number, so a needless second request would add the same rows again
// and raise the count. 200 rows are fewer than an infinite limit and 50 fewer than 150; a full
// page of 150 ends the list because the total is reached.
test.each([
  ['when it came whole', Infinity, undefined, 200],
  ['with a page that is not full', 150, undefined, 50],
  ['when all are there', 150, 150, 150],
])('a list ends %s, and a touch brings nothing twice', async (_, limit, total, count) => {
  const list = pagedList({ request: async () => rows(count), limit, total: () => total })
  await list.open('all')
  await list.next()
  expect([list.ended, list.shown.length]).toEqual([true, count])
})

test('a fault in the code is logged as it is, but nothing of what a server said', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const fault = new TypeError('rows.map is not a function')
  const refusal = new RequestFailed(403, { message: 'Your PIN is 1234' })
  for (const reason of [fault, refusal]) {
    await loaded(() => Promise.reject(reason)).load()
    await pagedList({ request: () => Promise.reject(reason) }).open('all')
  }
  // Both ways of loading log each reason, and the set folds equal ones together. The error of the
  // server is cut down to its status, so its message never gets into the log.
  const reasons = new Set(logged.mock.calls.map(([, reason]) => reason as unknown))
  expect([...reasons]).toEqual([fault, 'the server answered 403'])
  logged.mockRestore()
})

test('a list whose last page is full ends with the empty one after it', async () => {
  const pages: number[] = []
  const request = async (_: string, page: number) => (pages.push(page), rows(page < 2 ? 10 : 0))
  const list = pagedList({ request, limit: 10 })
  await list.open('all')
  for (let touch = 0; touch < 4; touch++) await list.next()
  // Pages 0 and 1 are full with ten rows, so page 2 has to be asked for and comes empty. The
  // remaining touches send no request.
  expect([pages, list.shown.length]).toEqual([[0, 1, 2], 20])
})

test('a search that failed leaves nothing of the one before, and an emptied list gets no late reply', async () => {
  const list = pagedList({ request: async (word: string) => (word ? rows(3) : Promise.reject(new Error())) })
  await list.open('first')
  await list.open('')
  expect([list.failed, list.shown]).toEqual([true, []])
  void list.open('late')
  // The reply to `late` is still under way here. The timer below gives it time to arrive, and the
  // list must ignore it.
  list.empty()
  await new Promise((resolve) => setTimeout(resolve))
  expect(list).toMatchObject({ failed: false, loading: false, page: 0, shown: [] })
})

test('all pages that are there are asked for again, and stay until the new ones have come; if none come, they go', async () => {
  let age = 'old'
  const request = async (_: string, page: number) => {
    if (age === 'lost') throw new Error()
    return rows(page < 2 ? 10 : 5).map(({ id }) => ({ id: `${age}${page}.${id}` }))
  }
  const list = pagedList({ request, limit: 10 })
  await list.open('all')
  await list.next()
  const shown = () => [list.page, list.shown.length, list.shown.at(-1)?.id, list.ended]
  age = 'new'
  const asked = list.again()
  // Checked before `asked` is awaited: the old rows still stand, the last being row 9 of page 1.
  expect([list.renewing, ...shown()]).toEqual([true, 2, 20, 'old1.9', false])
  await asked
  expect(shown()).toEqual([2, 20, 'new1.9', false])
  const [row] = list.shown
  // a page that is under way belongs to the old ones
  void list.next()
  await list.again()
  await list.next()
  expect(shown()).toEqual([3, 25, 'new2.4', true])
  // what has not changed stays as it is on the screen
  expect(list.shown[0]).toBe(row)
  age = 'lost'
  await list.again()
  expect([list.failed, list.page, list.shown]).toEqual([true, 0, []])
  age = 'back'
  // A failed renewal leaves page 0, yet one touch brings back all three pages, 10 + 10 + 5 rows.
  await list.next()
  expect(shown()).toEqual([3, 25, 'back2.4', true])
})
