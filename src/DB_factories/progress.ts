import type { Id } from '../rules/ids'
import { campaignservice, type CampaignEntry } from '../services/campaignservice'
import type { SurveyEntry } from '../services/customer/surveys'
import { KRAPP } from '../shell/constants'
import { log } from '../shell/log'
import { db_dataprocessfactory, insertion, KRDB, step, tellFailure } from './database'
import type { Step } from './engine'
import { unique } from '../rules/lists'
import { joinOptions } from './options'

const { GetRows, MakeOptions } = db_dataprocessfactory

interface Progress {
  /** Names the stored item on this device */
  uniqueId: string
  name: string
  startDate: string
  endDate: string
  status: number
  receivedDate: string
  /** The credits that a user must hold before each question */
  questionCredits: number
}

interface Question {
  questionId: Id
  question: string
  options: string[]
}

export interface Survey extends Progress {
  surveyId: Id
  triviaQuestionssurvey: SurveyQuestion[]
}
export interface SurveyQuestion extends Question {
  surveyUniqueId: string
  /** How many questions the survey has */
  seqId: number
  /** Where each option leads, as one text: "Next", "End" or the id of a later question */
  setting: string
  surveyId: Id
  /** The question's position, counted from 1 */
  isAnswered: number
}
/** A question read by itself keeps its options as one text, too. */
export type SurveyQuestionRow = Omit<SurveyQuestion, 'options'> & { options: string }

export interface Campaign extends Progress {
  campaignId: Id
  triviaQuestions: TriviaQuestion[]
}
export interface TriviaQuestion extends Question {
  campaignUniqueId: string
  /** The server's number of the question */
  seqId: number
  /** The right option */
  answer: string
  couponId: string
  isAnswered: number
}

/** How the tables of surveys and campaigns name the same things. */
const surveyNames = {
  table: 'Survey',
  questions: 'SurveyQuestion',
  id: 'surveyId',
  owner: 'surveyUniqueId',
  list: 'triviaQuestionssurvey',
} as const
const campaignNames = {
  table: 'Campaign',
  questions: 'TriviaQuestion',
  id: 'campaignId',
  owner: 'campaignUniqueId',
  list: 'triviaQuestions',
} as const

/**
 * Stores the surveys or campaigns that a user has picked, with the questions still to come, each under its id on the
 * server. Statements run in the order of issue, so a read never meets a half-stored survey.
 */
class ProgressStore<Given, Item extends Progress, Asked extends Question> {
  /** The SQL condition for the questions of the item with a given id */
  protected readonly ofOne: string

  constructor(
    protected readonly names: typeof surveyNames | typeof campaignNames,
    private readonly convert: (given: Given) => Item[],
  ) {
    const { table, id, owner } = names
    this.ofOne = `${owner} IN (SELECT uniqueId FROM ${table} WHERE ${id}=?)`
  }

  /** Stores what was picked. Nobody need wait for it. */
  protected pick(given: Given) {
    try {
      for (const item of this.convert(given)) this.store(item)
    } catch (error) {
      log.error('what was picked could not be stored', error)
    }
  }

  /** Stores an item in place of what is left of it from an earlier time. */
  protected store(item: Item) {
    void this.ClearCampaigns((item as Item & Record<string, unknown>)[this.names.id] as Id)
    void this.add(item)
  }

  protected add(item: Item, ...then: Step[]) {
    const { table, questions, list } = this.names
    return KRDB.together(
      insertion(table, [item]),
      insertion(questions, (item as Item & Record<string, unknown>)[list] as Asked[]),
      ...then,
    )
  }

  private async read(id: Id) {
    return GetRows(await KRDB.run<Item>(`SELECT * FROM ${this.names.table} WHERE ${this.names.id}=?`, id))
  }

  protected async questionsOf(uniqueId: string) {
    const sql = `SELECT * FROM ${this.names.questions} WHERE ${this.names.owner}=? ORDER BY rowid`
    const rows = GetRows(await KRDB.run<Asked & { options: string }>(sql, uniqueId))
    return rows.map((row): Asked => ({ ...row, options: MakeOptions(row.options) }))
  }

