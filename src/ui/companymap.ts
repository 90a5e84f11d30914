import { computed, reactive, ref, shallowRef } from 'vue'
import type { Place } from '../platform/directions'
import type { Pin } from '../platform/map'
import { METRES_PER_MILE, radiusSent } from '../rules/distances'
import { unique } from '../rules/lists'
import { latest } from '../shell/screen'

export interface CompanyMapSettings {
  /** Asks for one page of companies within a radius, counted from 0. */
  request: (page: number, radius: string | number) => Promise<Omit<Pin, 'number'>[]>
  /** The radii to choose from, and the one to start with */
  radii: readonly string[]
  radius: string
  /** Milliseconds from one page to the next, and how many there are at most */
  pause: number
  pages?: number
  /** Miles by which the circle is larger than the radius */
  margin?: number
  /** Whether pins with the same title share a chip below the map, or each has its own */
  chips: 'titles' | 'pins'
}

/** A map of its own; the pins on it grow page by page. */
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
export function companyMap({ request, pause, pages = Infinity, margin = 0, ...settings }: CompanyMapSettings) {
  const newest = latest()
  const shown = ref(false)
  const loading = ref(false)
  const failed = ref(false)
  const radius = ref(settings.radius)
  const drawing = shallowRef<Drawing>()
  const pins = shallowRef<Pin[]>([])
  /** Where the companies really are */
  let places: Place[] = []

  /** Puts a page of companies on the map, numbered on from the last one. */
  function add(points: Omit<Pin, 'number'>[]) {
    const first = places.length
    places = [...places, ...points.map(({ position }) => position)]
    const more = points.map((point, index) => ({
      ...point,
      number: first + index + 1,
      position: apart(point.position, first + index, places),
    }))
    pins.value = [...pins.value, ...more]
  }

  async function load(centre: Place) {
    const sent = radiusSent(radius.value)
    shown.value = true
    loading.value = true
    failed.value = false
    for (let page = 0; page < pages;) {
      const later = new Promise((resolve) => setTimeout(resolve, pause))
      const points = await newest(request(page, sent)).catch(() => undefined)
      loading.value = false
      if (page === 0) {
        failed.value = !points
        if (!points) return
        const metres = (Number(sent) + margin) * METRES_PER_MILE
        drawing.value = { number: (drawing.value?.number ?? 0) + 1, centre, metres }
        pins.value = []
        places = []
      }
      // a further page that failed is asked for again
      if (points) {
        if (!points.length) return
        add(points)
        page++
      }
      await newest(later)
    }
  }

  return reactive({
    shown,
    loading,
    failed,
    radii: settings.radii,
    radius,
    drawing,
    pins,
    chips: computed(() => {
      if (settings.chips === 'pins') return pins.value
      const titled = pins.value.filter(({ title }) => title)
      return unique(titled, 'title').sort((a, b) => a.title.localeCompare(b.title))
    }),
    load,
    close() {
      shown.value = false
      loading.value = false
      // no further page
      void newest(Promise.resolve())
    },
  })
}

export type CompanyMap = ReturnType<typeof companyMap>
