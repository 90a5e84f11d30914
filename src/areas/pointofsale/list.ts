import { computed, markRaw, reactive, shallowRef } from 'vue'
import { readAmount } from '../../rules/money'
import { listen } from '../../shell/events'
import { kept, setTitle, showsList } from '../../shell/go'
import { preferences } from '../../shell/preferences'
import { latest } from '../../shell/screen'
import { pagedList } from '../../ui/pagedlist'
import { askBatch, heldReport, reportOf, upToDate, type Reply, type Row } from './reports'
import { tillScreen } from './screen'

/** Where a text is searched for: in the ids of the payments, or in the names of those who paid. */
export type SearchField = 'transactionId' | 'endUserName'

/**
 * Whether a row contains the searched text or, after a "!", does not contain it. Rows without a payment are left out.
 */
function has({ mainTransaction }: Partial<Row>, { by, text }: { by: SearchField; text: string }) {
  if (!mainTransaction) return false
  const sought = text.trim().toLowerCase()
  const unwanted = sought.startsWith('!')
  const wanted = sought.slice(unwanted ? 1 : 0).trim()
  return (
    String(mainTransaction[by] ?? '')
      .toLowerCase()
      .includes(wanted) !== unwanted
  )
}

const nothing: Reply = { rows: [], totals: {} }

/** The payments of a company: all of them, page by page, or what a report or a search found. */
export function list() {
  const { name, till, company, channel, open, leaveFor } = tillScreen()
  const report = reportOf(name)
  const isPayments = name === 'pos'
  const showsAll = isPayments && preferences[till.mark] !== 'entered'
  const held = showsAll ? undefined : heldReport(till, company, report.filter)
  const question = held?.question ?? { type: 'ALL' }
  const { from, to } = question
  const { draws = () => true, by, dates } = report.view(question)
  const search = reactive(kept('search', () => ({ by: 'transactionId' as SearchField, text: '' })))
  /** The first page, which brings the totals */
  const first = shallowRef<Reply>(held?.reply ?? nothing)
  const newest = latest()

  /**
   * Loads a page. Reports are kept as they were found until a payment has ended here, but payments are loaded each time,
   * since one of them may have been processed or refunded at another till.
   */
  async function ask(page: number): Promise<Reply> {
    if (!held) return { rows: await till.page(company, page, 100), totals: {} }
    if (name === report.list) return askBatch(till, company, { ...question, occasion: 'details' })
    return (!page && upToDate(held.reply)) || report.ask(till, company, question, page)
  }

  const asked = JSON.stringify(question)
  showsList(asked)
  const lines = computed(() => report.banner?.(first.value.totals, question) ?? [])
  const closed = computed(() => {
    const total = readAmount(lines.value[0]?.[1] ?? report.total?.(first.value.totals, question))
    // servers leave out a sum over nothing
    return total <= 0 || (Number.isNaN(total) && !first.value.rows.length)
  })
  const time = (row: Row) => by?.(row) ?? Infinity
  const rows = pagedList<Row, true>({
    limit: isPayments ? 100 : (report.limit ?? Infinity),
    name: asked,
    oneOfEach: report.payment && (({ mainTransaction }: Partial<Row>) => mainTransaction?.transactionId),
    async request(_, page) {
      if (page) return (await ask(page)).rows
      try {
        first.value = markRaw(await newest(ask(0)))
        // kept, so that a step back shows the totals of these same payments
        if (held) held.reply = isPayments ? undefined : first.value
      } catch (error) {
        // the sums go with the rows
        first.value = nothing
        throw error
      }
      return first.value.rows
    },
    arrange(all) {
      const shown = closed.value ? [] : all.filter((row) => has(row, search) && draws(row))
      return by ? shown.sort((a, b) => (time(a) === time(b) ? 0 : time(b) - time(a))) : shown
    },
  })

  if (held || isPayments) {
    if (report.title) setTitle(report.title(question))
    void rows.open(true)
    // a user who left before a change was answered sees its outcome here
    listen('settled', rows.again)
  } else leaveFor(report.filter)

  return reactive({
    rows,
    search: isPayments ? undefined : search,
    period: from && (isPayments ? `${from} TO ${to}` : `From ${from} To ${to}`),
    heading: report.heading?.(question),
    lines: computed(() => (closed.value ? [] : lines.value)),
    dates,
    isContributions: !report.payment,
    emptyText: computed(() =>
      rows.records.length && !rows.records.some((row) => has(row, search)) ? 'No search results Found' : report.empty,
    ),
    filter: isPayments ? () => open('postransactionfilter', { publichchanneID: channel }) : undefined,
    choose: ({ mainTransaction: { transactionId } }: Row) =>
      report.payment && open(report.payment as 'posedit', { transactionid: transactionId }),
  })
}
