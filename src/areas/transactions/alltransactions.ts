import { reactive, ref } from 'vue'
import { clockTime, longDay } from '../../rules/dates'
import { alert } from '../../shell/dialogs'
import { listen } from '../../shell/events'
import { busyWhile, latest } from '../../shell/screen'
import { pagedList } from '../../ui/pagedlist'
import { describe } from './cards'
import { choosePeriod, chooseVal, combined, holdPeriod, periodName } from './combined'
import { secondsOf, type Row } from './lists'

const dateOf = (row: Row) => new Date(secondsOf(row) * 1000)

/** Transactions of every kind by day, in a period that can be chosen. */
export function alltransactions() {
  const newestList = latest()
  const newestChoice = latest()
  const choosing = busyWhile()
  /** The period that the picker shows, and the one that the list was loaded for */
  const period = ref('')
  let shown = ''

  const list = pagedList<Row, 'all'>({
    limit: Infinity,
    async request() {
      const { count, rows } = await newestList(combined(shown))
      shown = count
      // the picker keeps what is being chosen meanwhile
      if (!choosing.on) period.value = count
      return rows
    },
  })
  async function selectedvalues(count: string) {
    try {
      holdPeriod(await newestChoice(choosing.during(choosePeriod(count))))
    } catch {
      period.value = shown
      // a payment that has ended meanwhile has made the list on show old; else it is held, and asks for nothing
      void list.again()
      return alert(`"${periodName(count)}" could not be loaded. Please try again.`)
    }
    await list.open('all')
  }

  void list.open('all')
  listen('settled', () => void (choosing.on ? selectedvalues(period.value) : list.again()))
  return reactive({
    list,
    period,
    choices: chooseVal.map(({ Value, count }) => ({ text: Value, value: count })),
    choosing,
    selectedvalues,
    dayOf: (row: Row) => longDay(dateOf(row)) || 'Without a date',
    card: (row: Row) => ({ ...describe(row), when: clockTime(dateOf(row)) }),
  })
}
