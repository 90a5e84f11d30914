/*
 * Runs the screens for pictures, videos and texts of a channel, reached by `go` and by links, and
 * checks where back leads from them. A test moves to a screen, gets a fresh controller through
 * `shown` once loading is over, and acts on that. The current place and the preferences are shared
 * between the screens, so the order of the moves within a test matters. The town is replaced
 * before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { Sandbox } from '../sandbox/server'
import { imagechannel } from '../src/areas/channels/media/imagechannel'
import { fullpicture } from '../src/areas/channels/media/fullpicture'
import { videochannel } from '../src/areas/channels/media/videochannel'
import { textchannel } from '../src/areas/channels/media/textchannel'
import { playerFor } from '../src/areas/channels/media/videos'
import { inAppBrowser } from '../src/platform/browser'
import { followLink } from '../src/links/followlink'
import { customerservice } from '../src/services/customerservice'
import { flurryService } from '../src/services/flurryservice'
import type { PublicChannel } from '../src/services/records'
import { pressBack } from '../src/shell/back'
import { current, go, stepBack } from '../src/shell/go'
import { preferences } from '../src/shell/preferences'
import { openScreen, openTown } from './town'

let town: Sandbox
// `void` keeps the town from becoming the hook's result, since Vitest treats a returned function
// as a clean-up.
beforeEach(async () => void (town = await openTown()))

/**
 * Moves may finish after the call that began them, so this polls. The params match in part:
 * further ones do not fail it.
 */
const on = (name: string, params: object = {}) => vi.waitFor(() => expect(current).toMatchObject({ name, params }))
/**
 * Makes a new controller for the screen that is current, so it must be called again after each
 * move; an earlier controller belongs to an earlier visit.
 */
async function shown<T extends { loading: { on: boolean } }>(controller: () => T) {
  const { screen } = openScreen(controller)
  await vi.waitFor(() => expect(screen.loading.on).toBe(false))
  return screen
}
async function openGrid(ID = 'k1', Name = 'Conch Corner') {
  await go('imagechannel', { ID, Name, Type: 'functional', LabelName: 'Pictures', ChannelIdv: `${ID}images` })
  return shown(imagechannel)
}
/**
 * The link names a channel and an index but carries no pictures, so the full view has to get them
 * itself. The company stays k1 whatever the channel.
 */
const toPicture = (index: number, channel = 'k1images') =>
  followLink('internal', `imagefull-({'c':'k1','p':'x','t':'default','i':'${index}','l':'Pictures','ch':'${channel}'})`)
const asked = () => town.calls.filter((call) => call.includes('imageChannels')).length

test('pictures stand in the order of their numbers, and the full view begins at the one that was tapped', async () => {
  const counted = vi.spyOn(flurryService, 'logEvent')
  const grid = await openGrid()
  // The positions are strings, and sorted as text '10' would come before '7'.
  expect(grid.pictures!.map(({ position }) => position)).toEqual(['7', '8', '9', '10', '11'])
  expect([current.title, counted.mock.calls[0]![0]]).toEqual(['Conch Corner Pictures', 'Conch Corner-PicturesChannel'])
  await grid.ShowFullview(grid.pictures![3]!, 3)
  const view = await shown(fullpicture)
  // One request in all: the full view took over the five pictures of the grid instead of asking
  // again.
  expect([view.view.place, view.slides!.length, asked()]).toEqual([3, 5, 1])

  view.close()
  await on('imagechannel')
  // The minus shows that closing went one step back and did not open the grid as a new step.
  expect(current.steps).toBe(-1)
})

test('a view whose link brought no pictures, or which is stepped back to, has those of its own channel', async () => {
  const other = await openGrid('k24', 'Casuarina Inn')
  await other.ShowFullview(other.pictures![0]!, 0)
  // The first request for the pictures of k1 is refused, so they must come from a later one. The
  // pictures of k24, seen just before, must not stand in for them.
  town.faults.push({ match: 'imageChannels', fail: 500, times: 1 })
  await toPicture(9)
  const view = await shown(fullpicture)
  // Index 9 is beyond the five pictures, so the view begins at the last one, place 4.
  expect([view.slides![0]!.company!.id, view.view.place]).toEqual(['k1', 4])
  stepBack()
  await on('imagefull', { comcustId: 'k24' })
  expect((await shown(fullpicture)).slides![0]!.company!.id).toBe('k24')
})

