/// <reference types="vite/client" />
// brings the types of <van-…> tags into the templates
import type {} from 'vant'

declare global {
  interface ImportMetaEnv {
    readonly VITE_SERVER_HOST?: string
    readonly VITE_WEATHER_URL?: string
    readonly VITE_WEATHER_ICON_URL?: string
    readonly VITE_WEATHER_KEY?: string
    readonly VITE_FIRST_COUNTRY_URL?: string
    readonly VITE_SECOND_COUNTRY_URL?: string
    readonly VITE_GEOCODER_URL?: string
    readonly VITE_MAPS_KEY?: string
    readonly VITE_MAP_PAGE_URL?: string
    readonly VITE_MAP_TILES_URL?: string
    readonly VITE_CARD_TOKENS_URL?: string
    readonly VITE_CARD_KEY?: string
    readonly VITE_SAND_DOLLAR_DOMAIN?: string
    readonly VITE_SAND_DOLLAR_NAME_DOMAIN?: string
    readonly VITE_QR_PICTURES_URL?: string
    readonly VITE_YOUTUBE_PLAYER_URL?: string
    readonly VITE_VIMEO_PLAYER_URL?: string
    readonly VITE_ANALYTICS_KEY?: string
    /** Whether the push project's file lies in the Android project; the build looks for it */
    readonly ANDROID_PUSH: boolean
  }
}
