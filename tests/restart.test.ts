/*
 * Checks when the app offers to start again after one of its files was lost. `offerRestarts` is
 * set up once for the whole run; the tests then report a loss through `loseFile` and raise
 * 'notOpened', the event upon which the offer may come.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { Sandbox } from '../sandbox/server'
import { followLink } from '../src/links/followlink'
import { page } from '../src/platform/page'
import { openMessage } from '../src/shell/dialogs'
import { raise } from '../src/shell/events'
import { go } from '../src/shell/go'
import { offerRestarts } from '../src/shell/restart'
import { settle } from '../src/shell/settle'
import { answerDialogs, openTown } from './town'

let loseFile = () => {}
// Must precede `offerRestarts`, whose callback it catches in `loseFile`.
page.onFileLost = (tell) => (loseFile = tell)
offerRestarts()

let town: Sandbox
let told: string[]
beforeEach(async () => {
  town = await openTown({ as: 'u1' })
  await go('categories')
  // These three allow a restart: the page is served and nobody touches it. A later row spoils one
  // condition.
  page.loadAgain = vi.fn()
  page.isServed = async () => true
  page.watchHands = () => () => false
  told = answerDialogs(true)
})

test('a restart is offered only once a file was lost, and never because the server has failed', async () => {
  // No file has been lost yet, so the event alone offers nothing.
  await raise('notOpened')
  expect(told).toEqual([])
  loseFile()
  town.faults.push({ match: 'commCustId/k6', fail: 500 })
  await followLink('internal', "mcommercedashboard-({'c':'k6'})")
  expect(told).toHaveLength(1)
  await raise('notOpened')
  expect(told.at(-1)).toContain('Kelvora has to start again')
  expect(page.loadAgain).toHaveBeenCalledOnce()
})

test.each<[string, () => unknown]>([
  ['the page could not be loaded again', () => (page.isServed = async () => false)],
  ['somebody types or taps on', () => (page.watchHands = () => () => true)],
  ['a dialog is open', () => openMessage({ html: 'Really?' })],
  ['the user has gone on meanwhile', () => (page.isServed = async () => go('termsconditions'))],
  // stays so for all that follows
  ['a payment is under way', () => settle(() => new Promise(() => {}), vi.fn(), { sent: {}, isDone: () => true })],
])('no restart is offered while %s', async (_, arrange) => {
  loseFile()
  // Not awaited, since the open dialog and the unfinished payment would hold the test up for good.
  void arrange()
  await raise('notOpened')
  expect(told).toEqual([])
})
