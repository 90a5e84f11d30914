export interface AnalyticsOptions {
  version: string
  continueSessionSeconds: number
  userId: string
  gender: 'f' | 'm' | 'NA'
  age: number
  logLevel: 'ERROR'
  enableLogging: boolean
  enableEventLogging: boolean
  enableCrashReporting: boolean
  enableBackgroundSessions: boolean
  reportSessionsOnClose: boolean
  reportSessionsOnPause: boolean
}

export interface Analytics {
  init(key: string, options: AnalyticsOptions): void
  logEvent(name: string, parameters: Record<string, string>): void
  logError(title: string, error: unknown): void
}

/** The usage-analytics plug-in that a phone project brings along; elsewhere nothing is counted. */
export function createAnalytics(): Analytics {
  const { KelvoraAnalytics } = globalThis as { KelvoraAnalytics?: new () => Analytics }
  if (KelvoraAnalytics) return new KelvoraAnalytics()
  // Events are dropped here, but errors still reach the console with their title.
  return { init() {}, logEvent() {}, logError: (title, error) => console.error(title, error) }
}
