import type { EndUser } from '../../services/records'
import { registerService } from '../../services/registerservice'
import { isRefusal } from '../../shell/failures'
import { inTurn } from '../../shell/screen'
import { refreshUser, replaceUser, user } from '../../shell/session'

/** Changes of the user's record are saved one by one, in the order in which they were made. */
export const ownRecord = inTurn()

/** As text, in which a missing value is like an empty one, or like "no" */
const text = (value: unknown) => String(value || '').trim()
/** Whether a record has these changes; a field without a value was left as it was. */
const holds = (record: EndUser, changes: EndUser) =>
  (Object.keys(changes) as (keyof EndUser)[]).every(
    (field) => changes[field] === undefined || text(record[field]) === text(changes[field]),
  )

/**
 * Sends changes of the user's record, in a turn of `ownRecord`. A request holds the unchanged fields too, so the record
 * is loaded before: another phone may have changed them. After a lost answer it tells whether the changes were saved.
 */
export async function sendChanges(changes: EndUser, send: (record: EndUser) => Promise<unknown>) {
  const record = { ...(await refreshUser()), ...changes }
  try {
    await send(record)
  } catch (error) {
    const now = isRefusal(error) ? undefined : await refreshUser().catch(() => undefined)
    if (!now || !holds(now, changes)) throw error
  }
}

/** Saves changes of the user's record, and takes over what the server has made of it. */
export const saveProfile = (changes: EndUser) =>
  ownRecord.change(() =>
    sendChanges(changes, async (record) => {
      const saved = await registerService.Updateprofile(record.id!, {
        endUserName: record.endUserName?.trim(),
        endUserEmailAddr: record.endUserEmailAddr?.trim(),
        gender: record.gender,
        selectedMonth: record.selectedMonth,
        year: record.year,
        radius: record.radius,
        address: record.address,
        state: record.state,
        city: record.city,
        postalcode: record.postalcode,
        position: record.position ?? [0, 0],
      })
      if (user()?.id === record.id) replaceUser(saved)
    }),
  )
