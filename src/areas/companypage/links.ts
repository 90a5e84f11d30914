import { openExternal } from '../../links/external'
import { followLink } from '../../links/followlink'
import { eventPage, flurryService } from '../../services/flurryservice'
import { ChannelClickCount } from './entries'
import type { OpenCompany } from './page'

/** Opens a link in the company's menu; back leads from there to this page. */
export async function Apppageglobalinks(page: OpenCompany, link = '', linkType?: string) {
  const event = `${page.variant.linkOrigin ?? page.origin}-From AppPage-`
  if (linkType !== 'external') flurryService.logEvent(`${event}Internal`, eventPage(link))
  await followLink(linkType, link, {
    marks: { AppPageGlobalCommcustID: page.CustomerID },
    busy: page.busy,
    position: page.start(),
    event: `${event}External`,
  })
}

/** Opens the company's page on another website. */
export function externalLink(page: OpenCompany, link = '', name: string) {
  flurryService.logEvent(page.origin, eventPage(name, link, page.Customer.commCustName))
  ChannelClickCount(page, 'CommunicationChannel', 'Social Links', 'Social Links')
  return openExternal(/^\s*https?:/i.test(link) ? link : `https://${link}`)
}
