import type { Id } from '../rules/ids'
import { categoriesService, type FavouriteProbe } from '../services/categoriesservice'
import type { ImageChannelItem } from '../services/customer/company'
import { customerservice } from '../services/customerservice'
import { intoShop, throughShop } from '../areas/ecommerce/road'
import { alert, confirm } from '../shell/dialogs'
import { registerPrompt } from '../shell/registerprompt'
import { endUserId } from '../shell/session'
import { channelScreens } from './channelscreens'
import type { LinkKind } from './parse'
import { companyName, ifAnswered, to, type Outcome, type Tap } from './roads'
import { surveyLink } from './surveys'

declare module '../shell/context' {
  interface AppContext {
    /** The pictures of one image channel */
    IMAGECHANNEL: ImageChannelItem[] | undefined
    /** The company of a text channel */
    CouumcstName: string | undefined
    /** Title of the list of companies that offer one type of channel */
    Apppagechannelname: string | undefined
  }
}
declare module '../shell/preferences' {
  interface Preferences {
    /** "Entered": a link opened the list of companies, which loads its category by itself */
    FromDashboardCategory: string
    /** "entered": a link opened a picture of an image channel */
    ImageChannelFullview: string
  }
}

/** What following a link takes. */
export interface LinkRow {
  /** A visitor is asked to register first; where that depends on the company, it gets the first value */
  user?: true | ((company: string) => boolean)
  /** Gets as many values as the kind reads */
  open: (values: [string, string, string, string, string, string], tap: Tap) => Outcome | Promise<Outcome>
}

/** Marks with which back leads to the company's page */
const toPage = (IndivudualCommcustId: string, IndivudualAllCoupon = 'commcust') => ({
  IndivudualAllCoupon,
  IndivudualCommcustId,
})
/** The mark with which the result of a payment leads there too */
const payment = { Pagefrom: 'customerdetails' }
const paid = (company: string, page?: string) => ({ preferences: { ...toPage(company, page), ...payment } })

const scanAndPay = (type: 'scanAndPay' | 'prescanAndPay'): LinkRow => ({
  user: true,
  open: ([name, id]) => ({ ...channelScreens[type]({ id }, { name }), ...paid(id, 'advancecommcust') }),
})
const pay = (type: 'Donate' | 'EventReg'): LinkRow => ({
  user: true,
  open: ([company, id, name]) => ({ ...channelScreens[type]({ id: company }, { id, name }), ...paid(company) }),
})

interface CompanyList {
  state: 'custgraphiccoupons' | 'custcoupons' | 'custnotifications'
  /** Title of the platform's own list */
  platform: string
  /** Whether the user may see a company's list */
  probe: (endUserId: Id, company: Id) => Promise<FavouriteProbe>
  what: string
}

/** A list of what a company or the platform has sent; some companies show it only to those who favour them. */
const companyList = ({ state, platform, probe, what }: CompanyList): LinkRow => ({
  user: (company) => company !== 'all',
  async open([company, flag]) {
    const IsFromPA = state === 'custnotifications' ? flag.trim() : undefined
    if (IsFromPA !== undefined && !['true', 'false'].includes(IsFromPA)) return
    if (company === 'all') return to(state, { ID: company, custName: platform })

    const { message } = await probe(endUserId()!, company)
    if (message === 'pleasemakeFAV') {
      const { message: name } = await categoriesService.CommcustIdForName(company)
      return () => alert(`Please Make favourite this ${name || 'company'} to see the ${what}`)
    }
    return to(state, { ID: company, custName: await companyName(company), ...(IsFromPA && { IsFromPA }) })
  },
})

