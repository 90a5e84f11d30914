/*
 * Fills the data of a company's page from server replies, and `menuOf` builds its rows from those
 * fields. `takeCompany` stores the record with its addresses sorted by distance, while
 * `loadOffers` starts the requests for channels and rights side by side. Their replies pass
 * through `taking`, which waits with the page's `here` and swallows failures, so one failed
 * request leaves the others untouched.
 */
import { isPlace } from '../../rules/distances'
import type { Id } from '../../rules/ids'
import type { CommCust } from '../../services/customer/company'
import { customerservice } from '../../services/customerservice'
import { log } from '../../shell/log'
import { loadSideMenu } from '../../shell/menus'
import { distancefactory } from '../../shell/position'
import { user } from '../../shell/session'
import { write } from '../../shell/write'
import { showCompany } from './onshow'
import type { CompanyPageData, OpenCompany } from './page'

type User = NonNullable<ReturnType<typeof user>>

/** Stores a company's record in the page, and for the screens that its channels open. */
export function takeCompany(page: CompanyPageData, record: CommCust) {
  showCompany(record)
  page.Customer = record
  // An address with no `position` at all is dropped; one whose position is no place stays, at
  // Infinity. Distances 3, Infinity, 1 end up as 1, 3, Infinity. `filter` makes a new array, so
  // the sort leaves the record's own order alone.
  page.ComcustomerLatlongarray = (record.commCustAddress ?? [])
    .filter(({ position }) => position)
    .map((address) => ({
      ...address,
      // without coordinates an address comes last
      distance: isPlace(address.position) ? distancefactory.GetDistanceFromMe(...address.position) : Infinity,
    }))
    .sort((a, b) => a.distance - b.distance)
}

/** The company's private channels of which the user is a member. */
async function memberChannels(ID: string, endUserId: Id) {
  const { data } = await customerservice.getPVMAdminstatus(ID, endUserId)
  const channels = await customerservice.getPVMAdminstatusPrivatechannel(ID)
  // Keeps the order of the memberships: with memberships 7 and 9 and channels 9 and 8, only
  // channel 9 remains.
  return data.flatMap(({ channelId }) => channels.filter(({ id }) => id === channelId))
}

type Here = OpenCompany['here']
/**
 * Stores a reply. After a failure or an empty reply its part stays empty, since the server denies most rights that way.
 */
const taking =
  (here: Here) =>
  <T>(reply: Promise<T>, take: (value: T) => unknown) =>
    here(reply)
      .then((value) => value != null && take(value))
      .catch(() => {})

function loadChannels(page: CompanyPageData, here: Here) {
  const ID = page.CustomerID
  const ask = taking(here)
  // The requests are already running when the array is returned. Each fills its own field, so
  // replies may arrive in any order.
  return [
    ask(customerservice.getAllCustomerImageChannelData(ID), (channels) => (page.ImageChannels = channels)),
    ask(customerservice.getAllCustomerserviceChannelData(ID), (channels) => (page.ServiceChannels = channels)),
    ask(customerservice.getSurveychaneeldata(ID), (channels) => (page.SurveyChannels = channels)),
    ask(customerservice.getNewsurveyinfo(ID), ({ data }) => (page.newSurveyChannels = data ?? [])),
  ]
}

function loadRights(page: CompanyPageData, here: Here, { id, mobileNum = '', phnNumWithOutCode = '' }: User) {
  const ID = page.CustomerID
  const ask = taking(here)
  // Only the success of the first call matters: its reply is unused, but its failure skips the
  // second call and leaves `privatechannel` as it was.
  const readerChannels = async () => {
    await customerservice.getAdminstatus(ID, id)
    return customerservice.getAdminstatusPrivatechannel(ID)
  }
  return [
    ask(
      customerservice.getStatusofadmin(phnNumWithOutCode, ID),
      ({ success }) => (page.StatusAdmin = success === true),
    ),
    ask(readerChannels(), (channels) => (page.privatechannel = channels)),
    ask(memberChannels(ID, id), (channels) => (page.PVMprivatechannel = channels)),
    ask(customerservice.postscanandpayposmemberchecking(ID, mobileNum), (channel) => {
      // Without a member the field stays unset, so the menu gets no point-of-sale row.
      if (!channel.member) return
      page.POSPrivateChannel = channel
      write({ context: { POSID: channel.member.posId, POSprivatecategories: channel.categories } })
    }),
    ask(customerservice.postscanandpaypremiumposmemberchecking(ID, mobileNum), (channel) => {
      page.PremPOSPrivateChannel = channel
      write({ context: { PrePOSID: channel.id, PremPOSprivatecategories: channel.categories } })
    }),
  ]
}

/** Loads the company's channels and the user's rights there. Resolves when all requests have ended. */
export async function loadOffers(page: CompanyPageData, here: Here) {
  const me = user()
  // Not awaited, so a slow side menu does not delay the channels.
  if (me && page.variant.refreshesMenu) loadSideMenu().catch(() => log.warn('no side menu'))
  // Visitors wait for the four channel entries only, users for nine.
  await Promise.all([...loadChannels(page, here), ...(me ? loadRights(page, here, me) : [])])
}
