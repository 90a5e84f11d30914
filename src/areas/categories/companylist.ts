import { reactive, ref, shallowRef } from 'vue'
import type { Place } from '../../platform/directions'
import { EVERYWHERE, radiusSent } from '../../rules/distances'
import { sameId } from '../../rules/ids'
import { radiiOrAll } from '../../rules/radius'
import { followLink } from '../../links/followlink'
import { categoriesService } from '../../services/categoriesservice'
import type { CommCust } from '../../services/customer/company'
import { customerservice } from '../../services/customerservice'
import { logged } from '../../services/logged'
import type { Category, CommCustSummary } from '../../services/records'
import { context } from '../../shell/context'
import { current, go, paramsOf, setTitle } from '../../shell/go'
import { followPosition, watchPosition } from '../../shell/position'
import { preferences } from '../../shell/preferences'
import { whileOpen } from '../../shell/screen'
import { user } from '../../shell/session'
import { companySearch } from '../../ui/companysearch'
import { ShowMap } from '../../ui/directions'
import { toggleFavourite } from '../../ui/favourites'

declare module '../../shell/context' {
  interface AppContext {
    /** The category that was tapped last */
    CURRENT_CATEGORY: Category
    /** The company whose page is open: first as its list shows it, then its whole record */
    CURRENT_CUSTOMER: CommCustSummary | CommCust
  }
}
/** A tap within so many milliseconds after the list has opened was still meant for the screen before */
const BANNER_REST = 500

/** The companies of a category: for a user within the own radius, for a visitor wherever they are. */
export function companylist() {
  const { ID = '' } = paramsOf('commericalcustomers')
  /** The signed-in user; undefined in lists for visitors, also when a user opens them */
  const me = current.name.endsWith('List') ? undefined : user()
  const here = whileOpen()
  const openedAt = Date.now()

  // the list keeps the place where it was opened, known or not
  const known = context.CurrentLatitude != null && (!me || !!context.PositionValue)
  const place: Place = known ? [context.CurrentLatitude!, context.CurrentLongitude ?? 0] : [0, 0]
  void watchPosition()
  followPosition()

  const countryCode = preferences.setCountrycode || 'all'
  const ofCategory = { categoryId: ID, countryCode, place }
  const failure = `unable to get customers by category ID: ${ID}`
  const search = companySearch<CommCustSummary>({
    oneOfEach: 'commCustName',
    keepsRows: true,
    pauses: { order: 1000 },
    radii: radiiOrAll,
    radius: '3.00 Miles',
    speech: { prompt: 'Try saying Company name' },
    request({ term, order }, page, limit) {
      const asked = { ...ofCategory, page, limit, commCustName: term, order }
      const reply = me
        ? customerservice.getAllCustomersallafterreg({ ...asked, endUserId: me.id, radius: radiusSent(me.radius) })
        : customerservice.getAllCustomersByCategoryIDbefore({ ...asked, radius: EVERYWHERE })
      return logged(reply, failure)
    },
    map: {
      centre: () => place,
      pause: 5000,
      chips: 'titles',
      async request({ term, order, radius }, page) {
        const sent = radiusSent(radius)
        const asked = { ...ofCategory, radius: sent, page, limit: 500, commCustName: term, order }
        const found = await logged(customerservice.MApViewforcommcust(asked), failure)
        const points = found.map(({ lattitude, longitude, city = '', addressName, distance }) => ({
          position: [lattitude, longitude] as Place,
          title: city,
          lines: [addressName, distance > 0 ? `${distance} Miles` : ''],
        }))
        return { points, reach: Number(sent), more: page === 0 && !!points.length }
      },
    },
  })

  const category = shallowRef<Category>()
  /** Keeps the banner's room while it loads, and without a banner too if companies are on show that would move up */
  const bannerHasRoom = ref(true)
  function showCategory(record?: Category) {
    category.value = record
    setTitle(record?.categoryName ?? 'Companies')
    bannerHasRoom.value = !!record?.bannerImagePath || search.list.page > 0
  }
  if (preferences.FromDashboardCategory !== 'Entered' && sameId(context.CURRENT_CATEGORY?.id, ID))
    showCategory(context.CURRENT_CATEGORY)
  else here(logged(categoriesService.Categorydata(ID), 'no category')).then(showCategory, () => showCategory())

  return reactive({
    category,
    bannerHasRoom,
    search,
    emptyText:
      countryCode === 'all'
        ? undefined
        : `No companies were found. Only those in ${preferences.setCountryName} are shown, as chosen in the Business Directory.`,
    ClickedOnCustomer: (company: CommCustSummary) =>
      go('customerdetails', { ID: company.id }, { context: { CURRENT_CUSTOMER: company } }),
    toggleFavourite,
    ShowMap: ({ commCustAddress }: CommCustSummary) => ShowMap(commCustAddress, place),
    async bestDealClicked() {
      if (!category.value || Date.now() - openedAt < BANNER_REST) return
      const { type, bannerLink } = category.value
      await followLink(type, bannerLink, { position: place })
    },
  })
}
