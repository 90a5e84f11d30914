import type { Id } from '../rules/ids'
import { having } from '../rules/lists'
import { context } from '../shell/context'
import { get, main, post, unread } from './http'
import { logged } from './logged'
import type { Envelope } from './records'
import { registered } from './sender'

export interface CampaignQuestion {
  id: Id
  questionText: string
  options: string[]
  /** One of the options */
  correctAnswer: string
  seqNum: number
}

/** A campaign that still has questions for the user. Its texts may hold markup. */
export interface CampaignEntry {
  campaign: {
    id: Id
    campaignName: string
    campaignStartDtTime: number
    /** Epoch seconds */
    campaignEndDtTime: number
    campaignRules: string
    optInMessage: string
    /** With the placeholders $DAYS and $QUESTIONPERDAY */
    optOutMessage: string
    campaignEndDayMsg: string
    campaignCreditMsg: string
    questionsPerDay: number
    /** What one answer costs */
    questionsCredit: number
  }
  /** The questions without an answer yet, whole */
  validQsIds: CampaignQuestion[]
}

export interface CampaignAnswer {
  campaignId: Id
  triviaQuestionId: Id
  endUserId: Id
  /** The text of the chosen option */
  answerText: string
}

export interface SurveyAnswer {
  surveyId: Id
  questionId: Id
  /** The device record's id while nobody is signed in */
  endUserId: Id
  answerText: string
  /** Where the chosen option leads: "Next", "End" or the id of a question */
  optionStatus: string
  commCustId: Id
  uuid: string
  isAnswered: 'yes'
}

/** The coupon that an answer wins. */
export interface AwardedCoupon {
  couponId: Id
  endUserId: Id
  commCustId: Id
  commCustName: string
  /** Epoch seconds */
  couponExpiry: number
  couponURL: string
  /** What covers the coupon until it is scratched off */
  coverCouponURL: string
  /** Static coupon, or graphic coupon: an advertisement */
  type: 'SC' | 'GC'
  staticNotificationLinkType?: string
  staticNotificationLink?: string
  graphicNotificationLinkType?: string
  graphicNotificationLink?: string
  paCommCustId?: Id
  paCommCustName?: string
  scratchFunctionality?: string
}

/** An awarded coupon as it goes into the coupons of its winner. */
const received = (coupon: AwardedCoupon, type: string) => ({
  couponId: coupon.couponId,
  endUserId: coupon.endUserId,
  commCustId: coupon.commCustId,
  commCustName: coupon.commCustName,
  type,
  expiryDtTime: coupon.couponExpiry,
  receivedDtTime: Date.now() / 1000,
  couponURL: coupon.couponURL,
})
const staticLink = ({ staticNotificationLinkType, staticNotificationLink }: AwardedCoupon) => ({
  staticNotificationLinkType,
  staticNotificationLink,
})
const graphicLink = ({ graphicNotificationLinkType, graphicNotificationLink }: AwardedCoupon) => ({
  graphicNotificationLinkType,
  graphicNotificationLink,
})

export const campaignservice = {
  getAllCampaignsData: async (endUserId: Id) => {
    const { data } = await get<Envelope<CampaignEntry>>(main`mobileappext/enduserCampaigns/unAnsweredQs/${endUserId}`)
    return { data: having<CampaignEntry>('campaign')(data) }
  },
  ValidateAnswer: (answer: CampaignAnswer) =>
    logged(post<Envelope<AwardedCoupon>>(main`mobileappext/enduserCampaigns/validateAnswer`, answer)),
  /** Campaigns award static coupons only, whatever the coupon says. */
  CampaignCouponservice(coupon: AwardedCoupon, uuid?: string) {
    const { paCommCustId, paCommCustName } = coupon
    const body = { ...received(coupon, 'SC'), ...staticLink(coupon), paCommCustId, paCommCustName, uuid }
    return logged(post<void>(main`mobileappext/enduserCampaigns/endUserCampaignCoupons`, body, unread))
  },

  ValidateSurveyAnswer: (answer: SurveyAnswer) =>
    logged(
      post<Envelope<AwardedCoupon>>(
        registered()
          ? main`mobileApp/survey/validateAnswer`
          : main`mobileappext/enduserSurveys/validateAnswer/beforeReg`,
        answer,
      ),
    ),
  /** Does nothing for a coupon of an unknown type. */
  SurveyCouponservice(coupon: AwardedCoupon, uuid?: string) {
    const { type, paCommCustId, paCommCustName } = coupon
    if (type !== 'GC' && type !== 'SC') return Promise.resolve()
    const link = type === 'GC' ? graphicLink(coupon) : staticLink(coupon)
    const body = { ...received(coupon, type), ...link, uuid, paCommCustId, paCommCustName }
    return logged(post<void>(main`mobileApp/survey/endUserSurveyCoupons`, body, unread))
  },
  SurveySkippingService: (surveyId: Id, endUserId: Id, uuid?: string) =>
    logged(post<void>(main`mobileappext/enduserSurveys/sureveyEnd`, { surveyId, endUserId, uuid }, unread)),
  SurveySkipping: (surveyId: Id, endUserId: Id, surveyQuestionsList: Id[], uuid?: string) =>
    logged(
      post<void>(
        main`mobileappext/enduserSurveys/surevyQuestionsSkimping`,
        { surveyId, endUserId, surveyQuestionsList, uuid },
        unread,
      ),
    ),

  AddCampaignMissingDataService: (campaignId: Id, questionIds: Id[]) =>
    logged(
      post<void>(
        main`mobileappext/enduserCampaigns/missingQuestions`,
        { campaignId, endUserId: context.CURRENT_USER?.id, questionIds },
        unread,
      ),
      'Error occuered during add Missing Questions',
    ),
  GetCredits: (endUserId: Id) => logged(post(main`mobileappext/endUserCredits/${endUserId}`)),
}
