import type { BackRule } from '../../shell/back'
import { companyPageOf, goToCompanyPage } from '../../shell/companypages'
import { confirm } from '../../shell/dialogs'
import { paramsOf, stepBack } from '../../shell/go'
import { once } from '../../shell/screen'
import { serverTexts } from '../../shell/texts'

declare module '../../shell/preferences' {
  interface Preferences {
    /** "Entered" on a screen that a coupon has opened which was just won */
    SurveyAnswerPage: string
    campaignAnswerPage: string
  }
}

let texts = { leaveSurveyMessage: 'Do you want to leave this survey?' }
/** Loads the question that is asked before a company's survey is left, so that back need not wait for it. */
export const prepareLeaving = () => (texts = serverTexts(texts))

export const campaignBack: BackRule[] = [
  // back from the link of a won coupon leads to the next question
  { when: { campaignAnswerPage: 'Entered' }, act: () => stepBack() },
  { when: { SurveyAnswerPage: 'Entered' }, act: () => stepBack() },
  // asks before a company's survey is left
  {
    on: ['serveychannel'],
    act: once(async () => {
      const { ID } = paramsOf('serveychannel')
      if (await confirm(texts.leaveSurveyMessage))
        goToCompanyPage(ID, companyPageOf('IndivudualAllCoupon') ?? 'advancecustomerdetails')
    }),
  },
]
