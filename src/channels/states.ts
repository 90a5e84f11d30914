import { planned } from '../shell/states'
import { paymentStates } from './payments/states'

export const channelStates = {
  ...paymentStates,
  commcustevents: planned<{ ID: string; EventName: string; publicId: string; ticketCost?: string }>({
    title: 'Events',
  }),
  EventDetails: planned<{ Jsondata?: object; PublicId?: string }>({ user: true, wallet: 'EventPage' }),
  admincommcustevents: planned<{ ID: string; Name: string; PrivaeChannelId: string }>(),
  mytickets: planned({ title: 'My Tickets' }),
  myticketsdetails: planned<{ ID: string; CustName: string; Type: string }>(),
  custEVenttransactions: planned<{ ID: string; custName: string }>(),
  fulleventimage: planned(),
  imagechannel: planned<{ ID: string; Name: string; Type: string; LabelName: string; ChannelIdv: string }>(),
  imagefull: planned<{
    comcustId: string
    CommcustName: string
    ID: string
    Type: string
    Index: string
    LabelName: string
    ChannelId: string
  }>(),
  sevicechannel: planned<{ ID: string; Name: string; Type: string; Labelname: string; ObjId: string }>(),
  textpublicchannel: planned<{ ID: string; Name: string; Text?: string }>(),
  voterListQuestions: planned<{ ID: string; privatechannelid: string; LableName: string; CommcustName: string }>(),
}
