import { db_surveyfactory } from '../../../DB_factories/progress'
import { sameId, type Id } from '../../../rules/ids'
import { fillText } from '../../../rules/texts'
import { to } from '../../../links/roads'
import type { CompanySurvey, ListedSurvey, SurveyEntry } from '../../../services/customer/surveys'
import { customerservice } from '../../../services/customerservice'
import type { Envelope } from '../../../services/records'
import { alert, confirm, openPicker } from '../../../shell/dialogs'
import { failureText } from '../../../shell/failures'
import { signedIn, user } from '../../../shell/session'
import { serverText } from '../../../shell/texts'
import ChoiceList from '../../../ui/ChoiceList.vue'
import { plain } from '../../../ui/plain'
import { logTap, type OpenCompany } from '../page'
import { favour } from './contact'
import { backFromPayment, ChannelClickCount, type Opening } from './opening'

declare module '../../../shell/context' {
  interface AppContext {
    /** The survey that the user picked on a company's page; empty when it can no longer be answered */
    surveydata: SurveyEntry[]
  }
}

const tellFailure = async (error: unknown) => void (await alert(failureText(error)))

/** "3/7/2024 9:5:0" */
function startText(seconds: number) {
  const date = new Date(seconds * 1000)
  const day = [date.getMonth() + 1, date.getDate(), date.getFullYear()].join('/')
  return `${day} ${[date.getHours(), date.getMinutes(), date.getSeconds()].join(':')}`
}

/** Shows the server's message about a survey, and tells whether there was one. */
async function tellOf({ here, busy }: OpenCompany, key: string, { surveyName, surveyStartDtTime }: ListedSurvey) {
  const text = await here(busy.during(serverText(key)))
  const filled = fillText(text, { '$SURVEY-NAME': plain(surveyName), '$SURVEY-DATE ': startText(surveyStartDtTime) })
  if (text) await here(alert(filled, { title: 'Alert ' }))
  return !!text
}

/** The surveys that the user can answer now, of this company and of others. */
const openSurveys = async () => (await customerservice.getSurveycampaigndata(user()!.id)).data ?? []

/** Loads the company's surveys again, with those that the user can answer now and those that were answered. */
async function lookUp(page: OpenCompany) {
  const listed = <T>(reply: Promise<Envelope<T>>) =>
    reply.then(
      ({ data }) => data ?? [],
      () => undefined,
    )
  const [open, fresh, channels, answered] = await Promise.all([
    openSurveys(),
    listed(customerservice.getNewsurveyinfo(page.CustomerID)),
    customerservice.getSurveychaneeldata(page.CustomerID).catch(() => undefined),
    listed(customerservice.getenduseransweredsurveyinfo(user()!.id, page.CustomerID)),
  ])
  if (fresh) page.newSurveyChannels = fresh
  if (channels) page.SurveyChannels = channels
  return { open: open.map(({ survey }) => survey.id), answered: answered?.map(({ surveyId }) => surveyId) }
}

const tellNone = async ({ here }: OpenCompany) =>
  alert(await here(serverText('NoSurveyMsg', 'There are no surveys for you right now.')))

/**
 * Tells a user of the company's surveys that are still to come, and of those that they would get if they favoured the
 * company, then offers those of a channel that are open to them.
 */
export async function surveymodal(page: OpenCompany, channelId: Id): Promise<Opening | void> {
  const found = await page.here(page.busy.during(lookUp(page))).catch(tellFailure)
  if (!found) return
  const { open, answered } = found
  const closed = answered
    ? page.newSurveyChannels.filter(({ surveyId }) => !answered.includes(surveyId) && !open.includes(surveyId))
    : []
  const now = Date.now() / 1000
  const missed = page.Customer.endUserFav ? [] : closed
  const active = missed.find(({ surveyStartDtTime }) => surveyStartDtTime <= now)
  const [scheduled] = closed
    .filter(({ surveyStartDtTime }) => surveyStartDtTime > now)
    .sort((a, b) => a.surveyStartDtTime - b.surveyStartDtTime)
  if (active) await tellOf(page, 'activeSurveys', active)
  const announced = scheduled && (await tellOf(page, 'scheduledSurveysWhenUnfav', scheduled))

  const ofChannel = page.SurveyChannels.flatMap(({ surveyData }) => surveyData ?? []).filter(({ publicChannelId }) =>
    sameId(publicChannelId, channelId),
  )
  const offered = ofChannel.filter(({ id }) => open.includes(id))
  if (offered.length) return choose(page, offered)
  if (missed.length) return favourFirst(page, ofChannel)
  if (announced) return
  const done = ofChannel.length > 0 && ofChannel.every(({ id }) => answered?.includes(id))
  return done ? alert('You have answered all of these surveys. Thank you!') : tellNone(page)
}

/** Offers to make the company a favourite, which its surveys need, and then the surveys that this has opened. */
async function favourFirst(page: OpenCompany, surveys: CompanySurvey[]): Promise<Opening | void> {
  const request = serverText('makeFavForSurveys', 'Make this company a favourite to receive its surveys.')
  if (!(await confirm(await page.here(page.busy.during(request))))) return
  await favour(page, user()!.id)
  if (!page.Customer.endUserFav) return
  const open = await page.here(page.busy.during(openSurveys())).catch(tellFailure)
  if (!open) return
  const offered = surveys.filter(({ id }) => open.some(({ survey }) => sameId(survey.id, id)))
  return offered.length ? choose(page, offered) : tellNone(page)
}

/** Offers surveys until one of them opens or the user closes the choice. */
async function choose(page: OpenCompany, surveys: CompanySurvey[]): Promise<Opening | void> {
  const choices = surveys.map(({ id, surveyName }) => ({ value: String(id), text: surveyName }))
  const chosen = await openPicker<string>(ChoiceList, { title: 'Surveys / Polls', choices }, { firm: true })
  const survey = surveys.find(({ id }) => sameId(id, chosen))
  if (survey) return (await toSurvey(page, survey.id, survey.publicChannelId)) ?? choose(page, surveys)
}

async function toSurvey({ CustomerID, here, busy }: OpenCompany, id: Id, channelid: Id): Promise<Opening | void> {
  const open = await here(busy.during(openSurveys())).catch(tellFailure)
  if (!open) return
  const surveydata = open.filter(({ survey }) => sameId(survey.id, id))
  // a survey that has closed meanwhile is removed from the device
  if (surveydata.length) db_surveyfactory.GCM_AddSurvey(surveydata)
  else void db_surveyfactory.ClearCampaigns(id)
  return {
    ...to('serveychannel', { ID: CustomerID, channelid, surveyId: id }, { context: { surveydata } }),
    marks: backFromPayment,
  }
}

/** Opens one survey of the company without a choice. Some pages log the event only if the survey opens. */
export async function Surveychannel(page: OpenCompany, id: Id, publicID: Id, name: string): Promise<Opening | void> {
  if (!signedIn()) return
  const event = ` - Survey Channel- ${id}`
  const logsOpened = ['customerdetails', 'favouritecustomersdetails'].includes(page.variant.name)
  ChannelClickCount(page, 'FunctionalChannel', publicID, name)
  if (!logsOpened) logTap(page, event)
  const opening = await toSurvey(page, id, publicID)
  return opening && { ...opening, event: logsOpened ? event : undefined }
}
