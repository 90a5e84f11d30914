/*
 * Turns what the dashboard, the categories, the company lists and the people directory ask for
 * into requests, one for each call, and hands the promise straight back. The tag main builds the
 * address, and get, post, put or a list form of them sends it; where the reply is of no use,
 * unread goes along and the result is typed void. Nothing is kept between calls: ids, places and
 * uuid come from the caller, and only the registration type is read here, through regType, at the
 * moment of the call.
 */
import type { Place } from '../platform/directions'
import type { Id } from '../rules/ids'
import { get, getList, main, post, postList, put, unread } from './http'
import { logged } from './logged'
import type { Banner, Category, DashboardSection, PublicChannel } from './records'
import { regType } from './sender'

/** A tile on the page behind a dashboard item, and what it opens */
export interface TabItem {
  linkType: 'external' | 'internal' | 'none'
  linkValue: string
  /** A number written as text until it has been read for ordering */
  position: string | number
  subItemImg?: { filePath: string }
  commCustName: string
}

/** A tab of a country's dashboard; the rest of it is passed on unread. */
export interface DashboardTab {
  /**
   * Needs reading before tabs are ordered by number: byPosition puts the text "10" before "9",
   * whereas placeIn makes them 10 and 9.
   */
  position: string | number
  tabButton: { tabDetails: Record<string, unknown>[] }
}

export interface ElongatedButton {
  /** An image path */
  bannerImage: string
  /** Such as "onebythree" */
  imageSize: string
  linkType?: string
  bannerLink?: string
}

/** A category that was looked at, as it is sent. */
export interface RecentCategoryView {
  categoryId: Id
  /** Epoch seconds, milliseconds as the fraction */
  recentViewedTime: number
}

/** One section of the categories screen, on or off for the user. */
export interface CategorySwitch {
  id: Id
  type: string
  status: boolean
}

/** A company with its channels of one type. */
export interface ChannelCompany {
  id: Id
  commCustName: string
  /**
   * May be left out or null, so both have to be ruled out before filePath is read.
   */
  commCustCircleIcon?: { filePath: string } | null
  publicChannels: PublicChannel[]
}

export interface ResidentEntry {
  firstName: string
  lastName: string
  address: string
  phoneNumber: string
}

/** Whether a company is a favourite; "pleasemakeFAV" asks the user to make it one first. */
export interface FavouriteProbe {
  message: 'FAV' | 'UNFAV' | 'pleasemakeFAV'
}

/**
 * The member named post does not hide the imported function: members of an object are not in scope
 * inside its methods, so post(...) in them still calls the import.
 */
