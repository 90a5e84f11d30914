/*
 * Declares the campaign and survey screens as planned states with their titles; the type arguments
 * name the parameters that a screen takes.
 */
import { planned } from '../shell/states'

export const campaignStates = {
  allcampaigns: planned({ title: 'My Campaigns' }),
  campaigns: planned({ title: 'Campaign', user: true, wallet: 'campaigns' }),
  mysurveys: planned({ title: 'My Polls / Surveys' }),
  IndividualAllsurvey: planned<{ CommcustId: string; CommcustName: string }>({ title: 'Surveys' }),
  globalsurvey: planned<{ CommcustId: string }>({ title: 'Survey' }),
  serveychannel: planned<{ ID: string; channelid: string; surveyId: string }>({ title: 'Survey' }),
}
