import { backTo, oneStep, unlessLinked } from '../../shell/back'

declare module '../../shell/preferences' {
  interface Preferences {
    /** The company of the chat and the orders on show */
    EcommerceCommcuatId: string
  }
}

export const companypageBack = unlessLinked([
  oneStep('publicgroupchatpage', 'privategroupchatpage', 'chatgroupppage', 'commcustchat'),
  { on: ['privatechatgrouplist'], act: backTo('commcustchat', { companyid: 'EcommerceCommcuatId' }) },
  { on: ['aroundnewcommcustdetails'], act: backTo('around') },
])
