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
export interface PushHandlers {
  registered(registrationId: string): void
  message(message: PushMessage): void
  failed(error: unknown): void
}

export const push = {
  /** Whether a message that is tapped can start the app */
  startsApp: onPhone,
  /** Registers for push messages; rejects where the device has no push service. */
  async start(handlers: PushHandlers) {
    if (onPhone) return startOnPhone(handlers)
    if (!demo) throw new Error('a browser has no push service')
    onDemoEvent('push', (message) => handlers.message(message))
    handlers.registered('demo-push-token')
  },
}

async function startOnPhone(handlers: PushHandlers) {
  // Android's plug-in ends the whole app without the push project's file
  if (!onIos && !import.meta.env.ANDROID_PUSH) throw new Error('this build has no push project')
  const { PushNotifications } = await import('@capacitor/push-notifications')
  const received = (foreground: boolean, note: { body?: string; data: { message?: string } }) =>
    // what Android hands over with a tap has no body
    handlers.message({ message: note.body ?? note.data.message, additionalData: { ...note.data, foreground } })
  await PushNotifications.addListener('registration', ({ value }) => handlers.registered(value))
  await PushNotifications.addListener('registrationError', handlers.failed)
  await PushNotifications.addListener('pushNotificationReceived', (note) => received(true, note))
  await PushNotifications.addListener('pushNotificationActionPerformed', ({ notification }) =>
    received(false, notification),
  )
  // at a first start the position is asked about first: the home screen waits for it
  await position.askPermission().catch(() => {})
  const { receive } = await askInTurn(PushNotifications)
  if (receive !== 'granted') throw new Error('push messages are not permitted')
  await PushNotifications.register()
}
