import { push, type PushMessage } from '../platform/push'
import { registerService } from '../services/registerservice'
import { AppVersion } from '../settings'
import { context } from './context'
import { confirm, dismissDialogs } from './dialogs'
import { openInPlaceOfFirst } from './firstscreen'
import { go } from './go'
import { log } from './log'
import { pause } from './screen'
import { loadSections } from './sections'
import { enterDevice, signedIn, user } from './session'
import type { GoOptions } from './states'

/** The coupon or advertisement of a push message, as its full view reads it. */
export interface PushCoupon {
  type: 'SC' | 'GC'
  customerId?: string
  customerName?: string
  couponURL?: string
  staticNotificationLinkType?: string
  staticNotificationLink?: string
  graphicNotificationLinkType?: string
  graphicNotificationLink?: string
  /** The company whose page a coupon of the platform leads to */
  paCommCustId?: string
  paCommCustName?: string
  coverCouponImg?: string
  /** "yes" for a scratch card */
  scratch?: string
}

declare module './context' {
  interface AppContext {
    /** The device's registration for push messages; the id is null where there is none */
    REGISTEREDID: { registrationId: string | null }
    ScData: PushCoupon
    GcData: PushCoupon
    notificationMessage: string | undefined
  }
}
declare module './preferences' {
  interface Preferences {
    AdvertisementCustPageCommcustDetails: string
    CouponsCustPageCommcustDetails: string
  }
}

// --- messages --------------------------------------------------------------------------------------------------

type Data = PushMessage['additionalData']

const text = (value: unknown) => (value == null ? undefined : String(value))

const couponOf = (type: PushCoupon['type'], data: Data): PushCoupon => ({
  type,
  customerId: text(data.commCustId),
  customerName: text(data.commCustName),
  couponURL: text(data.picture),
  staticNotificationLinkType: text(data.staticNotificationLinkType),
  staticNotificationLink: text(data.staticNotificationLink),
  graphicNotificationLinkType: text(data.graphicNotificationLinkType),
  graphicNotificationLink: text(data.graphicNotificationLink),
  paCommCustId: text(data.paCommCustId),
  paCommCustName: text(data.paCommCustName),
  coverCouponImg: text(data.coverCouponImg),
  scratch: text(data.scratch),
})

const company = (data: Data) => ({ ID: text(data.commCustId) ?? '', custName: text(data.commCustName) ?? '' })
/** Adds to a hand-over that the screen belongs to no company that was visited before. */
const handOver = ({ preferences: keys, ...rest }: GoOptions = {}): GoOptions => ({
  ...rest,
  preferences: { IndivudualCommcustId: '', ...keys },
})

interface PushRoute {
  question: string
  /** Runs on arrival, before the question */
  first?: () => void
  open(data: Data, message: string | undefined): Promise<boolean>
}

const notice: PushRoute = {
  question: 'You received a notification. Do you want to see.. ?',
  open(data) {
    return go('custnotifications', { ...company(data), IsFromPA: data.type === 'PN' }, handOver())
  },
}
/** Emptied, so that the company's button opens the same variant of its page from every message. */
const couponKeys = { AdvertisementCustPageCommcustDetails: '', CouponsCustPageCommcustDetails: '' }
const survey = (pushed: 'company' | 'platform'): PushRoute => ({
  question: 'You received a new survey. Do you want to start it .. ?',
  open(data) {
    const { ID: CommcustId, custName: CommcustName } = company(data)
    return go('IndividualAllsurvey', { CommcustId, CommcustName, pushed }, handOver())
  },
})

