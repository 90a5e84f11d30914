import { clockTime, dayKey, dayNames, monthNames } from '../rules/dates'
import { addressOf, currentWeather, forecast, type CurrentWeather, type Forecast } from '../services/outside'
import { outside } from '../settings'
import { context } from './context'
import { preferences } from './preferences'
import { recent } from './recent'
import { write } from './write'

/** The first forecast of a coming day. */
export interface ForecastDay {
  DayName: string
  date: string
  /** Kelvin */
  temp: number
  weathercloud: string
  icon: string
}

declare module './context' {
  interface AppContext {
    Area: string | undefined
    city: string | undefined
    Weathericon: string
    MonthDate: string
    time: string
    tempF: number
    tempC: number
    /** Temperatures are shown in Celsius, as somebody chose */
    tempaC: boolean
    Humidity: number
    /** Miles per hour */
    windval: number
    DataAvailableweather: boolean
    /** The coming days without today */
    weatherdata: ForecastDay[]
  }
}
declare module './preferences' {
  interface Preferences {
    /** The device's country by its internet address or by the weather of its place, whichever came last */
    currentcountycode: string
  }
}

/** The day of the current weather, and the days of the forecast, which include it */
let today = ''
let daysAhead: ForecastDay[] = []

const iconAddress = (icon = '') => `${outside.weatherIcons}${icon}.png`

/** There is no weather to show without its time and temperature. */
const isComplete = ({ dt, main }: Pick<CurrentWeather, 'dt'> & { main: { temp: number } }) =>
  Number.isFinite(dt) && Number.isFinite(main?.temp)

function takeCurrent(reply: CurrentWeather) {
  if (!isComplete(reply)) throw new Error('weather without a temperature')
  const seen = new Date(reply.dt * 1000)
  const month = monthNames[seen.getMonth()]
  const tempF = (reply.main.temp * 9) / 5 - 459.67
  // a place at sea has no country
  if (reply.sys?.country) preferences.currentcountycode = reply.sys.country
  today = dayKey(seen)
  write({
    context: {
      Weathericon: iconAddress(reply.weather?.[0]?.icon),
      MonthDate: `${month} ${seen.getDate()}`,
      time: `${dayNames[seen.getDay()]} ,  ${clockTime(seen)}`,
      tempF,
      tempC: reply.main.temp - 273.15,
      Humidity: reply.main.humidity,
      windval: 2.23694 * reply.wind?.speed,
    },
  })
  showComingDays()
}

function takeForecast({ list }: Forecast) {
  const days = list.filter(isComplete).map((entry): ForecastDay => {
    const day = new Date(entry.dt * 1000)
    return {
      DayName: dayNames[day.getDay()]!.slice(0, 3),
      date: dayKey(day),
      temp: entry.main.temp,
      weathercloud: entry.weather?.[0]?.description ?? '',
      icon: iconAddress(entry.weather?.[0]?.icon),
    }
  })
  daysAhead = days.filter(({ date }, place) => days.findIndex((day) => day.date === date) === place)
  showComingDays()
}

/** The two replies come in any order, so today is taken out after each. */
function showComingDays() {
  context.weatherdata = daysAhead.filter(({ date }) => date !== today)
}

const askAddress = recent(addressOf)
const askWeather = recent(currentWeather)
const askForecast = recent(forecast)

/** Fetches weather and forecast of a place. Resolves with whether the current weather arrived. */
export async function readWeather(latitude: number, longitude: number) {
  const coming = askForecast(latitude, longitude).then(takeForecast)
  const now = askWeather(latitude, longitude).then(takeCurrent)
  const [arrived] = await Promise.allSettled([now, coming])
  return arrived.status === 'fulfilled'
}

/** Names the area and city of a place; parts that the address lacks become unset. */
export async function readAddress(latitude: number, longitude: number) {
  const address = await askAddress(latitude, longitude).catch(() => undefined)
  if (!address) return
  // city and area stand before the state and the country, which end the address
  const [city, Area] = address.split(',').toReversed().slice(2)
  write({ context: { city, Area } })
}

/** Reads the address and the weather of a place. Resolves with whether the current weather arrived. */
export function readPlace({ latitude, longitude }: { latitude: number; longitude: number }) {
  void readAddress(latitude, longitude)
  return readWeather(latitude, longitude)
}
