import { db_Allglobalsurveyfactory, db_campaignfactory, db_surveyfactory } from '../../DB_factories/progress'
import type { SurveyQuestion, TriviaQuestion } from '../../DB_factories/progress'
import { sameId, type Id } from '../../rules/ids'
import { fillText } from '../../rules/texts'
import { campaignservice, type AwardedCoupon, type CampaignEntry } from '../../services/campaignservice'
import type { SurveyEntry } from '../../services/customer/surveys'
import { customerservice } from '../../services/customerservice'
import type { Envelope } from '../../services/records'
import { context } from '../../shell/context'
import { alert } from '../../shell/dialogs'
import { current, goBackTo, paramsOf, stepBack } from '../../shell/go'
import { goHome } from '../../shell/home'
import { preferences } from '../../shell/preferences'
import { endUserId, user } from '../../shell/session'
import { serverText } from '../../shell/texts'
import { placesBehind } from '../../shell/trail'
import { prepareLeaving } from './back'

declare module '../../shell/context' {
  interface AppContext {
    /** The campaign that was picked */
    campaignsdata: CampaignEntry | undefined
  }
}
declare module '../../shell/preferences' {
  interface Preferences {
    /** The rules of the campaign or survey that was begun last */
    CampaignStatusMsglocal: string
  }
}

export type Question = SurveyQuestion | TriviaQuestion

/** A campaign or survey that is being answered, with the questions still to come. */
export interface Progress {
  id: Id
  uniqueId: string
  name: string
  status: number
  /** What one answer costs */
  questionCredits: number
  questions: Question[]
}

export interface Texts {
  rules: string
  welcome: string
  closing: string
  /** Shown to users who are short of credits */
  credits: string
}

export interface Answer {
  about: Progress
  question: Question
  answerText: string
  /** Where the answer leads: "Next", "End" or the id of a question */
  optionStatus: string
}

interface Found {
  progress: Progress | undefined
  texts: Texts | undefined
}

/** The requests and the storage of one kind of entry. */
interface Source<Entry> {
  ask: () => Promise<Envelope<Entry>>
  idOf: (entry: Entry) => Id
  store: (entry: Entry) => void
  read: (id: Id) => Promise<Progress | undefined>
  textsOf: (entry: Entry) => Texts
}

/**
 * Finds the entry that the screen was opened for. If it was not handed over, as after a reload of the app, it is loaded
 * and stored as if it had been picked.
 */
async function find<Entry extends object>(
  source: Source<Entry>,
  given: Entry | undefined,
  wanted?: Id,
): Promise<Found> {
  const id = wanted ?? (given && source.idOf(given))
  if (id === undefined) return { progress: undefined, texts: undefined }
  const meant = (entry: Entry) => sameId(source.idOf(entry), id)
  let entry = given && meant(given) ? given : undefined
  if (!entry) {
    entry = (await source.ask()).data.find(meant)
    if (entry) source.store(entry)
  }
  const progress = await source.read(id).catch((error: unknown) => {
    void alert('Getting error while getting campaigns')
    throw error
  })
  return { progress, texts: entry && source.textsOf(entry) }
}

const DAY = 86_400

const campaigns: Source<CampaignEntry> = {
  ask: () => campaignservice.getAllCampaignsData(user()!.id),
  idOf: ({ campaign }) => campaign.id,
  store: (entry) => db_campaignfactory.GCM_AddCampaign(entry),
  async read(id) {
    const stored = await db_campaignfactory.GetCurrentCampaign(id)
    return stored ? { ...stored, id, questions: stored.triviaQuestions } : undefined
  },
  textsOf({ campaign }) {
    const days = Math.floor((campaign.campaignEndDtTime - Math.floor(Date.now() / 1000)) / DAY)
    return {
      rules: campaign.campaignRules,
      welcome: campaign.optInMessage,
      closing:
        days > 0
          ? fillText(campaign.optOutMessage, {
              $DAYS: String(days),
              $QUESTIONPERDAY: String(campaign.questionsPerDay ?? ''),
            })
          : campaign.campaignEndDayMsg,
      credits: campaign.campaignCreditMsg,
    }
  },
}

const surveysIn = (
  db: typeof db_Allglobalsurveyfactory | typeof db_surveyfactory,
  store: (entry: SurveyEntry) => void,
): Source<SurveyEntry> => ({
  ask: () => customerservice.getSurveycampaigndata(endUserId()!),
  idOf: ({ survey }) => survey.id,
  store,
  async read(id) {
    const stored = await db.GetCurrentCampaign(id)
    return stored ? { ...stored, id, questions: stored.triviaQuestionssurvey } : undefined
  },
  textsOf: ({ survey }) => ({
    rules: survey.surveyRules,
    welcome: survey.surveyWelcomeMessage,
    closing: survey.surveyEndMessage,
    credits: survey.surveyCreditMsg,
  }),
})
const surveys = surveysIn(db_Allglobalsurveyfactory, (entry) => db_Allglobalsurveyfactory.GCM_AddSurvey(entry))
const channelSurveys = surveysIn(db_surveyfactory, (entry) => db_surveyfactory.GCM_AddSurvey([entry]))

