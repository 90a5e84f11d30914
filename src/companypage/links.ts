/*
 * Opens the links on a company's page, inside the app or outside it, and names the event under
 * which a tap is logged. Internal links go through Internallink with a host built by linksOf,
 * which carries the marks for the way back and the kinds of link that do not work from here.
 */
import { openExternal } from '../router/external'
import type { LinkHost, Marks } from '../router/hosts'
import { Internallink } from '../router/internallink'
import type { LinkKind } from '../router/parse'
import { eventPage, flurryService } from '../services/flurryservice'
import { preferences } from '../shell/preferences'
import { ChannelClickCount } from './entries'
import type { OpenCompany } from './page'

const channels: LinkKind[] = [
  'imagechannel-',
  'textpublicchannel-',
  'sevicechannel-',
  'commcustevents-',
  'mcommercedashboard-',
]
const payments: LinkKind[] = ['scanandpaypos-', 'scanandpaypage-', 'prescanandpaypage-', 'Donate-', 'BillPayment-']

/**
 * Gives each kind the same marks object, as pairs for Object.fromEntries.
 */
const forKinds = (kinds: LinkKind[], marks: Marks) => kinds.map((kind) => [kind, marks])

/** What is different about a link on a company's page: whatever it opens leads back here. */
export function linksOf({ variant, CustomerID, busy }: OpenCompany): LinkHost {
  // The marks come from the page's variant, so the same link can lead back to different pages.
  // Payments get Pagefrom as well, channels do not.
  const { IndivudualAllCoupon, Pagefrom, Globallinks } = variant.marks
  return {
    marks: { EnteringtoAppPageLinks: 'Clicked', AppPageGlobalCommcustID: CustomerID, Globallinks },
    marksOf: Object.fromEntries([
      ...forKinds(channels, { IndivudualAllCoupon }),
      ...forKinds(payments, { IndivudualAllCoupon, Pagefrom }),
    ]),
    lacks: ['AppPagechannels-', 'TabItems-'],
    busy,
  }
}

/** A link that the company put into its menu. */
export async function Apppageglobalinks(page: OpenCompany, link = '', linkType?: string) {
  // Emptied before the branch, so it holds for external and internal links alike.
  preferences.gotoapppage = ''
  // The variant's linkOrigin goes before the page's origin; an origin of "X" gives "X-From
  // AppPage-External" or "X-From AppPage-Internal".
  const event = `${page.variant.linkOrigin ?? page.origin}-From AppPage-`
  if (linkType === 'external') return openExternal(link, { event: `${event}External`, position: page.start() })
  flurryService.logEvent(`${event}Internal`, eventPage(link))
  await Internallink(link, linksOf(page))
}

/** The company elsewhere on the web. */
export function externalLink(page: OpenCompany, link = '', name: string) {
  flurryService.logEvent(page.origin, eventPage(name, link, page.Customer.commCustName))
  ChannelClickCount(page, 'CommunicationChannel', 'Social Links', 'Social Links')
  return openExternal(/^\s*https?:/.test(link) ? link : `https://${link}`)
}
