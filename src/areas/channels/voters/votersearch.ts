import { computed, reactive } from 'vue'
import { sameId, type Id } from '../../../rules/ids'
import { groupBy } from '../../../rules/lists'
import { eventPage, flurryService } from '../../../services/flurryservice'
import { voterinfoservice, type StoredVoterRecord } from '../../../services/voterinfoservice'
import { listen } from '../../../shell/events'
import { go, kept, paramsOf, setTitle } from '../../../shell/go'
import { log } from '../../../shell/log'
import { pagedList } from '../../../ui/pagedlist'

interface VoterSearchRow {
  id: Id
  searchmobilenumber: string
  /** Last and first name, with two blanks between them */
  searchLastNameFirstName: string
}

function rowOf({ id, submitForm }: StoredVoterRecord): VoterSearchRow {
  const personal = submitForm?.[0]?.Personal ?? []
  const { firstname, lastname, mobilenumber } = Object.fromEntries(personal.map(({ name, value }) => [name, value]))
  return {
    id,
    searchmobilenumber: String(mobilenumber ?? ''),
    searchLastNameFirstName: [lastname, firstname].filter(Boolean).join('  '),
  }
}

const initial = ({ searchLastNameFirstName }: VoterSearchRow) => searchLastNameFirstName.charAt(0)
const digits = (text: string) => text.replace(/\D/g, '')

/** Sorts rows into one group for each first letter; capital and small letters have groups of their own. */
const grouped = (rows: VoterSearchRow[]) =>
  [...groupBy(rows, initial)].sort(([a], [b]) => a.localeCompare(b)).flatMap(([, group]) => group)

/** Those whose names begin with a letter between two others, or with one of these. */
const startsWithLetter = (rows: VoterSearchRow[], from: string, to: string) =>
  rows.filter((row) => {
    const letter = initial(row).toLowerCase()
    return letter >= from && letter <= to
  })

/** The names that hold every word, in any order. */
function named(rows: VoterSearchRow[], text: string) {
  const words = text.toLowerCase().split(/\s+/)
  return rows.filter(({ searchLastNameFirstName }) => {
    const name = searchLastNameFirstName.toLowerCase()
    return words.every((word) => name.includes(word))
  })
}

/** The voters who have answered one questionnaire. */
export function votersearch() {
  const { Qname = '', ID = '', JSONOBJ, Commcustid = '', PrivatechannelId = '' } = paramsOf('votersearch')
  // a step back from a voter finds the same search results
  const view = kept('view', () => reactive({ by: 'name' as 'name' | 'number', term: '', range: '' }))
  let questionnaire = JSONOBJ

  /** The questions may have changed since the questionnaire was chosen. */
  async function refreshQuestions() {
    try {
      const all = await voterinfoservice.getListquestionaries(Commcustid, PrivatechannelId)
      const fresh = all.filter(({ id }) => sameId(id, ID))
      if (fresh.length) questionnaire = fresh
    } catch {
      log.warn('the questionnaire could not be refreshed')
    }
  }

  const term = computed(() => view.term.trim())
  const list = pagedList({
    // the list waits for the questions: saving with old ones would lose the answers to new ones
    request: async () => {
      const [records] = await Promise.all([
        voterinfoservice.getallrecordswtrquestionareid(Commcustid, PrivatechannelId, ID),
        refreshQuestions(),
      ])
      return records.map(rowOf)
    },
    limit: Infinity,
    arrange(rows) {
      if (term.value)
        return view.by === 'name'
          ? named(rows, term.value)
          : rows.filter(({ searchmobilenumber }) => digits(searchmobilenumber).includes(digits(term.value)))
      const [from, to] = view.range.split('-')
      return from && to ? startsWithLetter(rows, from, to) : grouped(rows)
    },
  })

  const search = (text: string) => Object.assign(view, { term: text, range: '' })
  const form = () => ({
    QuestionId: ID,
    FormOBJ: questionnaire ?? [],
    CommcustId: Commcustid,
    PrivateChannelId: PrivatechannelId,
    QuestionnaireName: Qname,
  })

  setTitle(Qname)
  flurryService.logEvent('VoterChannelForm-Search', eventPage())
  void list.open(true)
  listen('voterSaved', () => list.open(true))
  return reactive({
    list,
    view,
    emptyText: computed(() => (term.value || view.range ? 'No voter found' : 'No voters yet')),
    headingOf: (row: VoterSearchRow) => (term.value || view.range ? '' : initial(row)),
    /** Searches all voters again. */
    search,
    activateLetter(range: string) {
      Object.assign(view, { term: '', range })
    },
    searchBy(by: typeof view.by) {
      Object.assign(view, { term: '', by })
    },
    voterdetails: ({ id }: VoterSearchRow) => go('votereditform', { ...form(), SearchName: id }),
    voternewform() {
      // ends the search, so that the new voter is on the list afterwards
      search('')
      return go('voterformdetails', form())
    },
  })
}
