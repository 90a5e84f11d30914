/*
 * Declares the states of a company's pages and of the chats, with the parameters each one takes.
 * The company states share one parameter type, and their names are also keys of `hosts`, so a
 * rename has to be made there too.
 */
import { planned } from '../shell/states'

interface Company {
  ID: string
}

/**
 * The `?` in the path of `aroundnewcommcustdetails` lets its address match without an ID, although
 * the type demands one.
 */
export const companypageStates = {
  customerdetails: planned<Company>(),
  favouritecustomersdetails: planned<Company>(),
  advancecustomerdetails: planned<Company>(),
  advancecustomerdetailsDashboard: planned<Company>(),
  restrictadvancecustomerdetails: planned<Company>(),
  aroundnewcommcustdetails: planned<Company>({ path: '/aroundnewcommcustdetails/:ID?' }),
  // there is no chat yet; these states say so
  commcustchat: planned<{ ID?: string; Name?: string; companyid?: string }>({ title: 'Chat' }),
  chatgroupppage: planned<{ ID?: string; Name?: string }>({ title: 'Chat' }),
  groupchatpage: planned<{ ID?: string; Name?: string }>({ title: 'Chat' }),
  privatechatgrouplist: planned<{ ID?: string; Name?: string }>({ title: 'Chat' }),
  publicgroupchatpage: planned<{ ID?: string; Name?: string }>({ title: 'Chat' }),
  privategroupchatpage: planned<{ ID?: string; Name?: string }>({ title: 'Chat' }),
}
