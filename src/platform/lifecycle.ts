import { demo } from '../settings'
import { onDemoEvent } from './demo'
import { backOnDrawn } from './dialogs'
import { onPhone } from './native'

export const lifecycle = {
  /** Calls for every press of the hardware back button. */
  async onBackButton(press: () => void) {
    if (onPhone) {
      const { App } = await import('@capacitor/app')
      await App.addListener('backButton', press)
    } else if (demo) onDemoEvent('back', () => backOnDrawn() || press())
  },
  /** Ends the app. A browser page stays, and so does an app on iOS, where none may end itself. */
  async exit() {
    if (!onPhone) return
    const { App } = await import('@capacitor/app')
    await App.exitApp().catch(() => {})
  },
  async isOnline() {
    if (!onPhone) return globalThis.navigator?.onLine ?? true
    const { Network } = await import('@capacitor/network')
    return (await Network.getStatus()).connected
  },
}
