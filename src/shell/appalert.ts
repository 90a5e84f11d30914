import { getCurrentScope, onScopeDispose } from 'vue'
import { dismissDialogs, openMessage } from './dialogs'
import { clearHighlight } from './menus'

export interface AlertSettings {
  /** A tap beside the alert does not close it */
  firm?: boolean
  /** Other dialogs stay open when it closes */
  alone?: boolean
}
let alertSettings: AlertSettings = {}

/** Changes how the app-wide alert behaves while the screen that calls this is open. */
export function dressAlert(settings: AlertSettings) {
  alertSettings = settings
  if (getCurrentScope())
    onScopeDispose(() => {
      if (alertSettings === settings) alertSettings = {}
    })
}

/** The app-wide alert: one text of the server, about surveys, registration or favourites. */
export async function appAlert(text: string) {
  const { firm, alone } = alertSettings
  clearHighlight()
  await openMessage({ title: 'Alert', html: text, buttons: ['OK'] }, { firm })
  if (!alone) dismissDialogs()
}
