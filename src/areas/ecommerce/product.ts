/*
 * Loads one product and keeps the user's choice of variant, quantity and instructions for it. The
 * variant groups, the price and whether the choice is complete are computed from these two. The
 * cart and buying at once share `put`, which checks the user and the choice, sends the item and
 * then hands over to what differs: a message, or the checkout. The wishlist makes the same checks
 * itself and passes the item to the folder picker.
 */
import { computed, reactive } from 'vue'
import { sameId } from '../../rules/ids'
import { byPosition } from '../../rules/lists'
import { readAmount } from '../../rules/money'
import { priceOf, shopNow } from '../../rules/shopprices'
import { ecommerceService } from '../../services/ecommerceservice'
import type { ProductDetail } from '../../services/shop/records'
import { alert } from '../../shell/dialogs'
import { kept, paramsOf } from '../../shell/go'
import { registerPrompt } from '../../shell/registerprompt'
import { loaded, once, pause, whileOpen } from '../../shell/screen'
import { user } from '../../shell/session'
import { write } from '../../shell/write'
import { beginCheckout } from './checkout'
import {
  addToCart,
  buyAtOnce,
  folderPicker,
  moveFailed,
  productItem,
  tellAdded,
  VARIANT_REST,
  type Added,
} from './lines'
import { askForQuote } from './quote'
import { goOn, openShop, shopStatus } from './shop'

/** Longer instructions are not sent. */
const LONGEST = 250

/** The attributes that the user has to choose, each with its values. */
const groupsOf = ({ product_attr, product_attr_deatails }: ProductDetail) =>
  product_attr
    .toSorted(byPosition)
    .map(({ attributeId, name }) => ({
      id: String(attributeId),
      name,
      values: product_attr_deatails
        .filter((value) => sameId(value.attributeId, attributeId))
        .sort((a, b) => (a.position ?? 0) - (b.position ?? 0)),
    }))
    .filter(({ values }) => values.length)

