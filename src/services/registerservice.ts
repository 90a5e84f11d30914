import { context } from '../shell/context'
import type { Id } from '../rules/ids'
import { forToken, get, main, post, put, unread } from './http'
import type { AuthToken, Envelope, MenuItem, UnregisteredDevice } from './records'

/** "after" once a user is signed in, else "before". */
const regType = () => (context.CURRENT_USER?.id != null ? 'after' : 'before')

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
  authtokengenbefore: (id: Id, uuid: string) =>
    post<Envelope<AuthToken>>(main`mobileappext/generateBefRegToken`, { id, uuid }, forToken),
  TokenValidation: (id: Id) =>
    regType() === 'after'
      ? get<Envelope<unknown>>(main`mobileappext/endUser/tokenValidation/${id}`, forToken)
      : get<Envelope<unknown>>(main`mobileappext/endUser/tokenValidation/${id}/before`, forToken),

  // the device's record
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
  UdidUpdate: (endUserId: Id, uuid: string, gcmRegToken: string | null) =>
    put<void>(main`mobileappext/endUser/${endUserId}/updateUUIdDetails`, { uuid, gcmRegToken }, unread),
  UdidUpdatewithplatform: (endUserId: Id, uuid: string, gcmRegToken: string | null, platform: string) =>
    put<void>(
      main`mobileappext/endUser/${endUserId}/updateUUIdPlatFormDetails`,
      { uuid, gcmRegToken, platform },
      unread,
    ),

  // jobs that make the server send what is pending for a user or a device
  BatchJoBFromMobile: (endUserId: Id, platform: string) =>
    post<void>(main`mobileappext/commcusts/${endUserId}`, { platform }, unread),
  BatchJoBFromMobileBeforereg: (uuid: string, platform: string) =>
    post<void>(main`mobileappext/commcusts/${uuid}/beforeReg`, { platform }, unread),
  BatchJoBFromMobileWithrespectCommcustID: (endUserId: Id, platform: string) =>
    post<void>(main`mobileappext/commcusts/${endUserId}/withRespectToCommCustId`, { platform }, unread),
  BatchJoBFromMobileForSurvey: (endUserId: Id, platform: string, uuid: string) =>
    post<void>(main`mobileApp/${endUserId}/instantSurveys`, { platform, uuid }, unread),
  BeforeRegBatchJoBFromMobileForSurvey: (_deviceRecordId: Id, platform: string, uuid: string) =>
    post<void>(main`mobileApp/${uuid}/instantSurveys/beforeReg`, { platform, uuid }, unread),
  BatchJoBFromMobileForSurveyCommcust: (endUserId: Id) =>
    get<void>(main`mobileApp/${endUserId}/instantCommCustSurveys`, unread),
  BatchJoBFromMobileWithrespectIdGroup: (endUserId: Id) =>
    get<void>(main`mobileApp/endUserId/${endUserId}/instantGroupNotifcations`, unread),
  batchjobforAdvanceNotifications: (endUserId: Id) =>
    get<void>(main`mobileApp/${endUserId}/instantAdvancedNotifications`, unread),

  // menus and sliders
  getTransactionEnduserAfter: () => get<MenuItem[]>(main`mobileApp/mobileSideBar/mobile`),
  getTransactionEnduserBeforereg: () => get<MenuItem[]>(main`mobileApp/mobileSideBarBeforeReg/mobile`),
  dynamicsliders: () => get<{ filePath: string }[]>(main`mobileApp/sliders`, forToken),
}