const device = () => context.DeviceInfo?.uuid

const answerSurvey =
  (company: () => Id | undefined) =>
  ({ about, question, answerText, optionStatus }: Answer) =>
    campaignservice.ValidateSurveyAnswer({
      surveyId: about.id,
      questionId: question.questionId,
      endUserId: endUserId()!,
      answerText,
      optionStatus,
      commCustId: company() ?? '',
      uuid: device() ?? '',
      isAnswered: 'yes',
    })

const noSurvey = () => serverText('NoSurveyMsg', 'There is no survey for you right now.')

/** What differs between the three answering screens. */
export interface Kind {
  /** "Campaigns" in "Welcome to … Campaigns", and the text of the button that starts it */
  what: string
  start: string
  find: () => Promise<Found>
  /** Where its questions are stored */
  db: Pick<typeof db_campaignfactory, 'RemoveQuestion' | 'RemoveCampaign'>
  answer: (answer: Answer) => Promise<Envelope<AwardedCoupon>>
  /** Puts a won coupon among the user's */
  record: (coupon: AwardedCoupon) => Promise<void>
  /** Tells the server which questions of a survey were skipped, and that it has ended */
  skipped?: (id: Id, questions: Id[]) => unknown
  ended?: (id: Id) => unknown
  /** The text if there is nothing to answer */
  nothing: (texts: Texts | undefined) => string | Promise<string>
  /**
   * A game tells right from wrong, always wins a scratch card, asks for credits in a dialog, and goes on showing its
   * rules when all is answered. Its texts hold markup.
   */
  game?: true
  /** After an answer that could not be sent, the next question follows */
  passesFailures?: true
  renewsToken?: true
  /** Maps show where the device was when the screen opened */
  keepsPosition?: true
  /** Leads suspended users away */
  leave: () => unknown
  /** Loads the text that is asked before the screen is left */
  prepareLeaving?: () => unknown
}

const twoStepsBack = () => (placesBehind() < 2 ? goHome() : stepBack(2))

export const kinds: Record<'campaigns' | 'globalsurvey' | 'serveychannel', Kind> = {
  campaigns: {
    what: 'Campaigns',
    start: 'Start Campaign',
    find: () => find(campaigns, context.campaignsdata, paramsOf('campaigns').campaignId),
    db: db_campaignfactory,
    answer: ({ about, question, answerText }) =>
      campaignservice.ValidateAnswer({
        campaignId: about.id,
        triviaQuestionId: question.questionId,
        endUserId: user()!.id,
        answerText,
      }),
    record: (coupon) => campaignservice.CampaignCouponservice(coupon, device()),
    nothing: (texts) => texts?.rules || serverText('NoCampaignMsg', 'There is no campaign for you right now.'),
    game: true,
    passesFailures: true,
    renewsToken: true,
    leave: () => goBackTo('allcampaigns'),
  },
  globalsurvey: {
    what: 'Survey',
    start: 'Start Survey',
    find: () => find(surveys, context.Allsurveydata, paramsOf('globalsurvey').surveyId),
    db: db_Allglobalsurveyfactory,
    answer: answerSurvey(() => paramsOf('globalsurvey').CommcustId),
    record: (coupon) => campaignservice.SurveyCouponservice(coupon, device()),
    skipped: (id, questions) => campaignservice.SurveySkipping(id, endUserId()!, questions, device()),
    ended: (id) => campaignservice.SurveySkippingService(id, endUserId()!, device()),
    nothing: () => preferences.CampaignStatusMsglocal || noSurvey(),
    renewsToken: true,
    leave: twoStepsBack,
  },
  serveychannel: {
    what: 'Survey',
    start: 'Start Survey',
    find() {
      const { surveyId } = paramsOf('serveychannel')
      return find(
        channelSurveys,
        context.surveydata?.find(({ survey }) => sameId(survey.id, surveyId)),
        surveyId,
      )
    },
    db: db_surveyfactory,
    answer: answerSurvey(() => paramsOf('serveychannel').ID),
    record: (coupon) => campaignservice.SurveyCouponservice(coupon),
    skipped: (id, questions) => campaignservice.SurveySkipping(id, endUserId()!, questions),
    ended: (id) => campaignservice.SurveySkippingService(id, endUserId()!),
    nothing: noSurvey,
    passesFailures: true,
    keepsPosition: true,
    leave: twoStepsBack,
    prepareLeaving,
  },
}

export const kindOnShow = () => kinds[current.name as keyof typeof kinds]
