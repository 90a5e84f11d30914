import { reactive, ref, shallowRef } from 'vue'
import type { Place } from '../platform/directions'
import { EVERYWHERE, radiusSent } from '../rules/distances'
import { sameId } from '../rules/ids'
import { tooShort } from '../rules/texts'
import { followLink } from '../router/followlink'
import { categoriesService } from '../services/categoriesservice'
import type { CommCust } from '../services/customer/company'
import type { ListOrder } from '../services/customer/companies'
import { customerservice } from '../services/customerservice'
import { logged } from '../services/logged'
import type { Category, CommCustSummary } from '../services/records'
import { context } from '../shell/context'
import { current, go, paramsOf, setTitle } from '../shell/go'
import { followPosition, watchPosition } from '../shell/position'
import { preferences } from '../shell/preferences'
import { whileOpen } from '../shell/screen'
import { user } from '../shell/session'
import { write } from '../shell/write'
import { companyMap } from '../ui/companymap'
import { ShowMap } from '../ui/directions'
import { Click_favarote } from '../ui/favourites'
import { pagedList } from '../ui/pagedlist'
import { spokenSearch } from '../ui/spokensearch'

declare module '../shell/context' {
  interface AppContext {
    /** The category that was tapped last */
    CURRENT_CATEGORY: Category
    /** The company whose page is open: first as its list shows it, then its whole record */
    CURRENT_CUSTOMER: CommCustSummary | CommCust
  }
}
declare module '../shell/preferences' {
  interface Preferences {
    enteringfromApppagechannellistnew: string
    /** "clicked" once a list of companies has shown its map */
    Mapdata: string
  }
}

/** A list of companies is on no way back of the shop, a channel or the wallet. */
const noOrigin = {
  ffFinalcommcustID: '',
  ffFinalID: '',
  bannerimage: '',
  FromShopNowDashboard: '',
  FromDashboardDonate: '',
  enteringfromApppagechannellistnew: '',
  enteringfromApppagechannellistnewChannelType: '',
  FromDashboardEvents: '',
  FromDashboardEventsAppPagechannelslist: '',
  gotoapppage: '',
}

const RadiusValesdata = ['1.00 Miles', '3.00 Miles', '5.00 Miles', '10.00 Miles', 'ALL']
const firstRadius = '3.00 Miles'
/** Milliseconds in which a tap was still meant for the screen before */
const BANNER_REST = 500
const ORDER_PAUSE = 1000

/** The companies of a category: for a user within the own radius, for a visitor wherever they are. */
export function companylist() {
  const name = current.name === 'commericalcustomersList' ? 'commericalcustomersList' : 'commericalcustomers'
  const { ID = '' } = paramsOf(name)
  /** Nobody in the visitors' list, whoever opens it */
  const me = name === 'commericalcustomers' ? user() : undefined
  const here = whileOpen()
  const openedAt = Date.now()

  write({ preferences: noOrigin })
  context.CategorySearch = ''
  if (preferences.setCountryName === 'All Countries') preferences.setCountrycode = 'all'
  const country = preferences.setCountrycode || 'all'

  // the list keeps the place where it was opened, known or not
  const known = context.CurrentLatitude != null && (!me || !!context.PositionValue)
  const place: Place = known ? [context.CurrentLatitude!, context.CurrentLongitude ?? 0] : [0, 0]
  void watchPosition()
  followPosition()

  const category = shallowRef<Category>()
  function showCategory(record: Category) {
    category.value = record
    setTitle(record.categoryName)
  }
  if (preferences.FromDashboardCategory !== 'Entered' && sameId(context.CURRENT_CATEGORY?.id, ID))
    showCategory(context.CURRENT_CATEGORY!)
  else here(logged(categoriesService.Categorydata(ID), 'no category')).then(showCategory, () => {})

  const Comapnysearch = ref('')
  const order = ref<ListOrder>('DistanceOrder')
  const failure = `unable to get customers by category ID: ${ID}`

  const list = pagedList<CommCustSummary, { term: string; order: ListOrder }>({
    oneOfEach: 'commCustName',
    request({ term, order }, page, limit) {
      const asked = [page, limit, term, order, country] as const
      const reply = me
        ? customerservice.getAllCustomersallafterreg(ID, me.id, ...place, radiusSent(me.radius), ...asked)
        : customerservice.getAllCustomersByCategoryIDbefore(ID, ...place, EVERYWHERE, ...asked)
      return logged(reply, failure)
    },
  })

  const map = companyMap({
    radii: RadiusValesdata,
    radius: firstRadius,
    pause: 5000,
    pages: 2,
    chips: 'titles',
    async request(page, radius) {
      preferences.Mapdata = 'clicked'
      const [term, sorted] = [Comapnysearch.value, order.value]
      const points = await logged(
        customerservice.MApViewforcommcust(ID, ...place, radius, page, 500, term, sorted, country),
        failure,
      )
      return points.map(({ lattitude, longitude, city, addressName, distance }) => ({
        position: [lattitude, longitude],
        title: city ?? '',
        lines: [addressName, `${distance} Miles`],
      }))
    },
  })

  /** A term that is too short asks for nothing; the companies stay. */
  function load(pause?: number) {
    if (!tooShort(Comapnysearch.value)) void list.open({ term: Comapnysearch.value, order: order.value }, pause)
  }
  function mapviewnormal() {
    if (tooShort(Comapnysearch.value)) map.close()
    else void map.load(place)
  }
  function searchBasedOnService(text: string) {
    Comapnysearch.value = text
    if (map.shown) mapviewnormal()
    else load()
  }
  load()

  return reactive({
    category,
    Comapnysearch,
    order,
    list,
    map,
    searchBasedOnService,
    mapviewnormal,
    speech: spokenSearch({
      prompt: 'Try saying Company name',
      heard: searchBasedOnService,
      failed: () => go(name, { ID }),
    }),
    update(radius: string) {
      map.radius = radius
      mapviewnormal()
    },
    /** Orders the companies by name ("Alpha") or by distance, and leads back from the map to them. */
    clickonalpalocaltion(kind: 'Alpha' | 'Loc') {
      order.value = kind === 'Alpha' ? 'Alphabeticalorder' : 'DistanceOrder'
      map.close()
      map.radius = firstRadius
      load(ORDER_PAUSE)
    },
    ClickedOnCustomer: (company: CommCustSummary) =>
      go('customerdetails', { ID: company.id }, { context: { CURRENT_CUSTOMER: company } }),
    Click_favarote,
    ShowMap: ({ commCustAddress }: CommCustSummary) => ShowMap(commCustAddress, place),
    async bestDealClicked() {
      if (!category.value || Date.now() - openedAt < BANNER_REST) return
      const { type, bannerLink } = category.value
      await followLink(type, bannerLink, { position: place })
    },
  })
}
