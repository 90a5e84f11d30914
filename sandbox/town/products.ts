/*
 * Stocks the shops of the demo town. Short entries per company say what is sold, and further
 * tables keyed by product name add variants, tax and the need for instructions. products joins
 * them into full records, with times counted from the given now. A product's name must read the
 * same in each table, since a name that is not found simply gets no variants, tax or instructions.
 */
import type {
  ProductAttributeValue,
  ProductDetail,
  ProductDiscount,
  ProductOfShop,
} from '../../src/services/shop/records.ts'
import type { Company } from './companies.ts'
import { picture } from './pictures.ts'

export interface TownProduct extends ProductOfShop {
  category: string
  /** Per cent */
  vatTax: number
  attributes: ProductAttributeValue[]
  reviewRequired?: boolean
  instructionsRequired?: boolean
  reviews: ProductDetail['productReviews']
}

/**
 * In seconds, so now has to be in seconds too.
 */
const DAY = 86_400

/**
 * The validUntil of a discount is an offset from now here, not a point in time.
 */
type Entry = [name: string, category: string, price: number, stock: number, discount?: Partial<ProductDiscount>]

/**
 * Seven materials in three shapes make 21 bags, priced from 8 to 22: a Denim purse costs 8 + 2 * 1
 * + 2 = 12.
 */
const small: Entry[] = ['Cotton', 'Denim', 'Linen', 'Palmetto', 'Shell', 'Silver top', 'Sisal'].flatMap((stuff, at) =>
  ['clutch', 'pouch', 'purse'].map((shape, more): Entry => [`${stuff} ${shape}`, 'Bags', 8 + 2 * at + more, 5]),
)

/** What shops sell, by company. A price of 0 is asked for; a discount runs from yesterday until its own end. */
const sold: Record<string, Entry[]> = {
  k6: [
    ['Guava duff', 'Desserts', 12, 20],
    ['Coconut tart', 'Desserts', 4.5, 1],
    ['Wedding cake', 'Cakes', 0, 5],
  ],
  k19: [
    ['Aloe lotion', 'Care', 9.95, 40, { discountUnit: 'CURRENCY', discountValue: 2 }],
    ['Sun cream', 'Care', 14.5, 0],
  ],
  k28: [
    ['Raffia tote', 'Bags', 29.9, 12, { discountValue: 25 }],
    ['Straw hat with a ribbon in Junkanoo colours', 'Hats', 24, 8],
    ['Palm fan', 'Souvenirs', 12, 30],
    ['Beach bag', 'Bags', 35, 6, { discountValue: 50, validUntil: -3600 }],
    ['Hand-woven mat, made to measure', 'Mats', 0, 3],
    ['Conch shell lamp', 'Souvenirs', 45, 1],
    ['Goatskin drum', 'Souvenirs', 120, 0, { discountUnit: 'CURRENCY', discountValue: 15 }],
    ...small,
  ],
  k29: [['Batik shirt', 'Clothes', 48, 9, { discountValue: 10 }]],
  k30: [
    ['Birds of The Bahamas', 'Nature', 32.5, 4],
    ['Island cookbook', 'Cooking', 27, 1],
  ],
  k31: [['Solar lantern', 'Lights', 39.99, 15]],
}

/** The same product in several variants. */
const variants: Record<string, Record<string, string[]>> = {
  'Raffia tote': { Colour: ['Natural', 'Blue', 'Red'] },
  'Batik shirt': { Size: ['S', 'M', 'L'], Colour: ['Turquoise', 'Coral'] },
}
/**
 * Values of one group share an attributeId. For k29p1, Turquoise is the first value of the second
 * group: attribute k29p1a1, detail k29p1a1v0, position 1. Products without variants get an empty
 * list.
 */
const attributesOf = (productId: string, name: string): ProductAttributeValue[] =>
  Object.entries(variants[name] ?? {}).flatMap(([group, values], at) =>
    values.map((valueString, place) => ({
      attributeDetailsId: `${productId}a${at}v${place}`,
      attributeId: `${productId}a${at}`,
      name: group,
      valueString,
      valueNumberic: null,
      position: place + 1,
      productId,
    })),
  )

const taxed = ['Raffia tote', 'Batik shirt', 'Conch shell lamp', 'Goatskin drum', 'Solar lantern']
const made = ['Guava duff', 'Straw hat with a ribbon in Junkanoo colours', 'Batik shirt']

/**
 * Ids come from the place in a company's list, so new entries belong at its end, or later products
 * change theirs. In a discount the entry overrides the defaults, and the dates come last to turn
 * the offset into a time: the Beach bag's -3600 ended an hour ago, while an entry without an
 * offset runs for 30 days. Companies that sell nothing add no products.
 */
export const products = (companies: Company[], now: number): TownProduct[] =>
  companies.flatMap(({ id: companyId, name: commCustName }) =>
    (sold[companyId] ?? []).map(([name, category, salePrice, quantity, discount], place) => ({
      productId: `${companyId}p${place + 1}`,
      companyId,
      commCustName,
      name,
      category,
      salePrice,
      quantity,
      defaultImage: `/${picture(name)}`,
      buttonLableName: 'Request a Quote',
      product_Discount: discount
        ? {
            discountUnit: 'PERCENTAGE',
            discountValue: 0,
            ...discount,
            validFrom: now - DAY,
            validUntil: now + (discount.validUntil ?? 30 * DAY),
          }
        : null,
      vatTax: taxed.includes(name) ? 10 : 0,
      attributes: attributesOf(`${companyId}p${place + 1}`, name),
      instructionsRequired: made.includes(name),
      reviewRequired: salePrice > 10,
      reviews:
        name === 'Raffia tote'
          ? [
              {
                userName: 'Basil Knowles',
                rating: 4,
                reviewTitle: 'Holds a whole market',
                reviewContent: 'Light and strong. The handles could be longer.',
                createdDtTime: now - 12 * DAY,
                reviewImages: [{ imageUrl: `/${picture('At the beach')}` }],
              },
            ]
          : [],
    })),
  )
