import type { GeocodedPlace } from '../rules/addresses'
import { outside } from '../settings'
import { getOutside, postOutside, RequestFailed } from './http'

/** What the geocoder knows of a point, if anything. */
export async function placeAt(latitude: number, longitude: number) {
  const reply = await getOutside<{ status: string; results: GeocodedPlace[] }>(outside.geocoder, {
    latlng: `${latitude},${longitude}`,
    key: outside.mapsKey,
  })
  return reply.status === 'OK' ? reply.results[0] : undefined
}

/** The written address of a point, or none. */
export const addressOf = async (latitude: number, longitude: number) =>
  (await placeAt(latitude, longitude))?.formatted_address

interface WeatherEntry {
  dt: number
  main: { temp: number; humidity: number }
  weather: { description: string; icon: string }[]
}
export interface CurrentWeather extends WeatherEntry {
  sys: { country?: string }
  wind: { speed: number }
}
export interface Forecast {
  list: WeatherEntry[]
}

const place = (lat: number, lon: number) => ({ lat, lon, APPID: outside.weatherKey })
/** Kelvin and metres per second, since no units are asked for. */
export const currentWeather = (latitude: number, longitude: number) =>
  getOutside<CurrentWeather>(`${outside.weather}/data/2.5/weather`, place(latitude, longitude))
export const forecast = (latitude: number, longitude: number) =>
  getOutside<Forecast>(`${outside.weather}/data/2.5/forecast`, place(latitude, longitude))

const countryCode = (code: unknown) => (typeof code === 'string' && /^[A-Za-z]{2}$/.test(code) ? code : undefined)

/** The country of the device's internet address by two services; anything but a two-letter code is nothing. */
export const countryLookups = [
  async () =>
    countryCode((await getOutside<{ country_code: unknown }>(`${outside.firstCountryLookup}/json/`)).country_code),
  async () => countryCode((await getOutside<{ country: unknown }>(`${outside.secondCountryLookup}/`)).country),
]

/**
 * A payment card as its owner types it. It goes to the card processor, and its check number to the app's own server as
 * well; the device keeps none of it.
 */
export interface TypedCard {
  number: string
  /** "MM/YY" */
  expiry: string
  cvc: string
  name: string
}

/** The processor's token for a card, which stands for it from then on. */
export async function cardToken({ number, expiry, cvc, name }: TypedCard) {
  const [month = '', year = ''] = expiry.split('/')
  const card = {
    'card[number]': number.replaceAll(' ', ''),
    'card[exp_month]': month,
    'card[exp_year]': `20${year}`,
    'card[cvc]': cvc,
    'card[name]': name,
  }
  try {
    return await postOutside<{ id: string }>(`${outside.cardTokens}/v1/tokens`, card, outside.cardKey)
  } catch (error) {
    // the processor says why it refuses a card in a record of its own
    const reason = error instanceof RequestFailed && (error.data?.error as { message?: string } | undefined)
    throw reason ? new RequestFailed(error.status, { message: reason.message }) : error
  }
}
