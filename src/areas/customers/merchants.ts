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
import { Click_favarote } from '../../ui/favourites'

import { byName, foundBySearch, longitudeFirst } from './found'
import { moments } from './moments'

/** The merchants who take restricted credits. */
export function merchants() {
  const me = user()!
  const place = whereDeviceIs()
  void locateOnce({ enableHighAccuracy: true })

  const appear = moments((change) => (change === 'typed' ? 1000 : 0))
  write({ context: { vcommCustName: '' } })
  const search = companySearch<CommCustSummary>({
    ...byName,
    limit: Infinity,
    pauses: { typed: 1000 },
    respell,
    opened: () => flurryService.logEvent('Restricted Comapnies-Viewed', eventPage()),
    async request(view, page) {
      const { term, order } = view
      const found = await logged(
        customerservice.getrestrictedcomapnieslist({ place, endUserId: me.id, commCustName: term || null, order }),
      )
      await appear(view, page)
      return found.map(longitudeFirst)
    },
  })

  return reactive({
    search,
    ClickedOnCustomer: ({ id }: CommCustSummary) =>
      go('restrictadvancecustomerdetails', { ID: id }, { context: foundBySearch }),
    Click_favarote,
    ShowMap: ({ commCustAddress }: CommCustSummary) => ShowMap(commCustAddress, place),
  })
}
