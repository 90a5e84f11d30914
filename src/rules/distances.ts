const radians = (degrees: number) => (degrees * Math.PI) / 180

/** Statute miles between two points on the globe. */
function miles(lat1: number, lon1: number, lat2: number, lon2: number) {
  const a = radians(lat1)
  const b = radians(lat2)
  const cosine = Math.sin(a) * Math.sin(b) + Math.cos(a) * Math.cos(b) * Math.cos(radians(lon1 - lon2))
  // rounding can lift the cosine of one and the same place just above 1
  const arc = Math.acos(Math.min(1, Math.max(-1, cosine)))
  return ((arc * 180) / Math.PI) * 60 * 1.1515
}

/** Statute miles from an origin; an origin of exactly 0,0 means "unknown" and gives 0. */
export const GetDistance = (lat1: number, lon1: number, lat2: number, lon2: number) =>
  lat1 === 0 && lon1 === 0 ? 0 : miles(lat1, lon1, lat2, lon2)

/** The distance in kilometres ("K"), nautical miles ("N") or else statute miles; 0,0 is a place like any other here. */
export function GetDistanceWithUnits(lat1: number, lon1: number, lat2: number, lon2: number, unit: string) {
  const factor = unit === 'K' ? 1.609344 : unit === 'N' ? 0.8684 : 1
  return miles(lat1, lon1, lat2, lon2) * factor
}

// made only at its first use, because making it takes a slow phone a tenth of a second
let twoDecimals: Intl.NumberFormat | undefined

/** A distance as it is shown: "1,234.57 Miles"; nothing where it is not known, which 0 stands for too. */
export function milesText(miles: number | undefined) {
  if (!miles || !Number.isFinite(miles)) return ''
  twoDecimals ??= new Intl.NumberFormat('en-US', { minimumFractionDigits: 2, maximumFractionDigits: 2 })
  return `${twoDecimals.format(miles)} Miles`
}

/** Whether a place has both its coordinates, which may come as texts. */
export const isPlace = ([first, second]: readonly (number | string | null | undefined)[] = []) =>
  [first, second].every((degrees) => String(degrees ?? '').trim() && Number.isFinite(Number(degrees)))

export const METRES_PER_MILE = 1609.34

/** Reaches every company, wherever it is. */
export const EVERYWHERE = 30_000

/** A chosen radius as requests carry it: "3.00 Miles" keeps its blank ("3.00 "); "ALL" and no choice reach everywhere. */
export const radiusSent = (choice = 'ALL') => (choice === 'ALL' ? EVERYWHERE : choice.replace('Miles', ''))
