/*
 * Hands out questionnaires and keeps the voter records that members file for them. Each handler
 * ends in a check by member, which ties the caller to the company in the path or in the record.
 * The three writing routes share one function, file, which validates the request, merges it with
 * an earlier record if there is one, and stores the result in town.voters.
 */
import type { Context } from 'hono'
import type { StoredVoterRecord, VoterRecord } from '../../src/services/voterinfoservice.ts'
import { ownerOf, refuse, type Server } from '../access.ts'
import { newId, inSeconds } from '../town/town.ts'
import { personalFields, questionnaires, votersOf } from '../town/voters.ts'

/** What members of a channel for voters ask and file. Nobody else reads or writes there, and nobody in another's name. */
export function voterRoutes({ town, main, voter }: Server) {
  // Gives the person and not just a yes or no, because file needs the caller's id and name
  // afterwards.
  const member = (c: Context, commCustId: string | number | undefined) =>
    town.people.find(({ user, rights }) => user.id === ownerOf(town, c) && rights[commCustId!]?.includes('voter'))
  const noMember = (c: Context) => refuse(c, 'You are no member of this channel.', 403)

  main.get('/mobileApp/:commCustId/questionnairy/:channelId', (c) =>
    member(c, c.req.param('commCustId')) ? c.json(questionnaires[c.req.param('channelId')] ?? []) : noMember(c),
  )

  const path = '/mobileappext/privateChannelVoterInformation'
  voter.get(`${path}/:commCustId/:channelId/:questionaryId`, (c) =>
    member(c, c.req.param('commCustId')) ? c.json(votersOf(town, c.req.param('questionaryId'))) : noMember(c),
  )
  // Searches the records of all questionnaires. The result is the stored object itself, so
  // changing it changes the town.
  const stored = (id: unknown) => [...town.voters.values()].flat().find((record) => record.id === id)
  voter.get(`${path}/:id`, (c) => {
    // The record has to be found first, since it alone tells which company the caller must be a
    // member of.
    const record = stored(c.req.param('id'))
    if (!record) return refuse(c, 'There is no such voter.', 404)
    return member(c, record.commCustId) ? c.json({ data: [record] }) : noMember(c)
  })

  /** Files what a request holds, unless the server must refuse it. */
  async function file(c: Context, { withAnswers = false, isNew = false } = {}) {
    const record = await c.req.json<VoterRecord>()
    const person = member(c, record.commCustId)
    if (!person) return noMember(c)
    if (person.user.id !== record.designatedEndUserId) return refuse(c, 'This is not your name.', 403)
    const questionnaire = questionnaires[record.privateChannelId]?.find(
      ({ id }) => String(id) === String(record.questionaryId),
    )
    if (!questionnaire) return refuse(c, 'There is no such questionnaire.', 404)

    const [{ Personal, Global }] = record.submitForm
    // Gives the first name that has no entry or an undefined value. An empty text or null counts
    // as present.
    const lacks = (names: string[], entries: { name: string; value?: unknown }[]) =>
      names.find((name) => entries.find((entry) => entry.name === name)?.value === undefined)
    const questions = questionnaire.questionData.filter(({ required }) => required).map(({ name }) => name)
    // Missing personal fields are reported before missing answers, and required questions are
    // checked only when answers are being added.
    const missing = lacks(personalFields, Personal) ?? (withAnswers ? lacks(questions, Global) : undefined)
    if (missing) return refuse(c, `An answer is missing: ${missing}`)

    const earlier = isNew ? undefined : stored(record.id)
    if (!isNew && !earlier) return refuse(c, 'There is no such voter.', 404)
    // Later spreads win: what was sent replaces what was stored, and createdDtTime is the current
    // time only if neither brings one. The id and the name come last so that a request cannot set
    // them.
    const filed: StoredVoterRecord = {
      createdDtTime: inSeconds(),
      ...earlier,
      ...record,
      id: earlier?.id ?? newId('v'),
      designatedEndUserName: person.user.endUserName,
    }
    // earlier answers stay, unless the whole record is replaced
    const known = withAnswers ? earlier!.submitForm[0].Global : []
    // With a and b on file and b and c sent, the new b and c are stored and the old a is kept.
    const kept = known.filter(({ name }) => !Global.some((entry) => entry.name === name))
    filed.submitForm = [{ Personal, Global: [...Global, ...kept] }]
    // The earlier record is changed in place, so it keeps its position in its list and is not
    // filed twice.
    if (earlier) Object.assign(earlier, filed)
    else votersOf(town, record.questionaryId).push(filed)
    return c.json(
      isNew ? filed : { message: `${valueOf(filed, 'firstname')} ${valueOf(filed, 'lastname')} is on file.` },
    )
  }
  const valueOf = ({ submitForm }: StoredVoterRecord, wanted: string) =>
    submitForm[0].Personal.find(({ name }) => name === wanted)?.value

  // The flags choose the mode: create a record, add answers to one, or replace one. When
  // replacing, known is empty and answers that were not sent are dropped.
  voter.post(path, (c) => file(c, { isNew: true }))
  voter.put(`${path}/addingAddionalData`, (c) => file(c, { withAnswers: true }))
  voter.put(path, (c) => file(c))
}
