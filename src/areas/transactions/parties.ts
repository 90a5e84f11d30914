/*
 * Lists whom the transactions of a screen are with. The name of the current state picks an entry
 * of `screens`, which reads the parameters and tells how to ask for the rows, by which party to
 * group them and what a tap opens. The rows are loaded, grouped into senders and loaded again
 * after a 'settled' event.
 */
import { reactive } from 'vue'
import { sameId } from '../../rules/ids'
import { countedBy, sendersOf, type Sender } from '../../rules/lists'
import { listen } from '../../shell/events'
import { current, go, paramsOf, setTitle } from '../../shell/go'
import { loaded } from '../../shell/screen'
import type { StateName } from '../../shell/states'
import { companyKindOf, historyOf, kindOf, labelOf, type History } from './kinds'
import { has, partyId, type Party, type Row } from './lists'

interface Settings {
  title?: string
  ask: () => Promise<History>
  party?: Party
  byName?: true
  open: (party: Sender, rows: Row[]) => unknown
}

const labels: Party = { id: 'labelName', name: 'labelName', none: 'Without a label' }

const screens: { [K in StateName]?: () => Settings } = {
  mytransactions() {
    const { type } = paramsOf('mytransactions')
    const kind = kindOf(type)
    return {
      title: kind?.label,
      ask: () => historyOf(kind),
      party: kind?.party,
      open: ({ id: ID, name: custName }) => go('custtransactions', { ID, custName, type }),
    }
  },
  companytransactions() {
    const { type = '', ID = '' } = paramsOf('companytransactions')
    const kind = companyKindOf(type)
    return {
      title: labelOf(type),
      // The kind is used inside the async function, so with an unknown type the request fails, not
      // the opening of the screen.
      ask: async () => ({ rows: await kind!.everybody.list(ID) }),
      party: kind?.payer,
      byName: true,
      open: ({ id: EnduserId, name: enduserName }) =>
        go('companytransactionDetails', { EnduserId, enduserName, type, ID }),
    }
  },
  donatecusttransactions() {
    const { ID } = paramsOf('donatecusttransactions')
    return {
      async ask() {
        const { rows } = await historyOf(kindOf('Donate'))
        // The history is asked for by kind alone, so the donations to this one ID are picked out
        // here.
        return { rows: rows.filter(({ commCustId }) => sameId(commCustId, ID)) }
      },
      party: labels,
      // A sender is made from at least one row, so there is a first one, and after the filter
      // above they all belong to the same ID.
      open: ({ name: LabelName }, [first]) =>
        go('custtransactions', { ID, custName: first!.commCustName, type: 'Donate', LabelName }),
    }
  },
}

/** One row for each company, person or label that transactions are with. */
export function parties() {
  // Only the states with an entry in `screens` may open this; for another one the call throws.
  const { title, ask, party, byName, open } = screens[current.name as StateName]!()
  if (title) setTitle(title)
  const { data, ...rest } = loaded(async () => {
    const { rows, missing } = await ask()
    const { name, none } = party!
    // A party with a word for the nameless keeps all its rows, so a donation with an empty
    // `labelName` is listed under 'Without a label'.
    const named = none ? rows : rows.filter(has(name))
    const senders = (byName ? sendersOf : countedBy)(named, (row) => ({
      id: partyId(row, party!),
      name: String(row[name] || none || 'Without a name'),
    }))
    return { rows, senders, missing }
  })
  listen('settled', rest.load)
  return reactive({ data, ...rest, open: (sender: Sender) => open(sender, data.value!.rows) })
}