export const categoriesService = {
  // dashboard
  NewDashboardLook: (countryCode: string) =>
    getList<DashboardSection>(
      main`mobileApp/dashboardSections/countryCode/${countryCode}/registrationType/${regType()}`,
    ),
  NewlookinternalTabitems: (sectionItemId: Id, countryCode: string) =>
    getList<TabItem>(main`mobileApp/dashboardSections/sectionItemId/${sectionItemId}/countryCode/${countryCode}`),
  // The user's id is added as a query only if there is one. The loose comparison with null covers
  // undefined too, while an id of 0 is still sent, which a plain truth test would drop.
  DynamicMobileDashboard: (uuid: string, countryCode: string, mostPopularFlag: boolean, endUserId?: Id | null) =>
    getList<DashboardTab>(
      endUserId == null
        ? main`mobileApp/tabButtons/afterReg/${uuid}/${countryCode}/${mostPopularFlag}`
        : main`mobileApp/tabButtons/afterReg/${uuid}/${countryCode}/${mostPopularFlag}?endUserId=${endUserId}`,
    ),
  Defaultelongatedbutton: (countryCode: string) =>
    getList<ElongatedButton>(main`mobileappext/elongatedButton/elongatedButtonsDefault/${countryCode}`),
  getAllHomescreenimages: (countryCode: string) =>
    getList<ElongatedButton>(main`mobileappext/elongatedButton/homeScreen/${countryCode}`),
  getMainBannerImage: () => getList<Banner>(main`mobileApp/mainBannerImage`),
  getMainBannerImagewithtype: (type: 'businessDirectory' | 'myHomeScreen' | 'residentialDirectory' | 'favourites') =>
    getList<Banner>(main`mobileApp/mainBannerImage/type/${type}`),
  getelogatedButtonImage: () => get<void>(main`mobileApp/elogatedButton`, unread),
  // The parameter names become the field names of the body, so correcting the spelling of
  // lattitude or langitude would change what the server receives.
  getCurrentPositionsbackground: (lattitude: number, langitude: number, endUserId: Id) =>
    post<void>(main`mobileappext/geoFencing/test`, { lattitude, langitude, endUserId }, unread),
  getCurrentPositionsbackgroundBeforeregistration: (lattitude: number, langitude: number, uuid: string) =>
    post<void>(main`mobileappext/geoFencing/test/beforeReg`, { lattitude, langitude, uuid }, unread),
  GeofencingTesting: () => get<void>(main`mobileappext/geoFencing/mobile/geoFencing`, unread),

  // categories
  getAllCategories: () => getList<Category>(main`mobileappext/categories`),
  Categorydata: (categoryId: Id) => get<Category>(main`mobileappext/categories/mobile/${categoryId}`),
  getAllTOPCategories: () => get<void>(main`mobileappext/WebCategories/mobile/popularCategories`, unread),
  myhomescreen: (endUserId: Id, popular_categories_List: Id[]) =>
    post<void>(
      main`mobileappext/WebCategories/endUserSelectedCategories`,
      { endUserId, popular_categories_List },
      unread,
    ),
  myhomescreenget: (endUserId: Id) =>
    getList<Category>(main`mobileappext/WebCategories/endUserSelectedCategories/${endUserId}`),
  // A null id is turned into undefined because JSON leaves out undefined fields but writes null
  // ones.
  recentlyviewdcatPOST: (uuid: string, recent_categories_List: RecentCategoryView[], endUserId?: Id | null) =>
    post<void>(
      main`mobileappext/WebCategories/endUserRecentlyViewedCatList`,
      { uuid, recent_categories_List, endUserId: endUserId ?? undefined },
      unread,
    ),
  // With a user's id the path itself differs, not just its end, so the two addresses cannot be
  // merged by appending the id.
  RecentlyviewdCatList: (uuid: string, endUserId?: Id | null) =>
    getList<Category & { recentViewedTime: number }>(
      endUserId == null
        ? main`mobileappext/WebCategories/endUserRecentlyViewedCatList/${uuid}`
        : main`mobileappext/WebCategories/endUserRecentlyViewed/${uuid}/${endUserId}`,
    ),
  aftercaegorystatusPOST: (type: string, endUserId: Id, status: boolean) =>
    post<void>(main`mobileappext/endUser/endUserCategoriesStatus`, { type, endUserId, status }, unread),
  aftercaegorystatusGET: (endUserId: Id) =>
    getList<CategorySwitch>(main`mobileappext/endUser/endUserCategoriesStatus/${endUserId}`),
  // Names the setting by its own id, as the rows of aftercaegorystatusGET carry one; the POST
  // names it by type and user instead.
  aftercaegorystatusPUT: (id: Id, status: boolean) =>
    put<void>(main`mobileappext/endUser/endUserCategoriesStatus/${id}/mobile`, { status }, unread),

  // companies, their names, and whether their lists may be opened
  Getcommcustlistbychanneltype: ({
    place: [latitude, longitude],
    ...asked
  }: {
    type: string
    /**
     * Latitude comes first: [25, -77] is sent as lattitude=25 and longitude=-77, and a swapped
     * pair would still compile.
     */
    place: Place
    /**
     * The limit is fixed at 300 in the address, so a longer list has to be asked for page by page.
     */
    page: number
    order: 'asc' | 'desc'
    orderBy: 'commCustNameNormalized' | 'distance'
    searchKey: string
  }) =>
    getList<ChannelCompany>(
      main`mobileApp/commcustdetails/type/${asked.type}?page=${asked.page}&limit=300&order=${asked.order}&orderBy=${asked.orderBy}&lattitude=${latitude}&longitude=${longitude}&searchKey=${asked.searchKey}`,
    ),
  CommcustIdForName: (commCustId: Id) => get<{ message: string }>(main`mobileApp/commCustId/${commCustId}`),
  // This and the next two ask the same question for a graphic coupon, a static coupon and a push
  // notification; only the path tells them apart.
  GettingCommcustFavstatus: (endUserId: Id, commCustId: Id) =>
    get<FavouriteProbe>(main`mobileappext/notifications/graphicCoupon/${endUserId}/${commCustId}`),
  CouponGettingCommcustFavstatus: (endUserId: Id, commCustId: Id) =>
    get<FavouriteProbe>(main`mobileappext/notifications/staticCoupon/${endUserId}/${commCustId}`),
  PushGettingCommcustFavstatus: (endUserId: Id, commCustId: Id) =>
    get<FavouriteProbe>(main`mobileappext/notifications/pushNotifications/${endUserId}/${commCustId}`),
  getAllFavarouteCustomersNew: (endUserId: Id) =>
    get<void>(main`mobileappext/endUserFavoirtes/enduserId/${endUserId}/mobile`, unread),
  getAllfavrecords: (endUserId: Id) => get<void>(main`mobileappext/endUserFavoirtes/${endUserId}/mobile`, unread),

  // people
  getResidentialDB: () => getList<ResidentEntry>(main`mobileApp/residentailEnable/mobile`),
  getResidentialDBwithrange: (range: string) => getList<ResidentEntry>(main`mobileApp/residentail/${range}`),
  // Either name may be undefined and is then missing from the JSON body, so a search can go by one
  // name within the range; resedentialdbsearch requires both and sends no range.
  getResidentialDBwithrangesearch: (firstName: string | undefined, lastName: string | undefined, range: string) =>
    postList<ResidentEntry>(main`mobileApp/residentail/search`, { firstName, lastName, range }),
  resedentialdbsearch: (firstName: string, lastName: string) =>
    postList<ResidentEntry>(main`mobileApp/residentail/searching`, { firstName, lastName }),

  // The credits are fixed here, as the text '0' and not a number; the caller cannot set them.
  register: (endUserName: string, mobileNum: string, endUserEmailAddr: string) =>
    post<void>(main`mobileappext/campaigns`, { endUserName, mobileNum, endUserEmailAddr, endUserCredits: '0' }, unread),
  /** The login of a medical practice goes to the app's own address, not to the server. */
  post: (model: { PracticeCode: string }) =>
    logged(post<void>({ url: 'mobileappext/Login' }, { model, practiceID: model.PracticeCode }, unread)),
}
