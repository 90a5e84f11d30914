import * as leaflet from 'leaflet'
import 'leaflet/dist/leaflet.css'
import './map.css'
import { outside } from '../settings'
import type { Place } from './directions'

export interface Pin {
  /** Stands on the pin */
  number: number
  /** Pins with the same number share one information window */
  window: number
  position: Place
  title: string
  /** Below the title in the window that a tap opens */
  lines: string[]
}

/** How close a map of companies is at first */
const ZOOM = 10
/** Longer than the map takes to zoom, in milliseconds */
const ZOOM_TIME = 400

const element = (tag: string, text: string) => Object.assign(document.createElement(tag), { textContent: text })

function windowContent({ title, lines }: Pin) {
  const content = document.createElement('div')
  content.append(element('strong', title), ...lines.map((line) => element('div', line)))
  return content
}

const pinIcon = (text: string) =>
  leaflet.divIcon({ className: 'map-pin', html: text, iconSize: [30, 30], iconAnchor: [15, 36] })

function ground(area: HTMLElement, options: leaflet.MapOptions) {
  if (!outside.mapTiles) throw new Error('maps are not available')
  const map = leaflet.map(area, { zoomControl: false, ...options })
  map.attributionControl.setPrefix(false)
  leaflet.tileLayer(outside.mapTiles, { maxZoom: 19 }).addTo(map)
  return map
}
/** Removes a map after a zoom that may be under way, which still needs it. */
const removeLater = (map: leaflet.Map) => setTimeout(() => map.remove(), ZOOM_TIME)

/**
 * Draws a map with one pin into an element. With `moved` the user can place the pin: by a tap, by dragging it, or with a
 * mouse by dragging the map under it. One finger scrolls the form that such a map belongs to; two move and zoom the map.
 */
export function drawPin(area: HTMLElement, place: Place, title: string, moved?: (place: Place) => void) {
  // a map that glides on would leave its pin behind
  const map = ground(area, { center: place, zoom: 18, inertia: false })
  const pin = leaflet.marker(place, { icon: pinIcon(''), draggable: !!moved, title, alt: title }).addTo(map)
  const tell = () => {
    const { lat, lng } = pin.getLatLng().wrap()
    moved?.([lat, lng])
  }
  if (moved) {
    area.style.touchAction = 'pan-y'
    const setDragging = ({ pointerType }: PointerEvent) =>
      map.dragging[pointerType === 'mouse' ? 'enable' : 'disable']()
    area.addEventListener('pointerdown', setDragging, { capture: true })
    map.on('click', ({ latlng }) => {
      pin.setLatLng(latlng)
      tell()
    })
    map.on('drag', () => pin.setLatLng(map.getCenter()))
    map.on('dragend', tell)
    pin.on('dragend', () => {
      map.panTo(pin.getLatLng())
      tell()
    })
  }
  return {
    show(there: Place) {
      if (pin.getLatLng().equals(there)) return
      pin.setLatLng(there)
      map.setView(there)
    },
    remove: () => removeLater(map),
  }
}

function addCircle(map: leaflet.Map, centre: Place, metres: number) {
  const circle = leaflet.circle(centre, { radius: metres, stroke: false, fillColor: '#FF6600' }).addTo(map)
  /** Hides the circle where it covers the whole view, and would only colour the map. */
  const shade = () => {
    const view = map.getBounds()
    const corners = [view.getNorthEast(), view.getNorthWest(), view.getSouthEast(), view.getSouthWest()]
    const covers = corners.every((corner) => map.distance(centre, corner) < metres)
    circle.setStyle({ fillOpacity: covers ? 0 : 0.3 })
  }
  map.on('moveend', shade)
  shade()
}

/**
 * Draws a map around a place into an element, with a circle of so many metres. Without a place, which 0,0 stands for,
 * it shows where its first pins are.
 */
export function drawMap(area: HTMLElement, centre: Place, metres: number) {
  const map = ground(area, { center: centre, zoom: ZOOM })
  leaflet.control.zoom({ position: 'bottomleft' }).addTo(map)
  let hasView = centre.some(Boolean)
  if (hasView) addCircle(map, centre, metres)
  const markers = new Map<Pin, leaflet.Marker>()
  const windows = new Map<number, leaflet.Popup>()
  function windowOf({ window }: Pin) {
    const found = windows.get(window)
    if (found) return found
    const made = leaflet.popup({ autoClose: false, closeOnClick: false, maxWidth: 240, offset: [0, -30] })
    windows.set(window, made)
    return made
  }
  return {
    add(pins: Pin[]) {
      for (const pin of pins) {
        const icon = pinIcon(String(pin.number))
        const marker = leaflet.marker(pin.position, { icon, title: pin.title, alt: `${pin.number}: ${pin.title}` })
        marker.on('click', () => windowOf(pin).setLatLng(pin.position).setContent(windowContent(pin)).openOn(map))
        markers.set(pin, marker.addTo(map))
      }
      if (hasView || !pins.length) return
      hasView = true
      map.fitBounds(
        pins.map(({ position }) => position),
        { maxZoom: ZOOM, padding: [40, 40] },
      )
    },
    open: (pin: Pin) => markers.get(pin)?.fire('click'),
    remove: () => removeLater(map),
  }
}
