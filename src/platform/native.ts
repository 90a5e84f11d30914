import { Capacitor } from '@capacitor/core'

/** True on a phone, where the Capacitor plug-ins answer; false in a browser. */
export const onPhone = Capacitor.isNativePlatform()
export const onIos = Capacitor.getPlatform() === 'ios'
