import { isPlace } from '../../rules/distances'
import type { CommCustSummary } from '../../services/records'

/** Tells the company's page that a search has led to it, for the count of taps there. */
export const ADVANCED = 'Advance Search'
export const foundBySearch = { CategoryId: ADVANCED, CategoryName: ADVANCED }

/** How people search among all companies, and among merchants. */
export const byName = {
  oneOfEach: 'commCustName',
  emptiedIsAfresh: true,
  speech: { prompt: 'Try saying Company Name only', tells: true, forgetsUnknown: true },
} as const

/** Some lists give the latitude of addresses first; everything that shows companies expects the longitude there. */
export const longitudeFirst = (company: CommCustSummary): CommCustSummary => ({
  ...company,
  commCustAddress: company.commCustAddress
    ?.filter(({ position }) => isPlace(position))
    .map((address) => ({ ...address, position: [address.position[1], address.position[0]] })),
})
