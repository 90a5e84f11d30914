/*
 * Answers searches for companies, for products of all shops and for residents. Searches by place
 * hand the request to find, then shape each result, most of them after pageOf has cut out the
 * wanted page. Routes inside forPerson refuse an unknown person and let summary take the person
 * into account, while visitors get summaries without one. Favourites, taps and channel lists are
 * read straight from the town's lists.
 */
import type { Context } from 'hono'
import type { ChannelCompany, ResidentEntry } from '../../src/services/categoriesservice.ts'
import type { AroundMeCompany } from '../../src/services/customer/companies.ts'
import { routes } from '../../src/services/routes.ts'
import { personOf, refuse, type Server } from '../access.ts'
import { find, latitudeFirst, pageOf, reachOf, seenFrom, summary } from '../find.ts'
import { publicChannels } from '../town/channels.ts'
import { categories } from '../town/companies.ts'
import type { Person } from '../town/people.ts'
import { picture } from '../town/pictures.ts'
import { residents } from '../town/residents.ts'

/** The channels of a company that each kind of list is about. */
const channelTypes: Record<string, string[]> = {
  donate: ['Donate'],
  scanAndPay: ['scanAndPay'],
  prescanAndPay: ['prescanAndPay'],
  scanandpremium: ['scanAndPay', 'prescanAndPay'],
  billpayments: ['BillPayment'],
  events: ['EventReg'],
  mcommerce: ['ecommerce'],
}

