import { computed, reactive, ref } from 'vue'
import { dropCoupons } from '../ecommerce/checkout'
import { followItem } from '../../links/items'
import { byPosition } from '../../rules/lists'
import { eventPage, flurryService } from '../../services/flurryservice'
import type { DashboardItem, DashboardSection } from '../../services/records'
import { walletservice } from '../../services/walletservice'
import { context } from '../../shell/context'
import { chooseDashboardCountry, findCountry } from '../../shell/country'
import { go } from '../../shell/go'
import { homeKeys } from '../../shell/homekeys'
import { log } from '../../shell/log'
import { clearHighlight } from '../../shell/menus'
import { watchPosition } from '../../shell/position'
import { preferences } from '../../shell/preferences'
import { dressAlert } from '../../shell/appalert'
import { busyWhile, once, whileOpen } from '../../shell/screen'
import { loadingSections, loadSections } from '../../shell/sections'
import { user } from '../../shell/session'
import { write } from '../../shell/write'
import { chooseCountry } from './countries'
import { homeduties } from './homeduties'

/** The item that lists merchants for restricted credits is shown only to users who have such credits. */
const RESTRICTED_MERCHANTS = 'restrictedompanieslist'

/** The home dashboard, as the server lays it out for a country. */
export function userhome() {
  const here = whileOpen()
  const Restrictedwalletstatus = ref(false)

  write({
    preferences: homeKeys,
    context: { vcommCustName: '' },
  })
  dropCoupons()
  dressAlert({ firm: true })

  // a country that is found later does not change the dashboard that is being loaded
  chooseDashboardCountry()
  const load = () => loadSections().catch(() => log.error('the dashboard could not be loaded'))
  void load()
  if (preferences.settabsCountrycode) context.Countrycode = preferences.settabsCountrycode
  else findCountry()

  const owner = user()
  if (owner)
    here(walletservice.getrestrictedwalletstatus(owner.id)).then(
      ({ data }) => (Restrictedwalletstatus.value = data?.[0] === true),
      () => log.error('it is not known whether the wallet is restricted'),
    )
  void watchPosition({ warmUp: { timeout: 30_000, maximumAge: 10_000, enableHighAccuracy: true } })
  flurryService.logEvent('My Dashboard Opened', eventPage())
  homeduties()

  const sections = (type: DashboardSection['sectionType']) =>
    (context.newlookdashboard ?? []).filter(({ sectionType }) => sectionType === type).map(({ itemsData }) => itemsData)
  const isShown = ({ linkValue }: DashboardItem) => linkValue !== RESTRICTED_MERCHANTS || Restrictedwalletstatus.value

  /** What was tapped is still opening. A tile keeps the others from being tapped, and a slide does not. */
  const buttonclicked = busyWhile()
  const sliding = busyWhile()
  const tap = (busy: typeof sliding) => (item: DashboardItem) => {
    clearHighlight()
    return followItem(item, { busy })
  }

  return reactive({
    header: computed(() => sections('dashboardHeader').map((items) => items.toSorted(byPosition))),
    sliders: computed(() => sections('dasboardSlider')),
    content: computed(() => sections('dasboardContent').map((items) => items.filter(isShown).toSorted(byPosition))),
    isEmpty: computed(() => !context.newlookdashboard?.length),
    loading: loadingSections,
    failed: computed(() => !loadingSections.on && !context.newlookdashboard),
    load,
    buttonclicked,
    sliding,
    clickedonsectionitem: tap(buttonclicked),
    bestDealClicked: tap(sliding),
    /** A country that was picked makes home open afresh. */
    changeCountry: once(async () => {
      if (await chooseCountry()) await go('categories')
    }),
  })
}
