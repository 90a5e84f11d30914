import { backTo, oneStep, unlessLinked } from '../../shell/back'
import { linkedSince } from '../../shell/go'

export const companypageBack = unlessLinked([
  oneStep('chatgroupppage', 'commcustchat'),
  // a company that a link of another one has led to lies in front of that one, and not of Around Me
  { on: ['aroundnewcommcustdetails'], test: () => !linkedSince('around'), act: backTo('around') },
])
