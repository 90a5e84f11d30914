/*
 * Builds the rows for the screens that list kinds of transactions with their numbers. `counts`
 * picks the function in `screens` named after the current screen, which reads the route parameters
 * and returns the entries. `loaded` then turns the `count` of each entry into loading state that
 * is merged into a reactive row. The requests go through the replies held in lists.ts, so those
 * are dropped before the rows are made.
 */
import { computed, reactive } from 'vue'
import { eventPage, flurryService } from '../../services/flurryservice'
import { listen } from '../../shell/events'
import { current, go, paramsOf, setTitle } from '../../shell/go'
import { loaded } from '../../shell/screen'
import { combined, periodName } from './combined'
import { allCredits, allSandDollar, companyKinds, historyOf, kindOf, labelOf, type History } from './kinds'
import { forgetLists } from './lists'

/** A kind of transactions with their number and, if so, what is missing in it, and the period that it is from. */
interface Entry {
  label: string
  count: () => Promise<{ count: number; missing?: string; period?: string }>
  open: () => unknown
  /** Shown apart from the other kinds, since it contains them */
  holdsAll?: true
}

interface Settings {
  title?: string
  event?: string
  entries: Entry[]
  /** Lists also the kinds without any transaction */
  namesAll?: true
}

const alone = (count: () => Promise<number>) => async () => ({ count: await count() })
const counted = (list: () => Promise<History>) => async () => {
  const { rows, missing } = await list()
  return { count: rows.length, missing }
}
/**
 * The total need not equal the sum of the rows on the screen that it opens. With 5 credits sent,
 * one of them lacking `receiverName`, and 3 received, this row says 8 while that screen says 4 and
 * 3.
 */
const summary = (type: string, label: string, list: () => Promise<History>): Entry => ({
  label,
  count: counted(list),
  open: () => go('myrecevingtransactions', { type }),
})
/**
 * `type` must be in the `types` of some kind: for an unknown one, reading `label` throws while the
 * entries are being built, and the whole screen gets no rows.
 */
function kindEntry(type: string): Entry {
  const kind = kindOf(type)!
  return {
    label: kind.label,
    count: counted(() => historyOf(kind)),
    open: () => go('mytransactions', { type }),
  }
}

/** What each screen counts. */
const screens = {
  alltypetransactions: () => ({
    namesAll: true,
    entries: [
      {
        label: 'All Transactions',
        async count() {
          const { count, rows } = await combined()
          // `search` ends on "ALL" when no period has a transaction, so the period is left out for
          // an empty list. If the first rows turn up at count '13', it is "View Last 15 Days".
          return { count: rows.length, period: rows.length ? periodName(count) : undefined }
        },
        open: () => go('mytransactions', { type: 'ALL' }),
        holdsAll: true,
      },
      ...['Scan and Pay Transactions', 'Bill Payment', 'Donate', 'Event Transactions', 'Kelvora', 'TopUp'].map(
        kindEntry,
      ),
      summary('Credit Transactions', 'Credit Transactions', allCredits),
      ...['Promotional Coupon', 'EndUser Redemption'].map(kindEntry),
      summary('AllSandDollar', 'Sand Dollar Transactions', allSandDollar),
    ],
  }),
  myrecevingtransactions() {
    const isSandDollar = paramsOf('myrecevingtransactions').type === 'AllSandDollar'
    return {
      namesAll: true,
      title: isSandDollar ? 'Sand Dollar Transactions' : 'Credit Transactions',
      entries: (isSandDollar
        ? ['SandDollar Transfer', 'SandDollar Receiver']
        : ['CreditTransfer', 'CreditReceived']
      ).map(kindEntry),
    }
  },
  // Bill payments, donations and events filter the reply to one and the same request, so the held
  // reply serves three rows. Only Scan and Pay brings its own `counted`; the others count the list
  // that they show.
  allcommcusttransactions() {
    const { ID = '', Name = '' } = paramsOf('allcommcusttransactions')
    return {
      title: `${Name} Transactions`,
      event: `${Name}-All Transactions`,
      entries: companyKinds.map(({ own: { type, list, counted = list } }) => ({
        label: labelOf(type),
        count: alone(async () => (await counted(ID)).length),
        open: () => go('commcusttransactiondetails', { type, ID, Name }),
      })),
    }
  },
  allcompanytransactions() {
    const { ID = '', Name = '' } = paramsOf('allcompanytransactions')
    return {
      event: `${Name}-All Comapny Transactions`,
      entries: companyKinds.map(({ everybody: { type, list } }) => ({
        label: labelOf(type),
        count: alone(async () => (await list(ID)).length),
        open: () => go('companytransactions', { type, ID, Name }),
      })),
    }
  },
} satisfies Record<string, () => Settings>

/** Kinds of transactions with their counts, asked for afresh on each visit. */
export function counts() {
  const settings: Settings = screens[current.name as keyof typeof screens]()
  const { title, event, entries, namesAll } = settings
  if (title) setTitle(title)
  if (event) flurryService.logEvent(event, eventPage())

  forgetLists()
  const rows = entries.map(({ count, ...entry }) => reactive({ ...entry, ...loaded(count) }))
  // lists.ts drops its held replies on this same event; a reload that ran before that would get
  // the old numbers again.
  listen('settled', () => rows.forEach(({ load }) => void load()))
  // A count of 0 with something missing is not empty: if one of two lists failed and the other has
  // no rows, there may still be transactions.
  const isEmpty = ({ loading, failed, data }: (typeof rows)[number]) =>
    !loading.on && !failed && !data?.count && !data?.missing

  return reactive({
    rows: computed(() => (namesAll ? rows : rows.filter(({ failed, data }) => failed || data?.count))),
    /** True while kinds that are not listed yet may still turn out to have transactions */
    waiting: computed(() => !namesAll && rows.some(({ loading, data }) => loading.on && !data)),
    nothing: computed(() => !namesAll && rows.every(isEmpty)),
    isEmpty,
    /** Opens a kind. After a failure it loads all that have failed again, since they mostly fail together. */
    press: (row: (typeof rows)[number]) =>
      row.failed ? rows.filter(({ failed }) => failed).forEach(({ load }) => void load()) : row.open(),
  })
}
