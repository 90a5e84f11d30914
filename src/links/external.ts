import { inAppBrowser } from '../platform/browser'
import { eventPage, flurryService } from '../services/flurryservice'
import { mapPage, type Place } from '../platform/directions'
import { log } from '../shell/log'
import { whereDeviceIs } from '../shell/position'
import { forgetLink } from './wanted'

export interface ExternalOptions {
  /** The event under which the opening is counted */
  event?: string
  /** The place that a map shows, instead of the device's current position */
  position?: Place
}

/** The link itself, or the web address among its words. Only http and https addresses ever open. */
const addressIn = (link: string) =>
  /^\s*https?:/i.test(link) ? link.trim() : /\shttps?:\/\/\S+/i.exec(link)?.[0].trim()

const mapAt = ([latitude, longitude]: Place) => mapPage(`layer=t/z=12/data=!5m1!1e1&t=m&q=loc:${latitude}+${longitude}`)

/** Opens a link that leads out of the app; a text without "http" opens a map of where the device is. */
export async function openExternal(link: string | null | undefined, { event, position }: ExternalOptions = {}) {
  if (link == null) return
  if (event) flurryService.logEvent(event, eventPage(link))
  const address = /http/i.test(link) ? addressIn(link) : mapAt(position ?? whereDeviceIs())
  if (!address) return log.warn('a link that leads nowhere')
  forgetLink()
  await inAppBrowser.open(address).catch((reason: unknown) => log.warn('a page could not be opened', reason))
}
