import { state, type StateOptions } from '../../shell/states'

const company = (options?: StateOptions) =>
  state<{ ID: string }>(() => import('./companypage.vue'), { title: 'Company', ...options })

/** The chat is not available yet; its screen says so. */
const chat = () => state<{ ID?: string; Name?: string }>(() => import('./chat.vue'), { title: 'Chat' })

/** One page with two names, so that a way back to either finds it. */
const searched = company()

export const companypageStates = {
  customerdetails: company(),
  favouritecustomersdetails: company(),
  advancecustomerdetails: searched,
  advancecustomerdetailsDashboard: searched,
  restrictadvancecustomerdetails: company(),
  aroundnewcommcustdetails: company({ path: '/aroundnewcommcustdetails/:ID?' }),
  commcustchat: chat(),
  chatgroupppage: chat(),
}
