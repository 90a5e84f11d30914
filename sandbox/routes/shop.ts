/*
 * Serves the shops: browsing and searching products, asking for quotes, writing reviews, and
 * filling carts. Products, carts, quotes and uploaded pictures are held in the shared `town`
 * object, which the handlers change in place. There is no cart object as such: each entry in
 * `town.carts` is one product line with its own `cartId`, and a person's cart at a shop is the set
 * of lines carrying both ids. Routes that write check the caller, and a product is looked up
 * within the shop it is said to come from.
 */
import type { ProductItem, Product, LineAttribute } from '../../src/services/shop/records.ts'
import { routes } from '../../src/services/routes.ts'
import { personOf, refuse, type Server } from '../access.ts'
import type { TownProduct } from '../town/products.ts'
import { bannersOf, cartOf, categoriesOf, detailOf, sectionsOf, shopStatus, soldIn } from '../town/shops.ts'
import { inSeconds, newId } from '../town/town.ts'

/** Orders by what the app asks for; "createdOn" is the order in which products were entered. */
function ordered(products: TownProduct[], orderBy = '', order = '') {
  // `toSorted` works on a copy, which matters because callers may pass a list straight from the
  // town. Any other `orderBy` compares as 0, and as the sort is stable the products then keep
  // their order of entry.
  const sorted = products.toSorted((a, b) =>
    orderBy === 'name' ? a.name.localeCompare(b.name) : orderBy === 'salePrice' ? a.salePrice - b.salePrice : 0,
  )
  // Reversing also works for the order of entry, where there is no value to compare: "createdOn"
  // with "desc" puts the product entered last first.
  return order.toLowerCase() === 'desc' ? sorted.toReversed() : sorted
}

