import type { Context } from 'hono'
import { EVERYWHERE, GetDistance } from '../src/rules/distances.ts'
import type { CommCustSummary } from '../src/services/records.ts'
import type { Company } from './town/companies.ts'
import type { Person } from './town/people.ts'
import { picture, scene } from './town/pictures.ts'
import type { Town } from './town/town.ts'

/** A company with its distance from the place that the app sent; 0 miles if that is unknown. */
export function seenFrom(latitude: number, longitude: number, company: Company) {
  const addresses = company.addresses.map((address) => ({
    ...address,
    distance: GetDistance(latitude, longitude, ...address.position),
  }))
  return { company, addresses, distance: Math.min(...addresses.map(({ distance }) => distance)) }
}
export type Seen = ReturnType<typeof seenFrom>

export const summary = ({ company, addresses, distance }: Seen, person?: Person): CommCustSummary => ({
  id: company.id,
  commCustName: company.name,
  commCustImage: { filePath: scene(company.name) },
  commCustIcon: { filePath: picture(company.name) },
  distance,
  avaialbleCoupons: company.offers.includes('coupons'),
  endUserFav: !!person?.favourites.includes(company.id),
  chatStatus: company.offers.includes('chat'),
  tags: company.tags,
  commCustAddress: addresses.map(({ text, position: [latitude, longitude], distance }, place) => ({
    addrName: text,
    position: [longitude, latitude],
    baseLocation: place === 0,
    distance,
  })),
})

/** A company whose addresses have the latitude first, as the server sends favourites and merchants. */
export const latitudeFirst = ({ commCustAddress, ...company }: CommCustSummary): CommCustSummary => ({
  ...company,
  commCustAddress: commCustAddress?.map(({ position: [longitude, latitude], ...address }) => ({
    ...address,
    commCustName: company.commCustName,
    position: [latitude, longitude],
  })),
})

export const pageOf = <T>(c: Context, all: T[]) => {
  const [page, limit] = [Number(c.req.query('page')), Number(c.req.query('limit'))]
  return all.slice(page * limit, (page + 1) * limit)
}

/** Miles within which the app asks for companies; a place of 0,0 is unknown, and then all are near. */
export function reachOf(c: Context) {
  const { latitude, longitude, radius } = c.req.param() as Record<string, string>
  const isKnown = Number(latitude) || Number(longitude)
  return (isKnown && Number(radius)) || EVERYWHERE
}

/** The companies that a request asks for: by category, country, radius and name, in its order. */
export async function find(town: Town, c: Context, accepts: (company: Company) => boolean = () => true) {
  const {
    categoryId = 'all',
    countryCode = 'all',
    latitude,
    longitude,
  } = c.req.param() as Partial<Record<string, string>>
  const { commCustName, order } = await c.req.json<{ commCustName?: string | null; order: string }>()
  const wanted = (commCustName ?? '').toLowerCase()
  return town.companies
    .filter((company) => categoryId === 'all' || company.categoryId === categoryId)
    .filter(({ country }) => countryCode === 'all' || country === countryCode)
    .filter(({ name }) => name.toLowerCase().includes(wanted))
    .filter(accepts)
    .map((company) => seenFrom(Number(latitude), Number(longitude), company))
    .filter(({ distance }) => distance <= reachOf(c))
    .sort((a, b) =>
      order === 'DistanceOrder' ? a.distance - b.distance : a.company.name.localeCompare(b.company.name),
    )
}
