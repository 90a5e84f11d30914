/** The form brings the thanks along: where the network goes while somebody buys, no further screen could be loaded. */
export { default as form } from './buycredits.vue'
export { default as result } from './creditsbought.vue'
