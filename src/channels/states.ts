/*
 * Gathers the states of the channel screens in one object, those of payments and events from their
 * own modules and the rest planned here with their parameters.
 */
import { planned } from '../shell/states'
import { eventStates } from './events/states'
import { paymentStates } from './payments/states'

/**
 * Keys must differ across the three sources: a later one silently replaces an earlier one of the
 * same name.
 */
export const channelStates = {
  ...paymentStates,
  ...eventStates,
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
