/*
 * Serves surveys out of the shared town state: it lists them, hands out the questions somebody
 * still has open, takes answers and records who is through. standingOf decides whether a survey is
 * open to an owner, and the detail, campaign and answer routes all go by it. Handlers that act for
 * one user first compare ownerOf with the id in the request. Progress is kept in two places:
 * town.answers holds entries for single questions, while answeredBy on a survey holds the owners
 * for whom the whole survey is done.
 */
import type { Context } from 'hono'
import type { SurveyAnswer } from '../../src/services/campaignservice.ts'
import type { CompanySurvey, ListedSurvey, SurveyChannel, SurveyEntry } from '../../src/services/customer/surveys.ts'
import { routes } from '../../src/services/routes.ts'
import { ownerOf, refuse, type Server } from '../access.ts'
import { openQuestions, takeAnswer } from '../town/answers.ts'
import { picture } from '../town/pictures.ts'
import type { TownSurvey } from '../town/surveys.ts'
import { inSeconds, type Town } from '../town/town.ts'

/** Whether somebody can answer a survey now; those of a company are for the people who favour it. */
function standingOf(town: Town, { start, end, answeredBy, companyId }: TownSurvey, owner: string) {
  // The owner's id may belong to a person or to a device, so both are looked up and the one that
  // is not found stays undefined.
  const person = town.people.find(({ user }) => user.id === owner)
  const device = town.devices.find(({ id }) => id === owner)
  // Both ends count as active: with start 100 and end 200, second 99 is Scheduled, 100 and 200 are
  // Active and 201 is Expired.
  const status = start > inSeconds() ? 'Scheduled' : end < inSeconds() ? 'Expired' : 'Active'
  const answered = answeredBy.includes(owner)
  // Favourites are read from a person only, so a company's survey is never open to a device. For a
  // platform survey a person's flag decides even when it is false, because ?? moves on to the
  // device's flag only for null or undefined.
  const wanted = companyId
    ? person?.favourites.includes(companyId)
    : (person?.user.endUserSurveyOptFlag ?? device?.platformNotificationsFlag)
  return { status, answered, open: status === 'Active' && !answered && !!wanted }
}

/** A survey with the questions that are left for somebody. */
function surveyEntry(town: Town, owner: string, { id, name, companyId, ...survey }: TownSurvey): SurveyEntry {
  // A survey without companyId goes out under the customer id 'global'. The name 'Platform' is
  // used for it too, and also when no company has the given id.
  return {
    survey: {
      id,
      surveyName: name,
      commCustId: companyId ?? 'global',
      commCustName: town.companies.find((company) => company.id === companyId)?.name ?? 'Platform',
      questionsCredit: survey.price,
      isRegistrationRequired: survey.needsRegistration ? 'yes' : 'no',
      surveyRules: '<p>Answer as you like. There are no wrong answers.</p>',
      surveyWelcomeMessage: `Welcome to "${name}".`,
      surveyEndMessage: 'Thank you for your answers!',
      surveyCreditMsg: 'You need credits to answer this survey.',
    },
    validQsIds: openQuestions(town, owner, survey.questions).map((question) => ({
      id: question.id,
      questionText: question.text,
      serveyId: id,
      survayOptions: question.options,
    })),
  }
}

