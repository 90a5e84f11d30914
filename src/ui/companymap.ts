import { computed, reactive, ref, shallowRef } from 'vue'
import type { Place } from '../platform/directions'
import type { Pin } from '../platform/map'
import { isPlace, METRES_PER_MILE } from '../rules/distances'
import { unique } from '../rules/lists'
import { latest, pause } from '../shell/screen'

type Point = Omit<Pin, 'number' | 'window'>

export interface MapPage {
  points: Point[]
  /** Miles from the centre to the circle */
  reach: number
  /** Another page follows */
  more?: boolean
}

export interface CompanyMapSettings {
  /** Asks for one page of companies, counted from 0. */
  request: (page: number) => Promise<MapPage>
  /** Where the companies were asked for */
  centre: () => Place
  /** Milliseconds from one page to the next */
  pause?: number
  /** A further page that failed is asked for again; else the map stays without it. */
  asksAgain?: boolean
  /** Each page has an information window of its own; else all pins share one. */
  windowPerPage?: boolean
  /** Whether pins with the same title share a chip below the map, or each has its own */
  chips: 'titles' | 'pins'
}

/** One map, to which pins are added page by page */
export interface Drawing {
  number: number
  centre: Place
  metres: number
}

/** Moves a pin by a hair's breadth where another one stands, which would hide it. */
function apart(position: Place, place: number, all: Place[]): Place {
  const match = all.findLastIndex(([lat, lon], other) => other !== place && lat === position[0] && lon === position[1])
  if (match < 0) return position
  const most = Number(`1.000010${match}`)
  const factor = () => 0.99999 + Math.random() * (most - 0.99999)
  return [position[0] * factor(), position[1] * factor()]
}

/** A map of the companies around a place. While it is on show, its pages follow one another by themselves. */
export function companyMap(settings: CompanyMapSettings) {
  const newest = latest()
  const loading = ref(false)
  const failed = ref(false)
  const drawing = shallowRef<Drawing>()
  const pins = shallowRef<Pin[]>([])
  /** Where the companies really are */
  let places: Place[] = []
  let drawings = 0

  function clear() {
    loading.value = failed.value = false
    drawing.value = undefined
    pins.value = places = []
    // drops a page that is under way
    void newest(Promise.resolve())
  }

  /** Puts a page of companies on the map, numbered on from the last one. An address without a place has no pin. */
  function add(found: Point[], page: number) {
    const points = found.filter(({ position }) => isPlace(position))
    const first = places.length
    places = [...places, ...points.map(({ position }) => position)]
    const more = points.map((point, index) => ({
      ...point,
      number: first + index + 1,
      window: settings.windowPerPage ? page : 0,
      position: apart(point.position, first + index, places),
    }))
    pins.value = [...pins.value, ...more]
  }

  async function load(wait = 0) {
    loading.value = true
    failed.value = false
    if (wait) await newest(pause(wait))
    for (let page = 0, more: boolean | undefined = true; more;) {
      const later = pause(settings.pause ?? 0)
      const reply = await newest(settings.request(page)).catch(() => undefined)
      loading.value = false
      if (page === 0) {
        failed.value = !reply
        if (!reply) return
        drawing.value = { number: ++drawings, centre: settings.centre(), metres: reply.reach * METRES_PER_MILE }
        pins.value = places = []
      }
      if (reply) {
        add(reply.points, page++)
        more = reply.more
      } else more = settings.asksAgain
      if (more) await newest(later)
    }
  }

  return reactive({
    loading,
    failed,
    drawing,
    pins,
    chips: computed(() => {
      if (settings.chips === 'pins') return pins.value
      const titled = pins.value.filter(({ title }) => title)
      return unique(titled, 'title').sort((a, b) => a.title.localeCompare(b.title))
    }),
    /** Draws the map anew, after a pause in which nothing newer was asked for. */
    load,
    clear,
  })
}

export type CompanyMap = ReturnType<typeof companyMap>