/** The shops: what they sell, what people ask and say about it, and the carts. */
export function shopRoutes({ town, main, shop }: Server) {
  main.get(routes.getmcommstorestatus, (c) => c.json(shopStatus(c.req.param('commCustId'))))

  // catalogue
  shop.get('/mobileAppEcommerce/categories/:id/companyId', (c) =>
    c.json({ data: categoriesOf(town, c.req.param('id')) }),
  )
  shop.get('/mobileAppEcommerce/dashboardsection/commCustId/:id', (c) => c.json(sectionsOf(town, c.req.param('id'))))
  shop.get('/mobileAppEcommerce/banners/commCustId/:id', (c) => c.json(bannersOf(town, c.req.param('id'))))

  const page = (products: TownProduct[], { page = '0', limit = '10', orderBy, order }: Record<string, string>) => {
    // Pages count from 0: page 2 with a limit of 10 starts at 20 and ends before 30. A page past
    // the end gives an empty list.
    const from = Number(page) * Number(limit)
    return { data: ordered(products, orderBy, order).slice(from, from + Number(limit)) satisfies Product[] }
  }
  // A category id is the company id and the category name joined together, so company `c1` with
  // `tea` has the id `c1tea`. This keeps equal category names of two shops apart.
  const inCategory = (categoryId: string) => town.products.filter((one) => one.companyId + one.category === categoryId)
  // Answers with the number of products, not the products; the route below delivers those page by
  // page.
  shop.get('/mobileAppEcommerce/products/categoryId/:categoryId', (c) =>
    c.json({ data: inCategory(c.req.param('categoryId')).length }),
  )
  shop.get('/mobileAppEcommerce/products/categoryId/:categoryId/companyId/:id/withLimit', (c) =>
    c.json(page(inCategory(c.req.param('categoryId')), c.req.query())),
  )
  shop.get('/mobileAppEcommerce/products/commCustId/:id/withLimit', (c) => {
    // Trimmed and in lower case on both sides of the comparison, so " Tea " also finds "Green
    // tea".
    const wanted = (c.req.query('searchKey') ?? '').trim().toLowerCase()
    const found = soldIn(town, c.req.param('id')).filter(({ name }) => name.toLowerCase().includes(wanted))
    return c.json(page(found, c.req.query()))
  })
  // Looks only among what this company sells. A valid product id sent with another shop's id is
  // therefore not found.
  const productOf = (companyId: string, productId: string) =>
    soldIn(town, companyId).find((product) => product.productId === productId)
  shop.get('/mobileAppEcommerce/products/:id/detail/:productId', (c) => {
    const product = productOf(c.req.param('id'), c.req.param('productId'))
    return product ? c.json({ data: detailOf(product) }) : refuse(c, 'This shop does not sell that.', 404)
  })

  // what people ask and say
  shop.post('/mobileAppEcommerce/requestforquote', async (c) => {
    const quote = await c.req.json<{ endUserId: string; companyId: string; productId: string }>()
    if (!personOf(town, c, quote.endUserId)) return refuse(c, 'Not your account.', 403)
    if (!productOf(quote.companyId, quote.productId)) return refuse(c, 'This shop does not sell that.', 404)
    town.quotes.push(quote)
    return c.json({ message: 'sent' })
  })
  shop.post('/mobileAppEcommerce/createReview', async (c) => {
    // The ids and raw pictures are taken out here so that `review` holds only what is stored with
    // the product.
    const { userId, companyId, productId, reviewImgBytes, ...review } = await c.req.json<{
      userId: string
      companyId: string
      productId: string
      userName: string
      rating: number
      reviewTitle?: string
      reviewContent?: string
      reviewImgBytes: string[]
    }>()
    const product = productOf(companyId, productId)
    if (!personOf(town, c, userId)) return refuse(c, 'Not your account.', 403)
    // An unknown product and one that takes no reviews get the same answer. The check comes before
    // the pictures are stored, so a refused review leaves no uploads behind.
    if (!product?.reviewRequired) return refuse(c, 'This product takes no reviews.')
    const reviewImages = reviewImgBytes.map((photo) => {
      const id = newId('photo')
      // Photos are expected as data URLs, and only the part after the comma is kept:
      // `data:image/png;base64,AAAA` is stored as `AAAA`.
      town.uploads.set(id, photo.split(',')[1]!)
      return { imageUrl: `/pictures/uploads/${id}` }
    })
    // New reviews go to the front, so the list runs from newest to oldest. Time and pictures come
    // after the spread and cannot be overridden by the request.
    product.reviews.unshift({ ...review, createdDtTime: inSeconds(), reviewImages })
    return c.json({ message: 'saved' })
  })

  // carts
  const cart = '/mobileAppEcommerce/addToCart'
  shop.get(`${cart}/cartProductDetails/:endUserId/:id/:productId?`, (c) => {
    const { endUserId, id, productId } = c.req.param()
    return personOf(town, c)
      ? c.json({ data: cartOf(town, endUserId!, id!, productId) })
      : refuse(c, 'Not your cart.', 403)
  })
  shop.get('/mobileAppEcommerce/myshippingcart/endUserId/:endUserId', (c) => {
    if (!personOf(town, c)) return refuse(c, 'Not your carts.', 403)
    const filled = town.carts.filter(({ endUserId }) => endUserId === c.req.param('endUserId'))
    // Starts from the companies instead of the cart lines, so a shop appears once however many
    // lines the person has there.
    return c.json(
      town.companies
        .filter(({ id }) => filled.some(({ companyId }) => companyId === id))
        .map(({ id, name }) => ({ companyId: id, companyName: name })),
    )
  })
  shop.post(`${cart}/createCart/:endUserId`, async (c) => {
    const { companyId, cartId, product_ids, userCartProductAttributes } = await c.req.json<{
      companyId: string
      cartId: string | 0
      product_ids: [ProductItem]
      userCartProductAttributes: LineAttribute[]
    }>()
    // Only the first product of the list is read; each call deals with a single line.
    const [{ productId, quantity, instructionBox }] = product_ids
    const product = productOf(companyId, String(productId))
    const line = town.carts.find((one) => one.cartId === cartId)
    if (!personOf(town, c)) return refuse(c, 'Not your cart.', 403)
    if (!shopStatus(companyId).storeOpened) return refuse(c, 'This shop is closed at the moment.', 409)
    if (!product || !(quantity > 0)) return refuse(c, 'This shop does not sell that.', 404)
    // A `cartId` of 0 asks for a new line. Its id is created first because every attribute row has
    // to carry it too, next to an id of its own.
    if (!cartId) {
      const id = newId('l')
      town.carts.push({
        cartId: id,
        endUserId: c.req.param('endUserId'),
        companyId,
        productId: product.productId as string,
        quantity,
        instructionBox,
        attributes: userCartProductAttributes.map((row) => ({ ...row, id: newId('a'), cartId: id, companyId })),
      })
      return c.json({ data: id })
    }
    // An existing line is changed only if person, shop and product all agree. Otherwise a `cartId`
    // from elsewhere could add to the wrong line.
    const isTheirs = line?.endUserId === c.req.param('endUserId') && line.companyId === companyId
    if (!isTheirs || line.productId !== productId) return refuse(c, 'This is not in your cart.', 404)
    // Adds to what is there: a line of 2 with 3 more becomes 5, whereas `updateQuantity` replaces
    // the number. Instructions stay as they were unless new ones are sent, and the attributes are
    // not touched.
    line.quantity += quantity
    line.instructionBox = instructionBox ?? line.instructionBox
    return c.json({ data: line.cartId })
  })
  const lineOf = (owner: string, cartId: string) =>
    town.carts.find((line) => line.endUserId === owner && line.cartId === cartId)
  shop.put(`${cart}/updateQuantity/:endUserId/:cartId/:quantity`, async (c) => {
    const { companyId } = await c.req.json<{ companyId: string }>()
    const person = personOf(town, c)
    if (!person) return refuse(c, 'Not your cart.', 403)
    // The owner comes from the recognised person, so another person's line is simply not found.
    const line = lineOf(person.user.id, c.req.param('cartId'))
    const quantity = Number(c.req.param('quantity'))
    if (line?.companyId !== companyId || !(quantity > 0)) return refuse(c, 'This is not in your cart.', 404)
    line.quantity = quantity
    return c.json({ message: 'saved' })
  })
  shop.delete(`${cart}/deleteProduct/:endUserId/:cartId`, (c) => {
    const cartId = c.req.param('cartId')
    const person = personOf(town, c)
    if (!person) return refuse(c, 'Not your cart.', 403)
    const line = lineOf(person.user.id, cartId)
    // A line that is already part of one of the person's orders may be gone from the cart.
    // Deleting it then still succeeds, and the order itself is left alone.
    const isOrdered = town.orders.some(
      ({ endUserId, order }) => endUserId === person.user.id && order.productList.some((one) => one.cartId === cartId),
    )
    if (!line && !isOrdered) return refuse(c, 'This is not in your cart.', 404)
    // The check is needed: for a missing line `indexOf` gives -1, and `splice` would then remove
    // the last line in the list, whoever it belongs to.
    if (line) town.carts.splice(town.carts.indexOf(line), 1)
    return c.json({ message: 'deleted' })
  })
}
