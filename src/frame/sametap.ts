import { watch } from 'vue'
import { nativeOpen, openDialogs } from '../shell/dialogs'
import { openMenu } from '../shell/menus'
import { READING, REST } from '../shell/resting'

/** Taps are one series while each follows the last within `REST` and no more than this many points away. */
const NEAR = 40

/**
 * Ignores taps on buttons that appeared during a series of taps. Somebody who taps "Proceed" ten times must not press
 * "Place your order", which the next screen shows at the same place. The CSS animation "rest", which every button starts
 * with, tells when a button has appeared. What lay beneath a dialog or a menu that closed during the taps is ignored too.
 * Who has tapped away the result of a payment pays again only after a longer rest.
 */
export function tapWhatWasMeant() {
  const appeared = new WeakMap<EventTarget, number>()
  let first = 0
  let uncovered = 0
  let last = { timeStamp: 0, clientX: 0, clientY: 0 }
  /** What the taps began in, where it lies over the screen: the scanner is not among the dialogs. */
  let over: Element | null = null
  /** The taps have hit the result of a payment */
  let outcome = false

  watch(
    () => openDialogs.length + nativeOpen.value + Number(!!openMenu.value),
    (now, before) => now < before && (uncovered = performance.now()),
    { flush: 'sync' },
  )
  addEventListener('animationstart', ({ animationName, target, timeStamp }) => {
    if (animationName === 'rest') appeared.set(target!, timeStamp)
  })
  addEventListener(
    'pointerdown',
    (tap) => {
      const away = Math.hypot(tap.clientX - last.clientX, tap.clientY - last.clientY) > NEAR
      const rested = tap.timeStamp - last.timeStamp
      const hit = tap.target as Element
      if (rested > REST || away) {
        first = tap.timeStamp
        over = hit.closest('[role=dialog]')
      }
      outcome = (outcome && rested <= READING && !away) || !!hit.closest('.outcome')
      last = tap
    },
    true,
  )
  addEventListener(
    'click',
    (click) => {
      // clicks without a `detail` come from the keyboard or from the app itself, and always count
      if (!click.detail) return
      const isUncovered = uncovered > first || over?.isConnected === false
      const paysAgain = outcome && !!(click.target as Element).closest('.van-button.pays')
      if (!isUncovered && !paysAgain && !click.composedPath().some((target) => appeared.get(target)! > first)) return
      click.preventDefault()
      click.stopPropagation()
    },
    true,
  )
}
