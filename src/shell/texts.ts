import { reactive } from 'vue'
import { aboutService } from '../services/aboutservice'
import { log } from './log'

/** A text that the server owns, or other words where it cannot be had. */
export const serverText = (key: string, otherwise = '') =>
  aboutService.getAllTextData(key).then(
    ({ alertMsg }) => alertMsg || otherwise,
    () => {
      log.error(`no text "${key}"`)
      return otherwise
    },
  )

/** Texts of the server by their keys. Each shows the words that are given for it until it arrives. */
export function serverTexts<K extends string>(words: Record<K, string>): Record<K, string> {
  const texts = reactive({ ...words }) as Record<K, string>
  for (const key of Object.keys(words) as K[]) void serverText(key, words[key]).then((text) => (texts[key] = text))
  return texts
}
