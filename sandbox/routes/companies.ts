import type { Context } from 'hono'
import { EVERYWHERE, GetDistance } from '../../src/rules/distances'
import type { CommCustMapPoint } from '../../src/services/customer/companies'
import type { CommCustSummary } from '../../src/services/records'
import { routes } from '../../src/services/routes'
import { personOf, refuse, type Server } from '../access'
import type { Company } from '../town/companies'
import type { Person } from '../town/people'
import { picture, scene } from '../town/pictures'

/** A company as far away as it is from the place that the app sent; 0 miles where that is unknown. */
function seenFrom(latitude: number, longitude: number, company: Company) {
  const addresses = company.addresses.map((address) => ({
    ...address,
    distance: GetDistance(latitude, longitude, ...address.position),
  }))
  return { company, addresses, distance: Math.min(...addresses.map(({ distance }) => distance)) }
}
type Seen = ReturnType<typeof seenFrom>

const summary = ({ company, addresses, distance }: Seen, person?: Person): CommCustSummary => ({
  id: company.id,
  commCustName: company.name,
  commCustImage: { filePath: scene(company.name) },
  commCustIcon: { filePath: picture(company.name) },
  distance,
  avaialbleCoupons: company.offers.includes('coupons'),
  endUserFav: !!person?.favourites.includes(company.id),
  commCustAddress: addresses.map(({ text, position: [latitude, longitude], distance }, place) => ({
    addrName: text,
    position: [longitude, latitude],
    baseLocation: place === 0,
    distance,
  })),
})

const pageOf = <T>(c: Context, all: T[]) => {
  const [page, limit] = [Number(c.req.query('page')), Number(c.req.query('limit'))]
  return all.slice(page * limit, (page + 1) * limit)
}

/** Miles within which the app asks for companies; a place of 0,0 is unknown, and then all are near. */
function reachOf(c: Context) {
  const { latitude, longitude, radius } = c.req.param() as Record<string, string>
  return Number(latitude) || Number(longitude) ? Number(radius) : EVERYWHERE
}

/** Lists of companies, and everybody's favourites among them. */
export function companyRoutes({ town, main }: Server) {
  /** The companies that a request asks for: by category, country, radius and name, in its order. */
  async function find(c: Context) {
    const { categoryId, countryCode, latitude, longitude } = c.req.param() as Record<string, string>
    const { commCustName, order } = await c.req.json<{ commCustName: string; order: string }>()
    return town.companies
      .filter((company) => company.categoryId === categoryId)
      .filter(({ country }) => countryCode === 'all' || country === countryCode)
      .filter(({ name }) => name.toLowerCase().includes(commCustName.toLowerCase()))
      .map((company) => seenFrom(Number(latitude), Number(longitude), company))
      .filter(({ distance }) => distance <= reachOf(c))
      .sort((a, b) =>
        order === 'DistanceOrder' ? a.distance - b.distance : a.company.name.localeCompare(b.company.name),
      )
  }
  const message = 'No companies were found.'

  main.post(
    '/mobileApp/beforeReg/categoryId/:categoryId/:latitude/:longitude/country/:countryCode/:radius',
    async (c) => c.json({ data: pageOf(c, await find(c)).map((seen) => summary(seen)), message }),
  )
  main.post(routes.getAllCustomersallafterreg, async (c) => {
    const person = personOf(town, c)
    if (!person) return refuse(c, 'Not your account.', 403)
    return c.json({ data: pageOf(c, await find(c)).map((seen) => summary(seen, person)), message })
  })
  main.post(
    '/mobileApp/beforeReg/mapview/categoryId/:categoryId/:latitude/:longitude/country/:countryCode/:radius',
    async (c) => {
      const near = (await find(c)).flatMap(({ addresses }) =>
        addresses.filter(({ distance }) => distance <= reachOf(c)),
      )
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
    const others = person.favourites.filter((id) => !favCCIds.includes(id))
    person.favourites = c.req.param('change') === 'add' ? [...others, ...favCCIds] : others
    return c.body(null, 204)
  })
}
