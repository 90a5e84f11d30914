import type { Id } from '../rules/ids'
import { get, getList, main, post, put, voter } from './http'
import type { Envelope } from './records'

/** A field of a voter form. While a form is open its answers are held here. */
export interface VoterFormField {
  /** How it is entered: text, number, date, radio, email, gps, or a choice of one or several options */
  type: string
  name: string
  label: string
  required?: boolean
  options?: { name: string }[]
  placeholder?: string
  value?: unknown
  /** Completed years, with the date of birth only */
  age?: number
  /** A second answer in free text */
  Othervalue?: string
}

export interface VoterQuestionnaire {
  id: Id
  questionaryName: string
  questionData: VoterFormField[]
}

/** The home position is latitude and longitude, 0 and 0 while unknown. */
export type PersonalAnswer = Pick<VoterFormField, 'name' | 'label' | 'value' | 'age'>
export type GlobalAnswer = Pick<VoterFormField, 'name' | 'label' | 'value' | 'Othervalue'>

export interface VoterRecord {
  /** Absent until the server has stored the record */
  id?: Id
  /** Who files it */
  designatedEndUserId: Id
  commCustId: Id
  questionaryId: Id
  privateChannelId: Id
  submitForm: [{ Personal: PersonalAnswer[]; Global: GlobalAnswer[] }]
}
export type StoredVoterRecord = VoterRecord & {
  id: Id
  designatedEndUserName?: string
  createdDtTime?: number | string
}

export const voterinfoservice = {
  getListquestionaries: (commCustId: Id, channelId: Id) =>
    getList<VoterQuestionnaire>(main`mobileApp/${commCustId}/questionnairy/${channelId}`),
  getallrecordswtrquestionareid: (commCustId: Id, channelId: Id, questionnaireId: Id) =>
    getList<StoredVoterRecord>(
      voter`mobileappext/privateChannelVoterInformation/${commCustId}/${channelId}/${questionnaireId}`,
    ),
  getsearchrecordswtrquestonareid: (recordId: Id) =>
    get<Envelope<StoredVoterRecord>>(voter`mobileappext/privateChannelVoterInformation/${recordId}`),

  /** A new record is filed in two steps: its personal part first, then the whole with the id that it got. */
  PVMPostdataNewform: (record: VoterRecord) =>
    post<StoredVoterRecord>(voter`mobileappext/privateChannelVoterInformation`, record),
  PVMNewUpdatedataform: (record: VoterRecord) =>
    put<{ message?: string }>(voter`mobileappext/privateChannelVoterInformation/addingAddionalData`, record),
  PVMUpdatedataform: (record: VoterRecord) =>
    put<{ message?: string }>(voter`mobileappext/privateChannelVoterInformation`, record),

  getquestionarieswithquestiondata: (commCustId: Id, channelId: Id, questionnaireId: Id) =>
    get(voter`mobileappext/prospectiveVoter/${commCustId}/${channelId}/${questionnaireId}/questionnairyQuestion`),
}
