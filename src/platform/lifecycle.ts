import { demo } from '../settings'
import { onDemoEvent } from './demo'
import { onPhone } from './native'

export const lifecycle = {
  /** Calls for every press of the hardware back button. */
  async onBackButton(press: () => void) {
    if (onPhone) {
      const { App } = await import('@capacitor/app')
      await App.addListener('backButton', press)
    } else if (demo) onDemoEvent('back', press)
  },
  /** Ends the app; a browser page stays. */
  async exit() {
    if (!onPhone) return
    const { App } = await import('@capacitor/app')
    await App.exitApp()
  },
  async isOnline() {
    if (!onPhone) return globalThis.navigator?.onLine ?? true
    const { Network } = await import('@capacitor/network')
    return (await Network.getStatus()).connected
  },
}
