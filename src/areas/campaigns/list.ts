import { reactive, ref } from 'vue'
import { db_Allglobalsurveyfactory, db_campaignfactory } from '../../DB_factories/progress'
import { sameId, type Id } from '../../rules/ids'
import { byText, sendersOf, unique } from '../../rules/lists'
import { campaignservice, type CampaignEntry } from '../../services/campaignservice'
import type { SurveyEntry } from '../../services/customer/surveys'
import { customerservice } from '../../services/customerservice'
import { eventPage, flurryService } from '../../services/flurryservice'
import { context } from '../../shell/context'
import { findCountry } from '../../shell/country'
import { openMessage } from '../../shell/dialogs'
import { current, go, paramsOf, setTitle } from '../../shell/go'
import { log } from '../../shell/log'
import { loadFrame } from '../../shell/menus'
import { locateOnce } from '../../shell/position'
import { loaded, once, pause, whileOpen } from '../../shell/screen'
import { endUserId, registerDeviceRecord, signedIn, user } from '../../shell/session'
import { serverText } from '../../shell/texts'

interface Row {
  id: Id
  name: string
  /** The number of surveys of a sender */
  count?: number
  open: (here: Here) => unknown
}

type Here = ReturnType<typeof whileOpen>

/** Milliseconds until the server has opened the survey of a push message */
const OPENS_SURVEY = 2000

/** The rows, texts and events of one of the three lists. */
interface Kind {
  /** Its entry in the side menu */
  entry: 'allcampaigns' | 'mysurveys'
  event: string
  rows: () => Promise<Row[]>
  none: [key: string, otherwise: string]
}

const byName = (rows: Row[]) => rows.sort(byText(({ name }) => name))

// --- campaigns

/** The campaigns. One that is over is shown only if all its questions were answered. */
async function campaigns(): Promise<Row[]> {
  const { data } = await campaignservice.getAllCampaignsData(user()!.id)
  const now = Math.floor(Date.now() / 1000)
  const open = data.filter(({ campaign, validQsIds }) => !validQsIds?.length || !(campaign.campaignEndDtTime < now))
  const rows = open.map((entry) => ({
    id: entry.campaign.id,
    name: entry.campaign.campaignName,
    open: () => play(entry),
  }))
  return byName(unique(rows, 'id'))
}

function play(campaignsdata: CampaignEntry) {
  db_campaignfactory.GCM_AddCampaign(campaignsdata)
  return go('campaigns', { campaignId: campaignsdata.campaign.id }, { context: { campaignsdata } })
}

// --- surveys

/** The surveys that the user or the device may answer. A new device has no record in its first seconds. */
async function openSurveys() {
  if (!signedIn() && (context.REGISTEREDID || !endUserId())) {
    const entered = registerDeviceRecord(context.REGISTEREDID?.registrationId ?? null)
    entered.catch(() => log.warn('the device could not be entered'))
    if (!endUserId()) await entered
  }
  return (await customerservice.getSurveycampaigndata(endUserId()!)).data
}

const ofPlatform = ({ survey }: SurveyEntry) => survey.commCustId === 'global'

/** The senders of surveys, and how many each has sent. */
async function senders(): Promise<Row[]> {
  const rows = sendersOf(
    await openSurveys(),
    ({ survey: { commCustId: id, commCustName: name } }) => ({
      id,
      name: id === 'global' ? 'Platform Polls/Surveys' : name,
    }),
    'global',
  )
  return rows.map((row) => ({
    ...row,
    open: () =>
      go(
        'IndividualAllsurvey',
        row.id === 'global'
          ? { CommcustId: 'Global', CommcustName: 'Platform' }
          : { CommcustId: row.id, CommcustName: row.name },
      ),
  }))
}

/** The surveys of one company, or of the platform. */
async function surveysOfOne(): Promise<Row[]> {
  const { CommcustId, CommcustName, pushed } = paramsOf('IndividualAllsurvey')
  const wantsPlatform = pushed ? pushed === 'platform' : CommcustName === 'Platform'
  const wanted = (await openSurveys()).filter((entry) =>
    wantsPlatform ? ofPlatform(entry) : !ofPlatform(entry) && sameId(entry.survey.commCustId, CommcustId),
  )
  return byName(
    wanted.map((entry) => ({
      id: entry.survey.id,
      name: entry.survey.surveyName,
      open: (here) => answer(entry, here),
    })),
  )
}

async function answer(Allsurveydata: SurveyEntry, here: Here) {
  const { id, commCustId, isRegistrationRequired } = Allsurveydata.survey
  if (isRegistrationRequired === 'yes' && !signedIn()) return askToRegister(here)
  db_Allglobalsurveyfactory.GCM_AddSurvey(Allsurveydata)
  return go('globalsurvey', { CommcustId: commCustId, surveyId: id }, { context: { Allsurveydata } })
}

async function askToRegister(here: Here) {
  const html = await here(serverText('surveyRegReqmsg', 'Please register to answer this survey.'))
  const choice = await openMessage(
    { title: 'Alert', html, buttons: ['OK', 'Cancel'] },
    { marker: 'Nocredits', firm: true },
  )
  if (choice === 'OK') await go('termsconditions')
}

const none: Kind['none'] = ['NoSurveyMsg', 'There are no surveys for you right now.']

const kinds: Record<'allcampaigns' | 'mysurveys' | 'IndividualAllsurvey', () => Kind> = {
  allcampaigns: () => ({
    entry: 'allcampaigns',
    event: 'My Campaigns',
    rows: campaigns,
    none: ['NoCampaignMsg', 'There are no campaigns for you right now.'],
  }),
  mysurveys: () => ({ entry: 'mysurveys', event: 'My Polls/Surveys - Platform', rows: senders, none }),
  IndividualAllsurvey() {
    const { CommcustName = '', pushed } = paramsOf('IndividualAllsurvey')
    const name = pushed === 'platform' ? 'Platform' : CommcustName
    setTitle(`${name} Polls /Surveys`.trim())
    return { entry: 'mysurveys', event: `My Polls/Surveys - ${name}`, rows: surveysOfOne, none }
  },
}

/** The list of campaigns, of senders of surveys, or of one company's surveys. */
export function list() {
  const kind = kinds[current.name as keyof typeof kinds]()
  const here = whileOpen()
  /** Why there are no rows, in words of the server */
  const nothing = ref('')

  const { data, ...rest } = loaded(async (): Promise<Row[]> => {
    const rows = await kind.rows()
    if (!rows.length) nothing.value = await serverText(...kind.none)
    // a survey that comes later stands last, so that no row moves under the finger
    const shown = new Set(data.value?.map(({ id }) => id))
    return rows.toSorted((a, b) => Number(shown.has(b.id)) - Number(shown.has(a.id)))
  })
  /** True while the first list may still lack the survey of a push message, so that "no surveys" is not said too soon */
  const early = ref(!!paramsOf('IndividualAllsurvey').pushed && !current.steps)
  if (early.value)
    void here(pause(OPENS_SURVEY))
      .then(rest.ready)
      .then(rest.load)
      .then(() => (early.value = false))

  if (signedIn()) flurryService.logEvent(kind.event, eventPage())
  findCountry()
  void locateOnce({ enableHighAccuracy: true })
  loadFrame(kind.entry)
  return reactive({ ...rest, early, rows: data, nothing, open: once(async (row: Row) => row.open(here)) })
}