/** Where a message leads, by its type code; any other type opens nothing. */
const routes: Record<string, PushRoute> = {
  SN: notice,
  PN: notice,
  MN: {
    question: notice.question,
    first: dismissDialogs,
    open: (_, message) => go('wallet', {}, handOver({ context: { notificationMessage: message } })),
  },
  SC: {
    question: 'You received a new coupon. Do you want to use it .. ?',
    open(data) {
      const context = { ScData: couponOf('SC', data) }
      const params = { CoupID: text(data.picture) ?? '', ...company(data) }
      return go('custfullcouponGCM', params, handOver({ preferences: couponKeys, context }))
    },
  },
  GC: {
    question: 'You received a new Advertisements. Do you want to use it .. ?',
    open(data) {
      const context = { GcData: couponOf('GC', data) }
      const params = { NotID: text(data.picture) ?? '', ...company(data) }
      return go('custfullgraphiccoupon', params, handOver({ preferences: couponKeys, context }))
    },
  },
  CS: {
    question: 'You received a new campaign. Do you want to start it .. ?',
    open: () => go('allcampaigns', {}, handOver()),
  },
  SQ: survey('company'),
  GSQ: survey('platform'),
}

async function receive({ message, additionalData: data }: PushMessage) {
  const route = routes[data.type ?? '']
  if (!route) return
  route.first?.()
  if (data.foreground === true && !(await confirm(route.question))) return
  await openInPlaceOfFirst(() => route.open(data, message))
}

/** Resolves when a message that was tapped to start the app has begun to open its screen. */
export const listenForMessages = () =>
  push.listen((message) => void receive(message)).catch(() => log.warn('no push messages on this device'))

// --- registration ----------------------------------------------------------------------------------------------

async function registerVisitor(registrationId: string | null) {
  const { platform, uuid, version, model } = context.DeviceInfo!
  await enterDevice(registrationId)
  loadSections().catch(() => log.error('no dashboard for the device'))
  void registerService.BatchJoBFromMobileBeforereg(uuid, platform)
  await pause(2000)
  const id = context.UDIDResponseid!
  void registerService.BeforeRegBatchJoBFromMobileForSurvey(id, platform, uuid)
  void registerService.EndUserDetaiils(id, registrationId, AppVersion, 'BeforeRegistration', version, model)
}

/** Tells the server which device the user holds now. */
export function reportDevice(registrationId: string | null) {
  const { platform, uuid, version, model } = context.DeviceInfo!
  const { id } = user()!
  void registerService.EndUserDetaiils(id, registrationId, AppVersion, 'AfterRegistration', version, model)
  void registerService.UdidUpdate(id, uuid, registrationId)
  void registerService.UdidUpdatewithplatform(id, uuid, registrationId, platform)
}

async function registerUser(registrationId: string | null) {
  const { platform, uuid } = context.DeviceInfo!
  const { id } = user()!
  reportDevice(registrationId)
  await pause(4000)
  void registerService.BatchJoBFromMobile(id, platform)
  void registerService.BatchJoBFromMobileForSurvey(id, platform, uuid)
  void registerService.BatchJoBFromMobileForSurveyCommcust(id)
  void registerService.batchjobforAdvanceNotifications(id)
  void registerService.BatchJoBFromMobileWithrespectCommcustID(id, platform)
  void registerService.BatchJoBFromMobileWithrespectIdGroup(id)
}

function registered(registrationId: string | null) {
  context.REGISTEREDID = { registrationId }
  const work = signedIn() ? registerUser(registrationId) : registerVisitor(registrationId)
  work.catch(() => log.warn('the device could not be registered'))
}

/** How long a device may take to register before the app goes on without push messages. */
const REGISTRATION_WAIT = 3000

/**
 * Registers the device for push messages, and with the server. A device without a push service, or one that never
 * reports its registration, is still registered with the server.
 */
export function PushNotificationFunction() {
  let reported = false
  const report = (registrationId: string | null) => {
    if (registrationId === null && reported) return
    reported = true
    registered(registrationId)
  }
  const without = () => report(null)
  // a user's registration of an earlier run still holds; a visitor has neither record nor token yet
  setTimeout(() => signedIn() || without(), REGISTRATION_WAIT)
  push
    .register({
      registered: report,
      failed(error) {
        log.warn('Notification error :', JSON.stringify(error))
        without()
      },
    })
    .catch(() => {
      log.warn('no push messages on this device')
      without()
    })
}
