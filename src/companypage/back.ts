/*
 * Sets where the way back leads from a company's chats and from a company found around the user.
 */
import { backTo, unlessLinked } from '../shell/back'
import { stepBack } from '../shell/go'

declare module '../shell/preferences' {
  interface Preferences {
    /** The company of the chat and the orders on show */
    EcommerceCommcuatId: string
  }
}

/**
 * The private group list returns to the chat of the company held in EcommerceCommcuatId, so that
 * preference must be current by then.
 */
export const companypageBack = unlessLinked([
  {
    on: ['publicgroupchatpage', 'privategroupchatpage', 'chatgroupppage', 'commcustchat'],
    act: () => stepBack(),
  },
  { on: ['privatechatgrouplist'], act: backTo('commcustchat', { companyid: 'EcommerceCommcuatId' }) },
  { on: ['aroundnewcommcustdetails'], act: backTo('around') },
])
