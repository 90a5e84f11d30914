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

/** Restores the user of the last run; a stored record that is unreadable or has no id is nobody. */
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
  return record
}

/** Takes over the user and the token from the reply that has accepted a registration code. */
export function acceptUser(record: EndUser) {
  replaceUser(record)
  if (record.authToken) setToken(record.authToken)
}

/** When the token ends, in milliseconds. Not known if a new token has ended already by the clock of this device. */
let tokenEnd = Infinity

/** Adopts a token: the user's once one is signed in, else the device's. */
export function setToken(record: AuthToken) {
  preferences[signedIn() ? 'AUTH_TOKEN' : 'BeforeAUTH_TOKEN'] = JSON.stringify(record)
  if (http.token !== record.token) deniedAt.clear()
  http.token = record.token
  http.tokensTaken++
  renewal = undefined
  const end = record.expiryDtTime * 1000
  tokenEnd = end > Date.now() ? end : Infinity
  http.awaitToken ??= tokenInTime
  http.renewToken ??= renewAfterRefusal
}

const storedToken = (key: 'AUTH_TOKEN' | 'BeforeAUTH_TOKEN') => storedRecord<AuthToken>(key)?.token ?? ''

type TokenReply = () => Promise<{ data: AuthToken[] }>

/** Takes over the token that `check` replies with, or if that fails the one of `renew`. */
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

/** How long calls wait for a new token while the old one still holds, in milliseconds */
const RENEWAL_WAIT = 2000

const holds = () => http.token !== '' && Date.now() < tokenEnd

/**
 * Requests a token; all calls wait for it. If the app has no token afterwards, as after a start without a network, the
 * next call repeats the request.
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

/** Registers the device with the server; the id of its record stands for the user's until one has registered. */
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

/** Registers the device with the server, and obtains a token for it. */
export const enterDevice = (registrationId: string | null) =>
  obtainToken(async () => refreshDeviceToken((await registerDeviceRecord(registrationId)).id))

/** Makes the first call register the device, for a visitor who makes it before the device has its push registration. */
export function enterDeviceInTime() {
  http.awaitToken = () => enterDevice(null)
}

/** Obtains a fresh token for the user, or for the device of a visitor. */
function renewToken() {
  // a device that has a token is registered already, so its push registration is not sent again
  const registrationId = http.token ? null : (context.REGISTEREDID?.registrationId ?? null)
  return signedIn() ? refreshUserToken() : enterDevice(registrationId)
}

/** Renews the token for a screen that opens. A failure is only logged, and the old token stays. */
export const refreshToken = () => renewToken().catch(() => log.warn('no new token'))

/** Milliseconds for which a kind of call that was refused although the token held does not renew it again */
const REFUSALS_REST = 60_000
/** When those kinds were refused, with the token that is held now. Checks of somebody's rights are, for one. */
const deniedAt = new Map<string, number>()

/** The new token that refused calls have asked for, once for all of them */
let renewal: Promise<unknown> | undefined

/**
 * What refused calls do about the token that they were sent with. Those that read have it renewed. A payment is not sent
 * again: the token counts as ended, so that the second try waits for a new one.
 */
async function renewAfterRefusal(kind?: string) {
  if (!kind) return void (tokenEnd = 0)
  if (Date.now() - (deniedAt.get(kind) ?? 0) < REFUSALS_REST) return renewal
  const { token, tokensTaken } = http
  await (renewal ??= refreshToken())
  if (http.tokensTaken === tokensTaken) renewal = undefined
  else if (http.token === token) deniedAt.set(kind, Date.now())
}
