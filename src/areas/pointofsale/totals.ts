import { computed, markRaw, reactive, ref } from 'vue'
import { context } from '../../shell/context'
import { alert } from '../../shell/dialogs'
import { listen } from '../../shell/events'
import { failureText } from '../../shell/failures'
import { log } from '../../shell/log'
import { latest, whileOpen } from '../../shell/screen'
import { askBatch, heldReport, offered, typeOf, types, upToDate, type Question, type TypeName } from './reports'
import { membersOf, takeCompany, tillScreen } from './screen'
import { sumsOf } from './sums'
import type { Member } from './tills'

/** The totals of a batch report. Choosing another member or type loads them again. */
export function totals() {
  const { till, company, open, leaveFor } = tillScreen()
  const here = whileOpen()
  const newest = latest()
  const held = heldReport(till, company, 'posbatchreport')
  const report = ref(held)
  const question = ref<Question>(held?.question ?? { type: 'ALL' })
  const failed = ref(false)
  const members = ref<Member[]>([])

  /**
   * Loads the report of the latest choice. After a failure the choice before is restored, with its totals unless these
   * are old.
   */
  async function ask(wanted: Question) {
    question.value = wanted
    failed.value = false
    try {
      const reply = await newest(askBatch(till, company, wanted))
      report.value = context.PosReport = { ...held!, question: wanted, reply: markRaw(reply) }
    } catch (error) {
      question.value = report.value!.question
      // old totals do not come back while the next try is under way
      report.value!.reply = upToDate(report.value!.reply)
      if (report.value!.reply) await alert(failureText(error))
      else failed.value = true
    }
  }

  const again = () => ask(question.value)
  if (held) {
    if (!held.reply) void again()
    listen('settled', again)
    takeCompany(company, here).catch(() => log.error('no company at the point of sale'))
    membersOf(till, company, here).then(
      (all) => (members.value = all),
      () => log.error('no members of the point of sale'),
    )
  } else leaveFor('posbatchreport')

  return reactive({
    question,
    /** The figures on show are still those of an earlier choice */
    outdated: computed(() => question.value !== report.value?.question),
    failed,
    again,
    sums: computed(() => {
      const { reply, question: asked } = report.value ?? {}
      return reply && sumsOf(reply, asked!.type as TypeName, context.ScanandpayCashbackstatus === true)
    }),
    members: computed(() =>
      [{ id: 'all', name: 'ALL', position: 1 } as Member, ...members.value]
        .toSorted((a, b) => (a.position ?? Infinity) - (b.position ?? Infinity) || 0)
        .map(({ id, name }) => ({ text: name, value: id })),
    ),
    types: computed(() => {
      const names = Object.keys(types).filter((name) => offered(typeOf({ type: name })))
      // contributions come last here
      return names.sort((a, b) => Number(a.startsWith('Contribution')) - Number(b.startsWith('Contribution')))
    }),
    chooseMember(member: string) {
      const memberName = members.value.find(({ id }) => id === member)?.name ?? 'ALL'
      return ask({ ...question.value, member, memberName, occasion: 'member' })
    },
    chooseType: (type: string) => ask({ ...question.value, type, occasion: 'type' }),
    viewDetails: () => open('posbatchreportdetails', {}, { context: { PosReport: report.value } }),
  })
}
