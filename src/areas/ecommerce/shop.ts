import { reactive } from 'vue'
import { sameId, type Id } from '../../rules/ids'
import { categoriesService } from '../../services/categoriesservice'
import { customerservice } from '../../services/customerservice'
import { ecommerceService } from '../../services/ecommerceservice'
import type { DeliverySetting, ShopCategory } from '../../services/shop/records'
import { goToCompanyPage } from '../../shell/companypages'
import { pageBehindShop, throughShop } from './road'
import { listen } from '../../shell/events'
import { current, go, goBackTo, goByName } from '../../shell/go'
import { log } from '../../shell/log'
import { preferences } from '../../shell/preferences'
import { registerPrompt } from '../../shell/registerprompt'
import { latest, loaded, whileOpen } from '../../shell/screen'
import { signedIn, user } from '../../shell/session'
import type { Sent, StateName } from '../../shell/states'
import { write } from '../../shell/write'

/** The shop on show. Its badges count the lines in the user's cart and on the wishlists that are still offered. */
export const shop = reactive({ ID: '', name: '', cart: 0, wishes: 0 })

/** Lines of any other status are no longer offered. */
export const isActive = ({ status }: { status: number }) => status === 0

const counted = {
  cart: ecommerceService.getcartitemslist,
  wishes: ecommerceService.getwishlistitemslist,
}
type Badge = keyof typeof counted

const newest = { cart: latest(), wishes: latest() }

/** Shows a number on a badge as soon as it is known, unless a newer one or another shop is on show by then. */
export async function showBadge(badge: Badge, count: number | Promise<number>) {
  const { ID } = shop
  const known = await newest[badge](Promise.resolve(count))
  if (shop.ID === ID) shop[badge] = known
}

/** Counts a badge again; after a failure the old number stays. */
export async function countBadge(badge: Badge) {
  const me = user()
  const count = async () => (me ? ((await counted[badge](me.id, shop.ID)).data ?? []).filter(isActive).length : 0)
  await showBadge(badge, count()).catch(() => log.warn(`no number of lines for "${badge}"`))
}

function nameShop(name: string) {
  shop.name = name
  write({ preferences: { EcommerceIndivudualCommcustId: shop.ID, EcommerceIndivudualCommcustname: name } })
}

/**
 * Shows the shop of a screen's parameter. Every screen of a shop calls this first. `badges` are those that the screen
 * does not count itself.
 */
export function openShop(company: Id | undefined, { name = '', badges = ['cart', 'wishes'] as Badge[] } = {}) {
  const here = whileOpen()
  const ID = String(company ?? '')
  if (shop.ID !== ID) Object.assign(shop, { ID, name: '', cart: 0, wishes: 0 })
  const known = sameId(preferences.EcommerceIndivudualCommcustId, ID) && preferences.EcommerceIndivudualCommcustname
  nameShop(name || shop.name || known || '')
  if (!shop.name)
    here(categoriesService.CommcustIdForName(ID)).then(
      ({ message }) => nameShop(message),
      () => log.warn('a shop without its name'),
    )
  for (const badge of badges) void countBadge(badge)
  // an order empties the cart, even if its reply was lost
  if (badges.includes('cart')) listen('settled', () => countBadge('cart'))
  return shop
}

/** Whether the shop on show is open, and what it charges: for a screen that sells. */
export function shopStatus() {
  const { ID } = shop
  return loaded(() => customerservice.getmcommstorestatus(ID, 'ecommerce'))
}

const postage: DeliverySetting = { type: 'standard', labelName: 'Standard', value: 0, priority: 0 }

/** The delivery settings of the shop on show, the default first; a shop without settings delivers free of charge. */
export function deliverySettings() {
  const { ID } = shop
  return loaded(async () => {
    const { data } = await ecommerceService.getshippingtypebyCommcustId(ID)
    const settings = data?.subSettings ?? []
    return settings.length ? settings.toSorted((a, b) => Number(a.priority) - Number(b.priority)) : [postage]
  })
}

export const bothWays = ['delivery', 'pickup'] as const
/** The ways in which the shop on show hands over its goods, the default first; one that does not say has both. */
export function deliveryWays() {
  const { ID } = shop
  return loaded(async () => {
    const { data } = await ecommerceService.getdeliverytypedata(ID)
    if (data && !data.inStorePickup) return ['delivery'] as const
    return !data || data.shipToAddress ? bothWays : (['pickup'] as const)
  })
}

/** The setting of a type that was chosen, if the shop still has it, else the default. */
export const settingOf = (settings: DeliverySetting[] = [], chosen?: string) =>
  settings.find(({ type }) => type === chosen) ?? settings[0]

type Road = Parameters<typeof throughShop>[0]

/** Opens a further screen of a shop; the way back through it goes along, with what `road` changes. */
export const goOn = <K extends StateName>(name: K, params: Sent<K>, road?: Road) =>
  goByName(name, params, { preferences: throughShop(road) })

// --- the ways from the header of every shop screen, and from the dialogs

export const openCart = () => goOn('cartitemslistpage', { companyid: shop.ID }, { CurrentState: current.name })
export const openWishlists = () => goOn('wishlistfolder', { companyid: shop.ID }, { CurrentState: current.name })
export const openTree = () => goOn('ecomcatlist', { commcustid: shop.ID })
/**
 * Leads to the shop's home, in place of the screen on show or of a whole `road`. Users who came from the list of all
 * carts get it afresh, without an earlier visit behind it.
 */
const toShop = (road?: StateName[]) =>
  preferences.enterningfrommyshoppingcart === 'entered'
    ? go('mcommercedashboard', { commcustid: shop.ID }, { replace: road ?? true, preferences: throughShop() })
    : goBackTo('mcommercedashboard', { commcustid: shop.ID }, {}, road)
export const backToShop = () => toShop()

/** None of these screens may open again once the order is placed. */
const checkoutRoad: StateName[] = [
  'cartitemslistpage',
  'newcartitemslistpage',
  'fromcartproductdetails',
  'deliverysection',
  'addresspage',
  'editaddresspage',
  'placingorderpage',
  'placeorderproductdetails',
  'promotionpage',
  'ecommpaymentpage',
]
/** The ways on from a placed order. Back then leads to the screen before the checkout. */
export const afterOrder = {
  'My Orders': () =>
    go('mcommorderlist', { companyid: shop.ID }, { replace: checkoutRoad, preferences: throughShop() }),
  'Continue Shopping': () => toShop(checkoutRoad),
}
export const backToCompany = () => goToCompanyPage(shop.ID, pageBehindShop())

export async function openAccount() {
  if (signedIn()) await goOn('mcommprofile', { companyid: shop.ID }, { CurrentState: current.name })
  else await registerPrompt(undefined, () => current.name === 'mcommercedashboard' || backToShop())
}

/** Opens a category or a product, which may belong to another shop; `road` are the marks of the way. */
export const openCategory = (
  { categoryId, companyId, name }: Pick<ShopCategory, 'categoryId' | 'companyId' | 'name'>,
  road?: Road,
) => goOn('products', { ID: categoryId, companyid: companyId ?? shop.ID, name }, road)
export const openProduct = ({ productId, companyId }: { productId: Id; companyId?: Id }, road?: Road) =>
  goOn('productdetails', { productID: productId, companyid: companyId ?? shop.ID }, road)

/** Searches the shop; an empty text finds all products. */
export const searchShop = (searchname: string) =>
  goOn(
    'mcommsearchlist',
    { companyid: shop.ID, searchname: searchname.trim() },
    { DashboardcategoryAllBanner: 'entered' },
  )
