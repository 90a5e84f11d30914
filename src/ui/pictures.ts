import { onBeforeUnmount, ref } from 'vue'
import { ImageBaseURL } from '../settings'

/** The address of a picture of the server by its file path; none where that is missing. */
export const pictureAddress = (path = '') =>
  !path || /^https?:/.test(path) ? path : ImageBaseURL + path.replace(/^\//, '')

/**
 * For a picture that may fail to load: with `tries` as its key it is asked for again when the network is back. Until
 * then, `failed` is the path that was given to `fail`.
 */
export function retried() {
  const tries = ref(0)
  const failed = ref<string>()
  function again() {
    tries.value++
    failed.value = undefined
  }
  function fail(path?: string) {
    failed.value = path
    addEventListener('online', again, { once: true })
  }
  onBeforeUnmount(() => removeEventListener('online', again))
  return { tries, failed, fail }
}
