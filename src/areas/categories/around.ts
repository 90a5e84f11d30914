import { computed, reactive, shallowReactive } from 'vue'
import type { Place } from '../../platform/directions'
import { milesText, radiusSent } from '../../rules/distances'
import { sameId, type Id } from '../../rules/ids'
import { byText } from '../../rules/lists'
import { radii } from '../../rules/radius'
import type { AroundMeCompany, AroundMeOrder } from '../../services/customer/companies'
import { customerservice } from '../../services/customerservice'
import { eventPage, flurryService } from '../../services/flurryservice'
import { logged } from '../../services/logged'
import { go, kept } from '../../shell/go'
import { log } from '../../shell/log'
import { followPosition, watchPosition, whereDeviceIsNow } from '../../shell/position'
import { whileOpen } from '../../shell/screen'
import { companySearch, type CompanyView } from '../../ui/companysearch'
import { ShowMap } from '../../ui/directions'

const PAGE = 150
const MAP_PAGE = 10
/** Miles by which the circle on the map is larger than the radius */
const MARGIN = 0.91

type View = CompanyView & { category: string }
const orderOf = ({ order }: View): AroundMeOrder => (order === 'DistanceOrder' ? order : 'AllbeticalOrder')

const isWanted = (id: Id, category: string) => category === 'all' || sameId(id, category)

/** The companies around the device, of all categories or of one. */
export function around() {
  const here = whileOpen()
  /** Where the device was when the first page was asked for; the later ones go on from there */
  let place: Place
  /** The same while it is being found out, since a step back asks for several pages at once */
  let locating: Promise<Place>
  let opening = true

  /** The categories of the companies within a radius, by their ids, as far as these are known */
  const known = shallowReactive(kept('categories', () => ({ radius: '', names: new Map<string, string>() })))

  /** Adds the categories of a page of companies. If the chosen one has no company within the radius, all are shown. */
  async function learn(view: View, page: number) {
    const asked = { place, radius: radiusSent(view.radius), page, limit: PAGE, order: orderOf(view) }
    const found = await here(customerservice.getAllcommcusrAroundmeWithOrder(asked))
    if (view.radius !== search.view.radius) return
    const names = new Map(known.radius === view.radius ? known.names : [])
    for (const category of found.flatMap(({ categoryList }) => categoryList ?? []))
      if (category) names.set(String(category.id), category.categoryName)
    Object.assign(known, { radius: view.radius, names })
    if (search.view.category !== 'all' && !names.has(search.view.category)) await choose('all')
  }

  /** One page, for which the picker learns its categories too. An empty first one is asked for once more. */
  async function ask(view: View, page: number, limit: number) {
    if (page === 0) locating = whereDeviceIsNow()
    place = await locating
    if ((page * limit) % PAGE === 0)
      learn(view, (page * limit) / PAGE).catch(() => log.warn('the categories around are not known'))
    const request = () =>
      logged(
        customerservice.getAllcommcusrAroundMeCategoryFilter({
          place,
          radius: radiusSent(view.radius),
          categoryId: view.category,
          page,
          limit,
          commCustName: view.term,
          order: orderOf(view),
        }),
      )
    const again = page === 0 && view.category === 'all' && !opening
    opening = false
    const found = await request()
    return found.length || !again ? found : request()
  }

  void watchPosition()
  followPosition()
  const search = companySearch<AroundMeCompany, { category: string }>({
    choices: { category: 'all' },
    radius: radii[0],
    limit: PAGE,
    oneOfEach: 'commCustName',
    pauses: { onMap: 500 },
    speech: { prompt: '', tells: true },
    opened: () => flurryService.logEvent('AroundMe-Page', eventPage()),
    request: ask,
    map: {
      centre: () => place,
      pause: 2000,
      asksAgain: true,
      windowPerPage: true,
      chips: 'pins',
      async request(view, page) {
        const found = await ask(view, page, MAP_PAGE)
        const points = found
          .filter(
            ({ position, categoryList }) =>
              position && categoryList?.some((one) => one && isWanted(one.id, view.category)),
          )
          .map(({ position: [longitude, latitude], commCustName, addrName, distance }) => ({
            position: [latitude, longitude] as Place,
            title: commCustName,
            lines: [addrName, milesText(distance)],
          }))
        return { points, reach: parseFloat(view.radius) + MARGIN, more: found.length > 0 }
      },
    },
  })

  function choose(category: string) {
    search.view.category = category
    return search.load()
  }

  /** The categories to choose from. While those of a new radius are loading, only the chosen one is listed. */
  const isOffered = (category: string) => known.radius === search.view.radius || category === search.view.category

  return reactive({
    search,
    categories: computed(() => [
      { text: 'All', value: 'all' },
      ...[...known.names]
        .map(([value, text]) => ({ text, value }))
        .filter(({ value }) => isOffered(value))
        .sort(byText(({ text }) => text)),
    ]),
    Categoryupdate: choose,
    update: search.update,
    ClickedOnCustomer: ({ commCustId }: AroundMeCompany) =>
      go(
        'aroundnewcommcustdetails',
        { ID: commCustId },
        { context: { CategoryId: 'Around New', CategoryName: 'Around New' } },
      ),
    ShowMap: (company: AroundMeCompany) => ShowMap([company], place),
  })
}