  /** The item with this id and its remaining questions, or null. */
  async GetCurrentCampaign(id: Id): Promise<Item | null> {
    const [item] = await this.read(id)
    return item ? { ...item, [this.names.list]: await this.questionsOf(item.uniqueId) } : null
  }

  /** Deletes questions that were answered or skipped, and marks their item as begun. */
  RemoveQuestion(id: Id, ...questionIds: Id[]) {
    const { table, questions } = this.names
    return KRDB.together(
      ...questionIds.map((question) =>
        step(`DELETE FROM ${questions} WHERE questionId=? AND ${this.ofOne}`, question, id),
      ),
      step(`UPDATE ${table} SET status=? WHERE ${this.names.id}=?`, KRAPP.CampaignStatus.InProgress, id),
    )
  }

  /** Deletes an item that has ended, with the questions that were never reached. */
  RemoveCampaign(uniqueId: string) {
    const { table, questions, owner } = this.names
    return KRDB.together(
      step(`DELETE FROM ${questions} WHERE ${owner}=?`, uniqueId),
      step(`DELETE FROM ${table} WHERE uniqueId=?`, uniqueId),
    )
  }

  /** Forgets what is stored under this id. */
  ClearCampaigns(id: Id) {
    const { table, questions } = this.names
    return KRDB.together(
      step(`DELETE FROM ${questions} WHERE ${this.ofOne}`, id),
      step(`DELETE FROM ${table} WHERE ${this.names.id}=?`, id),
    )
  }

  async HasCampaigns(id: Id) {
    return (await this.read(id)).length > 0
  }

  async HasCurrentCampaign(id: Id) {
    return (await this.read(id)).some(({ status }) => status === KRAPP.CampaignStatus.InProgress)
  }

  GetAll() {
    return tellFailure(KRDB.run<Item>(`SELECT * FROM ${this.names.table}`).then(GetRows), 'json')
  }

  AddCampaignMissingData(campaignId: Id, questionIds: Id[]) {
    void campaignservice.AddCampaignMissingDataService(campaignId, questionIds)
  }
}

/** The question that was looked up last, in either survey store. */
let lastFound: SurveyQuestionRow | null = null

class SurveyStore<Given> extends ProgressStore<Given, Survey, SurveyQuestion> {
  constructor(convert: (given: Given) => Survey[]) {
    super(surveyNames, convert)
  }

  GCM_AddSurvey(given: Given) {
    this.pick(given)
  }

  /**
   * Stores a survey. One that was begun goes on where it was left, for the price of today and without questions that
   * are no longer asked.
   */
  protected override store(survey: Survey) {
    const { surveyId: id, uniqueId, questionCredits } = survey
    const begun = `SELECT uniqueId FROM Survey WHERE surveyId=? AND status=${KRAPP.CampaignStatus.InProgress}`
    void KRDB.together(
      step(`DELETE FROM SurveyQuestion WHERE ${this.ofOne} AND surveyUniqueId NOT IN (${begun})`, id, id),
      step(`DELETE FROM Survey WHERE surveyId=? AND uniqueId NOT IN (${begun})`, id, id),
      step('UPDATE Survey SET questionCredits=? WHERE surveyId=?', questionCredits, id),
    )
    const asked = 'SELECT questionId FROM SurveyQuestion WHERE surveyUniqueId=?'
    void this.add(
      survey,
      step(
        `DELETE FROM SurveyQuestion WHERE surveyUniqueId IN (${begun}) AND questionId NOT IN (${asked})`,
        id,
        uniqueId,
      ),
      step(`DELETE FROM SurveyQuestion WHERE surveyUniqueId=? AND EXISTS (${begun})`, uniqueId, id),
      step(`DELETE FROM Survey WHERE uniqueId=? AND EXISTS (${begun})`, uniqueId, id),
    )
  }

  /** Forgets all surveys: they belong to whoever used the app until now. */
  ForgetAll() {
    return KRDB.together(step('DELETE FROM SurveyQuestion'), step('DELETE FROM Survey'))
  }

  AddSurvey(survey: Survey) {
    return this.add(survey)
  }

