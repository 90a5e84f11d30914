/*
 * Loads the questionnaires of one channel and opens the voter search for the one that is tapped.
 * The ids from this screen's parameters are handed on with it, since the search loads its records
 * by them.
 */
import { reactive } from 'vue'
import type { VoterQuestionnaire } from '../../../services/voterinfoservice'
import { voterinfoservice } from '../../../services/voterinfoservice'
import { go, paramsOf, setTitle } from '../../../shell/go'
import { loaded } from '../../../shell/screen'

/** What a company asks voters: the questionnaires of one of its channels. */
export function voterlistquestions() {
  const { ID = '', privatechannelid = '', LableName = '', CommcustName = '' } = paramsOf('voterListQuestions')
  setTitle(LableName)
  const { data, ...list } = loaded(() => voterinfoservice.getListquestionaries(ID, privatechannelid))
  // The questionnaire itself goes along too, so that the search has questions to pass to a form
  // before any refresh.
  const clickonquestionnaire = (questionnaire: VoterQuestionnaire) =>
    go('votersearch', {
      Qname: questionnaire.questionaryName,
      ID: questionnaire.id,
      JSONOBJ: [questionnaire],
      Commcustid: ID,
      PrivatechannelId: privatechannelid,
    })
  return reactive({ ...list, questionnaires: data, CommcustName, clickonquestionnaire })
}
