/*
 * Lists the products of a category or the results of a search, with one set of state for both. The
 * name of the current screen decides which request fills the paged list, how it is sorted at first
 * and what the title says. For a category, its record and its number of products are loaded beside
 * the list, and the list does not wait for them. The sort order last asked for is kept with the
 * view, so the list opens in that order again.
 */
import { computed, reactive, ref } from 'vue'
import { sameId } from '../../rules/ids'
import { ecommerceService } from '../../services/ecommerceservice'
import type { Product, ShopCategory } from '../../services/shop/records'
import { current, kept } from '../../shell/go'
import { log } from '../../shell/log'
import { whileOpen } from '../../shell/screen'
import type { Received } from '../../shell/states'
import { write } from '../../shell/write'
import { pagedList } from '../../ui/pagedlist'
import { askForQuote } from './quote'
import { openProduct, openShop } from './shop'

/** The orders in which a list can be sorted, in the server's words. */
export const orders = {
  name: { text: 'Name', order: 'asc', orderBy: 'name' },
  LowtoHigh: { text: 'Price: low to high', order: 'asc', orderBy: 'salePrice' },
  HightoLow: { text: 'Price: high to low', order: 'desc', orderBy: 'salePrice' },
}
/**
 * The fields are plain strings here, which lets the first order of a search use words that are not
 * in the menu.
 */
type Order = Pick<(typeof orders)['name'], 'order' | 'orderBy'>

/** The products of a category, or those that a search has found. */
export function products() {
  // Two screens share this function, so a parameter of either may be absent; `ID` belongs to the
  // category and `searchname` to the search.
  const params = current.params as Received<'products'> & Received<'mcommsearchlist'>
  const { ID = '', companyid, name, searchname = '' } = params
  const isSearch = current.name === 'mcommsearchlist'
  write({
    preferences: {
      CurrentState: '',
      ...(isSearch ? { EnteringfromSearch: '' } : { EcommCartId: ID, EcommCartName: name }),
    },
  })
  const shop = openShop(companyid)
  const company = shop.ID
  const here = whileOpen()

  /** A search is sorted by date at first, although the menu does not offer that. */
  const first: Order = isSearch ? { order: 'ASC', orderBy: 'createdOn' } : orders.name
  // `order` is the key marked in the menu, `asked` is what the server gets. They differ at the
  // start of a search: `order` is 'name' while `asked` sorts by `createdOn`.
  const view = reactive(
    kept('view', () => ({
      grid: true,
      order: 'name' as keyof typeof orders,
      asked: first,
      // the category with its banner, kept so that a step back finds the products in the same place
      category: undefined as ShopCategory | undefined,
    })),
  )
  // Search results come in pages of up to 200 and a category in pages of 10; `oneOfEach` names the
  // field that identifies a product.
  const list = pagedList<Product, Order>({
    limit: isSearch ? 200 : 10,
    oneOfEach: 'productId',
    request: ({ order, orderBy }, page) =>
      isSearch
        ? ecommerceService.GetproductslistwithfilterSearch(company, searchname, page, order, orderBy)
        : ecommerceService.Getproductslistwithfilter(ID, company, page, order, orderBy),
  })
  void list.open(view.asked)

  // Undefined until the number arrives, so that the title can tell an unknown number from 0.
  const count = ref<number>()
  if (!isSearch) {
    // A failure here is only logged, because the list works without the banner and the number.
    const missing = () => log.warn('a category without its record or number')
    // If no category has this id, the result is undefined and the title falls back to the name
    // from the parameters.
    here(ecommerceService.getecommercecatlist(company)).then(
      ({ data }) => (view.category = data.find(({ categoryId }) => sameId(categoryId, ID))),
      missing,
    )
    here(ecommerceService.getproductcount(ID)).then(({ data }) => (count.value = data), missing)
  }

  return reactive({
    isSearch,
    searchname,
    view,
    list,
    title: computed(() => {
      if (isSearch) return searchname ? `Results for "${searchname}"` : 'All products'
      // A category "Shoes" with 12 products gives "Shoes (12)", and just "Shoes" while the number
      // is unknown.
      return `${view.category?.name ?? name ?? ''}${count.value === undefined ? '' : ` (${count.value})`}`
    }),
    banner: computed(() => view.category?.bannerImagePath),
    orderBy(order: keyof typeof orders) {
      // Stored before the list is opened, so that a later return to this screen uses the new
      // order.
      Object.assign(view, { order, asked: orders[order] })
      return list.open(view.asked)
    },
    open: (product: Product) =>
      openProduct(
        { productId: product.productId, companyId: company },
        isSearch ? { EnteringfromSearch: 'entered' } : {},
      ),
    enquire: (product: Product) => askForQuote(product, isSearch ? 'Search list' : 'Product List'),
  })
}
