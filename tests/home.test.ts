/*
 * Tests the home screen, the pages behind its items and the choice of country against a sandbox
 * server. The tests add faults to the sandbox and read its log of calls. Screens are opened as
 * plain functions, so the checks read their returned state and the shared `context` and
 * `preferences` instead of markup. Where a town is needed it is opened first, then the state is
 * entered, then the screen function runs. Loading continues after that, which is why many checks
 * wait. A fault has to be in place before the request it should hit.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import type { Sandbox } from '../sandbox/server'
import { userhome } from '../src/areas/categories/userhome'
import { chooseAppCountry } from '../src/areas/categories/countries'
import { sliderSize } from '../src/areas/categories/slider'
import { tabitemslist } from '../src/areas/categories/tabitemslist'
import { inAppBrowser } from '../src/platform/browser'
import { lifecycle } from '../src/platform/lifecycle'
import { followLink } from '../src/links/followlink'
import { followItem } from '../src/links/items'
import { countrySourcelist, ofCountry } from '../src/rules/countries'
import type { DashboardItem, DashboardSection } from '../src/services/records'
import { pressBack } from '../src/shell/back'
import { context } from '../src/shell/context'
import { openDialogs } from '../src/shell/dialogs'
import { current, go, stepBack } from '../src/shell/go'
import { closesOnBack } from '../src/shell/menus'
import { preferences } from '../src/shell/preferences'
import { applySections } from '../src/shell/sections'
import { user } from '../src/shell/session'
import { countryPicker, type CountryChoice } from '../src/ui/countrypicker'
import { answerDialogs, openScreen, openTown } from './town'

/**
 * A missing list counts as empty, so the footer and menu fields of `context` can be checked before
 * they are filled.
 */
const labels = (items: { lableName: string }[] = []) => items.map(({ lableName }) => lableName)
const asked = ({ calls }: Sandbox, piece: string) => calls.filter((call) => call.includes(piece))
/**
 * The countries asked for, in the order of the requests: the part between countryCode/ and /reg,
 * so countryCode/DE/reg gives 'DE'. A call without that pattern shows up as undefined.
 */
const dashboards = (sandbox: Sandbox) =>
  asked(sandbox, 'dashboardSections').map((call) => /countryCode\/(.*)\/reg/.exec(call)?.[1])

/**
 * A passed sandbox keeps its town, its faults and the calls logged so far, and `as` then has no
 * effect: the user is the one that town was opened with.
 */
async function openHome(as?: string, sandbox?: Sandbox) {
  sandbox ??= await openTown({ as })
  await go('categories')
  return { ...openScreen(userhome), sandbox }
}

/**
 * Unless `more` says otherwise, an item leads nowhere: its link type is none and it has no page
 * behind it.
 */
const item = (lableName: string, more: Partial<DashboardItem> = {}): DashboardItem => ({
  id: lableName,
  lableName,
  linkType: 'none',
  linkValue: '',
  havingSubItems: false,
  position: 1,
  ...more,
})

// comes first: homes that other tests have opened report the device too, some real seconds later
describe('what home does for the rest of the app', () => {
  // Has to run before the screen opens, since timers that are already set on the real clock are
  // not taken over. The asynchronous advance used below also lets promises settle between timers.
  beforeEach(() => void vi.useFakeTimers())
  afterEach(() => void vi.useRealTimers())
  const reports = ['pushGCMToken/endUserId/u1', 'tokenAndVersion', 'updateUUIdDetails', 'updateUUIdPlatFormDetails']

  test('reports the device of a user, also after they left, once it can get push messages', async () => {
    const sandbox = await openTown({ as: 'u1' })
    // Altered in the town's data after the town was opened; home is expected to bring the new name
    // into `user()`.
    sandbox.town.people[0]!.user.endUserName = 'Alma R.'
    const { close } = await openHome('u1', sandbox)
    close()
    await vi.advanceTimersByTimeAsync(100)
    expect(user()?.endUserName).toBe('Alma R.')
    expect(asked(sandbox, 'geoFencing')).toHaveLength(1)
    // The registration arrives only after the screen has closed. The reports must therefore
    // outlive the screen, and each goes out exactly once.
    context.REGISTEREDID = { registrationId: 'push-1' }
    await vi.advanceTimersByTimeAsync(5000)
    expect(reports.map((report) => asked(sandbox, report).length)).toEqual([1, 1, 1, 1])

    // The sandbox is the same, so its counts carry on. They stay at 1 because there is no
    // registration id to report.
    context.REGISTEREDID = { registrationId: null }
    await openHome('u1', sandbox)
    await vi.advanceTimersByTimeAsync(5000)
    expect(reports.map((report) => asked(sandbox, report).length)).toEqual([1, 1, 1, 1])
  })

  test('reads the weather for a visitor, and gives a menu that failed a second chance', async () => {
    const sandbox = await openTown()
    // Only the first request fails, so a filled menu at the end proves that a second one was made.
    sandbox.faults.push({ match: 'mobileSideBarBeforeReg', fail: 401, times: 1 })
    await openHome(undefined, sandbox)
    await vi.advanceTimersByTimeAsync(5000)
    expect(context.Weathericon).toBeTruthy()
    expect(context.SidebaarmenuBeforereg?.length).toBeGreaterThan(0)
    // For a visitor nothing but reading happens: none of the calls may use another method than
    // GET.
    expect(sandbox.calls.filter((call) => !call.startsWith('GET'))).toEqual([])
  })
})

