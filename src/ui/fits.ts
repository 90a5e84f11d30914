import type { Directive } from 'vue'

/** Makes an amount smaller rather than wider than its room, as it would be with large system text. */
function fit(line: HTMLElement) {
  Object.assign(line.style, { width: '100%', minWidth: 0, overflowWrap: 'normal', transformOrigin: 'left' })
  line.style.scale = String(Math.min(1, line.clientWidth / line.scrollWidth))
}
export const vFits: Directive<HTMLElement> = {
  mounted(line) {
    fit(line)
    // the room changes when the phone is turned
    new ResizeObserver(() => fit(line)).observe(line)
  },
  updated: fit,
}
