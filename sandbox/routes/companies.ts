/*
 * Lists the companies of a category near a place, as summaries or as map points, and keeps
 * people's favourites. Each search goes through find and is then cut by pageOf; the signed-in list
 * also hands the person to summary, which the visitor's list does without.
 */
import type { CommCustMapPoint } from '../../src/services/customer/companies.ts'
import { routes } from '../../src/services/routes.ts'
import { personOf, refuse, type Server } from '../access.ts'
import { find, pageOf, reachOf, summary } from '../find.ts'

/** The lists and maps of a category's companies, and the hearts in them. */
export function companyRoutes({ town, main }: Server) {
  const message = 'No companies were found.'

  main.post(
    '/mobileApp/beforeReg/categoryId/:categoryId/:latitude/:longitude/country/:countryCode/:radius',
    async (c) => c.json({ data: pageOf(c, await find(town, c)).map((seen) => summary(seen)), message }),
  )
  main.post(routes.getAllCustomersallafterreg, async (c) => {
    const person = personOf(town, c)
    if (!person) return refuse(c, 'Not your account.', 403)
    return c.json({ data: pageOf(c, await find(town, c)).map((seen) => summary(seen, person)), message })
  })
  main.post(
    '/mobileApp/beforeReg/mapview/categoryId/:categoryId/:latitude/:longitude/country/:countryCode/:radius',
    async (c) => {
      // Each address becomes a point of its own, so a company with two branches can appear twice.
      // Distances are tested again per address, which leaves out a company's branches beyond the
      // reach.
      const near = (await find(town, c)).flatMap(({ addresses }) =>
        addresses.filter(({ distance }) => distance <= reachOf(c)),
      )
      // Paging comes after the filter and counts points, not companies. The city is the second
      // part of the text, Nassau in "Bay Street, Nassau", and 1.236 is sent as 1.24.
      return c.json(
        pageOf(c, near).map(({ text, position: [lattitude, longitude], distance }): CommCustMapPoint => ({
          lattitude,
          longitude,
          city: text.split(', ')[1],
          addressName: text,
          distance: Number(distance.toFixed(2)),
        })),
      )
    },
  )

  main.put('/mobileappext/endUserFavoirtes/:change{add|remove}', async (c) => {
    const { endUserId, favCCIds } = await c.req.json<{ endUserId: string; favCCIds: string[] }>()
    const person = personOf(town, c, endUserId)
    if (!person) return refuse(c, 'Not your account.', 403)
    // The sent ids are removed in both cases, so adding one again does not double it but moves it
    // to the end: a, b with a, c added gives b, a, c.
    const others = person.favourites.filter((id) => !favCCIds.includes(id))
    person.favourites = c.req.param('change') === 'add' ? [...others, ...favCCIds] : others
    return c.body(null, 204)
  })
}
