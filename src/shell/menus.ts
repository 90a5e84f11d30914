import { onScopeDispose, shallowRef, watch, type Ref } from 'vue'
import { byPosition, placeIn } from '../rules/lists'
import type { MenuItem } from '../services/records'
import { registerService } from '../services/registerservice'
import { context } from './context'
import { current } from './go'
import { log } from './log'
import { loadSections } from './sections'
import { signedIn } from './session'

declare module './context' {
  interface AppContext {
    /** Entries of the side menu after and before registration */
    SidebaarmenuAfterreg: MenuItem[]
    SidebaarmenuBeforereg: MenuItem[]
  }
}

/** Loads the side menu of the user or visitor, and highlights in it the current screen or another `entry`. */
export async function loadSideMenu(entry = current.name) {
  const registered = signedIn()
  const items = await (registered
    ? registerService.getTransactionEnduserAfter()
    : registerService.getTransactionEnduserBeforereg())
  const menu = items
    .map((item) => ({
      ...item,
      position: placeIn(item.position),
      Clickedtab: registered && item.redirectionLink === entry,
    }))
    .sort(byPosition)
  if (registered) context.SidebaarmenuAfterreg = menu
  else context.SidebaarmenuBeforereg = menu
}

/** Starts to reload the side menu, with the entry to which the screen belongs highlighted, and the footer. */
export function loadFrame(entry: string) {
  loadSideMenu(entry).catch(() => log.warn('no side menu'))
  loadSections().catch(() => log.warn('no footer'))
}

/** Removes the highlight from the side menu and the footer. */
export function clearHighlight() {
  const { SidebaarmenuAfterreg = [], SidebaarmenuBeforereg = [], FooterdatafromsectionData = [] } = context
  for (const item of [...SidebaarmenuAfterreg, ...SidebaarmenuBeforereg, ...FooterdatafromsectionData])
    item.Clickedtab = false
}

/** Highlights the item that was tapped, and no other; it stays so on the screen that it opens. */
export function highlight(item: { Clickedtab?: boolean }) {
  clearHighlight()
  item.Clickedtab = true
}

/** A menu of the frame that is open over the screen. */
export const openMenu = shallowRef<Ref<boolean>>()

/** Makes a press of back close this menu before it does anything else. A screen that opens beneath closes it too. */
export function closesOnBack(open: Ref<boolean>) {
  const close = () => void (openMenu.value === open && (openMenu.value = undefined))
  watch(open, (opens) => (opens ? (openMenu.value = open) : close()))
  // a menu that goes with its screen does not change `open` first
  onScopeDispose(close)
  watch(
    () => current.opened,
    () => (open.value = false),
  )
}
