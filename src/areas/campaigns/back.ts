import type { BackRule } from '../../shell/back'
import { companyPageOf, goToCompanyPage } from '../../shell/companypages'
import { confirm } from '../../shell/dialogs'
import { paramsOf, stepBack } from '../../shell/go'
import { serverText } from '../../shell/texts'

declare module '../../shell/preferences' {
  interface Preferences {
    /** "Entered" on what a coupon that was just won has opened */
    SurveyAnswerPage: string
    campaignAnswerPage: string
  }
}

export const campaignBack: BackRule[] = [
  // what a won coupon has opened leads back to the next question
  { when: { campaignAnswerPage: 'Entered' }, act: () => stepBack() },
  { when: { SurveyAnswerPage: 'Entered' }, act: () => stepBack() },
  // a survey of a company is left only on purpose
  {
    on: ['serveychannel'],
    async act() {
      const { ID } = paramsOf('serveychannel')
      if (await confirm(await serverText('leaveSurveyMessage', 'Do you want to leave this survey?')))
        goToCompanyPage(ID, companyPageOf('IndivudualAllCoupon') ?? 'advancecustomerdetails')
    },
  },
]
