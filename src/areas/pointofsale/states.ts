/*
 * Describes the screens of a point of sale in one table, where a row holds a route state and the
 * target of its back step, and derives from it the states of both kinds of till. A state's name is
 * the table key with scanandpay before it and the suffix after it, so poslist gives
 * scanandpayposlist and scanandpayposlistpremium. tillScreen cuts the same parts off the current
 * name to find the key again, so both sides must change together.
 */
import { state, type State, type StateOptions } from '../../shell/states'

/** The company, and the channel of its point of sale, which is passed along */
interface AtTill {
  commcustid: string
  /**
   * open in tillScreen adds this from the current parameters, with an empty string where they have
   * none, so its callers may leave it out.
   */
  publicchannelid: string
}
interface OfPayment {
  commcustid: string
  transactionid: string
}

const filter = (title: string) => state<AtTill>(() => import('./filter.vue'), { title, user: true })
const list = (title: string) => state<AtTill>(() => import('./list.vue'), { title, user: true })
/**
 * One object serves several rows, which differ in where back leads. statesOf copies it for each
 * name, so the options of one state do not reach another.
 */
const payment = state<OfPayment>(() => import('./payment.vue'), { title: 'Transactions', user: true, bare: true })

/**
 * The back target must be another key of the table, or one of the two words that are no screens.
 */
type Row<Name> = readonly [state: State, back: Name | 'company' | 'step']
/**
 * Returns the rows unchanged and exists for the types: it keeps keys and back targets as literals,
 * so that a target which is no key fails to compile.
 */
const table = <const Rows extends { [Name in keyof Rows]: Row<keyof Rows> }>(rows: Rows) => rows

/**
 * The screens of a point of sale, and where back leads from each: to another one, to the company's page, or one step.
 * The premium point of sale has the same ones under names of its own.
 */
export const screens = table({
  poslist: [state<AtTill>(() => import('./hub.vue'), { title: 'Scan and Pay POS Details', user: true }), 'company'],
  posqrcodepreview: [
    state<{ commcustid: string }>(() => import('./owncode.vue'), { title: 'Show My QR Code', user: true }),
    'poslist',
  ],

  // payments
  pos: [list('Transactions'), 'poslist'],
  postransactionfilter: [
    state<{ commcustid: string; publichchanneID: string }>(() => import('./filter.vue'), {
      title: 'Filter Options',
      user: true,
    }),
    'pos',
  ],
  posedit: [payment, 'step'],
  refund: [
    state<AtTill & OfPayment>(() => import('./refund.vue'), { title: 'Transactions', user: true, bare: true }),
    'step',
  ],
  posrefundlist: [state<AtTill>(() => import('./refundlist.vue'), { title: 'Refunds', user: true }), 'poslist'],
  posrefunddetails: [
    state<{ commcustid: string; id: string }>(() => import('./refunddetails.vue'), {
      title: 'Refund Details',
      user: true,
    }),
    'posrefundlist',
  ],

  // reports: a filter, what it found, and a payment that was opened from there
  posbatchreport: [filter('Batch Reports'), 'poslist'],
  posbatchreportgen: [
    state<AtTill>(() => import('./totals.vue'), { title: 'All Transactions', user: true }),
    'posbatchreport',
  ],
  posbatchreportdetails: [list('All Transactions'), 'posbatchreportgen'],
  poseditbatch: [payment, 'posbatchreportdetails'],
  posreport: [filter('Reports'), 'poslist'],
  posreportlist: [list('Reports'), 'posreport'],
  posreportlistdetails: [payment, 'poslist'],
  myrefundsfilter: [filter('Manager Refunds'), 'poslist'],
  myrefundsdatalist: [list('Manager Refunds'), 'myrefundsfilter'],
  poseditmyrefunds: [payment, 'myrefundsdatalist'],
  poscancelledfilter: [filter('Cancelled Transactions'), 'poslist'],
  poscancelledlist: [list('Cancelled Transactions'), 'poscancelledfilter'],
  poseditcancelled: [payment, 'poscancelledlist'],
  poscashbackfilter: [filter('CASH Back Reports'), 'poslist'],
  poscashbacklist: [list('CASH Back Reports'), 'poscashbackfilter'],
  poseditcashback: [payment, 'poscashbacklist'],
  posrevenuefilter: [filter('Revenue Reports'), 'poslist'],
  posrevenuelist: [list('Revenue Reports'), 'posrevenuefilter'],
  poseditrevenue: [payment, 'posrevenuelist'],
  poscontributemodule: [filter('Contribute Module Transactions'), 'poslist'],
  poscontributemodulelist: [list('Contribution Reports'), 'poscontributemodule'],
  poseditcontributemodule: [payment, 'poscontributemodulelist'],
})

export type Screens = typeof screens
export type Screen = keyof Screens
/**
 * Serves both as the end of a state's name and as the key into tills. No screen's key may itself
 * end in premium, as tillScreen would take that end for the suffix.
 */
export type Suffix = '' | 'premium'

export const stateOf = <Name extends Screen, Kind extends Suffix>(screen: Name, kind: Kind) =>
  `scanandpay${screen}${kind}` as const

/** Every state is a place of its own, also where several share a screen. */
const statesOf = <Kind extends Suffix>(kind: Kind, needs: StateOptions = {}) =>
  Object.fromEntries(
    (Object.keys(screens) as Screen[]).map((name) => [stateOf(name, kind), { ...screens[name][0], ...needs }]),
  ) as { [Name in Screen as `scanandpay${Name}${Kind}`]: Screens[Name][0] }

/**
 * The last two are no rows of the table, so Screen does not include them and no back target is set
 * for them here. For the others the premium options are laid over those of the row, which leaves
 * title and component the same in both kinds.
 */
export const pointOfSaleStates = {
  ...statesOf(''),
  ...statesOf('premium', { employee: true }),
  scanandpayloginpremium: state<AtTill>(() => import('./signin.vue'), { title: 'Premium POS Channel', user: true }),
  scanandpayresetpinpremium: state<AtTill>(() => import('./newpassword.vue'), {
    title: 'Create Premium POS PIN',
    user: true,
    employee: true,
  }),
}
