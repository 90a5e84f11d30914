import { shallowReactive } from 'vue'
import { holds } from '../rules/lists'
import { tooShort } from '../rules/texts'
import type { ListOrder } from '../services/customer/companies'
import { kept } from '../shell/go'
import { write } from '../shell/write'
import { companyMap, type CompanyMapSettings, type MapPage } from './companymap'
import { pagedList, type PagedListSettings } from './pagedlist'
import { spokenSearch } from './spokensearch'

/** What a list of companies was asked for, and how it is shown; kept for a step back */
export interface CompanyView {
  /** What stands in the search field */
  text: string
  /** The text came by voice */
  spoken: boolean
  /** What the companies on show were searched by */
  term: string
  order: ListOrder
  /** The map stands in the list's place */
  onMap: boolean
  /** A choice such as "3.00 Miles", where there is one */
  radius: string
}

/** `C` are further choices of the screen, such as a category. */
export interface CompanySearchSettings<T, C> extends Omit<PagedListSettings<T, CompanyView & C>, 'name'> {
  /** The first values of the screen's further choices */
  choices?: C
  /** The radius at first */
  radius?: string
  /** The radii that the map offers; without them the screen has a field of its own, also for the list. */
  radii?: readonly string[]
  map?: Omit<CompanyMapSettings, 'request'> & { request: (view: CompanyView & C, page: number) => Promise<MapPage> }
  /** Milliseconds before the companies are asked for: after a key, after a key while the map is on show, for an order */
  pauses?: { typed?: number; onMap?: number; order?: number }
  /** While a term is too short the companies stay, also in the map's place; else there are none. */
  keepsRows?: boolean
  /** An emptied field puts order, view and choices back too. */
  emptiedIsAfresh?: boolean
  /** Words that the server knows under another spelling */
  respell?: (text: string) => string
  speech: {
    prompt: string
    /** Tells the user that nothing was understood. */
    tells?: boolean
    /** Short words are searched too. */
    anyLength?: boolean
    /** Empties the field if no company's name contains what was said. */
    forgetsUnknown?: boolean
  }
  /** Runs as the screen opens and whenever it starts afresh, such as to log it. */
  opened?: () => unknown
}

/** Marks that a search empties, so that no way back from what it finds leads to a page that was visited before. */
export const noOrigin = {
  AdvertisementCustPageCommcustDetails: '',
  CouponsCustPageCommcustDetails: '',
  FromShopNowDashboard: '',
}

/** Companies that are searched by a typed or spoken name, ordered, and shown page by page or on a map. */
export function companySearch<T extends { commCustName: string }, C extends object = {}>(
  settings: CompanySearchSettings<T, C>,
) {
  const { radius = '', radii, pauses = {}, keepsRows, speech } = settings
  const fresh = (): CompanyView => ({
    text: '',
    spoken: false,
    term: '',
    order: 'DistanceOrder',
    onMap: false,
    radius,
    ...settings.choices,
  })
  const view = shallowReactive(kept('search', fresh)) as CompanyView & C
  const sought = () => settings.respell?.(view.text.trim()) ?? view.text.trim()
  const isShort = () => tooShort(view.text) && !(view.spoken && speech.anyLength)

  const list = pagedList<T, CompanyView & C>(settings)
  const onMap = settings.map
  const map = onMap && companyMap({ ...onMap, request: (page) => onMap.request({ ...view, term: sought() }, page) })

  /** Asks for the companies that match the field and the choices, for the map if that is on show. */
  async function load({ wait = 0, anyLength = false } = {}) {
    const short = isShort() && !anyLength
    if (short && keepsRows) view.onMap = false
    if (short || !view.onMap) map?.clear()
    if (view.onMap) return short || map?.load(wait)
    if (!short) {
      view.term = sought()
      await list.open({ ...view }, wait)
      view.text = settings.respell?.(view.text) ?? view.text
    } else if (!keepsRows) list.empty()
  }

  function startAfresh() {
    Object.assign(view, fresh())
    settings.opened?.()
    return load()
  }

  function search(text: string, spoken = false) {
    Object.assign(view, { text, spoken })
    if (!keepsRows) list.empty()
    return load({ wait: spoken ? 0 : view.onMap ? pauses.onMap : pauses.typed })
  }

  write({ preferences: noOrigin })
  settings.opened?.()
  // after a step back `term` brings the companies that were on show, whatever has been typed since
  if (keepsRows || !isShort()) void list.open({ ...view })
  if (view.onMap) void load()

  return {
    view,
    list,
    map,
    radii,
    /** There is too little text to search for. */
    get short() {
      return isShort()
    },
    load,
    searchdata: (text: string) => (text.trim() || !settings.emptiedIsAfresh ? search(text) : startAfresh()),
    speech: spokenSearch({
      ...speech,
      async heard(phrase) {
        await search(phrase, true)
        const isLike = ({ commCustName }: T) => holds(commCustName, phrase)
        if (speech.forgetsUnknown && list.page && !list.records.some(isLike)) view.text = ''
      },
      failed: startAfresh,
    }),
    mapviewnormal() {
      view.onMap = true
      return load()
    },
    update(chosen: string) {
      view.radius = chosen
      return load()
    },
    /** Orders the companies by name ("Alpha") or by distance, and shows the list if the map is on show. */
    orderBy(kind: 'Alpha' | 'Loc') {
      const order: ListOrder = kind === 'Alpha' ? 'Alphabeticalorder' : 'DistanceOrder'
      Object.assign(view, { order, spoken: false, onMap: false, ...(radii && { radius }) })
      return load({ wait: pauses.order })
    },
  }
}

/** What the template needs of a search. */
export type CompanySearch<T extends { commCustName: string }> = ReturnType<typeof companySearch<T>>
