/*
 * Runs the same tests for coupons and for advertisements, with a table holding what differs
 * between them. The helpers build on each other: start opens the town and the list of senders,
 * openGrid shows one sender's items, and openFull taps one of them and hands over to shown.
 * Screens are opened by hand after each move, because going somewhere merely changes the current
 * screen. The clock is faked, so replies arrive when pass moves it.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import type { Sandbox } from '../sandbox/server'
import { receiveCoupon, type TownCoupon } from '../sandbox/town/coupons'
import { fullview } from '../src/areas/coupons/fullview'
import { grid } from '../src/areas/coupons/grid'
import { senders } from '../src/areas/coupons/senders'
import { inAppBrowser } from '../src/platform/browser'
import { followLink } from '../src/links/followlink'
import { couponservice } from '../src/services/couponservice'
import { flurryService } from '../src/services/flurryservice'
import { pressBack } from '../src/shell/back'
import { context } from '../src/shell/context'
import { current, go, stepBack } from '../src/shell/go'
import { preferences } from '../src/shell/preferences'
import { refreshDeviceToken, registerDeviceRecord } from '../src/shell/session'
import { answerDialogs, nassau, openScreen, openTown } from './town'

let town: Sandbox
const pass = (milliseconds = 50) => vi.advanceTimersByTimeAsync(milliseconds)
beforeEach(() => void vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

/**
 * The constant assertion keeps the literal types, which lets variant serve as a key of
 * preferences. The double spaces are part of the texts expected.
 */
const kinds = [
  {
    type: 'SC',
    called: 'staticCoupon',
    ask: couponservice.getAllCouponsData,
    event: 'My Coupons',
    list: 'coupons',
    sent: 'custcoupons',
    full: 'custfullcoupon',
    variant: 'CouponsCustPageCommcustDetails',
    rows: ['Platform Coupons 2', 'Conch Corner 3', 'Goat Pepper Grill 3'],
    title: 'Conch Corner Coupons',
    platform: 'Platform Coupons',
    /** How what came at the same time is ordered, given the order of the reply */
    tied: ['b', 'a'],
    noPage: 'No redirection link exist for this Coupon',
  },
  {
    type: 'GC',
    called: 'graphicCoupon',
    ask: couponservice.getAllGraphicNotificationsData,
    event: 'My  Advertisements',
    list: 'mygraphiccoupons',
    sent: 'custgraphiccoupons',
    full: 'custfullgraphiccoupon',
    variant: 'AdvertisementCustPageCommcustDetails',
    rows: ['Platform Advertisements 2', 'Conch Corner 2', 'Rushin Parade Company 2'],
    title: 'Conch Corner  Advertisements',
    platform: 'Platform Advertisements',
    tied: ['a', 'b'],
    noPage: 'No redirection link exist for this Advertisement',
  },
] as const

