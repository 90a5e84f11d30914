/*
 * Turns the town's products and cart lines into the records that describe a shop: its status,
 * categories, banners, home sections, product details and cart lines. Apart from the fixed tables
 * near the top, these are worked out from the town at each call, so a changed product shows at
 * once. A product belongs to a category by name, and a category's id is the company's id followed
 * by that name; categories, banners and home sections rely on this.
 */
import type { ShopStatus } from '../../src/services/customer/company.ts'
import type {
  CartLine,
  LineAttribute,
  ProductDetail,
  ShopBanner,
  ShopCategory,
  ShopDashboardSection,
} from '../../src/services/shop/records.ts'
import { link } from './links.ts'
import { banner, picture } from './pictures.ts'
import type { TownProduct } from './products.ts'
import type { Town } from './town.ts'

/** What one person has put into the cart of one shop. */
export interface TownCartLine {
  cartId: string
  endUserId: string
  companyId: string
  productId: string
  quantity: number
  attributes: LineAttribute[]
  instructionBox?: string
}

/** A shop's main categories with those below them; products lie in the lowest ones. */
const shelves: Record<string, Record<string, string[]>> = {
  k6: { 'From the oven': ['Cakes', 'Desserts'] },
  k19: { Care: [] },
  k28: { Souvenirs: [], 'To wear and carry': ['Hats', 'Bags'], 'For the house': ['Mats'] },
  k29: { Fashion: ['Clothes'] },
  k30: { Books: ['Cooking', 'Nature'] },
  k31: { Lights: [] },
}

const fees: Record<string, Partial<ShopStatus>> = {
  k28: { conveniencePercentage: 1.5, convenienceFixedFee: 0.3 },
  k29: { convenienceFixedFee: 0.5 },
}
const closed = ['k31']
/**
 * The company's own fees are spread last and so replace the zeros: k29 gets a fixed fee of 0.5 and
 * keeps a percentage of 0. A company without an entry keeps both zeros.
 */
export const shopStatus = (companyId: string): ShopStatus => ({
  storeOpened: !closed.includes(companyId),
  storeClosedResponse: closed.includes(companyId) ? '<p>We are <b>on holiday</b> and open again next month.</p>' : '',
  convenienceFixedFee: 0,
  conveniencePercentage: 0,
  ...fees[companyId],
})

export const soldIn = (town: Town, companyId: string) =>
  town.products.filter((product) => product.companyId === companyId)

export function categoriesOf(town: Town, companyId: string): ShopCategory[] {
  // Counts a main category's products together with those below it, so a product in Cakes counts
  // for both Cakes and From the oven.
  const category = (name: string, position: number, parentId: string | null, below: string[] = []): ShopCategory => ({
    categoryId: companyId + name,
    parentId,
    position,
    name,
    companyId,
    categoryImagePath: `/${picture(name)}`,
    gridViewImagePath: `/${picture(name)}`,
    bannerImagePath: `/${banner(name)}`,
    productsCount: soldIn(town, companyId).filter((product) => [name, ...below].includes(product.category)).length,
  })
  // Each main category comes directly before its own subcategories, and positions start again at 1
  // under each parent. A company without shelves gets an empty list.
  return Object.entries(shelves[companyId] ?? {}).flatMap(([main, below], at) => [
    category(main, at + 1, null, below),
    ...below.map((name, place) => category(name, place + 1, companyId + main)),
  ])
}

const toProduct = ({ productId, companyId }: TownProduct) =>
  link('productdetails-', { productID: String(productId), companyid: String(companyId) })

export function bannersOf(town: Town, companyId: string): ShopBanner[] {
  const [first] = soldIn(town, companyId)
  const category = categoriesOf(town, companyId).find(({ name }) => name === first?.category)
  // Without a product, or when the first one lies in a category missing from the shelves, there
  // are no banners, as the links below need both.
  if (!first || !category) return []
  const values = { ID: String(category.categoryId), companyid: companyId, name: category.name }
  // The array is not in the order of position: the banner with position 1 stands second.
  return [
    {
      position: 2,
      categoryBannerPath: banner(`All ${category.name}`),
      linkType: 'internal',
      linkValue: link('products-', values),
    },
    { position: 1, categoryBannerPath: banner(first.name), linkType: 'internal', linkValue: toProduct(first) },
    { position: 3, categoryBannerPath: banner('Find us'), linkType: 'external', linkValue: 'where we are' },
  ]
}

