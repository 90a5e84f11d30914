import { readonly, ref } from 'vue'

/** How long the finger must rest, in milliseconds: whoever goes on tapping means what stood there before. */
export const REST = 400
const on = ref(false)
let wakes: ReturnType<typeof setTimeout> | undefined

/** True while what has just opened takes no taps. */
export const resting = readonly(on)

/** Something has opened that nobody is to tap away unread, or was tapped too early. */
export function rest() {
  on.value = true
  clearTimeout(wakes)
  wakes = setTimeout(() => (on.value = false), REST)
}
