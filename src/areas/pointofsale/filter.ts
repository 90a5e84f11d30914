import { computed, markRaw, reactive, ref } from 'vue'
import { dayText, momentText } from '../../rules/dates'
import { context } from '../../shell/context'
import { alert } from '../../shell/dialogs'
import { failureText } from '../../shell/failures'
import { current, goByName } from '../../shell/go'
import { log } from '../../shell/log'
import { preferences } from '../../shell/preferences'
import { once, whileOpen } from '../../shell/screen'
import { choosePeriod } from '../../ui/period'
import type { SearchField } from './list'
import { offered, reports, type PosReport, type Question, type Reply } from './reports'
import { membersOf, takeCompany, tillScreen } from './screen'
import type { Member } from './tills'

const seconds = (moment?: Date) => moment && moment.getTime() / 1000

/** The filter of a report: its period, its member, and the report's own choices. */
export function filter() {
  const { name, till, company, open, leaveFor } = tillScreen()
  const report = reports[name]!
  const here = whileOpen()
  const period = choosePeriod()
  const options = computed(() => {
    const { needs, options: all = [] } = report.choices ?? {}
    return offered({ needs }) ? all.filter(offered) : []
  })
  const form = reactive({
    member: undefined as string | undefined,
    type: report.choices?.options[0]!.value ?? 'ALL',
    by: 'transactionId' as SearchField,
    text: undefined as string | undefined,
  })
  const members = ref<Member[]>([])
  const needsMember = !!report.members?.endsWith('*')
  const missesMember = ref(false)

  /** Loads one report at a time, whichever button was pressed */
  const ask = once(async (question: Question) => {
    let reply: Reply | undefined
    try {
      reply = markRaw(await here(report.ask(till, company, question, 0)))
    } catch (error) {
      // the screen that opens tells the failure, and offers another try
      if (!report.opensAnyway) return alert(failureText(error))
    }
    const PosReport: PosReport = { company, filter: name, kind: till.kind, question, reply }
    if (report.opens !== 'pos') return open(report.opens, {}, { context: { PosReport } })
    // kept outside the history, so that a step back does not bring back a search that has ended
    preferences[till.mark] = 'entered'
    context.PosReport = PosReport
    return leaveFor('pos')
  })

  /** The typed text under the field that is searched; the other field is null. */
  function searched() {
    const text = form.text?.trim()
    return report.searches
      ? {
          transactionId: form.by === 'transactionId' ? text : null,
          endUserName: form.by === 'endUserName' ? text : null,
        }
      : {}
  }
  const memberName = () => members.value.find(({ id }) => id === form.member)?.name ?? 'ALL'

  const submit = once(async () => {
    const { start, end } = period
    if (!start !== !end) period.missing = start ? 'end' : 'start'
    missesMember.value = needsMember && !form.member
    if (period.missing || missesMember.value) return
    const shown = (moment?: Date) => moment && (report.days ? dayText : momentText)(moment)
    await ask({
      type: form.type,
      member: form.member,
      memberName: memberName(),
      start: seconds(start),
      end: seconds(end),
      from: shown(start),
      to: shown(end),
      ...searched(),
    })
  })
  const searchAlone = once(() => ask({ type: 'ALL', member: form.member, searchOnly: true, ...searched() }))

  takeCompany(company, here).catch(() => log.error('no company at the point of sale'))
  if (report.members)
    membersOf(till, company, here).then(
      (all) => (members.value = all),
      () => log.error('no members of the point of sale'),
    )

  return reactive({
    report,
    period,
    form,
    missesMember,
    options,
    members: computed(() => [
      // where no member is required, the choice can be taken back
      ...(needsMember ? [] : [{ text: 'Select Member', value: '' }]),
      { text: 'ALL', value: 'all' },
      ...members.value
        .filter(({ role }) => report.members !== 'Select Manager*' || /manager/i.test(role))
        .map(({ id, name: text }) => ({ text, value: id })),
    ]),
    submit,
    searchAlone,
    clear: () => goByName(current.name, current.params),
  })
}
