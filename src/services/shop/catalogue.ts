/*
 * Reads a shop's categories, banners and products, and sends reviews and enquiries about them.
 * Lists come in pages whose size is fixed here, not by the caller, so a page number means
 * something only for the method it was used with. Reviews and enquiries return no value; both take
 * some of their body from the shared `context` at the moment of the call, the review its author
 * and the enquiry the device's position.
 */
import type { Id } from '../../rules/ids'
import { context } from '../../shell/context'
import { ask, get, getList, post, shop, unread } from '../http'
import { logged } from '../logged'
import type { Envelope } from '../records'
import type {
  Product,
  ProductOfShop,
  ProductDetail,
  ShopBanner,
  ShopCategory,
  ShopDashboardSection,
  Single,
} from './records'

/** Categories, products and what visitors say and ask about them. */
export const catalogue = {
  getecommercecatlist: (companyId: Id) =>
    get<Envelope<ShopCategory>>(shop`mobileAppEcommerce/categories/${companyId}/companyId`),
  // Typed with id and name alone; pictures, parent and position of a category have to come from
  // `getecommercecatlist`.
  getcatdetailsbyproid: (productId: Id) =>
    get<Envelope<Pick<ShopCategory, 'categoryId' | 'name'>>>(
      shop`mobileAppEcommerce/productId/${productId}/categorydetails`,
    ),
  getdashboardsection: (companyId: Id) =>
    getList<ShopDashboardSection>(shop`mobileAppEcommerce/dashboardsection/commCustId/${companyId}`),
  getmcommbanners: (companyId: Id) => getList<ShopBanner>(shop`mobileAppEcommerce/banners/commCustId/${companyId}`),
  getproductcount: (categoryId: Id) => get<Single<number>>(shop`mobileAppEcommerce/products/categoryId/${categoryId}`),

  // `order` and `orderBy` go into the query as given; the search over all matches below uses
  // "DESC" and "createdOn" for them. Pages hold 10 products.
  Getproductslistwithfilter: (categoryId: Id, companyId: Id, page: number, order: string, orderBy: string) =>
    get<Envelope<Product>>(
      shop`mobileAppEcommerce/products/categoryId/${categoryId}/companyId/${companyId}/withLimit?page=${page}&limit=10&order=${order}&orderBy=${orderBy}`,
    ),
  // Pages hold 200 matches here. Counted from 0, the 25th match is on page 0, while in a list with
  // pages of 10 it would be on page 2.
  GetproductslistwithfilterSearch: (companyId: Id, searchKey: string, page: number, order: string, orderBy: string) =>
    get<Envelope<Product>>(
      shop`mobileAppEcommerce/products/commCustId/${companyId}/withLimit?page=${page}&limit=200&order=${order}&searchKey=${searchKey}&orderBy=${orderBy}`,
    ),
  /** Every match at once; the company "all" searches all shops. */
  GetproductslistwithfilterSearchFromDash: (companyId: Id, searchKey: string) =>
    get<Envelope<ProductOfShop>>(
      shop`mobileAppEcommerce/products/commCustId/${companyId}/withLimit?page=0&limit=2000000&order=DESC&searchKey=${searchKey}&orderBy=createdOn`,
    ),
  // Only category, shop and page vary; the rest of the filter is fixed, so a caller cannot narrow
  // or sort this list. The company id goes into the address and the body alike.
  productspostdata: (categoryId: Id, companyId: Id, pageNumber: number) =>
    logged(
      ask<Envelope<Product>>(shop`mobileAppEcommerce/products/${companyId}/filter`, {
        categoryId,
        attributeId: -1,
        companyId,
        searchKey: '',
        minRank: -1,
        maxRank: -1,
        minPrice: 0,
        maxPrice: -1,
        sortCase: -1,
        ascSort: 0,
        pageNumber,
        pageSize: 10,
      }),
    ),
  // The product comes first here but second in the address. Both parameters are of type `Id`, so
  // swapped arguments would still compile.
  getproductdetails: (productId: Id, companyId: Id) =>
    get<Single<ProductDetail>>(shop`mobileAppEcommerce/products/${companyId}/detail/${productId}`),

  /** Photos are data addresses of JPEG pictures. */
  productreview: (review: {
    /**
     * The author is not a parameter: id and name are read from the signed-in user and are
     * undefined while there is none.
     */
    companyId: Id
    productId: Id
    rating: number
    reviewTitle?: string
    reviewContent?: string
    /**
     * Required, so a review without photos passes an empty list.
     */
    reviewImgBytes: string[]
  }) =>
    logged(
      post<void>(
        shop`mobileAppEcommerce/createReview`,
        {
          ...review,
          userId: context.CURRENT_USER?.id,
          userName: context.CURRENT_USER?.endUserName,
          type: 'endUser',
        },
        unread,
      ),
    ),
  /** The time is in whole epoch seconds, the full number begins with the dialling code. */
  productenquiry: (enquiry: {
    companyId: Id
    productId: Id
    /**
     * Unlike a review, an enquiry names its sender through the caller, because it can also be sent
     * before registration.
     */
    endUserId: Id
    endUserName: string
    endUserEmail: string
    countryCode: string
    phnNumWithOutCode: string
    endUserPhnNo: string
    comments?: string
    /**
     * A clock value of 1700000000123 milliseconds has to arrive as 1700000000.
     */
    createdDtTime: number
    /**
     * Capitalised, so the lower-case result of `regType` does not fit this type.
     */
    registrationStatus: 'After' | 'Before'
  }) =>
    logged(
      post<void>(
        shop`mobileAppEcommerce/requestforquote`,
        { ...enquiry, lattitude: context.CurrentLatitude, longitude: context.CurrentLongitude },
        unread,
      ),
    ),
}