describe('the dashboard', () => {
  test('shows what the server lays out, to visitors and users, and forgets the road that ended', async () => {
    const sandbox = await openTown()
    // Leftovers of an earlier visit to a merchant, which opening home has to reset to '' and '0'.
    Object.assign(preferences, { IndivudualCommcustId: 'k1', Counvalue: '2' })
    const { screen } = await openHome(undefined, sandbox)
    await vi.waitFor(() => expect(screen.isEmpty).toBe(false))
    expect(labels(screen.header[0])).toEqual(['Around Me', 'Search', 'Weather'])
    expect(labels(screen.content[0])).toContain('Restaurants')
    expect(labels(context.FooterdatafromsectionData)).toContain('Register')
    expect([preferences.IndivudualCommcustId, preferences.Counvalue]).toEqual(['', '0'])
    // This also proves that the menu has arrived: for a missing menu the expression would be
    // undefined, which is not false.
    expect(context.SidebaarmenuBeforereg?.some(({ Clickedtab }) => Clickedtab)).toBe(false)

    await openHome('u1')
    await vi.waitFor(() => expect(labels(context.FooterdatafromsectionData)).toContain('Profile'))
    await vi.waitFor(() =>
      expect(context.SidebaarmenuAfterreg?.filter(({ Clickedtab }) => Clickedtab)).toMatchObject([
        { redirectionLink: 'categories' },
      ]),
    )
  })

  test('only a user with a restricted wallet sees the merchants who take it', async () => {
    const sees = async (as: string) => {
      const { screen, sandbox } = await openHome(as)
      // Waits for the wallet status to be asked for as well as for the content, as the list of
      // merchants depends on both.
      await vi.waitFor(() => expect(asked(sandbox, 'restrictedWalletStatus')).toHaveLength(1))
      await vi.waitFor(() => expect(screen.isEmpty).toBe(false))
      return labels(screen.content[0]).includes('My Merchants')
    }
    expect([await sees('u1'), await sees('u4')]).toEqual([false, true])
  })

  test('puts items in their places: positions by their type, slides as sent, footers joined', async () => {
    const { screen, sandbox } = await openHome()
    // Home's own loading has to end first, or its answer could replace the sections applied below.
    await vi.waitFor(() => expect(dashboards(sandbox)).toHaveLength(1))
    await vi.waitFor(() => expect(screen.loading.on).toBe(false))
    // Positions come as strings in some sections and as numbers in others, and the footer comes in
    // two parts. The type 'dashboardheader' differs from the known one by a single small letter,
    // and its item must appear nowhere.
    const sections = [
      { sectionType: 'dasboardFooter', itemsData: [item('ten', { position: '10' })] },
      { sectionType: 'dashboardHeader', itemsData: [item('9', { position: '9' }), item('10', { position: '10' })] },
      { sectionType: 'dasboardContent', itemsData: [item('b', { position: 10 }), item('a', { position: 9 })] },
      { sectionType: 'dasboardSlider', itemsData: [item('s2', { position: 2 }), item('s1', { position: 1 })] },
      { sectionType: 'dashboardheader', itemsData: [item('unknown')] },
      { sectionType: 'dasboardFooter', itemsData: [item('half', { position: '2.5' })] },
      { sectionType: 'dasboardCircularMenu', itemsData: ['10', '9'].map((position) => item(position, { position })) },
    ]
    applySections(sections as DashboardSection[])
    // Header positions are strings and compare as text, so '10' comes before '9'. Content
    // positions are numbers, so 9 comes before 10. Slides stay as sent, 2 before 1.
    expect([screen.header, screen.content, screen.sliders].map((part) => part.map(labels))).toEqual([
      [['10', '9']],
      [['a', 'b']],
      [['s2', 's1']],
    ])
    // The two footer sections are joined in order of arrival with their positions turned into
    // numbers, and are not sorted: 10 stays before 2.5. The circular menu, also sent as strings,
    // does come out in numeric order, 9 before 10.
    expect(context.FooterdatafromsectionData?.map(({ position }) => position)).toEqual([10, 2.5])
    expect(labels(context.Footercircluarsection)).toEqual(['9', '10'])
  })

  test('says that nothing could be loaded, tries again, and later keeps what it had of the same country', async () => {
    const sandbox = await openTown()
    // Without `times` the fault lasts until the list is emptied, so every attempt up to then
    // fails.
    sandbox.faults.push({ match: 'dashboardSections', fail: 500 })
    const { screen } = await openHome(undefined, sandbox)
    await vi.waitFor(() => expect(screen.failed).toBe(true))
    expect([screen.isEmpty, screen.loading.on]).toEqual([true, false])
    sandbox.faults.length = 0
    await screen.load()
    expect(screen.isEmpty).toBe(false)

    // The same failure once more, but now a dashboard of this country is at hand from before. It
    // is shown, and the screen does not count as failed.
    sandbox.faults.push({ match: 'dashboardSections', fail: 500 })
    const { screen: next } = await openHome(undefined, sandbox)
    await vi.waitFor(() => expect(next.loading.on).toBe(false))
    expect([next.isEmpty, next.failed]).toEqual([false, false])

    // What was kept belongs to another country and must not be shown for DE, so this time the
    // failure is visible.
    preferences.settabsCountrycode = 'DE'
    const { screen: abroad } = await openHome(undefined, sandbox)
    await vi.waitFor(() => expect(abroad.failed).toBe(true))
  })

  // Each row gives a title, the stored preferences, the country code in `context` and the
  // countries expected in the requests. A picked country goes before the device's, that before the
  // stored guess, and BS is the last resort. In the third row JM is asked for at once and BS after
  // it, when the device's country has been found.
  test.each<[string, Partial<typeof preferences>, string | undefined, string[]]>([
    ['the picked country, and looks for no other', { settabsCountrycode: 'DE' }, undefined, ['DE']],
    ['the country of the device', { currentcountycode: 'JM' }, 'CA', ['CA']],
    ['a guess, and again once the country is known', { currentcountycode: 'JM' }, undefined, ['JM', 'BS']],
    ['The Bahamas while nothing is known', {}, undefined, ['BS']],
  ])('asks for %s', async (_, stored, Countrycode, expected) => {
    const sandbox = await openTown()
    Object.assign(preferences, stored)
    Object.assign(context, { Countrycode })
    await openHome(undefined, sandbox)
    // Waits for the search for the country to end before the requests are compared. In the second
    // row it changes the code from CA to BS, and yet only CA may have been asked for.
    await vi.waitFor(() => expect(context.Countrycode).toBe(stored.settabsCountrycode ?? 'BS'))
    await vi.waitFor(() => expect(dashboards(sandbox)).toEqual(expected))
  })
})

