/*
 * Builds the reactive state behind a shop's first screen. It opens the shop from the route's
 * parameters, loads the dashboard sections and the categories separately, and derives the
 * thumbnails, products, popular categories and graphics from that one list of sections. Items
 * without details are dropped as the sections arrive, so the derived lists and the tap handlers
 * read details without checking them. All prices share one time, taken on opening.
 */
import { computed, reactive, ref, shallowRef } from 'vue'
import { byPosition } from '../../rules/lists'
import { money } from '../../rules/money'
import { priceOf, shopNow } from '../../rules/shopprices'
import { followLink } from '../../links/followlink'
import { ecommerceService } from '../../services/ecommerceservice'
import { eventPage, flurryService } from '../../services/flurryservice'
import type { ShopBanner, ShopCategory, ShopDashboardSection } from '../../services/shop/records'
import { paramsOf } from '../../shell/go'
import { closesOnBack } from '../../shell/menus'
import { whereDeviceIs } from '../../shell/position'
import { loaded } from '../../shell/screen'
import { write } from '../../shell/write'
import { dropCoupons } from './checkout'
import { askForQuote } from './quote'
import { openCategory, openProduct, openShop } from './shop'
import { categoriesOf } from './tree'

/**
 * Picks the member of the section union whose type is T, so that joined gives back details typed
 * for the kind of section it is asked for.
 */
type Section<T extends ShopDashboardSection['type']> = Extract<ShopDashboardSection, { type: T }>
type Details<T extends ShopDashboardSection['type']> = Section<T>['sectionItems'][number]['itemDetail']['details']
export type PopularProduct = Details<'popularProducts'>

/** The items of all sections of one type and template, in their order. */
const joined = <T extends ShopDashboardSection['type']>(
  sections: ShopDashboardSection[],
  type: T,
  template = 'slider',
) =>
  sections
    .filter((section): section is Section<T> => section.type === type && section.templateType === template)
    .flatMap(({ sectionItems }) => sectionItems as { itemDetail: { details: Details<T> } }[])
    .map(({ itemDetail }) => itemDetail.details)

/** A section without the items whose details are missing. */
function shownOf({ sectionItems = [], ...section }: ShopDashboardSection) {
  // A popular product needs its product too, because prices, labels and taps read fields of it;
  // for other types, details are enough. With details present but product null, the item is
  // dropped here, while a graphic with the same details would stay.
  const isWhole = ({ itemDetail }: (typeof sectionItems)[number]) =>
    section.type === 'popularProducts' ? !!(itemDetail?.details as PopularProduct)?.product : !!itemDetail?.details
  return { ...section, sectionItems: (sectionItems as []).filter(isWhole) } as ShopDashboardSection
}

/** The first screen of a shop: what its owner wants to be seen, and the way to everything else. */
export function home() {
  const { commcustid, CommCutname } = paramsOf('mcommercedashboard')
  // Clears the marks that the handlers below pass on as 'entered', so that one from an earlier
  // visit does not linger.
  write({
    preferences: {
      EcommEnteredId: commcustid,
      mCommDashboard: '',
      DashboardcategoryAllBanner: '',
      CurrentState: '',
    },
  })
  // The loads below use the ID that openShop returns, not the raw parameter, so this has to come
  // first.
  const { ID } = openShop(commcustid, { name: CommCutname })
  dropCoupons(ID)
  // Fixed for as long as the screen lives, so the featured price and the labels agree even if a
  // discount ends meanwhile.
  const now = shopNow()
  /** Maps show where the device was when the shop opened. */
  const position = whereDeviceIs()
  const sections = loaded(async () => (await ecommerceService.getdashboardsection(ID)).map(shownOf))
  const categories = loaded(() => categoriesOf(ID))
  const menu = ref(false)
  closesOnBack(menu)

  const all = computed(() => sections.data.value ?? [])
  const thumbnails = computed(() => joined(all.value, 'popularProducts', 'thumbnailslider'))
  const chosen = shallowRef<PopularProduct>()
  // The first thumbnail stands in until one is tapped; without thumbnails this is undefined, and
  // so is the price.
  const featured = computed(() => chosen.value ?? thumbnails.value[0])
  const known = ['popularProducts', 'popularCategories']
  // Every type not in known counts as a graphic. They are sorted together across sections, and
  // flatMap has made a new array, so sorting in place leaves the loaded sections as they are.
  const graphics = computed(() =>
    all.value
      .filter(({ type }) => !known.includes(type))
      .flatMap(({ sectionItems }) => sectionItems.map(({ itemDetail }) => itemDetail.details as ShopBanner))
      .sort(byPosition),
  )
  // The parts are joined without a space: a product named Lamp is logged as LampProduct.
  const count = (name: string, what: 'Product' | 'Category') => flurryService.logEvent(name + what, eventPage())

  return reactive({
    sections,
    categories,
    menu,
    thumbnails,
    featured,
    price: computed(
      () => featured.value && priceOf(featured.value.product.salePrice, featured.value.product_discount, now),
    ),
    products: computed(() => joined(all.value, 'popularProducts')),
    /** A popular product's name with what it costs today; one without a price is asked for */
    labelOf: ({ product, product_discount }: PopularProduct) =>
      product.salePrice > 0
        ? `${product.name} ${money(priceOf(product.salePrice, product_discount, now).price)}`
        : product.name,
    popular: computed(() => joined(all.value, 'popularCategories')),
    graphics,
    feature: (details: PopularProduct) => (chosen.value = details),
    openFeatured({ product }: PopularProduct) {
      count(product.name, 'Product')
      return openProduct(product, { mCommDashboard: 'entered' })
    },
    openProduct({ product }: PopularProduct) {
      count(product.name, 'Product')
      // This calls the imported openProduct, not this method, since a method's name is not in
      // scope inside its own body.
      return openProduct(product, { DashboardcategoryAllBanner: 'entered' })
    },
    openPopular(category: ShopCategory) {
      count(category.name, 'Category')
      return openCategory(category, { DashboardcategoryAllBanner: 'entered' })
    },
    openCategory,
    enquire: ({ product }: PopularProduct) => askForQuote(product, 'mCommerce-Dashboard'),
    follow({ linkType, linkValue }: ShopBanner) {
      flurryService.logEvent('Custom Graphics', eventPage(linkValue))
      return followLink(linkType, linkValue, { position })
    },
  })
}