/** One product of a shop: its variants, its price, what people say of it, and the ways to have it. */
export function product() {
  const { productID, companyid } = paramsOf('productdetails')
  write({ preferences: { EcommProductId: productID } })
  const { ID } = openShop(companyid)
  const here = whileOpen()
  // Taken once, so that the price on show and the item that is sent are worked out for the same
  // moment.
  const now = shopNow()
  const status = shopStatus()
  const detail = loaded(async () => {
    const { data } = await ecommerceService.getproductdetails(productID ?? '', ID)
    // An answer without an id takes the id that was asked for and so passes the next check; only a
    // different id is rejected.
    const { productId = productID! } = data.product
    if (!sameId(productId, productID)) throw new Error('not the product that was asked for')
    // the server leaves out empty lists
    const { product_attr = [], product_attr_deatails = [], product_sub_Images = [], productReviews = [] } = data
    // The quantity becomes a number for the check in `sellable`. Values without an
    // `attributeDetailsId` are dropped because a choice is stored and found by that id.
    return {
      ...data,
      product: { ...data.product, productId, quantity: readAmount(data.product.quantity) },
      product_attr,
      product_attr_deatails: product_attr_deatails.filter(({ attributeDetailsId }) => attributeDetailsId !== undefined),
      product_sub_Images: product_sub_Images.filter(({ subImage }) => subImage),
      productReviews,
    }
  })
  // `values` holds the chosen value's id under the id of its group, for example "12" under "3". A
  // group without a choice has no key.
  const view = reactive(
    kept('choice', () => ({ quantity: 1, text: '', values: {} as Record<string, string>, marked: false })),
  )

  const groups = computed(() => (detail.data.value ? groupsOf(detail.data.value) : []))
  // Looks the stored ids up among the values the product has now, so a kept choice that no longer
  // exists simply does not count.
  const chosen = computed(() =>
    groups.value.flatMap(({ id, values }) =>
      values.filter(({ attributeDetailsId }) => sameId(attributeDetailsId, view.values[id])),
    ),
  )
  // With two groups and one choice this is 1 against 2, so false. A product without groups is
  // complete from the start, 0 against 0.
  const complete = computed(() => chosen.value.length === groups.value.length)
  const price = computed(() => {
    const data = detail.data.value
    return data && priceOf(data.product.salePrice, data.product_discount, now)
  })
  // Exactly 250 characters are still allowed; 251 are too long.
  const tooLong = computed(() => view.text.length > LONGEST)

  /** The product with its chosen variant and quantity, in the form that carts and wishlists take. */
  function item() {
    // The product must be loaded before this is called.
    const { product, product_discount } = detail.data.value!
    // Text that is too long is left out as a whole, not shortened; an empty text is left out too.
    const instructionBox = tooLong.value ? undefined : view.text || undefined
    return productItem({ ...product, quantity: view.quantity, discount: product_discount, instructionBox }, now)
  }

  /**
   * Adds the product after a short pause, in which the choice can still be changed; then runs `next` if the screen is
   * open.
   */
  const put = once(async (add: typeof addToCart, next: (line: Added, added: ReturnType<typeof item>) => unknown) => {
    if (!user()) return registerPrompt('Please register to Add to cart')
    // From here on `incomplete` can show that a choice is missing, which is why the return below
    // needs no message.
    view.marked = true
    // Without variants there is nothing to change, so such a product is sent without the pause.
    if (groups.value.length) await here(pause(VARIANT_REST))
    if (!complete.value) return
    // Built only after the pause, so that it holds the latest choice and quantity.
    const added = item()
    let line: Added
    try {
      line = await add(ID, added, chosen.value)
    } catch (reason) {
      // `add` is not wrapped in `here`, so a failure is reported even if the user has gone to
      // another screen meanwhile.
      return alert(moveFailed(reason, 'in your cart'))
    }
    // Waits for nothing; it only passes through `here`, so that `next` does not run for a screen
    // that was left during the request.
    await here(Promise.resolve())
    return next(line, added)
  })

  /** Opens the checkout. A shop that offers only pickup needs no address. */
  async function buy({ cartId }: Added) {
    // Has to come before going on, since the pages of the checkout work from what is noted here,
    // including the id of the new cart line.
    beginCheckout(ID, { from: 'buynow', bought: { productId: productID!, cartId, attributes: chosen.value } })
    // The `catch` sits inside `here`, so only a failed request turns into undefined, not the
    // user's leaving the screen.
    const ways = await here(ecommerceService.getdeliverytypedata(ID).catch(() => undefined))
    // Pickup without shipping leads to the delivery section, and so does a failed request. If both
    // ways are offered, or the answer has no data, the address page comes first.
    const onlyPickup = !ways || (ways.data?.inStorePickup && !ways.data.shipToAddress)
    await goOn(onlyPickup ? 'deliverysection' : 'addresspage', { companyid: ID, bought: productID })
  }

  const toFolder = folderPicker()
  return reactive({
    detail,
    status,
    view,
    groups,
    price,
    tooLong,
    /** True once the user has tried to go on without choosing a variant */
    incomplete: computed(() => view.marked && !complete.value),
    // An empty value removes the key, so the group counts as not chosen again.
    choose(id: string, value: string) {
      if (value) view.values[id] = value
      else delete view.values[id]
    },
    sellable: computed(
      () =>
        status.data.value?.storeOpened === true &&
        !!detail.data.value?.product.quantity &&
        Number.isFinite(price.value?.price),
    ),
    busy: computed(() => put.busy || toFolder.busy.on),
    pictures: computed(() =>
      (detail.data.value?.product_sub_Images ?? [])
        .map((picture) => (picture.baseImageFlag === 'no' ? picture : { ...picture, imageOrderId: 0 }))
        .sort((a, b) => a.imageOrderId - b.imageOrderId),
    ),
    reviews: computed(() => {
      const data = detail.data.value
      // Undefined means that reviews are not to be shown at all, unlike an empty list, which means
      // that there are none yet.
      return user() && data?.product.reviewRequired ? data.productReviews : undefined
    }),
    // The quantity comes from the item that was sent, as the one on the screen may have changed
    // during the request. At a price of 4.50 and a quantity of 2 the sum is 9.
    addtocart: () =>
      put(addToCart, ({ full }, { quantity }) =>
        tellAdded({
          picture: detail.data.value!.product.defaultImage,
          pieces: quantity,
          sum: price.value!.price * quantity,
          full,
        }),
      ),
    // The checkout gets the line that `buyAtOnce` returned, so it knows which cart line is being
    // bought.
    buynow: () => put(buyAtOnce, buy),
    async addtowishlist() {
      if (!user()) return registerPrompt('Please register to Add to wishlist')
      view.marked = true
      if (complete.value) await toFolder({ origin: 'ProductDetails', item: item(), attributes: chosen.value })
    },
    enquire: () => askForQuote(detail.data.value!.product, 'Product Deatls'),
    fullview: () => goOn('productfullview', { Productsarray: detail.data.value!.product_sub_Images }),
    review: () => goOn('mcommproreviewrating', { companyid: ID, productid: productID! }),
  })
}
