import { computed, reactive } from 'vue'
import { sameId } from '../../../rules/ids'
import { customerservice } from '../../../services/customerservice'
import { eventPage, flurryService } from '../../../services/flurryservice'
import { go, paramsOf, setTitle, stepBack } from '../../../shell/go'
import { loaded } from '../../../shell/screen'
import { fieldErrors } from '../../../ui/fielderrors'
import { activeUser } from '../activeuser'
import { countProblem, onList, type EventChoice } from './selection'

/** An event on the list. `ticked` numbers the ticked ones in the order of the taps, and is 0 for the others. */
interface Listed extends EventChoice {
  ticked: number
}

/** The events of one of a company's channels, with the tickets that the user wants for each. */
export function eventlist() {
  const { ID = '', EventName = '', publicId = '' } = paramsOf('commcustevents')
  const allowed = activeUser(() => stepBack())
  setTitle(EventName || 'Events')

  const { data, ...list } = loaded(async () => {
    await allowed
    const [company, events] = await Promise.all([
      customerservice.commcustdetailsbyidforscanndpay(ID),
      customerservice.getCommcustEvents(ID),
    ])
    flurryService.logEvent(`${company.commCustName}-${EventName}Channel`, eventPage())
    const own = events.filter(({ publicChannelId }) => sameId(publicChannelId, publicId))
    return { company, choices: reactive(own.map((event): Listed => ({ event, count: '', ticked: 0 }))) }
  })
  let ticks = 0
  const selection = computed(() =>
    (data.value?.choices ?? [])
      .filter((choice) => choice.ticked && !countProblem(choice, onList))
      .toSorted((a, b) => a.ticked - b.ticked)
      .map(({ event, count }): EventChoice => ({ event, count })),
  )

  const { errors, check } = fieldErrors(() => ({
    none: data.value?.choices.some(({ ticked }) => ticked) ? '' : 'Please choose an event',
    // one that cannot be had is left out, as long as there is another
    count: !selection.value.length,
  }))

  return reactive({
    ...list,
    ID,
    content: data,
    /** Ticks or unticks an event, and empties its number of tickets. */
    tick: (choice: Listed) => Object.assign(choice, { ticked: choice.ticked ? 0 : ++ticks, count: '' }),
    problemOf: (choice: Listed) =>
      choice.count || (choice.ticked && errors.value) ? countProblem(choice, onList) : '',
    errors,
    selection,
    selected: async () => check() && go('EventDetails', { ID, PublicId: publicId, Jsondata: selection.value }),
  })
}
