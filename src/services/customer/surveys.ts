import type { Id } from '../../rules/ids'
import { having } from '../../rules/lists'
import { fill, get, getList, unread } from '../http'
import type { Envelope, Picture } from '../records'
import { routes } from '../routes'

export interface SurveyQuestionRecord {
  id: Id
  questionText: string
  /** The survey's id */
  serveyId: Id
  /** The choices; `value` is what follows: "Next", "End" or a later question's id */
  survayOptions: { option: string; value: string }[]
}

/** A survey that a user or a device may answer now, and its questions in order. */
export interface SurveyEntry {
  survey: {
    id: Id
    surveyName: string
    /** "global" for a survey of the platform */
    commCustId: Id
    commCustName: string
    /** What one answer costs */
    questionsCredit: number
    isRegistrationRequired: 'yes' | 'no'
    surveyRules: string
    surveyWelcomeMessage: string
    surveyEndMessage: string
    surveyCreditMsg: string
  }
  validQsIds: SurveyQuestionRecord[]
}

/** One survey, or why it cannot be answered now. */
export interface SurveyDetails extends Partial<Pick<SurveyEntry, 'validQsIds'>> {
  survey?: SurveyEntry['survey'] | null
  status: string
  isAnswered: 'yes' | 'no'
  surveyName: string
  /** Epoch seconds */
  surveyStartDate: number
  surveyEndDate: number
}

export interface CompanySurvey {
  id: Id
  surveyName: string
  publicChannelId: Id
  /** Epoch seconds */
  surveyStartDtTime: number
}

/** A survey in a company's lists of new and of answered ones. */
export interface ListedSurvey {
  surveyId: Id
  surveyName: string
  /** Epoch seconds */
  surveyStartDtTime: number
}

export interface SurveyChannel {
  id: Id
  name: string
  type: 'SurveyChannel'
  status: string
  channelImage: Picture
  surveyData: CompanySurvey[]
}

/** Surveys behind links and on company pages. Before registration the device's record stands for the user. */
export const surveys = {
  getSuverydataforLinks: (endUserId: Id) =>
    get<Envelope<{ surveyId: Id; isRegistrationRequired: 'yes' | 'no' }>>(
      fill(routes.getSuverydataforLinks, { endUserId }),
    ),
  getSurveydetailswithid: (surveyId: Id, endUserId: Id) =>
    get<SurveyDetails>(fill(routes.getSurveydetailswithid, { surveyId, endUserId })),
  getSurveycampaigndata: async (endUserId: Id) => {
    const { data } = await get<Envelope<SurveyEntry>>(fill(routes.getSurveycampaigndata, { endUserId }))
    return { data: having<SurveyEntry>('survey')(data) }
  },
  getSurveychaneeldata: (commCustId: Id) => getList<SurveyChannel>(fill(routes.getSurveychaneeldata, { commCustId })),
  getNewsurveyinfo: (commCustId: Id) => get<Envelope<ListedSurvey>>(fill(routes.getNewsurveyinfo, { commCustId })),
  getenduseransweredsurveyinfo: (endUserId: Id, commCustId: Id) =>
    get<Envelope<ListedSurvey>>(fill(routes.getenduseransweredsurveyinfo, { endUserId, commCustId })),
  getsurveywithendusrcommcustid: (endUserId: Id, commCustId: Id) =>
    get<void>(fill(routes.getsurveywithendusrcommcustid, { endUserId, commCustId }), unread),
}
