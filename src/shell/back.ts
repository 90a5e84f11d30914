import { lifecycle } from '../platform/lifecycle'
import { aboutService } from '../services/aboutservice'
import { companyPageOf, goToCompanyPage, type CompanyPage } from './companypages'
import { context } from './context'
import { backOnDialog, confirm } from './dialogs'
import { raise } from './events'
import { current, goBackTo, stepBack } from './go'
import { goHome } from './home'
import { openMenu } from './menus'
import { preferences, type Preferences } from './preferences'

declare module './context' {
  interface AppContext {
    /** True while the countdown of the registration code runs */
    TimerOn: boolean
    /** What is searched for in a shop */
    searchterm: string | undefined
  }
}

/** Markers that screens leave for the way back. "entered" and its like mean that the named place lies on it. */
declare module './preferences' {
  interface Preferences {
    /** "Clicking" while a picture of a chat or a group chat is on show */
    OnImageClick: string
    OnImageClickGroup: string
    /** "entered" while a shop shows a category's own categories */
    GoingtoSubcat: string
    /** "Clicked" once a link of a company page was followed */
    EnteringtoAppPageLinks: string
    FullCouponPage: string
    FullGraphiPage: string
    FullNotificationsPage: string
    AppPageCoupon: string
    AppPage: string
    CouponCommcustId: string
    CouponCommcustName: string
    PushNotifyCommcustId: string
    PushNotifyCommcustname: string
    PushNotifyIsFromPA: string
    /** The full view of an image channel: "entered", then "exit" once left */
    ImageChannelFullPage: string
    ImagechannelsInnerOtherComcustId: string
    ImageChannelFullviewCommcustID: string
    ImageChannelFullviewComcustName: string
    ImageChannelFullviewType: string
    ImageChannelFullviewLabelName: string
    ImageChannelFullviewchannelId: string
    campaignAnswerPage: string
    SurveyAnswerPage: string
    /** "entered" while the screen on show was opened from the side menu; a search hands it on to the company's page */
    ClcikingthroughSide: string
    /** "true" while the PIN screen or the wallet lies between a screen and its origin */
    WalletInnerpage: string
    eventdetailspage: string
    Promotion: string
    IndivudualTicket: string
    TicketsCommcustID: string
    TicketsCommcustName: string
    TicketType: string
    TicketseventEventCommcustID: string
    TicketseventEventCommcustName: string
    /** The shop screen that opened the cart */
    CurrentState: string
    EnteringfromSearch: string
    mCommDashboard: string
    DashboardcategoryAllBanner: string
    enterningfrommyshoppingcart: string
    EcommerceIndivudualCommcustId: string
    EcommerceIndivudualCommcustname: string
    EcommCartId: string
    EcommCartName: string
    EcommProductId: string
    EcommerceCommcuatId: string
    FromShopNowDashboard: string
    FromDashboardEventsAppPagechannelslist: string
    gotoapppage: string
    enteringfromApppagechannellistnewChannelType: string
    Dashbaordnotification: string
    /** "Push" while a tapped push message is being opened */
    enteredPush: string
  }
}
declare module './events' {
  interface AppEvents {
    updateOuter: string
    updateOuter1: string
    UpdatingChatImage: string
    UpdatingChatImageGroup: string
    enteringtosubcat: string
    Othersenteringtosubcat: string
  }
}

type Marks = Partial<Record<keyof Preferences, string>>

/** One rule of the way back: on these states, with these marks, a press does this. */
export interface BackRule {
  on?: string[]
  when?: Marks
  unless?: Marks
  test?: () => unknown
  act: () => unknown
}

const marked = ([key, value]: [string, string]) => preferences[key as keyof Marks] === value
const holds = ({ on, when = {}, unless = {}, test }: BackRule) =>
  (!on || on.includes(current.name)) &&
  Object.entries(when).every(marked) &&
  !Object.entries(unless).some(marked) &&
  (!test || !!test())

/** The first rule that holds acts. */
const follow = (rules: BackRule[]) => rules.find(holds)?.act()

const text = (key: keyof Marks) => preferences[key] ?? ''
const noDialog: Marks = { ChannelEmail: 'Clicking' }

// screens that several rules lead to
const shopHome = () =>
  goBackTo('mcommercedashboard', {
    commcustid: text('EcommerceIndivudualCommcustId'),
    CommCutname: text('EcommerceIndivudualCommcustname'),
  })
