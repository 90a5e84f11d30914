import { lifecycle } from '../platform/lifecycle'
import { companyPages, goToCompanyPage } from './companypages'
import { backOnDialog, pickerOnTop } from './dialogs'
import { raise } from './events'
import { current, goBackTo, stepBack } from './go'
import { openMenu } from './menus'
import { preferences, type Preferences } from './preferences'
import type { Received, Sent, StateName } from './states'

/** Marks of the way on which a screen was opened. "entered" and its like mean that the named place lies on it. */
declare module './preferences' {
  interface Preferences {
    /** "Clicked" on a screen that a link of a company's page opened */
    EnteringtoAppPageLinks: string
    /** The same for a link of a coupon, an advertisement or a notification, or of a coupon just won */
    FullCouponPage: string
    FullGraphiPage: string
    FullNotificationsPage: string
    SurveyAnswerPage: string
    campaignAnswerPage: string
    /** The same for the button of a coupon or an advertisement that opens the company's page */
    AppPageCoupon: string
    AppPage: string
    /** "entered" on a screen that the side menu opened */
    ClcikingthroughSide: string
    /** The company whose coupons or advertisements, or whose notifications, were on show */
    CouponCommcustId: string
    CouponCommcustName: string
    PushNotifyCommcustId: string
    PushNotifyCommcustname: string
    PushNotifyIsFromPA: string
    /** The full view of an image channel: "entered", then "exit" once left */
    ImageChannelFullPage: string
    ImageChannelFullviewCommcustID: string
    ImageChannelFullviewComcustName: string
    ImageChannelFullviewType: string
    ImageChannelFullviewLabelName: string
    ImageChannelFullviewchannelId: string
  }
}
declare module './events' {
  interface AppEvents {
    updateOuter: string
    updateOuter1: string
  }
}

type Marks = Partial<Record<keyof Preferences, string>>

/** One rule of the way back: on these states, with these marks, a press does this. */
export interface BackRule {
  on?: StateName[]
  when?: Marks
  unless?: Marks
  test?: () => unknown
  act: () => unknown
}

/** From these screens back is one step, whatever marks an earlier visit elsewhere has left. */
export const oneStep = (...on: StateName[]): BackRule => ({ on, act: () => stepBack() })

/** Rules that do not hold where a link of a company's page opened the screen: from there back is one step. */
export const unlessLinked = (rules: BackRule[]): BackRule[] =>
  rules.map((rule) => ({ ...rule, unless: { EnteringtoAppPageLinks: 'Clicked', ...rule.unless } }))

/** What a link of a coupon, an advertisement or a notification leaves on the screen that it opens. */
export const followedLink: Marks = {
  FullCouponPage: 'entered',
  FullNotificationsPage: 'entered',
  FullGraphiPage: 'entered',
}

type Parameter = { [K in StateName]: keyof Received<K> }[StateName]
type Sources<K extends StateName> = { [N in keyof Received<K>]?: Parameter | keyof Preferences }

const held = (sources: object = {}) =>
  Object.fromEntries(
    Object.entries(sources).map(([name, source]) => [
      name,
      current.params[source as string] ?? preferences[source as keyof Preferences] ?? '',
    ]),
  )

/**
 * A way back to a state with the same company, or whatever else tells its place: each of its parameters is named with
 * the parameter of the screen on show, or the mark, that holds it. `besides` are those that tell no place, such as names.
 */
export const backTo =
  <K extends StateName>(name: K, sources?: Sources<K>, besides?: Sources<K>) =>
  () =>
    goBackTo(name, held(sources) as Sent<K>, held(besides) as never)

// --- the rules -------------------------------------------------------------------------------------------------

const homes: StateName[] = ['categories', 'Homecategories', 'home']
/** On these screens a press closes the open dialog; elsewhere it marks the dialog and leaves it open. */
const closesDialogs = [
  ...homes,
  'profile',
  'tabitemslistpage',
  'businessdirectory',
  'favouritecustomers',
  'scanandpaypayment',
]

const onDialog = (event: 'updateOuter' | 'updateOuter1') => () => {
  backOnDialog(closesDialogs.includes(current.name))
  raise(event, 'css')
}

/** What is open over a screen comes before everything else. */
const overlays: BackRule[] = [
  { test: () => openMenu.value, act: () => (openMenu.value!.value = false) },
  { test: pickerOnTop, act: () => pickerOnTop()!.close() },
  { when: { ChannelEmail: 'Clicking' }, act: onDialog('updateOuter') },
  { when: { Nocredits: 'Clicking' }, act: onDialog('updateOuter1') },
  { on: homes, act: () => lifecycle.exit() },
]

export const backToImageChannel = backTo(
  'imagechannel',
  { ID: 'ImageChannelFullviewCommcustID', ChannelIdv: 'ImageChannelFullviewchannelId' },
  {
    Name: 'ImageChannelFullviewComcustName',
    Type: 'ImageChannelFullviewType',
    LabelName: 'ImageChannelFullviewLabelName',
  },
)
const coupons = backTo('custcoupons', { ID: 'CouponCommcustId' }, { custName: 'CouponCommcustName' })
const advertisements = backTo('custgraphiccoupons', { ID: 'CouponCommcustId' }, { custName: 'CouponCommcustName' })
const notifications = backTo(
  'custnotifications',
  { ID: 'PushNotifyCommcustId', IsFromPA: 'PushNotifyIsFromPA' },
  { custName: 'PushNotifyCommcustname' },
)

/**
 * From what a link opened: over the image channel or the company's page if one lies on the way, else, and from that
 * page itself, to the list with the link.
 */
const linkReturn = (list: () => unknown) => () => {
  if (current.name === 'customerdetails') return list()
  if (preferences.ImageChannelFullPage === 'entered') {
    preferences.ImageChannelFullPage = 'exit'
    return backToImageChannel()
  }
  const passesCompany = preferences.IndivudualCommcustId && preferences.ImageChannelFullPage === 'exit'
  return passesCompany ? goToCompanyPage(preferences.IndivudualCommcustId, 'customerdetails') : list()
}

/** The page of a company that the button of a coupon or an advertisement has opened. */
const fromButton: BackRule[] = [
  { on: companyPages, when: { AppPage: 'onClickGraphic' }, act: advertisements },
  { on: companyPages, when: { AppPageCoupon: 'onClickCoupon' }, act: coupons },
]

const links: BackRule[] = [
  { when: { FullGraphiPage: 'entered' }, act: linkReturn(advertisements) },
  { when: { FullCouponPage: 'entered' }, act: linkReturn(coupons) },
  { when: { FullNotificationsPage: 'entered' }, act: linkReturn(notifications) },
]

let ownRules: BackRule[] = []

/** The rules that the areas' screens bring along; they come after what is open over a screen. */
export function installBackRules(rules: BackRule[]) {
  ownRules = rules
}

const marked = ([key, value]: [string, string]) => preferences[key as keyof Marks] === value
const holds = ({ on, when = {}, unless = {}, test }: BackRule) =>
  (!on || on.includes(current.name as StateName)) &&
  Object.entries(when).every(marked) &&
  !Object.entries(unless).some(marked) &&
  (!test || !!test())

/** One press of the back button, on the device or in the title bar: the first rule that holds acts, else it is a step. */
export function pressBack() {
  const rule = [...overlays, ...fromButton, ...ownRules, ...links].find(holds)
  return rule ? rule.act() : stepBack()
}
