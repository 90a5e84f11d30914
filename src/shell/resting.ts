import { readonly, ref } from 'vue'

/** Milliseconds for which the finger must rest before new content takes taps. Earlier taps were meant for the old. */
export const REST = 400
/** Milliseconds that it takes to read what is or was paid. In App.vue the buttons beside it take no taps for as long. */
export const READING = 1200
const on = ref(false)
let wakes: ReturnType<typeof setTimeout> | undefined

/** True while new content takes no taps. */
export const resting = readonly(on)

/** Starts the rest when something opens that must not be tapped away unread, and anew when it is tapped too early. */
export function rest() {
  on.value = true
  clearTimeout(wakes)
  wakes = setTimeout(() => (on.value = false), REST)
}
