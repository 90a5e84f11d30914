/*
 * Sends the main server what concerns a user's or a device's record: tokens, registration,
 * profile, push reports, jobs, menus and identity documents. A device without a user goes by its
 * `uuid` or the id of its own record, a registered one by its user id, which is why several calls
 * come in pairs. `beforeregister` brings that first record id, and `authtokengenbefore` takes such
 * an id together with the `uuid`. No state is kept here; `registered()` and `regType()` are asked
 * at the moment of each call that needs them.
 */
import type { Id } from '../rules/ids'
import { forToken, get, getList, main, post, put, unread } from './http'
import type { AuthToken, EndUser, Envelope, MenuItem, UnregisteredDevice } from './records'
import { registered, regType } from './sender'

/** What users can change of their own record. */
export type ProfileUpdate = Pick<
  EndUser,
  | 'endUserName'
  | 'endUserEmailAddr'
  | 'gender'
  | 'selectedMonth'
  | 'year'
  | 'radius'
  | 'address'
  | 'state'
  | 'city'
  | 'postalcode'
  | 'position'
>

/** An identity document and, from `supDocname` on, a supplemental one, as they are filed for review. */
export interface KycForm {
  name?: string
  documentType?: string
  documentIdNumber?: string
  documentIssueDate?: number | null
  documentExpirationDate?: number | null
  country?: string
  documentImage?: string | null
  kycSelfieImg?: string | null
  /**
   * The one field that must be present. Since the others are optional, the compiler accepts a
   * half-filled form, and completeness has to be checked before filing.
   */
  endUserId: Id
  /** Only when filed again */
  kycStatus?: 'pending'
  supDocname?: string
  supdocumentType?: string
  supdocumentIdNumber?: string
  /**
   * The key goes into the request body as it is spelled, so renaming it changes what the server
   * receives.
   */
  supcumentIssueDate?: number | null
  supdocumentExpirationDate?: number | null
  textdocumenttype?: string
  supcountry?: string
  supDocumentImage?: string | null
  /**
   * Can only be null or absent: the supplemental document carries no selfie, unlike the first one
   * with `kycSelfieImg`.
   */
  supSelfieImg?: null
}

/** A feature of the app that the server switches on or off. */
export interface TransactionSetting {
  type: string
  /**
   * Compare it with 'active'; both values are non-empty strings, so a plain truth test would count
   * 'inactive' as on.
   */
  status: 'active' | 'inactive'
}

/**
 * No method catches a failure, so a rejected request reaches the caller. Those typed `void`
 * promise no data, and callers learn from them only whether the request succeeded.
 */
