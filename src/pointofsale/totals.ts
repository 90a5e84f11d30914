/*
 * Works out and serves the totals of a batch report at a till. A pure function turns the raw
 * totals of the server into labelled lines and a net result for one type of transaction. The
 * screen's state is built around the report that was held when it opened: it is fetched if it has
 * no reply yet, and each choice of member or type fetches a new one. An answer replaces both the
 * local report and the one in the shared context, and the sums are computed again from it.
 */
import { computed, markRaw, reactive, ref } from 'vue'
import type { BatchReportTotals } from '../services/customer/pointofsale'
import { context } from '../shell/context'
import { alert } from '../shell/dialogs'
import { failureText } from '../shell/failures'
import { log } from '../shell/log'
import { preferences } from '../shell/preferences'
import { busyWhile, latest, whileOpen } from '../shell/screen'
import { askBatch, heldReport, offered, typeOf, types, type Occasion, type Question, type TypeName } from './reports'
import { membersOf, takeCompany, tillScreen } from './screen'
import type { Member } from './tills'

type Line = [label: string, amount: number]
interface Sums {
  lines: Line[]
  /**
   * Filled only for all types together with cash back, where refunds get a block of their own.
   */
  returned?: Line[]
  /** The terms of the last line, with their signs, and what they come to */
  net?: { terms: [sign: string, amount: number][]; result: number }
}

/** What the totals of a type come to, for a company with cash back or without. Amounts may arrive as text. */
export function sumsOf(totals: Partial<BatchReportTotals>, type: TypeName, cashBack: boolean): Sums {
  // Number() keeps later additions from joining texts: "12.50" becomes 12.5. An absent field
  // becomes NaN, which carries into each sum that uses it.
  const amount = (name: Exclude<keyof BatchReportTotals, 'contributes'>) => Number(totals[name])
  const [paid, refunds, cancelled] = [
    amount('totalTransProcessed'),
    amount('totalRefundProcessed'),
    amount('totalCancelledAmount'),
  ]
  const [back, fees, vat] = [amount('totalCashBackAmt'), amount('totalCashBackCC'), amount('totalCashBackVat')]
  const given = (totals.contributes ?? []).map(({ metaDataName, ...parts }) => ({
    name: metaDataName,
    amount: Number(parts.amount),
    fee: Number(parts.conCC),
    vat: Number(parts.vatAmt),
  }))
  // Adds amount, fee and VAT of every contribution, whereas the lines list only those with an
  // amount above 0. A contribution of 10 with a fee of 0.75 and VAT of 0.25 adds 11.
  const contributed = given.reduce((sum, part) => sum + part.amount + part.fee + part.vat, 0)
  const contributions = (total: string) =>
    given
      .filter((part) => part.amount > 0)
      .flatMap((part): Line[] => [
        [`${total}${part.name} Processed :`, part.amount],
        [`${total}Convenience Fees Processed :`, part.fee],
        [`${total}Convenience VAT Processed :`, part.vat],
      ])

  // Each entry is a function, so only the chosen type is worked out. The Record type makes the
  // compiler demand an entry for every type name.
  const ofType: Record<TypeName, () => Sums> = {
    // Without cash back the net is a single chain of terms: 100 paid, 11 contributed, 20 refunded
    // and 10 cancelled give 100 + 11 - 20 - 10 = 81.
    ALL() {
      if (!cashBack)
        return {
          lines: [
            ['Total Transactions Processed :', paid],
            ...contributions('Total '),
            ['Total Refunds Processed :', refunds],
            ['Total Cancelled Transactions Processed :', cancelled],
          ],
          net: {
            terms: [
              ['', paid],
              ['+', contributed],
              ['-', refunds],
              ['-', cancelled],
            ],
            result: paid + contributed - refunds - cancelled,
          },
        }
      // The refunded cash back amount already includes its fees and VAT. The cash back line below
      // therefore subtracts them, while the sum of what was returned takes the amount whole;
      // adding the fees again would count them twice.
      const [all, allFees, allVat] = [
        amount('totalCashBackRefundAmt'),
        amount('totalCashBackRefundCC'),
        amount('totalCashBackRefundVat'),
      ]
      const gross = contributed + paid + fees + vat + back
      // With refunds of 20, cash back refunds of 57 including 5 in fees and 2 in VAT, and 10
      // cancelled, this is 87. The lines show the same sum as 20 + 50 + 5 + 2 + 10.
      const returned = refunds + all + cancelled
      return {
        lines: [
          ['Gross Transaction Processed :', gross],
          ['Total Scan & Pay Processed :', paid],
          ['CASH Back Processed :', back],
          ['Convenience Fees Processed :', fees],
          ['Convenience VAT Processed :', vat],
          ...contributions(''),
        ],
        returned: [
          ['$can & Pay Refunds :', refunds],
          ['CashBack Refunds :', all - allFees - allVat],
          ['Convenicence Fees Refunds :', allFees],
          ['Convenicence Fees VAT Refunds :', allVat],
          ['Cancelled Processed :', cancelled],
        ],
        net: {
          terms: [
            ['', gross],
            ['-', returned],
          ],
          result: gross - returned,
        },
      }
    },
    'Contribution Transactions': () => ({ lines: contributions('Total ') }),
    Refunds: () => ({ lines: [['Total Scan & Pay Refunds :', refunds]] }),
    'Cancelled Transactions': () => ({ lines: [['Total Cancelled Transactions Processed :', cancelled]] }),
    Cashback: () => ({
      lines: [
        ['Total CASH Back Processed :', back],
        ['Total Net CASH Back Convenience Fee Processed :', fees],
        ['Total Net CASH Back VAT Processed :', vat],
      ],
    }),
    Revenue: () => ({ lines: [['Total Revenue Processed :', amount('totalRevPartRev')]] }),
  }
  return ofType[type]()
}