describe('a tap', () => {
  // The last two columns are the state that is open afterwards and the address given to the
  // browser, undefined if none was. In the third row the page behind the item wins over its
  // external link, so the browser stays closed.
  const links: [name: string, item: DashboardItem, opens: string, page: string | undefined][] = [
    [
      'leads out',
      item('a', { linkType: 'external', linkValue: 'https://x.example' }),
      'categories',
      'https://x.example',
    ],
    ['follows a link', item('b', { linkType: 'internal', linkValue: 'around' }), 'around', undefined],
    [
      'opens the page behind the item, whatever its link',
      item('c', { linkType: 'external', linkValue: 'https://x.example', havingSubItems: true }),
      'tabitemslistpage',
      undefined,
    ],
    ['opens nothing', item('d'), 'categories', undefined],
  ]
  test.each(links)('%s', async (_, tapped, opens, page) => {
    const open = vi.spyOn(inAppBrowser, 'open').mockResolvedValue()
    const { screen } = await openHome('u1')
    // The menu must be there before the tap: the check for marked entries below needs a list, and
    // fails on undefined.
    await vi.waitFor(() => expect(context.SidebaarmenuAfterreg?.length).toBeGreaterThan(0))
    await screen.clickedonsectionitem(tapped)
    expect([current.name, open.mock.lastCall?.[0], screen.buttonclicked.on]).toEqual([opens, page, false])
    expect(context.SidebaarmenuAfterreg?.some(({ Clickedtab }) => Clickedtab)).toBe(false)
    open.mockRestore()
  })

  test('on an item makes the content wait for its link; one on a slide does not', async () => {
    const { screen, sandbox } = await openHome('u1')
    // The delay keeps the link pending long enough to see the flags while it is being followed.
    sandbox.faults.push({ match: 'commCustId/k28', delay: 30 })
    const shop = item('shop', { linkType: 'internal', linkValue: "mcommercedashboard-({'c':'k28'})" })
    // Not awaited, because the flags are to be read while the slide's link is pending. The slide
    // sets `sliding` and leaves `buttonclicked` alone; the tap on the item then sets the latter at
    // once.
    void screen.bestDealClicked(shop)
    expect([screen.buttonclicked.on, screen.sliding.on]).toEqual([false, true])
    const followed = screen.clickedonsectionitem(shop)
    expect(screen.buttonclicked.on).toBe(true)
    await followed
    expect([screen.buttonclicked.on, screen.sliding.on, current.name]).toEqual([false, false, 'mcommercedashboard'])
  })
})

