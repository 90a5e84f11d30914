/*
 * Builds the state of a searchable, paged list of companies, with one path for a signed-in user
 * and another for a visitor. Who is signed in is read once on entry, and that decides the
 * requests, the page limit, the pauses and whether a radius is offered. The search calls `ask` for
 * each page; a newly picked radius changes what `ask` reads, and the list is then loaded again.
 * Taps on a company are counted in the background while its page opens.
 */
import { computed, reactive, ref, shallowReactive } from 'vue'
import { saveProfile } from '../account/saveprofile'
import { radiusSent } from '../../rules/distances'
import type { Id } from '../../rules/ids'
import { customerservice } from '../../services/customerservice'
import { eventPage, flurryService } from '../../services/flurryservice'
import { logged } from '../../services/logged'
import type { CommCustSummary } from '../../services/records'
import { alert } from '../../shell/dialogs'
import { go, kept } from '../../shell/go'
import { log } from '../../shell/log'
import { locateOnce, whereDeviceIs } from '../../shell/position'
import { user } from '../../shell/session'
import { write } from '../../shell/write'
import { companySearch, type CompanyView } from '../../ui/companysearch'
import { ShowMap } from '../../ui/directions'
import { toggleFavourite } from '../../ui/favourites'
import { ADVANCED, byName, foundBySearch } from './found'

/**
 * Reads the earlier count and sends it back plus one: 4 becomes 5, and a company without an entry
 * in this category starts at 1.
 */
async function countTap(endUserId: Id, company: Id) {
  const earlier = await customerservice.getAllCount(endUserId, ADVANCED, company)
  const count = earlier.find(({ categoryId }) => categoryId === ADVANCED)?.count ?? 0
  await customerservice.getcountofapppage({
    endUserId,
    commCustId: company,
    categoryId: ADVANCED,
    categoryName: ADVANCED,
    count: count + 1,
    clickedTime: Date.now(),
  })
}

/** All companies: for a user within the own radius, for a visitor wherever they are. */
export function allentries() {
  const me = user()
  const place = whereDeviceIs()
  // Coordinates of 0,0 count as not located. This is settled on entry, so a position found later
  // does not change it.
  const isLocated = place.some(Boolean)
  void locateOnce({ enableHighAccuracy: true })

  /** A radius that was chosen here and is not saved yet, or could not be saved; it applies to this list only */
  const own = shallowReactive(kept('radius', () => ({ radius: '' })))
  // An unsaved choice goes before the stored radius. The empty string falls through, so clearing
  // `own.radius` hands over to the user's own value, or to 'ALL' if there is none.
  const radius = computed(() => own.radius || user()?.radius || 'ALL')

  const count = ref<number>()
  if (!me)
    customerservice.getAllCustomersCount().then(
      (all) => (count.value = all),
      () => log.warn('the companies were not counted'),
    )

  async function ask({ term, order, spoken }: CompanyView, page: number, limit: number) {
    const chosen = me ? radius.value : 'ALL'
    // A name searched at any distance from an unlocated device is sent with radius 0; in all other
    // cases `radiusSent` turns the chosen text into what is sent.
    const sent = term && chosen === 'ALL' && !isLocated ? 0 : radiusSent(chosen)
    const asked = { place, radius: sent, page, limit, commCustName: term, order }
    if (me)
      return term
        ? customerservice.GetAllAdvanceSearchWithallSearch({ ...asked, endUserId: me.id })
        : customerservice.GetAllAdvanceSearchWithall({ ...asked, endUserId: me.id })
    return term
      ? customerservice.GetAllAdvancesearchBeforeRegSearch({ ...asked, order: spoken ? 'Alphabeticalorder' : order })
      : customerservice.GetAllAdvancesearchBeforeReg(asked)
  }

  write({ context: { vcommCustName: '' } })
  const search = companySearch<CommCustSummary>({
    ...byName,
    limit: ({ term }) => (term && !me ? 100 : 150),
    // `count` is filled for visitors only, so a user's list, a search by name and a failed count
    // have no known total.
    total: ({ term }) => (term ? undefined : count.value),
    pauses: { typed: me ? 1000 : 2000 },
    opened: () => flurryService.logEvent(`${me ? '' : 'Before - '}Advance search-Viewed`, eventPage()),
    request: (view, page, limit) => logged(ask(view, page, limit)),
  })

  return reactive({
    search,
    /** Undefined for visitors, who have no radius */
    radius: me && radius,
    async update(chosen: string) {
      // Must be set before the load, because `ask` reads the radius when it is called.
      own.radius = chosen
      void search.load({ anyLength: true })
      try {
        await saveProfile({ radius: chosen })
        // Another radius may have been picked while this one was being saved; that later choice
        // must stay, so only the value just saved is cleared.
        if (own.radius === chosen) own.radius = ''
      } catch {
        await alert('Your radius of interest could not be saved. It holds for this list only.')
      }
    },
    ClickedOnCustomer({ id }: CommCustSummary) {
      // Not awaited, so a slow or failed count neither delays nor stops the way to the company's
      // page.
      if (me) countTap(me.id, id).catch(() => log.warn('a tap was not counted'))
      return go('advancecustomerdetails', { ID: id }, { context: foundBySearch })
    },
    toggleFavourite,
    ShowMap: ({ commCustAddress }: CommCustSummary) => ShowMap(commCustAddress, place),
  })
}
