/**
 * The form and the thanks after it are loaded together, so that the thanks open even if the network fails meanwhile.
 */
export { default as form } from './buycredits.vue'
export { default as result } from './creditsbought.vue'