const imageChannel = () =>
  goBackTo('imagechannel', {
    ID: text('ImageChannelFullviewCommcustID'),
    Name: text('ImageChannelFullviewComcustName'),
    Type: text('ImageChannelFullviewType'),
    LabelName: text('ImageChannelFullviewLabelName'),
    ChannelIdv: text('ImageChannelFullviewchannelId'),
  })
const couponCompany = () => ({ ID: text('CouponCommcustId'), custName: text('CouponCommcustName') })
const coupons = () => goBackTo('custcoupons', couponCompany())
const advertisements = () => goBackTo('custgraphiccoupons', couponCompany())
const notifications = () =>
  goBackTo('custnotifications', {
    ID: text('PushNotifyCommcustId'),
    custName: text('PushNotifyCommcustname'),
    IsFromPA: text('PushNotifyIsFromPA'),
  })
const homeWithoutCompany = () => {
  preferences.IndivudualCommcustId = ''
  return goHome()
}

/** From where a link led: over the image channel if it lies on the way, else to the list with the link. */
const linkReturn = (list: () => unknown) => () => {
  if (preferences.ImageChannelFullPage === 'entered') {
    preferences.ImageChannelFullPage = 'exit'
    return imageChannel()
  }
  if (preferences.IndivudualCommcustId && preferences.ImageChannelFullPage === 'exit')
    return goBackTo('customerdetails', { ID: text('IndivudualCommcustId') })
  return list()
}

// --- the rules -------------------------------------------------------------------------------------------------

const homes = ['categories', 'Homecategories', 'home']
/** On these screens a press closes the open dialog; elsewhere it marks the dialog and leaves it open. */
const closesDialogs = [...homes, 'profile', 'tabitemslistpage']

const onDialog = (event: 'updateOuter' | 'updateOuter1') => () => {
  backOnDialog(closesDialogs.includes(current.name))
  raise(event, 'css')
}

/** What is open over a screen comes before everything else. */
const overlays: BackRule[] = [
  { test: () => openMenu.value, act: () => (openMenu.value!.value = false) },
  { when: { ChannelEmail: 'Clicking' }, act: onDialog('updateOuter') },
  { when: { Nocredits: 'Clicking' }, act: onDialog('updateOuter1') },
  { when: { OnImageClick: 'Clicking' }, act: () => raise('UpdatingChatImage', 'css') },
  { when: { OnImageClickGroup: 'Clicking' }, act: () => raise('UpdatingChatImageGroup', 'css') },
  { on: homes, act: () => lifecycle.exit() },
]

/** A survey of a company is left only on purpose. */
const leavingSurvey: BackRule = {
  on: ['serveychannel'],
  async act() {
    const question = await aboutService.getAllTextData('leaveSurveyMessage').catch(() => undefined)
    if (!(await confirm(question?.alertMsg ?? 'Do you want to leave this survey?'))) return
    preferences.SurveyAnswerPage = ''
    const from = preferences.IndivudualAllCoupon
    const searching = from === 'restrictcommcust' && context.vcommCustName
    const page = searching ? 'advancecustomerdetailsDashboard' : companyPageOf('IndivudualAllCoupon')
    goToCompanyPage(from === 'aroundcommcust' || !page ? 'advancecustomerdetails' : page)
  },
}

const shopOrigins: Marks = {
  EnteringfromSearch: 'entered',
  mCommDashboard: 'entered',
  DashboardcategoryAllBanner: 'entered',
  enterningfrommyshoppingcart: 'entered',
}
const allCarts: Marks = { enterningfrommyshoppingcart: 'entered' }
const fromCart: BackRule[] = [
  {
    when: { CurrentState: 'ecomcatlist' },
    unless: shopOrigins,
    act: () =>
      goBackTo('ecomcatlist', {
        commcustid: text('EcommerceIndivudualCommcustId'),
        CommCutname: text('EcommerceIndivudualCommcustname'),
      }),
  },
  {
    when: { CurrentState: 'products' },
    unless: shopOrigins,
    act: () =>
      goBackTo('products', {
        ID: text('EcommCartId'),
        companyid: text('EcommerceIndivudualCommcustId'),
        name: text('EcommCartName'),
      }),
  },
  {
    when: { CurrentState: 'productdetails' },
    unless: shopOrigins,
    act: () =>
      goBackTo('productdetails', {
        productID: text('EcommProductId'),
        companyid: text('EcommerceIndivudualCommcustId'),
      }),
  },
  {
    when: { EnteringfromSearch: 'entered' },
    unless: allCarts,
    test: () => context.searchterm,
    act: () =>
      goBackTo('mcommsearchlist', {
        companyid: text('EcommerceIndivudualCommcustId'),
        searchname: context.searchterm ?? '',
      }),
  },
  { when: allCarts, act: () => goBackTo('myshoppingcart') },
  { act: shopHome },
]
const leaveSubcategories = () => {
  if (preferences.GoingtoSubcat === 'entered') raise('Othersenteringtosubcat', 'css')
}

