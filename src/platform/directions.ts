import { outside } from '../settings'

/** Latitude, longitude */
export type Place = [latitude: number, longitude: number]

export const directions = {
  /** Opens whatever shows the way on this device: its map app, or a map page where there is none. */
  navigate(to: Place, from: Place) {
    // 0,0 stands for an unknown position, and the map then starts from where the device is
    const start = from.some(Boolean) ? `saddr=${from}&` : ''
    globalThis.open?.(`${outside.mapPage}maps?${start}daddr=${to}`, '_blank', 'noopener')
  },
}
