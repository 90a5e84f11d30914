import { countrySourcelist } from './countries'

/** What a geocoder knows of a place: its address as one text, and parts of it by their kinds. */
export interface GeocodedPlace {
  formatted_address: string
  address_components?: { types: string[]; long_name: string }[]
}

/** The parts of an address that are there */
export const joined = (...parts: (string | undefined)[]) => parts.filter(Boolean).join(',')

/** Reads a geocoded address from its end: country, state, city, and up to three areas within that. */
export function readAddress({ formatted_address: text, address_components = [] }: GeocodedPlace) {
  const [country = '', state, city = '', area = '', second, third] = text.split(', ').reverse()
  const postal = address_components.findLast(({ types }) => types[0] === 'postal_code')
  return {
    area,
    city,
    lines: [joined(third, second, area), joined(city, state)],
    street2: third ? text : joined(second, area, city, state),
    /** Geocoders write "The Bahamas" */
    country: countrySourcelist.find(({ name }) => name === country.replace(/^The /, ''))?.code,
    /** Empty where the place has a postal code that is no number; undefined where it has none */
    zip: postal && (/^\d+/.exec(postal.long_name)?.[0] ?? ''),
  }
}
