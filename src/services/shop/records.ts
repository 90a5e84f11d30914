import type { Id } from '../../rules/ids'

/** A reply that holds one record or value. */
export interface Single<T> {
  data: T
  message?: string
}

/** "PERCENTAGE" of a price, or an amount of "CURRENCY". */
export type DiscountUnit = 'PERCENTAGE' | 'CURRENCY'

export interface ProductDiscount {
  /** Epoch seconds, like the end */
  validFrom: number
  validUntil: number
  discountUnit: DiscountUnit
  discountValue: number | string
}

// catalogue. Picture paths stand under the shop's picture address, those of banners under the main one.

export interface ShopCategory {
  categoryId: Id
  /** None for a main category */
  parentId?: Id | null
  position: number
  name: string
  companyId: Id
  categoryImagePath?: string
  gridViewImagePath?: string
  bannerImagePath?: string
  productsCount?: number
}

export interface ShopBanner {
  position: number
  categoryBannerPath: string
  linkType: 'external' | 'internal'
  linkValue: string
}

interface ProductCard {
  productId: Id
  name: string
  /** 0 or less: no price, a quote is asked for */
  salePrice: number
  defaultImage: string
  /** Label of the button that asks for a quote */
  buttonLableName: string
}

/** A part of the shop's home. */
export type ShopDashboardSection = { templateType: 'slider' | 'thumbnailslider' } & (
  | {
      type: 'popularProducts'
      sectionItems: {
        itemDetail: {
          details: { product: ProductCard & { companyId: Id }; product_discount: ProductDiscount | null }
        }
      }[]
    }
  | { type: 'popularCategories'; sectionItems: { itemDetail: { details: ShopCategory } }[] }
  /** Sections of any other type hold graphics with links */
  | { type: 'customGraphics'; sectionItems: { itemDetail: { details: ShopBanner } }[] }
)

/** A product in lists and search results. */
export interface Product extends ProductCard {
  /** The stock */
  quantity: number
  product_Discount?: ProductDiscount | null
}

/** A product in a list of the products of all shops */
export interface ProductOfShop extends Product {
  companyId: Id
  commCustName: string
}

/** One choice for an attribute of a product, such as a size. */
export interface ProductAttributeValue {
  attributeDetailsId: Id
  attributeId: Id
  /** The attribute's name */
  name: string
  valueString: string
  valueNumberic?: number | null
  position?: number
  productId?: Id
}

export interface ProductReview {
  userName: string
  /** 0 to 5 */
  rating: number
  reviewTitle?: string
  reviewContent?: string
  /** Epoch seconds */
  createdDtTime: number
  reviewImages?: { imageUrl: string }[]
}

export interface ProductDetail {
  product: ProductCard & {
    /** The stock */
    quantity: number
    /** Markup */
    description?: string
    reviewRequired?: boolean
    instructionsRequired?: boolean
  }
  product_discount?: ProductDiscount | null
  product_attr: { attributeId: Id; name: string; position: number }[]
  product_attr_deatails: ProductAttributeValue[]
  /** The flag is "no" on all but the main picture */
  product_sub_Images: { subImage: string; baseImageFlag: string; imageOrderId: number }[]
  productReviews: ProductReview[]
}

// cart and wishlist

/** What is added to a cart or a wishlist. */
export interface ProductItem {
  productId: Id
  quantity: number
  /** Sale price times quantity, without the discount */
  purchaseCost: number
  productDiscount: number | string
  productDiscountUnit: DiscountUnit | null
  instructionBox?: string
}

interface Line {
  productId: Id
  name: string
  defaultImage: string
  buttonLableName?: string
  /** 0 for a line that is shown and counted */
  status: number
  quantity: number
  /** The stock */
  productQuantity: number
  /** The price that discounts are taken from */
  salePrice: number
  /** The price without discount */
  productActualPrice: number
  /** Per cent */
  vatTax: number
  instructionBox?: string
  product_Discount?: ProductDiscount | null
}

/** A chosen attribute value as a line keeps it. */
export interface LineAttribute extends ProductAttributeValue {
  id?: Id
  cartId?: Id
  wishListId?: Id
  companyId?: Id
  userId?: Id
}

export interface CartLine extends Line {
  cartId: Id
  userCartProductAttributes: LineAttribute[]
}
export interface WishlistLine extends Line {
  wishListId: Id
  wishListProductAttributes: LineAttribute[]
}

/** A shop in which the user has a cart. */
export interface ShopCartEntry {
  companyId: Id
  companyName: string
}

