import { directions, type Place } from '../platform/directions'
import type { CompanyAddress } from '../services/records'

const miles = ({ distance = Infinity }: CompanyAddress) => distance

/** Where directions to a company lead: its main address, the last one marked so, else the nearest of all. */
const destination = (addresses: CompanyAddress[]) =>
  addresses.findLast(({ baseLocation }) => baseLocation) ??
  addresses.reduce<CompanyAddress | undefined>(
    (best, next) => (best && miles(best) <= miles(next) ? best : next),
    undefined,
  )

/** Shows the way to a company of a list, whose addresses give their longitude first. Returns where it leads. */
export function ShowMap(addresses: CompanyAddress[] | undefined, from: Place) {
  const address = destination((addresses ?? []).filter(({ position }) => position))
  if (!address) return
  const [longitude, latitude] = address.position
  const to: Place = [latitude, longitude]
  directions.navigate(to, from)
  return to
}
