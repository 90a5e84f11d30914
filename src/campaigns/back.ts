/*
 * Asks before the user leaves a company's survey, then goes to the company page that the survey
 * was reached from. A refusal ends the step before anything is changed.
 */
import { aboutService } from '../services/aboutservice'
import type { BackRule } from '../shell/back'
import { companyPageOf, goToCompanyPage } from '../shell/companypages'
import { context } from '../shell/context'
import { confirm } from '../shell/dialogs'
import { paramsOf } from '../shell/go'
import { preferences } from '../shell/preferences'

export const campaignBack: BackRule[] = [
  // a survey of a company is left only on purpose
  {
    on: ['serveychannel'],
    // A failed request for the question falls back to the fixed text, so the user is still asked.
    // From 'restrictcommcust' the dashboard page is chosen only while vcommCustName is set;
    // 'aroundcommcust', or no page found, leads to advancecustomerdetails.
    async act() {
      const question = await aboutService.getAllTextData('leaveSurveyMessage').catch(() => undefined)
      if (!(await confirm(question?.alertMsg ?? 'Do you want to leave this survey?'))) return
      preferences.SurveyAnswerPage = ''
      const from = preferences.IndivudualAllCoupon
      const searching = from === 'restrictcommcust' && context.vcommCustName
      const page = searching ? 'advancecustomerdetailsDashboard' : companyPageOf('IndivudualAllCoupon')
      goToCompanyPage(
        paramsOf('serveychannel').ID,
        from === 'aroundcommcust' || !page ? 'advancecustomerdetails' : page,
      )
    },
  },
]
