/*
 * Shows campaigns to a signed-in person, takes answers to their questions and records the coupons
 * won. For the list, openQuestions picks what the person has left, while the right answer and the
 * sequence number are looked up in the campaign's full list, so numbers do not shift: with the
 * first of three questions answered, the others remain 2 and 3. An answer goes through takeAnswer,
 * and the coupon is reported afterwards in a call of its own.
 */
import type { AwardedCoupon, CampaignAnswer, CampaignEntry } from '../../src/services/campaignservice.ts'
import { ownerOf, personOf, refuse, type Server } from '../access.ts'
import { openQuestions, recordCoupon, takeAnswer } from '../town/answers.ts'
import type { TownCampaign } from '../town/campaigns.ts'
import { inSeconds, type Town } from '../town/town.ts'

/** A campaign with the questions that are left for somebody. */
const campaignEntry = (
  town: Town,
  owner: string,
  { id, name, end, price, questions }: TownCampaign,
): CampaignEntry => ({
  campaign: {
    id,
    campaignName: name,
    campaignStartDtTime: end - 30 * 86_400,
    campaignEndDtTime: end,
    campaignRules: `<p>You have answered all questions of <b>${name}</b>.</p>`,
    optInMessage: 'Each answer wins a coupon, whether it is right or wrong.',
    optOutMessage: '<p>Thank you for playing! There are <b>$QUESTIONPERDAY</b> questions a day, $DAYS more days.</p>',
    campaignEndDayMsg: '<p>Thank you for playing! This was the last day.</p>',
    campaignCreditMsg: `<p>Each question costs <b>KVT ${price.toFixed(2)}</b>, and your wallet holds less.</p>`,
    questionsPerDay: 3,
    questionsCredit: price,
  },
  validQsIds: openQuestions(town, owner, questions).map((question) => ({
    id: question.id,
    questionText: question.text,
    options: question.options.map(({ option }) => option),
    correctAnswer: questions.find((known) => known.id === question.id)!.right,
    seqNum: questions.findIndex((known) => known.id === question.id) + 1,
  })),
})

/** Campaigns, their answers, and the coupons that answers win. */
export function campaignRoutes({ town, main }: Server) {
  main.get('/mobileappext/enduserCampaigns/unAnsweredQs/:endUserId', (c) => {
    const person = personOf(town, c)
    if (!person) return refuse(c, 'Not your campaigns.', 403)
    // Campaigns are not filtered here, so one that is over or has no open questions is still in
    // the list.
    return c.json({ data: town.campaigns.map((campaign) => campaignEntry(town, person.user.id, campaign)) })
  })

  main.post('/mobileappext/enduserCampaigns/validateAnswer', async (c) => {
    const { campaignId, triviaQuestionId, endUserId, answerText } = await c.req.json<CampaignAnswer>()
    const person = personOf(town, c, String(endUserId))
    if (!person) return refuse(c, 'Not your answer.', 403)
    const campaign = town.campaigns.find(({ id }) => id === campaignId)
    if (!campaign) return refuse(c, 'There is no such campaign.', 404)
    const { questions, price, end } = campaign
    // The question is undefined when its id does not belong to this campaign, and closed is
    // undefined while the campaign runs. Both are handed on for takeAnswer to judge, so the rules
    // for an answer stay in one place.
    const reply = takeAnswer(town, person.user.id, {
      question: questions.find(({ id }) => id === triviaQuestionId),
      answer: answerText,
      price,
      closed: end < inSeconds() ? 'This campaign is over.' : undefined,
    })
    // A string is the reason for a refusal and anything else is the reply to send.
    return typeof reply === 'string' ? refuse(c, reply) : c.json(reply)
  })

  // Campaign and survey coupons share one handler. The owner comes from the token and not from the
  // body, and a falsy result means that the coupon was not won.
  for (const path of [
    '/mobileappext/enduserCampaigns/endUserCampaignCoupons',
    '/mobileApp/survey/endUserSurveyCoupons',
  ])
    main.post(path, async (c) =>
      recordCoupon(town, ownerOf(town, c), await c.req.json<AwardedCoupon>())
        ? c.body(null, 204)
        : refuse(c, 'You have not won this coupon.', 403),
    )
}
