/*
 * Answers what the home screen needs: the dashboard of a country, the items behind its tabs,
 * banners and categories. Nearly all of it is built on each request from fixed data of the town
 * and needs no sign-in; only the geofencing test asks for the caller's account.
 */
import type { Banner } from '../../src/services/records.ts'
import { personOf, refuse, type Server } from '../access.ts'
import { categories } from '../town/companies.ts'
import { dashboard, tabItems } from '../town/dashboard.ts'
import { categoryRecord } from '../town/directory.ts'
import { link, toPlatformCoupons, toRelief } from '../town/links.ts'
import { banner } from '../town/pictures.ts'

/** The home dashboard of a country, and what else is laid out by country. */
export function categoriesRoutes({ town, main }: Server) {
  // Only the exact word "after" counts as registered; any other type gets the visitor's dashboard.
  main.get('/mobileApp/dashboardSections/countryCode/:country/registrationType/:type', (c) =>
    c.json(dashboard(c.req.param('country'), c.req.param('type') === 'after')),
  )
  main.get('/mobileApp/dashboardSections/sectionItemId/:id/countryCode/:country', (c) => {
    const items = tabItems(c.req.param('id'))
    return items ? c.json(items) : refuse(c, 'There is nothing behind this item.', 404)
  })

  // The type does not select banners: each type gets the same eight rows and merely marks them.
  // For a type "main" the ids run from main1 to main8, so moving a row changes its id.
  const bannersOf = (type: string) =>
    [
      ['Welcome to Nassau', 'BS', 'internal', 'around'],
      ['Eat out tonight', 'BS', 'internal', link('commcustlist-', { id: 'c1' })],
      ['Shop the market', 'BS', 'internal', link('mcommercedashboard-', { c: 'k28' })],
      ['Weekend deals', 'BS', 'internal', toPlatformCoupons],
      ['Join us', 'BS', 'internal', 'termsconditions'],
      ['Give a little', 'BS', 'internal', toRelief],
      ['New in town', 'BS', 'external', 'https://example.com'],
      ['Welcome', 'Default', 'external', 'https://example.com'],
    ].map(([name, country, linkedType, bannerLink], place): Banner => ({
      id: `${type}${place + 1}`,
      filePath: banner(name!),
      country: country!,
      bannerLink: bannerLink!,
      linkedType: linkedType!,
      type,
    }))
  main.get('/mobileApp/mainBannerImage/type/:type', (c) => c.json(bannersOf(c.req.param('type'))))

  // The companies are passed along because a category's record is made from both.
  main.get('/mobileappext/categories', (c) =>
    c.json(categories.map((category) => categoryRecord(category, town.companies))),
  )

  main.post('/mobileappext/geoFencing/test', async (c) => {
    const { endUserId } = await c.req.json<{ endUserId: string }>()
    return personOf(town, c, endUserId) ? c.body(null, 204) : refuse(c, 'Not your account.', 403)
  })
}
