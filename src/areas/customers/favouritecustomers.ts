/*
 * Shows the companies a user favours as a list and as pins on a map, both drawn from one array
 * held in memory. `find` fills that array on first use, with distances measured and the nearest
 * company first, and then only filters it by the term. The list request may sort the result by
 * name, while the map request flattens it into addresses and cuts them to a radius. Removing a
 * favourite has to change both the array and the records on show.
 */
import { reactive } from 'vue'
import type { Place } from '../../platform/directions'
import { milesText } from '../../rules/distances'
import { byText, holds } from '../../rules/lists'
import { rounded } from '../../rules/money'
import { radiiOrAll } from '../../rules/radius'
import { customerservice } from '../../services/customerservice'
import { eventPage, flurryService } from '../../services/flurryservice'
import { logged } from '../../services/logged'
import type { CommCustSummary } from '../../services/records'
import { go } from '../../shell/go'
import { distancefactory, followPosition, watchPosition, whereDeviceIs } from '../../shell/position'
import { preferences } from '../../shell/preferences'
import { user } from '../../shell/session'
import { write } from '../../shell/write'
import { companySearch } from '../../ui/companysearch'
import { countryBanners } from '../../ui/countrybanners'
import { ShowMap } from '../../ui/directions'
import { toggleFavourite } from '../../ui/favourites'
import { longitudeFirst } from './found'

const MOST_PINS = 500
/** Miles by which the circle on the map reaches beyond the farthest pin, and its radius without any pin */
const MARGIN = 2.01
const EMPTY = 3

/** A company as far away as its main address, or else the nearest one; 0 miles without any. */
function measured(company: CommCustSummary): CommCustSummary {
  // Positions must arrive here with the longitude first, while the distance is asked for with the
  // latitude first.
  const commCustAddress = company.commCustAddress?.map((address) => {
    const [longitude, latitude] = address.position
    return { ...address, distance: distancefactory.GetDistanceFromMe(latitude, longitude) }
  })
  const miles = (commCustAddress ?? []).map(({ distance }) => distance)
  const main = commCustAddress?.findLast(({ baseLocation }) => baseLocation)
  // With addresses 5 and 2 miles away, the company counts as 5 if the first is the base location
  // and as 2 if neither is. The length is checked because `Math.min()` without arguments gives
  // Infinity.
  return { ...company, commCustAddress, distance: main?.distance ?? (miles.length ? Math.min(...miles) : 0) }
}

/**
 * An empty term lets every company through; otherwise the name or one of the tags has to hold it.
 */
const isLike =
  (term: string) =>
  ({ commCustName, tags = [] }: CommCustSummary) =>
    [commCustName, ...tags].some((text) => !term || holds(text, term))

/** The companies that the user favours. They are loaded once; search, order and map choose among them. */
export function favouritecustomers() {
  const me = user()!
  void watchPosition()
  followPosition()
  write({ context: { vcommCustName: '', Countrycode: preferences.currentcountycode } })
  flurryService.logEvent('My Favourites', eventPage())

  /** The nearest first */
  let favourites: CommCustSummary[] | undefined
  async function find(term: string) {
    // The array is assigned only after the reply, so a request that throws leaves it unset and the
    // next search asks again. `longitudeFirst` has to run before `measured`, which reads the
    // longitude first. Distances stay as measured at this load.
    favourites ??= ((await logged(customerservice.getAllFavarouteCustomersNew(me.id))).data ?? [])
      .map((company) => measured(longitudeFirst(company)))
      .sort((a, b) => a.distance! - b.distance!)
    return favourites.filter(isLike(term))
  }

  const search = companySearch<CommCustSummary>({
    limit: Infinity,
    pauses: { order: 1000 },
    radii: radiiOrAll,
    radius: '3.00 Miles',
    speech: { prompt: 'Try saying Company name' },
    async request({ term, order }) {
      const found = await find(term)
      // The array is already in order of distance. `toSorted` makes a copy, so sorting by name
      // does not disturb that order for later searches or the map.
      return order === 'DistanceOrder' ? found : found.toSorted(byText(({ commCustName }) => commCustName))
    },
    map: {
      centre: whereDeviceIs,
      chips: 'titles',
      async request({ term, radius }) {
        const addresses = (await find(term)).flatMap(({ commCustAddress = [] }) => commCustAddress)
        const farthest = Math.max(...addresses.map(({ distance }) => distance!))
        // '3.00 Miles' is read as 3. For 'ALL' with the farthest address at 4.5 miles, the reach
        // is about 6.51. Without addresses `farthest` is -Infinity, so the fixed radius is used
        // instead.
        const reach = radius !== 'ALL' ? parseFloat(radius) : addresses.length ? rounded(farthest + MARGIN) : EMPTY
        // Cutting to the most pins comes after the filter, so addresses out of reach take up no
        // room, and those of the nearest companies are kept first. The map wants the latitude
        // first, so each position is turned round again.
        const points = addresses
          .filter(({ distance }) => rounded(distance!) <= reach)
          .slice(0, MOST_PINS)
          .map(({ position: [longitude, latitude], commCustName = '', addrName = '', distance }) => ({
            position: [latitude, longitude] as Place,
            title: commCustName,
            lines: [addrName, milesText(distance!)],
          }))
        return { points, reach }
      },
    },
  })

  return reactive({
    banners: countryBanners('favourites'),
    search,
    ClickedOnCustomer: ({ id }: CommCustSummary) => go('favouritecustomersdetails', { ID: id }),
    async toggleFavourite(company: CommCustSummary) {
      // Any other outcome leaves the list as it is. After a removal the company leaves the array
      // too, or the next search would bring it back.
      if ((await toggleFavourite(company)) !== 'UnFavourited') return
      const isOther = ({ id }: CommCustSummary) => id !== company.id
      favourites = favourites?.filter(isOther)
      search.list.records = search.list.records.filter(isOther)
    },
    ShowMap: ({ commCustAddress }: CommCustSummary) => ShowMap(commCustAddress, whereDeviceIs()),
  })
}