test("from another company's page back leads to the pictures, also after that company's own were on show", async () => {
  const grid = await openGrid()
  await grid.ShowFullview(grid.pictures![1]!, 1)
  const view = await shown(fullpicture)
  await view.openCompany(view.slides![1]!)
  await on('advancecustomerdetails', { ID: 'k24' })
  // Another company's grid is now opened on top, which could overwrite what back needs to know
  // about the grid of k1.
  await openGrid('k24', 'Casuarina Inn')
  expect(preferences.ImagechannelsInnerOtherComcustId).toBe('')
  stepBack()
  await on('advancecustomerdetails', { ID: 'k24' })
  pressBack()
  await on('imagechannel', { ID: 'k1', ChannelIdv: 'k1images' })
  // Two steps at once: back passes over the full view and lands on the grid from which it was
  // opened.
  expect(current.steps).toBe(-2)

  // With this preference the view's own company opens as a favourite, and back then leads to the
  // full view, not to a grid.
  preferences.CouponsCustPageCommcustDetails = 'Favdetails'
  await toPicture(0)
  const own = await shown(fullpicture)
  await own.openCompany(own.slides![0]!)
  await on('favouritecustomersdetails', { ID: 'k1' })
  pressBack()
  await on('imagefull')
})

test('the links of pictures lead out, to a map of where the view was opened, and to other screens and back', async () => {
  // Replaced so that no browser opens and the addresses can be read from the calls.
  const opened = vi.spyOn(inAppBrowser, 'open').mockResolvedValue()
  await toPicture(0)
  const { slides, host, view } = await shown(fullpicture)
  const follow = (place: number) => followLink(slides![place]!.link!.type, slides![place]!.link!.value, host)
  expect(slides![0]!.link).toBeUndefined()
  await follow(2)
  await follow(3)
  expect(opened.mock.calls.map(([address]) => address)).toEqual([
    'https://example.com',
    expect.stringContaining('q=loc:0+0'),
  ])
  // Moves on from the place 0 that the link gave. After the step back a new controller must begin
  // at 1, so the place has to be kept outside the old one.
  view.place = 1
  await follow(1)
  await on('sevicechannel', { Name: 'Casuarina Inn' })
  stepBack()
  await on('imagefull')
  expect((await shown(fullpicture)).view.place).toBe(1)
})

test("YouTube's videos come first, and those of other hosts not at all", async () => {
  // Without a name the title must be the label alone, with no "undefined" before it.
  await go('sevicechannel', { ID: 'k24', Name: undefined, Type: '', Labelname: 'Videos', ObjId: 'k24videos' })
  expect((await shown(videochannel)).videos!.map(({ type }) => type)).toEqual(['youtube', 'youtube', 'vimeo'])
  expect(current.title).toBe('Videos')

  const videos = [
    { type: 'Vimeo', url: '' },
    { type: 'other', url: '' },
    { type: 'YouTube', url: '' },
  ]
  // The second controller gets this list instead of the town's. Types are compared whatever their
  // case but come back as written, and 'other' is left out.
  vi.spyOn(customerservice, 'getAllCustomerserviceChannelDataWithchannel').mockResolvedValueOnce(videos as never)
  expect((await shown(videochannel)).videos!.map(({ type }) => type)).toEqual(['YouTube', 'Vimeo'])
})

// The id may stand behind other parameters, in a short address without a scheme, or before a
// further segment. In channels/nassau2/76979871 the digit of the name must not be taken for it. An
// address without a known host or id has no player.
test.each([
  ['https://www.youtube.com/watch?list=a&v=M7lc1UVf-VE&t=3', '/youtube/M7lc1UVf-VE'],
  ['youtu.be/M7lc1UVf-VE?si=x', '/youtube/M7lc1UVf-VE'],
  ['https://m.youtube.com/shorts/M7lc1UVf-VE', '/youtube/M7lc1UVf-VE'],
  ['https://vimeo.com/76979871', '/vimeo/video/76979871'],
  ['https://vimeo.com/channels/nassau2/76979871', '/vimeo/video/76979871'],
  ['https://vimeo.com/76979871/8272103f6e', '/vimeo/video/76979871'],
  ['https://player.vimeo.com/video/76979871?h=1', '/vimeo/video/76979871'],
  ['https://evil.example/page', undefined],
  ['javascript:alert(1)', undefined],
  ['https://www.youtube.com/', undefined],
])('the video at %s has the player %s', (address, player) => {
  // Cuts all up to "/outside" and the query, so only the part that names the video is compared;
  // `?.` lets a missing player through as `undefined`.
  expect(playerFor(address)?.replace(/^.*\/outside|\?.*$/g, '')).toBe(player)
})

// The text wins where there is one. The information text steps in only for the type
// FunctionalText; for other types the result is `false`.
test.each([
  [{ type: 'FunctionalText', text: 'T', informationText: 'I' }, 'T'],
  [{ type: 'FunctionalText', text: null, informationText: 'I' }, 'I'],
  [{ type: 'Text', text: null, informationText: 'I' }, false],
])('a channel of %o shows %o', async (channel, text) => {
  // Set before the move, so that the first load of the screen already gets this channel.
  vi.spyOn(customerservice, 'GETPublichChanneldata').mockResolvedValueOnce(channel as unknown as PublicChannel)
  await go('textpublicchannel', { ID: 'k1text', Name: 'About us' }, { context: { CouumcstName: 'Conch Corner' } })
  expect((await shown(textchannel)).text).toBe(text)
  expect(current.title).toBe('Conch Corner About us')
})
