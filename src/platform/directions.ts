import { outside } from '../settings'
import { nativeDialogs } from './dialogs'

/** Latitude, longitude */
export type Place = [latitude: number, longitude: number]

/** The address of a map; where there is none, the user is told so. */
export function mapPage(query: string) {
  if (outside.mapPage) return `${outside.mapPage}maps?${query}`
  void nativeDialogs.alert('Maps are not available.')
  return undefined
}

export const directions = {
  /** Shows the way in the device's map app, or on a map page where there is none. */
  navigate(to: Place, from: Place) {
    // 0,0 stands for an unknown position, and the map then starts from where the device is
    const start = from.some(Boolean) ? `saddr=${from}&` : ''
    const page = mapPage(`${start}daddr=${to}`)
    if (page) globalThis.open?.(page, '_blank', 'noopener')
  },
}
