import { computed, reactive, ref } from 'vue'
import { sameId, type Id } from '../../rules/ids'
import { byText } from '../../rules/lists'
import { categoriesService } from '../../services/categoriesservice'
import { eventPage, flurryService } from '../../services/flurryservice'
import type { Category } from '../../services/records'
import { context } from '../../shell/context'
import { findCountry } from '../../shell/country'
import { alert } from '../../shell/dialogs'
import { failureText, isRefusal } from '../../shell/failures'
import { homeKeys } from '../../shell/homekeys'
import { log } from '../../shell/log'
import { loadFrame } from '../../shell/menus'
import { locateOnce } from '../../shell/position'
import { preferences } from '../../shell/preferences'
import { inTurn, loaded, whileOpen } from '../../shell/screen'
import { user } from '../../shell/session'
import { write } from '../../shell/write'
import { countryBanners } from '../../ui/countrybanners'
import { categorysearch } from './categorysearch'
import { CategoryOnClick } from './opencategory'

const DIRECTORY = 'directorycategories'
const MOST_RECENT = 9

const picks = inTurn()
const sections = inTurn()
const views = inTurn()

/** The switch that keeps the section of all other categories open or closed; only a missing one is created. */
async function readSwitch(owner: Id) {
  const find = async () => (await categoriesService.aftercaegorystatusGET(owner)).find(({ type }) => type === DIRECTORY)
  const stored = await find()
  if (stored) return stored
  await categoriesService.aftercaegorystatusPOST(DIRECTORY, owner, false)
  return find()
}

/** The user's own home: the categories that they picked, and behind a button all others. */
export function myhomescreen() {
  const { id: owner } = user()!
  const uuid = context.DeviceInfo!.uuid
  const here = whileOpen()
  write({ preferences: homeKeys, context: { vcommCustName: '', Countrycode: preferences.currentcountycode } })
  flurryService.logEvent('Home Categories-Page', eventPage())
  findCountry()
  void locateOnce({ timeout: 10_000, enableHighAccuracy: true })
  loadFrame('Homecategories')

  // --- what the user picked

  const picked = ref<Id[]>([])
  /** The chosen categories as the server has them */
  const saved = ref<Id[]>([])
  const isIn = (ids: Id[], { id }: Category) => ids.some((other) => sameId(other, id))
  const pickedOnServer = async () => (await categoriesService.myhomescreenget(owner)).map(({ id }) => id)
  const list = loaded(async () => {
    const [all, ids] = await Promise.all([categoriesService.getAllCategories(), pickedOnServer()])
    picked.value = saved.value = ids
    return all.toSorted(byText(({ categoryName }) => categoryName))
  }, picks)

  const marked = (ids: Id[], { id }: Category, ticked: boolean) => {
    const others = ids.filter((other) => !sameId(other, id))
    return ticked ? [...others, id] : others
  }
  /** The tiles follow a tick at once, the section of the others once it is saved; a refused tick goes back. */
  async function filteredItems1(category: Category) {
    const ticked = !isIn(picked.value, category)
    picked.value = marked(picked.value, category, ticked)
    try {
      await picks.change(async () => {
        // all are sent, and by now there may be others than are on show
        const sent = marked(await pickedOnServer(), category, ticked)
        await categoriesService.myhomescreen(owner, sent).catch(async (error: unknown) => {
          // it may have been saved although its answer was lost
          const found = isRefusal(error) ? undefined : await pickedOnServer().catch(() => undefined)
          if (!found || isIn(found, category) !== ticked) throw error
        })
        saved.value = sent
      })
    } catch (error) {
      picked.value = marked(picked.value, category, isIn(saved.value, category))
      await alert(failureText(error, 'Your home screen could not be saved. Please try again.'))
    }
  }

  // --- the section of all others

  /** Whether the section is open; undefined until the server has answered or the user has tapped */
  const IsVisibleDirectory = ref<boolean>()
  here(sections.change(() => readSwitch(owner))).then(
    (found) => (IsVisibleDirectory.value ??= !!found?.status),
    () => log.warn('it is not known whether the other categories are open'),
  )
  async function directorycat() {
    const open = (IsVisibleDirectory.value = !IsVisibleDirectory.value)
    await sections
      .change(async () => {
        const found = await readSwitch(owner)
        if (found) await categoriesService.aftercaegorystatusPUT(found.id, open)
      })
      .catch(() => log.warn('the section of the other categories was not stored'))
  }
  const buttons = loaded(() => categoriesService.getAllHomescreenimages(preferences.currentcountycode || 'BS'))

  // --- what was looked at lately

  /** Saves a viewed category together with the earlier ones, since the server replaces the whole list. */
  async function remember({ id }: Category) {
    const view = { categoryId: id, recentViewedTime: Date.now() / 1000 }
    const earlier = (await categoriesService.RecentlyviewdCatList(uuid, owner))
      .filter((seen) => !sameId(seen.id, id))
      .map((seen) => ({ categoryId: seen.id, recentViewedTime: seen.recentViewedTime }))
      .sort((a, b) => b.recentViewedTime - a.recentViewedTime)
    await categoriesService.recentlyviewdcatPOST(uuid, [view, ...earlier].slice(0, MOST_RECENT), owner)
  }

  return reactive({
    ...list,
    search: categorysearch({
      typed: 'From Search Button Global search -  My HomeScreen',
      spoken: 'Voice(Mike)-search - My Home Screen',
    }),
    banners: countryBanners('myHomeScreen', { needsCountry: true }),
    isPicked: (category: Category) => isIn(picked.value, category),
    tiles: computed(() => (list.data.value ?? []).filter((category) => isIn(picked.value, category))),
    categories: computed(() => (list.data.value ?? []).filter((category) => !isIn(saved.value, category))),
    filteredItems1,
    IsVisibleDirectory,
    directorycat,
    buttons,
    /** The wide button that opens the section, or closes it */
    elongated: computed(() =>
      (buttons.data.value ?? []).filter(
        ({ linkType, bannerLink }) =>
          linkType === 'internal' &&
          bannerLink === (IsVisibleDirectory.value ? 'directorycat' : 'directorycatrightarrow'),
      ),
    ),
    CategoryOnClick(category: Category) {
      views.change(() => remember(category)).catch(() => log.warn('a viewed category was not stored'))
      return CategoryOnClick(category)
    },
  })
}
