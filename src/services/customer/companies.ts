import type { Place } from '../../platform/directions'
import type { Id } from '../../rules/ids'
import { ask, fill, get, main, postList, put, unread } from '../http'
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

/** What companies are searched by, and which page of them. */
interface Search<Order = ListOrder> {
  place: Place
  radius: Radius
  page: number
  limit: number
  commCustName: string
  order: Order
}
type Unnamed<Order = ListOrder> = Omit<Search<Order>, 'commCustName'>
interface OfCategory {
  categoryId: Id
  countryCode: string
}
interface OfUser {
  endUserId: Id
}
const sought = ({ commCustName, order }: Pick<Search<string>, 'commCustName' | 'order'>) => ({ commCustName, order })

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
  getAllCustomersallafterreg: ({ place: [latitude, longitude], ...asked }: Search & OfCategory & OfUser) =>
    ask<Envelope<CommCustSummary>>(
      fill(routes.getAllCustomersallafterreg, {
        categoryId: asked.categoryId,
        latitude,
        longitude,
        countryCode: asked.countryCode,
        radius: asked.radius,
        endUserId: asked.endUserId,
        page: asked.page,
        limit: asked.limit,
      }),
      sought(asked),
    ),
  getAllCustomersByCategoryIDbefore: ({ place: [latitude, longitude], ...asked }: Search & OfCategory) =>
    ask<Envelope<CommCustSummary>>(
      main`mobileApp/beforeReg/categoryId/${asked.categoryId}/${latitude}/${longitude}/country/${asked.countryCode}/${asked.radius}?page=${asked.page}&limit=${asked.limit}`,
      sought(asked),
    ),
  MApViewforcommcust: ({ place: [latitude, longitude], ...asked }: Search & OfCategory) =>
    postList<CommCustMapPoint>(
      main`mobileApp/beforeReg/mapview/categoryId/${asked.categoryId}/${latitude}/${longitude}/country/${asked.countryCode}/${asked.radius}?page=${asked.page}&limit=${asked.limit}`,
      sought(asked),
    ),

  // companies around the user
  getAllcommcusrAroundMeCategoryFilter: ({
    place: [latitude, longitude],
    ...asked
  }: Search<AroundMeOrder> & { categoryId: Id }) =>
    postList<AroundMeCompany>(
      main`mobileappext/commcusts/${latitude}/${longitude}/${asked.radius}/${asked.categoryId}/distanceOrder?page=${asked.page}&limit=${asked.limit}`,
      sought(asked),
    ),
  getAllcommcusrAroundmeWithOrder: ({ place: [latitude, longitude], ...asked }: Unnamed<AroundMeOrder>) =>
    postList<AroundMeCompany>(
      main`mobileappext/commcusts/${latitude}/${longitude}/${asked.radius}/distanceOrder?page=${asked.page}&limit=${asked.limit}`,
      { order: asked.order },
    ),

  // all companies, and search; each with and without a signed-in user
  GetAllAdvanceSearchWithall: ({ place: [latitude, longitude], ...asked }: Unnamed & OfUser) =>
    ask<Envelope<CommCustSummary>>(
      main`mobileappext/commcusts/endUserId/${asked.endUserId}/mobile/${longitude}/${latitude}/${asked.radius}/WithLimitRange?page=${asked.page}&limit=${asked.limit}`,
      { commCustName: '', order: asked.order },
    ),
  GetAllAdvancesearchBeforeReg: ({ place: [latitude, longitude], ...asked }: Unnamed) =>
    postList<CommCustSummary>(
      main`mobileApp/commcusts/mobile/${longitude}/${latitude}/${asked.radius}/withLimitRange?page=${asked.page}&limit=${asked.limit}`,
      { commCustName: '', order: asked.order },
    ),
  GetAllAdvanceSearchWithallSearch: ({ place: [latitude, longitude], ...asked }: Search & OfUser) =>
    ask<Envelope<CommCustSummary>>(
      main`mobileappext/commcusts/endUserId/${asked.endUserId}/mobile/${longitude}/${latitude}/${asked.radius}/range?page=${asked.page}&limit=${asked.limit}`,
      sought(asked),
    ),
  GetAllAdvancesearchBeforeRegSearch: ({ place: [latitude, longitude], ...asked }: Search) =>
    postList<CommCustSummary>(
      main`mobileApp/commcusts/mobile/${longitude}/${latitude}/${asked.radius}/range?page=${asked.page}&limit=${asked.limit}`,
      sought(asked),
    ),
  getAllCustomersWithFavsadvanceNewSearch: ({ place: [latitude, longitude], ...asked }: Search & OfUser) =>
    ask<Envelope<CommCustSummary>>(
      main`mobileappext/commcusts/endUserId/${asked.endUserId}/mobile/${longitude}/${latitude}/${asked.radius}?page=${asked.page}&limit=${asked.limit}`,
      sought(asked),
    ),
  getAllCustomersNewSearch: ({ place: [latitude, longitude], ...asked }: Omit<Search, 'radius'>) =>
    postList<CommCustSummary>(
      main`mobileApp/commcusts/mobile/${longitude}/${latitude}/?page=${asked.page}&limit=${asked.limit}`,
      sought(asked),
    ),
  /** Tells whether a company of that name exists anywhere: its `message` is "true" or "false". */
  getCommcustAvailablity: (commCustName: string) =>
    ask<{ message: string }>(main`mobileApp/commcustext/mobile/commCustDetails`, { commCustName }),
  /** The banners of the weather screen; a country without any of its own has those of "Default". */
  getWeatherBannerImages: (country: string, place: 'top' | 'bottom') =>
    get<Envelope<WeatherBanner>>(fill(routes.getWeatherBannerImages, { country, place })),
  getAllCustomersCount: () => get<number>(fill(routes.getAllCustomersCount, {})),

  /** Merchants that accept restricted credits; without a name all of them. */
  getrestrictedcomapnieslist: ({
    place: [latitude, longitude],
    endUserId,
    commCustName,
    order,
  }: OfUser & { place: Place; commCustName: string | null; order: ListOrder }) =>
    postList<CommCustSummary>(
      main`mobileappext/restrictedWalletCustomers/${longitude}/${latitude}/300000/endUserId/${endUserId}`,
      { commCustName, order },
    ),
}
