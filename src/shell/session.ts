import { http } from '../services/http'
import type { AuthToken, EndUser, UnregisteredDevice } from '../services/records'
import { registerService } from '../services/registerservice'
import { walletservice } from '../services/walletservice'
import type { DeviceInfo } from '../platform/device'
import type { Id } from '../rules/ids'
import { context } from './context'
import { log } from './log'
import { preferences, storedRecord } from './preferences'
import { pause } from './screen'

declare module './context' {
  interface AppContext {
    DeviceInfo: DeviceInfo
    /** The person who uses the app; signed in only with an `id` */
    CURRENT_USER: EndUser | undefined
    /** Review state of the identity documents, of the supplemental document, and state of the account */
    kycstatus: string | undefined
    supstatus: string | undefined
    Userstatus: string | undefined
    /** Id of the device's record, which stands where a user id would before registration */
    UDIDResponseid: Id
    ChangemostPopularCategoriesStatusNoregister: boolean | undefined
    PushNotificationflagNoregister: boolean | undefined
    Endusergridviewflag: string | undefined
  }
}
declare module './preferences' {
  interface Preferences {
    UDIDResponseID: string
  }
}

export const signedIn = () => context.CURRENT_USER?.id != null

/** The signed-in user; a pending or refused registration is nobody. */
export const user = () => (signedIn() ? (context.CURRENT_USER as EndUser & { id: Id }) : undefined)

/** The id that requests carry: the user's, or before registration the device record's. */
export const endUserId = () => user()?.id ?? context.UDIDResponseid ?? preferences.UDIDResponseID

/** Whose messages the server is asked for: the user's, or before registration the device's. */
export const recipient = (): Id => user()?.id ?? context.DeviceInfo!.uuid

/** Takes the user of the last run; an unreadable or unfinished record is nobody. */
export function restoreUser() {
  const stored = storedRecord<EndUser>('LOGGED_USER')
  if (stored?.id != null) replaceUser(stored)
  else context.CURRENT_USER = undefined
}

/** Takes over a user record whole: fields that it lacks are gone. */
export function replaceUser(record: EndUser) {
  if (record?.id == null) throw new Error('a user record without an id')
  context.CURRENT_USER = record
  preferences.LOGGED_USER = JSON.stringify(record)
  context.kycstatus = record.kycStatus
  context.supstatus = record.supplementalStatus
  context.Userstatus = record.endUserstatus
}

/** Takes over the server's record of the user, unless the one here has changed since it was asked for. */
export async function refreshUser() {
  const asking = context.CURRENT_USER
  const record = await walletservice.getregisterdata(user()!.id)
  if (context.CURRENT_USER === asking) replaceUser(record)
}

/** A registration code was accepted: the record is the user from now on, and brings the token. */
export function acceptUser(record: EndUser) {
  replaceUser(record)
  if (record.authToken) setToken(record.authToken)
}

/** When the token ends by this device's clock, in milliseconds; a clock that calls a new one old does not tell. */
let tokenEnd = Infinity

/** Adopts a token: the user's once one is signed in, else the device's. */
export function setToken(record: AuthToken) {
  preferences[signedIn() ? 'AUTH_TOKEN' : 'BeforeAUTH_TOKEN'] = JSON.stringify(record)
  http.token = record.token
  const end = record.expiryDtTime * 1000
  tokenEnd = end > Date.now() ? end : Infinity
  http.awaitToken ??= tokenInTime
  http.renewToken ??= renewRefused
}

const storedToken = (key: 'AUTH_TOKEN' | 'BeforeAUTH_TOKEN') => storedRecord<AuthToken>(key)?.token ?? ''

type TokenReply = () => Promise<{ data: AuthToken[] }>

