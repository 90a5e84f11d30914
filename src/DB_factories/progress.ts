import type { Id } from '../rules/ids'
import { campaignservice, type CampaignEntry } from '../services/campaignservice'
import type { SurveyEntry } from '../services/customer/surveys'
import { KRAPP } from '../shell/constants'
import { log } from '../shell/log'
import { preferences } from '../shell/preferences'
import { db_dataprocessfactory, insertion, KRDB, step, tellFailure } from './database'
import { joinOptions } from './options'

const { GetRows, MakeOptions } = db_dataprocessfactory

declare module '../shell/preferences' {
  interface Preferences {
    /** Which stored survey or campaign each of the three answering screens works on */
    SurveyOpen: string
    ChannelSurveyOpen: string
    CampaignOpen: string
    /** The one that a link led away from, and the company whose screen comes back to it */
    SurveyToResume: string
    ChannelSurveyToResume: string
    CampaignToResume: string
  }
}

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
 * What a user is in the middle of answering, with the questions still to come. Several may be stored; the operations
 * see only the open one. Statements run in the order of issue, so a read never meets a half-stored survey.
 */
class ProgressStore<Given, Item extends Progress, Asked extends Question> {
  /** Another one was picked since a link led away from the screen */
  private picked = false

  constructor(
    private readonly screen: 'Survey' | 'ChannelSurvey' | 'Campaign',
    protected readonly names: typeof surveyNames | typeof campaignNames,
    private readonly convert: (given: Given) => Item[],
  ) {}

  protected get open() {
    return preferences[`${this.screen}Open`] ?? ''
  }
  protected set open(uniqueId: string) {
    preferences[`${this.screen}Open`] = uniqueId
  }

  /** Stores what was picked and opens it, the first one of several. Nobody need wait for it. */
  protected pick(given: Given) {
    // whatever becomes of the new one, no older one shows in its place
    this.open = ''
    this.picked = true
    try {
      for (const item of this.convert(given).toReversed()) void this.add(item)
    } catch (error) {
      log.error('what was picked could not be stored', error)
    }
  }

  /** Stores one in place of what is left of it from an earlier time, and opens it. */
  protected add(item: Item) {
    const { table, questions, id, owner, list } = this.names
    const fields = item as Item & Record<string, unknown>
    this.open = item.uniqueId
    return KRDB.together(
      step(`DELETE FROM ${questions} WHERE ${owner} IN (SELECT uniqueId FROM ${table} WHERE ${id}=?)`, fields[id]),
      step(`DELETE FROM ${table} WHERE ${id}=?`, fields[id]),
      insertion(table, [item]),
      insertion(questions, fields[list] as Asked[]),
    )
  }

  private async read() {
    return GetRows(await KRDB.run<Item>(`SELECT * FROM ${this.names.table} WHERE uniqueId=?`, this.open))
  }

  protected async questionsOf(uniqueId: string) {
    const sql = `SELECT * FROM ${this.names.questions} WHERE ${this.names.owner}=? ORDER BY rowid`
    const rows = GetRows(await KRDB.run<Asked & { options: string }>(sql, uniqueId))
    return rows.map((row): Asked => ({ ...row, options: MakeOptions(row.options) }))
  }

  /** The open one with its remaining questions, or null. */
  async GetCurrentCampaign(): Promise<Item | null> {
    const [item] = await this.read()
    const questions = item && (await this.questionsOf(item.uniqueId).catch(() => undefined))
    return questions ? { ...item, [this.names.list]: questions } : null
  }

  /**
   * To be called when a link leads out of the screen: what is open is what the user comes back to. `company` is the one
   * that the screen was opened for, so that no other company's screen takes it up.
   */
  LeaveCampaign(company: Id = '') {
    preferences[`${this.screen}ToResume`] = `${this.open} ${company}`
    this.picked = false
  }

  /** Opens again what a link led away from. Null when nothing is left of it, or when another one was picked since. */
  async ResumeCampaign(company: Id = '') {
    const marker = preferences[`${this.screen}ToResume`] ?? ''
    const [left] = marker.split(' ', 1)
    const { picked } = this
    this.picked = false
    if (picked || !left || marker !== `${left} ${company}`) return null
    this.open = left
    return this.GetCurrentCampaign()
  }

  RemoveQuestion(questionId: Id) {
    const { questions, owner } = this.names
    return KRDB.run(`DELETE FROM ${questions} WHERE questionId=? AND ${owner}=?`, questionId, this.open)
  }