describe('the page behind an item', () => {
  async function openPage(tabid: string, fail?: number) {
    const sandbox = await openTown({ as: 'u1' })
    // Fails the first request for this item's page only, so that a later `load()` succeeds.
    if (fail) sandbox.faults.push({ match: `sectionItemId/${tabid}/countryCode/BS`, fail, times: 1 })
    await go('tabitemslistpage', { tabid, label: 'Pay and Give' })
    const page = openScreen(tabitemslist).screen
    await vi.waitFor(() => expect(page.loading.on).toBe(false))
    return page
  }

  test('shows its tiles, also after a failure, and follows them', async () => {
    const page = await openPage('pay', 500)
    expect([current.title, page.failed]).toEqual(['Pay and Give', true])
    await page.load()
    const tiles = page.selectedtabsdata!
    // The tile's link supplies the type parameter, while its name ends up in `Apppagechannelname`.
    await page.clickedonsectionitem(tiles.find(({ commCustName }) => commCustName === 'All bills')!)
    expect(current).toMatchObject({ name: 'appapgechannelslistpage', params: { type: 'billpayments' } })
    expect(context.Apppagechannelname).toBe('All bills')
  })

  test('keeps its title when a link leads on to another, and when the user comes back', async () => {
    await openPage('pay')
    // This link carries an id but no label, so the title of the page it was followed from stays.
    // The item further down brings its own label, which becomes the new title.
    await followLink('internal', "TabItems-({'id':'media'})")
    openScreen(tabitemslist)
    expect(current.title).toBe('Pay and Give')
    await followItem(item('Look and Listen', { havingSubItems: true }))
    openScreen(tabitemslist)
    expect(current.title).toBe('Look and Listen')
    // Two steps lead from Look and Listen past the media page to the first one. The parameter is
    // waited for because all three share one state name.
    stepBack(2)
    await vi.waitFor(() => expect(current.params.tabid).toBe('pay'))
    openScreen(tabitemslist)
    expect(current.title).toBe('Pay and Give')
  })

  test('shows on a map where the device was when it opened', async () => {
    const open = vi.spyOn(inAppBrowser, 'open').mockResolvedValue()
    const page = await openPage('media')
    // The device moves after the page has opened. The map must still show 0 and 0, the position at
    // opening, and not 1 and 2.
    Object.assign(context, { CurrentLatitude: 1, CurrentLongitude: 2 })
    await page.clickedonsectionitem(page.selectedtabsdata!.find(({ linkValue }) => linkValue === 'map')!)
    expect(open.mock.lastCall?.[0]).toMatch(/q=loc:0\+0$/)
    open.mockRestore()
  })
})

