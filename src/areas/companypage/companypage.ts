import { computed, reactive, ref } from 'vue'
import { sameId } from '../../rules/ids'
import { unique } from '../../rules/lists'
import { forgetLink } from '../../links/wanted'
import type { CommCust } from '../../services/customer/company'
import { eventPage, flurryService } from '../../services/flurryservice'
import type { CompanyPage } from '../../shell/companypages'
import { context } from '../../shell/context'
import { openPicker } from '../../shell/dialogs'
import { current, paramsOf, setTitle } from '../../shell/go'
import { whereDeviceIs } from '../../shell/position'
import { emptied } from '../../shell/preferences'
import { dressAlert } from '../../shell/appalert'
import { busyWhile, latest, pause, whileOpen } from '../../shell/screen'
import { signedIn, user } from '../../shell/session'
import { write } from '../../shell/write'
import ChoiceList from '../../ui/ChoiceList.vue'
import { run } from './actions'
import { ChannelEmailCall, contactKinds, contactsOf, type ContactKind } from './contact'
import { loadOffers, takeCompany } from './load'
import { inOrderOfArrival, menuOf, type MenuRow } from './menu'
import { forgetCompany, getCompany } from './onshow'
import type { CompanyPageData, OpenCompany } from './page'
import { variantOf, type Variant } from './variants'

/** Marks for the way back that end on every company page. */
const ended = {
  AdvertisementCustPageCommcustDetails: '',
  IndivudualAllCoupon: '',
  Globallinks: '',
  AppPageGlobalCommcustID: '',
  EnteringtoAppPageLinks: '',
  EcommerceIndivudualCommcustId: '',
  EcommerceIndivudualCommcustname: '',
}

/** Milliseconds after which the menu is shown even if a part of it is still loading */
const SETTLES_WITHIN = 2000

/** Whether the menu is a grid. The user's choice for all company pages comes first, then the company's own view. */
function showsGrid({ channel_view_type }: CommCust, { forUsers }: Variant, before: boolean) {
  const visitorsChoice = forUsers ? undefined : context.Endusergridviewflag
  const choice = signedIn() ? (user()!.endUser_channel_view_type ?? 'default') : visitorsChoice
  if (choice === 'default') return channel_view_type === 'grid'
  return choice === 'Grid View' || (choice !== 'List View' && before)
}

/** One company: how to reach it, and the channels that it offers. */
export function companypage() {
  const state = current.name as CompanyPage
  const { ID = '' } = paramsOf(state)
  const variant = variantOf(state)
  const here = whileOpen()
  const busy = busyWhile()
  const gridView = ref(true)
  const failed = ref(false)
  const settled = ref(false)
  const openedAt = whereDeviceIs()

  // the data from the list that led here is shown until the company's record has loaded
  const known = sameId(context.CURRENT_CUSTOMER?.id, ID) ? context.CURRENT_CUSTOMER : undefined
  if (known) showName(known)
  forgetCompany()
  write({ preferences: { ...ended, ...emptied(variant.ends), IndivudualCommcustId: ID } })
  dressAlert({ alone: variant.alertsAlone })

  const data: CompanyPageData = {
    variant,
    origin: variant.origin(),
    CustomerID: ID,
    start: variant.followsDevice ? whereDeviceIs : () => openedAt,
    Customer: undefined,
    ImageChannels: [],
    ServiceChannels: [],
    ComcustomerLatlongarray: [],
    SurveyChannels: [],
    newSurveyChannels: [],
    StatusAdmin: false,
    POSPrivateChannel: undefined,
    PremPOSPrivateChannel: undefined,
    privatechannel: [],
    PVMprivatechannel: [],
    taps: 0,
  }
  const page = reactive(data) as CompanyPageData
  /** The page as the actions of taps get it, which run only once the company's record is there. */
  const open = Object.assign(page, { here: latest(), busy }) as OpenCompany

  async function loadRecord() {
    try {
      const record = await here(busy.during(getCompany(ID)))
      takeCompany(page, record)
      showName(record)
      gridView.value = showsGrid(record, variant, gridView.value)
      const event = signedIn() ? variant.opened.user : variant.opened.visitor
      if (event) flurryService.logEvent(event, eventPage(record.commCustName))
    } catch {
      failed.value = true
    }
  }
  async function load() {
    failed.value = settled.value = false
    const record = loadRecord()
    // waits for the whole menu, since one that is still growing would move under the finger
    await Promise.race([loadOffers(page, here), pause(SETTLES_WITHIN)])
    settled.value = true
    await record
  }
  void load()

  const arrived = inOrderOfArrival()
  const menu = computed(() => (settled.value ? arrived(menuOf(page)) : []))
  /** Drops the result of an earlier tap or link that is still loading, so that it does not open over a newer one. */
  function forgetEarlierTaps() {
    forgetLink()
    void open.here(Promise.resolve())
  }
  return reactive({
    page,
    head: computed(() => page.Customer ?? known),
    busy,
    failed,
    load,
    settled,
    gridView,
    menu,
    tiles: computed(() => unique(menu.value, 'key')),
    contacts: computed(() =>
      contactKinds(page.Customer).map((kind) => ({ kind, name: contactsOf(page.Customer, kind)[0]!.name })),
    ),
    forgetEarlierTaps,
    contact(kind: ContactKind) {
      forgetEarlierTaps()
      if (kind === 'Phone' || kind === 'Email') return ChannelEmailCall(open, kind)
      return run(open, [kind === 'sms' ? 'chattele' : 'chat'])
    },
    /** Handles a tap on a row or a tile. The list unfolds a heading's rows itself; the grid offers them in a dialog. */
    async choose({ tap, label, rows = [] }: MenuRow) {
      forgetEarlierTaps()
      if (tap) return run(open, tap)
      const choices = rows.map((row, place) => ({ text: row.label, detail: row.value, value: String(place) }))
      const chosen = await openPicker<string>(ChoiceList, { title: label, choices }, { firm: true })
      if (chosen !== undefined) await run(open, rows[Number(chosen)]!.tap!)
    },
  })
}

const showName = ({ commCustName }: { commCustName: string }) => setTitle(commCustName ?? 'Company')