/** The totals of a batch report; another member or type can be chosen, which asks anew. */
export function totals() {
  const { till, company, open, leaveFor } = tillScreen()
  const here = whileOpen()
  const newest = latest()
  const loading = busyWhile()
  const held = heldReport(till, company, 'posbatchreport')
  const report = ref(held)
  const question = ref<Question>(held?.question ?? { type: 'ALL' })
  const failed = ref(false)
  const members = ref<Member[]>([])

  /** Only the latest choice counts; one that fails is taken back. */
  async function ask(wanted: Question, occasion: Occasion) {
    // Set before the answer arrives, so the choice shows at once while the old totals stay in
    // place.
    question.value = wanted
    failed.value = false
    try {
      const reply = await newest(loading.during(askBatch(till, company, wanted, occasion)))
      // The other fields of the held report are carried over. The reply is marked raw so that Vue
      // does not wrap it in deep proxies.
      report.value = context.PosReport = { ...held!, question: wanted, reply: markRaw(reply) }
    } catch (error) {
      // The report still has the question it last answered, so the choice returns to what the
      // totals on screen belong to. With earlier totals to show, an alert is enough; without them
      // the failed flag is set.
      question.value = report.value!.question
      if (report.value!.reply) await alert(failureText(error))
      else failed.value = true
    }
  }

  preferences[till.mark] = ''
  if (held) {
    // A held report that already has its reply is shown without asking the server. Company and
    // members load independently, and a failure there is only logged.
    if (!held.reply) void ask(held.question, 'submit')
    takeCompany(company, here).catch(() => log.error('no company at the point of sale'))
    membersOf(till, company, here).then(
      (all) => (members.value = all),
      () => log.error('no members of the point of sale'),
    )
  } else leaveFor('posbatchreport')

  return reactive({
    question,
    loading,
    failed,
    again: () => ask(question.value, 'submit'),
    sums: computed(() => {
      // The type comes from the report rather than from the current choice. Otherwise, while a new
      // type loads, the old reply would be summed up as that type.
      const { reply, question: asked } = report.value ?? {}
      return reply && sumsOf(reply.totals, asked!.type as TypeName, context.ScanandpayCashbackstatus === true)
    }),
    members: computed(() =>
      [{ id: 'all', name: 'ALL', position: 1 } as Member, ...members.value]
        .toSorted((a, b) => (a.position ?? Infinity) - (b.position ?? Infinity) || 0)
        .map(({ id, name }) => ({ text: name, value: id })),
    ),
    types: computed(() => {
      // Sorting is stable, so apart from the contributions the names keep the order in which the
      // types are declared.
      const names = Object.keys(types).filter((name) => offered(typeOf({ type: name })))
      // contributions come last here
      return names.sort((a, b) => Number(a.startsWith('Contribution')) - Number(b.startsWith('Contribution')))
    }),
    chooseMember(member: string) {
      // The entry for all members is added only to the displayed list, so its id is not found here
      // and falls back to the name ALL.
      const memberName = members.value.find(({ id }) => id === member)?.name ?? 'ALL'
      return ask({ ...question.value, member, memberName }, 'member')
    },
    chooseType: (type: string) => ask({ ...question.value, type }, 'type'),
    // Hands over the last answered report, not a choice that is still loading.
    viewDetails: () => open('posbatchreportdetails', {}, { context: { PosReport: report.value } }),
  })
}