/** A company page that was opened from the full view of an image channel leads back to that channel. */
const viaImageChannel = (page: CompanyPage, marker: string, unless: Marks = {}): BackRule => ({
  on: [page],
  when: { ImagechannelsInnerOtherComcustId: 'entered' },
  unless: { ...noDialog, ...unless },
  act() {
    preferences.IndivudualAllCoupon = marker
    return imageChannel()
  },
})

const followedLinks: Marks = {
  FullCouponPage: 'entered',
  FullNotificationsPage: 'entered',
  FullGraphiPage: 'entered',
  AppPage: 'onClickGraphic',
  AppPageCoupon: 'onClickCoupon',
  SurveyAnswerPage: 'Entered',
}

const screenRules: BackRule[] = [
  // a PIN that was asked for on the way to something is not given: back to where that way began
  { on: ['wallet'], test: () => current.params.type, act: () => stepBack() },
  {
    on: ['cartitemslistpage'],
    unless: noDialog,
    act() {
      leaveSubcategories()
      return follow(fromCart)
    },
  },
  {
    on: ['newcartitemslistpage'],
    unless: noDialog,
    act() {
      leaveSubcategories()
      return goBackTo('myshoppingcart')
    },
  },
  { on: ['myshoppingcart', 'orderslistpage'], unless: noDialog, act: goHome },
  {
    on: ['publicgroupchatpage', 'privategroupchatpage', 'chatgroupppage', 'commcustchat'],
    unless: noDialog,
    act: () => stepBack(),
  },
  {
    on: ['privatechatgrouplist'],
    unless: noDialog,
    act: () => goBackTo('commcustchat', { companyid: text('EcommerceCommcuatId') }),
  },
  {
    on: ['orderdetailspage'],
    unless: noDialog,
    act: () => goBackTo('orderbycomapnypage', { companyid: text('EcommerceCommcuatId') }),
  },
  { on: ['orderbycomapnypage'], unless: noDialog, act: () => goBackTo('orderslistpage') },
  {
    on: ['fulleventimage'],
    unless: noDialog,
    act: () =>
      goBackTo('custEVenttransactions', {
        ID: text('TicketseventEventCommcustID'),
        custName: text('TicketseventEventCommcustName'),
      }),
  },
  { on: ['promotionalCouponCode'], unless: noDialog, act: () => goBackTo('mainwallet') },
  {
    on: ['custEVenttransactions'],
    unless: noDialog,
    act: () =>
      goBackTo('myticketsdetails', {
        ID: text('TicketsCommcustID'),
        CustName: text('TicketsCommcustName'),
        Type: text('TicketType'),
      }),
  },
  {
    on: ['myticketsdetails'],
    unless: { ...noDialog, IndivudualTicket: 'Ticketnotification', IndivudualAllCoupon: 'commcust' },
    act() {
      preferences.IndivudualCommcustId = ''
      return goBackTo('mytickets')
    },
  },
  { on: ['mytickets', 'alltypetransactions'], unless: { ...noDialog, ...followedLinks }, act: homeWithoutCompany },
  {
    on: ['myticketsdetails'],
    when: { IndivudualTicket: 'Ticketnotification' },
    unless: noDialog,
    test: () => companyPageOf('IndivudualAllCoupon'),
    act: () => goToCompanyPage(),
  },
  viaImageChannel('customerdetails', 'commcust'),
  viaImageChannel('restrictadvancecustomerdetails', 'restrictcommcust'),
  viaImageChannel('favouritecustomersdetails', 'favcommcust'),
  viaImageChannel('aroundnewcommcustdetails', 'aroundcommcust'),
  { on: ['aroundnewcommcustdetails'], unless: noDialog, act: () => goBackTo('around') },
  viaImageChannel('advancecustomerdetailsDashboard', 'advancecommcust'),
  viaImageChannel('advancecustomerdetails', 'advancecommcust', {
    enterningfrommyshoppingcart: 'entered',
    gotoapppage: 'entered',
    FromShopNowDashboard: 'Entered',
    FromDashboardEventsAppPagechannelslist: 'Entered',
    Dashbaordnotification: 'enteredfromdashboardnotification',
  }),
  {
    when: {
      FromShopNowDashboard: 'Entered',
      gotoapppage: 'entered',
      FromDashboardEventsAppPagechannelslist: 'Entered',
    },
    act: () => goBackTo('appapgechannelslistpage', { type: text('enteringfromApppagechannellistnewChannelType') }),
  },
  { when: allCarts, act: () => goBackTo('myshoppingcart') },
  { on: ['ecomcatlist'], when: { GoingtoSubcat: 'entered' }, act: () => raise('enteringtosubcat', 'css') },
]

