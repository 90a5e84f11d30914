import type { Id } from '../rules/ids'
import type { CommCust } from '../services/customer/company'
import type { PosChannel } from '../services/customer/pointofsale'
import { customerservice } from '../services/customerservice'
import { ecommerceService } from '../services/ecommerceservice'
import { context } from '../shell/context'
import { raise } from '../shell/events'
import { log } from '../shell/log'
import { loadSideMenu } from '../shell/menus'
import { distancefactory } from '../shell/position'
import { user } from '../shell/session'
import { write } from '../shell/write'
import type { CompanyPageData, OpenCompany } from './page'

declare module '../shell/context' {
  interface AppContext {
    /** Whether the company's scan and pay gives cash back and takes contributions */
    ScanandpayCashbackstatus: boolean
    ScanandpayContributestatus: boolean
    /** The point of sale of its staff, and the premium one, each with its categories */
    POSID: Id | undefined
    POSprivatecategories: PosChannel['categories'] | undefined
    PrePOSID: Id | undefined
    PremPOSprivatecategories: PosChannel['categories'] | undefined
    /** Lines on the user's wishlist in the company's shop */
    lengthofdatawish: number
  }
}

type User = NonNullable<ReturnType<typeof user>>

/** Nothing of the company before may be shown or paid under the next one. */
export function forgetCompany() {
  write({
    context: {
      CURRENT_CUSTOMER: undefined,
      ScanandpayCashbackstatus: false,
      ScanandpayContributestatus: false,
      POSID: undefined,
      POSprivatecategories: undefined,
      PrePOSID: undefined,
      PremPOSprivatecategories: undefined,
      StoreOpen: false,
      StoreOpenmessage: '',
      surveydata: [],
      countofchat: undefined,
      lengthofdatawish: 0,
    },
  })
}

/** The company's record, as the user or a visitor sees it. */
export function getCompany(ID: string) {
  const me = user()
  return me
    ? customerservice.getCustomerWithFavsadvanceNew(ID, me.id)
    : customerservice.getAllCustomersNewindividual(ID)
}

/** Takes over a company's record, for the page and for the screens that its channels open. */
export function takeCompany(page: CompanyPageData, record: CommCust) {
  const first = (kind: string) => record.publicChannels?.find(({ type }) => type === kind)
  const paid = first('prescanAndPay') ?? first('scanAndPay')
  context.ScanandpayCashbackstatus = paid?.cashBackRequired === true
  context.ScanandpayContributestatus = paid?.contributionModule === true
  context.CURRENT_CUSTOMER = record
  page.Customer = record
  page.ComcustomerLatlongarray = (record.commCustAddress ?? [])
    .filter(({ position }) => position)
    .map((address) => ({ ...address, distance: distancefactory.GetDistanceFromMe(...address.position) }))
    .sort((a, b) => a.distance - b.distance)
}

/** The company's private channels of which the user is a member. */
async function memberChannels(ID: string, endUserId: Id) {
  const { data } = await customerservice.getPVMAdminstatus(ID, endUserId)
  const channels = await customerservice.getPVMAdminstatusPrivatechannel(ID)
  return data.flatMap(({ channelId }) => channels.filter(({ id }) => id === channelId))
}

type Here = OpenCompany['here']
/** Takes over a reply. A failed or empty one leaves its part empty: for most rights that is how the server says no. */
const taking =
  (here: Here) =>
  <T>(reply: Promise<T>, take: (value: T) => unknown) =>
    here(reply)
      .then((value) => value != null && take(value))
      .catch(() => {})

function loadChannels(page: CompanyPageData, here: Here) {
  const ID = page.CustomerID
  const ask = taking(here)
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

/** What the badges of the company's shop say. */
function countShopLines(ID: string, here: Here, { id }: User) {
  const ask = taking(here)
  void ask(ecommerceService.getcartitemslist(id, ID), ({ data }) => {
    raise('person', data.length)
    raise('customerid', ID)
  })
  void ask(ecommerceService.getwishlistitemslist(id, ID), ({ data }) => {
    context.lengthofdatawish = data.filter(({ status }) => status === 0).length
  })
}

/** Loads what the company offers besides its record, and what the user may do there. Resolves once that is known. */
export async function loadOffers(page: CompanyPageData, here: Here) {
  const me = user()
  if (me) countShopLines(page.CustomerID, here, me)
  else raise('person', 0)
  if (me && page.variant.refreshesMenu) loadSideMenu().catch(() => log.warn('no side menu'))
  await Promise.all([...loadChannels(page, here), ...(me ? loadRights(page, here, me) : [])])
}
