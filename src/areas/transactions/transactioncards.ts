/*
 * Shows single transactions as cards. The name of the current state picks an entry of `screens`,
 * which reads the parameters and supplies the title, the request for the rows and the options for
 * `describe`. The paged list runs that request, and `card` turns one row at a time into what is
 * shown, depending on whether the screen already names the other party.
 */
import { reactive, ref } from 'vue'
import { receivedDay, receivedTime } from '../../rules/dates'
import { listen } from '../../shell/events'
import { current, paramsOf, setTitle } from '../../shell/go'
import type { StateName } from '../../shell/states'
import { pagedList } from '../../ui/pagedlist'
import { describe, type CardOptions } from './cards'
import { companyKindOf, historyOf, kindOf, ordered, type History } from './kinds'
import { partyId, secondsOf, type Row } from './lists'

interface Settings {
  /** True if all transactions are with the company or person whom the screen names */
  isOfOne?: true
  title?: string
  /** The heading above the cards */
  name?: string
  ask: () => Promise<History>
  cards?: CardOptions
}

const screens: { [K in StateName]?: () => Settings } = {
  mytransactions() {
    const kind = kindOf(paramsOf('mytransactions').type)
    return { title: kind?.label, ask: () => historyOf(kind), cards: { kind: kind?.card } }
  },
  custtransactions() {
    const { ID = '', custName, type } = paramsOf('custtransactions')
    const kind = kindOf(type)
    // The ID comes from a tap in the list of parties, which made it with `partyId` too, so the two
    // can be compared exactly. A kind without a `listed` test shows all rows of that party.
    const isListed = (row: Row) => partyId(row, kind!.party!) === ID && (kind!.listed?.(row) ?? true)
    return {
      isOfOne: true,
      name: custName,
      async ask() {
        const { rows, missing } = await historyOf(kind)
        return { rows: rows.filter(isListed), missing }
      },
      cards: { kind: kind?.card },
    }
  },
  commcusttransactiondetails() {
    const { type, ID = '', Name } = paramsOf('commcusttransactiondetails')
    const kind = companyKindOf(type)
    return {
      isOfOne: true,
      title: `${Name} ${type} Transactions`,
      // A company's list is requested directly instead of through `historyOf`, so it is put in
      // order here.
      ask: async () => ({ rows: ordered(await kind!.own.list(ID), kind!) }),
      cards: { kind: kind?.card, complete: true },
    }
  },
  companytransactionDetails() {
    const { type, ID = '', EnduserId = '', enduserName } = paramsOf('companytransactionDetails')
    const kind = companyKindOf(type)
    const isPayer = (row: Row) => partyId(row, kind!.payer) === EnduserId
    return {
      isOfOne: true,
      title: `${enduserName} Transactions`,
      // The reply covers everybody's transactions with the company, so those of one payer are
      // picked out before they are ordered.
      ask: async () => ({ rows: ordered((await kind!.everybody.list(ID)).filter(isPayer), kind!) }),
      cards: { kind: kind?.card, complete: true, admin: true },
    }
  },
}

/** Transactions of one kind, each with all that is known of it. */
export function transactioncards() {
  const { isOfOne, title, name, ask, cards } = screens[current.name as StateName]!()
  if (title) setTitle(title)
  const missing = ref<string>()
  // The request brings all rows at once, so there is no limit at which a further page would be
  // asked for.
  const list = pagedList<Row, 'all'>({
    limit: Infinity,
    async request() {
      const found = await ask()
      // Set on each load, so a reply that lacks nothing clears what an earlier one reported.
      missing.value = found.missing
      return found.rows
    },
  })
  const load = () => list.open('all')
  void load()
  listen('settled', list.again)
  return reactive({
    list,
    load,
    name,
    missing,
    card(row: Row) {
      // the title of the screen names their kind
      const { kind, ...card } = describe(row, cards)
      const time = receivedTime(secondsOf(row))
      const day = receivedDay(secondsOf(row))
      // Where the heading would repeat what the screen says, the day takes its place. Without a
      // day the card keeps its heading and the full time.
      if (!day || !(isOfOne || card.whom === kind)) return { ...card, when: time }
      // This relies on `time` starting with `day` and one separator: after a day of 10 characters
      // the rest starts at index 11.
      return { ...card, whom: day, when: time.slice(day.length + 1) }
    },
  })
}
