/*
 * Checks that one null in a reply costs a screen no more than the thing it belongs to. Each row
 * names a part of a route, the field to empty and a function that opens the screen and returns a
 * condition; the shared test body opens the town, puts `lacking` in between and polls the
 * condition. `lacking` wraps whatever `fetch` is in place when it is called, so the town has to be
 * opened first.
 */
import { expect, test, vi } from 'vitest'
import { list as campaigns } from '../src/areas/campaigns/list'
import { about } from '../src/areas/categories/about'
import { userhome } from '../src/areas/categories/userhome'
import { eventlist } from '../src/areas/channels/events/eventlist'
import { startText } from '../src/areas/channels/events/selection'
import { companypage } from '../src/areas/companypage/companypage'
import { favouritecustomers } from '../src/areas/customers/favouritecustomers'
import { alltransactions } from '../src/areas/transactions/alltransactions'
import { go } from '../src/shell/go'
import { openTown, show } from './town'

/** Replies to a route now have null in this field, in the first record that has both `field` and `beside`. */
function lacking(route: string, field: string, beside = field) {
  // Held before the stub is set; looked up later, the stub would call itself without end.
  const { fetch } = globalThis
  vi.stubGlobal('fetch', async (url: string, init?: RequestInit) => {
    const reply = await fetch(url, init)
    // The route is matched as a part of the address, so 'ransaction' fits whether the first letter
    // is large or small.
    if (!url.includes(route)) return reply
    let record: Record<string, unknown> | undefined
    // The reviver sees inner values before the records that hold them, and `??=` keeps the first
    // hit. A nested record that has an id but no `commCustName` is therefore passed over when that
    // is the field beside it.
    const data: unknown = JSON.parse(await reply.text(), (_, value) => {
      if (value?.[field] != null && value[beside] != null) record ??= value
      return value
    })
    // `record` is the same object that sits inside `data`, so emptying the field here changes what
    // is sent on.
    if (record) record[field] = null
    // The old reply serves as the options, which keeps its status and headers.
    return new Response(JSON.stringify(data), reply)
  })
}

test.each([
  [
    'a section of the home screen without items costs itself',
    'dashboardSections/countryCode',
    'itemsData',
    async () => {
      await go('categories')
      const home = show(userhome)
      return () => home.content.length > 0
    },
  ],
  [
    'a favourite without tags is listed',
    'avo',
    'tags',
    async () => {
      await go('favouritecustomers')
      const { search } = show(favouritecustomers)
      // More than one row, so that the favourite without tags has not taken the others with it.
      return () => search.list.shown.length > 1
    },
  ],
  [
    'a company can be reached although one contact has no type',
    'commcusts/k1',
    'type',
    async () => {
      await go('customerdetails', { ID: 'k1' })
      const page = show(companypage)
      return () => page.contacts.length > 0
    },
    'phoneNumber',
  ],
  [
    'a payment without a date stands among the others',
    'ransaction',
    'createdDtTime',
    async () => {
      await go('mytransactions', { type: 'ALL' })
      const { list, dayOf } = show(alltransactions)
      // Asks for both: other payments are still listed, and the one without a date has a heading
      // of its own.
      return () => list.shown.length > 1 && list.shown.some((row) => dayOf(row) === 'Without a date')
    },
  ],
  [
    'a campaign without an end can be played',
    'enduserCampaigns',
    'campaignEndDtTime',
    async () => {
      await go('allcampaigns')
      const screen = show(campaigns)
      return () => !!screen.rows?.length
    },
  ],
  [
    'favourites that are missing altogether are none',
    'endUserFavoirtes',
    'data',
    async () => {
      await go('favouritecustomers')
      const { search } = show(favouritecustomers)
      // An empty list alone would also be true before loading. A page above 0 shows that a reply
      // was taken in.
      return () => search.list.page > 0 && !search.list.failed
    },
  ],
  [
    'a company without its id is the one that was asked for',
    'commcusts/k1',
    'id',
    async () => {
      await go('customerdetails', { ID: 'k1' })
      const { page } = show(companypage)
      // The reply no longer has the id, so k1 can only come from the params of the move.
      return () => page.Customer?.id === 'k1'
    },
    'commCustName',
  ],
  [
    'an event without a date says none',
    'commCustEvents/k43',
    'eventStrtDate',
    async () => {
      await go('commcustevents', { ID: 'k43', EventName: 'Events', publicId: 'k43events' })
      const screen = show(eventlist)
      return () => !!screen.content?.choices.some(({ event }) => !startText(event))
    },
  ],
  [
    'a screen whose text has no words could not be loaded',
    'AboutUs',
    'alertMsg',
    async () => {
      await go('about')
      const screen = show(about)
      // Here failing is the right outcome, as the screen has nothing to show but its text.
      return () => screen.failed
    },
  ],
])(
  '%s',
  async (_, route, field, open, beside?: string) => {
    await openTown({ as: 'u1' })
    // For rows without a last entry `beside` is `undefined`, so the default makes it the field
    // itself.
    lacking(route, field, beside)
    const isShown = await open()
    // The wait of ten seconds stays below the test's limit of twenty, so a miss is reported as a
    // failed expectation.
    await vi.waitFor(() => expect(isShown()).toBe(true), 10_000)
  },
  20_000,
)
