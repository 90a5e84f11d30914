import type { Id } from '../../rules/ids'
import type { BackRule } from '../../shell/back'
import { goToCompanyPage } from '../../shell/companypages'
import { current, goBackTo, stepBack } from '../../shell/go'
import { screens, stateOf, type Screen, type Suffix } from './states'

/** Back to the page of the company whose point of sale is on show, in the variant that led here. */
export const leaveTill = () => goToCompanyPage(current.params.commcustid as Id)

/**
 * Back to another screen of the same company. The channel is handed on, but does not tell screens apart, since payments
 * have a channel of their own.
 */
export function leaveFor(screen: Screen, kind: Suffix) {
  const { commcustid, publichchanneID, publicchannelid = publichchanneID } = current.params as Record<string, string>
  goBackTo(stateOf(screen, kind), { commcustid }, { publicchannelid })
}

const ways = (kind: Suffix) =>
  (Object.keys(screens) as Screen[]).map((name): BackRule => {
    const back = screens[name][1]
    const act = { company: leaveTill, step: () => stepBack() }[back as string] ?? (() => leaveFor(back as Screen, kind))
    return { on: [stateOf(name, kind)], act }
  })

export const pointOfSaleBack: BackRule[] = [
  ...ways(''),
  ...ways('premium'),
  { on: ['scanandpayloginpremium'], act: leaveTill },
  { on: ['scanandpayresetpinpremium'], act: () => leaveFor('poslist', 'premium') },
]