describe('the country', () => {
  /** Opens a picker as its dialog would. */
  async function picker(open: () => Promise<unknown>) {
    // Not awaited here, since the promise stays open as long as the dialog does. Callers get it as
    // `result` and await it after a choice has closed the dialog.
    const result = open()
    await vi.waitFor(() => expect(openDialogs).toHaveLength(1))
    const dialog = openDialogs[0]!
    const { choice } = dialog.props as { choice: CountryChoice<unknown> }
    return { result, dialog, ...openScreen(() => countryPicker(choice, (chosen) => dialog.close(chosen))).screen }
  }
  const germany = countrySourcelist.find(({ code }) => code === 'DE')!
  const bahamas = countrySourcelist.find(({ code }) => code === 'BS')!

  test('is found by name or code', async () => {
    const { term, shown } = countryPicker({ countries: countrySourcelist, question: '', apply: () => {} }, () => {})
    // Case does not matter: small 'bs' finds The Bahamas by its code, and nothing else.
    term.value = 'bs'
    expect(shown.value).toEqual([bahamas])
    // Eight hits, because the term may also stand within a name; as a code it could match one
    // country only.
    term.value = 'US'
    expect(shown.value.map(({ name }) => name)).toHaveLength(8)
  })

  test('counts once it is confirmed, and home opens anew with it', async () => {
    const { screen, sandbox } = await openHome('u1')
    await vi.waitFor(() => expect(context.Countrycode).toBe('BS'))
    // The first confirmation is declined, the second accepted. After the first, neither the
    // weather's country nor the stored choice may have changed.
    const told = answerDialogs(false, true)
    const { getCountrycode, problem } = await picker(screen.changeCountry)
    await getCountrycode(germany)
    expect([told, context.weatherCountryCode, preferences.settabsCountrycode]).toEqual([
      [sandbox.town.texts.tabsCountryFilter],
      'BS',
      undefined,
    ])
    const { opened } = current
    const chosen = getCountrycode(germany)
    // A second choice while the first is still being applied has no effect: the result is Germany,
    // not The Bahamas.
    void getCountrycode(bahamas)
    await chosen
    expect([problem.value, openDialogs.length, context.weatherCountryCode, context.countryName]).toEqual([
      '',
      0,
      'DE',
      'Germany',
    ])
    // Home is opened exactly once more, so that it loads for the new country.
    await vi.waitFor(() => expect(current.opened).toBe(opened + 1))
  })

  test('can change on any screen, with its footer', async () => {
    const sandbox = await openTown()
    // The first attempt is confirmed but fails to load. The dialog then stays open with a message
    // and without its loading sign, and the same choice can be made again. Each attempt asks for
    // confirmation, hence two accepting answers.
    sandbox.faults.push({ match: 'countryCode/DE', fail: 500, times: 1 })
    answerDialogs(true, true)
    const { getCountrycode, problem, loading, result } = await picker(chooseAppCountry)
    await getCountrycode(germany)
    expect([problem.value, loading.on, openDialogs.length]).toEqual([expect.stringMatching('problem'), false, 1])
    await getCountrycode(germany)
    await result
    expect(context.countryName).toBe('Germany')
    expect(labels(context.FooterdatafromsectionData)).toContain('Wallet')
  })

  test('has banners of its own, or those for all others', () => {
    // Codes are compared without regard to case, so 'de' serves DE. FR has no banner of its own
    // and gets the Default one.
    const banners = [{ country: 'de' }, { country: 'Default' }]
    expect([ofCountry(banners, 'DE'), ofCountry(banners, 'FR')]).toEqual([[banners[0]], [banners[1]]])
  })
})

test('back closes an open menu, and only then leaves the app', async () => {
  await openTown()
  await go('categories')
  // Replaced so that leaving the app is only counted.
  const exit = vi.spyOn(lifecycle, 'exit').mockResolvedValue()
  const menu = ref(false)
  openScreen(() => closesOnBack(menu))
  menu.value = true
  // Gives Vue a tick to react to the changed ref before back is pressed.
  await nextTick()
  pressBack()
  await nextTick()
  expect([menu.value, exit.mock.calls.length]).toEqual([false, 0])
  pressBack()
  expect(exit).toHaveBeenCalledOnce()

  // nor does a menu stay open whose screen has gone
  const panel = ref(false)
  // The panel is still open when its screen closes. Back must then go straight to leaving the app,
  // the second call to `exit`, instead of being spent on a menu that is gone.
  const { close } = openScreen(() => closesOnBack(panel))
  panel.value = true
  await nextTick()
  close()
  pressBack()
  expect(exit).toHaveBeenCalledTimes(2)
  exit.mockRestore()
})

// Each row holds the screen's width, the number of slides, the width of one slide, how many show
// at once and, in the last row, the width of a column.
test.each([
  [375, 6, 100, 3],
  [390, 6, 117, 3],
  [428, 6, 127, 3],
  [540, 3, 137, 3],
  [384, 3, 147, 2],
  [310, 1, 147, 1],
  [768, 8, 147, 5],
  [844, 8, 147, 4, 640],
])('a screen of %i shows of %i slides %i wide %i at a time', (screen, slides, width, shown, column?: number) => {
  // The visible width is the slides shown plus the gaps between them: at 375 it is three times 100
  // and two gaps, and at 310 a single slide of 147 without a gap.
  const size = sliderSize(screen, slides, column)
  expect([size.slide, size.width]).toEqual([width, shown * width + (shown - 1) * size.gap])
  // a swipe passes over none
  expect(size.step).toBe(Math.min(3, shown))
})
