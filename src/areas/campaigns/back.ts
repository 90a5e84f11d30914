import type { BackRule } from '../../shell/back'
import { companyPageOf, goToCompanyPage } from '../../shell/companypages'
import { confirm } from '../../shell/dialogs'
import { paramsOf, stepBack } from '../../shell/go'
import { once } from '../../shell/screen'
import { serverTexts } from '../../shell/texts'

declare module '../../shell/preferences' {
  interface Preferences {
    /** "Entered" on what a coupon that was just won has opened */
    SurveyAnswerPage: string
    campaignAnswerPage: string
  }
}

let texts = { leaveSurveyMessage: 'Do you want to leave this survey?' }
/** Fetches what is asked before a company's survey is left, so that a press of back need not wait for it. */
export const prepareLeaving = () => (texts = serverTexts(texts))

export const campaignBack: BackRule[] = [
  // what a won coupon has opened leads back to the next question
  { when: { campaignAnswerPage: 'Entered' }, act: () => stepBack() },
  { when: { SurveyAnswerPage: 'Entered' }, act: () => stepBack() },
  // a survey of a company is left only on purpose
  {
    on: ['serveychannel'],
    act: once(async () => {
      const { ID } = paramsOf('serveychannel')
      if (await confirm(texts.leaveSurveyMessage))
        goToCompanyPage(ID, companyPageOf('IndivudualAllCoupon') ?? 'advancecustomerdetails')
    }),
  },
]
