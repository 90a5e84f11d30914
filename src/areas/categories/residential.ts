import { reactive, shallowReactive } from 'vue'
import { contact } from '../../platform/contact'
import { groupBy } from '../../rules/lists'
import { categoriesService, type ResidentEntry } from '../../services/categoriesservice'
import { eventPage, flurryService } from '../../services/flurryservice'
import { kept } from '../../shell/go'
import { preferences } from '../../shell/preferences'
import { write } from '../../shell/write'
import { countryBanners } from '../../ui/countrybanners'
import { pagedList } from '../../ui/pagedlist'

/** What people are looked up by. A name that nobody has typed yet is not sent. */
interface Wanted {
  firstName?: string
  lastName?: string
  range: string
}

const ask = ({ firstName, lastName, range }: Wanted) => {
  if (!firstName && !lastName)
    return range ? categoriesService.getResidentialDBwithrange(range) : categoriesService.getResidentialDB()
  return range
    ? categoriesService.getResidentialDBwithrangesearch(firstName, lastName, range)
    : categoriesService.resedentialdbsearch(firstName ?? '', lastName ?? '')
}

/** The letter under which a person is listed; people without a first name come last. */
const NAMELESS = '#'
export const groupOf = ({ firstName }: ResidentEntry) => [...(firstName ?? '')][0] ?? NAMELESS

const { compare } = new Intl.Collator('en', { sensitivity: 'base' })
function grouped(people: ResidentEntry[]) {
  const groups = groupBy(people, groupOf)
  const nameless = groups.get(NAMELESS) ?? []
  groups.delete(NAMELESS)
  const named = [...groups.values()].flatMap((group) => group.sort((a, b) => compare(a.firstName, b.firstName)))
  return [...named, ...nameless]
}

/** The people of the place and their telephones, by first letters and by name. */
export function residential() {
  write({ context: { Countrycode: preferences.currentcountycode } })
  flurryService.logEvent('Residential-Page', eventPage())

  /** What the boxes and buttons say, and what the people on show were looked up by */
  const view = shallowReactive(
    kept('view', (): Wanted & { lookedUp: Wanted } => ({ range: '', lookedUp: { range: '' } })),
  )
  const list = pagedList({ limit: Infinity, request: async (wanted: Wanted) => grouped(await ask(wanted)) })
  const isNamed = () => !!view.firstName || !!view.lastName

  function look(range: string) {
    view.lookedUp = { firstName: view.firstName, lastName: view.lastName, range }
    return list.open(view.lookedUp)
  }
  void list.open(view.lookedUp)

  return reactive({
    banners: countryBanners('residentialDirectory', { exact: true }),
    view,
    list,
    activateLetter1(range: string) {
      view.range = range
      return look(range)
    },
    searchdata: () => look(isNamed() ? view.range : ''),
    /** With both boxes empty everybody is listed again. A range of letters applies from the next search by name on. */
    async searchflname(name: 'firstName' | 'lastName', text: string) {
      view[name] = text
      if (!isNamed()) await look('')
    },
    phoneclick: contact.call,
  })
}