export interface WishlistFolder {
  id: Id
  userId: Id
  companyId: Id
  folderName: string
  folderType: string
  /** "own", unless another user shared it */
  createdBy: string
  /** "approved" once it may be used; a shared folder waits for its new user */
  status: string
  sharedByUserId?: Id
  sharedByUserName?: string
  sharedByMobileNum?: string
  productsInFolder: WishlistLine[]
}

// checkout and orders

/** A way of shipping, with its fee. */
export interface DeliverySetting {
  type: string
  labelName: string
  value: number | string
  /** The least comes first and is the default */
  priority: number | string
}

export interface DeliveryAddress {
  id: Id
  street1: string
  street2: string
  city: string
  state: string
  zip: string | number
  country: string
  phone: string | number
  endUserEmail: string
  userName: string
  endUserId: Id
  commCustId: Id
  /** Latitude, longitude */
  location: (number | string)[]
  status: string
  /** A shop time */
  createdDtTime: string
}

export interface ShopCoupon {
  id: Id
  couponCode: string
  discountUnit: DiscountUnit
  discountValue: number
  minimumOrderValue: number
}

/** Who receives an order: at an address, or at the pickup store and then without one. */
export interface OrderUser {
  userId: Id
  userName: string
  email: string
  phone: string | number
  fax: 'NA'
  addressId?: Id
  address?: string
  city?: string
  country?: string
  state?: string
  location?: (number | string)[]
  status?: string
}

/** The card that pays an order; its number never travels. */
export interface OrderCard {
  /** None for a saved card */
  stripeToken: string | null
  stripeCardId: string
  currency: 'usd'
}

/** An order as the checkout puts it together. Amounts are numbers, but for the one that is text. */
export interface ShopOrder {
  user: OrderUser
  /** Sent only with the payment type "stripe" */
  stripeDTO?: OrderCard | null
  paymentType: 'endusercredits' | 'stripe'
  grandTotal: number
  companyName: string
  /** How many lines, not how many pieces */
  items_quantity: number
  productList: {
    productId: Id
    quantity: number
    cartId: Id
    salePrice: number
    productDiscountUnit?: DiscountUnit | null
    productDiscount?: number | string
    instructionBox?: string
  }[]
  userOrderProductAttrs: LineAttribute[]
  couponCode: string | null
  coupon_discountUnit: DiscountUnit | null
  /** 0 without a coupon */
  coupon_discountValue: number
  /** The list price total as the screen shows it, such as "$1,234.50" */
  baseGrandTotal: string
  checkOutFrom: 'cart' | 'buynow'
  productNetAmount: number
  /** A shop time */
  createdDateTime: string
  /** None for pickup at a store */
  shippingType: string | null
  shippingCharge: number
  /** 0 for delivery */
  pickUpStoreId: Id
  vatTaxCharged: number
  /** Left out where the shop charges no convenience fee */
  kwFees?: number
  subtotal: number
}

/** Where an order stands. */
export const ShopOrderStatus = {
  pending: 0,
  confirmed: 1,
  shipped: 2,
  delivered: 3,
  cancelled: 4,
  readyForPickup: 5,
} as const

export interface ShopOrderDetails {
  orders: {
    status: number
    itemsQuantity: number
    baseGrandTotal: number | string
    productNetAmount: number
    grandTotal: number
    vatTaxCharged: number
    kwFees?: number
    shippingType?: string | null
    shippingCharge: number
    dateCreatedOn: string
    comments?: string
    couponCode?: string | null
    coupon_discountUnit?: DiscountUnit | null
    coupon_discountValue?: number
  }
  orderpayment: { transactionId?: string; paymentType?: string }
  orderAddress?: Partial<OrderUser>
  /** Only where the order is picked up at a store */
  storeaddress?: PickupStore
  userOrderProductAttribute?: LineAttribute[]
  listOrdersDetail: {
    product: {
      productId: Id
      /** The line of the cart that it was */
      cartId?: Id
      name: string
      defaultImage: string
      discountUnit?: DiscountUnit | null
      discountValue?: number | string
      /** One piece before the discount */
      userPurchasedProductCost: number | string
      userPurchasedProductQuantity: number | string
    }
  }[]
}

export interface PickupStore {
  id: Id
  storeName?: string
  address?: string
  /** Latitude, longitude */
  location?: (number | string)[]
}

/** One order in the list of a shop. */
export interface ShopOrderEntry {
  id: Id
  createdAt: string
  status: number
  grandTotal: number
  products?: { name: string; defaultImage: string }[]
}

/** One ordered product in the list of all shops. */
export interface OrderedProduct {
  companyId: Id
  companyName: string
}