export const registerService = {
  // tokens
  authtokenstatus: (endUserId: Id, xAuthToken: string) =>
    post<Envelope<AuthToken>>(
      main`mobileappext/checkTokenStatus`,
      { endUserId, regType: regType(), xAuthToken },
      forToken,
    ),
  /** The last token goes along as proof: an id and a number alone must not be enough for a login. */
  authtokengen: (id: Id, endUserMobileNum: string | undefined, xAuthToken: string) =>
    post<Envelope<AuthToken>>(main`mobileappext/generateToken`, { id, endUserMobileNum, xAuthToken }, forToken),
  // A device without a user proves itself by its `uuid`, where `authtokengen` sends the mobile
  // number and the last token.
  authtokengenbefore: (id: Id, uuid: string) =>
    post<Envelope<AuthToken>>(main`mobileappext/generateBefRegToken`, { id, uuid }, forToken),
  // The path depends on the state at the time of the call: for id 7 it ends in `tokenValidation/7`
  // when registered and in `tokenValidation/7/before` otherwise. The id must fit that state, a
  // user's in the first case and the device record's in the second.
  TokenValidation: (id: Id) =>
    registered()
      ? get<Envelope<unknown>>(main`mobileappext/endUser/tokenValidation/${id}`, forToken)
      : get<Envelope<unknown>>(main`mobileappext/endUser/tokenValidation/${id}/before`, forToken),
  // Carries `regType()` in the path, where `authtokenstatus` puts it in the body.
  AuthTokenValidation: (id: Id) => get<void>(main`mobileappext/token/endUserId/${id}/${regType()}`, unread),

  // the device's record, registration and profile
  beforeregister: (platform: string, gcmRegToken: string | null, uuid: string) =>
    post<UnregisteredDevice>(
      main`mobileappext/endUser/registerKVTrailerVersion`,
      {
        platform,
        radius: '100.00 Miles',
        registerdStatus: 'Unregistered',
        endUserSurveyOptFlag: true,
        endUserSoundnotifyOptFlag: true,
        gcmRegToken,
        uuid,
      },
      forToken,
    ),
  // Updates the push token and platform of a device known by its `uuid`. It leaves out the radius
  // and the flags that `beforeregister` sets, and it returns no record, so the id has to come from
  // that first call.
  beforeregisterPUTService: (platform: string, gcmRegToken: string | null, uuid: string) =>
    put<void>(main`mobileappext/endUser/registerKVTrailerVersion/withToken`, { uuid, gcmRegToken, platform }, unread),
  // The user comes wrapped in `data`, and its `id` may still be absent, because a user has none
  // until the registration code is accepted.
  registerWithOTP: (mobileNum: string, countryCode: string, endUserEmailAddr: string, endUserName: string) =>
    post<Envelope<EndUser>>(main`mobileappext/endUser`, { mobileNum, countryCode, endUserEmailAddr, endUserName }),
  // Posts a whole record to the path that `registerWithOTP` also uses, but returns nothing to
  // read.
  register: (user: EndUser) => post<void>(main`mobileappext/endUser`, user, unread),
  // `ProfileUpdate` leaves out the mobile number and the notification flags, so they are not
  // changed through here. The reply is the bare user record, not an `Envelope`.
  Updateprofile: (endUserId: Id, profile: ProfileUpdate) =>
    put<EndUser>(main`mobileappext/endUser/${endUserId}`, profile),
  UdidResponseId: (uuid: string) => get<void>(main`mobileappext/endUser/endUsers/${uuid}`, unread),

  // device and push reports
  EndUserDetaiils: (
    endUserId: Id,
    gcmRegToken: string | null,
    version: string,
    registrationStatus: 'BeforeRegistration' | 'AfterRegistration',
    deviceVersion: string,
    deviceModel: string,
  ) =>
    post<void>(
      main`mobileappext/commcustext/tokenAndVersion/endUserId`,
      { endUserId, gcmRegToken, version, registrationStatus, deviceVersion, deviceModel },
      unread,
    ),
  // A null `gcmRegToken` is sent on as null, not held back; a caller that has no token yet must
  // decide whether to call.
  registerDevice: (endUserId: Id, platform: string, gcmRegToken: string | null) =>
    post<void>(main`mobileappext/pushGCMToken/endUserId/${endUserId}`, { gcmRegToken, platform }, unread),
  UdidUpdate: (endUserId: Id, uuid: string, gcmRegToken: string | null) =>
    put<void>(main`mobileappext/endUser/${endUserId}/updateUUIdDetails`, { uuid, gcmRegToken }, unread),
  // Does what `UdidUpdate` does and reports the platform too, on a path of its own.
  UdidUpdatewithplatform: (endUserId: Id, uuid: string, gcmRegToken: string | null, platform: string) =>
    put<void>(
      main`mobileappext/endUser/${endUserId}/updateUUIdPlatFormDetails`,
      { uuid, gcmRegToken, platform },
      unread,
    ),

  // jobs that make the server send what is pending for a user or a device
  BatchJoBFromMobile: (endUserId: Id, platform: string) =>
    post<void>(main`mobileappext/commcusts/${endUserId}`, { platform }, unread),
  // The `uuid` takes the place of the user id in the path, as no user exists yet.
  BatchJoBFromMobileBeforereg: (uuid: string, platform: string) =>
    post<void>(main`mobileappext/commcusts/${uuid}/beforeReg`, { platform }, unread),
  BatchJoBFromMobileWithrespectCommcustID: (endUserId: Id, platform: string) =>
    post<void>(main`mobileappext/commcusts/${endUserId}/withRespectToCommCustId`, { platform }, unread),
  BatchJoBFromMobileForSurvey: (endUserId: Id, platform: string, uuid: string) =>
    post<void>(main`mobileApp/${endUserId}/instantSurveys`, { platform, uuid }, unread),
  // The first argument is not sent; the `uuid` names the device in both path and body. The
  // parameters keep the order of `BatchJoBFromMobileForSurvey`, so a caller can pick either
  // function and pass its arguments alike.
  BeforeRegBatchJoBFromMobileForSurvey: (_deviceRecordId: Id, platform: string, uuid: string) =>
    post<void>(main`mobileApp/${uuid}/instantSurveys/beforeReg`, { platform, uuid }, unread),
  // This and the next two start a job although they are GET requests, so repeating one is not the
  // same as reading a list again.
  BatchJoBFromMobileForSurveyCommcust: (endUserId: Id) =>
    get<void>(main`mobileApp/${endUserId}/instantCommCustSurveys`, unread),
  BatchJoBFromMobileWithrespectIdGroup: (endUserId: Id) =>
    get<void>(main`mobileApp/endUserId/${endUserId}/instantGroupNotifcations`, unread),
  batchjobforAdvanceNotifications: (endUserId: Id) =>
    get<void>(main`mobileApp/${endUserId}/instantAdvancedNotifications`, unread),
  BackgroundTesting: (count: number) => post<void>(main`mobileappext/alerts/backGroundTesting`, { count }, unread),
  GETBackgroundTesting: () => get<void>(main`mobileappext/alerts/backGroundTesting`, unread),

  // menus, settings and sliders
  getTransactionEnduserAfter: () => getList<MenuItem>(main`mobileApp/mobileSideBar/mobile`),
  // Same entry type as the menu after registration, so both can be shown alike. A `position` may
  // be text, and as text "10" sorts before "9"; convert it before ordering.
  getTransactionEnduserBeforereg: () => getList<MenuItem>(main`mobileApp/mobileSideBarBeforeReg/mobile`),
  getTransactionEnduserBefore: () => get<void>(main`mobileApp/getAllSidebarBeforeReg`, unread),
  getfooterEnduser: () => get<void>(main`mobileappext/commcusts/footerOrder/mobile`, unread),
  getfooterbefore: () => get<void>(main`mobileApp/footerOrderBeforeReg/All`, unread),
  getTransactionEnduser: () => getList<TransactionSetting>(main`mobileApp/endUserKVTransactionsSettings`),
  MobileDashboardSetting: () => getList<{ type: string }>(main`mobileApp/mobileDashboardSettings`),
  // The only list here requested with `forToken`, the options that the token calls use.
  dynamicsliders: () => getList<{ filePath: string }>(main`mobileApp/sliders`, forToken),
  AppVersion: () => get<void>(main`mobileApp/appVersion`, unread),

  // identity and supplemental documents
  KYCDropdown: () => getList<string>(main`mobileApp/kycTransactions/kycDocumentType`),
  SUPDropdown: () => getList<string>(main`mobileApp/supplemental/supplementalDocType`),
  KYCform: (record: KycForm) => post<{ message: string }>(main`mobileApp/endUser/kycInformation`, record),
  // Files a form again, which is when `kycStatus` is set to 'pending'. The user id travels in the
  // path and in the record, and both must name the same user.
  KYCformupdate: (endUserId: Id, record: KycForm) =>
    put<{ message: string }>(main`mobileappext/endUser/${endUserId}/endUserKYCUpdate`, record),
  SUPRecords: (endUserId: Id) => get<void>(main`mobileApp/endUser/supplementalInformation/${endUserId}`, unread),
  // The record is typed only as `object`, so the compiler checks none of its fields, here or in
  // `SUPformupdate`.
  SUPform: (record: object) => post<void>(main`mobileApp/supplementalInformation`, record, unread),
  SUPformupdate: (id: Id, record: object) => put<void>(main`mobileApp/${id}/supplementalInformation`, record, unread),
}