/** The first of two ways to a token that gives one. */
async function firstToken(owner: EndUser | undefined, check: TokenReply, renew: TokenReply) {
  const ask = async (way: TokenReply) => {
    const [record] = (await way()).data
    if (!record?.token) throw new Error('a token reply without a token')
    return record
  }
  const record = await ask(check).catch(() => ask(renew))
  // a token that was asked for a device must not take the place of the user's who signed in meanwhile
  if (context.CURRENT_USER?.id === owner?.id) setToken(record)
}

/** How long calls wait for a new token while the old one may do. */
const RENEWAL_WAIT = 2000

const holds = () => http.token !== '' && Date.now() < tokenEnd

/**
 * Calls wait until the request has ended. Where it leaves the app without a token, as a start without a network does,
 * the next call makes it once more.
 */
function obtainToken(request: () => Promise<void>) {
  const asked = request()
  const enough = holds() ? Promise.race([asked.catch(() => {}), pause(RENEWAL_WAIT)]) : asked
  const wait = () => enough
  http.awaitToken = wait
  const end = () => {
    if (http.awaitToken === wait) http.awaitToken = http.token ? tokenInTime : () => obtainToken(request)
  }
  asked.then(end, end)
  return asked
}

/** Calls go out at once while the token holds; the first one after its end has it renewed, and all wait for that. */
const tokenInTime = async () => {
  if (!holds()) await renewToken()
}

/** Asks whether the stored token still holds, else for a new one. */
export const refreshUserToken = () =>
  obtainToken(async () => {
    const owner = user()
    if (!owner) throw new Error('nobody is signed in')
    await firstToken(
      owner,
      () => registerService.authtokenstatus(owner.id, storedToken('AUTH_TOKEN')),
      () => registerService.authtokengen(owner.id, owner.mobileNum, storedToken('AUTH_TOKEN')),
    )
  })

/** Enters the device with the server; its record id stands for the user until one has registered. */
export async function registerDeviceRecord(registrationId: string | null): Promise<UnregisteredDevice> {
  const { platform, uuid } = context.DeviceInfo!
  const device = await registerService.beforeregister(platform, registrationId, uuid)
  context.UDIDResponseid = device.id
  preferences.UDIDResponseID = String(device.id)
  context.ChangemostPopularCategoriesStatusNoregister = device.mostPopularCategoriesFlag
  context.PushNotificationflagNoregister = device.platformNotificationsFlag
  context.Endusergridviewflag = device.endUser_channel_view_type
  return device
}

export const refreshDeviceToken = (deviceRecordId: Id) =>
  firstToken(
    undefined,
    () => registerService.authtokenstatus(deviceRecordId, storedToken('BeforeAUTH_TOKEN')),
    () => registerService.authtokengenbefore(deviceRecordId, context.DeviceInfo!.uuid),
  )

/** Enters the device with the server, which gives it a token. */
export const enterDevice = (registrationId: string | null) =>
  obtainToken(async () => refreshDeviceToken((await registerDeviceRecord(registrationId)).id))

/** A visitor may be quicker than the device, which has yet to register for push messages: then their call enters it. */
export function enterDeviceInTime() {
  http.awaitToken = () => enterDevice(null)
}

/** Obtains a fresh token for whoever uses the app. */
function renewToken() {
  // a device that has a token needs no more than a new one; any other is entered only now
  const registrationId = http.token ? null : (context.REGISTEREDID?.registrationId ?? null)
  return signedIn() ? refreshUserToken() : enterDevice(registrationId)
}

/** The same for a screen that opens. A failure is logged; the old token stays. */
export const refreshToken = () => renewToken().catch(() => log.warn('no new token'))

/** Most refusals say that something is not allowed: so long after a renewal no further one asks for another. */
const REFUSALS_REST = 60_000

/** Renews a token that was refused, once for all calls that were sent with it. */
function renewRefused() {
  const renewal = renewToken()
  http.renewToken = () => renewal
  const rest = renewal.then(
    () => pause(REFUSALS_REST),
    () => log.warn('no new token'),
  )
  void rest.then(() => (http.renewToken = renewRefused))
  return renewal
}
