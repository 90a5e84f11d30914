/*
 * Passes usage events and errors to an analytics plugin created at start, and builds the page text
 * that names who acted, either the registered user or the device.
 */
import { createAnalytics, type Analytics } from '../platform/analytics'
import { ageInYears } from '../rules/dates'
import { outside } from '../settings'
import { context } from '../shell/context'
import { registered } from './sender'

let plugin: Analytics | undefined
/**
 * A current user who is not registered counts as nobody here, so the session and the event texts
 * fall back to the device's uuid together.
 */
const signedInUser = () => (registered() ? context.CURRENT_USER : undefined)

/** Counts what is used. Events before the first start are dropped. */
export const flurryService = {
  // User id, gender and age are read once per call, so a later sign-in reaches the plugin only
  // through another call, which also replaces the plugin.
  init(version: string) {
    const user = signedInUser()
    const gender = !user || user.gender ? (user?.gender === 'Female' ? 'f' : 'm') : 'NA'
    plugin = createAnalytics()
    plugin.init(outside.analyticsKey, {
      version,
      continueSessionSeconds: user ? 3000 : 3,
      userId: user ? `${user.id}-${user.endUserName}` : `${context.DeviceInfo?.uuid}-Not Registered`,
      gender,
      age: user ? ageInYears(user.year, user.selectedMonth) : 0,
      logLevel: 'ERROR',
      enableLogging: true,
      enableEventLogging: true,
      enableCrashReporting: true,
      enableBackgroundSessions: true,
      reportSessionsOnClose: true,
      reportSessionsOnPause: true,
    })
  },
  logEvent: (name: string, parameters: Record<string, string>) => plugin?.logEvent(name, parameters),
  logError: (title: string, error: unknown) => plugin?.logError(title, error),
}

/** Who did what, as every event says it: id, name and the action's values, joined by "--". */
export function eventPage(...values: unknown[]) {
  // Looked up anew for each event, unlike the session's user id.
  const user = signedInUser()
  const who = user ? [user.id, user.endUserName] : [context.DeviceInfo?.uuid, 'Not Registered']
  // User 7 named Ann with the values "pay" and 3 gives "7--Ann--pay--3"; a null or undefined value
  // leaves an empty place between the separators.
  return { page: [...who, ...values].join('--') }
}
