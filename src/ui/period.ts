import { reactive, watch } from 'vue'
import { openPicker } from '../shell/dialogs'
import MomentWheel from './MomentWheel.vue'

type End = 'start' | 'end'

/**
 * The period that `PeriodFields` has chosen. `missing` marks the end that the user still has to give: the mark goes
 * with the next choice, and moves to an end that is emptied.
 */
export function choosePeriod(start?: Date, end?: Date) {
  const period = reactive({ start, end, missing: undefined as End | undefined })
  for (const side of ['start', 'end'] as const)
    watch(
      () => period[side],
      (moment) => period.missing && (period.missing = moment ? undefined : side),
      { flush: 'sync' },
    )
  return period
}
export type Period = ReturnType<typeof choosePeriod>

/** Lets the user choose a day and a time up to now; undefined when the user cancels. */
export const pickMoment = (title: string, initial = new Date()) => openPicker<Date>(MomentWheel, { title, initial })
