/** The form brings the result along: where the network goes while somebody pays, no further screen could be loaded. */
export { default as form } from './formorcode.vue'
export { default as result } from './result.vue'
