import { demo } from '../settings'
import { onDemoEvent } from './demo'
import { onIos, onPhone } from './native'
import { askInTurn } from './permission'
import { position } from './position'

/** A message as it arrives: its text, and the fields that the server set. */
export interface PushMessage {
  message?: string
  additionalData: { type?: string; foreground?: boolean } & Record<string, unknown>
}

export const push = {
  /** Hands over messages as they arrive. When this resolves, the one that was tapped to start the app is there. */
  async listen(received: (message: PushMessage) => void) {
    if (!onPhone) return demo ? onDemoEvent('push', received) : undefined
    const { PushNotifications } = await import('@capacitor/push-notifications')
    const take = (foreground: boolean, note: { body?: string; data: { message?: string } }) =>
      // what Android hands over with a tap has no body
      received({ message: note.body ?? note.data.message, additionalData: { ...note.data, foreground } })
    await PushNotifications.addListener('pushNotificationReceived', (note) => take(true, note))
    await PushNotifications.addListener('pushNotificationActionPerformed', ({ notification }) =>
      take(false, notification),
    )
    // the plug-in hands its listeners the messages that it has kept before it answers this call
    await PushNotifications.checkPermissions()
  },

  /** Registers for push messages; rejects where the device has no push service. */
  async register({ registered, failed }: { registered(registrationId: string): void; failed(error: unknown): void }) {
    if (!onPhone) {
      if (!demo) throw new Error('a browser has no push service')
      return registered('demo-push-token')
    }
    // without the push project's file, Android's plug-in would crash the app
    if (!onIos && !import.meta.env.ANDROID_PUSH) throw new Error('this build has no push project')
    const { PushNotifications } = await import('@capacitor/push-notifications')
    await PushNotifications.addListener('registration', ({ value }) => registered(value))
    await PushNotifications.addListener('registrationError', failed)
    // at the first start the permission for the position is asked for first, because the home screen waits for it
    await position.askPermission().catch(() => {})
    const { receive } = await askInTurn(PushNotifications)
    if (receive !== 'granted') throw new Error('push messages are not permitted')
    await PushNotifications.register()
  },
}
