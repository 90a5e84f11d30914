import type { EndUser } from '../../services/records'
import { registerService } from '../../services/registerservice'
import { inTurn } from '../../shell/screen'
import { replaceUser, user } from '../../shell/session'

/** Saves of the user's record run one by one: each also sends fields that the one before may have changed. */
export const ownRecord = inTurn()

/** Saves changes of the user's record, and takes them over once the server has confirmed them. */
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
