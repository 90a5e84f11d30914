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

/** Loads the side menu of whoever uses the app. The entry of the screen on show, or another one, is highlighted. */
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

/**
 * Loads anew what the frame shows around a screen. It highlights the entry of the side menu to which the screen belongs;
 * nobody waits for it.
 */
export function loadFrame(entry: string) {
  loadSideMenu(entry).catch(() => log.warn('no side menu'))
  loadSections().catch(() => log.warn('no footer'))
}

/** No item of the side menu or the footer stays highlighted. */
export function clearHighlight() {
  const { SidebaarmenuAfterreg = [], SidebaarmenuBeforereg = [], FooterdatafromsectionData = [] } = context
  for (const item of [...SidebaarmenuAfterreg, ...SidebaarmenuBeforereg, ...FooterdatafromsectionData])
    item.Clickedtab = false
}

/** The item that was tapped is highlighted, and stays so on what it leads to. */
export function highlight(item: { Clickedtab?: boolean }) {
  clearHighlight()
  item.Clickedtab = true
}

/** A menu of the frame that is open over the screen. */
export const openMenu = shallowRef<Ref<boolean>>()

/** A press of back closes a menu before it does anything else, and so does a screen that opens beneath it. */
export function closesOnBack(open: Ref<boolean>) {
  const close = () => void (openMenu.value === open && (openMenu.value = undefined))
  watch(open, (opens) => (opens ? (openMenu.value = open) : close()))
  // a screen takes its menu along before anything tells that the menu has closed
  onScopeDispose(close)
  watch(
    () => current.opened,
    () => (open.value = false),
  )
}
