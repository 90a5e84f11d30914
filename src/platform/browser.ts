import { onPhone } from './native'

export const inAppBrowser = {
  /** Opens a web address over the app, or in a new tab. */
  async open(url: string) {
    if (!onPhone) {
      globalThis.open?.(url, '_blank', 'noopener')
      return
    }
    const { Browser } = await import('@capacitor/browser')
    await Browser.open({ url })
  },
}
