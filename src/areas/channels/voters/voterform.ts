import { computed, reactive, ref } from 'vue'
import { receivedTime, yearsSince } from '../../../rules/dates'
import { sameId } from '../../../rules/ids'
import { unique } from '../../../rules/lists'
import { eventPage, flurryService } from '../../../services/flurryservice'
import {
  voterinfoservice,
  type GlobalAnswer,
  type PersonalAnswer,
  type StoredVoterRecord,
  type VoterFormField,
} from '../../../services/voterinfoservice'
import { alert } from '../../../shell/dialogs'
import { raise } from '../../../shell/events'
import { changeText } from '../../../shell/failures'
import { current, kept, paramsOf, setTitle, stepBack } from '../../../shell/go'
import { homePlace } from '../../../shell/position'
import { loaded, once, pause, whileOpen } from '../../../shell/screen'
import { endUserId } from '../../../shell/session'
import { nextOnShow } from '../../../shell/settle'
import { placeOnShow } from '../../../shell/trail'
import { pickDate } from '../../../ui/pickdate'
import { answered, entryOf, filled, personalFields } from './fields'

declare module '../../../shell/events' {
  interface AppEvents {
    /** A voter was saved, or may have been: a list of voters that is on show is old */
    voterSaved: undefined
  }
}

/** Tells what became of a voter. A list that is on show by then is loaded anew first, or they might be added again. */
async function tell(text: string) {
  await Promise.race([raise('voterSaved'), nextOnShow()])
  await alert(text)
}

const homeQuestions = {
  take: 'Are you sure you want to use Current GPS location as Home location?',
  leave: 'Are you sure you want to add new GPS Location?',
}

interface Form {
  /** 1: the person, 2: the questions */
  page: 1 | 2
  editing: boolean
  personal: VoterFormField[]
  questions: VoterFormField[]
  /** The record on the server, if there is one yet */
  stored?: Pick<StoredVoterRecord, 'id' | 'designatedEndUserName' | 'createdDtTime'>
  /** What the server holds of the person */
  Personal: PersonalAnswer[]
}

const inOrder = (fields: VoterFormField[]) => unique(fields.map(entryOf), 'name')
const lastFirst = (fields: VoterFormField[]) => unique(fields.map(entryOf).reverse(), 'name')

/**
 * The form of one voter, on two pages. A new voter is filed with the first page, and the answers are added with the
 * second. A stored one can be read, and changed as a whole.
 */
export function voterform() {
  const params = paramsOf('votereditform')
  const { SearchName = '', QuestionId = '', CommcustId = '', PrivateChannelId = '', QuestionnaireName = '' } = params
  const isNew = current.name === 'voterformdetails'
  const questionnaire = params.FormOBJ?.find(({ id }) => sameId(id, QuestionId))
  const questions = questionnaire?.questionData ?? []
  const here = whileOpen()

  // a step back continues with the stored voter, so that the same person is not filed twice
  const form = kept('form', () =>
    reactive<Form>({
      page: 1,
      editing: isNew,
      personal: filled(personalFields),
      questions: filled(questions),
      Personal: [],
    }),
  )
  const send = kept('send', () => once((request: () => Promise<unknown>) => request()))

  const { data: _, ...record } = loaded(async () => {
    if (form.editing) return
    const { data } = await voterinfoservice.getsearchrecordswtrquestonareid(SearchName)
    const { submitForm, ...stored } = data[0]!
    if (form.editing) return
    const { Personal, Global } = submitForm?.[0] ?? {}
    Object.assign(form, { stored, personal: filled(personalFields, Personal), questions: filled(questions, Global) })
  })

  // --- what is still to be answered
  const tried = ref(false)
  const missing = computed(() =>
    [...form.personal, ...(form.page === 2 ? form.questions : [])].filter(
      (field) => field.required && !answered(field),
    ),
  )
  /** Sends a form without missing answers, one request at a time. Failures are told even if the user has left. */
  const sendComplete = (request: () => Promise<unknown>) =>
    send(async () => {
      tried.value = missing.value.length > 0
      if (tried.value) return
      await request().catch((error: unknown) => {
        const perhaps = form.stored
          ? 'The voter may have been saved all the same.'
          : 'The voter may be in the list already: please look there before you save again.'
        return tell(changeText(error, perhaps, 'The voter was not saved. Please try again.'))
      })
    })

  const body = (Personal: PersonalAnswer[], Global: GlobalAnswer[]) => ({
    id: form.stored?.id,
    designatedEndUserId: endUserId()!,
    commCustId: CommcustId,
    questionaryId: QuestionId,
    privateChannelId: PrivateChannelId,
    submitForm: [{ Personal, Global }] as StoredVoterRecord['submitForm'],
  })

  async function savePerson() {
    const whole = body(lastFirst(form.personal), lastFirst(form.questions))
    if (form.stored) {
      await voterinfoservice.PVMUpdatedataform(whole)
      form.Personal = whole.submitForm[0].Personal
    } else {
      const { submitForm, ...stored } = await voterinfoservice.PVMPostdataNewform(whole)
      Object.assign(form, { stored, Personal: submitForm[0].Personal })
    }
    form.page = 2
    if (placeOnShow().kept.form !== form)
      await tell('The voter whose form you have left is on the list now, without answers.')
  }

  async function submitform() {
    const { opened } = current
    const { message } = isNew
      ? await voterinfoservice.PVMNewUpdatedataform(body(unique(form.Personal, 'name'), inOrder(form.questions)))
      : await voterinfoservice.PVMUpdatedataform(body(lastFirst(form.personal), lastFirst(form.questions)))
    await tell(message || 'The voter is saved.')
    if (current.opened !== opened) return
    stepBack()
    // a further tap must not send it again while the list opens
    await pause(500)
  }

  function next() {
    if (form.page === 2) return sendComplete(submitform)
    if (isNew) return sendComplete(savePerson)
    form.page = 2
  }

  // --- answers that are not typed
  async function calender(field: VoterFormField) {
    const isBirthday = form.personal.includes(field)
    const today = new Date()
    const [last, initial] = isBirthday
      ? [today, new Date(1985, 0, 1)]
      : [new Date(today.getFullYear() + 10, 11, 31), today]
    const day = await here(pickDate(field.label.trim(), new Date(1900, 0, 1), last, initial))
    if (!day) return
    field.value = [day.getDate(), day.getMonth() + 1, day.getFullYear()].join('/')
    if (isBirthday) field.age = yearsSince(day)
  }

  const { locating, notice, change } = homePlace()
  const sameasGPS = once(async (field: VoterFormField, ticked: boolean) => {
    // companies may ask for other places than the home
    const take = `Are you sure you want to answer "${field.label.trim()}" with your current GPS location?`
    const questions = { ...homeQuestions, ...(!form.personal.includes(field) && { take }) }
    field.value = (await change(ticked, questions)) ?? field.value
  })

  setTitle(QuestionnaireName)
  if (isNew) flurryService.logEvent('VoterChannelForm', eventPage())
  return reactive({
    ...record,
    form,
    isNew,
    hasQuestions: !!questionnaire,
    /** When the record was made; some servers send a text instead of a time */
    made: computed(() => {
      const { createdDtTime: time } = form.stored ?? {}
      return receivedTime(Number(time)) || time
    }),
    missing: computed(() => (tried.value ? missing.value : [])),
    send,
    next,
    previous: () => (form.page = 1),
    editpage: () => (form.editing = true),
    calender,
    sameasGPS,
    locating,
    notice,
  })
}
