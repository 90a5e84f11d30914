import { reactive, ref, shallowRef, watch } from 'vue'
import { afterNow } from '../../rules/dates'
import { paymentservice, type SandDollarTransaction } from '../../services/paymentservice'
import { listen } from '../../shell/events'
import { paramsOf } from '../../shell/go'
import { busyWhile, latest } from '../../shell/screen'
import { choosePeriod } from '../../ui/period'
import { tellQuoted } from './tell'

const PAGE = 100
const MORE = 10

/** What moved on one Sand Dollar account in a period, at first the last thirty days. */
export function accounttransactions() {
  const { AccId = '', AccNo = '' } = paramsOf('sandtransactions')
  const newest = latest()
  const loading = busyWhile()
  const now = new Date()
  const monthAgo = new Date(now)
  monthAgo.setDate(now.getDate() - 30)

  const period = choosePeriod(monthAgo, now)
  /** The date at which the picker for the start opens */
  const startFrom = ref(monthAgo)
  /** The period that requests send: the one chosen last, even after its fields were emptied */
  const chosen = { start: monthAgo, end: afterNow() }
  for (const side of ['start', 'end'] as const)
    watch(
      () => period[side],
      (moment) => (chosen[side] = moment ?? chosen[side]),
      { flush: 'sync' },
    )

  const sdtransactions = shallowRef<SandDollarTransaction[]>()
  /** The period of the rows on show, which go if another one cannot be loaded; empty once they may lack a payment */
  let shown = ''
  /** There may be older ones: the last reply was as long as asked for */
  let more = false
  /** Asks once more for what was asked for last, whatever was picked since */
  let repeat: () => Promise<unknown>
  async function ask(count: number, period = [chosen.start, chosen.end].map((moment) => moment.toISOString())) {
    const [start, end] = period
    repeat = () => ask(count, period)
    const isOther = shown !== `${start}${end}`
    try {
      const asked = paymentservice.getsanddollarcardtransactions(start!, end!, count, AccId)
      sdtransactions.value = await newest(loading.during(asked))
      more = sdtransactions.value.length >= count
      shown = `${start}${end}`
    } catch (error) {
      if (isOther) sdtransactions.value = undefined
      return error
    }
  }
  async function load() {
    const error = await ask(PAGE)
    if (error) await tellQuoted(error)
  }

  async function submit() {
    if (!period.start) period.missing = 'start'
    else if (!period.end) period.missing = 'end'
    if (!period.missing) await load()
  }

  // As long as there may be older rows, each touch of the list asks for more of them, and for twice as many more if the list
  // is scrolled further down than at the touch before.
  let count = PAGE
  let mark = 0
  const loadMore = () => ask((count += MORE))
  function touched(offset: number, range: number) {
    if (!more) return
    void loadMore()
    const down = offset > 0 && offset < range && offset > mark
    if (down) void loadMore()
    if (down || offset < mark) mark = offset
  }

  function cancelled() {
    period.start = period.end = undefined
    startFrom.value = new Date()
  }

  void load()
  listen('settled', () => {
    shown = ''
    void repeat()
  })
  return reactive({ AccNo, period, startFrom, sdtransactions, loading, load, submit, touched, cancelled })
}
