import type { Id } from '../../rules/ids'
import { fill, get, main, post, put, unread } from '../http'
import type { CommCustSummary, Envelope, Picture } from '../records'
import { routes } from '../routes'

/** One company address on the map of a category. */
export interface CommCustMapPoint {
  lattitude: number
  longitude: number
  /** The marker's title; an address may lack one */
  city?: string
  addressName: string
  /** Miles */
  distance: number
}

/** One company address around the user. */
export interface AroundMeCompany {
  id: Id
  commCustId: Id
  commCustName: string
  addrName: string
  /** Miles */
  distance: number
  /** How many addresses the company has nearby */
  count?: number
  /** Longitude, latitude */
  position: [number, number]
  categoryList: ({ id: Id; categoryName: string } | null)[]
}

export interface WeatherBanner {
  bannerLink: string
  /** "external" leaves the app */
  linkedType: string
  weatherImage: Picture
}

export type ListOrder = 'DistanceOrder' | 'Alphabeticalorder'
export type AroundMeOrder = 'DistanceOrder' | 'AllbeticalOrder'
/** Miles, as the chosen text without its unit ("3.00 ") or as a number; 30000 is everywhere. */
export type Radius = string | number

/** Finding companies, and keeping favourites. The routes differ in whether latitude or longitude comes first. */
export const companies = {
  // favourites
  makeAsFavarote: (endUserId: Id, favCCIds: Id[]) =>
    put<void>(main`mobileappext/endUserFavoirtes/add`, { endUserId, favCCIds }, unread),
  makeAsUnFavarote: (endUserId: Id, favCCIds: Id[]) =>
    put<void>(main`mobileappext/endUserFavoirtes/remove`, { endUserId, favCCIds }, unread),
  getAllFavarouteCustomersNew: (endUserId: Id) =>
    get<Envelope<CommCustSummary>>(fill(routes.getAllFavarouteCustomersNew, { endUserId })),

  // companies of a category
  getAllCustomersallafterreg: (
    categoryId: Id,
    endUserId: Id,
    latitude: number,
    longitude: number,
    radius: Radius,
    page: number,
    limit: number,
    commCustName: string,
    order: ListOrder,
    countryCode: string,
  ) =>
    post<Envelope<CommCustSummary>>(
      fill(routes.getAllCustomersallafterreg, {
        categoryId,
        latitude,
        longitude,
        countryCode,
        radius,
        endUserId,
        page,
        limit,
      }),
      { commCustName, order },
    ),
  getAllCustomersByCategoryIDbefore: (
    categoryId: Id,
    latitude: number,
    longitude: number,
    radius: Radius,
    page: number,
    limit: number,
    commCustName: string,
    order: ListOrder,
    countryCode: string,
  ) =>
    post<Envelope<CommCustSummary>>(
      main`mobileApp/beforeReg/categoryId/${categoryId}/${latitude}/${longitude}/country/${countryCode}/${radius}?page=${page}&limit=${limit}`,
      { commCustName, order },
    ),
  MApViewforcommcust: (
    categoryId: Id,
    latitude: number,
    longitude: number,
    radius: Radius,
    page: number,
    limit: number,
    commCustName: string,
    order: ListOrder,
    countryCode: string,
  ) =>
    post<CommCustMapPoint[]>(
      main`mobileApp/beforeReg/mapview/categoryId/${categoryId}/${latitude}/${longitude}/country/${countryCode}/${radius}?page=${page}&limit=${limit}`,
      { commCustName, order },
    ),

  // companies around the user
  getAllcommcusrAroundMeCategoryFilter: (
    latitude: number,
    longitude: number,
    radius: Radius,
    categoryId: Id,
    page: number,
    limit: number,
    commCustName: string,
    order: AroundMeOrder,
  ) =>
    post<AroundMeCompany[]>(
      main`mobileappext/commcusts/${latitude}/${longitude}/${radius}/${categoryId}/distanceOrder?page=${page}&limit=${limit}`,
      { commCustName, order },
    ),
  getAllcommcusrAroundmeWithOrder: (
    latitude: number,
    longitude: number,
    radius: Radius,
    page: number,
    limit: number,
    order: AroundMeOrder,
  ) =>
    post<AroundMeCompany[]>(
      main`mobileappext/commcusts/${latitude}/${longitude}/${radius}/distanceOrder?page=${page}&limit=${limit}`,
      { order },
    ),

  // all companies, and search; each with and without a signed-in user
  GetAllAdvanceSearchWithall: (
    radius: Radius,
    latitude: number,
    longitude: number,
    endUserId: Id,
    limit: number,
    page: number,
    order: ListOrder,
  ) =>
    post<Envelope<CommCustSummary>>(
      main`mobileappext/commcusts/endUserId/${endUserId}/mobile/${longitude}/${latitude}/${radius}/WithLimitRange?page=${page}&limit=${limit}`,
      { commCustName: '', order },
    ),
  GetAllAdvancesearchBeforeReg: (
    radius: Radius,
    latitude: number,
    longitude: number,
    limit: number,
    page: number,
    order: ListOrder,
  ) =>
    post<CommCustSummary[]>(
      main`mobileApp/commcusts/mobile/${longitude}/${latitude}/${radius}/withLimitRange?page=${page}&limit=${limit}`,
      { commCustName: '', order },
    ),
  GetAllAdvanceSearchWithallSearch: (
    radius: Radius,
    latitude: number,
    longitude: number,
    endUserId: Id,
    commCustName: string,
    order: ListOrder,
    page: number,
    limit: number,
  ) =>
    post<Envelope<CommCustSummary>>(
      main`mobileappext/commcusts/endUserId/${endUserId}/mobile/${longitude}/${latitude}/${radius}/range?page=${page}&limit=${limit}`,
      { commCustName, order },
    ),
  GetAllAdvancesearchBeforeRegSearch: (
    radius: Radius,
    latitude: number,
    longitude: number,
    commCustName: string,
    order: ListOrder,
    page: number,
    limit: number,
  ) =>
    post<CommCustSummary[]>(
      main`mobileApp/commcusts/mobile/${longitude}/${latitude}/${radius}/range?page=${page}&limit=${limit}`,
      { commCustName, order },
    ),
  getAllCustomersWithFavsadvanceNewSearch: (
    radius: Radius,
    latitude: number,
    longitude: number,
    endUserId: Id,
    commCustName: string,
    order: ListOrder,
    page: number,
    limit: number,
  ) =>
    post<Envelope<CommCustSummary>>(
      main`mobileappext/commcusts/endUserId/${endUserId}/mobile/${longitude}/${latitude}/${radius}?page=${page}&limit=${limit}`,
      { commCustName, order },
    ),
  getAllCustomersNewSearch: (
    latitude: number,
    longitude: number,
    commCustName: string,
    order: ListOrder,
    page: number,
    limit: number,
  ) =>
    post<CommCustSummary[]>(main`mobileApp/commcusts/mobile/${longitude}/${latitude}/?page=${page}&limit=${limit}`, {
      commCustName,
      order,
    }),
  /** Tells whether a company of that name exists anywhere: its `message` is "true" or "false". */
  getCommcustAvailablity: (commCustName: string) =>
    post<{ message: string }>(main`mobileApp/commcustext/mobile/commCustDetails`, { commCustName }),
  /** The banners of the weather screen; a country without any of its own has those of "Default". */
  getWeatherBannerImages: (country: string, place: 'top' | 'bottom') =>
    get<Envelope<WeatherBanner>>(fill(routes.getWeatherBannerImages, { country, place })),
  getAllCustomersCount: () => get<number>(fill(routes.getAllCustomersCount, {})),

  /** Merchants that accept restricted credits; without a name all of them. */
  getrestrictedcomapnieslist: (
    longitude: number,
    latitude: number,
    commCustName: string | null,
    order: ListOrder,
    endUserId: Id,
  ) =>
    post<CommCustSummary[]>(
      main`mobileappext/restrictedWalletCustomers/${longitude}/${latitude}/300000/endUserId/${endUserId}`,
      { commCustName, order },
    ),
}
