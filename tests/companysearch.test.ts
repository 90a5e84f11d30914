/*
 * Exercises the company search by typing, by voice and on a map. Timers are faked, so pauses pass
 * only when a test moves the clock. Each search runs over three names, and its request function
 * records every view before filtering by the term; the count of requests therefore includes the
 * one made at the opening.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { speech } from '../src/platform/speech'
import { companySearch, type CompanySearchSettings, type CompanyView } from '../src/ui/companysearch'
import { answerDialogs, openScreen, openTown } from './town'

type Company = { commCustName: string }
/**
 * Also lets pending promises settle, which is why it is called with no time at all after actions
 * without a pause.
 */
const pass = (milliseconds = 0) => vi.advanceTimersByTimeAsync(milliseconds)
const all = ['Aliv', 'Reef Keepers', 'Outer Reef Trust'].map((commCustName) => ({ commCustName }))

// The clock is faked before the town opens, so that timers started there obey it too.
beforeEach(async () => {
  vi.useFakeTimers()
  await openTown()
})
afterEach(() => vi.useRealTimers())

/** A list that searches among three companies and remembers what it was asked for. */
async function open(settings: Partial<CompanySearchSettings<Company, { view: string }>> = {}) {
  const asked: (CompanyView & { view: string })[] = []
  // Settings are spread last and replace whole entries: a test that passes speech has to repeat
  // the prompt.
  const { screen: search } = openScreen(() =>
    companySearch<Company, { view: string }>({
      choices: { view: 'grid' },
      limit: Infinity,
      speech: { prompt: 'Say it' },
      async request(view) {
        asked.push(view)
        // Case matters, and the empty term of the opening matches all three names.
        return all.filter(({ commCustName }) => commCustName.includes(view.term))
      },
      ...settings,
    }),
  )
  await pass()
  // A function, so that each call reads the list as it is at that moment.
  return { search, asked, names: () => search.list.shown.map(({ commCustName }) => commCustName) }
}

test('a typed word waits for the last key; a short one leaves no companies and drops what waits', async () => {
  const { search, asked, names } = await open({ pauses: { typed: 1000 } })
  void search.searchdata('Reef')
  await pass(900)
  // Trimmed, this has three letters and is too short. It comes 900 ms into the pause of 1000, so
  // the waiting 'Reef' must be dropped: after another 2000 ms there is still just the opening
  // request.
  void search.searchdata('Ree ')
  await pass(2000)
  expect([names(), asked.length, search.short, search.list.loading]).toEqual([[], 1, true, false])
  void search.searchdata(' Reef ')
  // One millisecond short of the pause; the next pass completes it and sends the trimmed word.
  await pass(999)
  expect(asked).toHaveLength(1)
  await pass(1)
  expect([asked[1]!.term, names()]).toEqual(['Reef', ['Reef Keepers', 'Outer Reef Trust']])
})

test('an emptied field can put everything back as it was at the opening, which counts as another one', async () => {
  const opened = vi.fn()
  const { search, asked } = await open({ emptiedIsAfresh: true, opened })
  // Changes a choice, the order and the term in turn, so that the emptied field has all three to
  // put back.
  search.view.view = 'list'
  void search.orderBy('Alpha')
  void search.searchdata('Reef')
  await pass()
  expect(asked.at(-1)).toMatchObject({ term: 'Reef', order: 'Alphabeticalorder', view: 'list' })
  void search.searchdata('')
  await pass()
  expect(asked.at(-1)).toMatchObject({ term: '', order: 'DistanceOrder', view: 'grid' })
  expect(opened).toHaveBeenCalledTimes(2)
})

// Columns after the name: speech settings, the word heard, the text left in the field and the
// companies found. A short word stays in the field but finds nothing unless anyLength is set.
test.each([
  ['a short word only where that is wanted', {}, 'Ree', 'Ree', []],
  ['a short word where that is wanted', { anyLength: true }, 'Ree', 'Ree', ['Reef Keepers', 'Outer Reef Trust']],
  ['a word that the server spells otherwise', {}, 'alive', 'Aliv', ['Aliv']],
  ['an unknown word, which the field may forget', { forgetsUnknown: true }, 'Nothing', '', []],
  [
    'a known word, which the field keeps',
    { forgetsUnknown: true },
    'Reef',
    'Reef',
    ['Reef Keepers', 'Outer Reef Trust'],
  ],
])('by voice people search for %s', async (_, settings, heard, text, found) => {
  const listen = vi.spyOn(speech, 'listen').mockResolvedValue([heard])
  const { search, names } = await open({
    speech: { prompt: 'Say it', ...settings },
    respell: (word) => (word === 'alive' ? 'Aliv' : word),
    emptiedIsAfresh: true,
  })
  await search.speech.startSpeech()
  expect([search.view.text, names()]).toEqual([text, found])
  listen.mockRestore()
})

test('people can be told that nothing was understood, before the list starts afresh', async () => {
  const told = answerDialogs()
  const listen = vi.spyOn(speech, 'listen').mockRejectedValue('0')
  const { search, names } = await open({ speech: { prompt: 'Say it', tells: true } })
  // Narrows the search first; three names at the end prove that the list really began again.
  void search.searchdata('Aliv')
  await search.speech.startSpeech()
  expect([told, search.view.text, names().length]).toEqual([['Please enter a valid keyword'], '', 3])
  listen.mockRestore()
})

test('on a map an address without a place costs only its own pin, and a place may come as texts', async () => {
  // Only the first and the last two are usable. The final one has a longitude of 0, so a check for
  // truthy values would lose it. Numbers run on over the pins that remain, without gaps.
  const positions = [[25, -77], undefined, [], [undefined, undefined], ['', ''], [25], ['25.1', '-77.1'], [0.5, 0]]
  const points = positions.map((position) => ({ position: position as [number, number], title: 'Reef', lines: [] }))
  const { search } = await open({
    map: { centre: () => [25, -77], chips: 'pins', request: async () => ({ points, reach: 1 }) },
  })
  void search.mapviewnormal()
  await pass()
  expect(search.map!.pins.map(({ number, position }) => [number, ...position])).toEqual([
    [1, 25, -77],
    [2, '25.1', '-77.1'],
    [3, 0.5, 0],
  ])
})

test('a map asks again for a page that failed, each page with its window, and goes while a word is too short', async () => {
  const pages: number[] = []
  const { search } = await open({
    map: {
      centre: () => [25, -77],
      pause: 2000,
      asksAgain: true,
      windowPerPage: true,
      chips: 'pins',
      async request(_, page) {
        pages.push(page)
        // The second request is for page 1, which is then asked for again: 0, 1, 1, 2. Page 2
        // reports no more and ends the series.
        if (pages.length === 2) throw new Error('offline')
        const points = [{ position: [25, -77 - page] as [number, number], title: 'Reef', lines: [] }]
        return { points, reach: 1, more: page < 2 }
      },
    },
  })
  void search.mapviewnormal()
  // Leaves ample room for the pauses of 2000 ms between requests.
  await pass(20_000)
  expect(pages).toEqual([0, 1, 1, 2])
  expect(search.map!.chips.map(({ number, window }) => [number, window])).toEqual([
    [1, 0],
    [2, 1],
    [3, 2],
  ])
  void search.searchdata('Ree')
  // Checked without moving the clock: the drawing goes at once, while the map stays the chosen
  // view.
  expect([search.view.onMap, search.map!.drawing]).toEqual([true, undefined])
})
