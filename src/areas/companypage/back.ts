import { backTo, oneStep, unlessLinked } from '../../shell/back'
import { linkedSince } from '../../shell/go'

export const companypageBack = unlessLinked([
  oneStep('chatgroupppage', 'commcustchat'),
  // back leads to Around Me, unless a link on another company's page has led here: then it leads to that page
  { on: ['aroundnewcommcustdetails'], test: () => !linkedSince('around'), act: backTo('around') },
])