  GettriviaQuestionssurveyByCampaignUniqueID(uniqueId: string) {
    return this.questionsOf(uniqueId)
  }

  private async find(id: Id, column: 'questionId' | 'isAnswered', value: Id) {
    const sql = `SELECT * FROM SurveyQuestion WHERE ${column}=? AND ${this.ofOne} ORDER BY rowid`
    const [found] = GetRows(await KRDB.run<SurveyQuestionRow>(sql, value, id))
    lastFound = found ?? lastFound
    return lastFound
  }

  /** An id that no question of the survey has, such as "Next", gives the question that was looked up last. */
  GetQuestiondataWithrespecttoID(id: Id, questionId: Id) {
    return this.find(id, 'questionId', questionId)
  }

  /** The question at a position, else the one that was looked up last. */
  GetQuestionwith(id: Id, position: Id) {
    return this.find(id, 'isAnswered', position)
  }

  /** Deletes the questions from the first position up to, not including, the last. */
  Getinbetweenquestions(id: Id, first: Id, last: Id) {
    const sql = `DELETE FROM SurveyQuestion WHERE isAnswered>=? AND isAnswered<? AND ${this.ofOne}`
    return KRDB.run(sql, first, last, id)
  }
}

let lastId = 0

/** The fields with which every new item starts. Its id is the time, which no two share. */
function newItem() {
  lastId = Math.max(Date.now(), lastId + 1)
  const time = String(lastId)
  return { uniqueId: time, receivedDate: time, startDate: '', endDate: '', status: KRAPP.CampaignStatus.NotStarted }
}

/** A survey with its questions, or a reply that says why there is none. */
interface SurveyReply {
  survey?: Pick<SurveyEntry['survey'], 'id' | 'surveyName' | 'questionsCredit'> | null
  validQsIds?: SurveyEntry['validQsIds']
}

function surveysOf({ survey, validQsIds = [] }: SurveyReply): Survey[] {
  if (!survey) return []
  const start = newItem()
  return [
    {
      ...start,
      surveyId: survey.id,
      name: survey.surveyName,
      questionCredits: survey.questionsCredit,
      triviaQuestionssurvey: validQsIds.map(({ id, questionText, serveyId, survayOptions }, index) => ({
        surveyUniqueId: start.uniqueId,
        questionId: id,
        question: questionText,
        seqId: validQsIds.length,
        options: survayOptions?.map(({ option }) => option) ?? [],
        setting: joinOptions(survayOptions?.map(({ value }) => value) ?? []),
        surveyId: serveyId,
        isAnswered: index + 1,
      })),
    },
  ]
}

function campaignOf({ campaign, validQsIds = [] }: CampaignEntry): Campaign {
  const start = newItem()
  return {
    ...start,
    campaignId: campaign.id,
    name: campaign.campaignName,
    questionCredits: campaign.questionsCredit,
    // of questions that share a number only the first is asked
    triviaQuestions: unique(validQsIds, 'seqNum').map((question) => ({
      campaignUniqueId: start.uniqueId,
      questionId: question.id,
      question: question.questionText,
      seqId: question.seqNum,
      options: question.options ?? [],
      answer: question.correctAnswer,
      couponId: 'abc',
      isAnswered: 0,
    })),
  }
}

/** The survey on the survey screen, of a company or of the platform. */
export const db_Allglobalsurveyfactory = new SurveyStore(surveysOf)

/** The survey in a company's survey channel. */
export const db_surveyfactory = new SurveyStore((entries: SurveyReply[]) => entries.flatMap(surveysOf))

class CampaignStore extends ProgressStore<CampaignEntry, Campaign, TriviaQuestion> {
  GCM_AddCampaign(entry: CampaignEntry) {
    this.pick(entry)
  }

  AddCampaign(campaign: Campaign) {
    return this.add(campaign)
  }

  GetTriviaQuestionsByCampaignUniqueID(uniqueId: string) {
    return this.questionsOf(uniqueId)
  }
}

/** The campaign that the user plays. */
export const db_campaignfactory = new CampaignStore(campaignNames, (entry) => [campaignOf(entry)])
