/*
 * Answers the requests around a user's home screen: chosen categories, the open or closed state of
 * category sections and recently viewed categories, plus fixed data for wide buttons and weather
 * banners. What users change lives in the shared town object, where picks and views are keyed by
 * owner and switches is a flat list. Writes store plain category ids, and reads turn them into
 * full category records through recordsOf. Routes that carry a user id ask personOf first and
 * answer 403 if it yields nobody.
 */
import type { CategorySwitch, ElongatedButton, RecentCategoryView } from '../../src/services/categoriesservice.ts'
import { routes } from '../../src/services/routes.ts'
import { ownerOf, personOf, refuse, type Server } from '../access.ts'
import { categoryRecord } from '../town/directory.ts'
import { categories } from '../town/companies.ts'
import { link, toPowerBill } from '../town/links.ts'
import { banner } from '../town/pictures.ts'
import { newId } from '../town/town.ts'

/** What people made of their home screen, and what stands around it: banners, weather's banners, the wide buttons. */
export function homeScreenRoutes({ town, main }: Server) {
  // A function rather than a constant, so the records are built from town.companies as it stands
  // at each request.
  const all = () => categories.map((category) => categoryRecord(category, town.companies))
  // The result follows the order of the categories, not that of the ids. Ids that match no
  // category drop out, and a missing list gives an empty result.
  const recordsOf = (ids: string[] = []) => all().filter(({ id }) => ids.includes(String(id)))

  main.get('/mobileappext/WebCategories/endUserSelectedCategories/:endUserId', (c) => {
    const person = personOf(town, c)
    return person ? c.json(recordsOf(town.picks.get(person.user.id))) : refuse(c, 'Not your account.', 403)
  })
  main.post('/mobileappext/WebCategories/endUserSelectedCategories', async (c) => {
    const { endUserId, popular_categories_List } = await c.req.json<{
      endUserId: string
      popular_categories_List: string[]
    }>()
    const person = personOf(town, c, endUserId)
    if (!person) return refuse(c, 'Not your account.', 403)
    // Replaces the whole earlier choice, so a client has to send the full list; an id left out is
    // no longer selected.
    town.picks.set(person.user.id, popular_categories_List)
    return c.body(null, 204)
  })

  // the section of all other categories, open or closed
  main.get('/mobileappext/endUser/endUserCategoriesStatus/:endUserId', (c) => {
    const person = personOf(town, c)
    return person
      ? c.json(town.switches.filter(({ endUserId }) => endUserId === person.user.id) satisfies CategorySwitch[])
      : refuse(c, 'Not your account.', 403)
  })
  main.post('/mobileappext/endUser/endUserCategoriesStatus', async (c) => {
    const entry = await c.req.json<{ endUserId: string; type: string; status: boolean }>()
    if (!personOf(town, c, entry.endUserId)) return refuse(c, 'Not your account.', 403)
    // Appends an entry even if one of the same type exists. The reply has no body, so a client
    // learns the id for the put route below by reading the list again.
    town.switches.push({ id: newId('w'), ...entry })
    return c.body(null, 204)
  })
  main.put('/mobileappext/endUser/endUserCategoriesStatus/:id/mobile', async (c) => {
    const found = town.switches.find(({ id }) => id === c.req.param('id'))
    // An unknown entry and somebody else's entry get the same answer.
    if (!found || found.endUserId !== ownerOf(town, c)) return refuse(c, 'Not your account.', 403)
    // found is the very object in town.switches, so this assignment is all the storing there is.
    found.status = (await c.req.json<{ status: boolean }>()).status
    return c.body(null, 204)
  })

  // recently viewed categories, of a person or of a device
  const viewed = (views: RecentCategoryView[] = []) =>
    views.flatMap(({ categoryId, recentViewedTime }) =>
      recordsOf([String(categoryId)]).map((category) => ({ ...category, recentViewedTime })),
    )
  main.get('/mobileappext/WebCategories/endUserRecentlyViewed/:uuid/:endUserId', (c) => {
    const person = personOf(town, c)
    return person ? c.json(viewed(town.views.get(person.user.id))) : refuse(c, 'Not your account.', 403)
  })
  main.get('/mobileappext/WebCategories/endUserRecentlyViewedCatList/:uuid', (c) =>
    c.json(viewed(town.views.get(c.req.param('uuid')))),
  )
  main.post('/mobileappext/WebCategories/endUserRecentlyViewedCatList', async (c) => {
    const { uuid, recent_categories_List, endUserId } = await c.req.json<{
      uuid: string
      recent_categories_List: RecentCategoryView[]
      endUserId?: string
    }>()
    // A list without a user id belongs to the device, so there is no person to check.
    if (endUserId && !personOf(town, c, endUserId)) return refuse(c, 'Not your account.', 403)
    // People and devices share one map: the key is the user id if there is one, else the uuid. A
    // list saved for a person therefore does not show up under the device.
    town.views.set(endUserId ?? uuid, recent_categories_List)
    return c.body(null, 204)
  })

  main.get('/mobileappext/elongatedButton/homeScreen/:country', (c) =>
    c.json(
      [
        ['directorycat', 'Fewer categories'],
        ['directorycatrightarrow', 'All categories'],
      ].map(([bannerLink, name]) => ({
        bannerLink,
        bannerImage: banner(name!),
        imageSize: 'onebythree',
        linkType: 'internal',
      })) satisfies ElongatedButton[],
    ),
  )
  const weatherBanners: Record<string, [name: string, linkedType: string, bannerLink: string][]> = {
    top: [['Sunny side of giving', 'internal', link('commcustlist-', { id: 'c7' })]],
    bottom: [
      ['Rain or shine', 'external', 'https://example.com'],
      ['Keep cool', 'internal', toPowerBill],
    ],
  }
  main.get(routes.getWeatherBannerImages, (c) => {
    const { country, place } = c.req.param()
    // For BS, the place top gives one banner and bottom gives two. Another country or an unknown
    // place gives an empty data array, not an error.
    const banners = country === 'BS' || country === 'Default' ? (weatherBanners[place] ?? []) : []
    return c.json({
      data: banners.map(([name, linkedType, bannerLink]) => ({
        bannerLink,
        linkedType,
        weatherImage: { filePath: banner(name) },
      })),
    })
  })
}
