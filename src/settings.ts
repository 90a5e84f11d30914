import { version } from '../package.json'
import { onPhone } from './platform/native'

/**
 * The settings of a build, and the addresses that follow from them. Without a server host the app lives in the
 * sandbox that serves it, and finds the outside services there too.
 */
const env = import.meta.env

/** True while the app talks to the sandbox: the demo, the browser walks and the tests. */
export const demo = !env.VITE_SERVER_HOST

const page = globalThis.location?.origin
const here = page && page !== 'null' ? page : 'http://sandbox'
const host = env.VITE_SERVER_HOST
const address = (setting: string | undefined, stand: string) => setting || (onPhone ? '' : `${here}/outside/${stand}`)

export const BaseURL = host ? `https://${host}:8080/kelvora/api/v1.0/` : `${here}/kelvora/api/v1.0/`
export const VoterBaseURL = host ? `https://${host}:8080/kelvora/` : `${here}/kelvora/`
export const EcommerceBaseURL = host
  ? `https://${host}:8080/kelvora-ecommerce/api/v1/`
  : `${here}/kelvora-ecommerce/api/v1/`
/** File paths of pictures follow directly, without the leading "/" that those of the shop bring. */
export const ImageBaseURL = host ? `https://${host}/` : `${here}/`

export const AppVersion = version

/** Addresses and keys of outside services. On a phone, which no sandbox serves, a missing address stays empty. */
export const outside = {
  weather: address(env.VITE_WEATHER_URL, 'weather'),
  weatherIcons: address(env.VITE_WEATHER_ICON_URL, 'weather/img/w/'),
  weatherKey: env.VITE_WEATHER_KEY ?? '',
  firstCountryLookup: address(env.VITE_FIRST_COUNTRY_URL, 'country1'),
  secondCountryLookup: address(env.VITE_SECOND_COUNTRY_URL, 'country2'),
  geocoder: address(env.VITE_GEOCODER_URL, 'geocode'),
  mapsKey: env.VITE_MAPS_KEY ?? '',
  /** The page that shows a map in the in-app browser. */
  mapPage: address(env.VITE_MAP_PAGE_URL, 'mappage/'),
  /** A tile address with {z}, {x} and {y}. */
  mapTiles: address(env.VITE_MAP_TILES_URL, 'tiles/{z}/{x}/{y}.svg'),
  cardTokens: address(env.VITE_CARD_TOKENS_URL, 'cards'),
  cardKey: env.VITE_CARD_KEY ?? '',
  /** Sand Dollar identifiers are a name, "@" and one of these: account numbers and wallets, and names of one's own. */
  sandDollarDomain: env.VITE_SAND_DOLLAR_DOMAIN || (demo ? 'sanddollar.example' : ''),
  sandDollarNameDomain: env.VITE_SAND_DOLLAR_NAME_DOMAIN || (demo ? 'names.sanddollar.example' : ''),
  qrPictures: address(env.VITE_QR_PICTURES_URL, 'qr'),
  /** A video's id follows. */
  youtubePlayer: address(env.VITE_YOUTUBE_PLAYER_URL, 'youtube/'),
  /** "video/" and a video's id follow. */
  vimeoPlayer: address(env.VITE_VIMEO_PLAYER_URL, 'vimeo/'),
  analyticsKey: env.VITE_ANALYTICS_KEY ?? '',
}
