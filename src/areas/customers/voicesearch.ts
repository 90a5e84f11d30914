/*
 * Searches for one term, taken from the shared context on entry, in two places at once. A paged
 * list asks for companies, while a separate load finds categories and, for users, asks whether
 * such a company exists at all. The two fail and load independently, and the computed flags join
 * them into what the screen tells. Each tap is logged with the origin of the search before it
 * opens a page; favourites are logged before and after the change.
 */
import { computed, reactive } from 'vue'
import { byText, holds } from '../../rules/lists'
import type { ListOrder } from '../../services/customer/companies'
import { categoriesService } from '../../services/categoriesservice'
import { customerservice } from '../../services/customerservice'
import { eventPage, flurryService } from '../../services/flurryservice'
import type { Category, CommCustSummary } from '../../services/records'
import { context } from '../../shell/context'
import { go } from '../../shell/go'
import { locateOnce, whereDeviceIs } from '../../shell/position'
import { loaded } from '../../shell/screen'
import { user } from '../../shell/session'
import { write } from '../../shell/write'
import { noOrigin } from '../../ui/companysearch'
import { ShowMap } from '../../ui/directions'
import { toggleFavourite } from '../../ui/favourites'
import { pagedList } from '../../ui/pagedlist'
import { foundBySearch } from './found'

const order: ListOrder = 'Alphabeticalorder'

/** Categories and companies whose names hold the searched term. */
export function voicesearch() {
  const me = user()
  const term = context.vcommCustName?.trim() ?? ''
  const place = whereDeviceIs()
  void locateOnce({ enableHighAccuracy: true })

  // No radius and 'ALL' both become 0. Otherwise only the word is taken out: '5.00 Miles' becomes
  // '5.00 ', still a text and with its blank.
  const radius = !me?.radius || me.radius === 'ALL' ? 0 : me.radius.replace('Miles', '')
  const list = pagedList<CommCustSummary, string>({
    limit: 100,
    request(commCustName, page, limit) {
      const asked = { place, page, limit, commCustName, order }
      // Only the request for users carries an id and a radius; visitors search without a limit of
      // distance.
      return me
        ? customerservice.getAllCustomersWithFavsadvanceNewSearch({ ...asked, endUserId: me.id, radius })
        : customerservice.getAllCustomersNewSearch(asked)
    },
  })

  /**
   * Categories with that name and, for users who see only a part of the companies, whether such a company exists
   * elsewhere
   */
  const beside = loaded(async () => {
    // Without a term nothing is asked, and `isEmpty` is true from the start.
    if (!term) return { categories: [], isElsewhere: false }
    // Both requests run side by side, and if either fails the whole load fails. For a visitor the
    // second entry is no request at all, so `known` has no message and `isElsewhere` is false.
    const [all, known] = await Promise.all([
      categoriesService.getAllCategories(),
      me && customerservice.getCommcustAvailablity(term),
    ])
    const categories = all
      .filter(({ categoryName }) => holds(categoryName, term))
      .sort(byText(({ categoryName }) => categoryName))
    // The reply carries its answer as the text 'true', not as a boolean.
    return { categories, isElsewhere: known?.message === 'true' }
  })

  write({ preferences: noOrigin })
  if (term) {
    void list.open(term)
    flurryService.logEvent(`Voice/Global- ${me ? 'Registered' : 'UnRegistered'}`, { SearchName: term })
    flurryService.logEvent(term, eventPage())
  }
  const origin = context.Searchdatafrom || 'From Advance Search'
  const logTap = (name: string, words = '') => flurryService.logEvent(origin + words, eventPage(name))

  // The page has to be above 0, or the screen would say that nothing was found before the first
  // companies have arrived.
  const isEmpty = computed(() => !term || (list.page > 0 && !list.shown.length))
  return reactive({
    term,
    list,
    ...beside,
    /** Companies that were found are shown all the same. */
    failed: computed(() => beside.failed.value && (isEmpty.value || (list.failed && !list.page))),
    /** Asks once more for whatever has failed */
    load() {
      // The companies are asked for again only after a failure, going on from the page that is
      // due; the categories are loaded each time.
      if (list.failed) void list.next()
      return beside.load()
    },
    /** No company was found, which is told in the place of the list. */
    isEmpty,
    /** A company of that name exists, but not within the user's radius. */
    isTooFar: computed(() => isEmpty.value && !!beside.data.value?.isElsewhere),
    CategoryOnClick(category: Category) {
      logTap(category.categoryName)
      // Users and visitors have separate states for a category's companies. The category itself
      // travels in the context, its id in the parameters.
      return go(
        me ? 'searchcommericalcustomers' : 'searchcommericalcustomersList',
        { ID: category.id },
        { context: { CURRENT_CATEGORY: category } },
      )
    },
    ClickedOnCustomer({ id, commCustName }: CommCustSummary) {
      logTap(commCustName)
      return go(
        'advancecustomerdetailsDashboard',
        { ID: id },
        { context: foundBySearch, preferences: { CouponsCustPageCommcustDetails: 'EnteredFromvoice' } },
      )
    },
    async toggleFavourite(company: CommCustSummary) {
      const words = '- Click on Fav icon'
      logTap(company.commCustName, words)
      const outcome = await toggleFavourite(company)
      // Without an outcome only the tap is logged, not a new status.
      if (outcome) logTap(company.commCustName, `${words} and Fav status-${outcome}`)
    },
    ShowMap({ commCustName, commCustAddress }: CommCustSummary) {
      const destination = ShowMap(commCustAddress, place)
      // Directions are logged only if there was a destination to open, with its parts joined by
      // commas.
      if (destination) logTap(commCustName, `- route Map  directions${destination.join()}`)
    },
    profilenavigation: () => go('profile'),
  })
}
