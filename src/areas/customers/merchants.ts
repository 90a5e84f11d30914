/*
 * Lists merchants for a signed-in user through the shared company search, which asks the server
 * again with each term and order. Each reply passes through `longitudeFirst` before it reaches the
 * list, so that maps and distances read the coordinates the right way round. The place is taken
 * once on entry and serves both the requests and the directions.
 */
import { reactive } from 'vue'
import { respell } from '../../rules/texts'
import { customerservice } from '../../services/customerservice'
import { eventPage, flurryService } from '../../services/flurryservice'
import { logged } from '../../services/logged'
import type { CommCustSummary } from '../../services/records'
import { go } from '../../shell/go'
import { locateOnce, whereDeviceIs } from '../../shell/position'
import { user } from '../../shell/session'
import { write } from '../../shell/write'
import { companySearch } from '../../ui/companysearch'
import { ShowMap } from '../../ui/directions'
import { toggleFavourite } from '../../ui/favourites'

import { byName, foundBySearch, longitudeFirst } from './found'

/** The merchants who take restricted credits. */
export function merchants() {
  // A signed-in user is required, since the id is read from here without a check.
  const me = user()!
  const place = whereDeviceIs()
  void locateOnce({ enableHighAccuracy: true })

  write({ context: { vcommCustName: '' } })
  const search = companySearch<CommCustSummary>({
    ...byName,
    limit: Infinity,
    pauses: { typed: 1000 },
    respell,
    opened: () => flurryService.logEvent('Restricted Comapnies-Viewed', eventPage()),
    async request({ term, order }) {
      // An empty term is sent as null, so that no name is asked for.
      const found = await logged(
        customerservice.getrestrictedcomapnieslist({ place, endUserId: me.id, commCustName: term || null, order }),
      )
      // This also drops addresses whose position is no valid place; the company itself stays in
      // the list.
      return found.map(longitudeFirst)
    },
  })

  return reactive({
    search,
    ClickedOnCustomer: ({ id }: CommCustSummary) =>
      go('restrictadvancecustomerdetails', { ID: id }, { context: foundBySearch }),
    toggleFavourite,
    ShowMap: ({ commCustAddress }: CommCustSummary) => ShowMap(commCustAddress, place),
  })
}