/** What a shop's home shows. Straw Market Online also advertises the shirt of another shop. */
export function sectionsOf(town: Town, companyId: string): ShopDashboardSection[] {
  const products = soldIn(town, companyId)
  // False for other shops and undefined when no such product exists; the slider leaves it out in
  // both cases.
  const shirt = companyId === 'k28' && town.products.find(({ name }) => name === 'Batik shirt')
  // Moves the discount out of the product to stand beside it, as null when there is none.
  const popular = (templateType: 'slider' | 'thumbnailslider', shown: TownProduct[]): ShopDashboardSection => ({
    type: 'popularProducts',
    templateType,
    sectionItems: shown.map(({ product_Discount, ...product }) => ({
      itemDetail: { details: { product, product_discount: product_Discount ?? null } },
    })),
  })
  if (!products.length) return []
  // The two product sections overlap by one: the first shows places 0 to 3, the second starts at
  // 3. The category section keeps only categories that products lie in directly, so From the oven
  // drops out when its products lie in Cakes or Desserts.
  return [
    popular('thumbnailslider', products.slice(0, 4)),
    popular('slider', [...products.slice(3, 7), ...(shirt ? [shirt] : [])]),
    {
      type: 'popularCategories',
      templateType: 'slider',
      sectionItems: categoriesOf(town, companyId)
        .filter(({ categoryId }) => products.some((product) => companyId + product.category === categoryId))
        .map((details) => ({ itemDetail: { details } })),
    },
    {
      type: 'customGraphics',
      templateType: 'slider',
      sectionItems: bannersOf(town, companyId).map((details) => ({ itemDetail: { details } })),
    },
  ]
}

export function detailOf(product: TownProduct): ProductDetail {
  const { attributes, reviews, name, product_Discount } = product
  // One entry for each attributeId, in the order of first appearance; if the names differ, the
  // last one counts.
  const groups = [...new Map(attributes.map((value) => [value.attributeId, value.name]))]
  return {
    product: {
      ...product,
      description: `<p><b>${name}</b> from ${product.commCustName}, made in The Bahamas by people who know how.</p>`,
    },
    product_discount: product_Discount,
    product_attr: groups.map(([attributeId, group], place) => ({ attributeId, name: group, position: place + 1 })),
    product_attr_deatails: attributes,
    product_sub_Images: ['Close by', name, 'Back'].map((title, place) => ({
      subImage: `/${picture(title)}`,
      baseImageFlag: title === name ? 'yes' : 'no',
      imageOrderId: place + 1,
    })),
    productReviews: reviews,
  }
}

/** What a line of a cart or a wishlist shows of its product: the price and the stock of today. */
export function offered(town: Town, productId: string) {
  // The id must belong to a product of the town; an unknown one throws at product.name.
  const product = town.products.find((one) => one.productId === productId)!
  // Callers spread this over their own line, so the names here win. The stock is therefore called
  // productQuantity and leaves the line's own quantity alone.
  return {
    name: product.name,
    defaultImage: product.defaultImage,
    buttonLableName: product.buttonLableName,
    status: 0,
    productQuantity: product.quantity,
    salePrice: product.salePrice,
    productActualPrice: product.salePrice,
    vatTax: product.vatTax,
    product_Discount: product.product_Discount,
  }
}

/** The lines of one person's cart. */
export const cartOf = (town: Town, endUserId: string, companyId: string, productId?: string): CartLine[] =>
  town.carts
    .filter((line) => line.endUserId === endUserId && line.companyId === companyId)
    .filter((line) => !productId || line.productId === productId)
    .map(({ attributes, ...line }) => ({
      ...line,
      ...offered(town, line.productId),
      userCartProductAttributes: attributes,
    }))
