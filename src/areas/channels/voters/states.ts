/*
 * Ties the voter screens to lazily loaded components and types the parameters that each state
 * takes.
 */
import type { VoterQuestionnaire } from '../../../services/voterinfoservice'
import { state } from '../../../shell/states'

interface Form {
  QuestionId: string
  /** The questionnaire alone, in a list */
  FormOBJ: VoterQuestionnaire[]
  CommcustId: string
  PrivateChannelId: string
  QuestionnaireName: string
}
/**
 * Shared by two states: voterform() takes the name voterformdetails as a new voter, and otherwise
 * loads the record that SearchName names.
 */
const form = () => import('./voterform.vue')

export const voterStates = {
  voterListQuestions: state<{ ID: string; privatechannelid: string; LableName: string; CommcustName: string }>(
    () => import('./voterlistquestions.vue'),
    { user: true },
  ),
  votersearch: state<{
    Qname: string
    ID: string
    /**
     * The search starts with this list and keeps it if its own refresh fails.
     */
    JSONOBJ: VoterQuestionnaire[]
    Commcustid: string
    PrivatechannelId: string
  }>(() => import('./votersearch.vue'), { user: true }),
  voterformdetails: state<Form>(form, { user: true }),
  votereditform: state<Form & { /** The record's id */ SearchName: string }>(form, { user: true }),
}