  /** Ends it, with the questions that were never reached. */
  RemoveCampaign(uniqueId: string) {
    const { table, questions, owner } = this.names
    return KRDB.together(
      step(`DELETE FROM ${questions} WHERE ${owner}=?`, uniqueId),
      step(`DELETE FROM ${table} WHERE uniqueId=?`, uniqueId),
    )
  }

  ClearCampaigns() {
    return this.RemoveCampaign(this.open)
  }

  async HasCampaigns() {
    return (await this.read()).length > 0
  }

  async HasCurrentCampaign() {
    return (await this.read()).some(({ status }) => status === KRAPP.CampaginStatus.InProgress)
  }

  GetAll() {
    return tellFailure(this.read(), 'json')
  }

  AddCampaignMissingData(campaignId: Id, questionIds: Id[]) {
    void campaignservice.AddCampaignMissingDataService(campaignId, questionIds)
  }
}

/** The question that was looked up last, in either survey store. */
let lastFound: SurveyQuestionRow | null = null

class SurveyStore<Given> extends ProgressStore<Given, Survey, SurveyQuestion> {
  constructor(screen: 'Survey' | 'ChannelSurvey', convert: (given: Given) => Survey[]) {
    super(screen, surveyNames, convert)
  }

  GCM_AddSurvey(given: Given) {
    this.pick(given)
  }

  AddSurvey(survey: Survey) {
    return this.add(survey)
  }

  GettriviaQuestionssurveyByCampaignUniqueID(uniqueId: string) {
    return this.questionsOf(uniqueId)
  }

  private async find(column: 'questionId' | 'isAnswered', value: Id) {
    const sql = `SELECT * FROM SurveyQuestion WHERE ${column}=? AND surveyUniqueId=? ORDER BY rowid`
    const [found] = GetRows(await KRDB.run<SurveyQuestionRow>(sql, value, this.open))
    lastFound = found ?? lastFound
    return lastFound
  }

  /** An id that no question has, such as "Next", gives the question that was looked up last. */
  GetQuestiondataWithrespecttoID(questionId: Id) {
    return this.find('questionId', questionId)
  }

  /** The question at a position, else the one that was looked up last. */
  GetQuestionwith(position: Id) {
    return this.find('isAnswered', position)
  }

  /** Deletes the questions from the first position up to, not including, the last. */
  Getinbetweenquestions(first: Id, last: Id) {
    const sql = 'DELETE FROM SurveyQuestion WHERE isAnswered>=? AND isAnswered<? AND surveyUniqueId=?'
    return KRDB.run(sql, first, last, this.open)
  }
}

let lastId = 0

/** What every new one starts with. It is named by its time, which no two share. */
function begun() {
  lastId = Math.max(Date.now(), lastId + 1)
  const time = String(lastId)
  return { uniqueId: time, receivedDate: time, startDate: '', endDate: '', status: KRAPP.CampaginStatus.NotStarted }
}

/** A survey with its questions, or a reply that says why there is none. */
interface SurveyReply {
  survey?: Pick<SurveyEntry['survey'], 'id' | 'surveyName' | 'questionsCredit'> | null
  validQsIds?: SurveyEntry['validQsIds']
}

function surveysOf({ survey, validQsIds = [] }: SurveyReply): Survey[] {
  if (!survey) return []
  const start = begun()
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

function campaignOf({ campaign, validQsIds }: CampaignEntry): Campaign {
  const start = begun()
  return {
    ...start,
    campaignId: campaign.id,
    name: campaign.campaignName,
    questionCredits: campaign.questionsCredit,
    triviaQuestions: validQsIds.map((question) => ({
      campaignUniqueId: start.uniqueId,
      questionId: question.id,
      question: question.questionText,
      seqId: question.seqNum,
      options: question.options,
      answer: question.correctAnswer,
      couponId: 'abc',
      isAnswered: 0,
    })),
  }
}

/** The survey on the survey screen, of a company or of the platform. */
export const db_Allglobalsurveyfactory = new SurveyStore('Survey', surveysOf)

/** The survey in a company's survey channel. */
export const db_surveyfactory = new SurveyStore('ChannelSurvey', (entries: SurveyReply[]) => entries.flatMap(surveysOf))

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
export const db_campaignfactory = new CampaignStore('Campaign', campaignNames, (entry) => [campaignOf(entry)])
