/*
 * Describes the device in one shape for both cases: a phone answers through Capacitor's plug-in, a
 * browser through an id kept in storage and fixed values.
 */
import { onPhone } from './native'
import { storage } from './storage'

export interface DeviceInfo {
  uuid: string
  platform: string
  version: string
  model: string
}

/** A browser is known by a random id, which it stores. */
async function browserDevice(): Promise<DeviceInfo> {
  const uuid = (await storage.load())['device-id'] ?? crypto.randomUUID()
  await storage.set('device-id', uuid)
  return { uuid, platform: 'browser', version: '', model: 'Browser' }
}

export async function readDevice(): Promise<DeviceInfo> {
  if (!onPhone) return browserDevice()
  const { Device } = await import('@capacitor/device')
  const [{ identifier }, { platform, osVersion, model }] = await Promise.all([Device.getId(), Device.getInfo()])
  // Whatever is not 'ios' counts as Android, which holds only because browsers have returned
  // above.
  return { uuid: identifier, platform: platform === 'ios' ? 'iOS' : 'Android', version: osVersion, model }
}