/** A company page that a link of a coupon, an advertisement or a notification opened. */
const linkedCompany = (
  marker: 'FullGraphiPage' | 'FullCouponPage' | 'FullNotificationsPage',
  list: () => unknown,
): BackRule => ({
  on: ['customerdetails'],
  when: { [marker]: 'entered' },
  unless: { ...noDialog, ImagechannelsInnerOtherComcustId: 'entered' },
  act: list,
})
const graphicLink: BackRule = { when: { FullGraphiPage: 'entered' }, act: linkReturn(advertisements) }
const appPageLinks: BackRule[] = [
  { when: { AppPage: 'onClickGraphic' }, act: advertisements },
  { when: { AppPageCoupon: 'onClickCoupon' }, act: coupons },
]
const couponLink: BackRule = { when: { FullCouponPage: 'entered' }, act: linkReturn(coupons) }
const notificationLink: BackRule = { when: { FullNotificationsPage: 'entered' }, act: linkReturn(notifications) }
const surveyLink: BackRule = { when: { SurveyAnswerPage: 'Entered' }, act: homeWithoutCompany }

/** The end of the way: past the PIN screen if it lies between, else one step back. */
const fallback = (pastGate: () => boolean, fromWallet: () => unknown): BackRule => ({
  act() {
    if (pastGate()) return stepBack(2)
    preferences.WalletInnerpage = ''
    preferences.eventdetailspage = ''
    if (current.name === 'mainwallet' || current.name === 'wallet') return fromWallet()
    if (current.name === 'otp') return context.TimerOn === true ? undefined : goHome()
    return stepBack()
  },
})

const eventGate = () => preferences.eventdetailspage === 'true' && preferences.Promotion !== 'entered'
const walletGate = () => preferences.WalletInnerpage === 'true'

const afterCompanyLink: BackRule[] = [
  graphicLink,
  ...appPageLinks,
  couponLink,
  notificationLink,
  surveyLink,
  fallback(
    () => walletGate() || eventGate(),
    () => {
      const page = companyPageOf('Globallinks')
      return page ? goBackTo(page, { ID: text('AppPageGlobalCommcustID') }) : goHome()
    },
  ),
]
const otherwise: BackRule[] = [
  ...screenRules,
  linkedCompany('FullGraphiPage', advertisements),
  graphicLink,
  ...appPageLinks,
  linkedCompany('FullCouponPage', coupons),
  couponLink,
  linkedCompany('FullNotificationsPage', notifications),
  notificationLink,
  surveyLink,
  fallback(
    () => eventGate() || (walletGate() && current.name !== 'otp' && preferences.Promotion !== 'entered'),
    goHome,
  ),
]

let ownRules: BackRule[] = []

/** The rules that the areas' screens bring along; they come after what is open over a screen. */
export function installBackRules(rules: BackRule[]) {
  ownRules = rules
}

/** One press of the back button, on the device or in the title bar. */
export function pressBack() {
  if (preferences.ClcikingthroughSide === 'entered') {
    preferences.campaignAnswerPage = ''
    preferences.SurveyAnswerPage = ''
  }
  preferences.enteredPush = ''
  const linked = preferences.EnteringtoAppPageLinks === 'Clicked'
  return follow([...overlays, leavingSurvey, ...ownRules, ...(linked ? afterCompanyLink : otherwise)])
}
