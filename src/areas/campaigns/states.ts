import { state } from '../../shell/states'

const answering = () => import('./answering.vue')
const list = () => import('./list.vue')

/** Whether a push message is about a company's surveys or the platform's; a company may be called "Platform" too. */
export type Pushed = 'company' | 'platform'

export const campaignStates = {
  allcampaigns: state(list, { title: 'My Campaigns', user: true }),
  campaignrules: state(() => import('./campaignrules.vue'), { title: 'Campaign Rules' }),
  mysurveys: state(list, { title: 'My Polls / Surveys' }),
  IndividualAllsurvey: state<{ CommcustId: string; CommcustName: string; pushed?: Pushed }>(list, {
    title: 'Polls /Surveys',
  }),
  /** Without an id these screens show the entry that was picked last */
  campaigns: state<{ campaignId?: string }>(answering, { title: 'Campaign', user: true, wallet: 'campaigns' }),
  globalsurvey: state<{ CommcustId: string; surveyId?: string }>(answering, { title: 'Survey' }),
  serveychannel: state<{ ID: string; channelid: string; surveyId: string }>(answering, { title: 'Survey', user: true }),
}
