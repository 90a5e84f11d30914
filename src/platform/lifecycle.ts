import { SystemBars, SystemBarsStyle, SystemBarType } from '@capacitor/core'
import { demo } from '../settings'
import { onDemoEvent } from './demo'
import { backOnDrawn } from './dialogs'
import { onPhone } from './native'

/** Android's web views from this version on reach beneath the bars of the system. */
const REACHES_BENEATH_BARS = 140

export const lifecycle = {
  /** Makes the signs of Android's navigation bar dark where the app's white ground lies behind them. */
  async fitNavigationBar() {
    const version = /Android.*Chrome\/(\d+)/.exec(globalThis.navigator?.userAgent ?? '')?.[1]
    if (!onPhone || Number(version ?? 0) < REACHES_BENEATH_BARS) return
    await SystemBars.setStyle({ style: SystemBarsStyle.Light, bar: SystemBarType.NavigationBar })
  },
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
  /** Resolves once the user can see the app: at once, or when it comes back from the background. */
  inSight: () =>
    new Promise<void>((resolve) => {
      if (globalThis.document?.visibilityState !== 'hidden') return resolve()
      document.addEventListener('visibilitychange', () => resolve(), { once: true })
    }),
  /** Calls each time the app comes back into view, with the milliseconds for which it was away. */
  onReturn(back: (away: number) => void) {
    let left = Date.now()
    globalThis.document?.addEventListener('visibilitychange', () => {
      if (document.visibilityState === 'hidden') left = Date.now()
      else back(Date.now() - left)
    })
  },
  async isOnline() {
    if (!onPhone) return globalThis.navigator?.onLine ?? true
    const { Network } = await import('@capacitor/network')
    return (await Network.getStatus()).connected
  },
  /** Without a network, calls once when it is back, however often the same function was given. */
  async onNetworkBack(back: () => void) {
    // listens first, since the network may come while the phone is asked for it
    globalThis.addEventListener?.('online', back, { once: true })
    if (await lifecycle.isOnline()) globalThis.removeEventListener?.('online', back)
  },
}
