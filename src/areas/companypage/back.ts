import { backTo, oneStep, unlessLinked } from '../../shell/back'

export const companypageBack = unlessLinked([
  oneStep('chatgroupppage', 'commcustchat'),
  { on: ['aroundnewcommcustdetails'], act: backTo('around') },
])
