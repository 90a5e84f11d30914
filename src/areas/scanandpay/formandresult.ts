/** The form and its result are loaded together, so that the result opens even if the network fails meanwhile. */
export { default as form } from './formorcode.vue'
export { default as result } from './result.vue'
