import { onBeforeUnmount, onMounted, watch } from 'vue'
import { kept } from '../shell/go'

const area = () => document.querySelector('main')!

/**
 * A step back finds the screen scrolled as it was left, as soon as what it shows is there again. Call it in the
 * template's set-up.
 */
export function keepScroll(ready: () => boolean, place = kept('place', () => ({ top: 0 }))) {
  let reached = false
  function reach() {
    if (reached || !ready()) return
    reached = true
    if (place.top) area().scrollTo(0, place.top)
  }
  onMounted(reach)
  watch(ready, reach, { flush: 'post' })
  onBeforeUnmount(() => {
    if (reached) place.top = area().scrollTop
  })
}
