/*
 * Turns a link to a survey into an outcome: a screen to open, a message to show, or nothing. The
 * link's company and survey are looked up first; a survey that comes back goes into the survey
 * store and the shared context, from where its screen can read it. When none comes back, a chain
 * of checks picks the message. Failed requests end in the list of surveys instead of an error.
 */
import { sameId } from '../rules/ids'
import { clockTime, monthNames } from '../rules/dates'
import { customerservice } from '../services/customerservice'
import type { SurveyDetails, SurveyEntry } from '../services/customer/surveys'
import { context } from '../shell/context'
import { log } from '../shell/log'
import { appAlert } from '../shell/appalert'
import { endUserId, user } from '../shell/session'
import { plain } from '../ui/plain'
import { companyName, ifAnswered, to, type Outcome, type Tap } from './roads'

declare module '../shell/context' {
  interface AppContext {
    /** The survey that was picked, with its texts and questions */
    Allsurveydata: SurveyEntry | undefined
  }
}

/** "5/Mar/2019" and "2:07 PM" */
const moment = (seconds: number) => {
  // Dates take milliseconds, hence the factor 1000. Day and time are those of the device's time
  // zone.
  const date = new Date(seconds * 1000)
  return { day: `${date.getDate()}/${monthNames[date.getMonth()]}/${date.getFullYear()}`, time: clockTime(date) }
}

/** Why a survey cannot be answered now; undefined when there is nothing to say. */
function whyNot(details: SurveyDetails, company: { name: string; favourite?: boolean } | undefined) {
  // The first match wins, so a completed survey is reported as such even if it has also expired.
  const { isAnswered, status, surveyName } = details
  if (isAnswered === 'yes') return 'Survey Completed'
  if (isAnswered === 'no' && status === 'Scheduled') {
    const end = company?.favourite === false ? '.Please Make Favourite' : '.'
    if (!details.surveyStartDate) return `Survey : ${plain(surveyName)} has not started yet${end}`
    const { day, time } = moment(details.surveyStartDate)
    return `Survey : ${plain(surveyName)}  starts on ${day} at  ${time}. Please check after  ${day} ${time}${end}`
  }
  if (isAnswered === 'no' && status === 'Expired') {
    if (!details.surveyEndDate) return `Survey : ${plain(surveyName)} has expired`
    const { day, time } = moment(details.surveyEndDate)
    return `Survey : ${plain(surveyName)} expired on ${day}  ${time}`
  }
  // A company's survey ends here. `favourite` is undefined when its look-up failed, and then
  // nothing is claimed about it.
  if (company)
    return (
      company.favourite === false &&
      `Please Make favourite ${plain(company.name) || 'this company'} then you will get Survey!`
    )
  if (!user())
    return (
      context.PushNotificationflagNoregister === false &&
      'Please go to “Settings” in the menu and select “Platform Notifications'
    )
  return (
    user()?.endUserSurveyOptFlag === false &&
    (isAnswered === 'no' ? 'Please check your  Survey flag  in  settings!' : 'Please check your  Survey settings!')
  )
}

/**
 * The checks above yield false or undefined when they have nothing to say; both become "leads
 * nowhere".
 */
const tell = (text: string | false | undefined): Outcome => (text ? () => appAlert(text) : undefined)

/** Opens a survey if it can be answered now, else says why not. If a call fails, opens the list of surveys. */
export async function surveyLink([company, survey]: string[], tap: Tap): Promise<Outcome> {
  const { registered } = tap
  const CommcustId = company!
  const ofPlatform = CommcustId === 'Global'
  const me = endUserId()!
  // Not awaited, so it runs beside the other requests. `ifAnswered` catches its failure, so it
  // cannot reject unhandled when nobody reads it.
  const favourite = ofPlatform ? undefined : ifAnswered(customerservice.getcommcustfavstatus(CommcustId, me))
  const name = ofPlatform ? 'Platform' : await companyName(CommcustId)
  if (name === undefined) return to('IndividualAllsurvey', { CommcustId, CommcustName: name })

  const list = to('IndividualAllsurvey', { CommcustId, CommcustName: name })
  if (survey === 'all') return list
  try {
    const [details, links] = await Promise.all([
      customerservice.getSurveydetailswithid(survey!, me),
      registered ? undefined : customerservice.getSuverydataforLinks(me),
    ])
    // Global surveys pass no company, which takes `whyNot` on to the user's own settings.
    if (!details.survey) return tell(whyNot(details, ofPlatform ? undefined : { name, favourite: await favourite }))
    const entry = links?.data?.find(({ surveyId }) => sameId(surveyId, survey))
    // A visitor gets through only with an explicit "no"; "yes" asks for registration, and a survey
    // without an entry counts as completed.
    if (!registered && entry?.isRegistrationRequired !== 'no')
      return tell(
        entry?.isRegistrationRequired === 'yes' ? 'Please register to complete this survey' : 'Survey Completed',
      )
    // Must precede the store: a link given up during the requests then leaves no survey behind.
    if (!tap.wanted) return
    const { db_Allglobalsurveyfactory } = await import('../DB_factories/progress')
    const Allsurveydata = { survey: details.survey, validQsIds: details.validQsIds ?? [] }
    const surveyId = details.survey.id
    db_Allglobalsurveyfactory.GCM_AddSurvey(Allsurveydata)
    // Asked only after the survey was added, since the answer concerns that survey's id.
    if (!(await db_Allglobalsurveyfactory.HasCampaigns(surveyId))) return list
    return to('globalsurvey', { CommcustId, surveyId }, { context: { Allsurveydata } })
  } catch {
    log.warn('a linked survey could not be opened')
    return list
  }
}