/** Everything by which people find companies outside their categories, products in all shops, and other people. */
export function findingRoutes({ town, main, shop }: Server) {
  // Wraps a handler so that it runs only with a person who was found, which spares each route its
  // own 403.
  const forPerson = (answer: (person: Person, c: Context) => Promise<Response>) => async (c: Context) => {
    const person = personOf(town, c)
    return person ? answer(person, c) : refuse(c, 'Not your account.', 403)
  }

  // all companies, and search
  const everywhere = '/mobileappext/commcusts/endUserId/:endUserId/mobile/:longitude/:latitude/:radius'
  main.on(
    'POST',
    [everywhere, `${everywhere}/WithLimitRange`, `${everywhere}/range`],
    forPerson(async (person, c) =>
      c.json({ data: pageOf(c, await find(town, c)).map((seen) => summary(seen, person)) }),
    ),
  )
  const forVisitors = '/mobileApp/commcusts/mobile/:longitude/:latitude'
  // The same search as above, but visitors get the bare list where people get it inside data.
  main.on(
    'POST',
    [`${forVisitors}/`, `${forVisitors}/:radius/withLimitRange`, `${forVisitors}/:radius/range`],
    async (c) => c.json(pageOf(c, await find(town, c)).map((seen) => summary(seen))),
  )
  main.get(routes.getAllCustomersCount, (c) => c.json(town.companies.length))
  main.post('/mobileApp/commcustext/mobile/commCustDetails', async (c) => {
    const { commCustName } = await c.req.json<{ commCustName: string }>()
    // Part of a name is enough, in capitals or not. An empty name is contained in every name and
    // so gives true as long as there are companies.
    const known = town.companies.some(({ name }) => name.toLowerCase().includes(commCustName.toLowerCase()))
    return c.json({ message: String(known) })
  })
  main.post(
    '/mobileappext/restrictedWalletCustomers/:longitude/:latitude/:radius/endUserId/:endUserId',
    forPerson(async (person, c) => {
      // The condition leaves only merchants that offer restrictedCredits, and the whole result is
      // sent without paging.
      const merchants = await find(town, c, ({ offers }) => offers.includes('restrictedCredits'))
      return c.json(merchants.map((seen) => latitudeFirst(summary(seen, person))))
    }),
  )

  // favourites, and counted taps
  main.get(
    routes.getAllFavarouteCustomersNew,
    forPerson(async (person, c) => {
      const favourites = town.companies.filter(({ id }) => person.favourites.includes(id))
      // No position is read here, so distances are measured from 0, 0 and say nothing about where
      // the person is. The order is that of town.companies, not the order in which favourites were
      // added.
      return c.json({ data: favourites.map((company) => latitudeFirst(summary(seenFrom(0, 0, company), person))) })
    }),
  )
  main.get(
    routes.getAllCount,
    forPerson(async ({ user }, c) =>
      c.json(
        town.visits.filter(
          ({ endUserId, commCustId }) => endUserId === user.id && commCustId === c.req.param('commCustId'),
        ),
      ),
    ),
  )
  main.post('/mobileappext/analytics/clicks', async (c) => {
    const { endUserId, commCustId, categoryId, count } = await c.req.json<(typeof town.visits)[number]>()
    if (!personOf(town, c, endUserId)) return refuse(c, 'Not your account.', 403)
    const isOther = (visit: (typeof town.visits)[number]) =>
      visit.endUserId !== endUserId || visit.commCustId !== commCustId || visit.categoryId !== categoryId
    // Keeps one entry for each person, company and category. The new count replaces the old one
    // and is not added to it: 3 followed by 4 leaves 4.
    town.visits = [...town.visits.filter(isOther), { endUserId, commCustId, categoryId, count }]
    return c.body(null, 204)
  })

  // around the user: each address by itself
  const around = '/mobileappext/commcusts/:latitude/:longitude/:radius'
  main.on('POST', [`${around}/distanceOrder`, `${around}/:categoryId/distanceOrder`], async (c) => {
    const near = (await find(town, c)).flatMap(({ company, addresses }) => {
      // One company can yield several entries. Of three addresses with two in reach, both appear
      // with count 2 and ids ending in a1 and a2; a single one has no count. The number follows
      // the place among those in reach, so another radius can change an id.
      const within = addresses.filter(({ distance }) => distance <= reachOf(c))
      const { id, name } = categories.find((category) => category.id === company.categoryId)!
      return within.map(({ text, position: [latitude, longitude], distance }, place): AroundMeCompany => ({
        id: `${company.id}a${place + 1}`,
        commCustId: company.id,
        commCustName: company.name,
        addrName: text,
        distance,
        ...(within.length > 1 && { count: within.length }),
        position: [longitude, latitude],
        categoryList: [{ id, categoryName: name }, null],
      }))
    })
    // Cut after the companies were spread into addresses, so a page counts addresses.
    return c.json(pageOf(c, near))
  })

  // companies with one type of channel
  main.get('/mobileApp/commcustdetails/type/:type', (c) => {
    const { lattitude, longitude, orderBy, searchKey = '' } = c.req.query()
    // An unknown type gives an empty list, so no channel matches and the answer is empty.
    const types = channelTypes[c.req.param('type')] ?? []
    // Companies without a matching channel are removed before paging, which keeps the pages full.
    // Any orderBy other than distance sorts by name.
    const found = town.companies
      .filter(({ name }) => name.toLowerCase().includes(searchKey.toLowerCase()))
      .map((company) => ({
        ...seenFrom(Number(lattitude), Number(longitude), company),
        channels: publicChannels(company).filter(({ type }) => types.includes(type)),
      }))
      .filter(({ channels }) => channels.length)
      .sort((a, b) => (orderBy === 'distance' ? a.distance - b.distance : a.company.name.localeCompare(b.company.name)))
    return c.json(
      pageOf(c, found).map(({ company, channels }): ChannelCompany => ({
        id: company.id,
        commCustName: company.name,
        commCustCircleIcon: { filePath: picture(company.name) },
        publicChannels: channels,
      })),
    )
  })

  // products of all shops
  shop.get('/mobileAppEcommerce/products/commCustId/all/withLimit', (c) => {
    const wanted = (c.req.query('searchKey') ?? '').toLowerCase()
    return c.json({ data: town.products.filter(({ name }) => name.toLowerCase().includes(wanted)) })
  })
  shop.get('/mobileAppEcommerce/productId/:productId/categorydetails', (c) => {
    const product = town.products.find(({ productId }) => productId === c.req.param('productId'))
    // An unknown product gives an empty list, not a refusal. The category id joins the company's
    // id and the category's name, as one category may occur in several shops.
    return c.json({
      data: product ? [{ categoryId: `${product.companyId}${product.category}`, name: product.category }] : [],
    })
  })

  // people
  const ranged = (range = '') => {
    // With a-f, Frank stays and Gail is dropped. Only the first letter is compared with the end,
    // since frank as a whole sorts after f. The range must be in small letters, because only the
    // names are converted. No range lets everybody through; one without a hyphen matches nobody.
    const [from = '', to = ''] = range.split('-')
    return ({ firstName }: ResidentEntry) =>
      !range || (firstName.toLowerCase() >= from && firstName.charAt(0).toLowerCase() <= to && !!firstName)
  }
  // Compares beginnings, so an finds Anna but not Joanna. A missing search word matches every
  // name.
  const named = (wanted = '', name = '') => name.toLowerCase().startsWith(wanted.toLowerCase())
  main.get('/mobileApp/residentailEnable/mobile', (c) => c.json(residents))
  main.get('/mobileApp/residentail/:range', (c) => c.json(residents.filter(ranged(c.req.param('range')))))
  main.post('/mobileApp/residentail/:search{search|searching}', async (c) => {
    const { firstName, lastName, range } = await c.req.json<Partial<Record<string, string>>>()
    return c.json(
      residents
        .filter(ranged(range))
        .filter((resident) => named(firstName, resident.firstName) && named(lastName, resident.lastName)),
    )
  })
}