/** Surveys of the platform and of companies, for users and devices. */
export function surveyRoutes({ town, main }: Server) {
  main.get(routes.getSuverydataforLinks, (c) =>
    c.json({
      data: town.surveys.map(({ id, needsRegistration }) => ({
        surveyId: id,
        isRegistrationRequired: needsRegistration ? 'yes' : 'no',
      })),
    }),
  )
  main.get(routes.getSurveydetailswithid, (c) => {
    const { surveyId, endUserId } = c.req.param()
    const survey = town.surveys.find(({ id }) => id === surveyId)
    if (ownerOf(town, c) !== endUserId) return refuse(c, 'Not your account.', 403)
    if (!survey) return refuse(c, 'There is no such survey.', 404)
    const { status, answered, open } = standingOf(town, survey, endUserId)
    // The null has to stand before the spread. Spreading false adds nothing, so a survey that is
    // not open keeps survey: null and has no validQsIds; for an open one surveyEntry overwrites
    // the null and adds the questions.
    return c.json({
      survey: null,
      ...(open && surveyEntry(town, endUserId, survey)),
      status,
      isAnswered: answered ? 'yes' : 'no',
      surveyName: survey.name,
      surveyStartDate: survey.start,
      surveyEndDate: survey.end,
    })
  })

  // what a company's page shows of its surveys, and which of them the user can answer
  const surveysOf = (company: string | undefined) =>
    town.surveys.filter(({ companyId, end }) => companyId === company && end > inSeconds())
  const listed = ({ id, name, start }: TownSurvey): ListedSurvey => ({
    surveyId: id,
    surveyName: name,
    surveyStartDtTime: start,
  })
  // surveysOf drops a survey once its end is reached but keeps one that has yet to start, so being
  // listed does not mean being open.
  main.get(routes.getNewsurveyinfo, (c) => c.json({ data: surveysOf(c.req.param('commCustId')).map(listed) }))
  main.get(routes.getenduseransweredsurveyinfo, (c) => {
    const { commCustId, endUserId } = c.req.param()
    if (ownerOf(town, c) !== endUserId) return refuse(c, 'Not your account.', 403)
    return c.json({
      data: surveysOf(commCustId)
        .filter(({ answeredBy }) => answeredBy.includes(endUserId))
        .map(listed),
    })
  })
  main.get(routes.getSurveychaneeldata, (c) => {
    const commCustId = c.req.param('commCustId')
    // The channel's id is derived from the company's, so company 'c7' gets 'c7surveys'. The
    // channel and each of its surveys must carry the same id.
    const publicChannelId = `${commCustId}surveys`
    const surveyData = surveysOf(commCustId).map(({ id, name, start }): CompanySurvey => ({
      id,
      surveyName: name,
      publicChannelId,
      surveyStartDtTime: start,
    }))
    const channel: SurveyChannel = {
      id: publicChannelId,
      name: 'Surveys',
      type: 'SurveyChannel',
      status: 'yes',
      channelImage: { filePath: picture('Surveys') },
      surveyData,
    }
    // A company without current surveys gets an empty list, not a channel with nothing in it.
    return c.json(surveyData.length ? [channel] : [])
  })
  main.get(routes.getSurveycampaigndata, (c) => {
    const endUserId = c.req.param('endUserId')
    if (ownerOf(town, c) !== endUserId) return refuse(c, 'Not your account.', 403)
    const open = town.surveys.filter((survey) => standingOf(town, survey, endUserId).open)
    return c.json({ data: open.map((survey) => surveyEntry(town, endUserId, survey)) })
  })

  // answers, and what becomes of the questions that they pass over
  const answer = (path: string, registered: boolean) =>
    main.post(path, async (c) => {
      const { surveyId, questionId, endUserId, answerText, optionStatus } = await c.req.json<SurveyAnswer>()
      // Ids in the town are compared with ===, so an id that arrives as a number must become a
      // string first.
      const owner = String(endUserId)
      const isPerson = town.people.some(({ user }) => user.id === owner)
      // The two paths split the owners: the registered one takes people only, the other one takes
      // only owners who are not people. A person who posts to the path for devices is refused even
      // under the right id.
      if (ownerOf(town, c) !== owner || isPerson !== registered) return refuse(c, 'Not your answer.', 403)
      const survey = town.surveys.find(({ id }) => id === surveyId)
      if (!survey) return refuse(c, 'There is no such survey.', 404)
      if (survey.needsRegistration && !registered) return refuse(c, 'Please register to complete this survey', 403)
      const question = survey.questions.find(({ id }) => id === questionId)
      const chosen = question?.options.find(({ option }) => option === answerText)
      // The option is found by its text, and its value must also equal the optionStatus that was
      // sent. If the two disagree, takeAnswer gets an empty answer. An unknown questionId is
      // passed on as an undefined question, so takeAnswer has to deal with both cases.
      const reply = takeAnswer(town, owner, {
        question,
        answer: chosen?.value === optionStatus ? answerText : '',
        price: survey.price,
        closed: standingOf(town, survey, owner).open ? undefined : 'This survey is closed.',
      })
      // takeAnswer reports a refusal as a string; any other reply is the result for the client.
      return typeof reply === 'string' ? refuse(c, reply) : c.json(reply)
    })
  answer('/mobileApp/survey/validateAnswer', true)
  answer('/mobileappext/enduserSurveys/validateAnswer/beforeReg', false)

  /** The owner of a report and its survey, if it comes from the owner. */
  async function reported(c: Context) {
    // An unknown survey and a report in another's name both end as undefined, so the callers give
    // the same 403 for either.
    const body = await c.req.json<{ surveyId: string; endUserId: string; surveyQuestionsList?: string[] }>()
    const survey = town.surveys.find(({ id }) => id === body.surveyId)
    return survey && ownerOf(town, c) === body.endUserId ? { ...body, survey } : undefined
  }
  main.post('/mobileappext/enduserSurveys/surevyQuestionsSkimping', async (c) => {
    const report = await reported(c)
    if (!report) return refuse(c, 'Not your survey.', 403)
    const { endUserId: owner, survey, surveyQuestionsList = [] } = report
    // Only questions that are still open for this owner are recorded as passed over. Ids that
    // belong to another survey or are no longer open are ignored, so with q1 and q2 open, a report
    // of q2 and q9 adds an entry for q2 alone.
    for (const { id } of openQuestions(town, owner, survey.questions))
      if (surveyQuestionsList.includes(id)) town.answers.push({ owner, question: id })
    return c.body(null, 204)
  })
  main.post('/mobileappext/enduserSurveys/sureveyEnd', async (c) => {
    const report = await reported(c)
    if (!report) return refuse(c, 'Not your survey.', 403)
    const { answeredBy } = report.survey
    // The check keeps an owner from being entered twice when the end is reported again. From here
    // on standingOf counts the survey as answered and no longer open.
    if (!answeredBy.includes(report.endUserId)) answeredBy.push(report.endUserId)
    return c.body(null, 204)
  })
}
