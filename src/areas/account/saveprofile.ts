import type { EndUser } from '../../services/records'
import { registerService } from '../../services/registerservice'
import { inTurn } from '../../shell/screen'
import { replaceUser, user } from '../../shell/session'

/** Changes of the user's record. Each sends more than has changed, so it waits for what the one before has left. */
export const ownRecord = inTurn()

/** Saves changes of the user's own record; they are theirs only with the server's reply. */
export const saveProfile = (changes: EndUser) => ownRecord.change(() => save(changes))

async function save(changes: EndUser) {
  const saved = user()!
  const record = { ...saved, ...changes }
  const reply = await registerService.Updateprofile(saved.id, {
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
  replaceUser(reply)
}
