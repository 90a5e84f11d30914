/*
 * Searches the products of all shops by name, then orders and narrows the result on the device. A
 * search fetches the products for its term and holds them in `found`; picking an order or a
 * company reopens the paged list, whose request works on that array instead of asking the server
 * again. The choices live in `view`, and emptying the text or a failed recording resets them and
 * hands control back through `ended`.
 */
import { computed, reactive, shallowReactive } from 'vue'
import { priceOf } from '../../rules/shopprices'
import { respell } from '../../rules/texts'
import { byText, unique } from '../../rules/lists'
import { ecommerceService } from '../../services/ecommerceservice'
import type { ProductOfShop } from '../../services/shop/records'
import { intoShop } from '../ecommerce/road'
import { alert, openPicker } from '../../shell/dialogs'
import { failureText } from '../../shell/failures'
import { go, kept } from '../../shell/go'
import { whileOpen, spinner } from '../../shell/screen'
import { registerPrompt } from '../../shell/registerprompt'
import { signedIn } from '../../shell/session'
import ChoiceList, { type Choice } from '../../ui/ChoiceList.vue'
import { pagedList } from '../../ui/pagedlist'
import { spokenSearch } from '../../ui/spokensearch'
import { fromList } from './channelentry'

/**
 * Both price orders compare what priceOf makes of sale price and discount, not the bare sale
 * price.
 */
const todaysPrice = ({ salePrice, product_Discount }: ProductOfShop) => priceOf(salePrice, product_Discount).price
type Order = (a: ProductOfShop, b: ProductOfShop) => number

/** The orders that people can choose; the server's own stands first. */
const orders: Record<string, { choice?: string; label: string; compare: Order }> = {
  '': { label: 'Default', compare: () => 0 },
  phl: {
    choice: 'Price High-Low',
    label: 'Price High to Low',
    // With prices of 20 for a and 5 for b this gives -15, so the dearer a comes first.
    compare: (a, b) => todaysPrice(b) - todaysPrice(a),
  },
  plh: {
    choice: 'Price Low-High',
    label: 'Price Low to High',
    compare: (a, b) => todaysPrice(a) - todaysPrice(b),
  },
  atoz: {
    choice: 'A-Z',
    label: 'A to Z',
    compare: byText(({ name }) => name),
  },
}
/**
 * Serves twice: as the company choice that lets every product through the filter, and as the first
 * argument of the server search.
 */
const ALL = 'all'

interface Search {
  /** The value that the server gets for this order */
  term: string
  /**
   * Must be a key of `orders`, because the request reads its compare function without a check.
   */
  order: string
  company: string
}

const fresh = () => ({ text: '', searched: false, term: '', order: '', company: ALL, companyName: 'ALL' })

/** Products of all shops, searched by name, ordered, and narrowed to one shop. `ended` leads back to the companies. */
export function productsearch(ended: () => unknown) {
  const here = whileOpen()
  const view = shallowReactive(kept('products', fresh))

  /** What the server found for a term; order and company choose among it. */
  let found: { term: string; products: ProductOfShop[] } | undefined
  const list = pagedList<ProductOfShop, Search>({
    name: 'productlist',
    limit: Infinity,
    // Fetches only if `found` was dropped or belongs to another term. A failed fetch assigns
    // nothing, so the next request tries again.
    async request({ term, order, company }) {
      if (found?.term !== term)
        found = {
          term,
          products: (await ecommerceService.GetproductslistwithfilterSearchFromDash(ALL, term)).data ?? [],
        }
      // The filter makes a new array, so sorting leaves `found.products` in the server's order,
      // which the default order needs. Ids are compared as strings: a choice of '12' matches the
      // companyId 12.
      return found.products
        .filter(({ companyId }) => company === ALL || String(companyId) === company)
        .sort(orders[order]!.compare)
    },
  })
  // Passes a copy, so typing into `view` later does not alter the search already handed over.
  const show = () => list.open({ ...view })

  // Dropping `found` first forces a fetch even for the same term. The chosen order and company
  // stay in force.
  function search(text: string, term = text) {
    found = undefined
    Object.assign(view, { text, term, searched: true })
    return show()
  }
  if (view.searched) void show()

  function end() {
    Object.assign(view, fresh())
    return ended()
  }

  // A result that matches none of the choices changes nothing. For a company the name is set
  // together with the id, since the texts on screen use it.
  async function pick(field: 'order' | 'company', choices: Choice[], words: { title: string; note?: string }) {
    const chosen = await here(openPicker<string>(ChoiceList, { ...words, choices, chosen: view[field] }))
    const choice = choices.find(({ value }) => value === chosen)
    if (!choice) return
    view[field] = choice.value
    if (field === 'company') view.companyName = choice.text
    await show()
  }

  return reactive({
    view,
    list,
    sortedBy: computed(() => orders[view.order]!.label),
    /** What was searched for and, once that is known, how much was found */
    result: computed(() => view.text + (list.page ? ` (${list.shown.length} Found)` : '')),
    /** True while only one company's products are shown */
    filtered: computed(() => view.company !== ALL),
    emptyText: computed(() =>
      list.page && found?.products.length
        ? `${view.companyName} has no match, but other companies do. Tap "Filter" to see them.`
        : "We're sorry. We cannot find any matches for your search term.",
    ),
    speech: spokenSearch({
      prompt: 'Try saying Product Name only',
      tells: true,
      // The phrase is shown as it was heard, while its respelled form goes to the server.
      heard: (phrase) => search(phrase, respell(phrase)),
      failed: end,
    }),
    // Blank text starts no search, and '  tea ' is searched and shown as 'tea'.
    SubmitFormpro: () => view.text.trim() && search(view.text.trim()),
    changeSearch(text: string) {
      view.text = text
      if (!text) end()
    },
    // The default order has no `choice`, so flatMap leaves it out of the picker.
    openmodalsort: () =>
      pick(
        'order',
        Object.entries(orders).flatMap(([value, { choice }]) => (choice ? [{ text: choice, value }] : [])),
        { title: 'Sorting' },
      ),
    // Built from everything found, not from the narrowed list, so another company can be picked
    // while one is chosen.
    openmodalfilter: () =>
      pick(
        'company',
        [
          { text: 'ALL', value: ALL },
          ...unique(found?.products ?? [], 'companyId').map(({ companyId, commCustName }) => ({
            text: commCustName,
            value: String(companyId),
          })),
        ],
        { title: 'List of Companies', note: `Selected Company : ${view.companyName}` },
      ),
    /** The product's page loads the product itself, but not the category that it belongs to. */
    async ClickedOnproduct({ productId, companyId, commCustName }: ProductOfShop) {
      // The category is looked up before leaving because its id and name travel in the
      // preferences. An answer without one still opens the product, with both undefined.
      try {
        const { data } = await here(spinner.during(ecommerceService.getcatdetailsbyproid(productId)))
        await go(
          'productdetails',
          { productID: productId, companyid: companyId },
          {
            preferences: intoShop(companyId, commCustName, {
              ...fromList,
              EcommProductId: productId,
              EcommCartId: data?.[0]?.categoryId,
              EcommCartName: data?.[0]?.name,
            }),
          },
        )
      } catch (error) {
        await alert(failureText(error, 'This product could not be opened. Please try again.'))
      }
    },
    enquireyform: ({ productId, companyId, commCustName, name }: ProductOfShop) =>
      signedIn()
        ? go(
            'mcommenquireyform',
            { companyid: companyId, productid: productId, Prodctname: name },
            { preferences: intoShop(companyId, commCustName, fromList) },
          )
        : registerPrompt('Please register to Submit  Request'),
  })
}
