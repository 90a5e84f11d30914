/*
 * Carries out the taps of a company page. run() looks the operation up in a table of actions
 * handled here and passes those that are not in it to runEntry; either way the tap's remaining
 * values become the arguments.
 */
import { directions } from '../../platform/directions'
import { alert } from '../../shell/dialogs'
import { preferences } from '../../shell/preferences'
import { signedIn } from '../../shell/session'
import { toggleFavourite } from '../../ui/favourites'
import { runEntry } from './entries'
import { Apppageglobalinks, externalLink } from './links'
import type { Entries, OwnEntries, Tap } from './menu'
import { logTap, type OpenCompany } from './page'

/** The taps that the page handles itself, without opening a screen. */
const own: { [K in keyof OwnEntries]: (page: OpenCompany, ...values: OwnEntries[K]) => unknown } = {
  async toggleFavourite(page) {
    // Logged before the sign-in test, so a guest's refused tap is counted too.
    logTap(page, ' - Click on Fav icon')
    const { name, marks, forUsers } = page.variant
    if (forUsers && !signedIn()) return alert('Please register to select as a favorite')
    const done = toggleFavourite(page.Customer, page.busy.during)
    const stillHere = page.here(done)
    const change = await done
    // On customerdetails the logged text begins " - - Click", elsewhere " - Click".
    const dash = name === 'customerdetails' ? ' -' : ''
    if (change) logTap(page, `${dash} - Click on Fav icon and Fav status-${change}`)
    // Any other result, such as a removed favourite, leaves the preference as it was.
    if ((await stillHere) !== 'Favourited') return
    preferences.IndivudualAllCoupon = marks.IndivudualAllCoupon
  },
  ShowMap(page, latitude, longitude) {
    directions.navigate([latitude, longitude], page.start())
    // A signed-in user's entry has two blanks before "directions", a guest's has one.
    logTap(page, ` - route Map ${signedIn() ? ' ' : ''}directions${latitude},${longitude}`)
  },
  externalLink,
  Apppageglobalinks,
}
/**
 * Object.hasOwn ignores inherited names, so "toString" would go to runEntry.
 */
const isOwn = (operation: string): operation is keyof OwnEntries => Object.hasOwn(own, operation)

/** Runs the action of a row, a tile or a contact button. */
export async function run(page: OpenCompany, [operation, ...values]: Tap) {
  if (!isOwn(operation)) await runEntry(page, operation, values as Entries[typeof operation])
  else await (own[operation] as (page: OpenCompany, ...values: unknown[]) => unknown)(page, ...values)
}