/** What each kind of link opens, and what it hands over. Nothing of another company may remain in what it hands over. */
export const linkKinds: Record<LinkKind, LinkRow> = {
  'imagefull-': {
    async open([company, picture, type, index, label, channel]) {
      const [name, pictures] = await Promise.all([
        companyName(company),
        ifAnswered(customerservice.getAllCustomerIndividualImageChannelData(channel, company)),
      ])
      return to(
        'imagefull',
        {
          comcustId: company,
          CommcustName: name,
          ID: picture,
          Type: type,
          Index: index,
          LabelName: label,
          ChannelId: channel,
        },
        {
          preferences: {
            ImageChannelFullview: 'entered',
            IndivudualCommcustId: company,
          },
          context: { IMAGECHANNEL: pictures },
        },
      )
    },
  },
  'imagechannel-': {
    open: async ([company, type, label, channel]) =>
      to(
        'imagechannel',
        { ID: company, Name: await companyName(company), Type: type, LabelName: label, ChannelIdv: channel },
        { preferences: toPage(company) },
      ),
  },
  'textpublicchannel-': {
    open: async ([company, channel, name, text]) =>
      to(
        'textpublicchannel',
        { ID: channel, Name: name, Text: text },
        {
          preferences: toPage(company),
          context: { CouumcstName: await companyName(company) },
        },
      ),
  },
  'sevicechannel-': {
    open: async ([company, channel, label]) =>
      to(
        'sevicechannel',
        { ID: company, Name: await companyName(company), Type: '', Labelname: label, ObjId: channel },
        { preferences: toPage(company) },
      ),
  },
  'commcustevents-': pay('EventReg'),
  'AppPagechannels-': {
    open([type], { host: { item } }) {
      const title = item?.lableName ?? item?.commCustName
      if (title === undefined) return
      return to(
        'appapgechannelslistpage',
        { type },
        {
          preferences: { IndivudualAllCoupon: '' },
          context: { Apppagechannelname: title },
        },
      )
    },
  },
  'TabItems-': {
    open: ([tabid]) => to('tabitemslistpage', { tabid }, { preferences: { IndivudualAllCoupon: '' } }),
  },
  'commcustlist-': {
    // the list loads the category by itself
    open: ([ID], { registered }) =>
      to(
        registered ? 'commericalcustomers' : 'commericalcustomersList',
        { ID },
        { preferences: { FromDashboardCategory: 'Entered' } },
      ),
  },
  'mcommercedashboard-': {
    async open([id]) {
      const { message: name } = await categoriesService.CommcustIdForName(id)
      return {
        ...channelScreens.ecommerce({ id, commCustName: name }),
        preferences: { ...intoShop(id, name), IndivudualCommcustId: id },
      }
    },
  },
  'products-': {
    // the category's name is left out: a dash would cut it here, and the list knows it
    open: ([ID, companyid]) => to('products', { ID, companyid }, { preferences: throughShop() }),
  },
  'productdetails-': {
    open: ([productID, companyid]) => to('productdetails', { productID, companyid }, { preferences: throughShop() }),
  },
  'scanandpaypos-': {
    user: true,
    open: ([company, channel]) =>
      to('scanandpayposlist', { commcustid: company, publicchannelid: channel }, paid(company, 'advancecommcust')),
  },
  'scanandpaypage-': scanAndPay('scanAndPay'),
  'prescanandpaypage-': scanAndPay('prescanAndPay'),
  'Donate-': pay('Donate'),
  'BillPayment-': {
    // no `user`: the state asks a visitor to register, once it is known that bills can be paid here
    async open([company, id, name]) {
      const { publicChannel } = await customerservice.commcustdetailsbyidforscanndpaypremium(company, 'BillPayment')
      return { ...channelScreens.BillPayment({ id: company }, { ...publicChannel, id, name }), ...paid(company) }
    },
  },
  'custgraphiccoupons-': companyList({
    state: 'custgraphiccoupons',
    platform: 'Platform Advertisements',
    probe: categoriesService.GettingCommcustFavstatus,
    what: 'Graphic Advertisements',
  }),
  'custcoupons-': companyList({
    state: 'custcoupons',
    platform: 'Platform Coupons',
    probe: categoriesService.CouponGettingCommcustFavstatus,
    what: 'Coupons',
  }),
  'custnotifications-': companyList({
    state: 'custnotifications',
    platform: 'Platform Push Notifications',
    probe: categoriesService.PushGettingCommcustFavstatus,
    what: 'Push Notifications',
  }),
  'IndividualAllsurvey-': { user: (company) => company !== 'Global', open: surveyLink },
}

const search: LinkRow = {
  open: (_, { registered }) => to(registered ? 'advancedcustomersearch' : 'advancedsearch', {}),
}

const scanAnyCode: LinkRow = {
  open: (_, { registered, host }) =>
    registered
      ? to('scanandpay', { name: 'Scan and Pay' }, { preferences: payment })
      : () => registerPrompt(host.registerToPay),
}
const registration: LinkRow = {
  open: (_, { registered, host }) =>
    registered ? () => confirm(host.alreadyRegistered ?? 'You have already registered') : to('termsconditions', {}),
}
const forUsers = [
  'allcampaigns',
  'orderslistpage',
  'profile',
  'Homecategories',
  'wallet',
  'transfercredits',
  'alltypetransactions',
  'mytickets',
  'favouritecustomers',
] as const

/** Links that are just the name of a state, but do more than open it */
export const plainLinks = new Map<string, LinkRow>([
  ...forUsers.map((state) => [state, { user: true, open: () => to(state, {}) }] as const),
  ['advancedsearch', search],
  ['advancedcustomersearch', search],
  ['scanandpay', scanAnyCode],
  ['termsconditions', registration],
])