describe.each(kinds)('$platform and those of companies', (kind) => {
  // Without a user the device first gets a record and a fresh token, and only then is the list
  // opened.
  async function start(as?: string) {
    town = await openTown({ as })
    if (!as) await refreshDeviceToken((await registerDeviceRecord(null)).id)
    await go(kind.list)
  }
  async function openGrid(ID = 'k1', custName = 'Conch Corner') {
    await go(kind.sent, { ID, custName })
    const { screen } = openScreen(grid)
    await pass()
    return screen
  }
  // The sender is handed on to openGrid; left out, it is Conch Corner.
  async function openFull(place = 0, ...sender: string[]) {
    const screen = await openGrid(...sender)
    await screen.open(screen.coupons![place]!, place)
    return shown()
  }
  /** The full view as it opens or is stepped back to, and the picture on show. */
  async function shown() {
    const { screen } = openScreen(fullview)
    await pass()
    return { screen, slide: screen.slides![screen.view.place ?? 0]! }
  }
  // Stamped with the faked time in seconds, so it counts as newly received unless a test says
  // otherwise. The title doubles as the coupon's id.
  const arrives = (title: string, more: Partial<TownCoupon> = {}) =>
    receiveCoupon(town.town, 'u1', {
      type: kind.type,
      commCustId: 'k1',
      commCustName: 'Conch Corner',
      couponId: title,
      title,
      couponURL: '',
      receivedDtTime: Date.now() / 1000,
      ...more,
    })
  // Counts the calls of this kind so far; tests compare it with an earlier count.
  const calls = () => town.calls.filter((call) => call.includes(kind.called)).length

  test('stand under their senders, and lead to the list of one', async () => {
    await start('u1')
    const { screen } = openScreen(senders)
    await pass()
    expect(screen.senders.map(({ name, count }) => `${name} ${count}`)).toEqual(kind.rows)
    await screen.open(screen.senders[1]!)
    expect(current).toMatchObject({ name: kind.sent, params: { ID: 'k1', custName: 'Conch Corner' } })
    // Somebody signed in as u1 may not read what belongs to u2.
    await expect(kind.ask('u2')).rejects.toThrow('403')
  })

  // The page joins user id, name and sender. For a visitor the device takes the place of the user,
  // and no sender is added.
  test.each([
    ['u1--Alma Rolle--Conch Corner', 'u1'],
    ['test-device--Not Registered', undefined],
  ])('are counted as "%s" when the list of a sender opens', async (page, as) => {
    const counted = vi.spyOn(flurryService, 'logEvent')
    await start(as)
    const { screen } = openScreen(senders)
    await pass(1100)
    await screen.open(screen.senders[1]!)
    expect(counted).toHaveBeenLastCalledWith(kind.event, { page })
  })

  test('are asked for once more for visitors, whose device may be new to the server', async () => {
    await start()
    const before = calls()
    const { screen } = openScreen(senders)
    await pass(10)
    expect([screen.senders.length, calls()]).toEqual([3, before + 1])
    // Ten seconds later there has been exactly one further call, and its reply replaces the rows
    // instead of doubling them.
    await pass(10_000)
    expect([screen.senders.length, calls()]).toEqual([3, before + 2])
  })

  test('can be asked for again after a failure, and say when there are none', async () => {
    await start('u1')
    // Fails a single call, so that loading by hand succeeds. A failure must not be reported as an
    // empty list.
    town.faults.push({ match: kind.called, fail: 500, times: 1 })
    const screen = await openGrid('k9', 'Turquoise Credit Union')
    expect([screen.failed, screen.none]).toEqual([true, false])
    await screen.load()
    expect([screen.failed, screen.none]).toEqual([false, expect.stringMatching(/^No \w+ Found$/)])
  })

  test('stand with the newest first under a title that names the sender', async () => {
    await start('u1')
    // Five seconds after the start of 1970 is older than the rest, so these two end up last, where
    // only the rule for ties decides between them.
    arrives('a', { receivedDtTime: 5 })
    arrives('b', { receivedDtTime: 5 })
    const screen = await openGrid()
    expect(screen.coupons!.slice(-2).map(({ title }) => title)).toEqual(kind.tied)
    // Under 'all' the given name is the title; without a name the second word of the platform's
    // title remains.
    const titles = [screen, await openGrid('all', kind.platform), await openGrid('all', '')].map(({ title }) => title)
    expect(titles).toEqual([kind.title, kind.platform, kind.platform.split(' ')[1]])
  })

  test('open at the one that was tapped, and again after newer ones have come or others were opened', async () => {
    await start('u1')
    const { slide, screen } = await openFull(1)
    expect(slide.alt).toBe(kind.type === 'SC' ? 'Free fritters' : 'Sunset music')
    // Acts as if the user had moved on to the first picture, which is the one to find again after
    // stepping back.
    screen.view.place = 0
    await screen.openCompany(slide)
    arrives('new')
    expect((await openFull(0, 'all')).slide.alt).not.toBe('new')
    // Back through the second list and the company's page to the first full view. It must still
    // show its own first picture, although a newer coupon of that company has arrived meanwhile.
    for (const name of [kind.sent, 'advancecustomerdetails', kind.full]) {
      stepBack()
      await pass()
      expect(current.name).toBe(name)
    }
    expect((await shown()).slide.alt).toBe(kind.type === 'SC' ? 'Two for one' : 'Conch season')
  })
  test('name the page of a company, from which back leads to the list', async () => {
    await start('u1')
    const told = answerDialogs()
    const { screen, slide } = await openFull(1, 'all')
    await screen.openCompany(slide)
    expect([told, current.name]).toEqual([[kind.noPage], kind.full])

    preferences[kind.variant] = 'aroundmedetails'
    await openFull(0, 'all')
    // Empties the mark after the visit, so the second round proves that the full view remembers
    // where the company's page is.
    const openCompany = async () => {
      const view = await shown()
      await view.screen.openCompany(view.slide)
      expect(current).toMatchObject({ name: 'aroundnewcommcustdetails', params: { ID: view.slide.company.id } })
      // the company's page removes this mark
      preferences[kind.variant] = ''
    }
    await openCompany()
    stepBack()
    await pass()
    await openCompany()
    // Back from the company's page skips the full view and ends at the list, unlike stepping back.
    pressBack()
    await pass()
    expect(current).toMatchObject({ name: kind.sent, params: { ID: 'all' } })
  })

  test('have links from which back leads to the list, whatever was visited before', async () => {
    await start('u1')
    const opened = vi.spyOn(inAppBrowser, 'open').mockResolvedValue()
    const { screen } = await openFull()
    // Pretends that another company was visited last; back must still lead to k1.
    preferences.IndivudualCommcustId = 'k8'
    // maps show the place from when the view opened, which was unknown then
    expect(context.CurrentLatitude).toBe(nassau.latitude)
    await followLink('external', 'somewhere', screen.host)
    expect(opened).toHaveBeenCalledWith(expect.stringContaining('q=loc:0+0'))

    await followLink('internal', "commcustlist-({'id':'c2'})", screen.host)
    expect(current.name).toBe('commericalcustomers')
    pressBack()
    await pass()
    expect(current).toMatchObject({ name: kind.sent, params: { ID: 'k1' } })
  })

  test('close to their list, and so does what a push message has brought', async () => {
    await start('u1')
    await openFull(1)
    const data = { customerId: 'k43', customerName: 'Rushin Parade Company', couponURL: 'p.svg', scratch: 'yes' }
    const message = { ...data, type: kind.type }
    // A pushed coupon has a screen of its own, while a pushed advertisement shares the usual one.
    const pushed = kind.type === 'SC' ? 'custfullcouponGCM' : kind.full
    // Both context entries are filled, so one call serves either kind.
    await go(
      pushed,
      { ID: 'k43', custName: 'Rushin Parade Company' },
      { context: { ScData: message, GcData: message } },
    )
    expect((await shown()).slide).toMatchObject({ picture: 'p.svg', scratch: true, company: { id: 'k43' } })

    stepBack()
    await pass()
    const { screen, slide } = await shown()
    // After stepping back, nothing of the pushed message may remain in the earlier view.
    expect([slide.scratch, slide.company.id]).toEqual([undefined, 'k1'])
    screen.close()
    await pass()
    // The step of -1 shows that closing counts as going back, not as a new visit to the list.
    expect(current).toMatchObject({ name: kind.sent, steps: -1, params: { ID: 'k1' } })
  })
})
