import { state, type StateOptions } from '../../shell/states'

const company = (options?: StateOptions) =>
  state<{ ID: string }>(() => import('./companypage.vue'), { title: 'Company', ...options })

/** There is no chat yet; its states say so. */
const chat = <P extends { ID?: string; Name?: string }>() => state<P>(() => import('./chat.vue'), { title: 'Chat' })

/** One page under two names, so that a way back to either finds it. */
const searched = company()

export const companypageStates = {
  customerdetails: company(),
  favouritecustomersdetails: company(),
  advancecustomerdetails: searched,
  advancecustomerdetailsDashboard: searched,
  restrictadvancecustomerdetails: company(),
  aroundnewcommcustdetails: company({ path: '/aroundnewcommcustdetails/:ID?' }),
  commcustchat: chat<{ ID?: string; Name?: string; companyid?: string }>(),
  chatgroupppage: chat(),
  groupchatpage: chat<{ ID: string; Name: string; customerid: string; Grpuporignal: string; CommCutname: string }>(),
  privatechatgrouplist: chat(),
  publicgroupchatpage: chat(),
  privategroupchatpage: chat(),
}
